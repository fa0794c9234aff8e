/*
 * Shows a price as text beside the icon of its currency. SetPurchaseInfo keeps the kind of
 * purchase in a field, from which the icon is set then and once more at the start.
 */
namespace Duzu;

/// <summary>What something costs, with the icon of its currency.</summary>
public sealed class CashCost : Component
{
    private static readonly Dictionary<PurchaseType, string> m_purchaseTypeIcons = new()
    {
        [PurchaseType.COINS] = "Art/coin", [PurchaseType.CASH] = "Art/cash", [PurchaseType.ADS] = "Art/video", [PurchaseType.FRAGMENTS] = "Art/fragment-common",
    };

    [Bound] private Picture icon = null!;
    [Bound] private Label cost = null!;
    private PurchaseType m_purchaseType = PurchaseType.CASH;

    protected override void OnStarted() => SetPurchaseIcon();

    public void SetPurchaseInfo(PurchaseInfo info)
    {
        m_purchaseType = info.purchaseWithNew;
        SetPurchaseIcon();
        // For other kinds, such as ads and fragments, the text stays as it is; SetCost can set it.
        if (m_purchaseType is PurchaseType.COINS or PurchaseType.CASH) SetCost(Utils.GetLocaleNumber(info.amount));
        else if (m_purchaseType == PurchaseType.MONEY) SetCost(Utils.GetPriceText(info.packageId, info.packagePrices));
    }

    public void SetPurchaseIcon()
    {
        // Money has no entry here, so its icon is hidden and the price stands alone.
        var art = m_purchaseTypeIcons.GetValueOrDefault(m_purchaseType);
        icon.Object.SetActive(art != null);
        if (art != null) icon.Art = art;
    }

    public void SetCost(string text) => cost.Text = text;
}
