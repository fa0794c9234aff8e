/*
 * Runs the season pass against documented answers of servers instead of a season made up for the
 * test. The first test reads the documents into the client's types and lists what those don't
 * keep. Others let the lobby load the documented season and compare its numbers, claims and
 * popups, or hand the controller a message directly to see what it changes. Tests that use the
 * season wait for its data first, because it arrives only some time after the lobby has begun.
 */
namespace Duzu.Tests;

public sealed class PassDocumentTests() : DocumentedLobby("Pass")
{
    private static TokkaraPassController Pass => TokkaraPassController.Instance;
    private static TokkaraPassData Season => Pass.TokkaraPassData!;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        // Goes through the documented answers to one path and names what is lost when each is read
        // as T. The pattern below then decides which losses are allowed: its first group must
        // stand at the start of the name, the other words may occur further inside.
        static IEnumerable<string> Of<T>(string path) where T : new() => Documents.Calls("Pass", path).Answers.SelectMany(Documents.Lost<T>);
        // Bets belong to all receipts and rewards to those who show them. The rest names what nobody here asks for: the level opens a
        // season, and its worth is what its tiers bring.
        Assert.All(
        [
            .. Of<TokkaraPassWithReceipt>("/user/tokkarapass/data"), .. Of<TokkaraPassWithRewardGrant>("/user/tokkarapass/rewardCollect"),
            .. Of<TokkaraPassWithReceipt>("/user/tokkarapass/skipTier"),
        ],
            lost => Assert.Matches(@"^(duzuBets|rewardsGrant|isChestReward|tokkaraPassReward|rewards|newRewards|chest)\b|autoUnlock|eventUnlocked|\.time\.|start_time|state$", lost));
        // The config has a list of its own, so a loss allowed here isn't thereby allowed in the
        // answers above.
        Assert.All(Documents.Lost<TokkaraPassConfig>(Documents.Read("Pass/extended.json")["tokkaraPassData"]["config"]),
            lost => Assert.Matches("buffer|promotion_timer|maximumTierSkip|start_time", lost));
    }

    [Fact]
    public void A_season_is_played_as_servers_tell_it()
    {
        DuzuCache.TokkaraPassFirstVist = true;
        Await(() => Pass.TokkaraPassData != null);
        Assert.Equal(("58", 6, 12, 70, 160), (Season.eventId, Season.CurrentMilestone, Season.LastTier, Season.StepAt(610).Points, Season.StepAt(610).Needed));
        // The prices fit together: 600 less 20 percent is 480. The time left is rounded to whole
        // hours, so that the moments the test has taken don't spoil the comparison with 20 days.
        Assert.Equal((4, ("₹480", "₹600", "20%"), TimeSpan.FromDays(20)),
            (Pass.NextTier, Pass.GetPriceForDiamondPass(), TimeSpan.FromHours(Math.Round((Season.endTime - Clock.UtcNow).TotalHours))));
        Assert.Equal((1800, "35/120"), (Season.TotalProgressPoints, $"{Season.dayProgress}/{Season.dayProgressLimit}"));
        PopupController.Instance.HideAllActivePopups();
        ActionShowPopup.Create(POPUPS.TOKKARA_PASS_POPUP).RunAction();
        play.Advance(6);
        // The next reward of the gold track is a longer line for chests.
        Pass.ClaimTokkaraPassPaidReward(4, play.Find("CollectButton")!.GetComponent<Button>()!, play.Find("CollectButton")!.Frame);
        // Tier 4 is the one that NextTier named above, so the claim follows the order of the
        // track.
        Await(() => Season.TokkaraPassRewardCollected == 4);
        Assert.Equal(3, UserController.Instance.User!.ChestQueue.maxChestQueueLen);
        Pass.skipTier(play.Find("CollectButton")!.GetComponent<Button>()!, 7, 27);
        // One tier on from the 6 asserted above. The cash is compared only after this wait, when
        // the answer has been taken in.
        Await(() => Season.CurrentMilestone == 7);
        Assert.Equal(110, UserController.Instance.User!.Cash);
        // Not every server signs what it gives for a friend's pass.
        unsigned = "/user/tokkarapass/claimFriendReward";
        var thanked = Pass.ClaimFriendReward("80114277", play.Find("CollectButton")!.GetComponent<Button>()!);
        Await(() => thanked.IsCompleted);
        Assert.True(thanked.Result);
        // Stands last, so that it covers the calls made by the steps above.
        Assert.Empty(Differences);
    }

    [Fact]
    public void Things_are_granted_in_either_spelling_and_a_name_that_shines_is_no_card()
    {
        // Takes one answer by its name from the further ones documented for the path, and reads
        // just the rewards in it.
        static DuzuRewards Granted(string answer) =>
            DuzuRewards.FromJson(Documents.Read("Pass/calls.json")["/user/tokkarapass/rewardCollect"]["more answers"][answer]["rewardsGrant"]);
        Assert.Equal([(TokkaraPassReward.RewardType.frame, "19")],
            Granted("gold, tier 5, the other form").GetRewards().Select(reward => (reward.type, reward.GetId())));
        var name = Granted("gold, tier 6: name in gold");
        Assert.Single(name.GetRewards());
        // It changes the object that it is given: the name in gold is counted as one reward before
        // and is gone after, so no card would be shown for it.
        new PassFeature().OnGranted(name);
        Assert.Empty(name.GetRewards());
    }

    /// <summary>Where there is a diamond pass, servers give nothing behind the last tier, unless they say so themselves.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Points_go_on_behind_the_last_tier_where_there_is_a_diamond_track(bool hasDiamonds)
    {
        Await(() => Pass.TokkaraPassData != null);
        (Season.isDiamondFeatureActive, Season.luckyDrop!.isUnlocked) = (hasDiamonds, false);
        // As many points as the whole season has lead to its last tier. The lucky drop was locked
        // just above, so where it is open afterwards, this message has opened it, and it does so
        // only with the diamond track.
        Pass.OnTaskProgress(new() { season = Season.eventId, milestone = Season.TotalProgressPoints, luckyDropMilestone = -1 });
        Assert.Equal((Season.LastTier, hasDiamonds), (Season.CurrentMilestone, Season.luckyDrop.isUnlocked));
        // Servers may say nothing but how far the next drop is.
        new PassFeature().OnTaskProgress(new() { tokkaraPass = new() { luckyDropMilestone = 17 } });
        Assert.Equal(17, Season.luckyDrop.progressPoints);
    }

    /// <summary>
    /// Hands the client a season that is still in promotion, as if a server had just told of it. No
    /// call is made.
    /// </summary>
    private static void Announce() =>
        Pass.SetTokkaraPassData(Records.Read<TokkaraPassData>(Documents.Read("Pass/calls.json")["/user/tokkarapass/data"]["more answers"]["in promotion"]["tokkaraPassData"]));

    [Fact]
    public void A_pass_shows_what_servers_say_it_is_worth_and_goes_with_its_season()
    {
        DuzuCache.TokkaraPassFirstVist = true;
        Await(() => Pass.TokkaraPassData != null);
        PopupController.Instance.HideAllActivePopups();
        ActionShowTokkaraPassPurchasePopup.Create("test", true).RunAction();
        play.Advance(1);
        // The first set holds the texts that must be there; others may be on the screen as well.
        Assert.Superset(new HashSet<string> { "27,000", "130" }, play.Texts.ToHashSet());
        Announce();
        // The popup was selling the pass of the season before, so it has to go as soon as other
        // data takes its place.
        Assert.False(PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_PURCHASE_POPUP));
    }

    [Fact]
    public void The_next_season_is_announced()
    {
        Await(() => Pass.TokkaraPassData != null);
        Announce();
        Await(() =>
        {
            // Whatever pops up in the lobby meanwhile is closed on each try, until the
            // announcement is there.
            PopupController.Instance.HideAllActivePopups();
            return play.Find("season_pass_promo") != null;
        });
        Assert.Null(play.Find("season_pass"));
        Assert.Contains("1d 23h", play.Texts);
    }

    /// <summary>Not every server tells after a game what it has brought.</summary>
    [Fact]
    public void Points_that_the_table_tells_count_at_once_and_the_receipts_word_is_the_last()
    {
        Await(() => Pass.TokkaraPassData != null);
        var before = Season.MilestoneProgress;
        Pass.AddTokkaraPassProg(100);
        // A hundred points at the table lift the player from tier 6 to 7 without any answer from
        // the server.
        Assert.Equal((before + 100, 7), (Season.MilestoneProgress, Season.CurrentMilestone));
        Pass.OnTaskProgress(new() { season = Season.eventId, milestone = before + 40, luckyDropMilestone = -1 });
        // The server's word replaces the count and isn't added to it, even if it is lower: 100
        // more becomes 40 more, and tier 7 becomes 6 again.
        Assert.Equal((before + 40, 6), (Season.MilestoneProgress, Season.CurrentMilestone));
        // The first tier is where everybody begins.
        Assert.True(Pass.TryGetMetaOfferProgressState(out var state));
        // The list starts with a target of 0, which makes it one longer than the number of the
        // last tier: 13 entries for 12.
        Assert.Equal((0, Season.LastTier + 1), (state.MilestoneTargets[0], state.MilestoneTargets.Count));
    }

    [Fact]
    public void Whose_pass_it_is_shines_at_once()
    {
        Await(() => Pass.TokkaraPassData != null);
        (Season.isPaidUser, NameInGoldController.Instance.Own) = (false, "");
        // Both values were cleared just before, so the gold comes from this call and not from the
        // login.
        Pass.OnActivated(new() { eventId = Season.eventId, isPaidUser = true });
        Assert.Equal("gold", NameInGoldController.Instance.Own);
    }
}
