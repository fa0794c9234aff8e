namespace Duzu;

/// <summary>The same with special prices, by the key that a discount among the rewards carries.</summary>
public sealed class DPWithDiscountPriceInfo : TokkaraPassPriceInfo
{
    public Dictionary<string, TokkaraPassPriceInfo> discounts = [];

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        discounts = Maps.Of(node["discounts"], From);
    }
}

/// <summary>The season's second pass: for others, for owners of the first one, and what the first one costs beside it.</summary>
public sealed class DiamondPassPriceInfo
{
    public DPWithDiscountPriceInfo diamondInfo = new(), diamondWithGoldPurchasedInfo = new(), goldInfo = new();

    public void Deserialize(JSONNode node)
    {
        diamondInfo.Deserialize(node["diamondInfo"]);
        diamondWithGoldPurchasedInfo.Deserialize(node["diamondWithGoldPurchasedInfo"]);
        goldInfo.Deserialize(node["goldInfo"]);
    }
}
