/*
 * Shows how much more the packs of one currency hold during a sale, as a tag and as entries of the
 * lobby. Both read the first pack of the store's current offers and take it to speak for the whole
 * list. The tag asks once per beat while enabled, so it follows new offers and a sale's end
 * without listening to events.
 */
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
        var store = StoreController.Instance;
        // Whatever isn't cash counts as coins.
        var packs = Currency == ItemTypes.Cash ? store.Offers.cash : store.Offers.coins;
        // The count is checked first, as an empty list has no first pack.
        var isOn = packs.Count > 0 && store.SecondsLeft(packs[0].saleLeft) > 0;
        Percent.Object.Parent!.SetActive(isOn);
        if (isOn) Percent.Text = $"+{packs[0].salePercent}%";
    }
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry CoinSale = Sale(ItemTypes.Coins, "Art/coins-medium", "STORE_TAB_COINS", () => StoreController.Instance.Offers.coins);
    public static readonly LobbyEntry CashSale = Sale(ItemTypes.Cash, "Art/cash-medium", "STORE_TAB_CASH", () => StoreController.Instance.Offers.cash);

    /// <summary>
    /// The packs come as a function, so each question reads the offers of that moment. Note takes
    /// the first pack unchecked and relies on IsThere, whose pattern rules out an empty list. A
    /// salePercent of 25 reads "+25%".
    /// </summary>
    private static LobbyEntry Sale(string currency, string picture, string token, Func<List<MoneyPack>> packs) => new()
    {
        Name = currency + "_sale", Place = LobbyPlace.Offer, Picture = picture, Token = token, Colour = "teal",
        IsThere = () => packs() is [{ saleLeft: > 0 }, ..], Note = () => $"+{packs()[0].salePercent}%",
        Open = ActionShowStore.Create(currency, "lobby_sale").RunAction,
    };
}
