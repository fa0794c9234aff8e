namespace Duzu;

public abstract class BoosterWish
{
    public int btype = -1;
    /// <summary>How many the player has of them, and when the effect of the last one ends: whatever is bought or used changes one or the other.</summary>
    [Seen] public long? had, until;
}

/// <summary>One more in stock.</summary>
public sealed class BuyBooster : BoosterWish
{
    /// <summary>Which of the options that are offered for it, and how it's paid for: 3 for cash, 8 by the season pass.</summary>
    public string id = "";
    public int ptype;
    /// <summary>What it says that one does, in the server's words.</summary>
    [Seen] public string? effect;
}

public sealed class ActivateBooster : BoosterWish;

/// <summary>What the player has now of the kind that was bought or switched on.</summary>
public sealed class BoosterBuyResponse : ReceiptGetResponse
{
    public JSONNode booster = JSONNode.None;
    [Balance(Balance.Cash)] public long? cash;
}
