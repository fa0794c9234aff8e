namespace Duzu;

/// <summary>Shows a board: the first three on their podium, the others below, the player's own line always in view.</summary>
public sealed class LeaguesLeaderBoardPopup : Component
{
    [Bound] private Label NobodyText = null!, BoardName = null!, SeasonTimeText = null!, EventType = null!, NextLeagueName = null!, NextPrize = null!;
    [Bound] private Picture NextBadge = null!;
    [Bound] private SceneObject NextLeague = null!, NextBadgeLayer = null!, ComingSoonLayer = null!;
    [Bound] private Picture CountedIcon = null!;
    [Bound] private CountryFlag Flag = null!;
    [Bound] private LeagueTierStrip Strip = null!;
    [Bound] private RankingPointsToolTip RankingPointsTooltip = null!;
    [Bound] private LeagueRewardStrip Rewards = null!;
    [Bound] private LeagueWinner[] Winners = null!;
    [Bound] private CellList FLayer = null!;
    [Bound] private LeagueBoosterButton Booster = null!;
    [Bound] private SceneObject LoadingLayer = null!, NobodyYet = null!, _ftueInfoRedDot = null!;
    [Bound] private LeagueAssignedPopup leagueAssignedPopup = null!;
    [Bound] private LeagueCooldownPopup cooldownPopup = null!;
    [Bound] private FtueGenericSequence _ftueGenericSequence = null!;
    private bool isTouring_;
    [Bound] private Button ShareButton = null!;
    [Bound] private SceneObject Plate = null!;
    [Bound] private Looks Clock = null!;
    /// <summary>The tabs with the names of the boards, if there are others than the league's. The leagues' badges take the title's place.</summary>
    [Bound(Optional = true)] private SceneObject? Tabs = null;
    private LeagueCardInfo[] cardInfoList_ = [];
    private LeagueLayer? shown_;

    protected override void OnCreated() => _ftueGenericSequence.SequenceCompleted += OnFtueSeqCompleted;

    protected override void OnEnabled()
    {
        FLayer.Fill = (index, cell) => cell.GetComponent<LeagueCard>()!.SetInfo(cardInfoList_[index]);
        FLayer.ItemOf = index => (object?)cardInfoList_[index].LeaguePlayerInfo?.Pid ?? index;
        FLayer.LengthOf = index => LeagueCard.LengthOf(cardInfoList_[index]);
        Schedule(ShowTime, 0, 1);
        Schedule(TellOfProfiles, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        isTouring_ = false;
    }

    /// <summary>Explains the newer leagues once, to players who know the game from before they were added.</summary>
    private void TryPlayFtueSequence()
    {
        if (isTouring_ || !LeaguePromoFtueTracker.ShouldShowFtue) return;
        isTouring_ = true;
        TW.StatsController.CountV2("popup", 1, "league_additional_tier_ftue", "show");
        _ftueGenericSequence.RestartSequence();
    }

    private void OnFtueSeqCompleted()
    {
        LeaguePromoFtueTracker.MarkPromoSeen();
        TW.StatsController.CountV2("popup", 1, "league_additional_tier_ftue", "hide");
        if (shown_ != null) Show(shown_);
    }

    public void Show(LeagueLayer board)
    {
        var (isOther, isRunning) = (shown_ != board, board.State == LbState.RUNNING);
        (shown_, var cards) = (board, board.Cards);
        SetLeagueHeader(board, cards, isRunning);
        SetLeaguePlayerInfo(isRunning ? [.. board.Arrange(cards.Skip(Winners.Length))] : [], isOther);
        UpdatePromoIndicators(board is LeaguesPopup);
        HideAllLayers();
        // A few friends all stand on the podium.
        NobodyYet.SetActive(isRunning && board is FriendLBPopup && cards.Count <= Winners.Length);
        NobodyText.UpdateTokenAndRefresh(cards.Count < 2 ? "FRIENDS_NONE" : "LB_MORE_FRIENDS");
        if (!isRunning) ShowState(board);
        ShowTime();
        if (isOther && board is LeaguesPopup && isRunning) RankingPointsTooltip.TriggerAnimation();
        if (board is LeaguesPopup && isRunning) TryPlayFtueSequence();
    }

    private void SetLeagueHeader(LeagueLayer board, IReadOnlyList<LeagueCardInfo> cards, bool isRunning)
    {
        var isLeague = board is LeaguesPopup;
        Plate.SetActive(Tabs == null || !isLeague);
        BoardName.UpdateTextAndRefresh(board.Title);
        Strip.Object.SetActive(isLeague);
        if (isLeague) Strip.UpdateTierBadgeColors(Math.Max(1, LeagueController.Instance.MyLeague), LeagueController.Instance.HistoryStats.bestLeague);
        Rewards.Object.SetActive(isLeague && isRunning && Rewards.UpdateRewardsV2Header());
        NextLeague.SetActive(isLeague && isRunning);
        if (isLeague) ShowNextLeague();
        Booster.Object.SetActive(isLeague);
        RankingPointsTooltip.Object.SetActive(isLeague && LeagueController.Instance.IsRankingPointsLeague);
        ShareButton.Object.SetActive(board.ShareText.Length > 0);
        Flag.Object.SetActive(board.Country != null);
        // The flag lies over the beginning of the plate.
        BoardName.Frame.OffsetMin = BoardName.Frame.OffsetMin with { X = board.Country != null ? 164 : 40 };
        if (board.Country is { } country) Flag.Show(country);
        CountedIcon.Object.SetActive(board.EventType.Length > 0);
        CountedIcon.Art = board.PointsIcon;
        EventType.Object.SetActive(board.EventType.Length > 0);
        EventType.UpdateTextAndRefresh(board.EventType);
        Clock.Set("counted", board.EventType.Length > 0);
        for (var i = 0; i < Winners.Length; i++) Winners[i].Show(cards.ElementAtOrDefault(i), board.PointsIcon, board.RewardFor(i + 1));
    }

    /// <summary>Shows the next league, and what its first place brings.</summary>
    private void ShowNextLeague()
    {
        var next = LeagueController.Instance.CanShowNextLeagueInfo() ? LeagueController.Instance.GetNextLeagueDef() : null;
        NextBadgeLayer.SetActive(next != null);
        ComingSoonLayer.SetActive(next == null);
        if (next == null) return;
        NextBadge.Art = LeagueController.BadgeOf(next);
        NextLeagueName.UpdateTokenAndRefresh("LEAGUE_NEXT", ("LEAGUE", LanguageManager.Instance.GetText(LeagueController.TokenOf(next))));
        NextPrize.Text = Utils.GetNewLocaleNumber(next.RewardFor(1));
    }

    /// <summary>Marks what the player hasn't looked at yet: leagues that came later, and the rules.</summary>
    private void UpdatePromoIndicators(bool isLeague)
    {
        Strip.MarkNewTiers(LeaguePromoFtueTracker.ShouldShowFtue);
        _ftueInfoRedDot.SetActive(isLeague && LeaguePromoFtueTracker.ShouldShowInfoDot);
    }

    private void SetLeaguePlayerInfo(LeagueCardInfo[] rows, bool isOther)
    {
        // The list stays where the player has scrolled it, while the players on it change places.
        var isSame = !isOther && rows.Length == cardInfoList_.Length;
        cardInfoList_ = rows;
        var hasPrizes = Array.Exists(rows, row => row.Reward.Entries.Any());
        foreach (var row in rows) row.HasPrizes = hasPrizes;
        FLayer.Docked = Array.FindIndex(rows, row => row.IsMe);
        if (isSame) FLayer.Refill();
        else FLayer.Count = rows.Length;
    }

    private void HideAllLayers()
    {
        foreach (var layer in new[] { LoadingLayer, leagueAssignedPopup.Object, cooldownPopup.Object }) layer.SetActive(false);
    }

    /// <summary>Shows why there is no list: it's loading, a season has ended, or the player isn't on the board yet.</summary>
    private void ShowState(LeagueLayer board)
    {
        switch (board.State)
        {
            case LbState.LOADING:
                LoadingLayer.SetActive(true);
                break;
            case LbState.COOLDOWN_ASSIGNED or LbState.COOLDOWN_UNASSIGNED:
                cooldownPopup.Object.SetActive(true);
                board.SetCoolDownInfo(cooldownPopup);
                break;
            case LbState.UNASSIGNED:
                leagueAssignedPopup.Object.SetActive(true);
                board.ShowLeagueAssignedPopup(leagueAssignedPopup);
                break;
        }
    }

    private void ShowTime()
    {
        if (shown_ == null) return;
        SeasonTimeText.UpdateTextAndRefresh(shown_.Time);
        if (shown_ is LeaguesPopup) Booster.Refresh();
    }

    /// <summary>Points out, once, that a tap on a player's picture opens their profile.</summary>
    private void TellOfProfiles()
    {
        // One after the other.
        if (RankingPointsTooltip.IsSpeaking) Schedule(TellOfProfiles, 1);
        // The first line is close below the prizes.
        else if (FLayer.Visible.Skip(1).FirstOrDefault(row => cardInfoList_[row.Index] is { IsMe: false, LeaguePlayerInfo.isComputer: false }).Cell is { } cell)
            ToolTipFtueHandler.ShowTooltipOnce(TkToolTips.LEAGUE_POPUP_PROFILE_TOOL_TIP, cell.FindDeep("ProfilePic")!, "TAP_TO_VIEW_PROFILE");
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueRankingAssignPopup", "onPlayNowPressed");
        Close();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnHelpPressed()
    {
        SoundManager.Instance.PlayClickSound();
        shown_?.OnInfoClicked();
    }

    private void OnShareClicked()
    {
        if (shown_ != null) LeaderboardShare.Copy(shown_.ShareText, shown_ is CountryLBPopup ? "countryLbPopup" : "friendLbPopup");
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, shown_?.popupName ?? "", "onClosePressed");
        Close();
    }

    private void Close() => PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>());
}

/// <summary>One of the boards of the leagues' popup, and what it has to show while it is chosen.</summary>
public abstract class LeagueLayer : PopupBase
{
    private LeaguesLeaderBoardPopup? board_;

    public bool IsShown { get; private set; }
    public abstract LbState State { get; }
    /// <summary>The popup's name in statistics.</summary>
    public virtual string popupName => "LeagueMainPopup";
    public abstract string Title { get; }
    /// <summary>The country whose flag stands at the title.</summary>
    public virtual Country? Country => null;
    /// <summary>The text for what brings points, where the title says something else.</summary>
    public virtual string EventType => "";
    public abstract string PointsIcon { get; }
    public abstract string Time { get; }
    /// <summary>The players in the order of their places; after a season, as it ended.</summary>
    public abstract IReadOnlyList<LeagueCardInfo> Cards { get; }
    /// <summary>The words to share; empty where nothing can be shared.</summary>
    public virtual string ShareText => "";

    public abstract JSONNode RewardFor(long rank);
    public abstract void ShowLeagueAssignedPopup(LeagueAssignedPopup view);
    public abstract void SetCoolDownInfo(LeagueCooldownPopup view);
    public abstract void OnInfoClicked();

    /// <summary>The lines of the list: the players, with borders and dots between them.</summary>
    public virtual IEnumerable<LeagueCardInfo> Arrange(IEnumerable<LeagueCardInfo> players) => players;

    public void UpdateLeaguesPopupState(bool isActive)
    {
        if (isActive && !IsShown && State == LbState.RUNNING) CountShown();
        IsShown = isActive;
        if (isActive) (board_ ??= Object.GetComponentInChildren<LeaguesLeaderBoardPopup>(true)!).Show(this);
    }

    protected virtual void CountShown() { }

    protected static string Text(string token, string key = "", object? value = null) =>
        LanguageManager.Instance.GetText(token, (key, $"{value}"));
}
