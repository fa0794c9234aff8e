/*
 * Feeds server documents to the chest modules and compares what the game makes of them: slots,
 * odds, keys, store chests and rewards. The short tests read small documents or ask a controller
 * directly; the longer ones clear the lobby with OpenLobby, work popups by tapping and wait with
 * Await until an answer has changed the shared user and chest state. Some tests alter what the
 * server will say through said, refused and refusal, which has to happen before the call is made.
 */
namespace Duzu.Tests;

public sealed class ChestDocumentTests() : DocumentedLobby("Chests")
{
    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();
    private static StoreChestModule Store => ChestController.Instance.getStoreChestModule();
    /// <summary>
    /// Statuses in slot order, read anew at each use. The index starts at 0 and the slot ids at
    /// "1", so Slots[3] is the slot with id "4".
    /// </summary>
    private static ChestStatus[] Slots => [.. Chests.SlotIds.Select(Chests.GetStatus)];

    private void OpenLobby()
    {
        // What is new in the store would be told meanwhile.
        DuzuCache.ToldStoreSections = string.Join(' ', StoreSections.All.Select(section => section.Name));
        PopupController.Instance.HideAllActivePopups();
    }

    [Theory, InlineData(2, "GOLD"), InlineData(5, "")]
    public void A_variant_without_chests_has_none(int variant, string expected) =>
        Assert.Equal(expected, string.Join(' ', new ChestsOfFeature { experiment = new() { ["2"] = [new() { chestType = "GOLD" }] }, chests = [new()] }.Of(variant)
            .Select(chest => chest.chestType)));

    /// <summary>
    /// GOLD has 20 for victoryChest and 25 for tokkaraPass, so the lookup goes by feature and kind
    /// together. SILVER has 12.5 for won chests and null for the pass, since a missing pair isn't
    /// filled in from another feature. The Await holds the comparison back until the odds of the
    /// pass are there.
    /// </summary>
    [Fact]
    public void Odds_are_those_of_the_feature_that_brings_the_chest()
    {
        Await(() => OddsOf("tokkaraPass", "GOLD") != null);
        Assert.Equal([20, 25, 30, 16], new[] { ("victoryChest", "GOLD"), ("tokkaraPass", "GOLD"), ("tokkaraPass", "DIAMOND"), ("tokkaraPass", "RUBY") }
            .Select(chest => OddsOf(chest.Item1, chest.Item2)));
        // What games bring says nothing of the pass.
        Assert.Equal([12.5, null], new[] { "victoryChest", "tokkaraPass" }.Select(feature => OddsOf(feature, "SILVER")));

        static double? OddsOf(string feature, string type) => ChestController.Instance.TryGetAlbumPackInfo(feature, type)?.probability;
    }

    [Fact]
    public void A_document_may_be_the_chests_themselves_and_what_they_may_hold_is_told_in_any_case()
    {
        // With experiment and ads at the top level, the one set of chests counts for victoryChest,
        // eventHub and progressiveDailyBonusV2, but not for tokkaraPass, which stays at 0 chests.
        var types = ChestConfiguration.Read(Engine.JSONNode.Parse("""{ "experiment": { "2": [{ "chestType": "GOLD" }] }, "ads": { "2": { "adLimit": 4 } } }"""));
        Assert.Equal(["GOLD", "GOLD", "GOLD"],
            new[] { types.victoryChest, types.eventHub, types.progressiveDailyBonusV2 }.SelectMany(chests => chests.Of(2)).Select(chest => chest.chestType));
        Assert.Equal((4, 0), (types.victoryChest.ads["2"].adLimit, types.tokkaraPass.Of(2).Length));
        Assert.Equal("RUBY",
            ChestConfiguration.Read(Engine.JSONNode.Parse("""{ "victoryChest": { "chests": { "2": [{ "chestType": "RUBY" }] } } }""")).victoryChest.Of(2).Single().chestType);
        foreach (var told in new[] { """{ "AlbumPackCard": { "Eligible": true } }""", """{ "albumPackCard": { "eligible": true } }""" })
            Assert.True(Engine.Records.Read<ChestRewardIntegrationResponse>($$"""{ "chestRewardIntegration": { "victoryChest": {{told}} } }""")
                .GetEligibility("victoryChest"));
    }

    [Fact]
    public void Experiments_switch_chests_off()
    {
        // Four slots to begin with show that the empty lists below come from the experiments and
        // not from a login without chests.
        Assert.Equal(4, Slots.Length);
        foreach (var name in new[] { ExperimentNames.DUZU_CHEST_FRAGMENT_GRANT, ExperimentNames.DUZU_CHESTS_STORE })
            ExperimentController.Instance.AddExperiment(name, 1);
        // The login's chests are given to the controller once more, so that they are read with the
        // experiments that have just been set.
        ChestController.Instance.Take(Engine.Records.Read<ChestConfiguration>(Documents.Read("Chests/login.json")["user"]["chest_config"]));
        Assert.Empty(Slots);
        Assert.Empty(Store.ChestConfig);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Keys_of_friends_open_the_lucky_chest_as_servers_tell_it(bool saysOnlyKind)
    {
        if (saysOnlyKind)
        {
            // In this case the answer gives LUCKY_VIRAL_ID, the kind, as its vid. It has to be in
            // said before the first key is used.
            var answer = Documents.Read("Chests/calls.json")["/viral/claim"]["answer"];
            answer["vid"] = ConstantsDuzu.LUCKY_VIRAL_ID;
            said["/viral/claim"] = answer.ToString();
        }
        OpenLobby();
        // Aino has a Snuid and Lea only a Pid, which leads to the two forms of cooldown key
        // further down: "sn-3310" and "pid_60317752".
        var (people, aino, lea) =
            (UserController.Instance.User!.MyFriends, new InvitableFriend { Snuid = "sn-3310", Pid = "47700158", Name = "Aino" },
                new InvitableFriend { Pid = "60317752", Name = "Lea" });
        foreach (var friend in new[] { aino, lea }) people.AddFriend(friend);
        people.AddPidToSnuidMapping(aino.Pid, aino.Snuid);
        ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
        play.Advance(1);
        Assert.Equal(("1/3", "Your keys: 3", "It opens 2 more times today."), (play.Text("FillText"), play.Text("KeysLeft"), play.Text("DailyLimit")));
        Assert.All(new[] { "Aino", "Lea" }, name => Assert.Contains(play.Texts, text => text.Contains(name)));
        var popup = PopupController.Instance.GetPopup(POPUPS.LUCKY_CHEST_POPUP, true)!;
        // ToArray fixes the choice of keys before the first tap, because a key's State may change
        // while the loop runs. One of three places is filled, so two of the three keys are needed,
        // and one is left at the end.
        foreach (var key in popup.GetComponentsInChildren<LuckyViralKeyUI>().Where(key => key.State == LuckyViralKeyUI.ViralState.UNUSED).ToArray())
            play.Tap(key.Object.Descendants(false).First(part => part.Name == "UseButton"));
        Await(() => play.Find("CollectButton") != null);
        play.Advance(1);
        // The popup shows the contents while the coins stay at 48,250; after collecting they are
        // 48,250 + 3,500 = 51,750.
        Assert.Equal(("3,500", "11", 48250), (play.Text("CoinsText"), play.Text("CashText"), UserController.Instance.User!.Coins));
        Tap("CollectButton");
        Await(() => UserController.Instance.User!.Coins == 51750);
        Assert.Equal((148, "SpringLucky", 1),
            (UserController.Instance.User!.Cash, UserController.Instance.User!.GetLuckyChestName, ViralController.Instance.Keys.Count));

        // Who got one today can't be sent another.
        DuzuCache.SetCoolDownById("sn-3310", Engine.Clock.UtcNow);
        DuzuCache.SetCoolDownById("pid_60317752", Engine.Clock.UtcNow.AddDays(-1));
        Assert.Equal((false, true), (ViralController.HasViralSendCooldownExpired(aino), ViralController.HasViralSendCooldownExpired(lea)));
        ViralController.Instance.SendViral(aino, lea);
        Await(() => !ViralController.HasViralSendCooldownExpired(lea));
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_refusal_says_what_is_in_the_slots_now_and_a_chest_without_known_contents_can_be_closed()
    {
        OpenLobby();
        var button = Engine.Views.Read("<button/>").GetComponent<Engine.Button>()!;
        (refused, refusal) = ("/user/openChest", NetworkController.RETURN_CODE_ATTEMPTED_HACK);
        Engine.Log.Watch(ChestPopup.Open(button, "3", button.Frame));
        // The call was for slot "3", yet it is slot "4" that changes: the refusal carries the
        // present slots, and the game takes them over.
        Await(() => Slots[3] != ChestStatus.EMPTY);
        PopupController.Instance.HideAllActivePopups();

        DuzuRewardController.Instance.TriggerRewardFlow(new() { chests = [new() { type = "EVENTHUB", rewards = new() { rewards = new() } }] });
        Await(() => PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        Assert.Contains("Free chest", play.Texts);
        play.Advance(2);
        Tap("CollectButton");
        Await(() => !PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
    }

    /// <summary>
    /// The player starts with three keys, as the lucky chest's popup shows; a receipt fetched later
    /// makes them four, without a new login.
    /// </summary>
    [Fact]
    public void A_key_that_comes_while_the_game_is_open_can_be_used()
    {
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => ViralController.Instance.Keys.Count == 4);
    }

    [Fact]
    public void Chests_unlock_wait_and_open_as_servers_tell_it()
    {
        Assert.Equal([ChestStatus.UNLOCKING, ChestStatus.QUEUED, ChestStatus.OPEN, ChestStatus.EMPTY], Slots);
        // The code has a digit for each slot, 1 for a taken and 0 for a free one: the four
        // statuses above give "1110".
        Assert.Equal((15, "1110", 250, 2L),
            (Chests.GetCashToOpen("1"), Chests.GetChestSlotStatusCode(), Store.GetPurchaseAmount(Store.ChestConfig[0]),
                Store.GetStoreChestBuyCount("DiamondChest")));
        Store.ParseStoreChestMetaConfig(new() { chestData = new() { ["DiamondChest"] = new() { buyCountLeft = 0 } } });
        Assert.Equal((true, 0L), (Store.GetStoreChestBuyCount("DiamondChest") > 0, Store.GetTimeUntilSold("DiamondChest")));

        // Who has no place for a chest tells the table.
        Assert.Equal("1110", GameController.ChestSlotStatus);
        // Slot "1" is unlocking, so the chest that arrives in slot "4" can be queued at once and
        // is QUABLE.
        ChestController.Instance.OnWon(new() { UserId = DuzuCache.Pid, ChestSlot = "4", ChestCount = 42, ChestType = "SILVER" });
        Assert.Equal(ChestStatus.QUABLE, Slots[3]);
        OpenLobby();
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP)!;
        popup.GetComponent<ChestPopup>()!.InitializePopup("4");
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        Tap("UnlockQueueLayer");
        Await(() => Slots[3] == ChestStatus.QUEUED);

        popup.GetComponent<ChestPopup>()!.InitializePopup("3");
        play.Advance(1);
        Tap("OpenNowLayer");
        Await(() => Slots[2] == ChestStatus.EMPTY && PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        Assert.Contains("Bronze chest", play.Texts);
        // Beside its contents it offers six pieces for 16 cash.
        play.Advance(1);
        PopupController.Instance.TryClosingActivePopup();
        play.Advance(1);
        Tap("cashButton");
        play.Tap("PrimaryButton");
        Await(() => UserController.Instance.Purse.Owned.Cash == 125);
        Assert.Equal(6, InventoryController.Instance.FragmentProgress["dice"]["33"]);
        play.Advance(3);
        Tap("CollectButton");
        play.Advance(3);
        Tap("CollectButton");
        Await(() => !PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));

        // Once nothing unlocks, the next one can be started.
        foreach (var slot in new[] { "1", "2" }) UserController.Instance.User!.RemoveChestSlotAt(slot);
        // The queue is emptied apart from the slots, and opensAt is taken from slot "4", so that
        // nothing unlocks or waits any more and the popup offers UnlockButton instead of the
        // queue.
        UserController.Instance.User!.ChestQueue.UnlockChestQueue.Clear();
        UserController.Instance.User!.GetChestSlotAt("4")!.opensAt = null;
        popup.GetComponent<ChestPopup>()!.InitializePopup("4");
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        Tap("UnlockButton");
        Await(() => Slots[3] == ChestStatus.UNLOCKING);
        // Three hours are 10,800,000 ms; the range leaves ten seconds for the time the test itself
        // takes.
        Assert.InRange(Chests.GetTimeLeft("4"), 10_790_000, 10_800_000);
        Assert.Empty(Differences);
    }
}
