namespace Duzu;

/// <summary>A chest for several keys. Friends send them, one a day.</summary>
public sealed class LuckyChest
{
    /// <summary>The player's, the oldest first.</summary>
    public LuckyKey[] keys = [];
    /// <summary>How many open the chest.</summary>
    public int needed;
    /// <summary>How often it can still be opened today.</summary>
    public int opensLeft;
    /// <summary>To whom the player has sent one today.</summary>
    public List<string> sentTo = [];
}

public sealed class LuckyKey
{
    /// <summary>Empty when it's from the house.</summary>
    public string pid = "";
    public string name = "";
    public int avatar;
}

public sealed class SendLuckyKeys
{
    public List<string> toList = [];
}

/// <summary>A friend has sent a key.</summary>
[RouterMessage("LK", "NEW")]
public sealed class LuckyKeyNews
{
    public string pid = "", name = "";
    public int avatar;
}
