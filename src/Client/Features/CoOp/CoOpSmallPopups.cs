namespace Duzu;

/// <summary>Shows a new event once: what there is to win, and when.</summary>
public sealed class CoOpEventIntroPopup : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!, EventDescription = null!, TimerText = null!;
    [Bound] private Picture m_baseImage = null!;
    [Bound] private GrandRewardsTooltip grandRewardToolTip = null!;

    private static CoOpController CoOp => CoOpController.Instance;

    public void OnPopupEnable()
    {
        var theme = CoOp.Theme;
        EventName.UpdateTokenAndRefresh(theme.TitleToken);
        EventDescription.UpdateTokenAndRefresh(theme.Asset is { DescriptionToken.Length: > 0 } asset ? asset.DescriptionToken : "COOP_NEWS");
        m_baseImage.Art = theme.ArtOf(theme.Asset?.introPopupBackground ?? "") ?? "";
        if (CoOp.Config?.GetMilestoneTargets() is [.., var last])
            grandRewardToolTip.Init(TokkaraPassReward.DeserializeBulk(CoOp.Config.GetRewardsForMilestone(last)));
        Schedule(UpdateTimer, 0, 1);
    }

    private void UpdateTimer()
    {
        if (!CoOp.IsThere) Hide();
        else TimerText.UpdateTokenAndRefresh(CoOp.HasBegun ? "END_TIMER_TOKEN" : "EVENT_START_TIME_TOKEN", ("NUM", LobbyCard.TimeText(CoOp.SecondsLeft)));
    }

    private void OnStartClicked(Button button) => new CoOpEventPopupOpener("intro_popup", button.Object) { OnPopupDisplayed = Hide }.OnButtonClick();
}

/// <summary>Shows the invitation by itself, but not to newcomers, who have enough to learn.</summary>
public sealed class CoopIntoPopupLobbyAutoShow : ILobbyAutoShow
{
    private static CoOpController CoOp => CoOpController.Instance;

    public int GetPopUpId() => POPUPS.CO_OP_INTRO_POPUP;
    public int GetPriority() => 10_400;
    public bool CanShow() =>
        CoOp is { IsThere: true, State: <= TournamentState.TOURNAMENT_STARTED, Theme.AssetBundleLoaded: true } && !CoOpController.AvoidAutoIntroPopup
            && !DuzuCache.GetCoOpEventIntroPopupSeen();

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.SetCoOpEventIntroPopupSeen();
    }
}

/// <summary>Explains what brings the event's currency, and what it's for.</summary>
public sealed class CoOpInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture m_actionIcon = null!, m_currencyIcon = null!;
    [Bound] private Label m_actionName = null!;

    public void OnPopupEnable()
    {
        var look = CoOpController.Instance.Base;
        (m_actionIcon.Art, m_currencyIcon.Art) = (look.ActionArt, look.CurrencyArt);
        if (look.Asset.ActionNameTokenV2.Length > 0) m_actionName.UpdateTokenAndRefresh(look.Asset.ActionNameTokenV2, look.Asset.ActionNameParams);
        else if (look.Asset.ActionNameToken.Length > 0) m_actionName.UpdateTokenAndRefresh(look.Asset.ActionNameToken);
    }
}

/// <summary>Tells that the player has too little of the event's currency to turn the wheel, and that games bring more.</summary>
public sealed class CoOpEventInsufficientPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture actionIcon = null!, currencyIcon = null!, eventIcon = null!;
    [Bound] private Label noCurrencyTopText = null!, noCurrencyBottomText = null!;

    private static CoOpController CoOp => CoOpController.Instance;

    public void OnPopupEnable()
    {
        var asset = CoOp.Base.Asset;
        (actionIcon.Art, currencyIcon.Art, eventIcon.Art) = (CoOp.Base.ActionArt, CoOp.Base.CurrencyArt, CoOp.Base.LobbyArt);
        noCurrencyTopText.UpdateTokenAndRefresh(asset.InsufficientCurrencyTextTopNew is { Length: > 0 } top ? top : "COOP_TOO_LITTLE");
        noCurrencyBottomText.UpdateTokenAndRefresh(asset.InsufficientCurrencyTextBottomNew is { Length: > 0 } bottom ? bottom : "COOP_PLAY_FOR_MORE");
        Follow(CoOp.Changed, HideWhenCompleted);
    }

    /// <summary>Closes the popup when teammates have completed the event.</summary>
    private void HideWhenCompleted()
    {
        if (CoOp.State == TournamentState.USER_COMPLETED) Hide();
    }

    private void OnPlayNowClicked()
    {
        Count("play");
        PopupController.Instance.HideAllActivePopups();
        ActionShowOnlineGamePopup.Create(GameTypeController.Instance.GameTypeIsDuzu() ? RuleType.NONE : RuleType.PARCHEESI, GameType.NONE).RunAction();
    }

    private void OnCloseClicked()
    {
        Count("close");
        Hide();
    }

    private static void Count(string what)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "insufficient_currency", what, "", CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
    }
}

/// <summary>Tells, below the result of a game that was won, that the player's team has a free seat.</summary>
public sealed class CoOpEventResultScreen : Component
{
    [Bound] private Picture EventIcon = null!;

    protected override void OnCreated() => EventIcon.Art = CoOpController.Instance.Base.CurrencyArt;

    private void OnFormTeamClicked()
    {
        SoundManager.Instance.PlayClickSound();
        GameController.InLobby(() => ActionController.Instance.RunActionOnCondition(new ActionOpenCoOpEvent(), SceneController.Instance.IsLobbyLoaded));
        GameController.Instance.Disconnect(true);
    }
}

/// <summary>Opens the event once the lobby is loaded.</summary>
public sealed class ActionOpenCoOpEvent : LobbyAction
{
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => new CoOpEventPopupOpener("result_screen").LoadAndOpenPopup();
}

/// <summary>Shows the rewards of the last milestone.</summary>
public sealed class GrandRewardsTooltip : Component
{
    [Bound] private RewardCards RewardsParent = null!;
    [Bound] private SceneObject MidArrow = null!, RightArrow = null!;

    public void Init(IEnumerable<TokkaraPassReward> rewards)
    {
        if (RewardsParent.Show(rewards)) RewardsParent.Deal();
        SetArrowPosition(false);
    }

    /// <param name="right">Whether the arrow points at the last milestone, at the right; otherwise it points at the middle.</param>
    public void SetArrowPosition(bool right)
    {
        MidArrow.SetActive(!right);
        RightArrow.SetActive(right);
    }
}
