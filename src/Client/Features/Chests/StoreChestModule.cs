namespace Duzu;

/// <summary>The chests that the store sells, a limited number of each in a period.</summary>
public sealed class StoreChestModule : IChestFeatureModule
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;

    private Dictionary<string, Dictionary<string, int>> PurchaseInfo = [];
    /// <summary>By the chest's name, how many more the player can buy, until when that holds, and how many they have bought.</summary>
    private readonly Dictionary<string, (long BuyCountRemaining, long TimeLeft, int Bought)> StoreChestData = [];

    public IReadOnlyList<ChestInfo> ChestConfig { get; private set; } = [];

    internal void ParseStoreChestConfig(StoreChests told) =>
        (ChestConfig, PurchaseInfo) =
            (told.Of(ExperimentController.Variant(ExperimentNames.DUZU_CHESTS_STORE)), told.paymentInfos);

    /// <summary>Whether there are chests that the player may not have heard of.</summary>
    public bool shouldShowChestOnStoreToolTip { get; set; }

    internal void ParseStoreChestMetaConfig(StoreChestMeta meta)
    {
        shouldShowChestOnStoreToolTip = meta.shouldShowToolTip;
        foreach (var (name, offer) in meta.chestData)
            // A chest that is sold out, with no time to wait, is on sale again.
            StoreChestData[name] = (offer.buyCountLeft, offer.timeLeft > 0 || offer.buyCountLeft == 0 ? Utils.MillisecondsNow() + offer.timeLeft : 0,
                offer.bought);
    }

    /// <summary>What the store's chest costs; 0 when it isn't sold.</summary>
    public int GetPurchaseAmount(ChestInfo chest) =>
        PurchaseInfo.GetValueOrDefault("cash")?.GetValueOrDefault(chest.purchaseProperties?.paymentInfo.GetValueOrDefault("cash") ?? "") ?? 0;

    /// <summary>How many of a chest are left to buy; -1 for as many as one likes.</summary>
    public long GetStoreChestBuyCount(string chestName)
    {
        ResetBuyCount(chestName);
        return StoreChestData.TryGetValue(chestName, out var offer) ? offer.BuyCountRemaining : -1;
    }

    public int CountBought(string chestName)
    {
        ResetBuyCount(chestName);
        return StoreChestData.GetValueOrDefault(chestName).Bought;
    }

    public void DecrementStoreChestBuyCount(string chestName)
    {
        if (GetStoreChestBuyCount(chestName) is not (> 0 and var left)) return;
        StoreChestData[chestName] = StoreChestData[chestName] with { BuyCountRemaining = left - 1 };
        if (left == 1) CountVisibility(chestName, 0);
    }

    /// <param name="isThere">0 for a chest that is covered, 1 when it can be bought again.</param>
    internal static void CountVisibility(string chestName, int isThere) =>
        TW.StatsController.CountV2("debug", isThere, "chest_visibility", "", chestName, chestName);

    /// <summary>Milliseconds until a chest that is sold out can be bought again; 0 while it can be bought.</summary>
    public long GetTimeUntilSold(string chestName) =>
        GetStoreChestBuyCount(chestName) == 0 ? Math.Max(0, StoreChestData[chestName].TimeLeft - Utils.MillisecondsNow()) : 0;

    /// <summary>Begins a new period of a chest when the last one is over: the player can buy the full number again.</summary>
    private void ResetBuyCount(string chestName)
    {
        if (!StoreChestData.TryGetValue(chestName, out var offer) || offer.TimeLeft == 0 || offer.TimeLeft > Utils.MillisecondsNow()) return;
        var most = ChestConfig.FirstOrDefault(chest => chest.chestName == chestName)?.purchaseProperties?.maxPurchaseCount ?? 0;
        if (offer.BuyCountRemaining == 0) CountVisibility(chestName, 1);
        while (offer.TimeLeft <= Utils.MillisecondsNow()) offer.TimeLeft += Day;
        StoreChestData[chestName] = (offer.BuyCountRemaining < 0 ? -1 : Math.Max(offer.BuyCountRemaining, most), offer.TimeLeft, 0);
    }
}
