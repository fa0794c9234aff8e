namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The last event that has shown itself.</summary>
    public static string MiniEventId { get => miniEventId_.Value; set => miniEventId_.Value = value; }
    private static readonly CacheValue<string> miniEventId_ = Text(PerPlayer(CacheKeys.MINI_EVENT_ID, wasShared: true));

    /// <summary>Whether the player hasn't looked at mini events yet.</summary>
    public static bool miniEventsRedDot { get => miniEventsRedDot_.Value; set => miniEventsRedDot_.Value = value; }
    private static readonly CacheValue<bool> miniEventsRedDot_ = Flag(PerPlayer("tw:t:miniEventsRedDot", wasShared: true), true);

    private static string PresentMiniEvent => MiniEventController.Instance.Data.eventId;

    /// <summary>Whether it is still to be said that the present event has begun, and of how many keys the lobby has told.</summary>
    public static bool ShowNewMiniEventLiveUi { get => showNewMiniEventLiveUi_.Value; set => showNewMiniEventLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewMiniEventLiveUi_ = Flag(
        new(CacheKeys.MINI_LIVE_SLIDER + "_", static () => $"{Pid}_{PresentMiniEvent}"), true, When.Changed);
    public static int MCurrentMilestone { get => mCurrentMilestone_.Value; set => mCurrentMilestone_.Value = value; }
    private static readonly CacheValue<int> mCurrentMilestone_ = Number(
        new(CacheKeys.MINIEVENT_MILESTONE + "_", static () => $"{PresentMiniEvent}_{Pid}",
            static () => $"{CacheKeys.MINIEVENT_MILESTONE}_{PresentMiniEvent}"), when: When.Changed);
}
