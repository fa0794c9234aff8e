namespace Duzu;

public enum PurchaseType { NONE = 0, ADS = 1, COINS = 2, CASH = 3, MONEY = 4, FRAGMENTS = 5, SURVEY = 6, TOKKARA_PASS = 8 }

/// <summary>What a pack costs.</summary>
public sealed class PurchaseInfo
{
    public PurchaseType purchaseWith;
    /// <summary>The currency that purchases go by.</summary>
    public PurchaseType purchaseWithNew;
    /// <summary>The store's product, when it's sold for money.</summary>
    public string packageId = "";
    public string[] packagePrices = [];
    public int amount;
    public string rarity = "", rarityNew = "";
    /// <summary>The rarity: "COMMON" to "LEGENDARY".</summary>
    public string Rarity => (rarityNew.Length > 0 ? rarityNew : rarity.Length > 0 ? rarity : "COMMON").ToUpperInvariant();
}
