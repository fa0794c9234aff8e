namespace Duzu;

public static partial class StoreSections
{
    /// <summary>Pieces of a few things that the player lacks, others every day.</summary>
    public static readonly StoreSection Fragments = new()
    {
        Name = "fragments", Tab = StoreTab.Looks, Token = "STORE_FRAGMENTS", Rules = "STORE_FRAGMENTS_RULES", News = "STORE_FRAGMENTS_NEWS",
        IsThere = () => InventoryController.Instance.FragmentOfferSecondsLeft > 0,
        SecondsLeft = () => InventoryController.Instance.FragmentOfferSecondsLeft,
        Goods = () => from rarity in InventoryController.Instance.FragmentOffer.fragments.Values
                      from offer in rarity
                      where !offer.Value.IsSoldOut
                      let card = InventoryController.Instance.FindCard(offer.Key)
                      where card != null
                      select Goods(card, offer.Value.purchaseInfo, button => InventoryController.Instance.BuyFragments(button, card, offer.Value), $"+{offer.Value.fragments}", isOwned: false),
    };
}
