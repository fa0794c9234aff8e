using Duzu;

namespace TW;

/// <summary>The player pressed a notification.</summary>
/// <param name="data">A JSON object of texts.</param>
public sealed record LNBackgroundMsgCls(string data);

/// <summary>A notification is being shown while the game runs.</summary>
/// <param name="data">A JSON object of texts.</param>
public sealed record LNForegroundMsgCls(string data);

/// <summary>
/// Messages that this machine shows later. They come while the game runs, minimised or behind other windows; those that fall
/// due while it is closed, or the machine asleep, are dropped.
/// </summary>
public sealed class LocalNotif
{
    private const float Interval = 1;
    /// <summary>Milliseconds between two messages. Many wait for the same polite hour, and nobody wants them all at once.</summary>
    private const long BetweenTwo = Duzu.TIME_IN_MILLISECONDS.HOUR;
    /// <summary>Milliseconds after which a message is dropped. "Begins in ten minutes" isn't said an hour later.</summary>
    private const long Late = 5 * Duzu.TIME_IN_MILLISECONDS.MINUTE;
    private static LocalNotif? notifier;
    private static LNBackgroundMsgCls? onAppLaunchData;

    private readonly Dictionary<int, LNStatus> waiting_ = TWNotificationUtils.UpdateCacheLNInfo();

    private LocalNotif(Component host) => host.Schedule(ShowDue, Interval, Interval);

    public INotificationService Service { get; set; } = new DesktopNotifications();

    public static void InitializeTWNotification(Component handler) => notifier = new(handler);
    public static LocalNotif? GetInstance() => notifier;

    /// <summary>Keeps the notification that the game was opened by until somebody listens.</summary>
    public static void setLaunchData(LNBackgroundMsgCls msg)
    {
        if (notifier == null) onAppLaunchData = msg;
    }

    public void AddListener(Action<object?> listener)
    {
        TWObservable.Instance.RegisterListener(listener, TWObservableType.LocalNotif);
        if (onAppLaunchData is not { } message) return;
        onAppLaunchData = null;
        TWObservable.Instance.ExecuteListener(message, TWObservableType.LocalNotif);
    }

    public void RemoveListener(Action<object?> listener) => TWObservable.Instance.UnregisterListener(listener, TWObservableType.LocalNotif);

    /// <summary>Shows a message later.</summary>
    /// <param name="delay">Milliseconds.</param>
    /// <param name="title">The message's title.</param>
    /// <param name="message">The message's text.</param>
    /// <param name="id">The message's id; -1 draws a new one. A waiting message with the same id is replaced.</param>
    /// <param name="data">What listeners are told when it's pressed: a JSON object of texts.</param>
    /// <returns>The id.</returns>
    public int SendNotification(long delay, string title, string message, int id = -1, string data = "{}") =>
        SendRepeatingNotification(delay, TimeSpan.Zero, title, message, id, data);

    public int SendRepeatingNotification(long delay, TimeSpan repeatInterval, string title, string message, int id = -1, string data = "{}")
    {
        if (id == -1) id = Random.Shared.Next();
        var entry = new LNStatus
        {
            id = id, delayTime = delay, scheduledTime = Utils.MillisecondsNow() + delay, title = title, message = message,
            repeat = (long)repeatInterval.TotalSeconds * 1000, data = data,
        };
        TWNotificationUtils.AddLnDataToCache(entry);
        waiting_[id] = entry;
        return id;
    }

    public void CancelNotification(int id)
    {
        waiting_.Remove(id);
        TWNotificationUtils.ClearLnDataToCache(id);
    }

    public IReadOnlyCollection<int> GetScheduledLocalNotifID() => waiting_.Keys;
    public LNStatus? GetLNInfoById(int id) => waiting_.GetValueOrDefault(id);

    private void ShowDue()
    {
        var (now, later) = (Utils.MillisecondsNow(), 0L);
        foreach (var entry in waiting_.Values.Where(entry => entry.scheduledTime <= now).OrderBy(entry => entry.scheduledTime).ToArray())
        {
            if (later > 0)
            {
                SendRepeatingNotification(later, TimeSpan.FromMilliseconds(entry.repeat), entry.title, entry.message, entry.id, entry.data);
                later += BetweenTwo;
                continue;
            }
            waiting_.Remove(entry.id);
            if (entry.repeat > 0)
                SendRepeatingNotification(entry.repeat, TimeSpan.FromMilliseconds(entry.repeat), entry.title, entry.message, entry.id, entry.data);
            // Nobody calls a player to the game who is in it.
            if (!DuzuCache.NotificationEnabled || Application.HasFocus || now - entry.scheduledTime > Late) continue;
            later = BetweenTwo;
            TWObservable.Instance.ExecuteListener(new LNForegroundMsgCls(entry.data), TWObservableType.LocalNotif);
            Service.Show(entry.title, entry.message, () => TWSDK.Instance.EnqueueOnMainThread(() => TWSDK.Instance.OnNotificationPressed(entry)));
        }
    }

    /// <summary>Forgets listeners and messages, as if the process had just started; for tests.</summary>
    internal static void Forget() => (notifier, onAppLaunchData) = (null, null);
}
