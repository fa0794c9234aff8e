namespace Duzu;

/// <summary>One kind of season pass as it's sold.</summary>
public class TokkaraPassPriceInfo
{
    /// <summary>Of the platform's store; the second one shows the price before the discount.</summary>
    public string pkgId = "", discountPkgId = "";
    public int offerPercent;
    /// <summary>In rupees, then in dollars.</summary>
    public double[] amount = [];
    public int priceTier;

    public virtual void Deserialize(JSONNode node)
    {
        pkgId = node["pkgId"].Text;
        discountPkgId = node["discountPkgId"].Text;
        offerPercent = node["offerPercent"].Int;
        amount = [.. node["amount"].Select(price => price.Double)];
        priceTier = node["price_tier"].Int;
    }
}
