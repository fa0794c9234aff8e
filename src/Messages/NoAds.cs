namespace Duzu;

/// <summary>Times without clips between games: all that are sold, and which of them in which variant. The client keeps it.</summary>
public sealed class NoAdsConfiguration
{
    /// <summary>The packs by the variant, then by their key.</summary>
    public Dictionary<string, Dictionary<string, NoAdsChoice>> experiments = [];
    public Dictionary<string, noAdsPack> packs = [];
    [Key("AutoshowPopupFrequency")] public AutoShowPopupFrequency popupFrequencyNoAdsPack = new();
}

public sealed class NoAdsChoice
{
    public bool? buyAbleAgain;
}

/// <summary>How often they offer themselves: so many in a row, then a pause of so many, and so many in all; below 0 for no limit.</summary>
public sealed class AutoShowPopupFrequency
{
    public int session_frequency, cool_down_frequency, life_time_frequency;
}

public sealed class noAdsPack
{
    public string pkgId = "", purchaseType = "";
    public int priceTier;
    /// <summary>Milliseconds; -1 for ever.</summary>
    public long duration;
    /// <summary>In rupees and in dollars.</summary>
    [Key("price")] public List<double> prices = [];

    public const int LifeTime = -1;
    public int Days => duration < 0 ? LifeTime : (int)(duration / 86_400_000);
}

/// <summary>How a player stands.</summary>
public sealed class NoAdsConfig
{
    /// <summary>The times that the player has; the one that runs comes first.</summary>
    public List<noAdsPackInfo> packs = [];
    /// <summary>Whether the player is told when it ends, or that there is such a thing.</summary>
    [Key("reminder")] public bool reminderPopup;
    public bool promoPopup;
    [Key("hasLifeTime")] public bool hasLifeTimePack;
    public bool isEligibleforNoAdsPacksurfacing;
    public NoAdsEnhancementMeta? noAdsEnhancementMeta;
    /// <summary>Whether nobody has clips between games: it's a time in which clips needn't be watched for what they bring.</summary>
    public bool skipsClips;
}

public sealed class noAdsPackInfo
{
    public string active_pack = "";
    /// <summary>Milliseconds that are left; -1 for ever.</summary>
    public long no_ads_timer;
    public int varient;
}

/// <summary>One clip that ends them until the next login.</summary>
public sealed class NoAdsEnhancementMeta
{
    public PopupPlacement popUpPlacement = PopupPlacement.AFTERINTERSTITIAL;
    /// <summary>What it says: 0 for this visit, 1 until the next login.</summary>
    public int popUpMessage = 1;
    /// <summary>How often it's shown on a day, and how many refusals a login takes.</summary>
    public int benefitPopUpDailyCount, benefitPopUpSessionCount;
}

public enum PopupPlacement { NONE, LOGIN, GAMEEND, BEFOREINTERSTITIAL, AFTERINTERSTITIAL }

/// <summary>What a purchase has changed.</summary>
public sealed class NoAdsPurchase
{
    public bool? showAds;
    public NoAdsReward? noAdsGranted;
    /// <summary>The pack's time as a login tells it; without it the pack begins now.</summary>
    public NoAdsConfig? no_ads_data;
}

public sealed class NoAdsReward
{
    public bool noAdsDisplay;
    /// <summary>Days, as text.</summary>
    public string noAdsDisplayDuration = "";
}
