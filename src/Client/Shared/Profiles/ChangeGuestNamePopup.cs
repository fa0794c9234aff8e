/*
 * Lets a guest replace their given name, and decides when the lobby asks them to.
 * GuestNameChangeAutoShow offers the popup until OnPopupEnable stores the time of showing, so that
 * it comes up by itself once per player. The confirm button follows the cleaned name as it is
 * typed.
 */
using System.Globalization;

namespace Duzu;

/// <summary>Asks a guest on their second visit what the others should call them.</summary>
public sealed class ChangeGuestNamePopup : PopupBase, IPopupEnable
{
    [Bound] private TextField _playerNameInputField = null!;
    [Bound] private Button _confirmBtn = null!;

    protected override void OnCreated() => _playerNameInputField.Changed += OnNameChanged;

    public void OnPopupEnable()
    {
        // Stored on opening and not on confirming: a guest who closes the popup without a name
        // counts as asked.
        DuzuCache.SetGuestNameChangePopupLastShown(DuzuCache.Pid, Utils.MillisecondsNow().ToString(CultureInfo.InvariantCulture));
        _playerNameInputField.SetSilently("");
        if (UserController.GetCurrentUser() is { } user) _playerNameInputField.Placeholder!.UpdateTextAndRefresh(user.Name);
        // The field was emptied silently, so the button's state has to be worked out by hand.
        OnNameChanged("");
    }

    private void OnNameChanged(string name) => _confirmBtn.Interactable = PlayerNames.IsFree(PlayerNames.Clean(name));

    private void OnConfirmPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        if (UserController.GetCurrentUser() is not { } user || Utils.CheckAndShowOfflinePopup()) return;
        var name = PlayerNames.Clean(_playerNameInputField.Text);
        TW.StatsController.CountV2("button", 1, "guest_name_change", name);
        // Picture and country go along unchanged, as the call takes all three.
        UserController.Instance.ChangePlayerProfile(name, user.SnAvatarId, user.Country);
        Hide();
    }
}

public sealed class GuestNameChangeAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GUEST_NAME_CHANGE_POPUP;
    public int GetPriority() => 0;
    public bool CanShow() =>
        DuzuCache.GetGuestNameChangePopupLastShown(DuzuCache.Pid) is "" or "0" && UserController.GetCurrentUser() is { } user && Utils.IsGuestName(user.Name)
            && user.GetLoginCount() > 1;
}
