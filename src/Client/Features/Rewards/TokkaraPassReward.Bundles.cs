/*
 * Turns a reward into the BundleItem that stands for it on a bundle's card. TryConvert chooses by
 * the reward's type, and types named in assetRewardTypeStrings go on to ConvertAssetReward, which
 * adds the asset's id, level and rental.
 */
namespace Duzu;

public sealed partial class TokkaraPassReward
{
    private static readonly RewardType[] convertable =
    [
        RewardType.albumCardPack, RewardType.cash, RewardType.coins, RewardType.xp, RewardType.dice,
        RewardType.frame, RewardType.board, RewardType.emojiPack, RewardType.pawn, RewardType.chest,
    ];

    /// <summary>
    /// A type listed here must also be in convertable, or TryConvert turns it down before it looks
    /// here.
    /// </summary>
    private static readonly Dictionary<RewardType, string> assetRewardTypeStrings = new()
    {
        [RewardType.dice] = "dice", [RewardType.frame] = "frame", [RewardType.board] = "board", [RewardType.emojiPack] = "emojiPack", [RewardType.pawn] = "pawn",
    };

    public bool IsAssetReward => assetRewardTypeStrings.ContainsKey(type);

    /// <summary>The item that shows this reward on the card of a bundle.</summary>
    public bool TryConvert([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out BundleItem? item)
    {
        // Types outside convertable give null, and so false. The last arm is left with cash, coins
        // and xp, whose amount is in point.
        item = !convertable.Contains(type) ? null : type switch
        {
            RewardType.chest => new($"{type}", new() { ["chest_value"] = chestName }),
            RewardType.albumCardPack => new($"{type}", []) { VantorRewardParams = vantorRewards },
            _ when IsAssetReward => ConvertAssetReward(assetRewardTypeStrings[type]),
            _ => new($"{type}", []) { Quantity = point },
        };
        return item != null;
    }

    public BundleItem ConvertAssetReward(string rewardTypeString)
    {
        // The id of a rented asset goes before the reward's own.
        var id = rentedAsset?.assetId ?? assetId ?? "";
        var item = new BundleItem(rewardTypeString, new() { ["asset_id"] = id });
        // Dice are shown at their highest level, and at 1 if that comes out lower.
        if (type == RewardType.dice) item.Params["level"] = Math.Max(1, InventoryController.Instance.GetAssetMaxLevel(id, InventoryCardType.DICE));
        if (rentedAsset != null) item.rentalItemMeta = new() { assetId = rentedAsset.assetId, rentDur = rentedAsset.rentDur };
        return item;
    }
}
