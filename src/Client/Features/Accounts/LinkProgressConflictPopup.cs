/*
 * Settles which player goes on when a provider's account already belongs to another one. Ask opens
 * the popup with both snapshots, and a press on a card leads to Confirm, whose warning must be
 * accepted before Choose runs. Choose repeats the link request with the chosen player's id, using
 * the identity kept from the first sign-in. The answer either switches the login to another player
 * or only updates the linked accounts.
 */
namespace Duzu;

/// <summary>An account at a provider leads to another player already: with which of the two does it go on?</summary>
public sealed class LinkProgressConflictPopup : PopupBase
{
    [Bound] private Label Explanation = null!;
    [Bound] private AccountSnapshotCard Here = null!, Saved = null!;
    private LinkAccount identity_ = new();

    public static void Ask(LinkAccount identity, LoginAccountSnapshot here, LoginAccountSnapshot saved)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP) is not { } popup) return;
        // Filled before it is shown, so the cards never appear empty.
        popup.GetComponent<LinkProgressConflictPopup>()!.Init(identity, here, saved);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(LinkAccount identity, LoginAccountSnapshot here, LoginAccountSnapshot saved)
    {
        identity_ = identity;
        Explanation.UpdateTokenAndRefresh("LOGIN_ACCOUNT_SAVED_ACCOUNT_FOUND_BODY", new Dictionary<string, string> { ["PROVIDER"] = LoginAccountController.NameOf(identity.provider) });
        // Each card passes its own account as the chosen one and the other as the one given up,
        // plus itself, so that its button is the one used for the request.
        Here.Init(here, () => Confirm(here, saved, Here));
        Saved.Init(saved, () => Confirm(saved, here, Saved));
    }

    /// <summary>Nothing has changed until here.</summary>
    private void Confirm(LoginAccountSnapshot chosen, LoginAccountSnapshot other, AccountSnapshotCard card) =>
        ActionShowGenericPopup.Create("ATTENTION_TEXT", "LOGIN_ACCOUNT_CONFLICT_WARNING_BODY", null, () => Log.Watch(Choose(chosen.pid, card)), "LOGIN_ACCOUNT_GO_BACK", "CONFIRM_TOKEN", twoButtons: true,
            bodyArgs: new() { ["NAME"] = Label.Quote(chosen.name), ["OTHER"] = Label.Quote(other.name) }).RunAction();

    private async Task Choose(string pid, AccountSnapshotCard card)
    {
        // The first request had met the conflict; this id tells the server how to resolve it. A
        // later choice overwrites it.
        identity_.target_pid = pid;
        // Without an answer neither the login nor the links change.
        if (await Claim.Take<LoginAccountResponse>(card.Button, "/user/loginAccount/link", identity_) is not { } links) return;
        // Switching takes both the player and a non-empty token. If either is missing, the current
        // player stays and just takes over the new links.
        if (links is { targetAccount: { } player, targetAccessToken: { Length: > 0 } token }) LoginController.Instance.GoOnAs(player.pid, token);
        else LoginAccountController.Instance.Take(links);
    }
}

/// <summary>What an account is known by.</summary>
public sealed class AccountSnapshotCard : Component
{
    [Bound] private Portrait Portrait = null!;
    [Bound] private Label PlayerName = null!, Level = null!, Coins = null!, Cash = null!;
    /// <summary>
    /// Does nothing until Init sets it, so an early press is harmless.
    /// </summary>
    private Action choose_ = () => { };

    public Button Button => GetComponent<Button>()!;

    /// <summary>
    /// Subscribed once and calling through the field, so a repeated Init replaces the action
    /// instead of adding a second one.
    /// </summary>
    protected override void OnCreated() => Button.Clicked += () =>
    {
        SoundManager.Instance.PlayClickSound();
        choose_();
    };

    public void Init(LoginAccountSnapshot account, Action choose)
    {
        choose_ = choose;
        Portrait.Show(account.pid, account.avatarId);
        PlayerName.Text = account.name;
        Level.UpdateTokenAndRefresh("LEVEL_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{account.level}" });
        (Coins.Text, Cash.Text) = (Utils.GetLocaleNumber(account.coins), Utils.GetLocaleNumber(account.cash));
    }
}
