namespace Duzu;

/// <summary>One more in stock.</summary>
public sealed class BuyBooster
{
    public int btype = -1;
    /// <summary>Which of the options that are offered for it, and how it's paid for: 3 for cash, 8 by the season pass.</summary>
    public string id = "";
    public int ptype;
}

public sealed class ActivateBooster
{
    public int btype = -1;
}

/// <summary>What the player has now of the kind that was bought or switched on.</summary>
public sealed class BoosterBuyResponse : ReceiptGetResponse
{
    public JSONNode booster = JSONNode.None;
    [Balance(Balance.Cash)] public long? cash;
}
