using Vantor;

namespace Duzu;

/// <summary>
/// The team's event: what they build, who they are, how far they have come, and the wheel that brings them on. Each time it opens it shows what has been
/// gained since the player last looked, milestone by milestone, and then offers what that has brought.
/// </summary>
public sealed class CoOpEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float TOOLTIP_DELAY = 5, UntilReplay = .5f, LongestGrowth = 4, Dimmed = .35f, FocusTime = .3f, StageHeight = .295f, LargestStage = 700;

    [Bound] private PopupTheme EventTheme = null!;
    [Bound] private Label TimerText = null!, TeamFormationText = null!, ShareTextCompleted = null!, PointsText = null!, MilestoneProgressText = null!;
    [Bound] private CoOpEventHudLayer HudLayer = null!;
    [Bound] private CoOpEventCurrencyWalletHud m_WalletHud = null!;
    [Bound] private TeammateInfo Teammate = null!;
    [Bound] private ProgressionWithMilestone Milestone = null!;
    [Bound] private SceneObject TeammatesLayerParent = null!, ProgressionLayerParent = null!;
    [Bound] private SpinWheelUi MiniGame = null!;
    [Bound] private GrandRewardsTooltip GrandRewardTooltip = null!;
    [Bound] private CanvasGroup Panel = null!, TeamLayer = null!, ProgressionLayer = null!, MiniGameLayer = null!, GrandRewardPromoIcon = null!;
    [Bound] private Button ShareButton = null!;
    [Bound] private PopupExactSequence anim = null!;
    [Bound] private ShareView m_shareView = null!;
    [Bound] private Frame Below = null!;
    /// <summary>The places for the tooltip with the last milestone's rewards: before the event begins, and later.</summary>
    [Bound] private SceneObject Early = null!, Late = null!;

    private readonly List<TeammateInfo> teammatesInfoView_ = [];
    private readonly List<ProgressionWithMilestone> progressionWithMilestones_ = [];
    /// <summary>The event whose milestones are shown.</summary>
    private GlobalEventConfig? shownConfig_;
    private string eventKey_ = "", m_source = "";
    /// <summary>The team's points, as they are shown.</summary>
    private int m_currentMilestoneProgressed;
    private bool isReplaying_, hasCelebrated_;

    /// <param name="source">Where the player has come from.</param>
    public void Init(string source) => m_source = source;

    private static CoOpController CoOp => CoOpController.Instance;
    private static TournamentState State => CoOp.State;
    private static bool IsRunning_ => State == TournamentState.TOURNAMENT_STARTED;
    /// <summary>Whether nothing can be won any more.</summary>
    private static bool IsOver => State > TournamentState.TOURNAMENT_STARTED;

    protected override void OnCreated()
    {
        EventTheme.Init(OnThemeViewClicked);
        MiniGame.Started += () => m_WalletHud.SetCurrency(CoOp.GetCurrency());
        MiniGame.Ended += () => Log.Watch(UpdateProgressBar());
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>Makes room for the picture of what the team builds. In an upright window it's smaller when the window is low.</summary>
    private void Arrange() => Below.Stretch(top: PopupLayer.IsBroad(Frame.Size) ? 0 : Math.Min(LargestStage, Frame.Height * StageHeight));

    public void OnPopupEnable()
    {
        Arrange();
        Count("show");
        // Whoever has found it needs no invitation.
        DuzuCache.SetCoOpEventIntroPopupSeen();
        (isReplaying_, hasCelebrated_) = (false, false);
        SetFocusMode(false);
        foreach (var seat in teammatesInfoView_) seat.AllowNudge();
        CoOp.BlockMiniGame(false);
        CoOp.BlockBackButton(false);
        Follow(CoOp.Changed, Refresh);
        Follow(GlobalTeamController.Instance.OnTeamUpdated, OnTeamUpdate);
        Follow(SpinWheelController.Instance.Configured, SetMiniGameLayer);
        SpinWheelController.Instance.Refresh();
        Begin();
        if (CoOp.GetTeam() is { } team) GlobalTeamController.Instance.SendFetchInfo(team.TeamId);
        Schedule(UpdateTimer, 0, 1);
        CountPoints();
        if (!IsOver && CoOp.GetTeammatesCount() < 2)
        {
            EventTheme.ShowToolTip();
            WaveOnTeammates();
        }
        anim.Configure(TeammatesLayerParent, teammatesInfoView_.Select(seat => seat.Frame), Panel, TeamFormationText.GetComponent<CanvasGroup>()!,
            GrandRewardPromoIcon, GrandRewardTooltip.GetComponent<CanvasGroup>()!);
        if (!CoOp.HasBegun && !DuzuCache.GetCoOpEventIntroAnimationSeen())
        {
            DuzuCache.SetCoOpEventAnimationSeen();
            anim.PlayIntro();
            return;
        }
        anim.ForceToFinalVisualState();
        if (!IsOver) anim.PlayFingerOnly();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        anim.ForceToFinalVisualState();
        CoOp.BlockMiniGame(false);
        CoOp.BlockBackButton(false);
        EventTheme.Clear();
        // A closed popup lives on unseen: nobody hears the wheel in the lobby.
        MiniGameLayer.Object.SetActive(false);
    }

    /// <summary>Shows the event as the player last saw it.</summary>
    private void Begin()
    {
        eventKey_ = CoOp.GetCurrentEventUniqueKey();
        m_currentMilestoneProgressed = Math.Min(DuzuCache.GetLastProgressSeen(), CoOp.EventProgress);
        SetProgressionLayer();
        SetTeammates(false);
        SetEventAsset();
        SetMiniGameLayer();
        if (CoOp.HasBegun) Schedule(() => Log.Watch(UpdateProgressBar()), UntilReplay);
        if (IsOver) HideRewards();
        else SetRewards();
    }

    /// <summary>Counts everybody's points, for statistics, when the popup opens.</summary>
    private static void CountPoints()
    {
        var (team, id) = (CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        foreach (var player in GlobalTeamController.Instance.GetTeammates(team, addMySelfInFront: true))
        {
            if (GlobalEventsController.Instance.GetPlayerDataForEvent(CoOp.GetEventId(), player.Pid) is not { } data) continue;
            var (kingdom, phylum) = player.Pid == CoOpController.Me
                ? ("self_points_at_launch", $"{CoOp.GetCurrentMilestoneFromProgression(CoOp.EventProgress)}")
                : ("friends_points_at_launch", player.Pid);
            TW.StatsController.CountV2("visit", (int)data.Progress, kingdom, phylum, $"{CoOp.EventProgress}", team, id);
        }
    }

    private void SetEventAsset()
    {
        if (CoOp.Theme.Asset is { BackgroundMusic.Length: > 0 } asset) CoOp.Theme.PlayMusic(asset.BackgroundMusic, this);
        EventTheme.SetTooltipShow(State != TournamentState.USER_COMPLETED);
        HudLayer.Init(CoOp.Theme.TitleToken, OnBackPressed);
        EventTheme.SetTheme();
        EventTheme.SetMilestoneStage(CoOp.getStageIndexForProgression(m_currentMilestoneProgressed), DuzuCache.GetCoOpEventStageSkipEntry(), static () => { });
        // Its pictures may still be on their way.
        if (EventTheme.m_currentMilestoneAnimation != null) DuzuCache.SetCoOpEventStageSkipEntry();
    }

    private void SetMiniGameLayer()
    {
        MiniGame.Init();
        SetApplicableLayer();
    }

    /// <summary>Shows what has changed in the event while the popup is open.</summary>
    private void Refresh()
    {
        if (eventKey_ != CoOp.GetCurrentEventUniqueKey())
        {
            EventTheme.Clear();
            Begin();
            return;
        }
        if (EventTheme.m_currentMilestoneAnimation == null) SetEventAsset();
        SetTeammates(true);
        if (MiniGame.IsBusy) return;
        MiniGame.SetCurrency();
        ShowBalance();
        Log.Watch(UpdateProgressBar());
    }

    private void OnTeamUpdate(string teamId)
    {
        if (CoOp.GetTeammatesCount() > 1) anim.HideFinger();
        Refresh();
    }

    private void ShowBalance()
    {
        m_WalletHud.Init(CoOp.Base.CurrencyArt, CoOp.GetCurrency());
        PointsText.Text = Utils.GetLocaleNumber(m_currentMilestoneProgressed);
        MilestoneProgressText.UpdateTokenAndRefresh("COLLECTION_EVENTS_MILESTONE_TEXT",
            ("NUM", $"{CoOp.getStageIndexForProgression(m_currentMilestoneProgressed)}"), ("TOTAL", $"{progressionWithMilestones_.Count}"));
    }

    private void SetTeammates(bool animate)
    {
        var players = GlobalTeamController.Instance.GetTeammates(CoOp.GetTeam()?.TeamId ?? "", addMySelfInFront: true);
        while (teammatesInfoView_.Count < CoOp.GetMaxTeamSize())
        {
            var seat = Views.Copy(Teammate, TeammatesLayerParent);
            seat.Init(teammatesInfoView_.Count + 1, OnInviteClicked);
            teammatesInfoView_.Add(seat);
        }
        var hasNews = CoOp.GetUnSeenInvitesCount() > 0;
        foreach (var (i, seat) in teammatesInfoView_.Index())
        {
            seat.SetPlayerInfo(players.ElementAtOrDefault(i), animate);
            seat.SetRedDot(hasNews && i == players.Count);
            seat.DisableInteractions(IsOver);
        }
    }

    private void SetProgressionLayer()
    {
        foreach (var view in progressionWithMilestones_) view.Object.Destroy();
        progressionWithMilestones_.Clear();
        shownConfig_ = CoOp.Config;
        var targets = CoOp.Config?.GetMilestoneTargets() ?? [];
        foreach (var (i, target) in targets.Index())
        {
            var view = Views.Copy(Milestone, ProgressionLayerParent);
            view.Init(new()
            {
                currentMilestone = CoOp.GetCurrentMilestoneFromProgression(m_currentMilestoneProgressed), milestoneNumber = i + 1, currentTarget = target,
                prevTarget = i > 0 ? targets[i - 1] : 0,
                milestoneProgress = m_currentMilestoneProgressed, reward = CoOp.Config!.GetRewardsForMilestone(target),
            });
            view.GetComponent<Button>()!.Clicked += i == targets.Length - 1 ? OnGrandRewardIconClicked : view.onClickInfoOfReward;
            progressionWithMilestones_.Add(view);
        }
    }

    /// <summary>Shows the parts of the popup that belong to the event's state: announced, running or over.</summary>
    private void SetApplicableLayer()
    {
        var hasSeenAll = m_currentMilestoneProgressed >= CoOp.EventProgress;
        ProgressionLayer.Object.SetActive(CoOp.HasBegun);
        GrandRewardPromoIcon.Object.SetActive(!CoOp.HasBegun);
        MiniGameLayer.Object.SetActive(IsRunning_ && SpinWheelController.Instance.Config != null);
        TeamFormationText.Object.SetActive(!CoOp.HasBegun);
        var isDone = IsOver && hasSeenAll && !isReplaying_;
        ShareButton.Object.SetActive(isDone);
        ShareTextCompleted.Object.SetActive(isDone);
        ShareTextCompleted.UpdateTokenAndRefresh(State == TournamentState.USER_COMPLETED ? "CO_OP_COMPLETED_GENERIC" : "CO_OP_OVER", ("NAME", CoOp.EventTitle));
        if (isDone) EventTheme.SetTooltipShow(false);
        if (isDone && !hasCelebrated_)
        {
            hasCelebrated_ = true;
            ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS_SMALL }).RunAction();
        }
        ShowBalance();
    }

    /// <summary>Shows the milestones anew when they have changed while the popup is open.</summary>
    private void FollowConfig()
    {
        if (shownConfig_ != CoOp.Config) SetProgressionLayer();
    }

    /// <summary>Fills the bars to the team's present progress. What the team builds grows at each milestone that is reached.</summary>
    private async Task UpdateProgressBar()
    {
        // The wheel may have come to rest after it was closed.
        if (!IsRunning || isReplaying_ || MiniGame.IsBusy || !CoOp.HasBegun) return;
        FollowConfig();
        isReplaying_ = true;
        CoOp.BlockMiniGame(true);
        var showing = PopupComponent.Showing;
        try
        {
            while (m_currentMilestoneProgressed < CoOp.EventProgress && showing.IsOpen)
            {
                var number = CoOp.GetCurrentMilestoneFromProgression(m_currentMilestoneProgressed);
                if (progressionWithMilestones_.ElementAtOrDefault(number - 1) is not { } view) break;
                var target = CoOp.Config!.GetMilestoneTargets()[number - 1];
                // Beyond the last one nothing is left to fill.
                var next = m_currentMilestoneProgressed >= target ? CoOp.EventProgress : Math.Min(target, CoOp.EventProgress);
                view.SetRequirements(view.GetRequirements() with { currentMilestone = number, milestoneProgress = next });
                await view.UpdateProgressionAndText();
                if (!showing.IsOpen) return;
                var hasReached = m_currentMilestoneProgressed < target && next >= target;
                m_currentMilestoneProgressed = next;
                DuzuCache.SetLastProgressSeen(next);
                ShowBalance();
                if (hasReached) await Celebrate(number);
            }
        }
        finally
        {
            if (showing.IsOpen)
            {
                isReplaying_ = false;
                CoOp.BlockMiniGame(false);
            }
        }
        if (!showing.IsOpen) return;
        FollowConfig();
        SetApplicableLayer();
        if (!PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) CoOp.OfferRewards(SetApplicableLayer);
    }

    /// <summary>Lets the picture of what the team builds grow at a milestone. Everything else is dimmed meanwhile.</summary>
    private async Task Celebrate(int milestone)
    {
        SoundManager.Instance.PlaySound(milestone == progressionWithMilestones_.Count ? SOUNDS.EVENT_REWARD_GRANT : SOUNDS.EVENT_MILESTONE_REWARD_GRANT,
            SOUNDPOOL.COMMON);
        SetFocusMode(true);
        var (grown, showing) = (new TaskCompletionSource(), PopupComponent.Showing);
        EventTheme.SetMilestoneStage(milestone, false, () => grown.TrySetResult());
        // What can't be shown holds up nobody.
        _ = Tween.Call(LongestGrowth, () => grown.TrySetResult()).TiedTo(this);
        await grown.Task;
        if (!showing.IsOpen) return;
        SetFocusMode(false);
        if (progressionWithMilestones_.ElementAtOrDefault(milestone) is { } next)
            next.Init(next.GetRequirements() with { currentMilestone = milestone + 1, milestoneProgress = m_currentMilestoneProgressed });
    }

    private void SetFocusMode(bool on)
    {
        foreach (var layer in new[] { TeamLayer, ProgressionLayer, MiniGameLayer })
            Tween.To(() => layer.Opacity, value => layer.Opacity = value, on ? Dimmed : 1, FocusTime).Target(layer);
    }

    private void UpdateTimer()
    {
        if (!CoOp.IsThere)
        {
            Hide();
            return;
        }
        // The event has just begun, or ended.
        if (ProgressionLayer.Object.ActiveSelf != CoOp.HasBegun || MiniGameLayer.Object.ActiveSelf && !IsRunning_) Begin();
        TimerText.UpdateTokenAndRefresh(CoOp.HasBegun ? "END_TIMER_TOKEN" : "EVENT_START_TIME_TOKEN", ("NUM", LobbyCard.TimeText(CoOp.SecondsLeft)));
    }

    /// <summary>Shows the rewards of the last milestone: all the time before the event begins, and later for some seconds.</summary>
    private void SetRewards()
    {
        if (CoOp.Config?.GetMilestoneTargets() is not [.., var last]) return;
        GrandRewardTooltip.Object.SetParent(CoOp.HasBegun ? Late : Early, keepPlace: false);
        GrandRewardTooltip.Object.SetActive(true);
        GrandRewardTooltip.Init(TokkaraPassReward.DeserializeBulk(CoOp.Config.GetRewardsForMilestone(last)));
        GrandRewardTooltip.SetArrowPosition(CoOp.HasBegun);
        Cancel(nameof(HideRewards));
        if (CoOp.HasBegun) Schedule(HideRewards, TOOLTIP_DELAY);
    }

    private void HideRewards() => GrandRewardTooltip.Object.SetActive(false);

    private void OnGrandRewardIconClicked()
    {
        SoundManager.Instance.PlayClickSound();
        var isShown = GrandRewardTooltip.Object.ActiveSelf;
        TW.StatsController.CountV2("popup", 0, "reward_preview", isShown ? "hide" : "show", "CoOpEvent", CoOp.GetEventId());
        if (isShown) HideRewards();
        else SetRewards();
    }

    private void OnThemeViewClicked()
    {
        TW.StatsController.CountV2("button", 1, "animate_vantor", "", "", CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        WaveOnTeammates();
    }

    private void WaveOnTeammates()
    {
        // The wave begins at the seats' places, which new seats don't have yet.
        TeammatesLayerParent.LayoutRebuild();
        foreach (var seat in teammatesInfoView_.Where(seat => !seat.IsSelfView())) seat.AnimateWave();
    }

    private void OnShareButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 0, "CoOpEventPopup", "share", m_source);
        if (m_shareView.Init()) m_shareView.Share(State);
    }

    /// <summary>Hides the red dots when a free seat is pressed: the list that it opens shows all invitations.</summary>
    private void OnInviteClicked()
    {
        foreach (var seat in teammatesInfoView_) seat.SetRedDot(false);
    }

    /// <summary>Keeps the popup open while the wheel turns.</summary>
    public override bool OnBack() => !CoOp.CanGoBack();

    private void OnBackPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 0, "CoOpEventPopup", "back", m_source);
        if (!CoOp.CanGoBack()) return;
        Hide();
        Count("hide");
    }

    private static void Count(string what) => TW.StatsController.CountV2("popup", 1, "CoOpEvent", what, "CheckAndShowUncollectedFlow", "", CoOp.GetEventId());
}
