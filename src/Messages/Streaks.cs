namespace Duzu;

/// <summary>What a player can do, or suffer, in a turn.</summary>
public enum GamePlayAction
{
    NONE = 0, ROLL_SIX = 1, LAND_SAFE = 2, ENTER_HOME_LANE = 3, PAWN_KILL = 4, REACH_HOME = 5, PAWN_CAPTURED = 6, PAWN_OUT_FROM_BASE = 7,
}

public enum StreakState
{
    NONE = 0,
    /// <summary>The move has changed the tokens.</summary>
    VALID_MOVE = 1,
    /// <summary>One more turn without a token costs some.</summary>
    DECAY_WARNING = 2,
    DECAY_APPLIED = 3,
}

/// <summary>How a player's streak stands, and what has just changed it.</summary>
public sealed record InGameStreakStateData(int currentMilestoneIndex = 0, int currentProgress = 0, GamePlayAction move = GamePlayAction.NONE,
    StreakState streakState = StreakState.NONE)
{
    public const string FeatureKey = "igs";

    /// <summary>The rewards of a milestone that was completed; null when none was.</summary>
    public JSONNode? rewards { get; init; }

    public static InGameStreakStateData Deserialize(JSONNode node) =>
        new(node["cmi"].Int, node["cp"].Int, Name<GamePlayAction>(node["mv"]), Name<StreakState>(node["ss"]))
        {
            rewards = node["rw"].Exists ? node["rw"] : null,
        };

    private static T Name<T>(JSONNode node) where T : struct, Enum => Enum.TryParse<T>(node.Text, out var value) && Enum.IsDefined(value) ? value : default;

    public JSONNode Serialize()
    {
        var node = JSONNode.Object();
        (node["cmi"], node["cp"]) = (currentMilestoneIndex, currentProgress);
        if (move != GamePlayAction.NONE) node["mv"] = $"{move}";
        if (streakState != StreakState.NONE) node["ss"] = $"{streakState}";
        if (rewards != null) node["rw"] = rewards;
        return node;
    }
}
