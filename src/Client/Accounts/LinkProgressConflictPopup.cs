/*
 * Lets the player choose between the current account and the one that a provider's login already
 * leads to. Ask creates the popup, hands it the ticket and both snapshots, and shows it. Each card
 * then leads through a confirmation to KeepPlayer, which links the provider to this player, or to
 * SwitchPlayer, which logs in as the other. Both choices use the ticket kept in ticket_.
 */
namespace Duzu;

/// <summary>An account at a provider leads to another player already: with which of the two does it go on?</summary>
public sealed class LinkProgressConflictPopup : PopupBase
{
    [Bound] private Label Explanation = null!;
    [Bound] private AccountSnapshotCard Here = null!, Saved = null!;
    private string ticket_ = "";

    /// <summary>
    /// If the popup can't be created, the question isn't asked and neither account is touched.
    /// </summary>
    public static void Ask(string provider, string ticket, LoginAccountSnapshot here, LoginAccountSnapshot saved)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP) is not { } popup) return;
        popup.GetComponent<LinkProgressConflictPopup>()!.Init(provider, ticket, here, saved);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(string provider, string ticket, LoginAccountSnapshot here, LoginAccountSnapshot saved)
    {
        ticket_ = ticket;
        Explanation.UpdateTokenAndRefresh("LOGIN_ACCOUNT_SAVED_ACCOUNT_FOUND_BODY", new Dictionary<string, string> { ["PROVIDER"] = LoginAccountController.NameOf(provider) });
        // The order of the arguments matters: the chosen account comes first and the other second,
        // as the warning names both.
        Here.Init(here, () => Confirm(here, saved, KeepPlayer));
        Saved.Init(saved, () => Confirm(saved, here, SwitchPlayer));
    }

    /// <summary>Nothing has changed until here.</summary>
    private static void Confirm(LoginAccountSnapshot chosen, LoginAccountSnapshot other, Func<Task> choose) =>
        ActionShowGenericPopup.Create("ATTENTION_TEXT", "LOGIN_ACCOUNT_CONFLICT_WARNING_BODY", null, () => Log.Watch(choose()), "LOGIN_ACCOUNT_GO_BACK", "CONFIRM_TOKEN", twoButtons: true,
            bodyArgs: new() { ["NAME"] = Label.Quote(chosen.name), ["OTHER"] = Label.Quote(other.name) }).RunAction();

    /// <summary>
    /// takesOver asks the server to move the link although it belongs to another player. Without an
    /// answer the controller keeps the links that it has.
    /// </summary>
    private async Task KeepPlayer()
    {
        var links = await Claim.Take<LoginAccountResponse>(Here.Button, "/user/loginAccount/link", new LinkAccount { signInToken = ticket_, takesOver = true });
        if (links != null) LoginAccountController.Instance.Take(links);
    }

    /// <summary>
    /// The popups are hidden before the login starts, this one included.
    /// </summary>
    private Task SwitchPlayer()
    {
        PopupController.Instance.HideAllActivePopups();
        return LoginController.Instance.LoginWith(ticket_);
    }
}

/// <summary>What an account is known by.</summary>
public sealed class AccountSnapshotCard : Component
{
    [Bound] private Portrait Portrait = null!;
    [Bound] private Label PlayerName = null!, Level = null!, Coins = null!, Cash = null!;
    private Action choose_ = () => { };

    public Button Button => GetComponent<Button>()!;

    /// <summary>
    /// The click handler is attached once and looks up choose_ at each click, so calling Init again
    /// replaces the choice without adding a second handler.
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
