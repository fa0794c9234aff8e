/*
 * Feeds the quest controller with documented server answers and with hand-written parts of them,
 * and checks what it makes of both. The base class is given the name "Quests", under which the
 * answers are kept; ids such as 214 for the quest and 331 for a task belong to them. Some tests
 * act through popups, others hand a parsed QuestPart or purchase straight to the code that takes
 * it in. The state lives in QuestController.Instance, so the steps within a test build on one
 * another.
 */
namespace Duzu.Tests;

public sealed class QuestDocumentTests() : DocumentedLobby("Quests")
{
    private static QuestController Quests => QuestController.Instance;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        // A field counts as lost only if neither QuestAPIResponse nor QuestPart reads it, hence
        // the intersection below. Whatever remains has to begin with one of the names in the
        // pattern, so a new field that nothing reads fails here.
        var paths = Documents.Read("Quests/calls.json").Entries.Select(call => call.Key)
            .Where(path => path.StartsWith("/user/", StringComparison.Ordinal) && path != "/user/refreshRewardsConfig");
        // Bets belong to all receipts, things and medals to their features, and a state that is told by its name is read all the same.
        Assert.All([.. paths.SelectMany(path => Documents.Calls("Quests", path).Answers)
            .SelectMany(answer => Documents.Lost<QuestAPIResponse>(answer).Intersect(Documents.Lost<QuestPart>(answer)))],
            (string lost) => Assert.Matches("^(duzuBets|rewardObj|chest|questInventory|achievement|starterQuest.state)", lost));
    }

    /// <summary>
    /// Takes the purchase answer at the given index and runs it through the login step first and
    /// the quest feature second, so a test sees the state after both.
    /// </summary>
    private static void Buy(int answer)
    {
        var bought = new PurchaseResult();
        bought.Deserialize(Documents.Calls("Quests", "/purchase/{pid}/finish").Answers.ElementAt(answer)["result"]);
        LoginSteps.Purchased.Run(bought);
        new QuestFeature().OnPurchaseSeen(bought);
    }

    [Fact]
    public void What_a_purchase_says_of_the_quest_holds()
    {
        // The first answer brings the pass and moves task 331 to 6 of 8; the second finishes what
        // was left in the third milestone.
        Buy(0);
        Assert.Equal((true, 6), (Quests.HasOwnedEventPass, Quests.GetEventData().Milestones[2].TasksData[0].Progress));
        Buy(1);
        Assert.True(Quests.GetEventData().Milestones[2].HasCompletedAllTasks);
    }

    [Fact]
    public void The_store_sells_the_pass_and_explains_it()
    {
        // Closing one popup can let the next in line appear, so it is done three times with two
        // seconds after each.
        for (var i = 0; i < 3; i++, stage.Advance(2)) PopupController.Instance.HideAllActivePopups();
        ActionShowStore.Create("event_pass").RunAction();
        stage.Advance(2);
        play.KeepPicture("pass");
        play.Tap(PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentInChildren<BuyPopupEventPassCard>()!.Object.FindDeep("InfoButton")!);
        stage.Advance(1);
        Assert.True(PopupController.Instance.IsActive(POPUPS.EVENT_PASS_INFO_POPUP));
    }

    [Fact]
    public void A_player_may_have_fewer_tasks_than_others_and_other_rewards_later()
    {
        static QuestPart Told(string json) => Engine.Records.Read<QuestPart>(Engine.JSONNode.Parse(json));
        // Progress is told per quest, milestone and task. The third milestone names 331 with 8 of
        // 8 and 333 with 7 of 7 but not 332, so this player has two tasks there and both are done.
        Quests.updateEventDataWithRewards(Told("""{ "eventData": { "214": { "1": { "311": 3, "312": 5 }, "2": { "321": 6000 }, "3": { "331": 8, "333": 7 } } } }"""));
        Assert.Equal((2, true), (Quests.GetEventData().Milestones[2].TasksData.Count, Quests.GetEventData().Milestones[2].HasCompletedAllTasks));
        // Empty maps are no news.
        Quests.updateEventDataWithRewards(Told("""
            { "eventData": {}, "newQuestRewards": {}, "premiumRewards": {}, "questSkipObj": {},
              "starterQuest": { "state": "completed", "eventId": "214" }, "eventPass": { "currentOwnedTier": "0" } }
            """));
        // The empty maps leave quest 214 in place, while the starter mark is taken over. A told
        // tier of 0 is reported as 1.
        Assert.Equal(("214", true, true, "1"),
            (Quests.GetEventId(), Quests.CanBuyEventPass, Quests.IsCurrentEventStarterQuest, Quests.GetCurrentOwnedTier()));
        // Tasks that this version doesn't know are still to be done.
        Quests.updateEventDataWithRewards(Told("""{ "eventData": { "214": { "1": { "999": 1 } } } }"""));
        Assert.False(Quests.GetEventData().Milestones[0].HasCompletedAllTasks);
        // Each part can come alone.
        Quests.updateEventDataWithRewards(Told("""{ "questUnlockLevel": 99 }"""));
        // Only the level comes, and 99 is above the player's, which is enough to shut the quest.
        Assert.Equal(QuestEventState.NOT_ELIGIBLE, Quests.GetEventState());
        // In this answer the part lies under "quest", and the login step hands it on; the 77 coins
        // then stand as the first milestone's free reward.
        var refreshed = new RefreshRewardsResponse();
        refreshed.Deserialize(Engine.JSONNode.Parse("""{ "quest": { "newQuestRewards": { "214": { "1": { "rewardValue": { "coins": 77 } } } } } }"""));
        LoginSteps.Refreshed.Run(refreshed);
        Assert.Equal(77, Quests.GetEventData().Milestones[0].GetRewards(QuestPart.FreeTier)[0].point);
    }

    [Fact]
    public void A_reward_brings_all_that_the_answer_names()
    {
        var button = PopupController.Instance.CreateAndGetPopup(POPUPS.DUZU_REWARD_POPUP)!.FindDeep("CollectButton")!.GetComponent<Engine.Button>()!;
        // The id joins quest, milestone and task: 214_2_321 is task 321 of the second milestone.
        // One answer has to reach both the inventory and the lent things.
        var collected = Quests.CollectReward(button, "214_2_321", QuestPart.FreeTier);
        Await(() => collected.IsCompleted);
        Assert.Equal(["12", "15", "27"], InventoryController.Instance.PlayerEmojiDeck);
        Assert.True(RentItemController.Instance.AssetInRentPeriod("pawn", "14"));
        Assert.Equal(3, InventoryController.Instance.FragmentProgress["dice"]["712"]);
        // First what was given beside the chest.
        Await(() =>
        {
            if (PopupController.Instance.GetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP, true)?.FindDeep("CollectButton") is { IsActive: true } next) play.Tap(next);
            return PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP);
        });
    }

    [Fact]
    public void A_quest_is_what_the_server_tells()
    {
        var quest = Quests.GetEventData();
        Assert.Equal(("214", QuestEventState.EVENT_STARTED), (quest.Id, Quests.GetEventState()));
        Assert.Equal([MilestoneState.COMPLETED, MilestoneState.COMPLETED, MilestoneState.CURRENT, MilestoneState.LOCKED],
            quest.Milestones.Select(quest.GetMilestoneState));
        // Each text gives id, progress, amount needed, price to skip and its currency. Task 333 is
        // done with 7 of 7 and so costs 0.
        Assert.Equal(["331 3/8 320 coins", "332 1/2 7 cash", "333 7/7 0 cash"],
            quest.Milestones[2].TasksData.Select(task =>
                $"{task.Id} {task.Progress}/{task.GetMaxQtyToConsider()} {task.GetSkipValue()} {$"{task.GetSkipWalletType()}".ToLowerInvariant()}"));
        Assert.Equal((2, 3, false, "quest_pass_199"),
            (Quests.GetLowestUncollectedMilestone().Id, Quests.ReadyCount, Quests.HasOwnedEventPass, quest.PassIAPPack?.pkgId));
        // The fourth milestone opens in 17 hours, which are 61,200,000 ms; the range allows 90
        // seconds more.
        Assert.InRange(quest.Milestones[3].GetTimeLeftForStart(), 61_200_000, 61_290_000);
        // The next login tells only the version of what the client has.
        Quests.updateEventDataWithRewards(new QuestPart { questConfig = new() { tolviVersion = "7" } });
        Assert.Equal("214", Quests.GetEventData().Id);
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => Quests.GetEventData().Milestones[2].TasksData[0].Progress == 5);
        // Task 331 stands at 5 of 8, so the two that are done are 332 and 333.
        Assert.Equal((2, 1), (Quests.GetEventData().Milestones[2].GetNumberOfCompletedTasks(), Quests.GetEventData().Milestones[2].SkipRemaining));
        // What the last one has left comes first; then the quest shows itself on a device that doesn't know it yet.
        Await(() => PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        Tap("CollectButton");
        Await(() => PopupController.Instance.IsActive(POPUPS.QUEST_POPUP));
        PopupController.Instance.HideAllActivePopups();
        // Receipts say nothing of it: it has been collected all the same.
        UserController.Instance.FetchPlayerReceipt(false);
        stage.Advance(3);
        Assert.False(PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        Tap("quest");
        // The pass is offered in the money in which it is paid.
        Await(() => play.Texts.Contains("₹199"));
        Tap("CollectButton");
        // Some fields of that call belong to tables.
        Assert.DoesNotContain(Differences, difference => difference != "/user/collectQuestEndReward: ");
    }

    [Fact]
    public void After_cash_has_brought_a_stage_closer_there_is_a_pause_though_the_answer_names_none()
    {
        // This answer takes the place of the documented one and carries a single count, so the
        // pause has to come from what the client already knows.
        said["/user/skipEventMilestone"] = """{ "gemsCount": 119 }""";
        var isCloser = Quests.OnEarlyUnlockMilestone("214", 4, PurchaseType.CASH);
        Await(() => isCloser.IsCompleted);
        Assert.True(Quests.GetEarlyCoolDownTimeLeft(PurchaseType.CASH) > 0);
    }

    [Fact]
    public void The_pass_is_advertised_as_the_server_says_and_in_its_order() =>
        Assert.Equal([TokkaraPassReward.RewardType.dice, TokkaraPassReward.RewardType.coins, TokkaraPassReward.RewardType.cash],
            Quests.getEventPassPromoRewards().Select(reward => reward.type));

    [Fact]
    public void Statistics_say_from_where_the_quest_and_its_pass_were_opened()
    {
        PopupController.Instance.HideAllActivePopups();
        ActionShowQuestPopup.Create("some_place").RunAction();
        stage.Advance(1);
        PopupController.Instance.HideAllActivePopups();
        var last = Quests.GetEventData().GetFinalMilestoneData()!;
        var button = PopupController.Instance.CreateAndGetPopup(POPUPS.DUZU_REWARD_POPUP)!.FindDeep("CollectButton")!.GetComponent<Engine.Button>()!;
        // Collecting the last milestone leads to the offer of the pass by itself, and the place
        // that is counted names that milestone, here 7.
        var collected = QuestRewardGrantGratification.CollectMilestone(button, "214", last.Id, QuestPart.FreeTier, isLast: true, closes: false);
        Await(() =>
        {
            // Other popups are closed in each round, but not the offer itself, which the next
            // steps need.
            if (!PopupController.Instance.IsActive(POPUPS.QUEST_PASS_PROMO)) PopupController.Instance.HideAllActivePopups();
            return PopupController.Instance.IsActive(POPUPS.QUEST_PASS_PROMO);
        });
        Assert.All(["some_place", "auto_pop_milestone7_complete"], place => Assert.Contains(counted, what => what.Contains(place, StringComparison.Ordinal)));
        PopupController.Instance.GetPopup(POPUPS.QUEST_PASS_PROMO, true)!.FindDeep("buyButton")!.GetComponentInChildren<Engine.Button>()!.Click();
        Assert.Contains(counted, what => what.Contains("event_pass_purchase/auto_pop_milestone7_complete_popup", StringComparison.Ordinal));
    }
}
