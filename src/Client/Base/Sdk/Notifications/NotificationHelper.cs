using System.Collections;
using Duzu;

namespace _TWSDK;

/// <summary>What features tell a player who is away, and when.</summary>
public static class NotificationHelper
{
    private const int FirstAfterHours = 4, TextCount = 5, StatisticsBase = 100;
    /// <summary>Nobody is woken by the game.</summary>
    private const int QuietFrom = 21, QuietUntil = 12;
    private const long Day = 86_400;
    /// <summary>Each is written to the disk, and a player is just signing in.</summary>
    private const float Pause = .1f;

    /// <summary>Two reminders to play: in a few hours, and a day after that.</summary>
    /// <param name="t">Milliseconds until both come; below 1 the hours decide.</param>
    /// <param name="retDayNumber">Which of the texts; below 1 any of them.</param>
    public static IEnumerator QueueRetentionLocalNotifs(long t = -1, int retDayNumber = -1)
    {
        var now = Clock.UtcNow.ToLocalTime();
        var first = Polite(now.AddHours(FirstAfterHours));
        var day = ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_NOTIFICATION_REVAMP) != 2 ? 1
            : retDayNumber >= 1 ? retDayNumber : Utils.GetRandomNumber(1, TextCount + 1);
        var statistic = $"{StatisticsBase + day}";
        foreach (var (name, phylum, due) in new[] { ("retention_notification_d0", "fourHour", first), ("retention_notification_d1", "nextDay", first.AddDays(1)) })
        {
            yield return Wait.Seconds(Pause);
            TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText($"LOCAL_NOTIF_4HOUR_{day}"), LanguageManager.Instance.GetText("LOCAL_NOTIF_4HOUR_ACTION"))
            {
                DeltaTime = t >= 1 ? t : (long)(due - now).TotalMilliseconds,
                metaData = new(new("local_notif_display", 1, "display", phylum, "local", statistic, "")),
            });
            TW.StatsController.CountV2("local_notif", 1, "send", phylum, statistic);
        }
    }

    /// <summary>One message of that name, which takes the place of an earlier one; none any more when the wait isn't above 0.</summary>
    /// <param name="title">The name of a text, as is the next.</param>
    /// <param name="wait">Milliseconds.</param>
    /// <param name="place">The lobby's entry to which a press leads: "quest".</param>
    /// <param name="words">For the places in the text.</param>
    public static void Remind(string name, string title, string text, long wait, string place = "", IReadOnlyDictionary<string, string>? words = null)
    {
        if (wait <= 0) TWSDKController.Instance.DeleteLocalNotification(name);
        else TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(title, words), LanguageManager.Instance.GetText(text, words))
        {
            DeltaTime = wait, CustomData = place.Length == 0 ? [] : new() { ["link"] = $"tokkara://open?promo=/{place}" },
        });
    }

    /// <summary>A day before something ends.</summary>
    /// <param name="secondsLeft">0 when nothing is left to do.</param>
    public static void RemindOfLastDay(string name, string title, long secondsLeft, string place) =>
        Remind(name, title, "REMIND_LAST_DAY", secondsLeft > Day ? UntilPolite(secondsLeft - Day) : 0, place);

    /// <summary>In milliseconds, when something that is there in so many seconds can be told.</summary>
    public static long UntilPolite(long seconds)
    {
        var now = Clock.UtcNow.ToLocalTime();
        return (long)(Polite(now.AddSeconds(seconds)) - now).TotalMilliseconds;
    }

    private static DateTime Polite(DateTime time) =>
        time.Hour > QuietFrom ? time.AddHours(24 - QuietFrom).Date.AddHours(QuietUntil + 1) : time.Hour <= QuietUntil ? time.Date.AddHours(QuietUntil + 1) : time;

    /// <summary>The player came by it.</summary>
    public static void HandleLNOnClick(NotifMetaData meta)
    {
        if (meta.statDisplay is { } shown) TW.StatsController.CountV2("local_notif_interact", shown.count, "interact", shown.phylum, "local", shown.family);
    }
}
