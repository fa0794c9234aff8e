namespace Duzu;

/// <summary>What a step of the ladder costs other than money.</summary>
public sealed class LadderSalePurchaseMeta
{
    [Key("type")] public PurchaseType Type;
    /// <summary>How many clips the step takes.</summary>
    [Key("value")] public int Value;
}

/// <summary>One step of a ladder: what it brings, and what it takes.</summary>
public sealed class TierReward
{
    /// <summary>All rewards of the step, as features promise them; the first stands for it where there is little room.</summary>
    public JSONNode reward = JSONNode.None;
    /// <summary>
    /// The pack that sells the step. With a discount <see cref="DiscountIapPack"/> sells it, and the price of this pack is struck through.
    /// </summary>
    [Key("iapPack")] public IapPack? IapPack;
    [Key("discountIapPack")] public IapPack? DiscountIapPack;
    [Key("discountPercent")] public int? DiscountPercent;
    [Key("purchaseMeta")] public LadderSalePurchaseMeta? PurchaseMeta;

    public PurchaseType ResolvePurchaseType() => PurchaseMeta?.Type ?? (IapPack != null ? PurchaseType.MONEY : PurchaseType.NONE);
    /// <summary>The pack that sells the step now; null when it isn't sold.</summary>
    public IapPack? Pack => IapPack == null ? null : DiscountIapPack ?? IapPack;
    /// <summary>How many clips the player has to watch until the step is free.</summary>
    public int Clips => ResolvePurchaseType() == PurchaseType.ADS ? Math.Max(0, PurchaseMeta!.Value) : 0;
}

/// <summary>A ladder: rewards that are taken one after the other.</summary>
public sealed class LadderSaleConfigData
{
    public sealed class Theme
    {
        /// <summary>The bundle with the ladder's own look.</summary>
        public string bundle = "";
        public int version;
    }

    /// <summary>The steps whose rewards are shown above the ladder.</summary>
    [Key("bannerTierIds")] public int[] BannerTierIds = [];
    public Theme? theme;
    /// <summary>The steps by their number from 0, as text.</summary>
    [Key("tierRewards")] public Dictionary<string, TierReward> TierRewards = [];
}

/// <summary>The id of a ladder's season, and when it runs.</summary>
public sealed class LadderTimes
{
    [Key("EID")] public string eventId = "";
    public EventTimes time = new();
    /// <summary>Whether the player has bought a step, for a ladder that shows its end only after that; null for any other ladder.</summary>
    public bool? purchaseInited;
}

/// <summary>How often a ladder may show itself.</summary>
public sealed class LadderSaleAutoPopupMeta
{
    public int PopUpDailyCount, PopUpSessionCount;
}

/// <summary>A ladder as it stands for the player.</summary>
public sealed class LadderPayload
{
    /// <summary>The number of the next step, from 0. It's the number of steps when all have been taken.</summary>
    public int progressPointer = -1;
    public LadderTimes? eventTimerData;
    /// <summary>The ladder; null when the client has this version.</summary>
    public LadderSaleConfigData? config;
    public string? version;
    public LadderSaleAutoPopupMeta? PopupAutoShowMeta;
    /// <summary>Clips that were watched for the next step.</summary>
    public int tierAdProgress;
}

/// <summary>The ladders' part of an extended login.</summary>
public sealed class LadderLogin
{
    public LadderPayload? ladderSaleClientPayload, starterLadderPayload;
}

/// <summary>Collects the next step of a ladder: a free one, or one whose clips have been watched.</summary>
public sealed class CollectTier
{
    [AsText] public int tierId;
    public string eventId = "";
}

/// <summary>Where the player stands after a step.</summary>
[Grants("rewardsGrant")]
public sealed class LadderSaleRewardResponse
{
    public int tierId;
    public LadderTimes? eventTimerData;
}

/// <summary>A purchase's part: the step that was bought.</summary>
public sealed class LadderPurchase
{
    public LadderSaleRewardResponse? ladderSaleIap, starterLadderIap;
}
