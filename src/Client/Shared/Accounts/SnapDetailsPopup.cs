/*
 * Takes an id from the earlier game, sends it to the server and shows either the granted rewards
 * or why it failed. SnapUserMigrationController holds the attempts left, and both the text and the
 * button are worked out from it. Its PortCallback therefore has to run before either is refreshed.
 */
using System.Collections;

namespace Duzu;

/// <summary>Asks for the id that the player had in the earlier version of the game, and brings what belongs to it.</summary>
public sealed class SnapDetailsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private TextField SnapIdInputField = null!;
    [Bound] private Label AlertMessage = null!;
    [Bound] private Button PortButton = null!;

    private static SnapUserMigrationController Migration => SnapUserMigrationController.Instance;

    protected override void OnCreated() => SnapIdInputField.Changed += _ => PortButtonVisibility();

    public void OnPopupEnable()
    {
        SnapIdInputField.SetSilently("");
        TW.StatsController.CountV2("popup", (int)Migration.getNumberOfAttemptsLeft(), "snap_details", "show");
        // SUCCESS stands for "no error yet" here and brings up the text with the number of tries
        // left.
        UpdateAlertText(SnapPortStatus.SUCCESS);
        PortButtonVisibility();
    }

    public void OnPopupDisable()
    {
        // After a successful port the data is cleared, so closing the popup then isn't taken as a
        // refusal.
        if (Migration.shouldShowPortButton()) Migration.SnapPopupRejected();
    }

    /// <summary>
    /// An id of only spaces leaves the button off, as does having no attempts left.
    /// </summary>
    private void PortButtonVisibility() => PortButton.Interactable = SnapIdInputField.Text.Trim().Length > 0 && Migration.isValidForMigration();

    private void UpdateAlertText(SnapPortStatus status)
    {
        if (status == SnapPortStatus.INVALID_SNAP_ID) TW.StatsController.CountV2("debug", 1, "snap_incorrect_id");
        var token = status switch
        {
            SnapPortStatus.SUCCESS => "EARLIER_GAME_TRIES",
            SnapPortStatus.ALREADY_CLAIMED => "EARLIER_GAME_TAKEN",
            _ => "INCORRECT_SNAP_ID",
        };
        AlertMessage.UpdateTokenAndRefresh(token, ("NUM", $"{Migration.getNumberOfAttemptsLeft()}"));
    }

    private static IEnumerator ShowThings(DuzuRewards granted)
    {
        yield return GrantedRewardsPopup.With(POPUPS.GRANT_ITEM_POPUP, static () => new("EARLIER_GAME_TITLE", "EARLIER_GAME_DONE"))(granted);
        TW.StatsController.CountV2("button", 1, "snap_migration_reward", "collect");
    }

    private async Task PortSnapIdButton()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "snap_migration", "yes");
        TW.StatsController.CountV2("button", (int)Migration.getNumberOfAttemptsLeft(), "snap_details", "next");
        // Without an answer nothing changes: no attempt is taken off and the popup stays open.
        if (await Claim.Take<SnapPortResponse>(PortButton, "/user/portSnapUser", new PortSnapUser { snapId = SnapIdInputField.Text }, closes: false,
            more: new() { ShownBy = ShowThings }) is not { } answer) return;
        // On failure this updates the attempts shown below: with 3 left and no number from the
        // server, a wrong id leaves 2.
        Migration.PortCallback(answer);
        if (answer.returnCode == SnapPortStatus.SUCCESS)
        {
            TW.StatsController.CountV2("popup", 1, "snap_migration_reward", "show");
            Hide();
            return;
        }
        UpdateAlertText(answer.returnCode);
        PortButtonVisibility();
    }
}
