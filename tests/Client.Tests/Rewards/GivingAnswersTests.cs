/*
 * Plays documented answers to the client and checks that the purse grows by just the money they
 * tell of. The constructor starts a local server that looks up its reply by the path of the
 * request, and points the client at it. Expect puts a new user in place, stores one document under
 * a new path, calls that path and steps the stage until the call has ended. It doesn't throw on a
 * wrong sum but adds a line to a shared list, so a test has to check that list after its last
 * call.
 */
using System.Collections.Concurrent;
using Vantor;

namespace Duzu.Tests;

/// <summary>All documented answers that give money, from a server that says nothing beside them.</summary>
public sealed class GivingAnswersTests : ClientWorld
{
    /// <summary>
    /// What the player has before the call. It has to be more than an answer can take: 48250 coins
    /// less the 20000 of the dice jackpot leave 28250.
    /// </summary>
    private static readonly Money Owned = new(48250, 137, 2640);

    /// <summary>
    /// Keyed by the path that is called. The test writes to it and the server's handler reads from
    /// it, hence the concurrent kind.
    /// </summary>
    private readonly ConcurrentDictionary<string, JSONNode> answers_ = new();
    private readonly LoopbackServer server_;
    /// <summary>
    /// Mismatches are kept here, so one run tells of all wrong answers instead of the first.
    /// </summary>
    private readonly List<string> wrong_ = [];

    public GivingAnswersTests()
    {
        server_ = new(context =>
        {
            // The payload is a text that holds JSON, not a nested object: the answer is written
            // out first, and then once more as a part of the envelope.
            var envelope = JSONNode.Object();
            (envelope["returnCode"], envelope["h"], envelope["payload"]) = (0, "1", answers_[context.Request.Url!.AbsolutePath].ToString());
            LoopbackServer.Write(context, envelope.ToString());
            return Task.CompletedTask;
        });
        SetServer(server_.Url);
        stage.Step(0);
    }

    public override void Dispose()
    {
        // The base was constructed first, so it goes last.
        server_.Dispose();
        base.Dispose();
    }

    /// <param name="path">"FreeCoins/user/claim": the documents' folder, and what is asked.</param>
    /// <param name="coins">What the answer says that the player has more.</param>
    /// <param name="cash">The cash that it says they have more.</param>
    /// <param name="xp">The experience that it says they have more.</param>
    /// <param name="which">The number of the answer, of several.</param>
    /// <param name="retell">Says the same in another way.</param>
    private void Expect<T>(string path, long coins, long cash = 0, long xp = 0, int which = 0, Action<JSONNode>? retell = null) where T : class, new()
    {
        // Each call starts from the same sums with a new user, so what an earlier answer gave
        // can't add to this one.
        var user = new UserModel { accessToken = "secret", Coins = Owned.Coins, Cash = Owned.Cash, Xp = Owned.Xp };
        // What is held back until it's seen belongs to the player before.
        user.userData_.pid = $"{answers_.Count}";
        UserController.Instance.SetCurrentUser(user);
        // The path is cut at its first slash, which stays with the second part:
        // "FreeCoins/user/bustRecovery/claimFreeCoins" becomes "FreeCoins" and
        // "/user/bustRecovery/claimFreeCoins". A path without a slash would throw here.
        var (folder, asked) = (path[..path.IndexOf('/')], path[path.IndexOf('/')..]);
        // The client calls "/0", "/1" and so on instead of the documented path, so several answers
        // to one request don't replace each other. The number is taken before the answer is added,
        // and is the same as the player's pid.
        var called = $"/{answers_.Count}";
        // A number beyond the last answer gives null, which is noted as a mismatch, and the calls
        // after it still run.
        if (Documents.Calls(folder, asked).Answers.ElementAtOrDefault(which) is not { } said)
        {
            wrong_.Add($"{path} {which}: no such document");
            return;
        }
        // This changes the document in place, so it has to come before the call that serves it.
        retell?.Invoke(said);
        answers_[called] = said;
        // T is the type that the client reads the answer as. The call isn't awaited, since the
        // stage has to be stepped while it runs.
        var answer = Server.Call<T>(called);
        // The short sleep leaves time for the server, and the step lets a sixtieth of a second
        // pass on the stage. A call that fails is completed too; it shows up below as money that
        // hasn't come.
        LoopbackServer.Await(stage, () =>
        {
            Thread.Sleep(1);
            stage.Step(1 / 60.0);
            return answer.IsCompleted;
        });
        // Coins, cash and experience are compared together, so a sum that the caller leaves at
        // zero is checked too: an answer expected to give 1500 coins is wrong if it also adds
        // cash.
        var gained = UserController.Instance.Purse.Owned - Owned;
        if (gained != new Money(coins, cash, xp)) wrong_.Add($"{path} {which}: {gained}");
    }

    [Fact]
    public void The_purse_has_what_the_answer_says()
    {
        Expect<AchievementAPIResponse>("Achievements/user/collectAchievementReward", 1500, 4, 45);
        Expect<AchievementAPIResponse>("Achievements/user/collectAchievementReward", 2000, 5, 590, which: 1);
        Expect<AdsMileStoneRewardResponse>("AdsMilestone/user/adsMilestone/collectChest", 640, 4);
        Expect<CashTreasureTrailRewardResponse>("CashTreasureTrail/user/cashTreasureTrail/GrantPointsOnPurchase", 1200, xp: 15);
        Expect<ChestOpenResponse>("Chests/user/openChest", 640, 4);
        Expect<CollectionEventRewardClaimResponse>("CollectionEvent/user/collectible/claim", 1400);
        Expect<CollectionEventRewardClaimResponse>("CollectionEvent/user/collectible/claim", 0, 30, which: 1);
        Expect<CollectionEventRewardClaimResponse>("CollectionEvent/user/collectible/claimuncollected", 1450, 31);
        Expect<XPromoClaimRewardResponse>("CrossPromotion/user/xpromo/claimQuest", 6000);
        Expect<XPromoClaimRewardResponse>("CrossPromotion/user/pvidreward", 0, 40);
        Expect<DailyChallengeTaskReward>("DailyChallenge/user/collectDailyChallengeTaskReward", 300);
        Expect<DailyChallengeTaskReward>("DailyChallenge/user/collectDailyChallengeTaskReward", 420, 1, which: 1);
        Expect<MilestoneReward>("DailyChallenge/user/collectDailyChallengeMilestone", 3700, 10);
        // The one answer here that takes coins: 48250 become 28250, while cash goes from 137 to
        // 151.
        Expect<DiceJackpotResponse>("DiceJackpot/user/diceJackpotRollUpdate", -20000, 14);
        Expect<NewPlayerFreeCoinGrantResponse>("FreeCoins/user/newPlayerFreeCoin/claimFreeCoins", 1500);
        Expect<BustRecoveryGrantResponse>("FreeCoins/user/bustRecovery/claimFreeCoins", 1000);
        Expect<SyncResponse>("Friends/user/friends/sync", 1250, 35);
        Expect<GlobalRewardGrantResponse>("GlobalLeaderboard/user/leaderboard/grantReward", 3640, 4);
        Expect<LobbyInteractableRewardResponse>("Lobby/user/interactableItems", 250, 1);
        Expect<EventHubChestReward>("Lobby/user/eventHubChest", 400, 3);
        Expect<InstallRewardGrantResponse>("Lobby/user/conversionData", 2000, 15);
        Expect<LoginAccountResponse>("Login/user/loginAccount/link", 1750, 6);
        Expect<SnapPortResponse>("Login/user/portSnapUser", 3400, 12);
        Expect<CollectedSpin>("LuckySpinner/user/onCollectLuckySpinnerReward", 640, 4);
        Expect<CollectedSpin>("LuckySpinner/user/onCollectLuckySpinnerReward", 500, which: 2);
        Expect<MiniEventsWithReceipt>("MiniEvent/user/collectMiniEventsMilestoneReward", 800, which: 1);
        Expect<MiniEventsWithReceipt>("MiniEvent/user/collectMiniEventsMilestoneReward", 14000, 25, which: 2);
        Expect<UncollectedRewardWithReceipt>("MiniEvent/user/collectMiniEventsUncollectedReward", 650, 4);
        Expect<LapserRewardClaimResponse>("Notifications/user/collectLapserNotifReward", 3140, 19);
        Expect<LadderSaleRewardResponse>("Offers/user/ladderSale/rewardCollect", 2300);
        Expect<LadderSaleRewardResponse>("Offers/user/starterLadderSale/rewardCollect", 0, 9);
        Expect<TokkaraPassFriendRewardResponse>("Pass/user/tokkarapass/claimFriendReward", 350, 7);
        Expect<TokkaraPassWithRewardGrant>("Pass/user/tokkarapass/rewardCollect", 640, 4, which: 1);
        Expect<TokkaraPassWithRewardGrant>("Pass/user/tokkarapass/rewardCollect", 700, which: 2);
        Expect<TokkaraPassWithRewardGrant>("Pass/user/tokkarapass/rewardCollect", 0, xp: 20, which: 16);
        Expect<QuestAPIResponse>("Quests/user/collectQuestEndReward", 5020, 21);
        Expect<EarnChipsResponse>("Referral/earn/chips", 500, 5);
        Expect<ReferralResponse>("Referral/user/70415523/referrals/unCollectedRewards", 1200, 20);
        Expect<UserGrantRewardResponse>("Referral/user/grantReward", 2600, 35);
        Expect<GenericRewardGrantResponse>("Referral/user/vantor/grantReward", 1800, 10);
        Expect<GenericRewardGrantResponse>("Referral/user/vantor/store/orbstore/onPurchase", 0, 250);
        // The same answer with its cash directly under the data instead of in the rewards' own
        // part. It must give the same 250. The value is copied up before the part that held it is
        // removed.
        Expect<GenericRewardGrantResponse>("Referral/user/vantor/store/orbstore/onPurchase", 0, 250, retell: said =>
        {
            said["data"]["cash"] = said["data"]["rewardsResponse"]["cash"];
            said["data"].Remove("rewardsResponse");
        });
        Expect<StoreRewardClaimResponse>("Store/user/claimDailyStoreRewards", 1200, 2);
        Expect<StoreRewardClaimResponse>("Store/user/claimDailyStoreRewards", 500, which: 1);
        Expect<GemsDropClaimResult>("Subscriptions/user/gemsdrop/claimreward", 0, 12);
        Expect<GlobalRewardGrantResponse>("Tournaments/user/zederu/claim", 4500, 12);
        Expect<VantorResponse>("Album/user/vantor/grantReward", 1100, 12);
        // The same answer with its content under another key. The sums must not change with the
        // name.
        Expect<VantorResponse>("Album/user/vantor/grantReward", 1100, 12, retell: said =>
        {
            said["PD"] = said["data"];
            said.Remove("data");
        });
        // The words in brackets belong to the name that is looked up; they pass through unchanged,
        // as just the first slash divides the path.
        Expect<VantorResponse>("Puzzle/user/vantor/grantReward (puzzle)", 730, 6);
        Expect<VantorResponse>("Race/user/vantor/grantReward", 6400, 44);
        Expect<VantorResponse>("WinStreak/user/vantor/grantReward", 850, 5);
        Expect<TeamRewardAnswer>("CoOp/user/vantor/grantReward", 3300, 20);
        // This has to stay after the last Expect, as a mismatch fails nothing until the list is
        // looked at.
        Assert.True(wrong_.Count == 0, string.Join("\n", wrong_));
    }

    [Fact]
    public void What_is_paid_for_comes_whole()
    {
        // The braces are plain text, part of the documented name, and nothing is filled in. The
        // numbers of the answers below have gaps, so they count the documents' answers and not
        // these lines.
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 76500);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 1300, 258, which: 1);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 12000, which: 2);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 50000, 120, which: 3);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 42000, which: 5);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 2350, which: 9);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 0, 11, which: 10);
        // All three sums change at once: 48250 to 49600 coins, 137 to 230 cash and 2640 to 2661
        // experience.
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 1350, 93, 21, which: 11);
        Expect<FinishPurchaseResponse>("Payments/purchase/{pid}/finish", 0, 90, which: 12);
        // What is asked is the same as above, and the folder alone tells these documents apart.
        Expect<FinishPurchaseResponse>("Bundles/purchase/{pid}/finish", 20210, 61);
        Expect<FinishPurchaseResponse>("CashTreasureTrail/purchase/{pid}/finish", 1300, 8);
        Expect<FinishPurchaseResponse>("FreeCoins/purchase/{pid}/finish", 3820, 36);
        Expect<FinishPurchaseResponse>("Offers/purchase/{pid}/finish", 9000);
        Expect<FinishPurchaseResponse>("Offers/purchase/{pid}/finish", 3100, which: 1);
        Assert.True(wrong_.Count == 0, string.Join("\n", wrong_));
    }
}
