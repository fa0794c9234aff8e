/*
 * Turns reward JSON into reward objects and checks the result, mostly by flattening each reward to
 * a short string and comparing whole lists in order. A promise goes through Deserialize,
 * DeserializeBulk or FromMap to TokkaraPassReward, while a grant goes through DuzuRewards and its
 * GetRewards to the same type, so both can be compared with Text. Several tests rest on shared
 * singletons: the configurations have to be loaded before ids are looked up, and the album
 * controller registered before a grant with a card pack is read. The expected lists pin order,
 * repeated entries and zero amounts, so a change in any of these shows up here.
 */
using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu.Tests;

public sealed class RewardTests : ClientWorld
{
    /// <summary>
    /// Fills a fresh reward in place, so a key that isn't recognised leaves it as it was made:
    /// {"unheardOf": 1} reads as "none 0".
    /// </summary>
    private static TokkaraPassReward Read(string json)
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(JSONNode.Parse(json));
        return reward;
    }

    /// <summary>
    /// The amount is point unless that is zero, then quantity, so a test can't tell from the text
    /// which of the two was set. A reward without an id would leave two spaces, which Replace makes
    /// one: "cash  50" becomes "cash 50".
    /// </summary>
    private static string Text(TokkaraPassReward r) => $"{r.type} {r.GetId()} {(r.point != 0 ? r.point : r.quantity)}".Replace("  ", " ");

    /// <summary>
    /// Reading into a single reward keeps one entry even where the JSON has several. In the cases
    /// with two entries the later one is expected: RUBY after GOLD, EPIC after COMMON, booster 3
    /// after 1, dice after frame. A missing count reads as 0, an unknown chest becomes "xp 1"
    /// without its count of 2, and an unknown perk becomes "xp 0".
    /// </summary>
    [Theory]
    [InlineData("""{"cash": 50}""", "cash 50")]
    [InlineData("""{"gems": 5}""", "cash 5")]
    [InlineData("""{"chips": 7}""", "coins 7")]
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
    [InlineData("""{"unheardOf": 1}""", "none 0")]
    public void A_reward_is_read_by_its_first_known_key(string json, string expected) => Assert.Equal(expected, Text(Read(json)));

    [Fact]
    public void A_card_pack_names_its_pack_and_what_replaces_it()
    {
        // The JSON gives no count for the pack, yet one is expected. The fallback is a reward of
        // its own hanging on the pack, not a second entry in a list.
        var reward = Read("""{"vantor": [{"album": {"cardPack": {"id": "pack3"}, "fallback": {"coins": 70}}}]}""");
        Assert.Equal("albumCardPack pack3 1", Text(reward));
        Assert.Equal("coins 70", Text(reward.fallback!));
    }

    [Fact]
    public void A_list_of_rewards_is_read_in_order_and_merged_by_what_is_alike()
    {
        // Owned ids come as an array, rented ones as an object from id to duration. The repeated
        // d1 has to stay two entries at this stage, and "hat", which is no known kind, adds none.
        var rewards = DeserializeBulk(JSONNode.Parse(
            """{"coins": 10, "assets": {"reward": {"dice": {"id": ["d1", "d2", "d1"]}, "board": {"id": ["b"]}}, "rent": {"pawn": {"id": {"p1": 86400000}}, "hat": {"id": {"h": 1}}}}}"""));
        Assert.Equal(["coins 10", "dice d1 0", "dice d2 0", "dice d1 0", "board b 0", "pawn p1 0"], rewards.Select(Text));
        Assert.Equal(86400000, rewards[^1].rentedAsset!.rentDur);

        // Merging adds 10 and 5 coins to 15. Assets were read with quantity 0 but count as one
        // each when merged, so the two d1 entries become "dice d1 2" and the lone d2 becomes 1.
        rewards.Add(new(RewardType.coins, 5));
        Assert.Equal(["coins 15", "dice d1 2", "dice d2 1", "board b 1", "pawn p1 1"], MergeRewards(rewards).Select(Text));

        // Hours add up, percents don't.
        var discount = new TokkaraPassReward(RewardType.GOLDPASS_DISCOUNT, "", 20);
        // The two kinds are interleaved, so merging has to find equal ones that don't stand next
        // to each other, and the result keeps the order in which each kind first appeared.
        var merged = MergeRewards(
        [
            new() { type = RewardType.voice_pack, duration = 24 }, discount, new() { type = RewardType.voice_pack, duration = 48 }, discount,
        ]);
        // One number per reward: a voice pack gives its duration alone, 24 + 48 = 72, and the
        // discount gives duration 0 plus quantity 20, which would be 40 if percents were summed.
        Assert.Equal([72, 20], merged.Select(reward => reward.duration + (reward.type == RewardType.voice_pack ? 0 : reward.quantity)));
    }

    [Fact]
    public void Several_of_a_kind_under_one_key_are_all_there_unless_there_are_none()
    {
        // Zero isn't treated alike for all kinds: no cash and no SILVER chest are listed, but the
        // BLUE card pack with count 0 comes out as 1. Unlike the reading into a single reward,
        // each chest, booster and fragment rarity gets its own entry here.
        var rewards = DeserializeBulk(JSONNode.Parse("""
            {
              "cash": 0, "albumCardPack": { "reward": { "GOLD": { "count": 3 }, "BLUE": { "count": 0 } } },
              "chests": { "reward": { "GOLD": { "count": 2 }, "RUBY": { "count": 1 }, "SILVER": { "count": 0 } } },
              "boosters": { "reward": { "0": { "quantity": 1 }, "3": { "quantity": 2 } } },
              "fragments": { "reward": { "skuByRarityNumber": { "COMMON": 1, "EPIC": 1 }, "grantedFragmentsByRarity": { "COMMON": 9, "EPIC": 3 } } }
            }
            """));
        Assert.Equal(["albumCardPack GOLD 3", "albumCardPack BLUE 1", "chest GOLD 2", "chest RUBY 1", "xp_booster 1", "league_point_booster 2",
            "fragments COMMON 9", "fragments EPIC 3"], rewards.Select(Text));
    }

    [Theory]
    [InlineData("""{ "perk": 5, "cePointsModifierMeta": { "operation": "multiply", "qty": 2 } }""", "CE_POINTS_MODIFIER 2x")]
    [InlineData("""{ "perk": 5, "perkMeta": { "days": 2, "operation": "multiply", "qty": 2 } }""", "CE_POINTS_MODIFIER 2d")]
    [InlineData("""{ "assets": {}, "items": [{ "item": "dice", "dice": { "assetId": 12 } }] }""", "dice ")]
    public void What_was_granted_is_on_a_card(string json, string expected)
    {
        // Single throws unless the grant yields exactly one reward, so the empty "assets" beside
        // "items" must add nothing. For perk 5 the number is made from the meta: days win over the
        // quantity when both are there, giving "2d" and not "2x".
        var reward = DuzuRewards.FromJson(JSONNode.Parse(json)).GetRewards().Single();
        Assert.Equal(expected, $"{reward.type} {RewardRendererHelper.GetRenderValues(reward).Number}");
    }

    [Fact]
    public void Rewards_become_items_of_a_bundle()
    {
        // The level of a converted dice isn't part of the reward. It is found through this table:
        // d1 is in the group "rare", whose highest dice level is 6. The table therefore has to be
        // set before TryConvert is called.
        var upgrades = JSONNode.Parse("""{"assetGroup": {"dice": {"rare": ["d1"]}}, "maxLevelInfo": {"dice": {"rare": 6}}}""");
        InventoryController.Instance.parseAndSetUpgradeInfo(upgrades);

        Assert.True(new TokkaraPassReward(RewardType.dice, "d1", 1).TryConvert(out var dice));
        Assert.Equal((REWARD_TYPE.DICE, "d1", 6), (dice.Type, dice.GetId(), dice.Param("level").Int));
        Assert.True(new TokkaraPassReward(RewardType.chest, "GOLD", 1).TryConvert(out var chest));
        Assert.Equal("GOLD", chest.GetId());
        // A trail has no form in a bundle, which TryConvert tells by its result, so callers have
        // to check that before using the item.
        Assert.False(new TokkaraPassReward(RewardType.trail, "t", 1).TryConvert(out _));

        var reference = Records.Read<BundleItem>("""{"type": "rewardRef", "params": {"rewardId": "r9"}, "showPrice": true}""");
        // Resolving takes the type from the reward but keeps the reference's own type and id as
        // the selection, so "r9" can still be told as what was chosen. With no reward to resolve
        // to, the very same instance comes back.
        var resolved = reference.ResolveRewardRef(new(RewardType.dice, "d1", 1));
        Assert.Equal(("dice", "rewardRef", "r9", true, true),
            (resolved.Type, resolved.SelectionType, resolved.SelectionId, resolved.isItemAnimated, resolved.shouldShowBuyPrice));
        Assert.Same(reference, reference.ResolveRewardRef(null));
    }

    /// <summary>However a feature's answer spells what it promises, the client reads the same.</summary>
    [Fact]
    public void What_the_back_end_promises_is_the_same_in_every_spelling()
    {
        // One parsed reward is written out in two ways, as a node for DeserializeBulk and as a map
        // for FromMap, and both must read back alike. The content has two of several kinds, since
        // those are the ones a map has to spell differently from a node.
        var promised = Backend.Rewards.Reward.Parse("""
            {
              "coins": 10, "cash": 2, "assets": { "reward": { "dice": { "id": ["7", "8"] } }, "rent": { "emojiPack": { "id": { "emoji_pack_3": 5 } } } }, "perk": { "perks": [4], "days": 28 },
              "chests": { "reward": { "GOLD": { "count": 1 }, "RUBY": { "count": 1 } } }, "boosters": { "reward": { "0": { "quantity": 1 }, "3": { "quantity": 1 } } },
              "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1, "EPIC": 2 }, "grantedFragmentsByRarity": { "RARE": 4, "EPIC": 6 } } },
              "vantor": [{ "album": { "cardPack": { "id": "SILVER" } } }, { "album": { "cardPack": { "id": "GOLD" } } }]
            }
            """);
        // Sorted after merging because the two forms need not list things in the same order. The
        // rental duration is appended so that a lost one is noticed; it is empty for what isn't
        // rented.
        static string[] Merged(IEnumerable<TokkaraPassReward> rewards) =>
            [.. MergeRewards(rewards).Select(reward => $"{Text(reward)} {reward.rentedAsset?.rentDur}").Order()];
        var expected = Merged(DeserializeBulk(promised.ToNode()));
        // Guards against both readings losing the same thing, which the comparison below couldn't
        // see: coins, cash, two dice, an emoji pack, a perk, two chests, two boosters, two
        // fragment rarities and two card packs make 14.
        Assert.Equal(14, expected.Length);
        Assert.Equal(expected, Merged(FromMap(Records.ToNode(promised.ToMap()))));
    }

    private static DuzuRewards Bundle(string json) => DuzuRewards.FromJson(JSONNode.Parse(json));

    private static JSONNode Granted => Documents.Read("Rewards/bundles.json");

    /// <summary>
    /// Answers a reward response with nothing but the pack's id, taken from a fixed path in the
    /// data. That is enough for GetRewards to list the pack as an albumCardPack.
    /// </summary>
    private sealed class OpenedAlbum : AbstractFeatureController
    {
        public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data) =>
            new() { albumRewards = new() { albumCardPackRewardResponse = new() { packId = data["PE"]["DT"][0]["DP"]["cardPack"]["id"].Text } } };
    }

    private static void OpenAlbum()
    {
        // The controller is shared between tests, so it is reset before registering; what an
        // earlier test registered would otherwise still be there.
        VantorController.ResetInstance();
        VantorController.Instance.RegisterFeatureController(new VantorFeatureEntry<OpenedAlbum> { featureId = "MAC", featureName = "album" });
    }

    [Fact]
    public void A_grant_with_one_of_every_kind_is_read_whole()
    {
        // Both steps have to come before FromJson, as the grant holds a card pack that only the
        // registered album can answer for.
        ConfigurationController.Instance.PreloadConfigurations();
        OpenAlbum();
        var rewards = DuzuRewards.FromJson(Granted["everything"]);
        Assert.Equal(
        [
            "xp 60", "cash 14", "coins 2500", "dice 14 1", "dice 15 1", "emojiPack 5 1", "fragments COMMON 5", "fragments RARE 3", "fragments EPIC 2",
            "albumCardPack snowpack 1",
            "xp_booster 1", "power_up_booster 2", "CE_POINTS_MODIFIER 1", "voice_pack 1", "pawn 9 1", "pawn 10 1", "trail 2 1",
        ], rewards.GetRewards().Select(Text));
        // A chest carries its own content, which is a bundle like the outer one and can be asked
        // for its rewards in turn. What is inside isn't in the outer list above.
        var (gold, silver) = (rewards.chests![0].Content!, rewards.chests[1].Content!);
        Assert.Equal((640, 4, 5, "dice_33", 6),
            (gold.coins, gold.cash, gold.fragments["dice"]["12"], gold.mysteryItem!.Pieces.First().Thing, gold.mysteryItem.Pieces.First().Count));
        Assert.Equal("albumCardPack frostpack 1", Text(silver.GetRewards()[^1]));
        // Each entry of userBoosterData maps booster types to their state. The class of
        // RewardConfig depends on the type, and IsType accepts only that exact class, so a base
        // class there would fail.
        var mine = rewards.boosters!.userBoosterData[0];
        Assert.Equal((3, 2), (mine[BoosterType.XpBooster].Bought, Assert.IsType<XpBoosterReward>(mine[BoosterType.XpBooster].RewardConfig).Factor));
        Assert.Equal(4, Assert.IsType<PowerUpBoosterReward>(rewards.boosters.userBoosterData[1][BoosterType.PowerUpBooster].RewardConfig).MaxTimesCounter);

        // Missing parts differ: perks is an empty list, but boosters is null, here even though
        // something was granted, because userBoosterData is absent. With an empty array for it the
        // grant is read, as in A_grant_lists_everything_in_it.
        Assert.Empty(Bundle("{}").perks);
        Assert.Null(Bundle("""{"boosters": {"grantedBoosters": {"0": {"count": 1}}}}""").boosters);
        Assert.Equal([RewardType.CHEST_QUEUE, RewardType.FREE_POWERUP],
            Bundle("""{"perk": 1, "morePerks": [{"perk": 3, "perkMeta": {"dailyLimit": 2}}]}""").perks.Select(perk => perk.type));
    }

    [Fact]
    public void Each_kind_that_is_granted_alone_is_shown()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        OpenAlbum();
        // Two entries are left out of the check. For the rest it is enough that something is
        // listed, and the entry's name is the message when nothing is.
        foreach (var (name, grant) in Granted["one"].Entries.Where(grant => grant.Key is not ("chest" or "power-ups")))
            Assert.True(DuzuRewards.FromJson(grant).GetRewards().Count > 0, name);
    }

    /// <summary>Three spellings of the same: one thing, several in one object, and all as text.</summary>
    [Fact]
    public void Promises_are_read_in_every_spelling()
    {
        ConfigurationController.Instance.PreloadConfigurations();
        var items = Documents.Read("Rewards/items.json");
        // The key in the document is itself the expectation: the part before a comma, without
        // "rented ", has to be the type's name. What follows the comma only keeps the keys of
        // several variants apart.
        foreach (var (name, item) in items["one"].Entries)
            Assert.Equal(name.Split(',')[0].Replace("rented ", ""), $"{TokkaraPassReward.Read(item).type}");
        // Promised assets carry quantity 0, unlike granted ones, which have 1. Entries stay
        // unmerged, so the same pack can be listed twice, as frostpack is further down.
        Assert.Equal(
        [
            "coins 1800", "cash 11", "xp 45", "dice 14 0", "dice 15 0", "frame 19 0", "emojiPack 8 0", "pawn 10 0", "pawn 11 0", "trail 2 0", "xp_booster 1",
            "chest RUBY 2", "fragments RARE 12",
            "voice_pack 0", "albumCardPack snowpack 1",
        ], DeserializeBulk(items["several in one object"]).Select(Text));
        Assert.Equal(
        [
            "coins 3200", "cash 17", "xp 90", "dice 16 0", "dice 17 0", "frame 20 0", "board 5 0", "pawn 12 0", "emojiPack 9 0", "xp_booster 1",
            "recover_coins_booster 2", "power_up_booster 3",
            "league_point_booster 4", "chest BRONZE 1", "chest SILVER 2", "chest GOLD 3", "chest DIAMOND 4", "chest EMERALD 5", "chest RUBY 6",
            "albumCardPack frostpack 1", "albumCardPack frostpack 1",
            "albumCardPack snowpack 1", "fragments COMMON 30", "fragments RARE 11", "fragments EPIC 7", "voice_pack 0",
        ], DeserializeBulk(items["uncollected"]).Select(Text));
        // In a map the values may be text with a form of their own. In the last case "rent" is
        // split at the semicolons: the object gives dice 27, "frame_28_9" gives frame 28, and the
        // bare "dice" has no id and gives nothing, as does "27" under "rent_2".
        static IEnumerable<string> Map(JSONNode map) => FromMap(map).Select(Text);
        Assert.Equal(
        [
            "coins 1500", "cash 13", "dice 18 1", "dice 22 1", "frame 23 1", "board 6 1", "pawn 13 1", "emojiPack 10 1", "emoji 24 1", "emoji 25 1",
            "chest SILVER 1", "chest GOLD 1",
            "fragments COMMON 9", "xp_booster 1", "dice 27 0", "albumCardPack snowpack 1",
        ], Map(items["quest map"]));
        Assert.Equal(["power_up_booster 1", "league_point_booster 1", "frame 28 0", "emojiPack emoji_pack_11 0"], Map(items["quest map, other spellings"]));
        // Several loans in either form; what has no form isn't anything.
        Assert.Equal(["dice 27 0", "frame 28 0", "league_point_booster 1", "albumCardPack GOLD 1", "chest STARTER 1"], Map(JSONNode.Parse("""
            { "rent": "{\"dice\": \"27\", \"expiry\": 5};frame_28_9;dice", "rent_2": "27", "booster": "3_60", "albumCardPack": "GOLD", "chest": "STARTER" }
            """)));
    }

    [Fact]
    public void A_grant_lists_everything_in_it()
    {
        // Equal chests are counted together, so two GOLD ones become "chest GOLD 2", while
        // fragments stay apart by the thing they belong to: two entries of RARE, 3 and 1. The
        // order is that of GetRewards and not of the JSON, where coins come before xp.
        var rewards = Bundle("""
            {
              "coins": 4, "xp": 1, "chests": [{"type": "GOLD"}, {"type": "GOLD"}], "assets": {"dice": {"assetId": [7, 8]}, "trail": {"assetId": [2]}},
              "rentAssets": {"pawn": {"assetsRented": [{"assetId": "3", "rentDur": 5}]}}, "fragments": {"RARE": {"dice_13": 3, "frame_8": 1}},
              "boosters": {"grantedBoosters": {"3": {"count": 2}}, "userBoosterData": []}
            }
            """).GetRewards();
        Assert.Equal(
        [
            "xp 1", "coins 4", "chest GOLD 2", "dice 7 1", "dice 8 1", "fragments RARE 3", "fragments RARE 1", "league_point_booster 2",
            "trail 2 1", "pawn 3 1",
        ], rewards.Select(Text));
    }

    [Fact]
    public void Grants_that_come_together_become_one()
    {
        // Amounts add up and ids are united: 100 + 50 coins, dice 1, 2 and 3 with the shared 2
        // only once, and 5 + 2 fragments of dice_6 beside the single one of dice_9.
        var both = DuzuRewardsMerger.Merge([
            Bundle("""{ "title": "a", "coins": 100, "assets": {"dice": {"assetId": [1, 2]}}, "fragments": {"COMMON": {"dice_6": 5}},"""
                + """ "rentAssets": {"emojiPack": {"assetsRented": [{"assetId": "3", "rentDur": 5}], "emojiDeck": ["emoji_1"]}},"""
                + """ "boosters": {"grantedBoosters": {"0": {"count": 1, "durationInHours": 2}}, "userBoosterData": [{}]} }"""),
            Bundle("""{ "title": "b", "coins": 50, "cash": 3, "assets": {"dice": {"assetId": [2, 3], "questInventory": {"dice": {"1": 1, "3": 1}}}},"""
                + """ "fragments": {"COMMON": {"dice_6": 2, "dice_9": 1}}, "boosters": {"grantedBoosters": {"0": {"count": 2, "durationInHours": 9}}, "userBoosterData": [{}]} }"""),
        ]);
        Assert.Equal(["cash 3", "coins 150", "dice 1 1", "dice 2 1", "dice 3 1", "fragments COMMON 7", "fragments COMMON 1", "xp_booster 3", "emojiPack 3 1"],
            both.GetRewards().Select(Text));
        Assert.Equal(["emoji_1"], both.rentAssets!["emojiPack"].emojiDeck);
        // The quest inventory is only in the second grant and has to survive the merge. Booster
        // counts are added, 1 + 2 = 3, but the duration stays the first grant's 2 hours and
        // becomes neither 9 nor 11.
        Assert.Equal((2, 2f), (both.assets!["dice"].questInventory["dice"].Count, both.boosters!.grantedBoosters![BoosterType.XpBooster].durationInHours));
    }

    [Fact]
    public void What_is_only_counted_goes_by_its_features_row_wherever_it_stands()
    {
        // Runs over the table itself, so a new row is covered without a change here. The raw
        // strings start with two dollar signs so that single braces stay JSON and only double ones
        // insert a value.
        foreach (var kind in CountedReward.All)
        {
            var granted = DuzuRewardsMerger.Merge([Bundle($$"""{ "{{kind.Key}}": 2 }"""), Bundle($$"""{ "{{kind.Key}}": 3 }""")]);
            var promised = DeserializeBulk(JSONNode.Parse($$"""{ "{{kind.Key}}": 5 }"""));
            // Three ways to the same reward: two grants merged from 2 and 3, a promise of 5, and
            // an eventProgress item that names the feature by its event instead of its key.
            foreach (var reward in new[] { granted.GetRewards().Single(), promised.Single(), Of(new("eventProgress", new() { ["feature"] = kind.Event }, 5)) })
                Assert.Equal((kind.Key, 5, kind.Art), (reward.Kind, reward.point, RewardRendererHelper.GetRenderValues(reward).Art));
        }
        // What nobody knows doesn't vanish without a word.
        var failures = Log.Failures;
        Bundle("""{ "unheardOf": 3 }""");
        // Compared with the count taken just before, since the counter is shared and needn't start
        // at zero.
        Assert.Equal(failures + 1, Log.Failures);
    }

    [Theory]
    [InlineData(RewardType.coins, "", 2500, "Art/coins-medium", "2,500", "COMMON")]
    [InlineData(RewardType.chest, "GOLD", 2, "Art/chest-gold", "x2CHEST_GOLD_TEXT_TOKEN", "COMMON")]
    [InlineData(RewardType.fragments, "EPIC", 3, "Art/fragment-epic", "x3", "EPIC")]
    [InlineData(RewardType.dice, "22", 1, "Art/die-royal-corner", "ROYAL_DICE", "LEGENDARY")]
    [InlineData(RewardType.emojiPack, "2", 1, "Art/emoji-pack-friends", "GOODFRIENDS_EMOJIPACK", "COMMON")]
    [InlineData(RewardType.pawn, "19", 1, "Art/pawn-genie", "GENIE_PAWN", "LEGENDARY")]
    [InlineData(RewardType.dice, "a later version has it", 1, "Art/die-corner", "EXCITING_SURPRISE", "COMMON")]
    public void Every_reward_has_a_picture_and_a_name_or_number(RewardType type, string id, int amount, string art, string name, string rarity)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        stage.Advance(1);
        // The amount is given both as quantity and as point, so a case holds whichever of the two
        // its kind goes by.
        var look = RewardRendererHelper.GetRenderValues(new(type, id, amount) { point = amount });
        // Text and token are joined, so a case covers either or both: "x2" and the chest's token,
        // or "2,500" alone. An id that isn't known still gets a general picture and name instead
        // of an error.
        Assert.Equal((art, name, rarity), (look.Art, look.Text + look.Token, look.Rarity));
    }

    /// <summary>
    /// The sign follows the number, and an operation without a sign gives an empty text rather than
    /// an exception.
    /// </summary>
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
        // The reset without a registration after it is what makes the album unavailable.
        VantorController.ResetInstance();
        const string pack = """{ "album": { "cardPack": { "id": "silver" }, "fallback": { "coins": 30 } } }""";
        var own = TokkaraPassReward.DeserializeBulk(JSONNode.Parse($$"""{ "coins": 10, "vantor": [{{pack}}, {{pack}}, { "album": { "cardPack": { "id": "gold" } } }] }"""));
        // 10 coins and two silver packs at 30 each make 70. The gold pack has no fallback, so it
        // goes without a trace.
        Assert.Equal(["coins 70"], RewardsResolver.MergeWithFallbackHandling(own).Select(Text));
        var parts = TokkaraPassReward.DeserializeBulk(JSONNode.Parse($$"""[{ "coins": 5, "cash": 2, "chest": "GOLD" }, { "coins": 1, "vantor": [{{pack}}] }]"""));
        // Parts are resolved too, but only kinds the feature itself has are added: 70 + 5 + 1 + 30
        // = 106. Cash and the chest in the parts are dropped.
        Assert.Equal(["coins 106"], RewardsResolver.MergeChildRewards(own, parts).Select(Text));
        // Also shows that the two calls above left the list as it was: still 10 coins and three
        // packs. Ids of one type are joined by commas, with repeats kept.
        Assert.Equal(new Dictionary<string, string> { ["coins"] = "10", ["albumCardPack"] = "silver,silver,gold" },
            TokkaraPassReward.GetTypeAndValueString(own));
    }
}
