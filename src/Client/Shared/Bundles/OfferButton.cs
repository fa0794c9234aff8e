namespace Duzu;

/// <summary>A button with the price of an offer. After a press it waits until the purchase has ended.</summary>
public sealed class OfferButton : Component
{
    private string pack_ = "", source_ = "";
    private Func<BundleSelectionContext>? choice_;

    /// <summary>Asked at a press; true when something else comes first, and nothing is bought.</summary>
    internal Func<bool>? HeldBack { get; set; }
    /// <summary>Called when the player is about to buy the offer.</summary>
    internal Action? Pressed { get; set; }

    private Button Button => GetComponent<Button>()!;

    protected override void OnCreated() => Button.Clicked += Buy;
    protected override void OnEnabled() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    /// <param name="pack">The package id.</param>
    /// <param name="prices">In rupees, then in dollars; or in dollars alone.</param>
    /// <param name="source">Where the player sees it, for statistics.</param>
    /// <param name="choice">Returns what the player has chosen of a bundle; asked when it's bought.</param>
    public void Set(string pack, IReadOnlyList<double> prices, string source, Func<BundleSelectionContext>? choice = null)
    {
        (pack_, source_, choice_) = (pack, source, choice);
        Button.Label!.Text = BundleController.PriceOf(pack, prices);
        Wait(PaymentController.Instance.IsPaid(pack));
    }

    private void Buy()
    {
        if (HeldBack?.Invoke() == true || Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "offer", "buy", pack_, source_);
        Pressed?.Invoke();
        Wait(true);
        if (choice_ != null) PaymentController.Instance.PurchaseCustomBundle(pack_, choice_(), source_);
        else PaymentController.Instance.Purchase(pack_, source_);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack == pack_) Wait(false);
    }

    private void Wait(bool waits)
    {
        if (waits) Utils.ShowSpinner(Object);
        else Utils.HideSpinner(Object);
    }
}
