namespace Duzu;

/// <summary>The price of an offer. It waits while the store has the word, until what was paid for is there.</summary>
public sealed class OfferButton : Component
{
    private string pack_ = "", source_ = "", shown_ = "";
    private Func<BundleSelectionContext>? choice_;

    /// <summary>Something comes first; then nothing is bought.</summary>
    internal Func<bool>? HeldBack { get; set; }
    /// <summary>Somebody is about to buy it.</summary>
    internal Action? Pressed { get; set; }

    /// <summary>The bundle is sold otherwise by now, and the popup that shows it has to follow; null when it isn't sold any more.</summary>
    internal Action<BundlePackData?>? Renewed { get; set; }

    private Button Button => GetComponent<Button>()!;

    protected override void OnCreated() => Button.Clicked += Buy;
    protected override void OnEnabled()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        Follow(BundleController.Instance.Changed, Renew);
        // Its popup may have waited for others.
        Schedule(Renew, 0);
    }

    /// <param name="pack">What payments go by.</param>
    /// <param name="prices">In rupees, then in dollars; or in dollars alone.</param>
    /// <param name="source">Where the player sees it, for statistics.</param>
    /// <param name="choice">What the player has chosen of it, when it's bought.</param>
    public void Set(string pack, IReadOnlyList<double> prices, string source, Func<BundleSelectionContext>? choice = null)
    {
        (pack_, source_, choice_, shown_) = (pack, source, choice, BundleController.Instance.Describe(pack));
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

    private void Renew()
    {
        // What was paid for stays as the buyer has seen it.
        if (Renewed == null || !IsRunning || PaymentController.Instance.IsPaid(pack_)) return;
        var now = BundleController.Instance.Describe(pack_);
        if (now == shown_) return;
        shown_ = now;
        Renewed(now.Length > 0 ? BundleController.Instance.Find(pack_) : null);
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
