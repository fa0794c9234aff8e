namespace Duzu;

public abstract class BoosterWish
{
    public int btype = -1;
    /// <summary>
    /// How many boosters of a kind the player has, and when the effect of the last one ends: whatever is bought or used changes one or the other.
    /// </summary>
    [Seen] public long? had, until;
}

/// <summary>Buys one more booster for the stock.</summary>
public sealed class BuyBooster : BoosterWish
{
    /// <summary>The option that was offered, and how it's paid for: 3 for cash, 8 by the season pass.</summary>
    public string id = "";
    public int ptype;
    /// <summary>What a booster does, in the server's words.</summary>
    [Seen] public string? effect;
}

public sealed class ActivateBooster : BoosterWish;

/// <summary>What the player has now of the kind that was bought or switched on.</summary>
public sealed class BoosterBuyResponse : ReceiptGetResponse
{
    public JSONNode booster = JSONNode.None;
    [Balance(Balance.Cash)] public long? cash;
}
