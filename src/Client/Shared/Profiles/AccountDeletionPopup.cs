/*
 * Asks a player to confirm the deletion of their account or, while a deletion is running, offers
 * to revoke it, log out or write to support. ActionShowDeleteAccountPopup creates the popup and
 * calls Init, which picks texts and buttons by type, before showing it. Both server requests go
 * through Ask, which locks the buttons, waits for the answer, and then reloads the game or shows
 * the reason for the failure.
 */
using System.Globalization;

namespace Duzu;

public enum AccountDeletionPopupType { Delete = 0, DeletionInProgress = 1 }

/// <summary>Asks before an account is deleted; while it is being deleted, the only thing that can be done is to keep it.</summary>
public sealed class AccountDeletionPopup : PopupBase
{
    [Bound] private Label Title = null!;
    [Bound] private Label QuestionText = null!;
    /// <summary>The texts that say how many days there are to think it over, before the deletion is asked for and after.</summary>
    [Bound] private Label DeletePoint2 = null!, DeleteInProgressPoint1 = null!;
    [Bound] private SceneObject DeleteButtonLayer = null!;
    [Bound] private SceneObject DeleteInProgressButtonLayer = null!;
    [Bound] private Button RevokeBtn = null!, LogoutBtn = null!, CSBtn = null!, DeleteBtn = null!, DontDeleteBtn = null!;

    public AccountDeletionPopupType Type { get; private set; }

    public void Init(AccountDeletionPopupType type)
    {
        // Has to be set before EnableButtons runs below, which reads it to decide about the back
        // button.
        Type = type;
        TW.StatsController.CountV2("popup", 1, $"{type}", "show");
        var isRunning = type == AccountDeletionPopupType.DeletionInProgress;
        Title.UpdateTokenAndRefresh(isRunning ? "ACCOUNT_DELETE_PROGRESS_HEADER" : "ACCOUNT_DELETE_HEADER");
        QuestionText.UpdateTokenAndRefresh(isRunning ? "ACCOUNT_DELETE_INFO_2" : "ACCOUNT_DELETE_CONFIRMATION");
        // Zero stands for both a missing user and a number that wasn't told. With 25 days the text
        // for a new request appears; with 0 it stays hidden.
        var days = UserController.GetCurrentUser()?.DaysToDeleteAccount ?? 0;
        var left = new Dictionary<string, string> { ["NUM"] = days.ToString(CultureInfo.InvariantCulture) };
        DeletePoint2.UpdateTokenAndRefresh("ACCOUNT_DELETE_25DAY_INFO_1", left);
        DeleteInProgressPoint1.UpdateTokenAndRefresh("ACCOUNT_DELETE_25DAY_INFO_2", left);
        // Not every server tells it before.
        DeletePoint2.Object.SetActive(!isRunning && days > 0);
        DeleteInProgressPoint1.Object.SetActive(isRunning);
        DeleteButtonLayer.SetActive(!isRunning);
        DeleteInProgressButtonLayer.SetActive(isRunning);
        if (isRunning) PopupComponent.HideCloseButton();
        else PopupComponent.ShowCloseButton(true);
        EnableButtons(true);
    }

    /// <summary>Locks the buttons: what has been asked of the server can't be taken back by closing the popup.</summary>
    private void EnableButtons(bool enabled)
    {
        foreach (var button in new[] { RevokeBtn, LogoutBtn, CSBtn, DeleteBtn, DontDeleteBtn }) button.Interactable = enabled;
        if (PopupComponent.CloseButton != null) PopupComponent.CloseButton.Interactable = enabled;
        // The back button closes only the question, and only while nothing is being asked. A
        // running deletion doesn't let the player leave this way, even with the buttons unlocked.
        PopupComponent.HideOnBackButton = enabled && Type == AccountDeletionPopupType.Delete;
    }

    private void Close()
    {
        TW.StatsController.CountV2("popup", 1, $"{Type}", "hide");
        Hide();
    }

    private void DontDeleteClicked()
    {
        TW.StatsController.CountV2("button", 1, "delete_account", "back");
        Close();
    }

    private void DeleteAccountClicked() => Log.Watch(Ask("delete_account", "delete", DeleteBtn, UserController.DeleteUserAccount));
    private void RevokeButtonClicked() =>
        Log.Watch(Ask("account_deletion_in_progress", "revoke", RevokeBtn, UserController.RevokeDeletionOfUserAccount));

    /// <summary>
    /// Takes the request as a function, so that it starts only after the buttons are locked. The
    /// spinner sits on the button that was pressed.
    /// </summary>
    private async Task Ask(string kingdom, string phylum, Button button, Func<Task<ResponsePayload<EmptyResponse>>> ask)
    {
        TW.StatsController.CountV2("button", 1, kingdom, phylum);
        EnableButtons(false);
        var answer = await Utils.SpinUntil(button.Object, ask());
        EnableButtons(true);
        // A failed revocation leaves the popup open with its buttons unlocked, so the player can
        // try again. A failed deletion closes it, and only the toast tells why.
        if (answer.Success || Type == AccountDeletionPopupType.Delete) Close();
        // The next login tells how long the player can still change their mind.
        if (answer.Success) LoginController.Instance.ReloadGame();
        else Toast.Show(answer.Reason);
    }

    private void OnLogoutClicked()
    {
        TW.StatsController.CountV2("button", 1, "account_deletion_in_progress", "logout");
        Close();
        LoginController.Instance.OnLogout();
    }

    private void SendSupportEmail()
    {
        // The popup stays open here, unlike after a logout, as the player still has to decide.
        TW.StatsController.CountV2("button", 1, "account_deletion_in_progress", "contact_support");
        Utils.SendSupportEmail();
    }
}

public sealed class ActionShowDeleteAccountPopup : PopupAction
{
    private AccountDeletionPopupType type_;

    public static ActionShowDeleteAccountPopup Create(AccountDeletionPopupType type) => new() { type_ = type };

    public override void Start()
    {
        // A popup that is already up stays as it is; it isn't given this action's type.
        if (PopupController.Instance.IsActive(POPUPS.ACCOUNT_DELETION_POPUP)) return;
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.ACCOUNT_DELETION_POPUP, popup =>
        {
            // Runs before ShowPopup, so that the texts and buttons of the right type are in place
            // when the popup appears.
            popup?.GetComponent<AccountDeletionPopup>()?.Init(type_);
            PopupController.Instance.ShowPopup(popup);
        });
    }
}
