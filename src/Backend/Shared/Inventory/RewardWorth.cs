namespace Duzu.Backend.Inventory;

public static class RewardWorth
{
    /// <summary>What a reward costs alone, in dollars; 0 when it isn't sold alone.</summary>
    public static double Worth(this IMoneyPrices prices, Reward reward) =>
        prices.Dollars(reward.Coins, reward.Cash)
        + reward.Things().Sum(thing => prices.PriceOf(thing) switch
        {
            { purchaseWithNew: PurchaseType.CASH, amount: var cash } => prices.Dollars(0, cash),
            { purchaseWithNew: PurchaseType.COINS, amount: var coins } => prices.Dollars(coins, 0),
            _ => 0,
        });
}
