/*
 * Builds one season of the pass and shows its popups, its lobby button and its reward messages in
 * different states. SampleSeason.Take signs the player in, sets the experiment and loads a season
 * written as JSON into TokkaraPassController. Each sample calls it first, then changes the loaded
 * season where its state differs, and only then starts the view's component, which would otherwise
 * open on the unchanged season.
 */
namespace Gallery;

/// <summary>A season that is under way, with the gold pass.</summary>
internal static class SampleSeason
{
    /// <summary>
    /// Day is in milliseconds and an int, which holds at most 24 days. The season's end is
    /// therefore multiplied as 18L, so a longer season wouldn't overflow.
    /// </summary>
    private const int Tiers = 30, Day = 86_400_000;

    /// <summary>
    /// Tiers and lucky drops refer to these nine entries by number, counted from 1, so inserting or
    /// moving an entry changes what the tiers give.
    /// </summary>
    private static readonly string[] rewards_ =
    [
        """{ "coins": 800 }""", """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }""",
        """{ "boosters": { "reward": { "2": { "quantity": 3 } } } }""",
        """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 5 } } } }""",
        """{ "perk": { "perks": [0] } }""", """{ "assets": { "reward": { "dice": { "id": ["24"] } } } }""",
        """{ "assets": { "reward": { "trail": { "id": ["1"] } } } }""", """{ "assets": { "reward": { "frame": { "id": ["9"] } } } }""",
        """{ "chests": { "reward": { "RUBY": { "count": 2 } } } }""",
    ];

    /// <summary>
    /// Reads a new record on each call, so what one sample changes in its season doesn't reach the
    /// next.
    /// </summary>
    public static void Take()
    {
        SamplePlayer.SignIn();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_TOKKARA_PASS, 2);
        // Each tier takes three neighbouring rewards, one for each of its lists, and the pattern
        // repeats every three tiers. Tier 1 gets 4, 5 and 6, tier 2 gets 7, 8 and 9, and tier 3
        // gets 1, 2 and 3.
        var tiers = string.Join(",", Enumerable.Range(1, Tiers).Select(tier => $$"""
            "{{tier}}": { "tasksPointsRequired": 500, "tierSkipPurchaseAmount": 25, "rewards": [{{tier % 3 * 3 + 1}}], "tokkaraPassRewards": [{{tier % 3 * 3 + 2}}],
            "diamondPassRewards": [{{tier % 3 * 3 + 3}}] }
            """));
        // In this literal double braces are the holes and single ones belong to the JSON. At 500
        // points a tier, a PP of 3820 makes seven full tiers and 320 over. The variant's key, 2,
        // is the number given to the experiment above.
        TokkaraPassController.Instance.SetTokkaraPassData(Records.Read<TokkaraPassData>($$"""
            { "EID": "1", "state": "3", "time": { "end_time": {{18L * Day}} }, "IPU": true, "NIG": true, "IDA": true, "PP": 3820, "FTPro": 6, "PTPro": 5, "DP": 320, "discount": "20",
              "luckyDrop": { "isUnlocked": false, "progressPoints": 0, "left": 10 },
              "config": { "version": 1, "data": { "1": { "unlock_level": 1, "rewards": [{{string.Join(",", rewards_)}}], "variants": { "2": {
                "tiers": { "0": {}, {{tiers}} }, "dayProgressLimit": 1000, "friendRewardInfo": { "coins": 1000, "cash": 15 }, "milestone": [5, 10, 15, 20, 25, 30],
                "theme": { "themeName": "SEASON_LANTERN_NIGHTS", "bundle": "season-lantern-nights" },
                "tasks": [{ "id": "WIN_GAME_TOKEN", "name": "WIN_GAME_TOKEN", "point": 50 }, { "id": "PLAY_GAME_TOKEN", "name": "PLAY_GAME_TOKEN", "point": 20 },
                { "id": "REACH_HOME_TOKEN", "name": "REACH_HOME_TOKEN", "point": 10 }, { "id": "KILL_PAWN_TOKEN", "name": "KILL_PAWN_TOKEN", "point": 10 },
                { "id": "USE_POWER_TOKEN", "name": "USE_POWER_TOKEN", "point": 5 }, { "id": "ROLL_SIX_TOKEN", "name": "ROLL_SIX_TOKEN", "point": 2 }],
                "luckyDrop": { "rewards": [2], "pointsRequiredPerDrop": 300, "dropCount": 10 },
                "diamondPrice": { "goldInfo": { "pkgId": "gold", "amount": [399, 4.99], "discounts": { "20": { "pkgId": "less_gold", "offerPercent": 20, "amount": [319, 3.99] } } },
                "diamondInfo": { "pkgId": "diamond", "amount": [799, 9.99] },
                "diamondWithGoldPurchasedInfo": { "pkgId": "more", "amount": [399, 4.99], "discounts": { "20": { "pkgId": "less", "offerPercent": 20, "amount": [319, 3.99] } } } } } } } } } }
            """));
    }
}

internal sealed class PassSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/TokkaraPassPopup";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        // Set on each run, so the popup opens the same way whatever the cache held before.
        DuzuCache.TokkaraPassFirstVist = true;
        view.GetComponent<TokkaraPassEventPopup>()!.OnPopupEnable();
    }
}

/// <summary>The end of a season: behind the last tier there are lucky drops.</summary>
internal sealed class SeasonEndSample : ISample
{
    public string View => "Gallery/More/SeasonEnd";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        DuzuCache.TokkaraPassFirstVist = true;
        var season = TokkaraPassController.Instance.TokkaraPassData!;
        // Both tracks count as collected up to the last tier, which leaves only the lucky drops to
        // collect.
        season.FreeRewardCollected = season.TokkaraPassRewardCollected = season.LastTier;
        season.luckyDrop!.isUnlocked = true;
        // The progress goes in through PassFeature, as a task result, and not straight into the
        // fields. With 300 points a drop, 640 makes two drops and 40 points towards the third.
        new PassFeature().OnTaskProgress(new() { tokkaraPass = new() { milestone = season.TotalProgressPoints, luckyDropMilestone = 640 } });
        // Equal to the total, so the popup finds no gain between the old points and the new ones.
        TokkaraPassController.Instance.oldProgressPoints = season.TotalProgressPoints;
        // The popup lies somewhere inside this view and not at its root, and the search includes
        // inactive objects.
        view.GetComponentInChildren<TokkaraPassEventPopup>(true)!.OnPopupEnable();
    }
}

internal sealed class PassButtonSample : ISample
{
    public string View => "Widgets/TokkaraPassLobbyButton";

    /// <summary>
    /// Both anchors go to the middle and the size is fixed, so the button keeps 1184 by 152
    /// whatever its parent measures.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        (view.Frame.AnchorMin, view.Frame.AnchorMax, view.Frame.Size) = (new(.5f), new(.5f), new(1184, 152));
        view.GetComponent<TokkaraPassLobbyButton>()!.Show(LobbyEntries.Find("season_pass"));
    }
}

internal sealed class PassInfoSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/TokkaraPassInfoPopup";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        view.GetComponent<TokkaraPassInfoPopup>()!.OnPopupEnable();
    }
}

internal sealed class PassSkipSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/TokkaraPassSkipTierPopup";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        view.GetComponent<TokkaraPassSkipTierPopup>()!.OnPopupEnable();
    }
}

/// <summary>The diamond pass, for a player who has none yet: it brings the gold one's rewards, too.</summary>
internal sealed class PassPurchaseSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/TokkaraPassPurchasePopup";

    /// <summary>
    /// Take loads a season with the gold pass, so its paid marks are cleared before the popup
    /// initializes and reads them. SetCalledFrom has to come before that, too.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        var season = TokkaraPassController.Instance.TokkaraPassData!;
        (season.isPaidUser, season.nameInGold) = (false, false);
        var popup = view.GetComponent<TokkaraPassPurchasePopup>()!;
        popup.SetCalledFrom(true, "gallery");
        popup.OnPopupInitialize();
    }
}

internal sealed class PassChoiceSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/DiamondPassPurchasePopup";

    /// <summary>
    /// Clears the gold pass as PassPurchaseSample does, so that the choice is offered to a player
    /// who has neither pass.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        var season = TokkaraPassController.Instance.TokkaraPassData!;
        (season.isPaidUser, season.nameInGold) = (false, false);
        view.GetComponent<DiamondPassPurchasePopup>()!.OnPopupInitialize();
    }
}

internal sealed class PassValueSample : ISample
{
    public string View => "Popups/Lobby/DiamondPassValuePopup";

    /// <summary>
    /// This view is driven by GoldPassValuePopup, like the one in OnlyPassValueSample; here the
    /// season keeps the diamond pass that Take gave it.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        view.GetComponent<GoldPassValuePopup>()!.Init();
    }
}

internal sealed class OnlyPassValueSample : ISample
{
    public string View => "Popups/Lobby/GoldPassValuePopup";

    /// <summary>
    /// Turns the season into one with a gold pass only. The season's JSON has prices just under
    /// diamondPrice, so the gold entry from there is put where the single pass has its price.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        var season = TokkaraPassController.Instance.TokkaraPassData!;
        (season.isDiamondFeatureActive, season.isPaidUser, season.tokkaraPassPriceInfo) = (false, false, season.diamondPassPriceInfo.goldInfo);
        view.GetComponent<GoldPassValuePopup>()!.Init();
    }
}

/// <summary>
/// The pass name goes into the view's path, so it must be spelt as in the view's name. Both views
/// carry the same component.
/// </summary>
internal abstract class FriendRewardSample(string pass) : ISample
{
    public string View => $"Popups/Lobby/{pass}PassFriendRewardPopup";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        view.GetComponent<GoldPassFriendRewardPopup>()!.Init(new() { Pid = "7", Name = "Clover" });
    }
}

internal sealed class FriendsGoldPass() : FriendRewardSample("Gold");
internal sealed class FriendsDiamondPass() : FriendRewardSample("Diamond");

internal sealed class NewSeasonSample : ISample
{
    public string View => "Popups/Lobby/GoldPassNewSeasonPopup";

    public void Fill(SceneObject view)
    {
        SampleSeason.Take();
        view.GetComponent<GoldPassNewSeasonPopup>()!.OnPopupEnable();
    }
}
