using System.Globalization;

namespace Duzu;

/// <summary>One thing in a bundle.</summary>
public sealed class BundleItem
{
    private const string Reference = "rewardRef", Pack = "albumCardPack", Vantor = "vantor", ChestValue = "chest_value", Rewards = "rewards";

    /// <summary>Kinds whose amounts add up.</summary>
    public static readonly IReadOnlyList<string> mergeableTypes = ["coins", "cash", "gems", "xp"];

    /// <summary>The kind as the server wrote it. <see cref="Type"/> also tells packs of stickers from other things of live events.</summary>
    public string type = "";
    [Key("params")] public Dictionary<string, JSONNode>? Params;
    [Key("quantity")] public int Quantity;
    [Key("isAnimated")] public bool isItemAnimated;
    [Key("showPrice")] public bool shouldShowBuyPrice;
    /// <summary>Substitutes for an item that the player already has: the first of these that the player lacks is shown and given.</summary>
    [Key("fallback_items")] public List<BundleItem>? FallbackItems;

    private string selectionType_ = "", selectionId_ = "";

    public BundleItem() { }
    public BundleItem(string type, Dictionary<string, JSONNode>? parameters, int quantity = 0) => (this.type, Params, Quantity) = (type, parameters, quantity);

    public string Type => type == Vantor && Param(Rewards)[0]["album"].IsObject ? Pack : type;

    /// <summary>The type under which the player's choice of this item is sent. An item that has replaced a reference keeps the reference's type.</summary>
    public string SelectionType => selectionType_.Length > 0 ? selectionType_ : Type;
    public string SelectionId => selectionId_.Length > 0 ? selectionId_ : GetId();
    public void SetSelectionIdentity(string type, string id) => (selectionType_, selectionId_) = (type, id);

    /// <summary>The loan, when the thing is only lent for so many milliseconds; null for what is kept.</summary>
    public RentedAsset? rentalItemMeta => Param("isRentable").Bool
        ? new() { assetId = Param("asset_id").Text, rentDur = Param("rentalDuration").Long * 1000 }
        : null;

    public JSONNode Param(string key) => Params?.GetValueOrDefault(key) ?? JSONNode.None;

    public string GetId() => Type switch
    {
        Pack when Param(Rewards).Count > 0 => Param(Rewards)[0]["album"]["cardPack"]["id"].Text,
        Pack => Param(Pack).Text,
        "chest" when Param(ChestValue).Exists => Param(ChestValue).Text,
        Reference when Param("rewardId").Exists => Param("rewardId").Text,
        _ => Param("asset_id").Text,
    };

    public bool IsMergable() => mergeableTypes.Contains(Type);
    public bool IsReference => type == Reference;

    /// <summary>A new item with the amounts of this one and another.</summary>
    public BundleItem MergedWith(BundleItem other) => new(type, Params, Quantity + other.Quantity)
    {
        isItemAnimated = isItemAnimated, shouldShowBuyPrice = shouldShowBuyPrice,
    };

    /// <summary>This item, followed by its <see cref="FallbackItems"/>.</summary>
    public IEnumerable<BundleItem> Candidates => [this, .. FallbackItems ?? []];
}

/// <summary>Things of which the player chooses some.</summary>
public sealed class BundleItemSelection
{
    [Key("required_count")] public int RequiredCount;
    [Key("options")] public List<BundleItem> configOptions_ = [];
    /// <summary>Further options, which the server names for each player.</summary>
    [Key("rewardIds")] public List<string>? rewardIds_;

    /// <summary>The things to choose from.</summary>
    [NonSerialized] public List<BundleItem> Options = [];
    /// <summary>Whether the server hasn't said what all options are.</summary>
    [NonSerialized] public bool hasUnresolvedRewardRef_;
    public bool HasUnresolvedRewardRef => hasUnresolvedRewardRef_ || Options.Exists(option => option.IsReference);
}

/// <summary>How many of a bundle are said to be left. Our own back end never says so.</summary>
public sealed class SalesSection
{
    public int MaxQuantity, RangeStart, RangeEnd, Time, ValueAfterVisible;
    [Key("LowestValueVisible")] public int lowestVal;
}

/// <summary>Things that are sold together for money.</summary>
public sealed class BundlePackData
{
    public const string Removed = "Removed", Disabled = "Disabled", PercentOff = "PERCENTAGE_OFF";

    /// <summary>From when to when a bundle is sold.</summary>
    public sealed class Timeline { public string start = "", end = ""; }

    [Key("bundle_id")] public string BundleId = "";
    /// <summary>The texts' tokens: the bundle's name, and a line about it.</summary>
    [Key("title_text")] public string TitleText = "";
    [Key("offer_text")] public string OfferText = "";
    /// <summary>The price without the offer, in rupees. <see cref="FinalPriceInr"/> is what the bundle costs.</summary>
    [Key("actual_price_inr")] public double ActualPriceInr;
    [Key("final_price_inr")] public double FinalPriceInr;
    [Key("actual_price_dollar")] public double ActualPriceDollar;
    [Key("final_price_dollar")] public double FinalPriceDollar;
    /// <summary>Whether players see how long the bundle is on sale.</summary>
    [Key("countdown_timer")] public bool CountDownTimer;
    public Timeline timeline = new();
    /// <summary>The bundle's place among the others: lower numbers come first.</summary>
    [Key("priority")] public int Priority;
    /// <summary>The id that payments go by.</summary>
    [Key("package_id")] public string PackageId = "";
    /// <summary>What happens to the bundle when the player can buy no more of it today: it's <see cref="Removed"/>, or stays in sight.</summary>
    [Key("cap_met_behaviour")] public string CapMetBehaviour = "";
    [Key("daily_cap")] public int DailyCap;
    [Key("campaign_cap")] public int CampaignCap;
    [Key("status")] public string Status = "";
    /// <summary>The asset bundle with the popup's own background; empty for the usual background.</summary>
    [Key("bg_name")] public string AssetBundleName = "";
    [NonSerialized] public int AssetBundleVersion = 1;
    /// <summary>The number of the popup's background; 0 for a bundle that never shows itself.</summary>
    [Key("popup_bg")] public int PopupBg;
    /// <summary>What the bundle's badge says: the token of a text, and the number in it.</summary>
    [Key("discount_token_val")] public string DiscountTokenText = "";
    [Key("discount_qty")] public string Discount_Qty = "";
    [Key("items")] public List<BundleItem> configItems_ = [];
    [Key("selectable_items")] public BundleItemSelection? SelectableItems;
    [Key("SaleSection")] public SalesSection? salesData;

    /// <summary>What is in the bundle for this player.</summary>
    [NonSerialized] public List<BundleItem> Items = [];
    /// <summary>Presents that come on top of the bundle's items.</summary>
    [NonSerialized] public List<JSONNode> Rewards = [];

    public string StartTime => timeline.start;
    public string EndTime => timeline.end;
    public DateTime? Begins => TimeOf(StartTime);
    public DateTime? Ends => TimeOf(EndTime);
    public bool HasSelectableItems => SelectableItems != null;
    public bool HasUnresolvedRewardRef => Items.Exists(item => item.IsReference) || SelectableItems is { HasUnresolvedRewardRef: true };

    public bool HasCrossedPurchaseCap(BundlePackMetaData meta) => meta.TotalCount >= CampaignCap || meta.DailyCount >= DailyCap;
    /// <summary>Whether the player still sees the bundle, even if they can't buy more of it today.</summary>
    public bool IsAvailable(BundlePackMetaData meta) => !HasCrossedPurchaseCap(meta) || meta.TotalCount < CampaignCap && CapMetBehaviour != Removed;

    /// <summary>How many of the bundle are said to be left, fewer as time goes by; null when nothing is said.</summary>
    public int? SimulatedLeft(Random random)
    {
        if (salesData is not { Time: > 0 } sale || Begins is not { } began) return null;
        var left = sale.MaxQuantity;
        for (var steps = (long)(Clock.UtcNow - began).TotalSeconds / sale.Time; steps > 0 && left > sale.lowestVal && sale.RangeEnd > 0; steps--)
            left -= random.Next(sale.RangeStart, Math.Max(sale.RangeStart, sale.RangeEnd) + 1);
        return Math.Max(left, sale.lowestVal) is var shown && shown < sale.ValueAfterVisible ? shown : null;
    }

    /// <summary>Reads a time; null when the text isn't one.</summary>
    private static DateTime? TimeOf(string text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeLocal, out var time) ? time : null;
}

/// <summary>What one player has bought of a bundle, and what they get from it.</summary>
public sealed class BundlePackMetaData
{
    [Key("package_id")] public string PackageId = "";
    /// <summary>How often the player has bought the bundle: today, and in all.</summary>
    [Key("daily_count")] public int DailyCount;
    [Key("total_count")] public int TotalCount;
    /// <summary>Rewards that come with the bundle's items; with an offer pack they are presents.</summary>
    [Key("rewards")] public List<JSONNode>? Rewards;
    /// <summary>What the references among the bundle's items and options stand for, in their order.</summary>
    [Key("itemRewards")] public List<JSONNode>? RewardRefValues;
    [Key("selectableItemRewards")] public List<JSONNode>? SelectableRewardRefValues;
    /// <summary>How often all players have bought the bundle in thirty days; null when that was seldom.</summary>
    public long? timesBought;
}

/// <summary>All bundles. Clients keep them by their version.</summary>
public sealed class BundlesConfiguration
{
    public string bundleConfigVersion = "";
    /// <summary>Seconds until the store shows the next bundle.</summary>
    public float autoScrollDelay;
    public List<BundlePackData> bundles = [];
}

/// <summary>The bundles, and which of them the player can buy.</summary>
public sealed class BundleMeta
{
    public const string OfferBundle = "offer_bundle", CustomBundle = "custom_bundle";

    /// <summary>The bundles; null when the client has them.</summary>
    public BundlesConfiguration? bundleConfig;
    /// <summary>The player's own data about the store's bundles.</summary>
    public List<BundlePackMetaData>? bundleMeta;
    /// <summary>The bundles that come with presents.</summary>
    public List<string>? offerBundleIds;
    /// <summary>The player's own data about the bundles of other places, by the place's name.</summary>
    public Dictionary<string, List<BundlePackMetaData>>? featureBundleMeta;
}

/// <summary>The bundles' part of the login and of refreshed rewards.</summary>
public sealed class BundleLogin
{
    public BundleMeta? bundleConfig;
}
