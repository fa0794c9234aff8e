namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The id of the mini event whose promotion the player saw last.</summary>
    public static string MiniEventId { get => miniEventId_.Value; set => miniEventId_.Value = value; }
    private static readonly CacheValue<string> miniEventId_ = Text(PerPlayer(CacheKeys.MINI_EVENT_ID, wasShared: true));

    /// <summary>Whether the player hasn't looked at mini events yet.</summary>
    public static bool miniEventsRedDot { get => miniEventsRedDot_.Value; set => miniEventsRedDot_.Value = value; }
    private static readonly CacheValue<bool> miniEventsRedDot_ = Flag(PerPlayer("tw:t:miniEventsRedDot", wasShared: true), true);

    private static string PresentMiniEvent => MiniEventController.Instance.Data.eventId;

    /// <summary>Whether the lobby has still to say that the present mini event has begun.</summary>
    public static bool ShowNewMiniEventLiveUi { get => showNewMiniEventLiveUi_.Value; set => showNewMiniEventLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewMiniEventLiveUi_ = Flag(
        new(CacheKeys.MINI_LIVE_SLIDER + "_", static () => $"{Pid}_{PresentMiniEvent}"), true, When.Changed);
    /// <summary>How many keys the player had when the lobby last said that a reward of the present mini event waits.</summary>
    public static int MCurrentMilestone { get => mCurrentMilestone_.Value; set => mCurrentMilestone_.Value = value; }
    private static readonly CacheValue<int> mCurrentMilestone_ = Number(
        new(CacheKeys.MINIEVENT_MILESTONE + "_", static () => $"{PresentMiniEvent}_{Pid}",
            static () => $"{CacheKeys.MINIEVENT_MILESTONE}_{PresentMiniEvent}"), when: When.Changed);
}
