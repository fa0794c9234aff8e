/*
 * Follows rewards through a running lobby and back end: sent as presents, claimed from popups,
 * found in the lobby or handed straight to the reward flow. Most tests wait until the lobby is
 * free, cause a grant, and compare the purse and the collection before and after its popup is
 * collected. The rule behind them is that things are owned at once, while money is held back until
 * it has been seen or its popup is gone. Others break in with a game, a restart, a refused request
 * or a failing step, and check that nothing is lost, doubled or shown at the wrong time.
 */
using System.Collections;
using System.Text.Json;

namespace Duzu.Tests;

/// <summary>What a player is given, from the back end to the purse and the collection.</summary>
public sealed class GrantsTests : OnlineLobby
{
    /// <summary>
    /// Used with a player who starts with 5000 coins, this leads to 5070 coins, two dice and four
    /// pieces. The pieces belong to two different things, which is why tests look for "+2" twice.
    /// </summary>
    private const string Things =
        """{ "coins": 70, "assets": { "reward": { "dice": { "id": ["7"] } } }, "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }""";

    /// <summary>
    /// The coins are those that the client shows, so money that is held back is missing from them.
    /// Pieces are added up over all rarities and things, so this can't tell which thing they belong
    /// to.
    /// </summary>
    private static (long Coins, int Dice, int Fragments) Owned => (Player.Coins, InventoryController.Instance.Inventory["dice"].Count,
        InventoryController.Instance.FragmentProgress.Values.Sum(kind => kind.Values.Sum()));

    /// <summary>Opens the daily bonus, which brings this reward.</summary>
    private void OpenBonus(string reward)
    {
        // The controller has to be ready before its content is replaced, and the content has to be
        // there before it is asked again whether a bonus is due.
        Await(() => DailyBonusController.Instance.IsInitialized());
        SetContent("dailyBonus", $$"""{ "days": [{ "rewards": [{{reward}}] }] }""");
        // Who came today has had a present already.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        // Called by hand, so that the new content and the changed age of the account count. The
        // popup is opened only once the controller says that the bonus is due.
        DailyBonusController.Instance.OnUserGetResponse(null, true);
        Await(() => DailyBonusController.Instance.IseligibleForBonus);
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
    }

    /// <summary>The bundle is the daily bonus, which the player takes, or a present that comes by itself.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_bundle_is_shown_once_and_its_money_lands_when_it_is_collected(bool isClaimed)
    {
        // When the present is the bundle, the bonus holds plain coins instead, so the things can't
        // come from both.
        OpenBonus(isClaimed ? Things : """{ "coins": 500 }""");
        Assert.Equal(5000, Player.Coins);
        if (isClaimed) play.Tap("claimButton");
        else
        {
            // Closing the bonus without a tap still brings its 500 coins. The present is sent
            // after they have landed, so the sum before it is known to be 5500.
            PopupController.Instance.HidePopup(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP);
            Await(() => Player.Coins == 5500);
            Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", JsonSerializer.Deserialize<Reward>(Things, JsonSerializerOptions.Web)!);
            FetchReceipt();
        }
        var before = isClaimed ? 5000 : 5500;
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // The die and the pieces are owned as the popup opens, and the 70 coins are not there yet.
        Assert.Equal((before, 2, 4), Owned);

        stage.Advance(1);
        Assert.Equal(before, Player.Coins);
        // What flew out of the bonus has been seen.
        var seen = CollectGrant();
        Assert.Superset(isClaimed ? ["Congratulations!"] : new HashSet<string> { "Your winter present", "70", "Cat in a box" }, seen.ToHashSet());
        // Two cards of "+2" are the four pieces.
        Assert.Equal(2, seen.Count(text => text == "+2"));
        Await(() => Owned == (before + 70, 2, 4));
        // Asking for the receipt once more must neither open the popup again nor add to anything.
        FetchReceipt();
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Equal((before + 70, 2, 4), Owned);
    }

    [Fact]
    public void A_prize_that_is_taken_above_another_lets_that_go_on_and_is_seen_after_it()
    {
        // With the lobby free, the first grant can open at once and is on the stage before the
        // second is claimed.
        Await(LobbyAction.IsLobbyFree);
        // These 500 coins are shown but not given: no server knows of them, and the test ends with
        // 5070, not 5570.
        DuzuRewardController.Instance.TriggerRewardFlow(new() { coins = 500 });
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // The earlier game is stored under "A-1" and asked for as "a-1" below, so the letters'
        // case must not matter.
        SetContent("earlierGame", $$"""{ "attempts": 5, "players": { "A-1": {{Things}} } }""");
        ActionShowUncollectedRewardPopup.Create([new(TokkaraPassReward.RewardType.coins, 70)], new(),
            button => Claim.Take<SnapPortResponse>(button, "/user/portSnapUser", new PortSnapUser { snapId = "a-1" })).RunAction();
        stage.Advance(1);
        // The button is looked for inside this popup, as another one is open beneath it.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // The grant that was covered goes on first with its own 500, and the claimed one opens
        // after it.
        Assert.Contains("500", CollectGrant());
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Contains("Pieces", CollectGrant());
        Await(() => Owned == (5070, 2, 4));
    }

    [Fact]
    public void Who_leaves_half_way_has_everything()
    {
        OpenBonus(Things);
        play.Tap("claimButton");
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // All popups are closed instead of collected. The held coins must land all the same: 5000
        // and 70.
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        Assert.Equal((5070, 2, 4), Owned);
    }

    [Fact]
    public void Who_leaves_before_a_present_is_taken_is_shown_it_again()
    {
        // Counts the presents that the back end still holds as unseen, read straight from its
        // table.
        int Untold() => backend.Database.Query("SELECT id FROM unseenGrants", row => row.GetInt64(0)).Count;
        Await(LobbyAction.IsLobbyFree);
        // The sums differ, so the end can only be right if both have come: 5000 + 70 + 80 = 5150.
        foreach (var coins in new[] { 70, 80 }) Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Of(coins: coins));
        FetchReceipt();
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(1);
        // The client starts again while the first present is open but not collected, so both still
        // count as unseen.
        BeginAnew();
        // Each collected present takes one row away: two become one, and then none.
        foreach (var left in new[] { 1, 0 })
        {
            Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
            stage.Advance(1);
            CollectGrant();
            Await(() => Untold() == left);
        }
        Await(() => Player.Coins == 5150);
    }

    /// <summary>The present's coins wait until they are seen, unless the player is busy: then they are in the purse at once.</summary>
    [Theory, InlineData(false, 5000), InlineData(true, 5070)]
    public void A_present_takes_nothing_out_of_the_purse_as_it_opens(bool isBusy, long coins)
    {
        Await(LobbyAction.IsLobbyFree);
        // An open reward hub makes the player busy while the receipt arrives. It's closed again
        // below, since the present's popup is waited for next.
        if (isBusy) Tap("reward_hub");
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Of(coins: 70));
        FetchReceipt();
        if (isBusy) PopupController.Instance.HideAllActivePopups();
        var seen = new HashSet<long>();
        // The purse is read at each look, not just at the end, so a sum that drops for a moment is
        // caught as well.
        Await(() =>
        {
            seen.Add(Player.Coins);
            return IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP);
        });
        stage.Advance(1);
        // Exactly one value may have been seen: 5000 if the coins wait, 5070 if they had landed
        // already. A purse that goes from 5070 back to 5000 gives two values and fails.
        Assert.Equal([coins], seen.Append(Player.Coins).Distinct());
        CollectGrant();
        Await(() => Player.Coins == 5070);
    }

    [Fact]
    public void Each_of_two_presents_brings_its_coins_as_it_is_collected_also_when_a_banner_comes_before()
    {
        Await(LobbyAction.IsLobbyFree);
        // The banner is shown first, so the presents have to wait behind it and must still hold
        // their coins.
        Toast.Show("PRESENT_WINTER");
        foreach (var coins in (int[])[70, 70]) Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Of(coins: coins));
        FetchReceipt();
        // The presents are alike, so only the purse tells them apart: 5000 becomes 5070 with the
        // first and 5140 with the second.
        foreach (var before in (int[])[5000, 5070])
        {
            Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
            // Time passing with the popup open must not bring the coins; collecting does.
            stage.Step(3);
            Assert.Equal(before, Player.Coins);
            CollectGrant();
            Await(() => Player.Coins == before + 70);
        }
    }

    [Fact]
    public void A_presents_coins_are_in_the_purse_soon_though_the_server_cant_say_yet_what_the_lobby_opens_with()
    {
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Of(coins: 70));
        // Refused before the reload, so the lobby opens without this answer and the present can't
        // be shown there.
        Refuse("/user/getUserExtendedInfo", "BUSY");
        LoginController.Instance.ReloadGame();
        // The old lobby has to be gone first, or the next wait would end at once with it.
        Await(() => !InLobby);
        Await(() => InLobby);
        // No popup has been collected by now, yet the coins must be in the purse.
        stage.Advance(21);
        Assert.Equal(5070, Player.Coins);
        Refuse("", null);
        // The present is still shown later, but its coins have landed: collecting it must leave
        // 5070 and not make it 5140.
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        CollectGrant();
        stage.Advance(2);
        Assert.Equal(5070, Player.Coins);
    }

    [Fact]
    public void The_money_of_a_chest_that_comes_by_itself_lands_when_that_has_been_opened()
    {
        Await(LobbyAction.IsLobbyFree);
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Parse("""{ "chests": { "reward": { "GOLD": { "count": 1 } } } }"""));
        FetchReceipt();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        // The chest's popup is open and its money still waits.
        Assert.Equal(5000, Player.Coins);
        PopupController.Instance.HidePopup(POPUPS.CHEST_REWARD_POPUP);
        // What the chest holds isn't set by this test, so the purse is compared with the back
        // end's own number. The first half demands that something has come.
        Await(() => Player.Coins > 5000 && Player.Coins == Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Fact]
    public void What_comes_only_when_a_game_has_begun_is_seen_after_it()
    {
        SetContent("earlierGame", $$"""{ "attempts": 5, "players": { "A-1": {{Things}} } }""");
        ActionShowPopup.Create(POPUPS.SNAP_PORT_DETAILS_POPUP).RunAction();
        stage.Advance(1);
        play.Find<TextField>("SnapIdInputField").Text = "a-1";
        // The answer is held on its way. The game can then begin after the server has given the
        // reward and before the client hears of it.
        var answer = Delay("/portSnapUser");
        play.Tap("PortButton");
        Await(() => answer.IsGiven);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        answer.Arrive();
        // In the game, money and things are owned as soon as the answer arrives, without a popup
        // to wait for.
        Await(() => Owned == (5070, 2, 4));
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.GRANT_ITEM_POPUP));
        GameController.Instance.ManualUserLeaveGame();
        // The popup was put off, not dropped: it opens once the player has left the game.
        Await(() => IsShown(POPUPS.GRANT_ITEM_POPUP));
    }

    /// <summary>A button asks for a reward, or a feature for something else.</summary>
    [Theory]
    [InlineData("/user/collectAchievementReward", true)]
    [InlineData("/user/remove_inapp_friends", false)]
    public void Why_there_is_nothing_is_said_only_after_a_game_that_has_begun(string path, bool isClaimed)
    {
        // Both ways end in a request that is refused with the same reason. One goes through a
        // claim's button, and the other through a feature's own call.
        Task Ask() => isClaimed ? Claim.Take<EmptyResponse>(AnyButton, path) : FriendController.Instance.RemoveFriends("7");

        var reason = LanguageManager.Instance.GetText("COLLECTED_ALREADY");
        Refuse(path, "COLLECTED_ALREADY");
        var answer = Delay(path);
        var taken = Ask();
        // The order matters: the server has refused, the game begins, and only then does the
        // refusal arrive.
        Await(() => answer.IsGiven);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        answer.Arrive();
        // Waiting for the task makes sure that the refusal has been dealt with. Otherwise its text
        // could be missing just because it was still to come.
        Await(() => taken.IsCompleted);
        stage.Advance(2);
        Assert.DoesNotContain(reason, play.Texts);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => play.Texts.Contains(reason));
    }

    [Fact]
    public void What_comes_while_the_lobby_is_being_loaded_is_shown_there()
    {
        Await(LobbyAction.IsLobbyFree);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        GameController.Instance.ManualUserLeaveGame();
        // A narrow moment: the lobby is already the current scene and loaded, but the switch to it
        // hasn't ended. A grant that opens now could be lost with the switch.
        Await(() => SceneController.Instance is { IsSwitching: true } scenes && scenes.IsInLobby() && scenes.isCurrentSceneLoaded());
        DuzuRewardController.Instance.TriggerRewardFlow(new() { coins = 70 });
        Await(SceneController.Instance.IsLobbyLoaded);
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
    }

    [Fact]
    public void What_a_game_has_interrupted_is_seen_after_it()
    {
        Await(LobbyAction.IsLobbyFree);
        // Coins and a chest together need two popups, and the game begins while the first one is
        // open.
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Parse("""{ "coins": 70, "chests": { "reward": { "GOLD": { "count": 1 } } } }"""));
        FetchReceipt();
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(1);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        stage.Advance(3);
        // After three seconds of the game, neither the interrupted popup nor the one that follows
        // it may be on the stage.
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP) || IsShown(POPUPS.CHEST_REWARD_POPUP));
        GameController.Instance.ManualUserLeaveGame();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
    }

    [Fact]
    public void A_thing_that_is_found_in_the_lobby_is_seen_with_its_money()
    {
        // There is a single element with a single reward, so the find doesn't hang on chance.
        SetContent("interactable", $$"""{ "version": "2", "data": { "1": { "probability": 100, "rewards": [{ "rewardId": "1", "probability": 1 }] } }, "rewards": [{{Things}}] }""");
        FetchExtended();
        Await(LobbyAction.IsLobbyFree);
        LobbyInteractibleController.Instance.OnElementInteracted(AnyButton.Frame);
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // Finding it opens the popup, but its 70 coins still wait to be collected.
        Assert.Equal(5000, Player.Coins);
        Assert.Superset(new HashSet<string> { "70", "Cat in a box" }, CollectGrant().ToHashSet());
        Await(() => Owned == (5070, 2, 4));
    }

    [Fact]
    public void A_single_reward_is_taken_once()
    {
        var taken = 0;
        SingleRewardPopup.Show(TokkaraPassReward.Counted("collectionTokens", 5), new() { primaryAction = () => taken++ });
        stage.Advance(1);
        // The position is kept, as the button may be gone after the first tap. The second tap then
        // falls on the same place.
        var button = play.Find("PrimaryButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        play.Press(Key.Escape);
        stage.Advance(1);
        // Two taps and Escape together must run the action once, and the popup must be closed.
        Assert.Equal((1, false), (taken, IsShown(POPUPS.SINGLE_REWARD_POPUP)));
    }

    [Fact]
    public void Who_closes_a_celebration_early_sees_the_next_rewards_all_the_same()
    {
        // The first round has a celebration, which is cut off after half a second. The second has
        // none and is left open, so its reward must be on the stage at the end.
        foreach (var celebration in new[] { GratificationUIType.ALBUM_SET, GratificationUIType.NONE })
        {
            ActionShowUncollectedRewardPopup.Create([new(TokkaraPassReward.RewardType.coins, 4321)], new() { GratificationUIType = celebration },
                _ => Task.CompletedTask).RunAction();
            stage.Advance(.5);
            if (celebration != GratificationUIType.NONE) PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
        }
        // The amount is shown with a comma between the thousands, so 4321 is looked for as
        // "4,321".
        Assert.Contains(play.Texts, text => text.Contains("4,321", StringComparison.Ordinal));
    }

    [Fact]
    public void Cash_follows_the_coins_that_come_from_the_same_place()
    {
        Await(LobbyAction.IsLobbyFree);
        // Holding back lowers the purse at once, so the sums are read after it: they are what the
        // player sees before anything lands.
        var arrival = UserController.Instance.Purse.HoldBack(new(500, 2, 0));
        var (coins, cash) = (Player.Coins, Player.Cash);
        ActionFlyNewRewardToHud.Create(arrival, null,
            FlyingReward.Of(arrival.Amount, ActionController.Instance.GetLobbyComponentHolder()!.GetLobbyComponent().Frame))
            .RunAction();
        Await(() => Player.Coins == coins + 500);
        // The wait has just ended with the coins' landing and no time has passed since, so cash
        // that came along with them would show here.
        Assert.Equal(cash, Player.Cash);
        Await(() => Player.Cash == cash + 2);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_daily_bonus_doubles_for_a_clip(bool isCollectedBefore)
    {
        OpenBonus("""{ "coins": 500 }""");
        // Taken before the clip or not, the bonus must end at the same sum: 5000 + 500 + 500 =
        // 6000.
        if (isCollectedBefore)
        {
            play.Tap("claimButton");
            Await(() => Player.Coins == 5500);
            stage.Advance(1);
        }
        play.Tap("adWatchedButton");
        // Time for the clip to run before its button is tapped.
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => Player.Coins == 6000 && !IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        FetchReceipt();
        // Another receipt must not double it again, and no further clip is left for this bonus.
        Assert.Equal((6000, 0), (Player.Coins, AdsController.Instance.GetAdsCountLeft(AdsController.RewardedPlacements.DAILY_BONUS)));
    }

    /// <summary>What belonged to the player in an earlier game comes in one popup.</summary>
    [Theory]
    [InlineData("CollectButton")]
    [InlineData("CloseButton")]
    public void What_is_shown_at_once_comes_once_however_its_popup_ends(string button)
    {
        SetContent("earlierGame", $$"""{ "attempts": 5, "players": { "A-1": {{Things}} } }""");
        ActionShowPopup.Create(POPUPS.SNAP_PORT_DETAILS_POPUP).RunAction();
        stage.Advance(1);
        play.Find<TextField>("SnapIdInputField").Text = "a-1";
        play.Tap("PortButton");
        Await(() => IsShown(POPUPS.GRANT_ITEM_POPUP));
        // The popup is open and the things are owned, but the coins still wait for either of its
        // buttons.
        Assert.Equal((5000, 2, 4), Owned);
        Assert.Superset(new HashSet<string> { "70", "Cat in a box" }, play.Texts.ToHashSet());
        stage.Advance(1);
        play.Tap(button);
        // Only now it's known to what the pieces belong.
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        var seen = CollectGrant();
        Assert.Equal(2, seen.Count(text => text == "+2"));
        // The first popup has shown the die already, so the second brings just the pieces.
        Assert.DoesNotContain("Cat in a box", seen);
        Await(() => Owned == (5070, 2, 4));
        FetchReceipt();
        Assert.Equal((5070, 2, 4), Owned);
    }

    [Fact]
    public void What_has_no_place_beside_the_best_is_seen_after_it_and_nothing_twice()
    {
        Await(LobbyAction.IsLobbyFree);
        // Six rewards, of which two are dice, for a popup that has room for four. It names the
        // rest as "and 2 more".
        DuzuRewardController.Instance.TriggerRewardFlow(new()
        {
            coins = 70, assets = new()
            {
                ["dice"] = new() { assetId = [7, 22] }, ["frame"] = new() { assetId = [14] }, ["pawn"] = new() { assetId = [12] },
                ["board"] = new() { assetId = [8] },
            },
            ShownBy = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, static () => new("CONGRATULATIONS_TOKEN", "EARLIER_GAME_DONE")),
        });
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        stage.Advance(1);
        string[] all = ["70", "Cat in a box", "Royal", "Clingy octopus", "Knight", "Big top"];
        // Which four are the best isn't fixed here but read from the stage. The rest must then be
        // exactly what the second popup shows.
        var first = all.Intersect(play.Texts).ToArray();
        Assert.Equal(4, first.Length);
        Assert.Contains("and 2 more", play.Texts);
        play.Tap("CollectButton");
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        // A reward shown twice would be in the second list but not in the first, and one left out
        // the other way round.
        Assert.Equal(all.Except(first).Order(), all.Intersect(CollectGrant()).Order());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void What_fails_while_it_shows_a_grant_keeps_back_neither_its_coins_nor_the_next(bool isFeature)
    {
        // The failure comes after the first yield, so it strikes while the grant is being shown
        // and not when the function is called.
        static IEnumerator Fail(DuzuRewards _)
        {
            yield return null;
            throw new InvalidOperationException("It can't be shown");
        }
        Await(LobbyAction.IsLobbyFree);
        var coins = Player.Coins;
        // The lowest number puts the failing step ahead of the others. If it's not a feature's
        // step, the grant itself carries it as the way to be shown.
        if (isFeature) RewardSteps.Shown.Add(Fail, int.MinValue);
        try
        {
            // The coins are held back first and handed over with the grant, so the flow is what
            // must let them go, even when showing fails.
            DuzuRewardController.Instance.TriggerRewardFlow(new() { coins = 70, ShownBy = isFeature ? null : Fail },
                UserController.Instance.Purse.HoldBack(new(70, 0, 0)));
            Assert.Equal(coins - 70, Player.Coins);
            // The next grant is added while the first is still at work, so a flow that stops at
            // the failure would never open it.
            DuzuRewardController.Instance.TriggerRewardFlow(new()
            {
                coins = 5, ShownBy = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, static () => new("CONGRATULATIONS_TOKEN", "EARLIER_GAME_DONE")),
            });
            if (isFeature)
            {
                // The others show it all the same.
                Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
                Assert.Contains("70", CollectGrant());
            }
            Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
            // The 70 are back in the purse. The 5 of the second grant are shown but not given, so
            // the sum is what it was at first.
            Assert.Equal(coins, Player.Coins);
        }
        finally { RewardSteps.Shown.Remove(Fail); }
    }

    /// <summary>Each reward is named, what can be played with is offered, and all of it is still there after a restart.</summary>
    [Fact]
    public void A_grant_with_one_of_every_kind_is_seen_and_stays()
    {
        Await(() => BoosterController.Instance.CanShowBooster);
        // The durations are read as days: 252 hours are ten days and twelve hours, "10d 12h", and
        // 86400000 milliseconds are one day, "1d".
        Service<Grants>().Send(Player.Pid, "test", "PRESENT_WINTER", Reward.Parse("""
            {
              "coins": 70, "cash": 4, "xp": 5, "boosters": { "reward": { "0": { "quantity": 2 }, "2": { "quantity": 1 } } }, "voicepack": { "durationInHours": 252 },
              "assets": {
                "reward": { "dice": { "id": ["7"] }, "frame": { "id": ["6"] }, "board": { "id": ["3"] }, "pawn": { "id": ["4"] }, "emojiPack": { "id": ["3"] } },
                "rent": { "trail": { "id": { "10": 86400000 } }, "dice": { "id": { "16": 86400000 } } }
              },
              "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 2 } } }, "perk": { "perks": [4], "days": 28 },
              "chests": { "reward": { "SILVER": { "count": 1 } } }
            }
            """));
        FetchReceipt();
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        var seen = CollectGrant();
        Assert.Empty(new[] { "XP booster x2", "Power-up box", "+2", "Voice chat 10d 12h", "Lantern 1d", "Use it now" }.Except(seen));
        // Money first, things before what helps to play, and pieces at last.
        string[] order = ["70", "Cat in a box", "XP booster x2", "Voice chat 10d 12h", "+2"];
        // Seen is in the order of showing. Other texts are filtered out and repeats dropped, so
        // this compares just the order of these five.
        Assert.Equal(order, seen.Where(order.Contains).Distinct());
        foreach (var popup in new[] { POPUPS.RENT_ITEM_CONGO_POPUP, POPUPS.CHEST_REWARD_POPUP })
        {
            Await(() => IsShown(popup));
            stage.Advance(1);
            // Once to see all of it, and once to leave.
            for (var i = 0; i < 2 && IsShown(popup); i++)
            {
                play.Press(Key.Escape);
                stage.Advance(2);
            }
        }

        // One text for all that the player has, sorted so that two of them can be compared. The
        // rented trail is put in as yes or no, because its seconds run down between the two
        // readings.
        string Things() => string.Join(' ',
            from kind in InventoryController.Instance.Inventory from thing in kind.Value orderby kind.Key, thing.Key select $"{kind.Key}_{thing.Key}") + Owned
            + (RentItemController.Instance.SecondsLeft("trail", "10") > 0);
        var before = Things();
        // Checked before the restart, as two equal but empty collections would pass the last
        // comparison. The emoji pack is kept under a longer key than the "3" it's granted by.
        foreach (var thing in new[] { "dice_7", "frame_6", "board_3", "pawn_4", "emojiPack_emoji_pack_3" }) Assert.Contains(thing, before);
        // After this, what the back end answers with must come from what it has stored.
        RestartBackend();
        FetchReceipt();
        Assert.Equal(before, Things());
    }
}
