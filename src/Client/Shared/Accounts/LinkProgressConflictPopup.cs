/*
 * Lets the player settle a link conflict by choosing one of the accounts in the server's answer.
 * Init builds a card for each distinct account and must run before the popup is shown. Choosing a
 * card enables the confirm button, which opens a warning; confirming there sends the link request
 * again with the chosen player's id, or goes through LoginController on the sign-in screen.
 * Closing without that last confirmation forgets the sign-in at the provider.
 */
namespace Duzu;

/// <summary>Asks with which of two players to go on, when the account that is being linked leads to another player already.</summary>
public sealed class LinkProgressConflictPopup : PopupBase, IPopupDisable
{
    [Bound] private Label Explanation = null!;
    [Bound] private SceneObject cardsRoot = null!;
    [Bound] private AccountSnapshotCard Card = null!;
    [Bound] private Button confirmButton = null!;
    /// <summary>
    /// Index 0 stands for this device's account; the card's labels and the choice of warning rely
    /// on that order.
    /// </summary>
    private readonly List<AccountSnapshotCard> cards = [];
    /// <summary>
    /// The link request that met the conflict. It's sent again with target_pid filled in once the
    /// player has chosen.
    /// </summary>
    private LinkAccount identity_ = new();
    private string selectedPid = "";
    /// <summary>
    /// The first is set by the confirm button and keeps a close from being counted as a cancel; the
    /// second is set in the warning and keeps the provider's sign-in from being forgotten.
    /// </summary>
    private bool confirmClicked, selectionConfirmed;

    /// <summary>
    /// Only the provider's first letter is used: an id starting with g gives conflict_g, and an
    /// empty one conflict_u.
    /// </summary>
    private string conflictClass => identity_.provider is { Length: > 0 } provider ? "conflict_" + provider[..1] : "conflict_u";
    private string conflictFamily => string.Join(" - ", cards.Select(card => card.Summary));
    /// <summary>Both accounts, and which one is chosen, for statistics: 0 for none yet.</summary>
    private string conflictSelection => $"{string.Join('_', cards.Select(card => card.Pid))}_{cards.FindIndex(card => card.Pid == selectedPid) + 1}";

    public void Init(LinkAccount identity, LoginAccountResponse payload)
    {
        (identity_, selectedPid, confirmClicked, selectionConfirmed, confirmButton.Interactable) = (identity, "", false, false, false);
        Explanation.UpdateTokenAndRefresh("LOGIN_ACCOUNT_SAVED_ACCOUNT_FOUND_BODY", LoginAccountController.Named(identity.provider));
        // The popup can be filled again, so cards of an earlier conflict have to go first.
        foreach (var card in cards) card.Object.Destroy();
        cards.Clear();
        // The same account can come both as a conflict's existing account and as the target: ids
        // A, B, B give two cards, A and B.
        foreach (var account in AccountsIn(payload).DistinctBy(account => account.pid))
        {
            var card = Views.Copy(Card, cardsRoot);
            // The list is still empty for the first account, which marks it as this device's.
            // OpenConflictPopup fills in the current account beforehand for this.
            card.Init(account, isDeviceAccount: cards.Count == 0, OnCardSelected);
            cards.Add(card);
        }
        // Comes after the loop, because conflictFamily is read from the cards.
        Count("popup", "show", conflictFamily);
    }

    /// <summary>The two accounts, this device's first. Of the other account the server may tell only the id.</summary>
    private static IEnumerable<LoginAccountSnapshot> AccountsIn(LoginAccountResponse payload) =>
        new[] { payload.currentAccount }.Concat(payload.Conflicts.Select(conflict => conflict.existingAccount)).Append(payload.targetAccount)
            .OfType<LoginAccountSnapshot>();

    private void OnCardSelected(AccountSnapshotCard chosen)
    {
        SoundManager.Instance.PlayClickSound();
        selectedPid = chosen.Pid;
        foreach (var card in cards) card.SetSelected(card == chosen);
        confirmButton.Interactable = true;
    }

    /// <summary>Asks the player to confirm the choice: nothing changes before that.</summary>
    private void OnConfirm()
    {
        SoundManager.Instance.PlayClickSound();
        // On the sign-in screen everybody counts as offline.
        if (!SceneController.Instance.IsInLoading() && Utils.CheckAndShowOfflinePopup()) return;
        // Stays set if the player goes back from the warning, so closing after that isn't counted
        // as a cancel.
        confirmClicked = true;
        Count("button", "continue", conflictSelection);
        ShowConflictSelectionWarning();
    }

    private void ShowConflictSelectionWarning()
    {
        // The confirm button is disabled until a card is chosen, so the chosen card is found. With
        // a single card there is no other name, and the guest name stands in.
        var (chosen, other) = (cards.Find(card => card.Pid == selectedPid)!, cards.Find(card => card.Pid != selectedPid)?.Name ?? PlayerNames.Guest);
        // True when the player leaves this device's account and no login provider is remembered.
        // With cards A and B and no provider, choosing B gives the guest text, choosing A the
        // general one.
        var staysHere = chosen != cards[0] && DuzuCache.LastLoginProvider.Length == 0;
        LoginAccountController.ShowStatusPopup("ATTENTION_TEXT",
            staysHere ? "LOGIN_ACCOUNT_CONFLICT_GUEST_BODY" : "LOGIN_ACCOUNT_CONFLICT_WARNING_BODY",
            new("LOGIN_ACCOUNT_GO_BACK", "go back", PopupButtonColor.Blue),
            new("CONFIRM_TOKEN", "confirm", PopupButtonColor.Green, () =>
            {
                // Has to be set before the request starts: on the sign-in screen that hides the
                // popup, and OnPopupDisable would otherwise drop the sign-in that is still needed.
                selectionConfirmed = true;
                Log.Watch(ConfirmConflictSelection(selectedPid));
            }), "attention_4", bodyArgs: new() { ["NAME"] = Label.Quote(chosen.Name), ["OTHER"] = Label.Quote(other) });
    }

    private async Task ConfirmConflictSelection(string targetPid)
    {
        identity_.target_pid = targetPid;
        // On the sign-in screen the choice is the way in.
        if (SceneController.Instance.IsInLoading())
        {
            Hide();
            Log.Watch(LoginController.Instance.LinkGuest(identity_));
            return;
        }
        // Without an answer nothing is linked and no success is shown.
        if (await Claim.Take<LoginAccountResponse>(confirmButton, LoginAccountService.LinkRoute, identity_) is not { } links) return;
        // An answer with another player's id and token switches to that player, and the rest is
        // skipped. Otherwise the links are taken over, and success is shown unless the server
        // reports a conflict again.
        if (!LoginAccountController.ApplyTargetLogin(links, identity_.provider) && LoginAccountController.Instance.OnLinkResponse(links, identity_))
            LoginAccountController.ShowSuccessPopup("LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", LoginAccountController.Named(identity_.provider));
    }

    public void OnPopupDisable()
    {
        Count("popup", "hide", conflictFamily);
        if (!confirmClicked) Count("button", "cancel", conflictSelection);
        if (!selectionConfirmed) LoginAccountController.HandleConflictPopupDismissed(identity_.provider);
    }

    private void Count(string what, string action, string family) => TW.StatsController.CountV2(what, 1, "auth", action, conflictClass, family, DuzuCache.Duid);
}

/// <summary>A card with what a player knows an account by: name, picture, level and balances.</summary>
public sealed class AccountSnapshotCard : Component
{
    [Bound] private Portrait profilePicComponent = null!;
    [Bound] private Label sourceLabel = null!, nameText = null!, levelText = null!, coinsText = null!, cashText = null!;
    [Bound] private SceneObject selectionHighlight = null!, selfIcon = null!, otherIcon = null!;
    /// <summary>
    /// Starts as an empty snapshot, so that the properties can be read before Init.
    /// </summary>
    private LoginAccountSnapshot account_ = new();

    public string Pid => account_.pid;
    public string Name => account_.name;
    /// <summary>What statistics say of the account.</summary>
    public string Summary => $"{account_.pid}_{account_.level}_{account_.cash}_{account_.coins}";

    public void Init(LoginAccountSnapshot account, bool isDeviceAccount, Action<AccountSnapshotCard> onSelected)
    {
        account_ = account;
        sourceLabel.UpdateTokenAndRefresh(isDeviceAccount ? "LOGIN_ACCOUNT_ON_DEVICE" : "LOGIN_ACCOUNT_ON_CLOUD");
        selfIcon.SetActive(isDeviceAccount);
        otherIcon.SetActive(!isDeviceAccount);
        profilePicComponent.Show(account.pid, account.avatarId, account.profileUrl);
        nameText.Text = account.name;
        levelText.UpdateTokenAndRefresh("LEVEL_TOKEN", ("NUM", $"{account.level}"));
        (coinsText.Text, cashText.Text) = (Utils.GetLocaleNumber(account.coins), Utils.GetLocaleNumber(account.cash));
        GetComponent<Button>()!.SetClickListener(() => onSelected(this));
        SetSelected(false);
    }

    /// <summary>
    /// Sets the highlight and the button's own state together; the popup calls it on all cards, so
    /// that one at most stays selected.
    /// </summary>
    public void SetSelected(bool selected)
    {
        selectionHighlight.SetActive(selected);
        GetComponent<Button>()!.IsSelected = selected;
    }
}
