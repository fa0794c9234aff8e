namespace Duzu;

/// <summary>What is sold for points of the platform's store.</summary>
public sealed class PlayPointsConfig
{
    public playPointsPack[] packs = [];
}

public sealed class playPointsPack
{
    /// <summary>The id of the product, without the store's prefix.</summary>
    public string pkgId = "";
    [Key("price")] public List<double> prices = [];
}
