/*
 * Shows the streak event's milestones on one scrolling track and collects the rewards that are
 * ready. Opening the popup draws the current state, then starts one routine that scrolls to the
 * right milestone and claims reward after reward. Each change the controller reports redraws the
 * popup through ShowState, also in the midst of that routine. The two small components below list
 * the rules whose games count.
 */
using System.Collections;

namespace Duzu;

/// <summary>The whole way of the event, with what each milestone brings. What is reached is collected by itself, one after the other.</summary>
public sealed class StreakEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FillTime = 1.5f, ScrollTime = 1, WayTime = 2;
    private const int TilesBefore = 5;

    [Bound] private StreakFire fire = null!;
    [Bound] private StreakShield shield = null!;
    [Bound] private StreakFinalReward finalReward = null!;
    [Bound] private TileProgressBar Track = null!;
    [Bound] private ScrollView TrackView = null!;
    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private Label mileStoneInfo = null!, nextMileStoneIn = null!;
    [Bound] private StreakRuleAvailablity rulesAvailable = null!;

    private Routine? claims_;

    private static StreakEventController Streaks => StreakEventController.Instance;
    /// <summary>
    /// The controller puts a new object here at each refresh, so read it afresh after every yield
    /// instead of keeping it in a local.
    /// </summary>
    private static StreakEventViewData Event => Streaks.Event;

    public void OnPopupEnable()
    {
        Follow(Streaks.Changed, ShowState);
        rulesAvailable.Init(Event.gameConfigs.GetEligibleRules());
        // Gives the track its tiles, which the routine started below looks up by target.
        ShowState();
        finalReward.MsShowAndHide();
        claims_ = StartRoutine(AutoClaimNextAvailableMileStones());
    }

    /// <summary>Goes on collecting after a press on a reward, in case a lost answer has ended the collection.</summary>
    private void OnCollect()
    {
        // True when no routine was started or the last one is done. While one runs, a press starts
        // no second one, which could claim the same reward twice.
        if (claims_ is not { IsDone: false }) claims_ = StartRoutine(AutoClaimNextAvailableMileStones());
    }

    public void OnPopupDisable()
    {
        CancelAll();
        StopAllRoutines();
    }

    private void ShowState()
    {
        if (!IsRunning) return;
        // Also false once the last reward is collected. With no milestones 0 claimed isn't below
        // 0, so this return keeps milestones[^1] below from an empty array.
        if (!Streaks.IsStreakEventActive)
        {
            // What the last claim has brought is seen first.
            Schedule(Hide, ScrollTime);
            return;
        }
        timerUI.UpdateSchedule(Streaks.GetStateModel(), Hide);
        fire.Init(Event.currPoint);
        shield.Init(Event.currLife);
        finalReward.Init(Event.milestones[^1], Event.claimed == Event.milestones.Length);
        ShowTrack(Event.currPoint);
        // With milestones at 10 and 25 and 18 points this reads "8/15", and the label below gets
        // 7.
        mileStoneInfo.Text = Event.isCompleted ? "" : $"{Event.normalizedPoints}/{Event.nextTargetNormalized}";
        nextMileStoneIn.UpdateTokenAndRefresh(Event.isCompleted ? "STREAK_DONE" : "STREAK_TO_NEXT",
            ("NUM", $"{Event.nextTargetNormalized - Event.normalizedPoints}"));
    }

    /// <summary>
    /// Tiles are keyed by target, so two milestones with the same target would throw. Reward states
    /// come from the event and not from the points given, so a reward stays available while the
    /// track is drawn with fewer points.
    /// </summary>
    private void ShowTrack(int points) =>
        Track.SetProgress(Event.milestones[^1].Target, points,
            Event.milestones.Index()
                .ToDictionary(row => row.Item.Target, row => new TileReward(row.Item.Target, row.Item.Reward, Event.GetMilestoneRewardStatus(row.Index))),
            OnCollect);

    private IEnumerator AutoClaimNextAvailableMileStones()
    {
        // The tiles have their places by then.
        yield return null;
        if (Event.RedDotActive) ScrollTo(Event.claimed);
        else
        {
            // Becomes 0 when all rewards are collected, and then no tile is looked up.
            var next = Event.milestones.ElementAtOrDefault(Event.claimed)?.Target ?? 0;
            Track.ScrollFromEndToTileOffset(next, TilesBefore, WayTime);
            yield return Wait.Seconds(WayTime);
            // In a broad window less of the way is seen, and the next milestone might lie outside.
            if (next > 0) TrackView.EnsureVisibility(Track[next].Object, ScrollTime);
        }
        while (Event.RedDotActive)
        {
            // Taken before the claim, which moves Event.claimed on; the old count shows afterwards
            // whether it did.
            var (claimed, target) = (Event.claimed, Event.milestones[Event.claimed].Target);
            yield return HandleProgress(target);
            var claim = TryAutoClaim(Track[target].Reward);
            // A failed or cancelled task counts as completed, too, so success is checked before
            // Result is read, which would throw otherwise.
            yield return Wait.Until(() => claim.IsCompleted);
            // An event that has just ended gives all at once.
            if (!claim.IsCompletedSuccessfully || !claim.Result || Event.claimed == claimed) yield break;
            // What it has brought is seen first.
            yield return Wait.Seconds(ScrollTime);
            yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object) && !DuzuRewardController.Instance.IsShowing);
            if (Event.claimed < Event.milestones.Length) ScrollTo(Event.claimed);
        }
    }

    /// <summary>Fills the way to the milestone.</summary>
    private IEnumerator HandleProgress(int target)
    {
        // For target 25 after 10, the track is set back to 10 and 15 points are filled, even if
        // the player already has 40.
        var before = Event.GetPreviousMilestoneTarget(target);
        ShowTrack(before);
        return Track.AnimateTilesTransition(TileTransitionState.GrayToProgress, FillTime, target - before);
    }

    private static Task<bool> TryAutoClaim(TileProgressRewardObj reward)
    {
        // Counted before the claim, so that points and milestone are those at the time of
        // collecting.
        TW.StatsController.CountV2("button", 1, "streak_event", $"{Event.currPoint}", $"{Event.claimed}", "reward");
        return Streaks.Claim(reward.Button, reward.Frame);
    }

    private void ScrollTo(int milestone) =>
        TrackView.ScrollToTargetObject(Track[Event.milestones[Math.Min(milestone, Event.milestones.Length - 1)].Target].Object, ScrollTime);

    private void OnPlayClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        ActionShowOnlineGamePopup.Create(Event.gameConfigs.GetDefaultRuleType(), Event.gameConfigs.GetDefaultGameType()).RunAction();
    }

    private void OnInfoPressed() =>
        ActionShowGenericPopup.Create("STREAK_EVENT_TOKEN", "STREAK_INFO", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
}

/// <summary>The rules whose games count.</summary>
public sealed class StreakRuleAvailablity : Component
{
    [Bound] private StreakRuleView Rule = null!;
    private readonly List<StreakRuleView> views = [];

    public void Init(IEnumerable<RuleType> rules)
    {
        // Init runs at each opening, so the old copies must go or the rules would pile up. The
        // template isn't in the list and survives.
        foreach (var view in views) view.Object.Destroy();
        views.Clear();
        foreach (var rule in rules)
        {
            views.Add(Views.Copy(Rule, Object));
            views[^1].Init(rule);
        }
    }
}

/// <summary>One of the rules whose games count.</summary>
public sealed class StreakRuleView : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Name = null!;

    public void Init(RuleType rule)
    {
        Icon.Art = RuleArt(rule);
        // The enum member's name serves as the text token, so renaming a member changes which text
        // is looked up.
        Name.UpdateTokenAndRefresh(rule == RuleType.DASH_DEATH ? "DASH" : $"{rule}");
    }

    private static string RuleArt(RuleType rule) => rule switch
    {
        RuleType.RUSH => "Art/rush",
        RuleType.BOLT => "Art/bolt",
        RuleType.DASH_DEATH => "Art/dash",
        _ => "Art/home",
    };
}
