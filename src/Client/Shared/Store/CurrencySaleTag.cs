namespace Duzu;

/// <summary>A tag beside the player's coins or cash as long as there is a sale of it.</summary>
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
        Percent.Object.Parent!.SetActive(StoreController.SaleLeft(Currency) > 0);
        Percent.Text = sale != null ? $"+{sale.salePercent}%" : "%";
    }
}
