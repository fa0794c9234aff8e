using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class RewardSources
{
    /// <summary>Pieces of it are sold today.</summary>
    public static readonly bool PiecesOfTheDay = Add(DuzuFeature.STORE, (type, id) =>
        InventoryController.Instance.fragmentOnStoreConfig.fragments.Values.Any(rarity => rarity.GetValueOrDefault($"{type}_{id}") is { isFragmentBuyLimitReached: false }) && InventoryController.Instance.FragmentSecondsLeft > 0
            ? new("Art/shop", "STORE_FRAGMENTS", ActionShowStore.Create("fragments", "item").RunAction) : null);

    /// <summary>It's in something that is sold together.</summary>
    public static readonly bool Bundles = Add(DuzuFeature.STORE_BUNDLES, (type, id) =>
        StoreController.Instance.SoldAlone(type, id) is { } precious ? new("Art/crown", "PROMO_LEGENDARY", ActionShowStore.Create(ItemTypes.Exclusive, "item").RunAction) { Price = BundleController.PriceOf(precious.Pkg_Id, precious.Price) }
            : BundleController.Instance.At("store").FirstOrDefault(pack => BundleController.Instance.CanBuy(pack) && pack.Items.Shown().Exists(item => item.type == type && item.GetId().Split('_')[^1] == id.Split('_')[^1])) is { } pack
            ? new("Art/gift", pack.TitleText, () => BundlePopup.Show(pack, "item")) : null);

    /// <summary>The same as features promise things: { "assets": { "reward": { "dice": { "id": ["7"] } } } }.</summary>
    private static bool Holds(JSONNode item, RewardType type, string id) =>
        item["assets"]["reward"][$"{type}"]["id"].Any(held => held.Text.Split('_')[^1] == id.Split('_')[^1]);
}
