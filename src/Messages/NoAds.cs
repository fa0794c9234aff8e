namespace Duzu;

/// <summary>Times in which nobody has to watch clips, and the player's own.</summary>
public sealed class NoAdsConfig
{
    public List<NoAdsPack> packs = [];
    /// <summary>Milliseconds that are left; 0 for none, -1 for ever.</summary>
    public long timeLeft;
    /// <summary>Clips come between games, and this time is one without them. Else it's one in which clips needn't be watched for what they bring.</summary>
    public bool areAdsOn;
    /// <summary>When it's offered around those clips.</summary>
    public NoAdsOffers offers = new();
}

public sealed class NoAdsOffers
{
    /// <summary>Of the packs: so many in a row, then a pause of so many, and so many in all; below 0 for no limit.</summary>
    public int session_frequency, cool_down_frequency, life_time_frequency;
    /// <summary>Of the clip that ends them until the next login: so many a day, and so many refusals in a login.</summary>
    public int benefitPopUpDailyCount, benefitPopUpSessionCount;
    public PopupPlacement popUpPlacement = PopupPlacement.AFTERINTERSTITIAL;
}

public enum PopupPlacement { NONE, LOGIN, GAMEEND, BEFOREINTERSTITIAL, AFTERINTERSTITIAL }

public sealed class NoAdsPack
{
    public string pkgId = "";
    /// <summary>In dollars.</summary>
    public double price;
    /// <summary>-1 for ever.</summary>
    public int days;
    /// <summary>Not before the player's time is over.</summary>
    public bool isGreyed;
}
