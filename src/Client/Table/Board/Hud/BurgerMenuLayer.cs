/*
 * Wires the menu's entries to their actions and chooses which are shown. BurgerMenu calls
 * SetParent once, on creation, because another call would add the click handlers again. It calls
 * SetButtonStates at each opening, so the entries follow the current game and experiment.
 */
namespace Duzu;

/// <summary>What the menu of a game has to offer.</summary>
public sealed class BurgerMenuLayer : Component
{
    private const int OnlyGames = 3;

    [Bound]
    private Button settingsButton = null!, helpButton = null!, tableInfoBtn = null!, playOnlineBtn = null!, playWithFriendsBtn = null!,
        playOfflineBtn = null!, leaveButton = null!;
    private BurgerMenu parentRef = null!;

    public void SetParent(BurgerMenu burgerMenu)
    {
        parentRef = burgerMenu;
        SetBtnListeners();
    }

    private void SetBtnListeners()
    {
        void Listen(Button button, Action chosen) => button.Clicked += () =>
        {
            PlayOpenSfx();
            parentRef.CloseMenu();
            chosen();
        };
        Listen(settingsButton, BurgerMenu.settingPopup);
        Listen(helpButton, BurgerMenu.RulesInfoPopup);
        Listen(playOnlineBtn, () => LeaveGame(ExitFromGameType.PLAY_ONLINE));
        Listen(playWithFriendsBtn, () => LeaveGame(ExitFromGameType.PLAY_WITH_FRIENDS));
        Listen(playOfflineBtn, () => LeaveGame(ExitFromGameType.PLAY_OFFLINE));
        Listen(leaveButton, BurgerMenu.KeyBackConfirmed);
        // Doesn't go through Listen: InfoBtnPresed closes the menu itself, and the HUD's
        // OnInfoButtonPressed plays the click, which would otherwise sound twice.
        tableInfoBtn.Clicked += parentRef.InfoBtnPresed;
    }

    /// <summary>Shows the menu's entries. In a lesson they offer other games in place of the rules and the table's information.</summary>
    public void SetButtonStates()
    {
        var options = ExperimentController.Variant(ExperimentNames.DUZU_FTUE_V2_NEW_BURGERMENU_OPTIONS);
        var isLesson = options > 1 && GameController.Instance.LeaveLesson != null;
        foreach (var entry in new[] { playOnlineBtn, playWithFriendsBtn, playOfflineBtn }) entry.Object.SetActive(isLesson);
        foreach (var entry in new[] { helpButton, tableInfoBtn }) entry.Object.SetActive(!isLesson);
        // In a lesson, variant 2 keeps this button beside the three games and variant 3 leaves
        // only the games. With variant 1, or without LeaveLesson, isLesson is false and the button
        // stays.
        leaveButton.Object.SetActive(!isLesson || options != OnlyGames);
    }

    public static void PlayOpenSfx() => SoundManager.Instance.PlayClickSound();

    private static void LeaveGame(ExitFromGameType type) => GameController.Instance.LeaveLesson?.Invoke(type);
}
