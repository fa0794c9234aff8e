namespace Duzu;

/// <summary>
/// Stands over the board while a private table waits for its players: the code to pass on, the bet, and the host's button
/// to begin.
/// </summary>
public abstract class BaseJoinPrivateTablePopup : PopupBase
{
    private const float MessageStays = 2;
    private const string NewFlowExperiment = ExperimentNames.DUZU_FTUE_NEW_PRIVATE_FLOW;

    [Bound] private Label PrivateKey = null!;
    [Bound] private Label BetAmount = null!;
    [Bound] protected Button StartButton = null!;
    protected bool isHost { get; private set; }
    /// <summary>Whether the first game of all is to be one with friends.</summary>
    protected bool isNewUser { get; private set; }
    protected string privateKey { get; private set; } = "";

    public static int GetPopupName() => ExperimentController.Variant(NewFlowExperiment) < 2
        ? POPUPS.JOIN_PRIVATE_TABLE : POPUPS.NEW_JOIN_PRIVATE_TABLE_POPUP;

    public virtual void Initialize(bool host, string key, long betAmount, bool newUser, GameType tp)
    {
        (privateKey, isNewUser) = (key, newUser);
        PrivateKey.Text = key;
        ShowBet(betAmount);
        UpdateEnabledState();
    }

    /// <summary>
    /// Whether a list is open that stays when somebody sits down: the host's list of players to remove or, while seats are free, the list of friends to invite.
    /// </summary>
    public static bool KeepsList => GameController.Instance is { Game: { IsGameOver: false } game } games && game.IsPrivate() && !game.IsActive()
        && !game.IsInCountDown()
        && (PopupController.Instance.IsActive(POPUPS.PLAYER_KICK_POPUP) && games.AmIHost()
            || PopupController.Instance.IsActive(POPUPS.FRIENDS_ACTIONS_POPUP) && game.GetSeatedPlayers() < SeatMap.Seats);

    /// <summary>Shows who is there, after somebody has come or gone.</summary>
    public static void Refresh()
    {
        PopupController.Instance.GetPopup(GetPopupName(), true)?.GetComponent<BaseJoinPrivateTablePopup>()?.UpdateEnabledState();
        PopupController.Instance.GetPopup(POPUPS.PLAYER_KICK_POPUP, true)?.GetComponent<PlayerKickPopup>()?.RefreshCards();
        PopupController.Instance.GetPopup(POPUPS.FRIENDS_ACTIONS_POPUP, true)?.GetComponent<FriendsActionsPopup>()?.Refresh();
    }

    protected override void OnEnabled()
    {
        Follow(GameController.OnBetAmtUpdated, OnBetChanged);
        Follow(Stage.Reshaped, LiftInvites);
        Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, (_, _, _) => LiftInvites());
    }

    /// <summary>Lifts the buttons that call friends to the free seats above the popup, unless the window is broad or something else has opened.</summary>
    private void LiftInvites()
    {
        if (ActionController.Instance.componentHolder_ is not { } table) return;
        if (PopupController.Instance.IsOnTop(Object) && !PopupLayer.IsBroad(Frame.Size))
            PopupController.Instance.ShowCanvasOnTop(table.InGameHudComponent.InviteLayer);
        else PopupController.Instance.ResetHudCanvas();
    }

    private void OnBetChanged() => ShowBet(GameController.Instance.GetBetAmount());
    private void ShowBet(long coins) => BetAmount.Text = Utils.GetLocaleNumber(coins);

    public virtual void UpdateEnabledState()
    {
        // The host may have gone and left the table to somebody else.
        isHost = GameController.Instance.AmIHost();
        StartButton.Object.SetActive(isHost);
        // The last friend may have gone just as the host began.
        Utils.HideSpinner(StartButton.Object, false);
        StartButton.Interactable = GameController.Instance.CanShowStartButton();
    }

    protected void StartGame()
    {
        SoundManager.Instance.PlayClickSound();
        var game = GameController.Instance.Game;
        TW.StatsController.CountV2("button", 1, "join_private_popup", "onGameStartPressed", game?.RoomId ?? "",
            $"{game?.GetSeatedPlayers()}", $"{game?.RuleType}");
        Utils.ShowSpinner(StartButton.Object);
        GameController.Instance.SendGameStart(game?.IsInRematch() == true);
    }

    protected void OnCopyClicked()
    {
        Application.Clipboard = privateKey;
        ActionShowInGameGenericMsg.Create("CODE_COPIED", MessageStays).RunAction();
    }

    protected void OnInviteFriends()
    {
        TW.StatsController.CountV2("button", 1, "share_n_invite", "private_game", "friends");
        FriendsActionsPopup.ShowInGameInvite();
    }

    /// <summary>Copies the invitation: there is no share sheet on a desktop.</summary>
    protected void OnShareViaClicked()
    {
        TW.StatsController.CountV2("button", 1, "share_n_invite", "private_game", "native");
        var user = UserController.GetCurrentUser();
        TW.StatsController.CountV2("button", 1, "join_private_popup", "onOthersPressed", GameController.Instance.AmIHost() ? "host" : "joinee",
            user?.PromoCode ?? "", user?.Country ?? "");
        GameController.Instance.StartShare();
        ActionShowInGameGenericMsg.Create("INVITATION_COPIED", MessageStays).RunAction();
    }

    /// <summary>Opens the menu of the game, where the way out is.</summary>
    public override bool OnBack()
    {
        ActionController.Instance.componentHolder_?.InGameHudComponent.BurgerMenu.OnKeyBackClickedInternal();
        return true;
    }

    internal static void AskToLeave() => GameController.Instance.AskToLeave(Leave);

    private static void Leave()
    {
        TWLogger.Log("GameScene leave game confirmed");
        TW.StatsController.CountV2("button", 1, "leave_game", "", "", "", GameController.Instance.getCurrentGameInstanceId());
        GameController.Instance.ManualUserLeaveGame();
    }
}

/// <summary>The older popup of a waiting private table. It leaves the game's menu in reach.</summary>
public sealed class JoinPrivateTablePopup : BaseJoinPrivateTablePopup
{
    [Bound] private SceneObject BetContainer = null!;

    public override void Initialize(bool host, string key, long betAmount, bool newUser, GameType tp)
    {
        base.Initialize(host, key, betAmount, newUser, tp);
        // The host has chosen the bet.
        BetContainer.SetActive(!host);
    }
}

/// <summary>The newer popup of a waiting private table. It also says what is being waited for, and who is there.</summary>
public sealed class NewJoinPrivateTablePopup : BaseJoinPrivateTablePopup, IPopupEnable, IPopupDisable
{
    private const float FirstNudge = 15, NudgeInterval = 30;
    /// <summary>The order of the seats, round the table and by team: partners sit opposite each other there, and side by side here.</summary>
    private static readonly int[] round_ = [0, 1, 2, 3], teams_ = [0, 2, 1, 3];

    [Bound] private SceneObject LeaveButton = null!;
    [Bound] private Label infoTxt = null!;
    [Bound] private SceneObject _2v2Info = null!;
    [Bound] private SceneObject Versus = null!;
    [Bound] private SceneObject KickButton = null!, ShareButton = null!;
    [Bound] private Looks InviteButton = null!;
    [Bound] private WaitingLayerProfileComponent[] Seats = null!;

    public override void Initialize(bool host, string key, long betAmount, bool newUser, GameType tp)
    {
        Versus.SetActive(tp == GameType.TYPE_2v2);
        base.Initialize(host, key, betAmount, newUser, tp);
    }

    public void OnPopupEnable() => Schedule(CheckAndShowOnlineNudge, FirstNudge, NudgeInterval);

    public void OnPopupDisable()
    {
        CancelAll();
        foreach (var seat in Seats) seat.StopSearch();
    }

    public override void UpdateEnabledState()
    {
        base.UpdateEnabledState();
        var ready = GameController.Instance.CanShowStartButton();
        LeaveButton.SetActive(!isNewUser || !ready);
        StartButton.Object.SetActive(isHost && ready);
        // To invite somebody is the next step only while too few are there.
        InviteButton.Set("second", ready);
        var isFull = GameController.Instance.Game?.GetSeatedPlayers() >= Seats.Length;
        InviteButton.Object.SetActive(!isFull);
        ShareButton.SetActive(!isFull);
        _2v2Info.SetActive(Versus.ActiveSelf && !isFull);
        if (ready) PopupController.Instance.HidePopup(POPUPS.PRIVATE_ONLINE_NUDGE);
        infoTxt.UpdateTokenAndRefresh(!ready ? "SEND_CODE_INFO" : isHost ? "PRIVATE_PLAYERS_WAITING" : "WAIT_ANIM_TEXT1");
        KickButton.SetActive(isHost && GameController.Instance.Game?.GetSeatedPlayers() > 1);
        // The player first.
        var order = Versus.ActiveSelf ? teams_ : round_;
        for (var i = 0; i < Seats.Length; i++) Seats[i].Show(GameController.Instance.Game, order[i]);
    }

    public override bool OnBack()
    {
        OnCloseClicked();
        return true;
    }

    /// <summary>Closes the popup: a newcomer who gives up is shown another way to play, and the table stays until it is taken.</summary>
    private void OnCloseClicked()
    {
        if (!isNewUser) AskToLeave();
        else if (isHost) OnlineNudgeInPrivateGamePopup.Show(showToast: false);
        else ActionReturnToStartScreen.Leave(withFriends: true);
    }

    private void CheckAndShowOnlineNudge()
    {
        if (!isNewUser || GameController.Instance.CanShowStartButton() || GameController.Instance.Game is not { } game
            || !game.IsInactive() && !game.IsWaitingForPlayers())
            return;
        if (!PopupController.Instance.IsActive(POPUPS.PRIVATE_ONLINE_NUDGE)) OnlineNudgeInPrivateGamePopup.Show(showToast: true);
    }

    private void OnKickPressed() => ActionShowPopup.Create(POPUPS.PLAYER_KICK_POPUP).RunAction();
}
