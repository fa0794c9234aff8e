using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Steps of the tutorial that the server wants shown in the player's turn.</summary>
public sealed class FtueStepData
{
    public string[] steps = [];
}

/// <summary>How far the tutorial is, and what waits at its end.</summary>
public sealed class FtueGameMeta
{
    /// <summary>How much of the tutorial is done, in percent.</summary>
    [Key(FTUE_KEYS.FTUE_V2_PROGRESS)] public float Progress;
    [Key(FTUE_KEYS.FTUE_V2_REWARD)] public JSONNode? Reward;
    /// <summary>Whether everything is explained, so that the game goes on like any other.</summary>
    [Key(FTUE_KEYS.FTUE_V2_STEPS_COMPLETED)] public bool IsCompleted;
}

public interface IFTUEV2GamePacket
{
    FtueStepData? FtueStepsData { get; }
}
