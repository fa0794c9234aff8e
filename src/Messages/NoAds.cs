namespace Duzu;

/// <summary>The packs that keep clips between games away, and which of them each variant of the experiment sells. Clients keep this.</summary>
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

/// <summary>
/// How often a popup shows itself: so many times in a row, then it passes over so many chances, and so many times in all; below 0 for no limit.
/// </summary>
public sealed class AutoShowPopupFrequency
{
    public int session_frequency, cool_down_frequency, life_time_frequency;
}

public sealed class noAdsPack
{
    public string pkgId = "", purchaseType = "";
    public int priceTier;
    /// <summary>For how many milliseconds the pack lasts; -1 for ever.</summary>
    public long duration;
    /// <summary>The price in rupees and in dollars.</summary>
    [Key("price")] public List<double> prices = [];

    public const int LifeTime = -1;
    public int Days => duration < 0 ? LifeTime : (int)(duration / 86_400_000);
}

/// <summary>A player's times without clips between games.</summary>
public sealed class NoAdsConfig
{
    /// <summary>The times that the player has; the one that runs comes first.</summary>
    public List<noAdsPackInfo> packs = [];
    /// <summary>
    /// Whether the lobby reminds the player that their time is about to end; <see cref="promoPopup"/> has it tell them of the packs.
    /// </summary>
    [Key("reminder")] public bool reminderPopup;
    public bool promoPopup;
    [Key("hasLifeTime")] public bool hasLifeTimePack;
    public bool isEligibleforNoAdsPacksurfacing;
    public NoAdsEnhancementMeta? noAdsEnhancementMeta;
    /// <summary>Whether the player gets the rewards of clips without watching them. A pack brings that where nobody has clips between games.</summary>
    public bool skipsClips;
}

public sealed class noAdsPackInfo
{
    public string active_pack = "";
    /// <summary>Milliseconds that are left; -1 for ever.</summary>
    public long no_ads_timer;
    public int varient;
}

/// <summary>An offer: for watching one clip there are no more clips between games until the next login.</summary>
public sealed class NoAdsEnhancementMeta
{
    public PopupPlacement popUpPlacement = PopupPlacement.AFTERINTERSTITIAL;
    /// <summary>What the offer promises: 0 for this visit, 1 until the next login.</summary>
    public int popUpMessage = 1;
    /// <summary>How often the offer is shown on a day, and how often the player can refuse it until the next login.</summary>
    public int benefitPopUpDailyCount, benefitPopUpSessionCount;
}

public enum PopupPlacement { NONE, LOGIN, GAMEEND, BEFOREINTERSTITIAL, AFTERINTERSTITIAL }

/// <summary>What a purchase has changed about clips between games.</summary>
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
    /// <summary>For how many days the pack lasts, as text.</summary>
    public string noAdsDisplayDuration = "";
}
