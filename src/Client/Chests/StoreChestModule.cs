namespace Duzu;

/// <summary>What a chest of the store costs, by way of payment, and how many can be bought at a time.</summary>
public sealed record ChestPurchaseProperties(IReadOnlyDictionary<string, long> purchaseInfo, int maxPurchaseCount);

/// <summary>The chests that the store sells. What a player may still buy of each is counted here until the next login.</summary>
public sealed class StoreChestModule : WeakSingleTon<StoreChestModule>
{
    private const string ConfigName = "ChestConfiguration", TimeLeft = "timeLeft", BuyCount = "buyCountRemaining";
    private const long Day = 86_400_000;

    private readonly Dictionary<string, Dictionary<string, long>> purchaseInfo_ = [];

    public List<Chest> ChestConfig { get; private set; } = [];
    /// <summary>By chest.</summary>
    public Dictionary<string, Dictionary<string, long>> StoreChestData { get; } = [];
    public bool shouldShowChestOnStoreToolTip { get; set; }

    public static void LoadConfiguration() =>
        ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, DuzuCache.ChestConfigVersion, config => Instance.ParseStoreChestConfig(config["storeChest"]));

    public void ParseStoreChestConfig(JSONNode node)
    {
        var chests = node["experiment"][$"{ExperimentController.Instance.GetVariantForExperiment(ExperimentController.ExperimentNames.DUZU_CHESTS_STORE)}"];
        if (!chests.IsArray) return;
        foreach (var (type, prices) in node["paymentInfos"].Entries)
        {
            if (!purchaseInfo_.TryGetValue(type, out var known)) purchaseInfo_[type] = known = [];
            foreach (var (id, price) in prices.Entries) known[id] = price.Long;
        }
        ChestConfig = [.. chests.Select(chest => new Chest(chest) { chestId = chest["chestName"].Text, purchaseProperties = Purchase(chest["purchaseProperties"]) })];
    }

    /// <summary>Definitions name their prices by id.</summary>
    private ChestPurchaseProperties Purchase(JSONNode node) =>
        new(node["paymentInfo"].Entries.ToDictionary(by => by.Key, by => GetPurchaseAmount(by.Key, by.Value.Text)), node["maxBuyCount"].Int);

    public long GetPurchaseAmount(string paymentType, string paymentId) => purchaseInfo_.GetValueOrDefault(paymentType)?.GetValueOrDefault(paymentId) ?? 0;

    public void ParseStoreChestMetaConfig(Dictionary<string, Dictionary<string, long>> meta)
    {
        // What another player could buy is none of this one's.
        StoreChestData.Clear();
        foreach (var (chest, offer) in meta)
        {
            StoreChestData[chest] = new(offer);
            if (offer.TryGetValue(TimeLeft, out var left)) StoreChestData[chest][TimeLeft] = left + Utils.MillisecondsNow();
        }
    }

    private Dictionary<string, long>? Offer(string chestName) => StoreChestData.GetValueOrDefault(chestName);

    /// <summary>-1 when there is no limit.</summary>
    public long GetStoreChestBuyCount(string chestName) => Offer(chestName)?.GetValueOrDefault(BuyCount, -1) ?? -1;
    /// <summary>When the offer ends, in milliseconds since 1970; 0 for never.</summary>
    public long GetChestTimeDelta(string chestName) => Offer(chestName)?.GetValueOrDefault(TimeLeft) ?? 0;

    public void DecrementStoreChestBuyCount(string chestName)
    {
        if (Offer(chestName) is { } offer && offer.ContainsKey(BuyCount)) offer[BuyCount]--;
    }

    /// <summary>The next offer begins: for a day, with as many chests as ever.</summary>
    public void UpdateTimer(string chestName)
    {
        if (Offer(chestName) is { } offer && offer.ContainsKey(TimeLeft)) offer[TimeLeft] += Day;
    }

    public void ResetBuyCount(string chestName)
    {
        if (GetStoreChestBuyCount(chestName) == 0 && ChestConfig.Find(chest => chest.chestName == chestName)?.purchaseProperties is { } purchase) Offer(chestName)![BuyCount] = purchase.maxPurchaseCount;
    }

    public Chest? GetChestInfo(string chestType) => ChestConfig.Find(chest => chest.chestType.Equals(chestType, StringComparison.OrdinalIgnoreCase));
}

public static partial class LoginSteps
{
    public static readonly bool ChestDocument = Login.Add(_ => StoreChestModule.LoadConfiguration());
    public static readonly bool StoreChests = Login.Add(answer =>
    {
        StoreChestModule.Instance.shouldShowChestOnStoreToolTip = answer.user.store_chest_meta["shouldShowToolTip"].Bool;
        StoreChestModule.Instance.ParseStoreChestMetaConfig(answer.user.StoreChestMetaString);
    });
}
