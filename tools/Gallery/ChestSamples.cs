/*
 * Puts made-up chests, rewards and lessons into the views that show them. A sample names its
 * view's path in View, and Fill prepares that view. Where a popup needs the player's chests or the
 * shop's, Fill first calls SampleChests.Take, which stores them in the shared ChestController; the
 * other samples hand their data straight to a popup, a controller or objects found by name. A
 * popup that has to be initialized is so before OnPopupEnable, and where OnBack is called, it
 * comes last.
 */
namespace Gallery;

/// <summary>Chests in all their states.</summary>
internal static class SampleChests
{
    /// <summary>
    /// In milliseconds, like MillisecondsNow, to which it is added below. Products are reckoned as
    /// int, so 596 hours are the most that fit.
    /// </summary>
    private const int Hour = 3_600_000;

    public static void Take()
    {
        var now = Utils.MillisecondsNow();
        // The kinds come before the login, whose slots name them by chestType. The ads have the
        // key "2", the number that ChestSample gives its experiment, and only GOLD has a
        // reduction.
        ChestController.Instance.Take(new ChestConfiguration
        {
            victoryChest = new()
            {
                chests = [Kind("BRONZE", Hour / 2), Kind("SILVER", 2 * Hour), Kind("GOLD", 6 * Hour)],
                ads = new()
                {
                    ["2"] = new() { adLimit = 6, reductions = new() { ["GOLD"] = new() { timerReductionPerAd = Hour / 2, timerMargin = Hour / 4 } } },
                },
            },
            storeChest = new()
            {
                chests = [Sold("EMERALD"), Sold("RUBY"), Sold("DIAMOND")],
                paymentInfos = { ["cash"] = new() { ["EMERALD"] = 30, ["RUBY"] = 60, ["DIAMOND"] = 120 } },
            },
        });
        // Three states: SILVER's opensAt is reached, GOLD has 7,800,000 ms or 2 h 10 min of its 6
        // hours to go, and BRONZE has no opensAt. One reading of the clock serves both times.
        ChestController.Instance.Take(new ChestsLogin
        {
            unlockChestQueueData = new() { enabled = true, maxChestQueueLen = 1 }, chestAdsWatchedToday = 2,
            chestSlots = new()
            {
                ["1"] = new() { chestId = "1", chestType = "SILVER", opensAt = now },
                ["2"] = new() { chestId = "2", chestType = "GOLD", opensAt = now + 2 * Hour + 600_000 },
                ["3"] = new() { chestId = "3", chestType = "BRONZE" },
            },
        });
    }

    /// <summary>
    /// Starts from a new Kind without waiting time, whose cashRange and chances stay. paymentInfo
    /// leads from "cash" to the type, which is also the key of the price in the configuration: 30
    /// for EMERALD.
    /// </summary>
    private static ChestInfo Sold(string type)
    {
        var chest = Kind(type, 0);
        chest.always = JSONNode.Parse("""
            { "vantor": [{ "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 100 } } }],
              "fragments": { "reward": { "grantedFragmentsByRarity": { "COMMON": 6, "RARE": 6, "EPIC": 4 } } } }
            """);
        (chest.chestName, chest.coinRange, chest.purchaseProperties) = (type, [1500, 2500], new() { paymentInfo = { ["cash"] = type } });
        return chest;
    }

    /// <summary>
    /// Parses its JSON anew for each chest, so Sold can replace a part without touching another
    /// one. The chances add up to 47.5 (30 + 12 + 5 + .5), so they aren't shares of 100.
    /// </summary>
    private static ChestInfo Kind(string type, long time) => new()
    {
        chestType = type, timeToUnlock = time, cashToUnlockPerHour = 4, coinRange = [700, 1300], cashRange = [5, 9],
        always = JSONNode.Parse("""{ "fragments": { "reward": { "grantedFragmentsByRarity": { "RARE": 4, "EPIC": 2 } } } }"""),
        perhaps =
        [
            new() { percent = 30, reward = JSONNode.Parse("""{ "fragments": { "reward": { "grantedFragmentsByRarity": { "EPIC": 4 } } } }""") },
            .. new[] { (12, "COMMON"), (5, "RARE"), (.5, "EPIC") }.Select(odds => new ChestChance
            {
                percent = odds.Item1, reward = JSONNode.Parse($$"""{ "surprise": { "rarity": "{{odds.Item2}}" } }"""),
            }),
        ],
    };
}

internal sealed class ChestSlotsSample : ISample
{
    public string View => "Widgets/ChestSlots";
    public void Fill(SceneObject view) => SampleChests.Take();
}

internal sealed class ChestSample : ISample
{
    public string View => "Popups/Lobby/ChestAndCollections/ChestPopup";
    public void Fill(SceneObject view)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CHEST_FRAGMENT_ADS, 2);
        SampleChests.Take();
        var popup = view.GetComponent<ChestPopup>()!;
        // Slot "2" holds the GOLD chest, which is still counting and whose type has a reduction by
        // ads.
        popup.InitializePopup("2");
        popup.OnPopupEnable();
    }
}

internal sealed class SoldChestSample : ISample
{
    public string View => "Gallery/More/SoldChest";

    public void Fill(SceneObject view)
    {
        SampleChests.Take();
        var popup = view.GetComponentInChildren<ChestPopup>(true)!;
        // Looks the chest up by its type among those that Take has just stored, so Take must come
        // first. The popup gets the chest itself here, not a slot's id.
        popup.InitializePopup(ChestController.Instance.GetChestInfo("EMERALD")!, feature: ConstantsDuzu.CHEST_FEATURE_ID_STORE);
        popup.OnPopupEnable();
    }
}

internal sealed class ChestPacksSample : ISample
{
    public string View => "Popups/Lobby/ChestAndCollections/ChestAlbumDropInfoPopup";
    /// <summary>
    /// The packs' odds add up to the probability: 25 + 12.5 + 2.5 = 40. Change them together.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<ChestAlbumDropInfoPopup>()!.Initialize(new()
    {
        probability = 40, weightedRewards = [.. new[] { (25, "BRONZE"), (12.5, "SILVER"), (2.5, "GOLD") }.Select(pack => new ChestChance
        {
            percent = pack.Item1,
            reward = JSONNode.Parse($$$"""{ "vantor": [{ "album": { "cardPack": { "id": "{{{pack.Item2}}}" } } }] }"""),
        })],
    });
}

internal sealed class OpeningSample : ISample
{
    public string View => "Popups/Lobby/ChestAndCollections/ChestAndCollectionRewardsPopup";
    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<ChestRewardPopup>()!;
        // Fragments are keyed by sort, then by id, with the count as the value: 4 pieces of dice
        // 13, 2 of frame 8. The whole dice 20 goes into assets instead.
        popup.InitializePopup(new() { chestType = "GOLD" }, new()
        {
            coins = 2400, cash = 12, fragments = new() { ["dice"] = new() { ["13"] = 4 }, ["frame"] = new() { ["8"] = 2 } },
            assets = new() { ["dice"] = new() { assetId = [20] } },
            mysteryItem = new() { cost = 6, rarity = "RARE", fragments = new() { ["dice"] = new() { ["12"] = 3 } } },
        }, null, "", 0, static () => { });
        popup.OnPopupEnable();
    }
}

/// <summary>All that was in a chest from the shop.</summary>
internal sealed class EmptiedChestSample : ISample
{
    public string View => "Gallery/More/EmptiedChest";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponentInChildren<ChestRewardPopup>(true)!;
        // Has 15 pieces of four things (4 + 6 + 2 + 3) but no mysteryItem, which is what sets it
        // apart from ChestOfferSample, where the calls are the same.
        popup.InitializePopup(new() { chestType = "DIAMOND" }, new()
        {
            coins = 2400, cash = 12, fragments = new() { ["dice"] = new() { ["13"] = 4, ["12"] = 6 }, ["frame"] = new() { ["8"] = 2 }, ["pawn"] = new() { ["13"] = 3 } },
        }, null, "", 0, static () => { });
        popup.OnPopupEnable();
        popup.OnBack();
    }
}

/// <summary>A player who is in a hurry is first asked whether they want more.</summary>
internal sealed class ChestOfferSample : ISample
{
    public string View => "Gallery/More/ChestOffer";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponentInChildren<ChestRewardPopup>(true)!;
        popup.InitializePopup(new() { chestType = "GOLD" }, new()
        {
            coins = 2400, fragments = new() { ["dice"] = new() { ["13"] = 4 } }, mysteryItem = new() { cost = 6, rarity = "RARE", fragments = new() { ["dice"] = new() { ["12"] = 3 } } },
        }, null, "", 0, static () => { });
        popup.OnPopupEnable();
        // Plays the part of the player in a hurry, so the popup has to be enabled by then. The
        // offer is the mysteryItem above.
        popup.OnBack();
    }
}

internal sealed class LuckyChestSample : ISample
{
    public string View => "Popups/Lobby/LuckyChestPopup";

    public void Fill(SceneObject view)
    {
        // Needs a signed-in user, whose own data is changed. An inbox entry has five fields
        // between bars; the last is empty in the second entry, so both cases occur.
        var user = UserController.Instance.User!;
        (user.userData_.chest_name, user.userData_.inbox_virals) = ("lucky", ["pid_7|4_1|0|1|Clover", "1234|4_2|0|1|"]);
        ViralController.Instance.SetViralData(new() { luckyCards = [1, 0, 0], luckyUserMeta = new() { maxOpenPerDay = 3, dayOpenProgress = 1 } });
        view.GetComponent<LuckyChestPopup>()!.OnPopupEnable();
    }
}

/// <summary>The lesson about chests. What it lights isn't there in the gallery.</summary>
internal sealed class FirstChestSample : ISample
{
    public string View => "Popups/Lobby/ChestFTUE";

    public void Fill(SceneObject view)
    {
        view.FindDeep("Explanation")!.GetComponent<Label>()!.UpdateTokenAndRefresh("CHEST_LESSON_UNLOCK");
        // With nothing lit to point at, the hand gets a fixed place.
        view.FindDeep("Hand")!.Frame.LocalPosition = new(0, -400);
    }
}

/// <summary>The lesson about pieces. Its hand points at "Items", which isn't there in the gallery.</summary>
internal sealed class WholeThingSample : ISample
{
    public string View => "Popups/Lobby/FragmentTutorial";

    public void Fill(SceneObject view)
    {
        // The name below is plain text and doesn't follow when the id "13" is changed here.
        view.FindDeep("Thing")!.GetComponent<GenericRewardIconCard>()!.SetReward(new(TokkaraPassReward.RewardType.dice, "13", 1));
        view.FindDeep("AssetName")!.GetComponent<Label>()!.Text = "Cactus";
        view.FindDeep("FtueInventoryAlert")!.Frame.LocalPosition = new(0, -400);
    }
}
