/*
 * Keeps a player's penalty and the popup that shows it in step. JailingFeature stores the penalty
 * that a purchase's answer brings, and on a receipt runs ActionShowJailingPopup, which also leaves
 * the game; JailingLobbyAutoShow offers the same popup in the lobby. Both ways call Init on the
 * loaded popup before handing it on to be shown. Once open, it follows purchases and receipts
 * itself, and asks UserController each time which penalty holds now.
 */
namespace Duzu;

/// <summary>
/// The numbers matter: UserController's answer is cast to this type, and some callers compare it
/// with 0 directly.
/// </summary>
public enum JailingPopupType { NONE = 0, COIN_SEIZE = 1, BAIL = 2, BLOCK = 3 }

/// <summary>
/// Tells a player who broke the rules why they can't play, and whether they can buy themselves free. Seized coins are told once, and then
/// play goes on.
/// </summary>
public sealed class JailingPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int SecondsToRead = 9;

    [Bound] private Label Title = null!;
    [Bound] private Label InfoText = null!;
    [Bound] private Button CloseBtn = null!;
    [Bound] private Label CloseBtnTxt = null!;
    [Bound] private Button BailNowBtn = null!;
    [Bound] private Label BailTxt = null!;

    private int CloseBtnTimer;
    private JailingPopupType popupType;

    /// <summary>
    /// Read anew at each use, since a purchase replaces the user's JailingData. Without a user it's
    /// a new empty one, and changes to that would be lost.
    /// </summary>
    private static JailingData Data => UserController.GetCurrentUser()?.JailingData ?? new();

    private string Kingdom => popupType switch { JailingPopupType.COIN_SEIZE => "coin_seized", JailingPopupType.BLOCK => "block", _ => "jail" };

    /// <summary>
    /// Also runs on an open popup when the penalty changes, so it sets each button on or off. A
    /// type other than COIN_SEIZE and BAIL gets the block text.
    /// </summary>
    public void Init(JailingPopupType type)
    {
        popupType = type;
        var data = Data;
        var (title, text, number) = type switch
        {
            JailingPopupType.COIN_SEIZE => ("JAIL_SEIZE_TITLE", "JAIL_SEIZE_TEXT", Utils.GetNewLocaleNumber(data.coinsSeized)),
            JailingPopupType.BAIL => ("JAIL_TITLE", data.coinsSeized > 0 ? "BAIL_INFO_COINS" : "BAIL_INFO", Utils.GetNewLocaleNumber(data.coinsSeized)),
            _ => ("JAIL_TITLE", "JAIL_BLOCK_TEXT", ""),
        };
        Title.UpdateTokenAndRefresh(title);
        InfoText.UpdateTokenAndRefresh(text, ("NUM", number));
        CloseBtn.Object.SetActive(type == JailingPopupType.COIN_SEIZE);
        BailNowBtn.Object.SetActive(type == JailingPopupType.BAIL);
        BailTxt.UpdateTokenAndRefresh("BAIL_INFO_2", ("NUM", Utils.GetPrice("$", data.bailAmount)));
        // With these two ways out gone, only COIN_SEIZE can be closed by the player; BAIL and
        // BLOCK stay until a purchase or a receipt lifts the penalty.
        PopupComponent.HideOnBackButton = false;
        PopupComponent.HideCloseButton();
        CloseBtnTimer = SecondsToRead;
        if (type == JailingPopupType.COIN_SEIZE) Schedule(CheckAndShowCloseBtn, 0, 1);
    }

    /// <summary>Listens for a paid bail, also one that was paid before a restart, and for receipts, which may change the penalty.</summary>
    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, Kingdom);
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseDone);
        Follow(UserController.Instance.OnUserReceiptGetResponse, _ => Renew());
    }

    /// <summary>Shows the penalty as it is now: it may be another one, or none.</summary>
    private void Renew()
    {
        // BAIL after BAIL runs Init again, as the amount may differ. COIN_SEIZE after COIN_SEIZE
        // does nothing, or each receipt would set the countdown back to 9.
        var type = (JailingPopupType)UserController.Instance.GetJailingPopupType();
        if (type == JailingPopupType.NONE) Hide();
        // Seized coins have their time to be read.
        else if (type != popupType || type != JailingPopupType.COIN_SEIZE) Init(type);
    }

    /// <summary>
    /// A receipt can hide the popup while a purchase is still open, so the spinner is removed here
    /// too.
    /// </summary>
    public void OnPopupDisable()
    {
        CancelAll();
        Utils.HideSpinner(BailNowBtn.Object);
    }

    private void OnBailNowClicked()
    {
        TW.StatsController.CountV2("button", 1, Kingdom, "Bail");
        SoundManager.Instance.PlayClickSound();
        // Comes before the spinner, which would otherwise turn on with no purchase to end it.
        if (Utils.CheckAndShowOfflinePopup()) return;
        Utils.ShowSpinner(BailNowBtn.Object);
        PaymentController.Instance.AddNewProduct(new() { packs = [new()
        {
            pkg_id = Data.coinPackId, price = [Data.bailAmount], image = "Art/shield",
            description_text = LanguageManager.Instance.GetText("BAIL_PRODUCT"),
        }] });
        PaymentController.Instance.Purchase(Data.coinPackId, "jailingPopup");
    }

    private void OnPurchaseDone(string packageId, bool completed)
    {
        Utils.HideSpinner(BailNowBtn.Object);
        if (!completed || UserController.GetCurrentUser() is not { } user) return;
        // Our server has said by now how it stands: the pack may have been called otherwise when it was paid for.
        if (packageId == Data.coinPackId)
        {
            user.JailingData = new();
            // Seized coins come back with it.
            UserController.Instance.FetchPlayerReceipt(fromLobby: false);
        }
        // Checked whichever pack was bought: the purchase's answer may already have replaced the
        // penalty, and with it the pack's id.
        if (UserController.Instance.GetJailingPopupType() == 0) Hide();
    }

    /// <summary>
    /// Starts at 9: the calls show (9) down to (1) with the button disabled. The tenth finds 0,
    /// enables it, drops the number and ends the schedule.
    /// </summary>
    private void CheckAndShowCloseBtn()
    {
        CloseBtn.Interactable = CloseBtnTimer <= 0;
        CloseBtnTxt.UpdateTextAndRefresh(LanguageManager.Instance.GetText("CLOSE_BOX_TOKEN") + (CloseBtnTimer > 0 ? $" ({CloseBtnTimer})" : ""));
        if (CloseBtnTimer-- <= 0) Cancel(nameof(CheckAndShowCloseBtn));
    }

    private void CloseBtnClicked()
    {
        TW.StatsController.CountV2("button", 1, Kingdom, "Close");
        (DuzuCache.IsCoinSeizePopupShown, DuzuCache.CurrentSeizedCoins) = (true, UserController.GetCurrentUser()?.JailingData.coinsSeized ?? 0);
        Hide();
    }

    private void SupportClicked()
    {
        TW.StatsController.CountV2("button", 1, Kingdom, "Support");
        Utils.SendSupportEmail(address: ConstantsDuzu.EnforcementEmailAddress);
    }
}

/// <summary>Ends a running game, and shows the player's penalty in the lobby.</summary>
public sealed class ActionShowJailingPopup : PopupAction
{
    private JailingPopupType type_;

    public static ActionShowJailingPopup Create(JailingPopupType type) => new() { type_ = type };

    public override void Start()
    {
        // An open popup renews itself on receipts. This return skips LeaveGame as well.
        if (PopupController.Instance.IsActive(POPUPS.JAILING_POPUP)) return;
        GameController.InLobby(() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.JAILING_POPUP, popup =>
        {
            popup?.GetComponent<JailingPopup>()?.Init(type_);
            PopupController.Instance.ShowPopup(popup);
        }));
        LeaveGame();
    }

    /// <summary>Leaves the present game, or the one that is being joined; nothing leads back into it.</summary>
    internal static void LeaveGame()
    {
        GameController.Instance.ShouldJoinOldRoom = false;
        GameController.Instance.Disconnect(true);
        GameController.Instance.QuittingGame(true);
    }
}

public sealed class JailingLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.JAILING_POPUP;
    public int GetPriority() => 490;
    // Nobody is spared it.
    public LobbyWeight Weight => LobbyWeight.Urgent;
    public bool CanShow() => UserController.Instance.ShouldJailUser();

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // Asked for once the popup has loaded, since the penalty may have changed after CanShow.
        popup?.GetComponent<JailingPopup>()?.Init((JailingPopupType)UserController.Instance.GetJailingPopupType());
        onLoaded(popup);
    });

    /// <summary>
    /// Leaves the game even if the popup wasn't shown. The flag that CloseBtnClicked sets is
    /// cleared only when no penalty is left.
    /// </summary>
    public void OnShowComplete(bool shown)
    {
        if (UserController.Instance.GetJailingPopupType() == 0) DuzuCache.IsCoinSeizePopupShown = false;
        ActionShowJailingPopup.LeaveGame();
    }
}

public sealed class JailingFeature : Feature
{
    public override void OnPurchase(PurchaseResult result)
    {
        if (result.Node["jailingData"] is { IsObject: true } told && UserController.GetCurrentUser() is { } user)
            user.JailingData = Records.Read<JailingData>(told);
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (UserController.Instance.ShouldJailUser())
            ActionController.Instance.RunAction(ActionShowJailingPopup.Create((JailingPopupType)UserController.Instance.GetJailingPopupType()));
    }
}
