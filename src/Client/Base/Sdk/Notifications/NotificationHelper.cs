using System.Collections;
using Duzu;

namespace _TWSDK;

/// <summary>Schedules the features' messages to a player who is away. Each name has one message; a wait of 0 or less deletes it.</summary>
public static class NotificationHelper
{
    private const int FirstAfterHours = 4, TextCount = 5, StatisticsBase = 100;
    /// <summary>Hours between which messages come: nobody is woken by the game.</summary>
    private const int QuietFrom = 21, Noon = 13;
    /// <summary>Seconds between two messages that are scheduled: each is written to the disk, and a player is just signing in.</summary>
    private const float Pause = .1f;

    private const string ChestsWaiting = "chests_waiting_unlock", ChestOpen = "chest_open", InEvent = "in_event_reminder_notification";

    /// <summary>Schedules two reminders to play: in a few hours, and a day after that.</summary>
    /// <param name="t">Milliseconds until both come; below 1 the hours decide.</param>
    /// <param name="retDayNumber">The number of the text; below 1 for any of them.</param>
    public static IEnumerator QueueRetentionLocalNotifs(long t = -1, int retDayNumber = -1)
    {
        var now = Clock.UtcNow.ToLocalTime();
        var first = Polite(now.AddHours(FirstAfterHours));
        var day = ExperimentController.Variant(ExperimentNames.DUZU_NOTIFICATION_REVAMP) != 2 ? 1
            : retDayNumber >= 1 ? retDayNumber : Utils.GetRandomNumber(1, TextCount + 1);
        var statistic = $"{StatisticsBase + day}";
        foreach (var (name, phylum, due) in new[]
        {
            ("retention_notification_d0", "fourHour", first), ("retention_notification_d1", "nextDay", first.AddDays(1)),
        })
        {
            yield return Wait.Seconds(Pause);
            Queue(name, $"LOCAL_NOTIF_4HOUR_{day}", "LOCAL_NOTIF_4HOUR_ACTION", t >= 1 ? t : (long)(due - now).TotalMilliseconds, phylum: phylum,
                family: statistic, counted: statistic);
        }
    }

    // The features' messages; "t" is the wait in milliseconds.

    /// <param name="title">The token of the title; the message is a token, too.</param>
    /// <param name="place">The lobby's entry to which a press leads: "quest".</param>
    /// <param name="words">The values for the placeholders in the texts.</param>
    public static void QueueLocalNotification(string title, string message, long t, string name, string place = "",
        IReadOnlyDictionary<string, string>? words = null) => Queue(name, title, message, t, place, words);

    public static void QueueLeaderboardEndNotification(long t) =>
        QueueLocalNotification("LB_LEADERBOARD_TOKEN_!", "LEADERBOARD_SOON__NOTIF", t, "leaderboard_result", "leaderboard");
    public static void QueueLBFriendZeroNotification(long t) =>
        QueueLocalNotification("LB_LEADERBOARD_TOKEN_!", "FRIENDS_CLOSE__NOTIF", t, "leaderboard_friend_zero", "leaderboard");

    public static void QueueFreePowerUpEndNotification(long t, long minutes) =>
        Queue("free_powerup_end_notification", "FREE_POWERUPLN_TITLE", "FREE_POWERUPLN_TEXT", t, "power_play", Words("NUM", $"{minutes}"), "powerup_booster",
            isCounted: false);

    public static void QueueAdsMilestoneUnlockNotification(long t, string titleToken, string textToken, string name)
    {
        Queue(name, titleToken, textToken, t, "clip_ladder", phylum: "success", clazz: titleToken, isCounted: false, kingdom: "ads_milestone");
        if (t > 0) TW.StatsController.GetInstance()?.Count("local_notif", 1, "ads_milestone", "send", name, "", "");
    }

    public static void QueueDailyLoginBonusNotification(long t) =>
        Queue("login_bonus_notification", "LOCAL_NOTIF_DAILYBONUS_TITLE", "LOCAL_NOTIF_DAILYBONUS_ACTION", t, "daily_bonus", phylum: "daily_bonus_notif");

    // A quest has one about what waits in it, whatever that is, and one about its end.

    public static void QueueEventEndRemainderNotification(long t, string milestoneId) =>
        QueueQuest("event_end_reminder_notification", "TIME_RUNNING_TOKEN", "LAST_HOUR_TOKEN", t, "Local_Quest_2", milestoneId);
    public static void QueueEventUnClaimedRewardNotification(long t, string milestoneId) =>
        QueueUnclaimedRewardNotification("REWARDS_WAITING_TOKEN", "TIME_RUNNING_TOKEN", InEvent, t, "Local_Quest_1", milestoneId, "quest");
    public static void QueueEventNoProgressNotification(long t, string milestoneId) =>
        QueueQuest(InEvent, "DICE_WAITS_TOKEN", "PENDING_TASK_TOKEN", t, "Local_Quest_3", milestoneId);
    public static void QueueEventMilestoneUnlockNotification(long t, string milestoneId) =>
        QueueQuest(InEvent, "UNLOCKED_MILESTONE_TOKEN", "TASK_AVAILABLE_REWARDS_TOKEN", t, "Local_Quest_4", milestoneId);
    public static void DeleteInGameRemonderNotification() => TWSDKController.Instance.DeleteLocalNotification(InEvent);

    private static void QueueQuest(string name, string title, string message, long t, string source, string milestoneId) =>
        Queue(name, title, message, t, "quest", phylum: source, family: milestoneId, counted: milestoneId);

    public static void QueueUnclaimedRewardNotification(string title, string message, string name, long t, string featureSource, string milestoneId,
        string place, IReadOnlyDictionary<string, string>? words = null) =>
        Queue(name, title, message, t, place, words, featureSource, milestoneId, milestoneId);

    public static void QueueChestUnlockNotification(long t, string chestType, string chestId)
    {
        var text = chestType.ToLowerInvariant() switch
        {
            "gold" => "OPEN_GOLDCHEST_TOKEN",
            "silver" => "OPEN_SILVERCHEST_TOKEN",
            "bronze" => "OPEN_BRONZECHEST_TOKEN",
            _ => "OPEN_CHEST_TOKEN",
        };
        Queue(ChestOpen, "CHEST_UNLOCK_TOKEN", text, t, phylum: ChestOpen, clazz: chestId, counted: chestId);
    }

    /// <summary>Schedules a reminder of a chest that waits. A reminder that is already scheduled isn't put off by every visit.</summary>
    public static void QueueChestWaitingNotification(long t)
    {
        if (Utils.IsPausing(DuzuCache.LastChestWaitingNotification, t / 1000)) return;
        DuzuCache.LastChestWaitingNotification = Clock.UtcNow;
        Queue(ChestsWaiting, "CHEST_WAITING_TOKEN", "CHEST_AVAILABLE_UNLOCK_TOKEN", t, phylum: ChestsWaiting, clazz: "");
    }

    public static void DeleteChestUnlockLN() => TWSDKController.Instance.DeleteLocalNotification(ChestOpen);

    public static void DeleteChestWaitingLN()
    {
        TWSDKController.Instance.DeleteLocalNotification(ChestsWaiting);
        DuzuCache.LastChestWaitingNotification = DateTime.MinValue;
    }

    public static void QueueMiniEventPromoNotification(long t, string eventName) =>
        QueueMiniEvent("mini_event_promo_notification", "ME_LN1_TOKEN", "ME_LN2_TOKEN", t, eventName, "Local_Quest_2");
    public static void QueueMiniEventStartNotification(long t, string eventName) =>
        QueueMiniEvent("mini_event_start_notification", "ME_LN3_TOKEN", "ME_LN4_TOKEN", t, eventName, "mini_event_start_intimation", "");
    public static void QueueMiniEventEndRemainderNotification(long t, string eventName) =>
        QueueMiniEvent("mini_event_end_notification", "ME_LN5_TOKEN", "ME_LN6_TOKEN", t, eventName, "mini_event_event_almost_over");

    private static void QueueMiniEvent(string name, string title, string message, long t, string eventName, string phylum, string clazz = "local") =>
        Queue(name, title, message, t, "mini_event", Words("event_name", eventName), phylum, clazz: clazz);

    public static void QueueTokkaraPassStartNotification(long t, string eventName, string eventType) =>
        Queue(eventType + "_start_notification", "NEW_SEASON_TP", "UNLOCK_TP", t, "season_pass", Words("SEASON", eventName),
            eventType + "_start_intimation", clazz: "");

    public static void QueueTokkaraPassProgressNotification(long t, string textToken) =>
        Queue("tokkara_pass_progress_notification", "FREE_REWARDS_TP", textToken, t, "season_pass", phylum: "tokkara_pass_progress_notification");

    /// <summary>Schedules a message about an offer for players who run low on coins and have hardly paid yet.</summary>
    public static void QueueELPNotification(long t, StarterLadderPackType packType)
    {
        Queue("elp_notification", "SPECIAL_NOTI", "LOWET_NOTI", t, "store", phylum: $"elp_notif_{packType}", isCounted: false);
        if (t > 0) TW.StatsController.CountV2("local_notif_queue", 1, "queue", $"elp_notif_{packType}");
    }

    /// <summary>Schedules what live events remind of, in their own words.</summary>
    public static void QueueGenericEventNotification(string title, string message, long t, string name, string eventId, string place,
        IReadOnlyDictionary<string, string>? words) =>
        Queue(name, title, message, t, place, words, name, eventId, eventId);

    private static Dictionary<string, string> Words(string place, string word) => new() { [place] = word };

    private static void Queue(string name, string title, string message, long t, string place = "", IReadOnlyDictionary<string, string>? words = null,
        string phylum = "", string family = "", string counted = "", string clazz = "local", bool isCounted = true, string kingdom = "display")
    {
        if (t <= 0)
        {
            TWSDKController.Instance.DeleteLocalNotification(name);
            return;
        }
        TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(title, words),
            LanguageManager.Instance.GetText(message, words))
        {
            DeltaTime = t, CustomData = place.Length == 0 ? [] : new() { ["link"] = $"tokkara://open?promo=/{place}" },
            metaData = phylum.Length == 0 ? new() : new(new("local_notif_display", 1, kingdom, phylum, clazz, family, "")),
        });
        if (phylum.Length > 0 && isCounted) TW.StatsController.CountV2("local_notif", 1, "send", phylum, counted);
    }

    /// <summary>Schedules a reminder a day before something ends.</summary>
    /// <param name="secondsLeft">0 when nothing is left to do.</param>
    public static void RemindOfLastDay(string name, string title, long secondsLeft, string place) =>
        QueueLocalNotification(title, "REMIND_LAST_DAY", UntilLastDay(secondsLeft), name, place);

    /// <summary>Milliseconds until the last day of something; 0 when it has begun.</summary>
    public static long UntilLastDay(long secondsLeft) => secondsLeft > TIME_IN_SECONDS.DAY ? UntilPolite(secondsLeft - TIME_IN_SECONDS.DAY) : 0;

    /// <summary>Milliseconds until the player can be told, at a polite hour, of something that happens in so many seconds.</summary>
    /// <param name="earliest">The hour before which nothing is told.</param>
    /// <param name="afterNight">The next day's hour for what would come late in the evening.</param>
    public static long UntilPolite(long seconds, int earliest = Noon, int afterNight = Noon)
    {
        var now = Clock.UtcNow.ToLocalTime();
        return (long)(Polite(now.AddSeconds(seconds), earliest, afterNight) - now).TotalMilliseconds;
    }

    private static DateTime Polite(DateTime time, int earliest = Noon, int afterNight = Noon) =>
        time.Hour > QuietFrom ? time.AddHours(24 - QuietFrom).Date.AddHours(afterNight)
            : time.Hour < earliest ? time.Date.AddHours(earliest)
            : time;

    /// <summary>Schedules one reminder of every kind, ten seconds apart, for developers.</summary>
    public static void TriggerAllLocalNotifs()
    {
        const string Event = "Dummy MiniEvent appears on DevEnv", Milestone = "1";
        const long Apart = 10_000;
        if (ConstantsDuzu.DEVELOPMENT_MODE != "dev") return;
        Action<long>[] all =
        [
            t => QueueTokkaraPassProgressNotification(t, "UNLOCK_TP"), t => QueueTokkaraPassStartNotification(t, "Dummy Season appears on DevEnv", "gp"),
            t => QueueMiniEventStartNotification(t, Event), t => QueueMiniEventEndRemainderNotification(t, Event),
            t => QueueMiniEventPromoNotification(t, Event),
            QueueChestWaitingNotification, t => QueueChestUnlockNotification(t, "gold", "GOLD"),
            t => QueueEventMilestoneUnlockNotification(t, Milestone), t => QueueEventEndRemainderNotification(t, Milestone),
            t => QueueELPNotification(t, StarterLadderPackType.Ladder),
            QueueLBFriendZeroNotification, QueueLeaderboardEndNotification, QueueDailyLoginBonusNotification,
        ];
        foreach (var (i, queue) in all.Index()) queue((i + 1) * Apart);
    }

    /// <summary>Counts that the player came by a notification.</summary>
    public static void HandleLNOnClick(NotifMetaData meta)
    {
        if (meta.statDisplay is { } shown) TW.StatsController.CountV2("local_notif_interact", shown.count, "interact", shown.phylum, "local", shown.family);
    }
}
