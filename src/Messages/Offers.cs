namespace Duzu;

/// <summary>How often something may show itself: -1 for any number.</summary>
public sealed class PopupFrequency
{
    /// <summary>On how many days it's shown, in how many logins, and at which interval of days.</summary>
    public int days = -1, session = -1, eachDay;
    /// <summary>At which interval of opportunities it's shown; 0 never with the login.</summary>
    public int eachSession = -1;
    /// <summary>How often it's shown until a day has passed; 0 for any number.</summary>
    public int maxCount;
}

/// <summary>An offer that the player has a reason for, such as an empty purse.</summary>
public class WalletTriggerOfferData
{
    /// <summary>The key that names a bundle.</summary>
    public const string Bundle = "ot";

    public PopupFrequency? popupFrequency;
    /// <summary>"coins" or "cash".</summary>
    public string discountType = "";
    /// <summary>What payments call it.</summary>
    public string bundleId = "";
    public string offerType = "", endTime = "";
    /// <summary>Since when there is a reason, in seconds.</summary>
    public long activatedTime;
    /// <summary>The percentage off all of it.</summary>
    public int overallDiscount;
    public string popupBg = "";
    /// <summary>Milliseconds.</summary>
    public long timeLeft;
}

/// <summary>An offer for who has never paid.</summary>
public sealed class FirstTimeOfferData : WalletTriggerOfferData
{
    /// <summary>The place to which it leads: "/store/cash".</summary>
    public string url = "";
}

/// <summary>A sale of coins or cash, for the lobby's buttons.</summary>
public sealed class EligibleOfferMeta
{
    [Key("eligibleFeatures")] public List<string> EligibleOfferFeatures = [];
    [Key("lobbySalePromotion")] public bool LobbySalePromotion;
    /// <summary>Seconds before its end.</summary>
    [Key("endTimeWarningValue")] public int EndTimeWarningValue;
    /// <summary>"/store/coins" or "/store/cash".</summary>
    public string offerPackType = "";
    /// <summary>Milliseconds that are left, and 0 when it's over; the player's record has the time of its end.</summary>
    public long offerEndTime;
}

/// <summary>When the popups of events offer something, and how it looks there.</summary>
public sealed class MetaOffersDocument
{
    /// <summary>A reason to offer something; one that holds is enough. What isn't given doesn't count.</summary>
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
        /// <summary>A text; empty for no badge.</summary>
        public string badgeTextToken = "";
        public bool showPointer;
        public Price price = new();
        /// <summary>Whether the contents are shown, in place of what it brings for the event.</summary>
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
    /// <summary>Coins and cash: who has no more of one of them runs low.</summary>
    public Amounts? popupThreshold;
    /// <summary>How often somebody may have bought it to whom it's still offered.</summary>
    public int purchaseLimit;
}

public sealed class StarterLadderPackConfig
{
    public string version = "";
    /// <summary>The packs by the number of their <see cref="StarterLadderPackType"/>, as text.</summary>
    [Key("packTypes")] public Dictionary<string, StarterLadderPack> packsConfig = [];
    /// <summary>Days after the first login from which the player is reminded.</summary>
    public int minUserAgeForNotif;
}

/// <summary>The offers' part of an extended login; receipts repeat those that have a reason.</summary>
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
    /// <summary>Its look.</summary>
    public string assetPackId = "";
    [Key("percentOffer")] public int PercentOffer;
    public string crossedPricePkgID = "";
    [Key("assetBundle")] public string AssetBundleName = "";
    [Key("image")] public List<string> Image = [];
    /// <summary>Kinds of things in it: "chips", "cash", "dice" and others, each with its amount or id.</summary>
    [Key("grantItems")] public Dictionary<string, string> GrantItems = [];
}

/// <summary>The starter pack's part of the login.</summary>
public sealed class StarterPackLogin
{
    public StarterPack? starterPack;
    /// <summary>Whether the pack may show itself.</summary>
    public bool canShowStarterPackPopup;
    /// <summary>Seconds.</summary>
    public long startPackTimeLeft;
}

/// <summary>A pack for who hasn't paid yet, or only a little.</summary>
public sealed class EppIapPack : IapPack
{
    public const string Epp = "epp", Coin = "coin", Cash = "cash";

    /// <summary>When it's offered: by itself, or to who lacks coins or cash.</summary>
    public string purchaseType = "";
    /// <summary>A text: what it's called wherever it's sold.</summary>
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

/// <summary>What is in such a pack.</summary>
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
        /// <summary>The packs on offer; the first that fits the player counts.</summary>
        public List<IapConfigEarlyPayerPropensity>? iapConfigList;
        public ClientNudgeConfigGameScene? nudgeData;
    }

    /// <summary>How players at a table are told how often it's bought; null when they aren't.</summary>
    public JSONNode? clientNudgeConfig;

    /// <summary>By how much coins and cash are multiplied that the player gets. What isn't said stays as it was.</summary>
    public float? coinMultiplier, cashMultiplier;
    public bool? isEligibleForNewPacks;
    /// <summary>The packs; null when they haven't changed.</summary>
    public Document? config;
}

public sealed class EarlyPayerLogin
{
    public EarlyPayerPacks? newPlayerEarlyRewardGrantConfig;
}
