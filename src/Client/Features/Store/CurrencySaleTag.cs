namespace Duzu;

/// <summary>Stands beside the player's coins or cash while packs of it hold more than usual.</summary>
public sealed class CurrencySaleTag : Component
{
    private const float Beat = 1;

    [Bound] private Label Percent = null!;

    /// <summary>"coins" or "cash".</summary>
    public string Currency { get; set; } = ItemTypes.Coins;

    protected override void OnEnabled() => Schedule(Refresh, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private void Refresh()
    {
        var sale = StoreController.Instance.PacksOf(Currency).Find(pack => pack.SecondsLeft > 0);
        Percent.Object.Parent!.SetActive(sale != null);
        if (sale != null) Percent.Text = $"+{sale.salePercent}%";
    }
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry CoinSale = Sale(ItemTypes.Coins, "Art/coins-medium", "STORE_TAB_COINS", () => StoreController.Instance.Coins);
    public static readonly LobbyEntry CashSale = Sale(ItemTypes.Cash, "Art/cash-medium", "STORE_TAB_CASH", () => StoreController.Instance.Cash);

    private static LobbyEntry Sale(string currency, string picture, string token, Func<List<MoneyPack>> packs) => new()
    {
        Name = currency + "_sale", Place = LobbyPlace.Offer, Picture = picture, Token = token, Colour = "teal",
        IsThere = () => packs().Exists(pack => pack.SecondsLeft > 0), Note = () => $"+{packs().Max(pack => pack.salePercent)}%",
        Open = ActionShowStore.Create(currency, "lobby_sale").RunAction,
    };
}
