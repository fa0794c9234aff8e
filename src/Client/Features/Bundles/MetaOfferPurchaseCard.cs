namespace Duzu;

/// <summary>Within a feature's own popup: an offer that helps with it, as long as there is one.</summary>
public sealed class MetaOfferPurchaseCard : Component
{
    private const float Beat = 1;

    [Bound] private SceneObject Card = null!;
    [Bound] private Label Price = null!;

    /// <summary>Of the bundles that it shows.</summary>
    public string Place { get; set; } = "";

    private BundlePackData? Pack => BundleController.Instance.At(Place).FirstOrDefault(pack => pack.nextIn == 0);

    protected override void OnEnabled() => Schedule(Refresh, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private void Refresh()
    {
        Card.SetActive(Pack != null);
        if (Pack is { } pack) Price.Text = BundleController.PriceOf(pack.id, pack.price);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        if (Pack is { } pack && Offer.OpenAll(Place, pack.id) is { } popup) PopupController.Instance.ShowPopup(popup);
    }
}
