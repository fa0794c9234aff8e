using System.Collections;

namespace Duzu;

/// <summary>The whole way of the event, with what each milestone brings. What is reached is collected by itself, one after the other.</summary>
public sealed class StreakEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FillTime = 1.5f, ScrollTime = 1;

    [Bound] private StreakFire Fire = null!;
    [Bound] private StreakShield Shield = null!;
    [Bound] private StreakFinalReward FinalReward = null!;
    [Bound] private TileProgressBar Track = null!;
    [Bound] private ScrollView TrackView = null!;
    [Bound] private ScheduleTimerUI TimerUI = null!;
    [Bound] private Label MileStoneInfo = null!, NextMileStoneIn = null!;
    [Bound] private StreakRuleView Rule = null!;
    [Bound] private SceneObject Rules = null!;

    private readonly List<StreakRuleView> rules_ = [];

    private static StreakEventController Streaks => StreakEventController.Instance;
    private static StreakEventViewData Event => Streaks.Event;

    public void OnPopupEnable()
    {
        Streaks.Changed += ShowState;
        ShowRules();
        ShowState();
        FinalReward.MsShowAndHide();
        StartRoutine(AutoClaimNextAvailableMileStones());
    }

    public void OnPopupDisable()
    {
        CancelAll();
        StopAllRoutines();
        Streaks.Changed -= ShowState;
    }

    private void ShowState()
    {
        if (!IsRunning) return;
        if (!Streaks.IsStreakEventActive)
        {
            // What the last claim has brought is seen first.
            Schedule(Hide, ScrollTime);
            return;
        }
        TimerUI.UpdateSchedule(Streaks.GetStateModel(), Hide);
        Fire.Init(Event.currPoint);
        Shield.Init(Event.currLife);
        FinalReward.Init(Event.milestones[^1], Event.claimed == Event.milestones.Length);
        ShowTrack(Event.currPoint);
        MileStoneInfo.Text = Event.isCompleted ? "" : $"{Event.normalizedPoints}/{Event.nextTargetNormalized}";
        NextMileStoneIn.UpdateTokenAndRefresh(Event.isCompleted ? "STREAK_DONE" : "STREAK_TO_NEXT", new Dictionary<string, string> { ["NUM"] = $"{Event.nextTargetNormalized - Event.normalizedPoints}" });
    }

    private void ShowTrack(int points) => Track.SetProgress(Event.milestones[^1].Target, points, Event.milestones.Index().ToDictionary(row => row.Item.Target, row => new TileReward(row.Item.Target, row.Item.Reward, Event.GetMilestoneRewardStatus(row.Index))));

    private void ShowRules()
    {
        foreach (var rule in rules_) rule.Object.Destroy();
        rules_.Clear();
        foreach (var rule in Event.gameConfigs.GetEligibleRules())
        {
            rules_.Add(Views.Copy(Rule, Rules));
            rules_[^1].Init(rule);
        }
    }

    private IEnumerator AutoClaimNextAvailableMileStones()
    {
        // The tiles have their places by then.
        yield return null;
        ScrollTo(Event.claimed);
        while (Event.RedDotActive)
        {
            var (before, target) = (Event.claimed == 0 ? 0 : Event.milestones[Event.claimed - 1].Target, Event.milestones[Event.claimed].Target);
            ShowTrack(before);
            yield return Track.AnimateProgress(TileTransitionState.GrayToProgress, FillTime, target - before);
            TW.StatsController.CountV2("button", 1, "streak_event", $"{Event.currPoint}", $"{Event.claimed}", "reward");
            var claim = Streaks.Claim(Track[target].Reward.Button, Track[target].Reward.Frame);
            yield return Wait.Until(() => claim.IsCompleted);
            if (!claim.IsCompletedSuccessfully || !claim.Result) yield break;
            // What it has brought is seen first.
            yield return Wait.Seconds(ScrollTime);
            yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object));
            if (Event.claimed < Event.milestones.Length) ScrollTo(Event.claimed);
        }
    }

    private void ScrollTo(int milestone) => TrackView.ScrollToTargetObject(Track[Event.milestones[Math.Min(milestone, Event.milestones.Length - 1)].Target].Object, ScrollTime);

    private void OnPlayClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        ActionShowOnlineGamePopup.Create(Event.gameConfigs.GetDefaultRuleType(), Event.gameConfigs.GetDefaultGameType()).RunAction();
    }

    private void OnInfoPressed() => ActionShowGenericPopup.Create("STREAK_EVENT_TOKEN", "STREAK_INFO", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
}

/// <summary>A rule whose games count.</summary>
public sealed class StreakRuleView : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Name = null!;

    public void Init(RuleType rule)
    {
        Icon.Art = RuleArt(rule);
        Name.UpdateTokenAndRefresh(rule == RuleType.DASH_DEATH ? "DASH" : $"{rule}");
    }

    private static string RuleArt(RuleType rule) => rule switch { RuleType.RUSH => "Art/rush", RuleType.BOLT => "Art/bolt", RuleType.DASH_DEATH => "Art/dash", _ => "Art/home" };
}
