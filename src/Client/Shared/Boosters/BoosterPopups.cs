/*
 * Holds the lobby's booster popups and the actions that open two of them. The preview and the
 * congratulation leave the booster itself to a cell on the same object, and read stock and effects
 * from BoosterController. The preview's Init must run before OnPopupEnable, which hands the kind
 * and the source on to the cell; later the cell's OnForceRefresh redraws the text. In the
 * congratulation the cell calls back, to lock the collect button during an activation and to close
 * the popup after it.
 */
using Vantor;

namespace Duzu;

/// <summary>Lists all boosters, with the effects that still run. It's opened from the lobby.</summary>
public sealed class BoosterQuickAccessPopUp : PopupBase;

/// <summary>One booster: what it does, and the ways to get and to use it.</summary>
public sealed class BoosterPreviewPopUp : PopupBase, IPopupEnable
{
    /// <summary>
    /// The description token whose text depends on a limit; Refresh adds "_ALL" to it when there is
    /// none.
    /// </summary>
    private const string CoinsBack = "COIN_BOOSTER_INFO";

    [Bound] private Label BoosterDesc = null!;

    private BoosterType mBoosterType = BoosterType.XpBooster;
    private BoosterPreviewTriggerSource mTriggerSource;

    private BoosterPreviewCell BoosterCell => GetComponent<BoosterPreviewCell>()!;
    private static BoosterController Boosters => BoosterController.Instance;

    public void Init(BoosterType inType, BoosterPreviewTriggerSource inTriggerSource)
    {
        (mBoosterType, mTriggerSource) = (inType, inTriggerSource);
        // Any source but the quick access, Default included, gets the inventory's name.
        GetComponent<PopupComponent>()!.popupName = inTriggerSource == BoosterPreviewTriggerSource.BoosterQuickAccess
            ? "booster_lobby_popup"
            : "booster_inventory_popup";
    }

    public void OnPopupEnable()
    {
        // Followed before the cell's Init, so that a refresh told during Init isn't missed.
        Follow(BoosterCell.OnForceRefresh, Refresh);
        Follow(Boosters.OnBoosterDataUpdated, HideWhenGone);
        BoosterCell.SetTriggerSource(mTriggerSource);
        BoosterCell.Init(mBoosterType);
        // Draws the popup once without relying on the cell to ask for it.
        Refresh();
    }

    /// <summary>Closes when the booster isn't sold any more, and the player has none.</summary>
    private void HideWhenGone()
    {
        // Goes by whether the controller has data for this kind; a stock of 0 alone doesn't close
        // the popup.
        if (!Boosters.isBoosterAvailable(mBoosterType)) Hide();
    }

    private void Refresh()
    {
        // Kinds with another reward class give null here, and so a limit of 0. For the coin
        // booster a limit of 500 keeps COIN_BOOSTER_INFO and fills MAX, while 0 picks
        // COIN_BOOSTER_INFO_ALL.
        var (description, most) = (BoosterController.GetBoosterAssetInfoByType(mBoosterType).Description,
            Boosters.GetRewardData<RecoinBoosterReward>(mBoosterType)?.Most ?? 0);
        // Servers may set no limit.
        BoosterDesc.UpdateTokenAndRefresh(description == CoinsBack && most == 0 ? CoinsBack + "_ALL" : description,
            ("NUM", $"{Boosters.GetRewardData<BoosterReward>(mBoosterType)?.Value ?? 0}"), ("MAX", Utils.GetLocaleNumber(most)),
            ("TIME", Boosters.GetAddTimeHourValue(mBoosterType)));
        // The stock decides on the button: 2 of 3 passes true, 3 of 3 false. A kind without data
        // compares 0 with 0, which is false too.
        UpdateBuyOptionState();
    }

    /// <summary>Shows the button to buy also to players who have some boosters, as long as they may hold more.</summary>
    private void UpdateBuyOptionState() =>
        BoosterCell.UpdateBuyOptionButtonState(Boosters.GetCurrentBalance(mBoosterType) < Boosters.GetMaxCount(mBoosterType));
}

/// <summary>How the player got a booster.</summary>
public enum BoosterPurchaseType { Cash = 0, DailyBonus = 1 }

/// <summary>Says that a booster has come: it can begin at once, or wait.</summary>
public sealed class BoosterCongratsPopUp : PopupBase
{
    [Bound] private SceneObject PurchaseLayer = null!, PurchaseMaxBoosterText = null!;
    [Bound] private Button CollectButton = null!;

    private BoosterCongratsCell BoosterCell => GetComponent<BoosterCongratsCell>()!;
    private static BoosterController Boosters => BoosterController.Instance;

    public void Init(BoosterType type, BoosterPurchaseType purchaseType)
    {
        PurchaseLayer.SetActive(purchaseType == BoosterPurchaseType.Cash);
        // Shown once the stock is full, such as 3 of 3.
        PurchaseMaxBoosterText.SetActive(Boosters.GetCurrentBalance(type) >= Boosters.GetMaxCount(type));
        BoosterCell.Init(type);
        UpdateCtaInteractability(true);
        Boosters.TriggerGenericStat("popup", type, "booster_congrats_popup", "");
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    internal void Close() => Hide();

    /// <summary>
    /// The cell passes false before it asks the server to activate the booster and true after the
    /// answer, so the player can't collect in between but can after a failed try.
    /// </summary>
    internal void UpdateCtaInteractability(bool state) => CollectButton.Interactable = state;

    private void OnCollectClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Boosters.TriggerGenericStat("button", BoosterCell.BoosterType, "booster_congrats_popup", "collect");
        // Started before Hide, as the flight begins where the picture is seen. Collecting changes
        // no stock; the booster just stays there unused.
        BoosterFlights.Keep(BoosterCell.BoosterType, BoosterCell.Picture);
        Hide();
    }
}

public sealed class ActionShowBoosterCongratsPopup : PopupAction
{
    private BoosterType mBoosterType;
    private BoosterPurchaseType mPurchaseType;

    public static ActionShowBoosterCongratsPopup Create(BoosterType type, BoosterPurchaseType purchaseType) => new()
    {
        mBoosterType = type, mPurchaseType = purchaseType,
    };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.BOOSTER_CONGRATS_POPUP) is { } popup)
        {
            popup.GetComponent<BoosterCongratsPopUp>()!.Init(mBoosterType, mPurchaseType);
            PopupController.Instance.ShowPopup(popup);
        }
        // Also reached when the popup couldn't be created, and it doesn't wait for the player to
        // close the popup.
        OnComplete();
    }
}

public sealed class ActionShowBoosterPreviewPopup : PopupAction
{
    private BoosterType mBoosterType;
    private BoosterPreviewTriggerSource mBoosterTriggerSource;

    public static ActionShowBoosterPreviewPopup Create(BoosterType type, BoosterPreviewTriggerSource source = BoosterPreviewTriggerSource.Default) =>
        new() { mBoosterType = type, mBoosterTriggerSource = source };

    /// <summary>
    /// The popup comes through a callback, so the action completes only once that has run, not when
    /// Start returns.
    /// </summary>
    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.BOOSTER_PREVIEW_POPUP, popup =>
    {
        // When popup is null the whole chain is skipped, Init included.
        popup?.GetComponent<BoosterPreviewPopUp>()!.Init(mBoosterType, mBoosterTriggerSource);
        PopupController.Instance.ShowPopup(popup);
        OnComplete();
    });
}
