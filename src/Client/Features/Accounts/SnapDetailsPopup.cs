/*
 * Sends the id typed by the player to the server and shows how the attempt went. Opening the popup
 * clears the field and tells the attempts left; each edit decides anew whether the button can be
 * pressed. OnTake hands the answer to SnapUserMigrationController, then closes the popup on
 * success or shows an alert.
 */
namespace Duzu;

/// <summary>Asks for the id that the player had in the earlier version of the game, and brings what belongs to it.</summary>
public sealed class SnapDetailsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private TextField IdInput = null!;
    [Bound] private Label Alert = null!;
    [Bound] private Button TakeButton = null!;

    private static SnapUserMigrationController Migration => SnapUserMigrationController.Instance;

    protected override void OnCreated() => IdInput.Changed += _ => UpdateButton();

    public void OnPopupEnable()
    {
        IdInput.SetSilently("");
        ShowAlert("EARLIER_GAME_TRIES");
        UpdateButton();
    }

    public void OnPopupDisable()
    {
        if (Migration.shouldShowPortButton()) Migration.SnapPopupRejected();
    }

    /// <summary>
    /// An id of nothing but spaces leaves the button off.
    /// </summary>
    private void UpdateButton() => TakeButton.Interactable = IdInput.Text.Trim().Length > 0 && Migration.isValidForMigration();

    private void ShowAlert(string token) => Alert.UpdateTokenAndRefresh(token, new Dictionary<string, string> { ["NUM"] = $"{Migration.getNumberOfAttemptsLeft()}" });

    private async Task OnTake()
    {
        SoundManager.Instance.PlayClickSound();
        if (await Claim.Take<SnapPortResponse>(TakeButton, "/user/portSnapUser", new PortSnapUser { snapId = IdInput.Text }, closes: false,
            shownBy: GrantedRewardsPopup.With(POPUPS.GRANT_ITEM_POPUP, static () => new("EARLIER_GAME_TITLE", "EARLIER_GAME_DONE"))) is not { } answer) return;
        // Comes before Hide and ShowAlert because it stores the attempts left, or null after
        // success, and both closing and the alert consult this controller.
        Migration.PortCallback(answer);
        if (answer.returnCode == SnapPortStatus.SUCCESS)
        {
            Hide();
            return;
        }
        // Any status besides SUCCESS and ALREADY_CLAIMED is told as an unknown id.
        ShowAlert(answer.returnCode == SnapPortStatus.ALREADY_CLAIMED ? "EARLIER_GAME_TAKEN" : "EARLIER_GAME_UNKNOWN");
        UpdateButton();
    }
}
