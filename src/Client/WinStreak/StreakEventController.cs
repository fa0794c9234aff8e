/*
 * Holds the event as last told together with the time it arrived, and derives the countdown and
 * all questions of activity from the two. Answers to login, refresh, claim and action go through
 * Take, which replaces the event, renews reminders and bet handlers, and raises Changed. A game
 * result changes only points, lives and state in place. A regular look at the clock asks the
 * server again once the time has run out. The partial classes at the end hook the event into
 * login, lobby and reward sources.
 */
using System.Collections;

namespace Duzu;

/// <summary>The event of wins in a row, as the server has last told it. The streak of good moves within a game is another thing.</summary>
public sealed partial class StreakEventController : AbstractController<StreakEventController>
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;

    /// <summary>
    /// Local time in milliseconds at which Event arrived; the two must be set together, or Left is
    /// wrong.
    /// </summary>
    private long toldAt_;
    private readonly LeftRewards<StreakAnswer> left_ = new("/vantor/streak/grantLeft", answer => Instance.Take(answer.streak));
    /// <summary>
    /// Keeps FollowTime from asking again while an answer is due. Direct calls of Refresh don't
    /// look at it.
    /// </summary>
    private bool isAsking_;
    /// <summary>
    /// Kept so that only one question waits for the lobby at a time.
    /// </summary>
    private Routine? question_;

    public StreakEventInfo Event { get; private set; } = new();
    public event Action? Changed;

    protected override void Initialize() => Schedule(FollowTime, Beat, Beat);

    /// <summary>
    /// changesIn counts from the moment of arrival: 60000 told 45000 ms ago leaves 15000. It stops
    /// at 0.
    /// </summary>
    private long Left => Math.Max(0, Event.changesIn - (Utils.MillisecondsNow() - toldAt_));
    /// <summary>
    /// Rounded down, so it can read 0 during the last second while Left still keeps the event
    /// active.
    /// </summary>
    public long SecondsLeft => Left / 1000;

    /// <summary>Whoever has come to the end sees it until the last reward is collected.</summary>
    public bool IsStreakEventActive => Event.id.Length > 0 && Event.state != FeatureUserState.USER_NONE && Left > 0 && Event.claimed < Event.milestones.Length;

    /// <summary>None runs, and the next one has been told.</summary>
    public bool IsAnnounced => Event.id.Length == 0 && Left > 0 && UserController.GetCurrentUser()?.GamesPLayed >= Event.games && Event.games > 0;

    /// <summary>
    /// 0 without an active event, which also hides the badges at the table and keeps the warning on
    /// leaving away.
    /// </summary>
    public int GetStreakPointsForRuleGameAndBet(RuleType rule, GameType type, long bet) => IsStreakEventActive ? Event.gameConfigs.GetStreakPointsForRuleGameAndBet(rule, type, bet) : 0;

    public void Take(StreakEventInfo streak)
    {
        (Event, toldAt_) = (streak, Utils.MillisecondsNow());
        _TWSDK.NotificationHelper.Remind("streak_start_notification", "STREAK_EVENT_TOKEN", "STREAK_NEWS", IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "win_streak");
        _TWSDK.NotificationHelper.RemindOfLastDay("streak_end_notification", "STREAK_EVENT_TOKEN", IsStreakEventActive ? SecondsLeft : 0, "win_streak");
        // Must follow the new Event, since it registers or unregisters by IsStreakEventActive.
        ShowAtBets();
        left_.Offer(Event.left, "STREAK_EVENT_TOKEN");
        // True when no question was started or the last one is done. A paused streak is then asked
        // about, however the news came.
        if (question_ is not { IsDone: false } && Event.state == FeatureUserState.USER_PAUSED) question_ = StartRoutine(AskInLobby());
        Log.Tell(Changed);
    }

    /// <summary>The table knows before the server is asked.</summary>
    internal void Take(StreakResult result)
    {
        (Event.points, Event.lives, Event.state) = (result.EP, result.Lives, result.State);
        // toldAt_ stays as it was, because a game result says nothing about the time; the
        // countdown runs on from the last server answer.
        Log.Tell(Changed);
    }

    /// <summary>A streak that broke while nobody was there, or went unanswered after the game.</summary>
    private IEnumerator AskInLobby()
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        // Looked at again, since the streak may have been restored or let go during the wait.
        if (Event.state == FeatureUserState.USER_PAUSED) StreakGsPopup.Show(StreakGameEndPopupContext.OfBroken(Event), () => { });
    }

    private void FollowTime()
    {
        // Left stays 0 after a failed request, so the next beat tries again. With games at 0
        // nothing is asked. The task isn't awaited here; Log.Watch takes it.
        if (Left == 0 && Event.games > 0 && !isAsking_ && !NetworkController.Instance.IsUserOffline()) Log.Watch(Refresh());
    }

    public async Task Refresh()
    {
        isAsking_ = true;
        try
        {
            // A failed answer leaves the old event in place.
            if (await Server.Call<StreakAnswer>("/vantor/streak") is { Success: true } answer) Take(answer.Payload!.streak);
        }
        finally { isAsking_ = false; }
    }

    /// <summary>The next reward flies from where it stands.</summary>
    public async Task<bool> Claim(Button button, Frame from)
    {
        // The number of claimed milestones is also the index of the next: with 2 claimed, index 2
        // is the third. No answer leaves the event unchanged. The namespace is needed because
        // Claim alone means this method.
        if (await Duzu.Claim.Take<StreakAnswer>(button, "/vantor/streak/grantReward", new CollectStreakReward { fid = Event.id, milestone = Event.claimed }, from, closes: false) is not { } answer) return false;
        Take(answer.streak);
        return true;
    }

    /// <summary>Restores a broken streak, or lets it fall back.</summary>
    public async Task<bool> TakeAction(Button button, string action, int cost = 0)
    {
        Utils.ShowSpinner(button.Object);
        var answer = await Server.Call<StreakAnswer>("/vantor/streak/action", new StreakAction { fid = Event.id, Uri = action, cost = cost });
        Utils.HideSpinner(button.Object);
        // The server's answer replaces the event; on failure the player gets an explanation and
        // the streak stays as it was.
        if (answer.Success) Take(answer.Payload!.streak);
        else Duzu.Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        return answer.Success;
    }

    public static void ShowPopup() => ActionShowPopup.Create(POPUPS.STREAK_EVENT).RunAction();
}

public static partial class LoginSteps
{
    /// <summary>
    /// These fields exist for their initialisers, which register the steps.
    /// </summary>
    public static readonly bool WinStreak = Told<StreakEventInfo>("winStreak", streak => StreakEventController.Instance.Take(streak));
    public static readonly bool StreaksAtTable = Settled.Add(_ => StreakEventController.Instance.TakePart());
}

public static partial class LobbyEntries
{
    private static StreakEventController Streak => StreakEventController.Instance;

    /// <summary>
    /// The delegates read the event whenever they are called, so the entry follows each Take.
    /// Progress runs from the kept points to the next target: kept 10, points 16 and target 20 give
    /// 6 / 10 = .6; with no next milestone it is full. News appears only while the points are 0.
    /// </summary>
    public static readonly LobbyEntry WinStreak = new()
    {
        Name = "win_streak", Place = LobbyPlace.Event, Priority = 8, Colour = "berry", Picture = "Art/torch", Token = "STREAK_EVENT_TOKEN",
        IsThere = () => Streak.IsStreakEventActive, SecondsLeft = () => Streak.SecondsLeft, Feature = DuzuFeature.STREAK_EVENT,
        Badge = () => Streak.Event.HasReward ? 1 : 0,
        Progress = () => Streak.Event is var streak && streak.Next is { } next ? ((float)(streak.points - streak.Kept) / (next.Target - streak.Kept), next.Target) : (1, streak.points),
        News = () => Streak.Event.points == 0 ? new($"win_streak_{Streak.Event.id}", "STREAK_NEWS") { SecondsLeft = () => Streak.SecondsLeft } : null,
        Open = StreakEventController.ShowPopup,
    };

    /// <summary>
    /// Never there together with WinStreak: IsAnnounced needs an empty id, an active event a filled
    /// one.
    /// </summary>
    public static readonly LobbyEntry NextWinStreak = new()
    {
        Name = "win_streak_soon", Place = LobbyPlace.Hub, Picture = "Art/torch", Token = "STREAK_EVENT_TOKEN", IsThere = () => Streak.IsAnnounced,
        Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(Streak.SecondsLeft) }),
        Open = () => ActionShowGenericPopup.Create("STREAK_EVENT_TOKEN", "STREAK_INFO", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction(),
    };
}

public static partial class RewardSources
{
    /// <summary>A milestone that the player hasn't reached yet brings it.</summary>
    public static readonly bool WinStreak = Add(DuzuFeature.STREAK_EVENT, (type, id) =>
        StreakEventController.Instance is var streaks && streaks.IsStreakEventActive && streaks.Event.milestones.Skip(streaks.Event.claimed).Any(milestone => Holds(milestone.reward, type, id))
            ? new("Art/torch", "STREAK_EVENT_TOKEN", StreakEventController.ShowPopup) : null);
}
