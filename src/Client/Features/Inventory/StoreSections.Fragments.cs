namespace Duzu;

public static partial class StoreSections
{
    /// <summary>Pieces of a few things that the player lacks, others every day.</summary>
    public static readonly StoreSection Fragments = new()
    {
        Name = "fragments", Tab = StoreTab.Looks, Token = "STORE_FRAGMENTS", Rules = "STORE_FRAGMENTS_RULES", News = "STORE_FRAGMENTS_NEWS",
        IsThere = () => InventoryController.Instance.FragmentSecondsLeft > 0,
        SecondsLeft = () => InventoryController.Instance.FragmentSecondsLeft,
        Goods = () => from rarity in InventoryController.Instance.fragmentOnStoreConfig.fragments.Values
                      from offer in rarity
                      let card = InventoryController.Instance.FindCard(offer.Key)
                      where card != null
                      select Pieces(card, offer.Value),
    };

    /// <summary>Who has bought the last ones still sees them, until there are others: nothing moves up under a finger.</summary>
    private static StoreGoods Pieces(InventoryCardInfo card, FragmentCardProperties offer) => new()
    {
        Name = $"{LanguageManager.Instance.GetText(card.Item.Title)} {card.Fragments}/{card.MaxFragments}", Kind = card.Kind, Picture = card.Picture, Rarity = card.Rarity, Badge = $"+{offer.fragments}", IsOwned = offer.IsSoldOut,
        Currency = offer.purchaseInfo.Currency == ItemTypes.Cash ? "Art/cash" : "Art/coin", Price = Utils.GetLocaleNumber(offer.purchaseInfo.amount),
        Buy = button => Log.Watch(InventoryController.Instance.BuyFragments(button, card, offer)), Show = () => ActionShowAssetPreviewPopup.Create(card.Type, card.AssetId).RunAction(),
    };
}
