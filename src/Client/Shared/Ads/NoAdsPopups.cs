/*
 * Two popups that free the player from clips between games, one for money and one for watching a
 * clip. NoAdsController creates them and waits for them to end, or hands the first on to be shown.
 * Neither grants anything itself: the first starts a purchase and waits for its result, and the
 * second only notes the player's consent in HasWatched. The controller then plays the clip and
 * turns ads off if it was watched.
 */
namespace Duzu;

/// <summary>Sells time without clips between games.</summary>
public sealed class NoAdsIapPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Button IapButton = null!;
    private bool isBuying_;

    /// <summary>
    /// Looked up anew at each read, so a configuration that arrives while the popup is open can
    /// change it.
    /// </summary>
    private static noAdsPack? Pack => NoAdsController.Instance.getNoAdsPack(NoAdsController.Instance.GetNonLifetimeNoAdsPackId());

    public void OnPopupEnable()
    {
        isBuying_ = false;
        Follow(PaymentController.Instance.OnPackPurchaseComplete, onPackPurchaseCompleted);
        if (Pack is { } pack) IapButton.Label!.UpdateTextAndRefresh($"{NoAdsController.NameOf(pack)} · {BundleController.PriceOf(pack.pkgId, pack.prices)}");
    }

    public void OnPopupDisable()
    {
        Utils.HideSpinner(IapButton.Object);
    }

    private void OnBuyButtonClickItem()
    {
        TW.StatsController.CountV2("button", 1, "buy_btn", "click", $"{NetworkController.Instance.IsUserOffline()}");
        Utils.ShowSpinner(IapButton.Object);
        // Set before the purchase starts, so that even an immediate result is matched against the
        // pack.
        isBuying_ = true;
        PaymentController.Instance.Purchase(Pack!.pkgId, "noAdsIapPopup");
    }

    /// <summary>
    /// Closes without buying. A failed purchase and the close button also end here, so they count
    /// as "adwatch_click" too.
    /// </summary>
    private void OnAdsButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "adwatch_click", "click", SceneController.Instance.IsInLobby()
            ? $"{AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL)}"
            : "");
        Hide();
    }

    /// <summary>
    /// While buying pack "a", a result for "b" is ignored and the spinner stays; a failure for "a"
    /// closes the popup through OnAdsButtonClicked. Before the buy button is pressed, a result for
    /// "b" closes it as well.
    /// </summary>
    private void onPackPurchaseCompleted(string pack, bool success)
    {
        TW.StatsController.CountV2("debug", 1, "noAds_iap", "purchaseComplete", "start", pack, $"{success}");
        // An older order may be settled before the one that is paid here.
        if (isBuying_ && pack != Pack?.pkgId) return;
        Utils.HideSpinner(IapButton.Object);
        // When nothing was bought, the player goes on as they would have.
        if (!success || pack != Pack?.pkgId)
        {
            OnAdsButtonClicked();
            return;
        }
        TW.StatsController.CountV2("debug", 1, "noAds_iap", "purchaseComplete", "completed", pack, $"{success}");
        Hide();
    }

    private void OnClosePressed()
    {
        TW.StatsController.CountV2("button", 1, "close_btn_noads_iap", "click", $"{NetworkController.Instance.IsUserOffline()}");
        OnAdsButtonClicked();
    }
}

/// <summary>Offers time without clips to players who watch one clip now. In a game the popup closes by itself after a while.</summary>
public sealed class NoAdsEnhancementPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float AutoClose = 15;

    [Bound] private Label SessionText = null!, LoginText = null!;
    [Bound] private Button AdsButton = null!;

    /// <summary>
    /// Reset on enabling rather than on disabling, because the controller reads it after the popup
    /// has closed.
    /// </summary>
    public bool HasWatched { get; private set; }

    /// <param name="type">For how long no more clips come after this one: 0 until the game is closed, 1 until the next login.</param>
    public void InitMsg(int type)
    {
        SessionText.Object.SetActive(type == 0);
        LoginText.Object.SetActive(type == 1);
        // Any other type, such as 2, hides both texts and is logged, but the popup stays usable.
        if (type is not (0 or 1))
            TWLogger.LogException(new ArgumentOutOfRangeException(nameof(type), type, "NoAdsEnhancementPopup: the server names a message that isn't known"));
    }

    public void OnPopupEnable()
    {
        HasWatched = false;
        AdsButton.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.FORCED_ADS_REPLACEMENT);
        if (SceneController.Instance.IsInGame()) Schedule(CloseByItself, AutoClose);
    }

    /// <summary>
    /// Stops the timer, which could otherwise hide a later showing.
    /// </summary>
    public void OnPopupDisable() => CancelAll();

    private void CloseByItself()
    {
        TW.StatsController.CountV2("button", 1, "NoAdsEnhancementPopup", "autoclose");
        Hide();
    }

    private void OnAdsButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "NoAdsEnhancementPopup", "click", $"{NetworkController.Instance.IsUserOffline()}");
        NoAdsController.ForgetOffers();
        // Offline the popup stays open with HasWatched still false, so the player can press again.
        if (Utils.CheckAndShowOfflinePopup()) return;
        HasWatched = true;
        Hide();
    }
}

public static partial class POPUPS
{
    public static readonly int NO_ADS_IAP_POPUP = Add("Popups/Common/NoAdsIapPopup");
    public static readonly int NO_ADS_ENHANCEMENT_POPUP = Add("Popups/Common/NoAdsEnhancementPopup");
}
