namespace Duzu;

/// <summary>The menu of a running game. It slides in beside its button; the only way out of the game begins here.</summary>
public sealed class BurgerMenu : Component
{
    private const float InSpeed = .3f, OutSpeed = .3f;

    [Bound] private Button Menubutton = null!;
    [Bound] private TouchCatcher Overlay = null!;
    [Bound] private BurgerMenuLayer burgerMenuLayer = null!;

    private const float FinalXPosition = 32, BesideButton = 24;
    private float closedX_;
    /// <summary>The menu's way into the window: 1 from the left side, -1 from the right.</summary>
    private int inwards_ = 1;
    private bool isInTheWay_;

    public Frame Button => Menubutton.Frame;
    private Frame Panel => burgerMenuLayer.Frame;

    public bool IsBurgerMenuOpen { get; private set; }

    private static string InstanceId => GameController.Instance.Game?.InstanceId ?? "";

    protected override void OnCreated()
    {
        burgerMenuLayer.SetParent(this);
        closedX_ = Panel.AnchoredPosition.X;
        Menubutton.Clicked += toggleBurgerMenuInternal;
        Overlay.Clicked += toggleBurgerMenuInternal;
        Overlay.Object.SetActive(false);
        Panel.Object.SetActive(false);
    }

    /// <summary>While a game runs, the back key opens and closes the menu.</summary>
    public void OnKeyBackClickedInternal()
    {
        if (GameController.Instance.Game is { IsGameOver: false }) toggleBurgerMenuInternal();
    }

    public void CloseMenu()
    {
        if (IsBurgerMenuOpen) HideBurgerMenu();
    }

    /// <summary>Closes the menu because the player has to act, but waits until no finger is on the screen.</summary>
    public void MakeWay() => isInTheWay_ = IsBurgerMenuOpen;

    protected override void OnFrame()
    {
        if (isInTheWay_ && Stage.Pointers.Touches.All(touch => touch.Phase == PointerPhase.Up)) CloseMenu();
    }

    private void toggleBurgerMenuInternal()
    {
        if (IsBurgerMenuOpen) HideBurgerMenu();
        else ShowBurgerMenu();
    }

    private void ShowBurgerMenu()
    {
        Switch(true);
        BurgerMenuLayer.PlayOpenSfx();
        burgerMenuLayer.SetButtonStates();
        Panel.Object.SetActive(true);
        StandBesideButton();
        Panel.MoveAnchoredX(inwards_ * FinalXPosition, InSpeed).Ease(Ease.OutBack).CompleteWhenStopped();
    }

    private void HideBurgerMenu()
    {
        Switch(false);
        Panel.MoveAnchoredX(inwards_ * closedX_, OutSpeed).OnComplete(() => Panel.Object.SetActive(false)).CompleteWhenStopped();
    }

    private void Switch(bool on)
    {
        (isInTheWay_, IsBurgerMenuOpen) = (false, on);
        TW.StatsController.CountV2("button", 1, "ingame_menu", on ? "open" : "close", "", "", InstanceId);
        Overlay.Object.SetActive(on);
        Menubutton.Icon!.Art = on ? "Art/close" : "Art/menu";
        Tweens.Kill(Panel);
    }

    /// <summary>Puts the menu below a button at the top or above one at the foot, and on its side of the table.</summary>
    private void StandBesideButton()
    {
        var button = Button.WorldBounds;
        inwards_ = button.Center.X < 0 ? 1 : -1;
        var isAtTop = button.Center.Y > 0;
        Panel.AnchorMin = Panel.AnchorMax = Panel.Pivot = new(inwards_ > 0 ? 0 : 1, isAtTop ? 1 : 0);
        Panel.Position = new(0, isAtTop ? button.Y - BesideButton : button.Top + BesideButton);
        Panel.AnchoredPosition = Panel.AnchoredPosition with { X = inwards_ * closedX_ };
    }

    internal static void settingPopup()
    {
        TW.StatsController.CountV2("button", 1, "game_settings", "", "", "", InstanceId);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP, Utils.currentSceneGameInstanceTrackingData()).RunAction();
    }

    internal static void RulesInfoPopup()
    {
        TW.StatsController.CountV2("button", 1, "InGameBurgerMenu", "Rules", "", "", InstanceId);
        TW.StatsController.CountV2("button", 1, "rules_popup", "ingame_help", "", "", InstanceId);
        var rules = GameController.Instance.IsTeamGame() ? POPUPS.RULES_POPUP_2V2 : POPUPS.RULES_INFO_POPUP;
        ActionShowPopup.Create(rules, Utils.currentSceneGameInstanceTrackingData()).RunAction();
    }

    internal void InfoBtnPresed()
    {
        CloseMenu();
        ActionController.Instance.componentHolder_?.InGameHudComponent.OnInfoButtonPressed();
    }

    /// <summary>Asks whether the player wants to leave.</summary>
    internal static void KeyBackConfirmed()
    {
        if (GameController.Instance is { Game: { } game } games)
            DuzuDZeroStatsController.LogEvent("button", $"burgerMenu_{games.FlowId}", game.RoomId, DZeroStatEvent.FtueGameExited);
        TW.StatsController.CountV2("button", 1, "lobby_back", "", "", "", InstanceId);
        GameController.Instance.AskToLeave(ShowResultPopupOnLeave, confirm: OnLeaveConfirmed);
    }

    private static void OnLeaveConfirmed()
    {
        TWLogger.Log("GameScene leave game confirmed");
        TW.StatsController.CountV2("button", 1, "leave_game", "", "", "", InstanceId);
        ShowResultPopupOnLeave();
        // Counted once with the game, and once without.
        TW.StatsController.CountV2("button", 1, "leave_game");
        Log.Guard(TW.TWSDK.HandleAppkillAndBackgroundEvents);
    }

    private static void ShowResultPopupOnLeave()
    {
        // A new player may say why.
        if (!FeatureList.Any(feature => feature.AskWhy(GameController.Instance.ManualUserLeaveGame))) GameController.Instance.ManualUserLeaveGame();
    }
}
