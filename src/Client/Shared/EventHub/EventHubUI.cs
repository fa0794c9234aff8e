namespace Duzu;

/// <summary>What an event's card says beyond what every entry of the lobby can.</summary>
public sealed class EventHubUI : LobbyEntry
{
    /// <summary>The player's place in the event: "#2"; empty for none.</summary>
    public Func<string>? RankText { get; init; }
    /// <summary>Whether the player has collected something for the event that can be used now.</summary>
    public Func<bool>? CanConsume { get; init; }
    /// <summary>What has opened in the event, which the card says once, with a lock that springs open.</summary>
    public Func<EventHubTaskTryMeta?>? GetTaskMetaOnCard { get; init; }
    /// <summary>The level that the player has to reach until the event is open.</summary>
    public Func<int>? LevelLock { get; init; }
    /// <summary>What else keeps the event closed, in a word or two: a press only explains it.</summary>
    public Func<string>? Lock { get; init; }
}

/// <summary>How far the player is in an event.</summary>
/// <param name="currentProgress">The progress since the last step.</param>
/// <param name="totalProgress">How much progress leads from the last step to the next; -1 when there is none.</param>
public sealed record EventMileStoneMetaForView(int currentProgress, int totalProgress)
{
    /// <summary>Whether a reward waits to be collected.</summary>
    public bool rewardAvaliable { get; init; }
    /// <summary>The token of a text that is shown in place of the two progress numbers.</summary>
    public string progressionTextToken { get; init; } = "";
    public Dictionary<string, string>? progressionTextArgs { get; init; }
    /// <summary>The number of the next step, for cards that have room for it.</summary>
    public int Next { get; init; }

    public bool IsDone => currentProgress >= totalProgress;
    public float Part => IsDone ? 1 : (float)currentProgress / totalProgress;
}
