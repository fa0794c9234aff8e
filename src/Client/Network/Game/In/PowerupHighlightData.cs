using Engine;

namespace Duzu;

/// <summary>The power-up that the client should suggest, and how.</summary>
public sealed class PowerupHighlightData
{
    public string Id = "";
    public PowerUpNudge Nudge;
    public PowerupContextualFtueData? ContextualFtue;
    public PowerupPawnNudgeData? PawnNudge;

    public static PowerupHighlightData Deserialize(JSONNode mp)
    {
        var data = new PowerupHighlightData();
        mp.Read(PacketConstants.FID.POWERUP_HIGHLIGHT_ID, ref data.Id, "PowerupHighlightId");
        mp.Read(PacketConstants.FID.POWERUP_HIGHLIGHT_ID_NUDGE, ref data.Nudge, "PowerupHighlightIdNudge");
        data.ContextualFtue = PowerupContextualFtueData.Deserialize(mp.Pick(PacketConstants.FID.POWERUP_CONTEXTUAL_FTUE, nameof(PowerupContextualFtueData)));
        data.PawnNudge = PowerupPawnNudgeData.Deserialize(mp[PacketConstants.FID.POWERUP_PAWN_NUDGE]);
        return data;
    }
}

/// <summary>A first lesson about power-ups in the situation that calls for one.</summary>
public sealed class PowerupContextualFtueData
{
    public bool IsFtue;
    public bool WithTrayOpen;
    /// <summary>Those that could go, the best one first.</summary>
    public List<int> PlayerPawnId = [];
    /// <summary>Whose pawns are the others.</summary>
    public int OpponentIndex = -1;
    public List<int> OpponentPawnId = [];

    public static PowerupContextualFtueData? Deserialize(JSONNode data) => !data.Exists ? null : new()
    {
        IsFtue = data["pf"].Bool,
        WithTrayOpen = data["to"].Bool,
        PlayerPawnId = [.. data["pp"].Ints()],
        OpponentIndex = data.Has("oi") ? data["oi"].Int : -1,
        OpponentPawnId = [.. data["op"].Ints()],
    };
}

/// <summary>A pawn that shows an emotion, to draw the eye to it.</summary>
public sealed class PowerupPawnNudgeData
{
    public string Emotion = "";
    public int PlayerIndex;
    public int PawnId;

    public static PowerupPawnNudgeData? Deserialize(JSONNode node) =>
        node["em"].Text is not ("sk" or "sc" or "hp") || !node.Has("pidx") || !node.Has("p")
            ? null
            : new() { Emotion = node["em"].Text, PlayerIndex = node["pidx"].Int, PawnId = node["p"].Int };
}
