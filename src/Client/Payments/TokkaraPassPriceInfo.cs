namespace Duzu;

/// <summary>A pass as it's sold.</summary>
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
