/*
 * Offers a newcomer the ways into a first game, and a further popup for a game with a friend. The
 * screen itself lays out its parts, shows the purse and hides once a game or lobby scene has
 * loaded; the buttons are a component of their own. Their handlers pass through one gate that
 * checks a shared lock and, for games that need it, the connection, and then join a room or open
 * another popup. The friend popup creates a private room, leads to the entry of a friend's code,
 * or after a while offers an online game instead.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>What a newcomer begins with: learning the game, or any other one. It stands where the lobby will be, until a game has begun.</summary>
public sealed class FtueV3StartScreen : PopupBase, IPopupEnable
{
    private const float Edge = 40;

    [Bound] private Frame Greeting = null!, Menu = null!;
    [Bound] private Label HudCash = null!, HudCoins = null!;
    [Bound] private Frame[] Head = null!;
    /// <summary>
    /// The sizes for which the parts were last placed. OnFrame compares them so that it arranges
    /// anew only when the window or the menu has changed.
    /// </summary>
    private (Vector2 Window, Vector2 Menu) placedFor_;

    protected override void OnCreated()
    {
        Follow(SceneController.Instance.OnGameSceneLoaded, OnSceneLoaded);
        Follow(SceneController.Instance.OnLobbySceneLoaded, OnSceneLoaded);
    }

    private void OnSceneLoaded(Scene scene)
    {
        if (PopupComponent.IsActive) Hide();
    }

    public void OnPopupEnable()
    {
        Follow(UserController.Instance.EconomyUpdated, UpdateHudCoinAndCash);
        // The event tells only of changes, so the first values are set by hand. Null will do, as
        // the handler reads the current user and not its argument.
        UpdateHudCoinAndCash(null);
        SoundManager.Instance.PlayBGMusic();
        TW.StatsController.CountV2("popup", 1, "ftue_v3_start_screen");
    }

    private void UpdateHudCoinAndCash(EconomyUpdateEventArgs? change)
    {
        HudCoins.Text = Utils.GetLocaleNumber(UserController.GetCurrentUser()?.Coins ?? 0);
        HudCash.Text = Utils.GetLocaleNumber(UserController.GetCurrentUser()?.Cash ?? 0);
    }

    /// <summary>Arranges the greeting and the menu: beside each other and scaled to the window when that is broad, otherwise one above the other.</summary>
    protected override void OnFrame()
    {
        var window = Menu.Parent!.Size;
        // The menu finds its size after the first frame.
        if (placedFor_ == (window, Menu.Size)) return;
        placedFor_ = (window, Menu.Size);
        var isBroad = window.X > window.Y;
        // The tighter of two limits holds: .8 of the window's height and .58 of its width. A
        // window of 2000 by 1000 with a menu of 800 by 1000 gives min(.8, 1.45) = .8. The greeting
        // takes .36 of the width, so at least .06 is left for edge and gap. A square window counts
        // as narrow and keeps scale 1.
        var size = isBroad ? Math.Min(.8f * window.Y / Menu.Height, .58f * window.X / Menu.Width) : 1;
        Place(Menu, isBroad ? new(1, .5f) : new(.5f, 0), isBroad ? new Vector2(-Edge) * size : new(0, 2 * Edge), size);
        Place(Greeting, isBroad ? new(0, .5f) : new(.5f, 1), isBroad ? default : new(0, -5 * Edge), isBroad ? .36f * window.X / Greeting.Width : 1);
        foreach (var part in Head) part.Scale = new(size);
    }

    private static void Place(Frame part, Vector2 anchor, Vector2 from, float size)
    {
        // Anchor and pivot are the same point, so a part hangs by its own edge on the same edge of
        // its parent, and scaling doesn't move it off that edge.
        part.AnchorMin = part.AnchorMax = part.Pivot = anchor;
        (part.AnchoredPosition, part.Scale) = (from, new(size));
    }

    /// <summary>Asks whether to close the game: behind this screen there is nothing.</summary>
    public override bool OnBack()
    {
        ActionShowPopup.Create(POPUPS.EXIT_CONFIRMATION).RunAction();
        return true;
    }

    private void OnClickSettingsBtn()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "loading_settings");
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_FTUE_START_SCREEN_NEW_BTNS = "tk_ftue_start_screen_new_btns";
}

/// <summary>The ways into a first game.</summary>
public sealed class RadicalFtueButtons : Component
{
    private const float LongSpinner = 7, ShortSpinner = .2f;
    private const long FriendsBet = 500;
    private static readonly SKColor green_ = new(0, 255, 0), red_ = new(255, 0, 0);

    [Bound] private Button onlineBtn = null!, online4pBtn = null!, playWithFriendsBtn = null!, computerBtn = null!, localBtn = null!;
    [Bound] private Button practiseBtn = null!;
    [Bound] private SceneObject OnlineGames = null!;

    /// <summary>
    /// One lock for all the buttons: whichever was tapped sets it, and Release of any button clears
    /// it.
    /// </summary>
    private bool touchBlocked;

    /// <summary>One of the games that the server offers; null for none.</summary>
    private static FirstGameDataResponse? EntryAt(int i) => UserController.GetCurrentUser()?.FirstGameDataV2.ElementAtOrDefault(i);
    /// <summary>
    /// Prefers the first game of the list and falls back to the single offer; null when there is no
    /// user or neither exists.
    /// </summary>
    private static FirstGameDataResponse? firstGameData => EntryAt(0) ?? UserController.GetCurrentUser()?.FirstGameData;

    protected override void OnEnabled()
    {
        foreach (var button in new[] { onlineBtn, online4pBtn, playWithFriendsBtn, computerBtn, localBtn, practiseBtn }) Release(button);
        // A choice of games stands before the lesson.
        var isNewLayout = EntryAt(1) != null || ExperimentController.Variant(ExperimentNames.DUZU_FTUE_START_SCREEN_NEW_BTNS) > 1;
        OnlineGames.SiblingIndex = isNewLayout ? 0 : 1;
        // Also shown when no user is known yet, since the pattern fails on null.
        practiseBtn.Object.SetActive(UserController.GetCurrentUser() is not { GamesPLayed: > 0 });
        // Without a second game the rule is null and the last arm names the button for four
        // players, which is what OnClick2ndMode then starts.
        var (token, picture) = EntryAt(1)?.GameRule switch
        {
            RuleType.CLASSIC => ("CLASSIC", "team"),
            RuleType.BOLT => ("BOLT", "bolt"),
            RuleType.RUSH => ("RUSH", "rush"),
            RuleType.DASH_DEATH => ("DASH", "dash"),
            _ => ("FTUE_FOUR", "team"),
        };
        online4pBtn.Label!.UpdateTokenAndRefresh(token);
        online4pBtn.Icon!.Art = $"Art/{picture}";
    }

    private void Release(Button button)
    {
        Utils.HideSpinner(button.Object);
        button.Interactable = true;
        touchBlocked = false;
    }

    /// <summary>Locks the buttons: one tap begins one game, however quickly the next one comes.</summary>
    private bool TryBlockTouchAndShowSpinner(Button button, string mode, float duration)
    {
        if (touchBlocked) return false;
        SoundManager.Instance.PlayClickSound();
        // Games on this device need no connection. When offline the method returns before the lock
        // is set, so a later click of the same button isn't refused by it.
        if (mode != "Local" && mode != "Computer" && NetworkController.Instance.IsUserOffline())
        {
            NetworkController.Instance.TellOffline(ActionShowGenericPopup.Create(NetworkController.OfflineTitle,
                mode == "Friends" ? "PRIVATE_MSG_TOKEN" : "ONLINE_MSG_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true), button.Click);
            return false;
        }
        Utils.ShowSpinner(button.Object);
        button.Interactable = false;
        touchBlocked = true;
        // The lock ends by time and not by the outcome: if a join hasn't led away from here after
        // the given seconds, the buttons work again. The mode also serves as the timer's key and
        // as the name in the statistics.
        Schedule(mode, () => Release(button), duration);
        DuzuDZeroStatsController.LogEvent("button", "ftue_v3_start_screen", mode);
        TWLogger.LogAnalyticsEvent("ftuev3_lobby_button_click", "button", mode);
        return true;
    }

    /// <summary>
    /// Joins a room for an offered game. A given type overrides the offer's own; null keeps it.
    /// </summary>
    private void Play(Button button, string mode, FirstGameDataResponse? game, RoomJoinFlow flow, GameType? type = null)
    {
        // The lock comes last, so a missing offer or a bet that can't be paid leaves the buttons
        // free.
        if (game == null || !PurchaseConfirmation.CanPay(ItemTypes.Coins, game.BetAmount, "ftue_v3_start_screen", isBet: true)
            || !TryBlockTouchAndShowSpinner(button, mode, LongSpinner)) return;
        GameController.Instance.TryRoomJoin(game.GameRule, type ?? game.GameType, game.BetAmount, green_, flowId: flow);
    }

    private void OnClickPractiseMode() => Play(practiseBtn, "Practice", UserController.GetCurrentUser()?.FirstGameData, RoomJoinFlow.Ftue);
    /// <summary>
    /// A game from the list keeps its own type; the single fallback offer is played by two.
    /// </summary>
    private void OnClickOnlineMode() => Play(onlineBtn, "Online", firstGameData, RoomJoinFlow.Online, EntryAt(0) == null ? GameType.TYPE_1v1 : null);

    /// <summary>Begins another game that the server offers; without one the button is for four players.</summary>
    private void OnClick2ndMode()
    {
        if (EntryAt(1) is { } second) Play(online4pBtn, "Online4p", second, RoomJoinFlow.Online);
        else OnClick4pMode();
    }

    /// <summary>
    /// Takes rule and bet from the first offer but always seats four, whatever type the offer
    /// names.
    /// </summary>
    private void OnClick4pMode() => Play(online4pBtn, "Online4p", firstGameData, RoomJoinFlow.Online, GameType.TYPE_4p);

    private void OnClickLocalMode()
    {
        // This only opens a popup, so the short lock merely swallows a double tap, and the buttons
        // are free again after .2 seconds.
        if (TryBlockTouchAndShowSpinner(localBtn, "Local", ShortSpinner)) ActionShowPopup.Create(POPUPS.LOCAL_GAME_STARTV2).RunAction();
    }

    private void onClickComputerMode()
    {
        if (TryBlockTouchAndShowSpinner(computerBtn, "Computer", ShortSpinner)) ActionShowOnlineGamePopup.CreateOffline().RunAction();
    }

    private void OnClickPlayWithFriendsMode()
    {
        // Either what a newcomer can do with a friend, or a table at once.
        var chooses = ExperimentController.Variant(ExperimentNames.DUZU_FTUE_NEW_PRIVATE_FLOW) > 1;
        // The lock lasts as long as what follows: short for a popup, long for creating a room,
        // where an answer must come first.
        if (!TryBlockTouchAndShowSpinner(playWithFriendsBtn, "Friends", chooses ? ShortSpinner : LongSpinner)) return;
        if (chooses) ActionShowPopup.Create(POPUPS.FTUE_V3_PRIVATE_JOIN).RunAction();
        else GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, FriendsBet, red_, flowId: RoomJoinFlow.NewStartScreenPrivate);
    }
}

/// <summary>A newcomer's game with a friend: a table of their own, or the friend's.</summary>
public sealed class FtueV3FriendGamePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float SpinnerStays = 7, Patience = 10;
    private static readonly SKColor red_ = new(255, 0, 0);

    [Bound] private Button InviteButton = null!;

    public void OnPopupEnable()
    {
        Utils.HideSpinner(InviteButton.Object);
        InviteButton.Interactable = true;
        // Counts from the opening; OnPopupDisable cancels it, so the offer doesn't appear after
        // this popup has closed.
        Schedule(OfferOnlineGame, Patience);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        PopupController.Instance.HidePopup(POPUPS.PRIVATE_ONLINE_NUDGE);
    }

    /// <summary>
    /// Looks again only while the code entry is open, otherwise the timer ends here. If the entry
    /// is open at 10 seconds and closed at 14, the offer comes at 20. While a room is being joined
    /// nothing is offered, and no further check follows.
    /// </summary>
    private void OfferOnlineGame()
    {
        // Nobody is disturbed who types a friend's code.
        if (PopupController.Instance.IsActive(POPUPS.PRIVATE_CODE_ENTRY)) Schedule(OfferOnlineGame, Patience);
        else if (!GameController.Instance.IsJoiningRoom()) OnlineNudgeInPrivateGamePopup.Show(showToast: true, hasTable: false);
    }

    private void OnInviteClicked()
    {
        // Does nothing without a user, an offer or a bet above zero. The bet read here is both
        // checked against the purse and set for the room.
        if (UserController.GetCurrentUser() is not { FirstGameData: { BetAmount: > 0 and var bet } }) return;
        if (NetworkController.Instance.IsUserOffline())
            ActionShowGenericPopup.Create("OFFLINE_TOKEN", "PRIVATE_MSG_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
        else if (PurchaseConfirmation.CanPay(ItemTypes.Coins, bet, "ftue_v3_start_screen", isBet: true))
        {
            Utils.ShowSpinner(InviteButton.Object, SpinnerStays, 1);
            GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, bet, red_, flowId: RoomJoinFlow.NewStartScreenPrivate);
        }
    }

    private void OnJoinOtherTableClicked()
    {
        TW.StatsController.CountV2("button", 1, "join_table", "friends");
        // While this popup is open, OfferOnlineGame puts off its offer.
        ActionShowPopup.Create(POPUPS.PRIVATE_CODE_ENTRY).RunAction();
    }
}
