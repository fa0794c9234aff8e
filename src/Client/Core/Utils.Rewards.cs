using System.Globalization;
using SkiaSharp;

namespace Duzu;

public static partial class Utils
{
    /// <summary>The places of the built-in reward pictures, in every view's list of them.</summary>
    public enum GlobalRewardType
    {
        MILESTONE = 0, FINAL = 1, CASH = 2, COINS = 3, TOKKARAPASSTICKETS = 4, XP = 5, COMMON = 6, EPIC = 7, RARE = 8, BRONZE = 9, SILVER = 10, GOLD = 11,
        DICE = 12, FRAME = 13, EMOJI = 14, EMOJIPACK = 15, ONECOIN = 16, ONECASHPACK = 17, COLLECTIONEVENTCOLLECTIBLE = 18, DIAMOND_CHEST = 19,
        EMERALD_CHEST = 20, RUBY_CHEST = 21, LEGENDARY_CHEST = 22, OPAL_CHEST = 23, SAPPHIRE_CHEST = 24, SPINAL_CHEST = 25, STARTER_CHEST = 26,
        PAWN = 27, BOARD = 28,
    }

    private const string EmojiPackPrefix = "emoji_pack_";

    private static readonly Dictionary<string, GlobalRewardType> chestIcons_ = new()
    {
        ["BRONZE"] = GlobalRewardType.BRONZE, ["SILVER"] = GlobalRewardType.SILVER, ["GOLD"] = GlobalRewardType.GOLD,
        ["DIAMOND"] = GlobalRewardType.DIAMOND_CHEST, ["EMERALD"] = GlobalRewardType.EMERALD_CHEST, ["RUBY"] = GlobalRewardType.RUBY_CHEST,
        ["SAPPHIRE"] = GlobalRewardType.SAPPHIRE_CHEST, ["OPAL"] = GlobalRewardType.OPAL_CHEST, ["LEGENDARY"] = GlobalRewardType.LEGENDARY_CHEST,
        ["STARTER"] = GlobalRewardType.STARTER_CHEST,
    };

    private static readonly Dictionary<string, GlobalRewardType> fragmentIcons_ = new()
    {
        ["COMMON"] = GlobalRewardType.COMMON, ["RARE"] = GlobalRewardType.RARE, ["EPIC"] = GlobalRewardType.EPIC,
    };

    public static SKImage? GetRewardIcon(GlobalRewardType type, IReadOnlyList<SKImage?> RewardSprites) => RewardSprites[(int)type];

    /// <param name="reward">The reward to show.</param>
    /// <param name="RewardSprites">The built-in pictures: <see cref="Duzu.RewardSprites.All"/>, or a view's own in the same order.</param>
    /// <param name="showSecondaryValue">Currencies as a single coin or note instead of a heap.</param>
    public static SKImage? getRewardIconBasedOnRewardType(TokkaraPassReward reward, IReadOnlyList<SKImage?> RewardSprites, bool showSecondaryValue = false)
    {
        SKImage? Icon(GlobalRewardType type) => GetRewardIcon(type, RewardSprites);

        // The picture of an item comes from its bundle; until that is here, the kind has one of its own.
        SKImage? Item(string bundleName, GlobalRewardType type) =>
            bundleName.Length > 0 && AssetController.Instance.GetAssetBundle(bundleName) is { } bundle ? bundle.Picture(bundleName + ".png") : Icon(type) ?? Icon(GlobalRewardType.CASH);

        var items = ConfigurationController.Instance;
        var id = reward.rentedAsset?.assetId ?? reward.assetId ?? "";
        return reward.type switch
        {
            TokkaraPassReward.RewardType.xp => Icon(GlobalRewardType.XP),
            TokkaraPassReward.RewardType.cash => Icon(showSecondaryValue ? GlobalRewardType.ONECASHPACK : GlobalRewardType.CASH),
            TokkaraPassReward.RewardType.coins => Icon(showSecondaryValue ? GlobalRewardType.ONECOIN : GlobalRewardType.COINS),
            TokkaraPassReward.RewardType.chest => Icon(chestIcons_.GetValueOrDefault(reward.chestName, GlobalRewardType.CASH)),
            TokkaraPassReward.RewardType.dice => Item(items.DiceConfiguration.DiceList[id].inventoryImageName, GlobalRewardType.DICE),
            TokkaraPassReward.RewardType.frame => Item(items.FrameConfiguration.FrameList[id].AssetBundleName, GlobalRewardType.FRAME),
            TokkaraPassReward.RewardType.emoji => Item(items.EmojiConfiguration.GetInfo(id).AssetBundleName, GlobalRewardType.EMOJI),
            TokkaraPassReward.RewardType.emojiPack =>
                Item(items.EmojiPackConfiguration.EmojiPackList[id.Contains(EmojiPackPrefix) ? id : EmojiPackPrefix + id].assetBundleName, GlobalRewardType.EMOJIPACK),
            TokkaraPassReward.RewardType.fragments => Icon(fragmentIcons_.GetValueOrDefault(reward.fragmentName, GlobalRewardType.CASH)),
            TokkaraPassReward.RewardType.albumCardPack => Duzu.RewardSprites.CardPack,
            _ => Icon(GlobalRewardType.CASH),
        };
    }

    public static string GetRewardStringForPointsModifier(PointsModifierPerkMeta meta) => meta.operation switch
    {
        "add" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}+"),
        "multiply" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}x"),
        _ => "",
    };

    /// <summary>Currencies won in the middle of a game show at once.</summary>
    public static void ApplyGameEconomyRewardUiEvent(DuzuRewards rewards)
    {
        if (GameController.NullableInstance?.Game is not { } game || game.GetPlayerById(UserController.GetCurrentUser()?.Pid ?? "") is not { } player) return;
        player.Coins += rewards.coins;
        player.Cash += rewards.cash;
        ActionController.Instance.RunActionInNextFrame(ActionUpdateInGameHud.Create());
    }

    /// <summary>Power-ups won in the middle of a game can be used at once.</summary>
    public static void ApplyPowerupGameRewardUiEvent(DuzuRewards rewards)
    {
        if (rewards.powerup == 0 || GameController.NullableInstance is not { MyIndex: >= 0 and var seat, Game: { } game } || game.GetPlayerByIndex(seat) is not { } player) return;
        ActionUpdatePowerUp.Create(seat, player.PowerupPrice, player.PowerupCount, player.freePowerupPerkClaimed).RunAction();
    }
}
