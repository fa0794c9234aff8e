/*
 * Holds the cash rewards shown in the inbox, in a list kept in memory. Entries are added with a
 * fixed end or none, and leave in two steps: marking only sets a flag, and the next GetInboxData
 * or GetNotifCount takes marked and lapsed entries out. Adding, marking and clearing call the
 * registered callback, so that the inbox can read again.
 */
namespace Duzu;

/// <summary>Cash of a day that waits in the inbox.</summary>
public sealed class GemsDropInboxData
{
    public required string Title { get; init; }
    public required GemsDropDailyReward Payload { get; init; }
    /// <summary>When the cash lapses, by the player's clock; 0 for cash that stays.</summary>
    public long ExpiryTimestampMs { get; init; }
    public bool Delete { get; set; }

    public string RewardInstanceId => Payload.RewardInstanceId;
    /// <summary>
    /// Whole seconds, cut down: 1,999 ms left gives 1, 999 ms gives 0, and a negative rest is held
    /// at 0.
    /// </summary>
    public long SecondsLeft => Math.Max(0, Utils.GetTimeRemaining(ExpiryTimestampMs)) / 1000;
    /// <summary>
    /// The test for at least 1 keeps cash with an end of 0 from lapsing; Delete counts by itself,
    /// whatever the clock says.
    /// </summary>
    public bool IsDeleted => Delete || ExpiryTimestampMs >= 1 && Utils.MillisecondsNow() >= ExpiryTimestampMs;
}

/// <summary>The subscriptions' cash in the inbox, where it stays until it's collected, or lapses.</summary>
public sealed class GemsDropInboxHandler : AbstractController<GemsDropInboxHandler>, IInboxFeature
{
    private readonly List<GemsDropInboxData> notifications = [];
    private Action? inboxUpdateTrigger;

    public string Heading => "DAILY_CASH_DROP";

    public void AddInboxNotification(string title, GemsDropDailyReward payload)
    {
        // The end is fixed on arrival: added at 1,000,000 with a deltaTimeMs of 60,000, it lapses
        // at 1,060,000.
        notifications.Add(new() { Title = title, Payload = payload, ExpiryTimestampMs = payload.HasEnd ? Utils.MillisecondsNow() + payload.deltaTimeMs : 0 });
        inboxUpdateTrigger?.Invoke();
    }

    public bool Holds(GemsDropDailyReward drop) => notifications.Exists(known => known.RewardInstanceId == drop.RewardInstanceId);

    public void MarkDeletedByRewardInstanceId(string rewardInstanceId)
    {
        // Skips entries that are already marked, so a second call for the same id returns without
        // waking the inbox again.
        if (notifications.Find(data => data.RewardInstanceId == rewardInstanceId && !data.Delete) is not { } found) return;
        found.Delete = true;
        inboxUpdateTrigger?.Invoke();
    }

    public void ClearAll()
    {
        notifications.Clear();
        inboxUpdateTrigger?.Invoke();
    }

    private List<GemsDropInboxData> CleanupExpired()
    {
        notifications.RemoveAll(data => data.IsDeleted);
        return notifications;
    }

    public List<InboxListItem> GetInboxData() => [.. CleanupExpired().Select(data => new InboxListItem(InboxDataType.GemsDrop, data.RewardInstanceId, data))];
    public int GetNotifCount() => CleanupExpired().Count;
    public void RegisterUpdateCallback(Action onFeatureDataUpdate) => inboxUpdateTrigger = onFeatureDataUpdate;
}
