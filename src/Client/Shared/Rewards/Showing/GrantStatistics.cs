using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>What is counted of a grant's cards. Reports rely on how each kind is written.</summary>
internal static class GrantStatistics
{
    /// <summary>The name of a reward: "dice_7", "dice_fragments_7", "booster_XpBooster", "chest_GOLD"; anything else is its kind.</summary>
    internal static string GetItemForStat(TokkaraPassReward reward) => reward.type switch
    {
        RewardType.fragments when reward.assetId?.Split('_', 2) is [var kind, var id] => $"{kind}_fragments_{id}",
        RewardType.dice or RewardType.frame or RewardType.board or RewardType.trail => $"{reward.type}_{reward.GetId()}",
        RewardType.emojiPack => reward.GetId(),
        RewardType.voice_pack => $"voice_pack_{reward.duration} hours voicepack",
        RewardType.NO_ADS => $"no ads_pack_{reward.duration}",
        _ when BoosterKind.Of(reward.type) is { IsKept: true, Type: var booster } => $"booster_{booster}",
        RewardType.chest => $"chest_{reward.chestName}",
        RewardType.FREE_POWERUP => "free_powerup",
        RewardType.GOLDPASS_DISCOUNT => "gp_discount",
        RewardType.FIFTH_CHEST_SLOT => "extra_slot",
        RewardType.counted when CountedReward.Find(reward.assetId) is { Event: var moved } && moved != reward.assetId => $"eventProgress_{reward.assetId}",
        _ => reward.Kind,
    };

    /// <summary>The id of the thing that a reward is, or of which it's a piece; empty for all else.</summary>
    internal static string GetThingId(TokkaraPassReward reward) => reward.type switch
    {
        RewardType.fragments => reward.assetId?.Split('_', 2).ElementAtOrDefault(1) ?? "",
        _ when InventoryController.GetTypeFromString($"{reward.type}") != InventoryCardType.NONE => reward.GetId(),
        _ => "",
    };

    /// <summary>The name of a purchase, as reports know it.</summary>
    /// <param name="pack">Empty for what wasn't bought.</param>
    internal static string GetPurchase(string pack) => pack.Length == 0 ? "" : $"{BundleController.Instance.GetBundleId(pack)}_{pack}";

    /// <summary>The amount of a reward: 1 for a thing, and empty for rewards that have none.</summary>
    internal static string GetItemQuantity(TokkaraPassReward reward) =>
        Math.Max(reward.point, reward.quantity) is > 0 and var amount ? $"{amount}" : reward.IsAssetReward ? "1" : "";
}
