namespace Duzu;

/// <summary>Kinds of purchasable things as the server and the stored record spell them. Features add their own.</summary>
public static partial class ItemTypes
{
    public const string Coins = "coins";
    public const string Cash = "cash";
    public const string Money = "money";
    /// <summary>Coins, among what a pack grants.</summary>
    public const string Chips = "chips";
    /// <summary>The types of entries in the store's catalogue.</summary>
    public const string Starter = "starter", Promo = "promo", Item = "item", Exclusive = "exclusive";
}
