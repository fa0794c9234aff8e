using Vantor;

namespace Duzu;

/// <summary>A new event shows itself once: what there is to win, and when.</summary>
public sealed class CoOpEventIntroPopup : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!, EventDescription = null!, TimerText = null!;
    [Bound] private Picture m_baseImage = null!;
    [Bound] private RewardCards GrandReward = null!;

    private static CoOpController CoOp => CoOpController.Instance;

    public void OnPopupEnable()
    {
        var theme = CoOp.Theme;
        EventName.UpdateTokenAndRefresh(theme.TitleToken);
        EventDescription.UpdateTokenAndRefresh(theme.Asset is { DescriptionToken.Length: > 0 } asset ? asset.DescriptionToken : "COOP_NEWS");
        m_baseImage.Art = theme.ArtOf(theme.Asset?.introPopupBackground ?? "") ?? "";
        if (CoOp.Config?.GetMilestoneTargets() is [.., var last] && GrandReward.Show(TokkaraPassReward.DeserializeBulk(CoOp.Config.GetRewardsForMilestone(last)))) GrandReward.Deal();
        Schedule(UpdateTimer, 0, 1);
    }

    private void UpdateTimer() => TimerText.UpdateTokenAndRefresh(CoOp.HasBegun ? "END_TIMER_TOKEN" : "COOP_STARTS_IN", new Dictionary<string, string> { ["NUM"] = LobbyCard.TimeText(CoOp.SecondsLeft) });

    private void OnStartClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        CoOp.OpenCoOpEventPopup("intro_popup");
    }
}

/// <summary>Newcomers have enough to learn.</summary>
public sealed class CoopIntoPopupLobbyAutoShow : ILobbyAutoShow
{
    private static CoOpController CoOp => CoOpController.Instance;

    public int GetPopUpId() => POPUPS.CO_OP_INTRO_POPUP;
    public int GetPriority() => 10_400;
    public bool CanShow() => CoOp is { IsThere: true, State: <= TournamentState.TOURNAMENT_STARTED, Theme.AssetBundleLoaded: true } && !CoOpController.AvoidAutoIntroPopup && !DuzuCache.GetCoOpEventIntroPopupSeen();
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.SetCoOpEventIntroPopupSeen();
    }
}

/// <summary>What brings the event's currency, and what it's for.</summary>
public sealed class CoOpInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Earn = null!, Turn = null!;

    public void OnPopupEnable()
    {
        var look = CoOpController.Instance.Base;
        var name = Earn.GetComponentInChildren<Label>()!;
        if (look.Asset.ActionNameTokenV2.Length > 0) name.UpdateTokenAndRefresh(look.Asset.ActionNameTokenV2, look.Asset.ActionNameParams);
        else if (look.Asset.ActionNameToken.Length > 0) name.UpdateTokenAndRefresh(look.Asset.ActionNameToken);
        Earn.GetComponentInChildren<Picture>()!.Art = look.CurrencyArt;
        Turn.GetComponentInChildren<Picture>()!.Art = "Art/spin-wheel";
    }
}

/// <summary>The wheel costs more than the player has: games bring it.</summary>
public sealed class CoOpEventInsufficientPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture currencyIcon = null!;
    [Bound] private Label noCurrencyTopText = null!, noCurrencyBottomText = null!;

    private static CoOpController CoOp => CoOpController.Instance;

    public void OnPopupEnable()
    {
        var asset = CoOp.Base.Asset;
        currencyIcon.Art = CoOp.Base.CurrencyArt;
        noCurrencyTopText.UpdateTokenAndRefresh(asset.InsufficientCurrencyTextTopNew is { Length: > 0 } top ? top : "COOP_TOO_LITTLE");
        noCurrencyBottomText.UpdateTokenAndRefresh(asset.InsufficientCurrencyTextBottomNew is { Length: > 0 } bottom ? bottom : "COOP_PLAY_FOR_MORE");
    }

    private void OnPlayNowClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "insufficient_currency", "play", "", CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        PopupController.Instance.HideAllActivePopups();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }
}

/// <summary>Below a result that was won: there is still a seat free in the player's team.</summary>
public sealed class CoOpEventResultScreen : Component
{
    [Bound] private Picture EventIcon = null!;
    [Bound] private Label EventName = null!;

    protected override void OnCreated()
    {
        EventIcon.Art = CoOpController.Instance.Base.LobbyArt;
        EventName.UpdateTokenAndRefresh(CoOpController.Instance.Theme.TitleToken);
    }

    private void OnFormTeamClicked()
    {
        SoundManager.Instance.PlayClickSound();
        GameController.InLobby(() => ActionController.Instance.RunActionOnCondition(new ActionOpenCoOpEvent(), SceneController.Instance.IsLobbyLoaded));
        GameController.Instance.Disconnect(true);
    }
}

/// <summary>Once the lobby stands.</summary>
public sealed class ActionOpenCoOpEvent : LobbyAction
{
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => CoOpController.Instance.OpenCoOpEventPopup("result_screen");
}
