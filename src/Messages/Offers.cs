namespace Duzu;

/// <summary>How often something may show itself: -1 for any number.</summary>
public sealed class PopupFrequency
{
    /// <summary>For how many days after its reason began an offer is shown, in how many logins a day, and at which interval of days.</summary>
    public int days = -1, session = -1, eachDay;
    /// <summary>How many chances an offer passes over each time before it's shown; with 0 it never comes with the login.</summary>
    public int eachSession = -1;
    /// <summary>How often an offer is shown until <see cref="eachDay"/> days have passed; 0 for any number.</summary>
    public int maxCount;
}

/// <summary>An offer that the player has a reason for, such as an empty purse.</summary>
public class WalletTriggerOfferData
{
    /// <summary>The <see cref="offerType"/> of bundles.</summary>
    public const string Bundle = "ot";

    public PopupFrequency? popupFrequency;
    /// <summary>"coins" or "cash".</summary>
    public string discountType = "";
    /// <summary>The id by which payments know the bundle.</summary>
    public string bundleId = "";
    public string offerType = "", endTime = "";
    /// <summary>Since when the player has had a reason for the offer, in seconds since 1970.</summary>
    public long activatedTime;
    /// <summary>The percentage that the offer saves in all.</summary>
    public int overallDiscount;
    public string popupBg = "";
    /// <summary>Milliseconds until the offer ends.</summary>
    public long timeLeft;
}

/// <summary>An offer for who has never paid.</summary>
public sealed class FirstTimeOfferData : WalletTriggerOfferData
{
    /// <summary>The place in the game to which the offer leads: "/store/cash".</summary>
    public string url = "";
}

/// <summary>A sale of coins or cash, for the lobby's buttons.</summary>
public sealed class EligibleOfferMeta
{
    [Key("eligibleFeatures")] public List<string> EligibleOfferFeatures = [];
    [Key("lobbySalePromotion")] public bool LobbySalePromotion;
    /// <summary>How many seconds before the end of the sale players are warned of it.</summary>
    [Key("endTimeWarningValue")] public int EndTimeWarningValue;
    /// <summary>What is on sale: "/store/coins" or "/store/cash".</summary>
    public string offerPackType = "";
    /// <summary>Milliseconds until the sale ends; 0 when it's over. In the player's record it's the moment of its end.</summary>
    public long offerEndTime;
}

/// <summary>When the popups of events offer something, and how it looks there.</summary>
public sealed class MetaOffersDocument
{
    /// <summary>A reason for an offer; one that holds is enough. Fields without a value don't count.</summary>
    public sealed class Condition
    {
        /// <summary>"progress_remaining" and others: <c>MetaOfferTriggerEvaluator</c> knows them.</summary>
        public string type = "";
        public int? targetMilestone, maxProgressRemaining, targetDay, maxRemainingTasks, minCompletedTasks;
        public long? maxEventTimeRemainingSec;
        public float? minProgressPercent;
    }

    public sealed class Price
    {
        /// <summary>"final_only", "final_with_strike" or "none".</summary>
        public string mode = "final_only";
    }

    public sealed class Look
    {
        /// <summary>The token of the badge's text; empty for no badge.</summary>
        public string badgeTextToken = "";
        public bool showPointer;
        public Price price = new();
        /// <summary>Whether the bundle's contents are shown, in place of what it brings for the event.</summary>
        public bool showBundleItems;
    }

    public sealed class FeatureConfig
    {
        public List<Condition> offer_trigger_conditions = [];
        public Look? CTA;
    }

    public string version = "";
    /// <summary>The offers by feature, and then by what the server calls its state.</summary>
    public Dictionary<string, Dictionary<string, FeatureConfig>> features = [];
}

/// <summary>Which offers events have now.</summary>
public sealed class MetaOfferData
{
    /// <summary>The part of the document that counts now, by feature; empty for none.</summary>
    public Dictionary<string, string>? metaOfferState;
    /// <summary>The document; null when the client has it.</summary>
    public MetaOffersDocument? metaOfferData;
}

/// <summary>Which of the two sets of small packs; servers write the number.</summary>
public enum StarterLadderPackType { None, Starter, Ladder }

/// <summary>Packs of the store for who has hardly paid yet.</summary>
public sealed class StarterLadderPack
{
    public sealed class PackIds { [Key("coins")] public List<string> coinPacks = []; [Key("cash")] public List<string> cashPacks = []; }
    public sealed class Amounts { public long coins, cash; }

    public PackIds packs = new();
    /// <summary>Seconds from one popup to the next.</summary>
    public int popuptimeInterval;
    /// <summary>A player who has no more coins, or no more cash, than this runs low.</summary>
    public Amounts? popupThreshold;
    /// <summary>Whoever has bought this many packs, of any kind, isn't offered these any more.</summary>
    public int purchaseLimit;
}

public sealed class StarterLadderPackConfig
{
    public string version = "";
    /// <summary>The packs by the number of their <see cref="StarterLadderPackType"/>, as text.</summary>
    [Key("packTypes")] public Dictionary<string, StarterLadderPack> packsConfig = [];
    /// <summary>How many days after the first login the player is reminded of the packs.</summary>
    public int minUserAgeForNotif;
}

/// <summary>The offers' part of an extended login. Receipts repeat the offers that the player has a reason for.</summary>
public sealed class OffersExtended
{
    public EligibleOfferMeta? eligibleOfferMeta;
    public WalletTriggerOfferData? walletTriggerOffer;
    public FirstTimeOfferData? fto;
    public MetaOfferData? metaOfferData;
    public StarterLadderPackConfig? slConfig;
}

/// <summary>What newcomers are offered for some days.</summary>
public sealed class StarterPack
{
    public string type = "", product_link = "", purchase_type = "", product_name = "";
    [Key("pkg_id")] public string Pkg_Id = "";
    /// <summary>The price in rupees, then in dollars, and the one that is struck through.</summary>
    [Key("price")] public double[] Price = [];
    [Key("crossedPrice")] public double[] CrossPrice = [];
    /// <summary>Whether the pack keeps clips away, and for how many days.</summary>
    [Key("noADs")] public bool NoAds;
    [Key("noAdsTimer")] public double NoAdsTimer;
    /// <summary>The id of the pack's background.</summary>
    public string assetPackId = "";
    [Key("percentOffer")] public int PercentOffer;
    public string crossedPricePkgID = "";
    [Key("assetBundle")] public string AssetBundleName = "";
    [Key("image")] public List<string> Image = [];
    /// <summary>The kinds of things in the pack: "chips", "cash", "dice" and others, each with its amount or id.</summary>
    [Key("grantItems")] public Dictionary<string, string> GrantItems = [];
}

/// <summary>The starter pack's part of the login.</summary>
public sealed class StarterPackLogin
{
    public StarterPack? starterPack;
    /// <summary>Whether the pack may show itself.</summary>
    public bool canShowStarterPackPopup;
    /// <summary>Seconds until the starter pack is gone.</summary>
    public long startPackTimeLeft;
}

/// <summary>A pack for who hasn't paid yet, or only a little.</summary>
public sealed class EppIapPack : IapPack
{
    public const string Epp = "epp", Coin = "coin", Cash = "cash";

    /// <summary>When the pack is offered: "epp" by itself, "coin" or "cash" to players who lack that.</summary>
    public string purchaseType = "";
    /// <summary>The token of the name under which the pack is sold.</summary>
    public string title = "";

    public bool MatchesPurchaseType(string requested) => requested.Length == 0 || purchaseType.Equals(requested, StringComparison.OrdinalIgnoreCase);
}

/// <summary>A number of purchases that grows by itself, a little every day; our own back end tells the true one.</summary>
public sealed class ClientNudgeConfigGameScene
{
    public int numberOffset;
    public long baseAmount;
}

/// <summary>Packs that are offered together, how often, and to whom.</summary>
public sealed class IapConfigEarlyPayerPropensity
{
    public int session_frequency, life_time_frequency;
    public JSONNode? clientConditions;
    [Key("iap_pack_set")] public List<EppIapPack> packs = [];

    public List<EppIapPack> GetPacks(string purchaseType) => packs.FindAll(pack => pack.MatchesPurchaseType(purchaseType));
}

/// <summary>What is in a pack for players who haven't paid yet.</summary>
public sealed class ClientIAPRewards
{
    [Key("package_id")] public string packageId_ = "";
    [Key("rewards")] public List<JSONNode> Rewards = [];
}

/// <summary>The packs' part of what newcomers are offered.</summary>
public sealed class EarlyPayerPacks
{
    public sealed class RewardConfig { [Key("clientIAPRewrd")] public List<ClientIAPRewards> Packs = []; }

    public sealed class Document
    {
        public RewardConfig? iap_reward_config;
        /// <summary>The sets of packs on offer; the first that fits the player counts.</summary>
        public List<IapConfigEarlyPayerPropensity>? iapConfigList;
        public ClientNudgeConfigGameScene? nudgeData;
    }

    /// <summary>How players at a table are told how often a pack is bought; null when they aren't told.</summary>
    public JSONNode? clientNudgeConfig;

    /// <summary>The factors for the coins and the cash that the player gets from the packs. A factor that is null stays as it was.</summary>
    public float? coinMultiplier, cashMultiplier;
    public bool? isEligibleForNewPacks;
    /// <summary>The packs; null when they haven't changed.</summary>
    public Document? config;
}

public sealed class EarlyPayerLogin
{
    public EarlyPayerPacks? newPlayerEarlyRewardGrantConfig;
}
