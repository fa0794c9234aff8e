namespace Duzu;

/// <summary>The one pack that a new player is offered for some time.</summary>
public sealed class StarterPack
{
    public string Type = "", Pkg_Id = "", Product_Link = "", Purchase_Type = "", AssetPackId = "", AssetBundleName = "", ProductName = "";
    /// <summary>In rupees, then in dollars; the second one is what the pack is said to cost otherwise.</summary>
    public List<double> Price = [], CrossPrice = [];
    public bool NoAds;
    /// <summary>Days without ads.</summary>
    public double NoAdsTimer;
    public int PercentOffer;
    /// <summary>A package whose local price stands for the one before the discount.</summary>
    public string crossedPricePkgID = "";
    public List<string> Image = [];
    /// <summary>Amounts and ids by kind: "chips", "cash", "dice".</summary>
    public Dictionary<string, string> GrantItems = [];

    public StarterPack() { }

    public StarterPack(JSONNode node)
    {
        (Type, Pkg_Id, Product_Link, Purchase_Type) = (node["type"].Text, node["pkg_id"].Text, node["product_link"].Text, node["purchase_type"].Text);
        (Price, CrossPrice) = (Prices(node["price"]), Prices(node["crossedPrice"]));
        (NoAds, NoAdsTimer, PercentOffer) = (node["noADs"].Bool, node["noAdsTimer"].Double, node["percentOffer"].Int);
        (AssetPackId, AssetBundleName, ProductName, crossedPricePkgID) = (node["assetPackId"].Text, node["assetBundle"].Text, node["product_name"].Text, node["crossedPricePkgID"].Text);
        Image = [.. node["image"].Texts()];
        GrantItems = Maps.Texts(node["grantItems"]);
    }

    private static List<double> Prices(JSONNode node) => node.IsArray ? [.. node.Select(price => price.Double)] : [];
}
