using Engine;

namespace Duzu;

/// <summary>Things that are sold together for money, as one player can have them at this moment.</summary>
public sealed class BundlePackData
{
    /// <summary>What payments go by, and the token of its name.</summary>
    public string id = "", title = "";
    /// <summary>Where players find it: "store", "starter", "rescue" and so on.</summary>
    public string place = "";
    /// <summary>In dollars.</summary>
    public double price;
    /// <summary>What all of it costs at least, one by one, in dollars.</summary>
    public double worth;
    /// <summary>Rewards, as features promise them.</summary>
    public List<JSONNode> items = [];
    /// <summary>Of these the player chooses so many, beside the items.</summary>
    public List<JSONNode> options = [];
    public int required;
    /// <summary>Presents that the buyer opens one by one.</summary>
    public List<JSONNode> gifts = [];
    /// <summary>Milliseconds until it ends; 0 when it stays.</summary>
    public long timeLeft;
    /// <summary>It can't be had any more; players only see that it was there.</summary>
    public bool isOver;
    /// <summary>Milliseconds until it can be bought again; 0 when it can be now.</summary>
    public long nextIn;
    /// <summary>By all players in thirty days; 0 when they were few.</summary>
    public long timesBought;
    /// <summary>Since when the player has a reason of their own for it, in seconds, and how often it may then show itself.</summary>
    public long activatedTime;
    public PopupFrequency? popupFrequency;
}

/// <summary>How often something may show itself: -1 for any number.</summary>
public sealed class PopupFrequency
{
    /// <summary>For so many days, in so many logins, and only on each so manieth day.</summary>
    public int days = -1, session = -1, eachDay;
    /// <summary>Only at each opportunity after so many; 0 never with the login.</summary>
    public int eachSession = -1;
    /// <summary>Until a day has passed; 0 for any number.</summary>
    public int maxCount;
}

public sealed class BundlePacks
{
    public List<BundlePackData> packs = [];
}

/// <summary>Opens one of the presents of a bundle that was bought, or all that are left.</summary>
public sealed class OpenGift
{
    public string pack = "";
    /// <summary>Its place; -1 for the rest.</summary>
    public int place;
}
