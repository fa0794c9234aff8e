/*
 * Adds two answers to the question where a thing can be had: today's pieces and the packs on sale.
 * Both get a type and an id, and return a picture, a title and an action, or null when they have
 * nothing to offer.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class RewardSources
{
    /// <summary>Pieces of it are sold today.</summary>
    public static readonly bool PiecesOfTheDay = Add((type, id) =>
        InventoryController.Instance.FragmentOffer.fragments.Values.Any(rarity => rarity.GetValueOrDefault($"{type}_{id}") is { IsSoldOut: false }) && InventoryController.Instance.FragmentOfferSecondsLeft > 0
            ? new("Art/shop", "STORE_FRAGMENTS", ActionShowStore.Create("fragments", "item").RunAction) : null);

    /// <summary>It's in something that is sold together.</summary>
    public static readonly bool Bundles = Add((type, id) =>
    {
        // The last part of the id decides, so "trail_12" matches "12"; rented rewards don't count.
        bool Holds(JSONNode item) => DeserializeBulk(item).Exists(reward => reward.type == type && reward.rentedAsset == null && reward.GetId().Split('_')[^1] == id.Split('_')[^1]);
        return BundleController.Instance.At("store").Concat(BundleController.Instance.At("legendary")).FirstOrDefault(pack => pack.nextIn == 0 && pack.items.Exists(Holds)) is { } pack ? new("Art/gift", pack.title, () => BundlePopup.Show(pack, "item")) : null;
    });
}
