/*
 * Translates between rewards and the items of a bundle, in both directions. TryConvert lets
 * through the kinds on a fixed list and picks the item's form by kind, handing cosmetic ones to
 * ConvertAssetReward. Of goes the other way, choosing by the item's type string, and gives a
 * reward of kind none for what it doesn't know.
 */
namespace Duzu;

public sealed partial class TokkaraPassReward
{
    /// <summary>
    /// A kind added here without its own case in TryConvert or an entry in the table below reaches
    /// the last case, which takes the amount from point, not quantity.
    /// </summary>
    private static readonly RewardType[] convertable =
    [
        RewardType.albumCardPack, RewardType.cash, RewardType.coins, RewardType.xp, RewardType.dice,
        RewardType.frame, RewardType.board, RewardType.emojiPack, RewardType.pawn, RewardType.chest,
    ];

    /// <summary>
    /// The keys also decide IsAssetReward, so each entry sends its kind through ConvertAssetReward.
    /// </summary>
    private static readonly Dictionary<RewardType, string> assetRewardTypeStrings = new()
    {
        [RewardType.dice] = "dice", [RewardType.frame] = "frame", [RewardType.board] = "board", [RewardType.emojiPack] = "emojiPack",
        [RewardType.pawn] = "pawn",
    };

    public bool IsAssetReward => assetRewardTypeStrings.ContainsKey(type);

    /// <summary>Makes the item that shows this reward on the card of a bundle; false for kinds that bundles don't show.</summary>
    public bool TryConvert([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out BundleItem? item)
    {
        // Chests carry their number in quantity, money in point: 500 coins become an item with the
        // amount 500.
        item = !convertable.Contains(type) ? null : type switch
        {
            RewardType.chest => new($"{type}", new() { ["chest_value"] = chestName }, quantity),
            RewardType.albumCardPack => new($"{type}", new() { ["rewards"] = Records.ToNode(vantorRewards) }),
            _ when IsAssetReward => ConvertAssetReward(assetRewardTypeStrings[type]),
            _ => new($"{type}", null, point),
        };
        return item != null;
    }

    public BundleItem ConvertAssetReward(string rewardTypeString)
    {
        // A rented item's id goes before the reward's own; with neither, the id is empty.
        var parameters = new Dictionary<string, JSONNode> { ["asset_id"] = rentedAsset?.assetId ?? assetId ?? "" };
        // The level is looked up by the id just stored, and is at least 1 even if the inventory
        // reports 0.
        if (type == RewardType.dice)
            parameters["level"] = Math.Max(1, InventoryController.Instance.GetAssetMaxLevel(parameters["asset_id"].Text, InventoryCardType.DICE));
        // The rental time goes from milliseconds to whole seconds: 86400000 becomes 86400.
        if (rentedAsset != null) (parameters["isRentable"], parameters["rentalDuration"]) = (true, rentedAsset.rentDur / 1000);
        return new(rewardTypeString, parameters);
    }

    /// <summary>Reads the item of a bundle as a reward.</summary>
    public static TokkaraPassReward Of(BundleItem item)
    {
        // A chest with quantity 0 still counts as one, while money keeps the raw 0. Below, the
        // loan case must stay before the one for owned items, or a rented "dice" would be read as
        // owned.
        var (count, id) = (Math.Max(1, item.Quantity), item.GetId());
        return item.Type switch
        {
            "coins" => new(RewardType.coins, item.Quantity),
            "cash" or "gems" => new(RewardType.cash, item.Quantity),
            "xp" => new(RewardType.xp, item.Quantity),
            "chest" => new(RewardType.chest, id, count),
            "albumCardPack" => new(RewardType.albumCardPack, id, 1),
            // The least number of pieces that the bundle brings.
            "fragments" => new(RewardType.fragments, item.Param("rarity").Text is { Length: > 0 } rarity ? rarity : rarities_[0],
                item.Param("fragmentRange")[0].Int),
            "booster" when BoosterKind.Of((BoosterType)item.Param("booster_type").Int) is { } kind =>
                new(kind.Reward, "", count) { keyVal = item.Param("pkg_id").Text },
            "voice_time" => new() { type = RewardType.voice_pack, duration = (int)(item.Param("voice_time").Long / TIME_IN_MILLISECONDS.HOUR) },
            "noAdsPack" => new() { type = RewardType.NO_ADS, duration = item.Param("days").Int is > 0 and var days ? 24 * days : -1 },
            "eventProgress" when CountedReward.All.FirstOrDefault(kind => kind.Event == item.Param("feature").Text) is { } counted =>
                Counted(counted.Key, item.Quantity),
            "weeklyEventDayCompletion" => new(RewardType.questMilestone, "", count),
            _ when item.rentalItemMeta is { } loan && Enum.TryParse<RewardType>(item.Type, out var lent) => new() { type = lent, rentedAsset = loan },
            _ when Enum.TryParse<RewardType>(item.Type, out var kind) && itemKinds_.Contains(kind) => new(kind, id, 1),
            _ => new(RewardType.none, 0),
        };
    }
}
