namespace Duzu;

/// <summary>One kind of season pass as it's sold.</summary>
public class TokkaraPassPriceInfo
{
    /// <summary>Of the platform's store; the second one shows the price before the discount.</summary>
    public string pkgId = "", discountPkgId = "";
    public int offerPercent;
    /// <summary>In rupees, then in dollars.</summary>
    public double[] amount = [];

    /// <summary>As the till writes it.</summary>
    public string Text => amount.Length == 0 ? "" : amount[^1].ToString("$0.##", System.Globalization.CultureInfo.InvariantCulture);

    public static TokkaraPassPriceInfo From(JSONNode node)
    {
        var info = new TokkaraPassPriceInfo();
        info.Deserialize(node);
        return info;
    }

    public virtual void Deserialize(JSONNode node)
    {
        pkgId = node["pkgId"].Text;
        discountPkgId = node["discountPkgId"].Text;
        offerPercent = node["offerPercent"].Int;
        amount = [.. node["amount"].Select(price => price.Double)];
    }
}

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
