using Engine;

namespace Duzu;

/// <summary>Steps of the tutorial that the server wants shown in the player's turn.</summary>
public sealed class FtueStepData
{
    public List<string> steps = [];
    /// <summary>How far the tutorial is, when that has changed.</summary>
    public JSONNode meta = JSONNode.None;
}

public interface IFTUEV2GamePacket
{
    FtueStepData? FtueStepsData { get; set; }

    void DeserialiseFtueData(JSONNode node)
    {
        var data = node[PacketConstants.FID.FTUE_KEYS.FTUE_STEPS];
        if (data.IsObject) FtueStepsData = new() { steps = [.. data["steps"].Texts()], meta = node[PacketConstants.FID.FTUE_KEYS.FTUE_GAME_META] };
    }
}

/// <summary>A packet that starts the collection event's part of a game.</summary>
public interface ICollectionEventInitPacket
{
}
