namespace Duzu.Backend.Inventory;

public static class RewardWorth
{
    /// <summary>What it costs alone, in dollars; 0 when it isn't sold alone.</summary>
    public static double Worth(this IMoneyPrices prices, Reward reward) =>
        prices.Dollars(reward.Coins, reward.Cash)
        + reward.Things().Sum(thing => thing.Price.purchaseWithNew switch
        {
            PurchaseType.CASH => prices.Dollars(0, thing.Price.amount),
            PurchaseType.COINS => prices.Dollars(thing.Price.amount, 0),
            _ => 0,
        });
}
