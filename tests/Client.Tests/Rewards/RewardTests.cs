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
    [InlineData("""{"perk": {"perks": [9]}}""", "xp 0")]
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

        rewards.Add(new(RewardType.coins, 5));
        Assert.Equal(["coins 15", "dice d1 2", "dice d2 1", "board b 1", "pawn p1 1"], MergeRewards(rewards).Select(Text));
    }

    [Fact]
    public void Several_of_a_kind_under_one_key_are_all_there()
    {
        var rewards = DeserializeBulk(JSONNode.Parse("""
            {
              "chests": { "reward": { "GOLD": { "count": 2 }, "RUBY": { "count": 1 } } }, "boosters": { "reward": { "0": { "quantity": 1 }, "3": { "quantity": 2 } } },
              "fragments": { "reward": { "skuByRarityNumber": { "COMMON": 1, "EPIC": 1 }, "grantedFragmentsByRarity": { "COMMON": 9, "EPIC": 3 } } }
            }
            """));
        Assert.Equal(["chest GOLD 2", "chest RUBY 1", "xp_booster 1", "league_point_booster 2", "fragments COMMON 9", "fragments EPIC 3"], rewards.Select(Text));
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

    [Fact]
    public void A_grant_is_read_whole()
    {
        VantorController.Instance.RegisterRewards("MAC", (id, data) => new() { albumRewards = new() { albumCardPackRewardResponse = new() { packId = id + data["pack"].Text } } });
        var rewards = Bundle("""
            {
              "perks": [{"perk": {"perks": [1], "days": 28}}, {"perk": {"perks": [3], "meta": {"3": {"dailyLimit": 2}}}}],
              "chests": [{"type": "GOLD", "content": {"coins": 5, "fragments": {"RARE": {"dice_7": 2}}}}],
              "boosters": {
                "grantedBoosters": {"0": {"count": 2, "durationInHours": 1.5}},
                "userBoosterData": [{"count": 1, "durationInMS": 5, "0": {"bought": 3, "rewardConfig": {"factor": 2}}, "2": {"maxAllowed": 9, "rewardConfig": {"maxTimesReward": 4}}}]
              },
              "rewardsResponse": {"vantor": [{"payload": {"MAC": {"season": {"pack": "7"}}}}]}
            }
            """);
        Assert.Equal([TokkaraPassReward.RewardType.CHEST_QUEUE, TokkaraPassReward.RewardType.FREE_POWERUP], rewards.perks.Select(perk => perk.type));
        Assert.Equal(["coins 5", "fragments RARE 2"], rewards.chests![0].content!.GetRewards().Select(Text));
        Assert.DoesNotContain(rewards.GetRewards(), reward => reward.type == TokkaraPassReward.RewardType.chest);
        Assert.Equal(2, rewards.boosters!.grantedBoosters![BoosterType.XpBooster].count);
        var mine = rewards.boosters.userBoosterData[0];
        Assert.Equal((3, 2), (mine[BoosterType.XpBooster].Bought, Assert.IsType<XpBoosterReward>(mine[BoosterType.XpBooster].RewardConfig).Factor));
        Assert.Equal(4, Assert.IsType<PowerUpBoosterReward>(mine[BoosterType.PowerUpBooster].RewardConfig).MaxTimesCounter);
        Assert.Equal("season7", rewards.vtrRewards![0].albumRewards!.albumCardPackRewardResponse!.packId);

        Assert.Empty(Bundle("{}").perks);
        Assert.Null(Bundle("""{"boosters": {"grantedBoosters": {"0": {"count": 1}}}}""").boosters);
    }

    [Fact]
    public void A_grant_lists_everything_in_it()
    {
        var rewards = Bundle("""
            {
              "coins": 4, "xp": 1, "chests": [{"type": "GOLD"}, {"type": "GOLD"}], "assets": {"dice": {"assetId": [7, 8]}, "trail": {"assetId": [2]}},
              "rentAssets": {"pawn": {"assetsRented": [{"assetId": "3", "rentDur": 5}]}}, "fragments": {"RARE": {"dice_13": 3, "frame_8": 1}},
              "boosters": {"grantedBoosters": {"3": {"count": 2}}, "userBoosterData": []}
            }
            """).GetRewards();
        Assert.Equal(["xp 1", "coins 4", "chest GOLD 2", "dice 7 1", "dice 8 1", "fragments RARE 3", "fragments RARE 1", "league_point_booster 2", "trail 2 1", "pawn 3 1"], rewards.Select(Text));
    }

    [Fact]
    public void Grants_that_come_together_become_one()
    {
        var both = DuzuRewardsMerger.Merge([
            Bundle("""{ "title": "a", "coins": 100, "assets": {"dice": {"assetId": [1, 2]}}, "fragments": {"COMMON": {"dice_6": 5}}, "questInventory": {"dice": {"1": 1}}, "boosters": {"grantedBoosters": {"0": {"count": 1, "durationInHours": 2}}, "userBoosterData": [{}]} }"""),
            Bundle("""{ "title": "b", "coins": 50, "cash": 3, "assets": {"dice": {"assetId": [2, 3]}}, "fragments": {"COMMON": {"dice_6": 2, "dice_9": 1}}, "questInventory": {"dice": {"1": 1, "3": 1}}, "boosters": {"grantedBoosters": {"0": {"count": 2, "durationInHours": 9}}, "userBoosterData": [{}]} }"""),
        ]);
        Assert.Equal(["cash 3", "coins 150", "dice 1 1", "dice 2 1", "dice 3 1", "fragments COMMON 7", "fragments COMMON 1", "xp_booster 3"], both.GetRewards().Select(Text));
        Assert.Equal((2, 2f), (both.questInventory["dice"].Count, both.boosters!.grantedBoosters![BoosterType.XpBooster].durationInHours));
    }

    [Theory]
    [InlineData(RewardType.coins, "", 2500, "Art/coins-medium", "2,500", "COMMON")]
    [InlineData(RewardType.chest, "GOLD", 2, "Art/chest-gold", "x2", "COMMON")]
    [InlineData(RewardType.fragments, "EPIC", 3, "Art/fragment-epic", "x3", "EPIC")]
    [InlineData(RewardType.dice, "22", 1, "Art/die-royal-corner", "ROYAL_DICE", "LEGENDARY")]
    [InlineData(RewardType.emojiPack, "2", 1, "Art/emoji-pack-friends", "GOODFRIENDS_EMOJIPACK", "COMMON")]
    [InlineData(RewardType.pawn, "19", 1, "Art/pawn-genie", "GENIE_PAWN", "LEGENDARY")]
    [InlineData(RewardType.dice, "a later version has it", 1, "Art/die-corner", "", "COMMON")]
    public void Every_reward_has_a_picture_and_a_name_or_number(RewardType type, string id, int amount, string art, string name, string rarity)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        stage.Advance(1);
        var look = RewardRendererHelper.GetRenderValues(new(type, id, amount) { point = amount });
        Assert.Equal((art, name, rarity), (look.Art, look.Text + look.Token, look.Rarity));
    }

    [Theory]
    [InlineData("add", "3+")]
    [InlineData("multiply", "3x")]
    [InlineData("divide", "")]
    public void A_points_modifier_has_a_text(string operation, string expected) =>
        Assert.Equal(expected, Utils.GetRewardStringForPointsModifier(new() { operation = operation, qty = 3 }));

    /// <summary>Nobody has an album here: packs of cards are worth what is promised in their place.</summary>
    [Fact]
    public void What_players_can_not_have_is_replaced_and_what_parts_of_a_feature_bring_counts_with_its_own()
    {
        VantorController.ResetInstance();
        const string pack = """{ "album": { "cardPack": { "id": "silver" }, "fallback": { "coins": 30 } } }""";
        var own = TokkaraPassReward.DeserializeBulk(JSONNode.Parse($$"""{ "coins": 10, "vantor": [{{pack}}, {{pack}}, { "album": { "cardPack": { "id": "gold" } } }] }"""));
        Assert.Equal(["coins 70"], RewardsResolver.MergeWithFallbackHandling(own).Select(Text));
        var parts = TokkaraPassReward.DeserializeBulk(JSONNode.Parse($$"""[{ "coins": 5, "cash": 2, "chest": "GOLD" }, { "coins": 1, "vantor": [{{pack}}] }]"""));
        Assert.Equal(["coins 106"], RewardsResolver.MergeChildRewards(own, parts).Select(Text));
        Assert.Equal("coins 10, albumCardPack silver, albumCardPack silver, albumCardPack gold", TokkaraPassReward.GetTypeAndValueString(own));
    }
}
