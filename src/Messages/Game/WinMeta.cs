using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>One player's finish: the rank and what it paid. Features add what they tell of it in their own files.</summary>
public sealed partial class WinMeta : ISerializationCallbacks
{
    [Key(USER_ID)] public string UserId = "";
    /// <summary>The finisher's seat; -1 while the record isn't filled.</summary>
    [Key(INDEX)] public int Index = -1;
    [Key(USER_RANK)] public int Rank;
    [Key(REWARDS)] public long Rewards;
    /// <summary>The lines of the result, by seat.</summary>
    [Key(REWARDS_META, "RewardsMeta")] public JSONNode? Lines;
    /// <summary>By event, what the bet has made of the game's points.</summary>
    [Key(EVENT_MULTIPLIER_PACKET)] public Dictionary<string, EventsMultiplierMeta>? EventsMultiplierPacket;

    public List<PlayerEndMeta> RewardsMeta { get; set; } = [];

    void ISerializationCallbacks.OnBeforeSerialize()
    {
        Lines = JSONNode.Object();
        foreach (var result in RewardsMeta) Lines[$"{result.Index}"] = Records.ToNode(result);
    }

    void ISerializationCallbacks.OnAfterDeserialize()
    {
        if (Lines == null) return;
        for (var i = 0; i < Lines.Count; i++)
        {
            var result = Records.Read<PlayerEndMeta>(Lines[i]);
            result.Index = !Lines.IsObject ? Lines[i]["Index"].Int : int.TryParse(Lines.Keys[i], out var seat) ? seat : 0;
            RewardsMeta.Add(result);
        }
    }
}

/// <summary>What has become of a game's points for one event.</summary>
public sealed class EventsMultiplierMeta
{
    [Key("i")] public float initialValue;
    [Key("f")] public float finalValue;
    [Key("m")] public EventMultiplier Bet = new();
    /// <summary>The booster that counts on top of the bet; null for none.</summary>
    [Key("b")] public EventMultiplier? Booster;

    /// <summary>The factors of the bet and the booster together; a booster without one counts once.</summary>
    public float multiplierVal => Bet.Factor * (Booster is { Factor: > 0 } booster ? booster.Factor : 1);
    /// <summary>Whether a booster counts besides the bet.</summary>
    public bool doubleup => Booster != null;
    /// <summary>The points that the bet and the booster have added.</summary>
    public float mpVal => Bet.Points + (Booster?.Points ?? 0);
}

/// <summary>The events that bets count for, as a result names them.</summary>
public static class EventMultiplierPacketClass
{
    public static readonly IReadOnlyDictionary<string, string> eventMapping = new Dictionary<string, string>
    {
        ["SE"] = "streakEvent", ["ME"] = "miniEvent", ["TP"] = "tokkaraPass", ["PM"] = "puzzleMania", ["CE"] = "collectionEvent", ["RP"] = "rankingPoints",
    };
}

public sealed class EventMultiplier
{
    [Key("EMV")] public float Factor;
    /// <summary>The points that this factor has added.</summary>
    [Key("EMP")] public float Points;
    [Key("EMT")] public string Type = "multiply";
}

/// <summary>One seat's line of the result.</summary>
public sealed class PlayerEndMeta
{
    [Key("p")] public string UserId = "";
    [Key("n")] public string Name = "";
    [Key("s")] public string Snuid = "";
    [Key("a")] public int Avatar;
    [Key("snid")] public int Snid;
    [Key("sa")] public int SnAvatarId;
    [NonSerialized] public int Index;
    [Key("r")] public int Rank;
    [Key("rw")] public long Reward;
    /// <summary>The coins that the player gets back from their bet.</summary>
    [Key("rc")] public long RecoverCoin;
    [Key("gs")] public int GameScore;
    [Key("frameId")] public string FrameId = "";
    [Key(PIC_URL_ID)] public string? PicUrlID;
}
