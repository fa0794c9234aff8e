using Engine;
using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu.Tests;

public sealed class RewardTests : ClientWorld
{
    private static TokkaraPassReward Read(string json)
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(JSONNode.Parse(json));
        return reward;
    }

    private static string Text(TokkaraPassReward r) => $"{r.type} {r.GetId()} {(r.point != 0 ? r.point : r.quantity)}".Replace("  ", " ");

    [Theory]
    [InlineData("""{"cash": 50}""", "cash 50")]
    [InlineData("""{"chest": "GOLD"}""", "chest GOLD 0")]
    [InlineData("""{"chests": {"reward": {"RUBY": {"count": 2}}}}""", "chest RUBY 2")]
    [InlineData("""{"chests": {"reward": {"GOLD": {"count": 4}, "RUBY": {}}}}""", "chest RUBY 0")]
    [InlineData("""{"chests": {"reward": {"TIN": {"count": 2}}}}""", "xp 1")]
    [InlineData("""{"assets": {"reward": {"emoji": {"id": ["e1"]}}}}""", "emoji e1 0")]
    [InlineData("""{"assets": {"reward": {"frame": {"id": ["f"]}, "dice": {"id": ["d"]}}}}""", "dice d 0")]
    [InlineData("""{"rentAssets": {"reward": {"pawn": {"id": ["p"], "rentDur": 5}}}}""", "pawn p 0")]
    [InlineData("""{"rentAssets": {}}""", "none 0")]
    [InlineData("""{"fragments": {"reward": {"skuByRarityNumber": {"COMMON": 1, "EPIC": 1}, "grantedFragmentsByRarity": {"COMMON": 9, "EPIC": 3}}}}""", "fragments EPIC 3")]
    [InlineData("""{"boosters": {"reward": {"1": {"quantity": 2, "key": "a"}, "3": {"quantity": 4, "key": "b"}}}}""", "league_point_booster 4")]
    [InlineData("""{"perk": {"perks": [2], "meta": {"2": {"offerPercent": 30}}}}""", "GOLDPASS_DISCOUNT 30")]
    [InlineData("""{"perk": {"perks": [5]}}""", "xp 0")]
    [InlineData("""{"surprise": 1}""", "none 0")]
    public void A_reward_is_read_by_its_first_known_key(string json, string expected) => Assert.Equal(expected, Text(Read(json)));

    [Fact]
    public void A_card_pack_names_its_pack_and_what_replaces_it()
    {
        var reward = Read("""{"vantor": [{"album": {"cardPack": {"id": "pack3"}, "fallback": {"coins": 70}}}]}""");
        Assert.Equal("albumCardPack pack3 1", Text(reward));
        Assert.Equal("coins 70", Text(reward.fallback!));
    }

    [Fact]
    public void A_list_of_rewards_is_read_in_order_and_merged_by_what_is_alike()
    {
        var rewards = DeserializeBulk(JSONNode.Parse(
            """{"coins": 10, "assets": {"reward": {"dice": {"id": ["d1", "d2", "d1"]}, "board": {"id": ["b"]}}, "rent": {"pawn": {"id": {"p1": 86400000}}, "hat": {"id": {"h": 1}}}}}"""));
        Assert.Equal(["coins 10", "dice d1 0", "dice d2 0", "dice d1 0", "board b 0", "pawn p1 0"], rewards.Select(Text));
        Assert.Equal(86400000, rewards[^1].rentedAsset!.rentDur);
        Assert.Equal("d1,d2,d1", GetTypeAndValueString(rewards)["dice"]);

        rewards.Add(new(RewardType.coins, 5));
        Assert.Equal(["coins 15", "dice d1 2", "dice d2 1", "pawn p1 1"], MergeRewards(rewards).Select(Text));
    }

    [Fact]
    public void Rewards_become_items_of_a_bundle()
    {
        var upgrades = JSONNode.Parse("""{"assetGroup": {"dice": {"rare": ["d1"]}}, "maxLevelInfo": {"dice": {"rare": 6}}}""");
        InventoryController.Instance.parseAndSetUpgradeInfo(upgrades);

        Assert.True(new TokkaraPassReward(RewardType.dice, "d1", 1).TryConvert(out var dice));
        Assert.Equal((REWARD_TYPE.DICE, "d1", 6), (dice.Type, dice.GetId(), dice.Params["level"].Int));
        Assert.True(new TokkaraPassReward(RewardType.chest, "GOLD", 1).TryConvert(out var chest));
        Assert.Equal("GOLD", chest.GetId());
        Assert.False(new TokkaraPassReward(RewardType.trail, "t", 1).TryConvert(out _));

        var reference = new BundleItem(JSONNode.Parse("""{"type": "rewardRef", "params": {"rewardId": "r9"}, "showPrice": true}"""));
        var resolved = reference.ResolveRewardRef(new(RewardType.dice, "d1", 1));
        Assert.Equal(("dice", "rewardRef", "r9", true, true), (resolved.Type, resolved.SelectionType, resolved.SelectionId, resolved.isItemAnimated, resolved.shouldShowBuyPrice));
        Assert.Same(reference, reference.ResolveRewardRef(null));
    }

    private static DuzuRewards Bundle(string json) => DuzuRewards.FromJson(JSONNode.Parse(json));

    [Theory]
    [InlineData("""{"coins": 100, "cash": 5}""", true, true, 2)]
    [InlineData("""{"coins": 100, "cash": 5}""", true, false, 0)]
    [InlineData("""{"chests": [{"type": "GOLD"}, {"type": "RUBY"}], "assets": {"dice": {"assetId": [7]}}}""", false, false, 3)]
    [InlineData("""{"chests": [{"type": "GOLD"}, {"type": "RUBY"}], "assets": {"dice": {"assetId": [7]}}}""", true, false, 2)]
    [InlineData("""{"fragments": {"COMMON": {"dice_7": 3, "dice_8": 1}, "RARE": {"frame_1": 1}}}""", false, false, 3)]
    [InlineData("""{"fragments": {"COMMON": {"dice_7": 3, "dice_8": 1}, "RARE": {"frame_1": 1}}}""", true, false, 1)]
    [InlineData("""{"chestQueueData": {"enabled": true}, "perk": 1, "powerup": 4}""", false, true, 1)]
    public void A_grant_counts_what_there_is_to_show(string json, bool typeWise, bool inPlace, int expected) =>
        Assert.Equal(expected, Bundle(json).getTotalRewardsCount(typeWise, inPlace));

    [Fact]
    public void A_grant_is_read_whole()
    {
        VantorController.Instance.RegisterRewards("MAC", (id, data) => new() { albumRewards = new() { albumCardPackRewardResponse = new() { packId = id + data["pack"].Text } } });
        var rewards = Bundle("""
            {
              "perk": 1,
              "chests": [{"type": "GOLD", "rewards": {"rewards": {"coins": 5, "mysteryItem": {"type": "ads", "cost": 3}, "fragments": {"dice": {"7": 2}}}}}],
              "boosters": {
                "grantedBoosters": {"0": {"count": 2, "durationInHours": 1.5}},
                "userBoosterData": [{"count": 1, "durationInMS": 5, "0": {"bought": 3, "rewardConfig": {"factor": 2}}, "2": {"maxAllowed": 9, "rewardConfig": {"maxTimesReward": 4}}}]
              },
              "rewardsResponse": {"vantor": [{"payload": {"MAC": {"season": {"pack": "7"}}}}]}
            }
            """);
        Assert.Equal(Perk.CHEST_QUEUE, rewards.perk);
        var content = rewards.chests![0].rewards!.rewards!;
        Assert.Equal((5, CTAType.ADS, 2), (content.coins, content.mysteryItem!.type, content.fragments["dice"]["7"]));
        Assert.Equal(2, rewards.boosters!.grantedBoosters![BoosterType.XpBooster].count);
        var mine = rewards.boosters.userBoosterData[0];
        Assert.Equal((3, 2), (mine[BoosterType.XpBooster].Bought, Assert.IsType<XpBoosterReward>(mine[BoosterType.XpBooster].RewardConfig).Factor));
        Assert.Equal(4, Assert.IsType<PowerUpBoosterReward>(mine[BoosterType.PowerUpBooster].RewardConfig).MaxTimesCounter);
        Assert.Equal("season7", rewards.vtrRewards![0].albumRewards!.albumCardPackRewardResponse!.packId);

        Assert.Equal(Perk.NONE, Bundle("{}").perk);
        Assert.Null(Bundle("""{"boosters": {"grantedBoosters": {"0": {"count": 1}}}}""").boosters);
    }

    [Fact]
    public void A_grant_can_be_shown_as_one_opened_chest()
    {
        var rewards = Bundle("""{"coins": 4, "fragments": {"COMMON": {"dice_7": 3}}, "assets": {"dice": {"assetId": [7]}}}""");
        rewards.vtrRewards = [new()];
        rewards.AddRewardsAsChest("COLLECTIBLE", rewards);
        var content = Assert.Single(rewards.chests!).rewards!.rewards!;
        Assert.Equal(3, content.fragments["dice"]["7"]);
        Assert.Same(rewards.assets, content.assets);
        Assert.Single(content.vantorRewards!);
        Assert.Null(rewards.vtrRewards);
    }

    [Theory]
    [InlineData(RewardType.coins, "", false, Utils.GlobalRewardType.COINS)]
    [InlineData(RewardType.coins, "", true, Utils.GlobalRewardType.ONECOIN)]
    [InlineData(RewardType.chest, "OPAL", false, Utils.GlobalRewardType.OPAL_CHEST)]
    [InlineData(RewardType.chest, "PLATINUM", false, Utils.GlobalRewardType.CASH)]
    [InlineData(RewardType.fragments, "EPIC", false, Utils.GlobalRewardType.EPIC)]
    [InlineData(RewardType.trail, "t", false, Utils.GlobalRewardType.CASH)]
    public void Rewards_have_icons(RewardType type, string id, bool single, Utils.GlobalRewardType expected)
    {
        var icon = Utils.getRewardIconBasedOnRewardType(new(type, id, 1), RewardSprites.All, single);
        Assert.NotNull(icon);
        Assert.Same(RewardSprites.All[(int)expected], icon);
    }

    [Fact]
    public void An_item_whose_bundle_is_not_here_has_the_icon_of_its_kind()
    {
        ConfigurationController.Instance.DiceConfiguration.DiceList["77"] = new() { id = "77", inventoryImageName = "nowhere" };
        var dice = new TokkaraPassReward { type = RewardType.dice, rentedAsset = new() { assetId = "77" } };
        Assert.Same(RewardSprites.All[(int)Utils.GlobalRewardType.DICE], Utils.getRewardIconBasedOnRewardType(dice, RewardSprites.All));
    }

    [Theory]
    [InlineData("add", "3+")]
    [InlineData("multiply", "3x")]
    [InlineData("divide", "")]
    public void A_points_modifier_has_a_text(string operation, string expected) =>
        Assert.Equal(expected, Utils.GetRewardStringForPointsModifier(new() { operation = operation, qty = 3 }));
}
