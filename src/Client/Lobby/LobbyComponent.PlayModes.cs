namespace Duzu;

// The ways into a game.
public sealed partial class LobbyComponent
{
    private const string PointerExperiment = "duzu_lobby_pointer_ftue", TeamExperiment = "duzu_2v2_button";
    private const long QuickStartBet = 500;
    private const float SlideInStep = .05f, PointerStay = 30;

    /// <summary>The first lobby of a process brings its buttons in one after the other.</summary>
    private static bool showSllidingAnim = true;

    [Bound] private SceneObject OnlineButton = null!;
    [Bound] private SceneObject TwoVsTwoButton = null!;
    [Bound] private SceneObject ComputerButton = null!;
    [Bound] private SceneObject LocalButton = null!;
    [Bound] private SceneObject PrivateButton = null!;
    [Bound] private SceneObject ShimerAnim2v2 = null!;
    [Bound] private Label OnlinePrize = null!;
    [Bound] private SceneObject HandPointer = null!;
    [Bound] private SceneObject FTUEOverlay = null!;
    private bool lobbyPointerFtueDismissed_;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);
    private static UserModel? User => UserController.GetCurrentUser();

    private void ShowPlayButtons()
    {
        ShowTeamButton();
        RearrangeMainButtons();
        if (showSllidingAnim) SlideIn();
        showSllidingAnim = false;
        CheckAndEnableLobbyPointer();
    }

    /// <summary>What the game that the big button proposes can win.</summary>
    private void ShowPrize()
    {
        var last = new StartChoices(GameType.TYPE_1v1, false);
        var rule = last.Rule == RuleType.NONE ? RuleType.CLASSIC : last.Rule;
        var tiers = new BetTiers(User, rule, last.Panel == "4p" ? GameType.TYPE_4p : GameType.TYPE_1v1);
        OnlinePrize.Text = Utils.GetLocaleNumber(tiers.Prize(tiers.First(last.Bet)));
        OnlinePrize.Object.Parent!.SetActive(tiers.Exist);
    }

    /// <summary>The button, and the mark on it until it has been used once.</summary>
    private void ShowTeamButton()
    {
        TwoVsTwoButton.SetActive(Variant(TeamExperiment) > 1);
        ShimerAnim2v2.SetActive(!DuzuCache.Is2v2ButtonShine);
    }

    private void SlideIn()
    {
        SceneObject[] buttons = [OnlineButton, .. TwoVsTwoButton.Parent!.Children];
        for (var i = 0; i < buttons.Length; i++)
        {
            var frame = buttons[i].Frame;
            frame.Scale = new(.8f);
            frame.Scale(1, .28f).Ease(Ease.OutBack).Delay(i * SlideInStep);
        }
    }

    /// <summary>The server can order the buttons below the big one; without a word of its own they stand as they are.</summary>
    public void RearrangeMainButtons()
    {
        if (User?.LobbyButtonOrder is not { Count: > 0 } order) return;
        // In the server's slots: online, teams, on this device, computer, friends.
        SceneObject[] slots = [OnlineButton, TwoVsTwoButton, LocalButton, ComputerButton, PrivateButton];
        foreach (var (button, _) in slots.Zip(order).Skip(1).OrderBy(slot => slot.Second)) button.MoveToFront();
    }

    /// <summary>Shows a newcomer where to begin.</summary>
    private void CheckAndEnableLobbyPointer()
    {
        FTUEOverlay.SetActive(false);
        HandPointer.SetActive(false);
        if (!IsBlockingLobbyPointerFtue() && Variant(PointerExperiment) != 4) return;
        if (lobbyPointerFtueDismissed_ || User is not { } user || user.GamesPLayed > user.FtuePointerGamesPlayedThreshold) return;
        TW.StatsController.CountV2("popup", 1, "lobby_ftue_overlay", "pointer_enable");
        HandPointer.SetActive(true);
        if (Variant(PointerExperiment) == 4) Schedule(HidePointer, PointerStay);
        else FTUEOverlay.SetActive(true);
    }

    private void HidePointer() => HandPointer.SetActive(false);

    private void OnFtueOverlayClicked()
    {
        lobbyPointerFtueDismissed_ = true;
        FTUEOverlay.SetActive(false);
        HidePointer();
        TW.StatsController.CountV2("popup", 1, "lobby_ftue_overlay", "pointer_disable");
    }

    /// <summary>While the lobby explains itself nothing else may ask for attention.</summary>
    public bool IsBlockingLobbyPointerFtue() =>
        !lobbyPointerFtueDismissed_ && Variant(PointerExperiment) is > 1 and not 4 && User is { } user && user.GamesPLayed <= user.FtuePointerGamesPlayedThreshold;

    private static void CountMode(string mode, string rule = "", string onlineRule = "")
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "lobby_mode", mode, rule, onlineRule);
    }

    /// <summary>Tells a player without a connection that this way needs one.</summary>
    private static bool IsOffline(string message)
    {
        // A login that is still on its way hasn't brought any tables yet.
        if (!NetworkController.Instance.IsUserOffline() && User is { BetConfigs.Count: > 0 }) return false;
        ActionShowGenericPopup.Create("OFFLINE_TOKEN", message, ActionShowOnlineGamePopup.CreateOffline().RunAction, primaryButtonText: "PLAY_OFFLINE", showClose: true).RunAction();
        return true;
    }

    private void OnlineStartgamepopup()
    {
        CountMode("Online", onlineRule: "none");
        if (IsOffline("ONLINE_MSG_TOKEN")) return;
        if (User is { } user && user.GamesPLayed - user.GamesPlayedParcheesi <= 1 && Variant(PointerExperiment) >= 2) StartFirstOnlineGame(user);
        else ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    /// <summary>Somebody who hardly knows the game yet is spared the choices.</summary>
    private void StartFirstOnlineGame(UserModel user)
    {
        var bet = user.BetConfigs.GetValueOrDefault($"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_1v1}")?.BetAmount is [var lowest, ..] ? lowest : QuickStartBet;
        if (user.Coins < bet)
        {
            ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, bet, true, "lobby_online").RunAction();
            return;
        }
        Utils.ShowSpinner(OnlineButton);
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, bet, PawnSelectionController.ToColor(PawnSelectionController.RED));
    }

    /// <summary>The way into a game has been given up.</summary>
    public void RemoveOnlineSpinner() => Utils.HideSpinner(OnlineButton);

    private void OnTeamUpPressed()
    {
        CountMode("2v2", nameof(RuleType.NONE));
        if (IsOffline("PRIVATE_MSG_TOKEN")) return;
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_2v2, RuleType.NONE).RunAction();
        DuzuCache.Is2v2ButtonShine = true;
        ShimerAnim2v2.SetActive(false);
    }

    private void OflineGamepopup()
    {
        CountMode("Local");
        ActionShowPopup.Create(PopupController.POPUPS.LOCAL_GAME_STARTV2).RunAction();
    }

    private void PrivateGamePopup()
    {
        CountMode("Friends");
        if (!IsOffline("PRIVATE_MSG_TOKEN")) ActionShowOnlineGamePopup.CreatePrivate("", RuleType.NONE).RunAction();
    }

    private void OnComputerGamePressed()
    {
        CountMode("Computer");
        ActionShowOnlineGamePopup.CreateOffline().RunAction();
    }
}
