namespace Duzu;

/// <summary>Stands beside the player's coins or cash while packs of it hold more than usual.</summary>
public sealed class CurrencySaleTag : Component
{
    private const float Beat = 1;

    [Bound] private Label Percent = null!;

    /// <summary>"coins" or "cash".</summary>
    public string Currency { get; set; } = ItemTypes.Coins;

    protected override void OnEnabled() => Schedule(SaleDropdownUpdate, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private void SaleDropdownUpdate()
    {
        var sale = StoreController.GetHighestOfferPackResponse(StoreController.Instance.PacksOf(Currency));
        Percent.Object.Parent!.SetActive(sale != null);
        if (sale != null) Percent.Text = $"+{sale.salePercent}%";
    }
}
