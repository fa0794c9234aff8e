using Engine;

namespace Duzu.Tests;

public sealed class PassDocumentTests() : DocumentedLobby("Pass")
{
    private static TokkaraPassController Pass => TokkaraPassController.Instance;
    private static TokkaraPassData Season => Pass.TokkaraPassData!;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        static IEnumerable<string> Of<T>(string path) where T : new() => Documents.Calls("Pass", path).Answers.SelectMany(Documents.Lost<T>);
        // Bets belong to all receipts and rewards to those who show them. The rest names what nobody here asks for: the level opens a season, and its worth is what its tiers bring.
        Assert.All([.. Of<TokkaraPassWithReceipt>("/user/tokkarapass/data"), .. Of<TokkaraPassWithRewardGrant>("/user/tokkarapass/rewardCollect"), .. Of<TokkaraPassWithReceipt>("/user/tokkarapass/skipTier")],
            lost => Assert.Matches(@"^(duzuBets|rewardsGrant|isChestReward|tokkaraPassReward|rewards|newRewards|chest)\b|autoUnlock|eventUnlocked|\.time\.|start_time|state$", lost));
        Assert.All(Documents.Lost<TokkaraPassConfig>(Documents.Read("Pass/extended.json")["tokkaraPassData"]["config"]), lost => Assert.Matches("buffer|promotion_timer|maximumTierSkip|[rR]ewardMeta|start_time|friendRewardInfo.fragments", lost));
    }

    [Fact]
    public void A_season_is_played_as_servers_tell_it()
    {
        DuzuCache.TokkaraPassFirstVist = true;
        Await(() => Pass.TokkaraPassData != null);
        Assert.Equal(("58", 6, 12, 70, 160), (Season.eventId, Season.CurrentMilestone, Season.LastTier, Season.StepAt(610).Points, Season.StepAt(610).Needed));
        Assert.Equal((4, ("₹ 480", "₹600"), TimeSpan.FromDays(20)), (Pass.NextTier, Pass.GetPrice(SEASONREWARDS.DIAMOND), TimeSpan.FromHours(Math.Round((Season.endTime - Clock.UtcNow).TotalHours))));
        Assert.Equal((1800, "35/120"), (Season.TotalProgressPoints, $"{Season.dayProgress}/{Season.dayProgressLimit}"));
        PopupController.Instance.HideAllActivePopups();
        ActionShowPopup.Create(POPUPS.TOKKARA_PASS_POPUP).RunAction();
        play.Advance(6);
        // The next reward of the gold track is a longer line for chests.
        Pass.Collect(play.Find("CollectButton")!.GetComponent<Button>()!, play.Find("CollectButton")!.Frame, SEASONREWARDS.GOLD, 4);
        Await(() => Season.TokkaraPassRewardCollected == 4);
        Pass.SkipTier(play.Find("CollectButton")!.GetComponent<Button>()!, 27);
        Await(() => Season.CurrentMilestone == 7);
        Assert.Equal(110, UserController.Instance.User!.Cash);
        Assert.Empty(Differences);
    }
}
