using System.Collections;

namespace Duzu;

// The ways into a game.
public sealed partial class LobbyComponent
{
    private const string PointerExperiment = ExperimentNames.DUZU_LOBBY_POINTER_FTUE, TeamExperiment = ExperimentNames.DUZU_2V2_BUTTON;
    private const long QuickStartBet = 500;
    private const float Spacing = 30, ThemedSpacing = 80, SlideSpeed = 1.2f, PointerStay = 30, BobHeight = 11;
    private const int SORT_ORDER_FOR_FTUE = -1;
    /// <summary>The place of each button, in the sequence online, teams, this device, computer, friends.</summary>
    private static readonly List<int> order_ = [0, 1, 4, 2, 3], offlineOrder_ = [2, 3, 0, 1, 4];

    /// <summary>
    /// Whether a row of buttons too long for the window still has to slide past, which it does once: the first lobby of a process shows everything there is to
    /// play.
    /// </summary>
    private static bool showSllidingAnim = true;

    [Bound] private ScrollView MenuScroll = null!;
    [Bound] private SceneObject OnlineButton = null!;
    [Bound] private SceneObject TwoVsTwoButton = null!;
    [Bound] private SceneObject ComputerButton = null!;
    [Bound] private SceneObject LocalButton = null!;
    [Bound] private SceneObject PrivateButton = null!;
    [Bound] private SceneObject ShimerAnim2v2 = null!;
    /// <summary>Says that friends can talk at their tables.</summary>
    [Bound] public SceneObject VoiceFloatingIcon = null!;
    [Bound] private SceneObject OnlineStakes = null!;
    [Bound] private Label OnlineBet = null!;
    [Bound] private Label OnlinePrize = null!;
    [Bound] private SceneObject OnlineTxtOld = null!;
    [Bound] private SceneObject OnlineTxtNew = null!;
    [Bound] private SceneObject HandPointer = null!;
    [Bound] private SceneObject HandPointerNew = null!;
    [Bound] private LobbyMascottAnim Mascott = null!;
    [Bound] private SceneObject FTUEOverlay = null!;
    private bool scrolling_, lobbyPointerFtueShown_, lobbyPointerFtueDismissed_;

    private static UserModel? User => UserController.GetCurrentUser();

    private void ShowPlayButtons()
    {
        ShowTeamButton();
        RearrangeMainButtons();
        MenuScroll.DragBegan += _ => scrolling_ = false;
        StartRoutine(ScrollMenu());
    }

    private IEnumerator ScrollMenu()
    {
        yield return Wait.EndOfFrame;
        MenuScroll.Content!.Object.GetComponent<Row>()!.Spacing = ThemeController.NullableInstance?.GetAssetFromBundle(ThemeAssetType.CanvasObject,
            ThemeAssetId.LobbyGameButtonAnim1) != null
            ? ThemedSpacing
            : Spacing;
        if (showSllidingAnim)
        {
            showSllidingAnim = false;
            scrolling_ = true;
            MenuScroll.NormalizedPosition = new(1, 0);
            while (scrolling_ && MenuScroll.NormalizedPosition.X > 0)
            {
                yield return null;
                if (scrolling_) MenuScroll.NormalizedPosition = new(Math.Max(0, MenuScroll.NormalizedPosition.X - SlideSpeed * Clock.Delta), 0);
            }
            scrolling_ = false;
        }
        CheckAndEnableLobbyPointer();
    }

    private void ShowOnlineTitle()
    {
        var way = ExperimentController.Variant(PointerExperiment);
        // Until the server has spoken it reads as at the last visit.
        if (way > 0 || UserController.Instance.UserOnlineLoginComplete) DuzuCache.HasNewOnlineTitle = way > 2;
        OnlineTxtOld.SetActive(!DuzuCache.HasNewOnlineTitle);
        OnlineTxtNew.SetActive(DuzuCache.HasNewOnlineTitle);
    }

    /// <summary>Shows, on the big button, the bet and the prize of the game that it proposes or starts at once.</summary>
    private void ShowPrize()
    {
        var last = new StartChoices(GameType.TYPE_1v1, false);
        var rule = last.Rule == RuleType.NONE ? RuleType.CLASSIC : last.Rule;
        var tiers = new BetTiers(User, rule, last.Panel == "4p" ? GameType.TYPE_4p : GameType.TYPE_1v1);
        var tier = tiers.First(last.Bet);
        if (User is { } user && StartsAtOnce(user)) (tiers, tier) = (new(user, RuleType.CLASSIC, GameType.TYPE_1v1), 0);
        OnlineBet.Text = Utils.GetLocaleNumber(tiers.Bet(tier));
        OnlinePrize.Text = Utils.GetLocaleNumber(tiers.Prize(tier));
        OnlineStakes.SetActive(tiers.Exist);
    }

    /// <summary>Shows the button for teams, and the mark on it until it has been used once.</summary>
    private void ShowTeamButton()
    {
        TwoVsTwoButton.SetActive(ExperimentController.Variant(TeamExperiment) > 1);
        ShimerAnim2v2.SetActive(!DuzuCache.Is2v2ButtonShine);
    }

    /// <summary>Puts the buttons in the server's order; without a connection what can be played without one comes first.</summary>
    public void RearrangeMainButtons()
    {
        var order = User?.LobbyButtonOrder is { Count: > 0 } told ? told : SessionController.Instance.OfflineLoad ? offlineOrder_ : order_;
        SceneObject[] slots = [OnlineButton, TwoVsTwoButton, LocalButton, ComputerButton, PrivateButton];
        // From the first place on: who stands already isn't pushed aside.
        foreach (var (button, place) in slots.Zip(order).OrderBy(slot => slot.Second)) button.SiblingIndex = Math.Clamp(place, 0, slots.Length - 1);
    }

    /// <summary>
    /// Points a newcomer to the way into a game, once the server has said that they are one, which can be after the lobby stands. Whoever has begun meanwhile
    /// needs no pointer.
    /// </summary>
    private void ShowPointerToLateComers()
    {
        if (!scrolling_ && !lobbyPointerFtueShown_ && !PopupController.Instance.IsAnyPopupActive()) CheckAndEnableLobbyPointer();
        else ShowOnlineTitle();
    }

    /// <summary>Shows a newcomer where to begin, in one of several ways.</summary>
    private void CheckAndEnableLobbyPointer()
    {
        SetOnlineButtonFtueSorting(false);
        HidePointer();
        ShowOnlineTitle();
        var way = ExperimentController.Variant(PointerExperiment);
        if (way <= 1 || lobbyPointerFtueDismissed_ || User is not { } user
            || user.GamesPLayed + DuzuCache.GamesOnDevice > user.FtuePointerGamesPlayedThreshold)
            return;
        lobbyPointerFtueShown_ = true;
        FTUEOverlay.SetActive(way != 4);
        HandPointer.SetActive(way is not (4 or 5));
        if (way == 5)
        {
            Mascott.OnCompelete = () => HandPointerNew.SetActive(true);
            Mascott.Object.SetActive(true);
        }
        if (way == 4)
        {
            HandPointerNew.SetActive(true);
            Schedule(HidePointer, PointerStay);
        }
        TW.StatsController.CountV2("popup", 1, "lobby_ftue_overlay", "pointer_enable");
        SetOnlineButtonFtueSorting(FTUEOverlay.ActiveSelf);
        var bob = HandPointer.GetComponent<VerticalJumpAnimation>()!;
        bob.Distance = BobHeight * CanvasScaleController.GetPixelMoveFactor;
        bob.StartAnimation();
    }

    /// <summary>Lifts the online button above the shade that lies over the lobby, or puts it back.</summary>
    private void SetOnlineButtonFtueSorting(bool enabled)
    {
        var canvas = OnlineButton.GetComponent<Canvas>()!;
        canvas.OverridesOrder = enabled;
        if (enabled) canvas.Order = SORT_ORDER_FOR_FTUE;
    }

    /// <summary>Whether a shade lies over the lobby while a newcomer is shown where to begin. A hand without the shade is in nobody's way.</summary>
    public bool IsBlockingLobbyPointerFtue => FTUEOverlay.ActiveSelf;

    private void HidePointer()
    {
        Cancel(nameof(HidePointer));
        foreach (var part in new[] { FTUEOverlay, HandPointer, HandPointerNew, Mascott.Object }) part.SetActive(false);
    }

    private void OnFtueOverlayClicked()
    {
        lobbyPointerFtueDismissed_ = true;
        HidePointer();
        TW.StatsController.CountV2("popup", 1, "lobby_ftue_overlay", "pointer_disable");
        SetOnlineButtonFtueSorting(false);
    }

    private static void CountMode(string mode, string rule = "", string onlineRule = "")
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "lobby_mode", mode, rule, onlineRule);
        TWLogger.LogAnalyticsEvent("lobby_scene_button_click", "button", mode.ToLowerInvariant());
    }

    /// <summary>Starts a way to play that needs a connection; without one, says so and offers a game on this device.</summary>
    private static void PlayOnline(string message, Action play)
    {
        // A login that is still on its way hasn't brought any tables yet.
        if (!NetworkController.Instance.IsUserOffline() && User is { BetConfigs.Count: > 0 }) play();
        else
            NetworkController.Instance.TellOffline(ActionShowGenericPopup.Create(NetworkController.OfflineTitle, message,
                ActionShowOnlineGamePopup.CreateOffline().RunAction, primaryButtonText: "PLAY_OFFLINE", showClose: true), play);
    }

    private void OnlineStartgamepopup()
    {
        CountMode("Online", onlineRule: "none");
        PlayOnline("ONLINE_MSG_TOKEN", StartOnlineGame);
    }

    private void StartOnlineGame()
    {
        if (User is { } user && StartsAtOnce(user)) StartFirstOnlineGame(user);
        else ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    /// <summary>Whether the online button starts a game without asking for rule and bet, as for players who hardly know the game yet.</summary>
    private static bool StartsAtOnce(UserModel user) =>
        user.GamesPLayed - user.GamesPlayedParcheesi <= 1 && ExperimentController.Variant(PointerExperiment) >= 2;

    private void StartFirstOnlineGame(UserModel user)
    {
        var bet = user.BetConfigs.GetValueOrDefault($"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_1v1}")?.BetAmount is [var lowest, ..]
            ? lowest
            : QuickStartBet;
        if (!PurchaseConfirmation.CanPay(ItemTypes.Coins, bet, "lobby_online", isBet: true)) return;
        Utils.ShowSpinner(OnlineButton);
        UserController.Instance.RoomSwitcher?.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, bet,
            PawnSelectionController.ToColor(PawnSelectionController.RED), RoomJoinFlow.None);
        StartRoutine(WaitForTable());
    }

    /// <summary>Lets the button work again, however the join ends without a game.</summary>
    private IEnumerator WaitForTable()
    {
        yield return Wait.Until(() => UserController.Instance.RoomSwitcher?.IsJoiningRoom() != true);
        if (Match.Current == null) RemoveOnlineSpinner();
    }

    /// <summary>Stops the spinner on the online button: the way into a game has been given up.</summary>
    public void RemoveOnlineSpinner() => Utils.HideSpinner(OnlineButton);

    private void OnTeamUpPressed()
    {
        CountMode("2v2", nameof(RuleType.NONE));
        PlayOnline("PRIVATE_MSG_TOKEN", StartTeamGame);
    }

    private void StartTeamGame()
    {
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_2v2, RuleType.NONE).RunAction();
        DuzuCache.Is2v2ButtonShine = true;
        ShimerAnim2v2.SetActive(false);
    }

    private void OflineGamepopup()
    {
        CountMode("Local");
        ActionShowPopup.Create(POPUPS.LOCAL_GAME_STARTV2).RunAction();
    }

    private void PrivateGamePopup()
    {
        CountMode("Friends");
        if (VoiceFloatingIcon.ActiveSelf) TW.StatsController.CountV2("button", 1, "floating_voice_icon");
        PlayOnline("PRIVATE_MSG_TOKEN", ActionShowOnlineGamePopup.CreatePrivate("", RuleType.NONE).RunAction);
    }

    private void OnComputerGamePressed()
    {
        CountMode("Computer");
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
    }
}
