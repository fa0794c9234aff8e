/*
 * Runs the lucky spinner's client and back end together and checks that a turn is used once and
 * its prize paid once, even when answers get lost, come late or the server restarts. Begin puts in
 * a wheel with a practically certain prize and logs in again, so tests call it before they touch
 * the spinner. A turn has two steps, spinning, which fixes the prize, and collecting, which pays
 * it. Tests take these through the popups or straight through the LuckySpinners service, where the
 * client learns of it later from a receipt or a login. Collect is the shared way through the
 * reward popup.
 */
using System.Text.Json;
using Duzu.Backend.Inventory;
using Duzu.Backend.LuckySpinner;

namespace Duzu.Tests;

public sealed class LuckySpinnerTests : OnlineLobby
{
    private static LuckySpinnerController Spinner => LuckySpinnerController.Instance;

    /// <summary>
    /// What the back end has stored, not what the client shows. It is (0, 0) while the store
    /// doesn't know the player.
    /// </summary>
    private (long Coins, long Cash) Purse => Service<PlayerStore>().Find(Player.Pid) is { } player ? (player.Coins, player.Cash) : default;

    /// <summary>Sets up a wheel on which nearly every turn brings the same prize.</summary>
    private void Begin(string prize = """{ "coins": 100 }""")
    {
        // Seven fields with a chance of 1e-9 and one with 99.999999993 add up to 100, so the last
        // field is the one that practically comes. The text in brings may hold several rewards,
        // divided by commas, for that one field.
        string Wheel(string brings) =>
            $$"""[{ "fields": [{{string.Concat(Enumerable.Repeat("""{ "chance": 1e-9, "rewards": [{ "xp": 1 }] }, """, 7))}}{ "chance": 99.999999993, "rewards": [{{brings}}] }] }]""";
        // The tests below count on these numbers: a free turn after 22 hours, two golden turns on
        // sale a day, and 7 cash as the golden prize.
        SetContent("luckySpinner", $$"""
            { "unlockLevel": 1, "hours": 22, "games": 2, "gold": { "id": "gold_spinner", "price": 1, "perDay": 2 }, "normalSpinner": {{Wheel(prize)}}, "goldSpinner": {{Wheel("""{ "cash": 7 }""")}} }
            """);
        // The wheels come with the login.
        LoginController.Instance.ReloadGame();
        play.Advance(.5);
        Await(() => InLobby && Spinner.TaskCount == 2);
        stage.Advance(1);
    }

    /// <summary>
    /// Waits for the reward popup, gives it time to show its button, and returns when it has
    /// closed. It fails by waiting in vain if no prize is offered.
    /// </summary>
    private void Collect()
    {
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(2);
        play.Tap("CollectButton");
        Await(() => !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void The_free_turn_is_there_once_and_pays_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        var before = Purse;
        Spinner.Open();
        stage.Advance(1);
        // The spin's answer is lost, and the prize must still reach the client without a second
        // tap.
        Lose("LuckySpinner");
        play.Tap("SpinButton");
        Await(() => Spinner.HasPrize(SpinnerType.normalSpinner));
        // Spinning promises the prize but pays nothing yet. The coins come with collecting.
        Assert.Equal(before, Purse);
        // The restart falls between spinning and collecting, so the prize has to be in the
        // database and not just in the server's memory.
        RestartBackend();
        Lose("LuckySpinner");
        Collect();
        FetchReceipt();
        // The answer to collecting was lost as well. Exactly 100 coins more show that asking again
        // did not pay a second time.
        Assert.Equal((before.Coins + 100, before.Cash), Purse);
        Assert.Equal((0, false), (Spinner.TurnsOn(SpinnerType.normalSpinner), Spinner.HasPrize(SpinnerType.normalSpinner)));
        // The golden wheel has taken its place, and nobody has to wait for that.
        var entry = LobbyEntries.Find("lucky_spinner");
        Assert.Equal((LanguageManager.Instance.GetText("LS_GOLDEN_WHEEL_TEXT"), 0), (entry.Title!(), entry.SecondsLeft!()));
        // 23 hours are past the 22 that the wheel's content asks for, so the free turn is back.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(23);
        FetchReceipt();
        Assert.Equal(1, Spinner.TurnsOn(SpinnerType.normalSpinner));
    }

    [Fact]
    public void A_receipt_from_before_the_turn_takes_no_prize_away()
    {
        Begin();
        // No other receipt may be on its way, or the one held back below might not be the one
        // asked for here.
        Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        var receipt = Delay("/receipt/get");
        UserController.Instance.FetchPlayerReceipt(false);
        // The server has written it before the wheel turns.
        Await(() => receipt.IsGiven);
        Spinner.Open();
        stage.Advance(1);
        play.Tap("SpinButton");
        Await(() => Spinner.HasPrize(SpinnerType.normalSpinner));
        // This receipt was written before the spin and knows of no prize. The client must not let
        // it replace its newer state.
        receipt.Arrive();
        Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        Assert.True(Spinner.HasPrize(SpinnerType.normalSpinner));
    }

    [Fact]
    public void Whoever_is_gone_while_it_turns_gets_the_prize_at_the_next_start()
    {
        Begin("""{ "goldSpinner": 1 }""");
        // The server turns the wheel without the client, as if the player had left before the
        // answer came. The login then has to offer the prize.
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        LoginController.Instance.ReloadGame();
        play.Advance(.5);
        Await(() => InLobby);
        Collect();
        Assert.Equal(1, Spinner.TurnsOn(SpinnerType.goldSpinner));
    }

    /// <summary>The wheel gives back the turn that it took.</summary>
    [Fact]
    public void A_prize_that_has_no_card_is_collected_all_the_same()
    {
        // The player's one turn is spent on the spin and comes back with the prize, hence one turn
        // and no prize at the end.
        Begin("""{ "freeSpinner": 1 }""");
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        BeginAnew();
        Collect();
        Assert.Equal((1, false), (Spinner.TurnsOn(SpinnerType.normalSpinner), Spinner.HasPrize(SpinnerType.normalSpinner)));
    }

    [Fact]
    public void Who_wins_what_they_have_sees_the_coins_fly_that_come_for_it()
    {
        // The player owns dice 16 before the wheel offers to lend it, so collecting brings coins
        // in its place.
        backend.Database.Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("dice", "16")!));
        Begin("""{ "assets": { "rent": { "dice": { "id": { "16": 86400000 } } } } }""");
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        BeginAnew();
        var before = Player.Coins;
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(2);
        play.Tap("CollectButton");
        Await(() => play.All<Picture>("Coin").Any(coin => coin.Art == "Art/coin"));
        // Waits until the coins shown have risen and agree with the stored ones, so an amount that
        // the client merely made up would not pass.
        Await(() => Player.Coins > before && Player.Coins == Purse.Coins && !IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void Whoever_is_called_away_while_it_turns_and_comes_back_is_offered_the_prize_once()
    {
        Begin();
        Spinner.Open();
        stage.Advance(1);
        play.Tap("SpinButton");
        Await(() => stage.Scenes.FindComponents<SpinnerWheelSystem>().Any(wheel => wheel.isSpinning));
        // At once: else the lobby offers it.
        PopupController.Instance.HideAllActivePopups();
        // The first popup is gone while its spin is still under way. Opening the wheel again must
        // neither lose that prize nor offer it twice.
        Spinner.Open();
        stage.Advance(16);
        Collect();
        // After one collection the wheel's popup is the single one on the stack. A second offer of
        // the same prize would make it two.
        Assert.Equal((true, 1), (IsShown(POPUPS.LUCKY_SPINNER_POPUP), PopupController.Instance.StackCount));
    }

    [Fact]
    public void Whoever_is_in_a_hurry_taps_the_wheel()
    {
        Begin();
        Spinner.Open();
        stage.Advance(1);
        play.Tap("SpinButton");
        // A receipt may tell of the prize before the wheel does.
        Await(() => stage.Scenes.FindComponents<SpinnerWheelSystem>().Any(wheel => wheel.isSpinning));
        stage.Advance(1);
        // The tap cuts the turning short: the prize is offered after five seconds of stage time,
        // where the other tests let 14 or 16 pass.
        play.Tap("WheelArea");
        stage.Advance(4);
        Assert.True(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void Who_has_read_why_it_does_not_turn_can_go_at_once()
    {
        Begin();
        Spinner.Open();
        stage.Advance(1);
        Refuse("/user/onLuckySpinner", "COLLECTED_ALREADY");
        // The client asks for the state after the refusal, and this answer never arrives. Closing
        // the wheel must not wait for it.
        var state = Delay("/user/onCollectLuckySpinnerReward");
        play.Tap("SpinButton");
        Await(() => play.Texts.Contains("You've already collected this present.") && state.IsGiven);
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(.5);
        play.Tap("BackButton");
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.LUCKY_SPINNER_POPUP));
    }

    /// <summary>
    /// The last field holds two rewards, 300 and 100 coins, and the second is the one expected
    /// here. A player of level 8 gets twice as much as one of level 1, so 100 becomes 200.
    /// </summary>
    [Theory]
    [InlineData(1, 100)]
    [InlineData(8, 200)]
    public void The_free_wheel_follows_the_players_level_and_the_week_and_pays_what_it_has_shown(int level, int coins)
    {
        Levels.Reach(backend, level);
        Begin("""{ "coins": 300 }, { "coins": 100 }""");
        // Level 20 and the next week both come after the wheel was shown. Neither may change what
        // it pays, which the last check compares with the field on the client.
        Levels.Reach(backend, 20);
        // It's still open as the next week begins.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(7);
        var paid = 0L;
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        backend.Database.Change(() => paid = Service<LuckySpinners>().Collect(Player.Pid, SpinnerType.normalSpinner).Coins);
        Assert.Equal(coins, paid);
        Assert.Equal($"{coins}", Spinner.FieldsOf(SpinnerType.normalSpinner)[^1].reward["coins"].Text);
    }

    [Fact]
    public void Games_and_clips_bring_turns()
    {
        Begin();
        // Uses up the free turn on the server, so the turns counted below come from games and
        // clips alone.
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        backend.Database.Change(() => Service<LuckySpinners>().Collect(Player.Pid, SpinnerType.normalSpinner));
        LoseGames(3);
        // Three lost games bring one turn, as the content asks for two games. The clip then adds
        // its own to make two.
        Assert.Equal(1, Spinner.TurnsOn(SpinnerType.normalSpinner));
        Spinner.TriggerAd();
        stage.Advance(7);
        play.Tap("CollectButton");
        Await(() => Spinner.TurnsOn(SpinnerType.normalSpinner) == 2);
    }

    [Fact]
    public void A_clips_turn_that_was_used_at_once_is_not_offered_again()
    {
        Begin();
        backend.Database.Change(() => Service<LuckySpinners>().Spin(Player.Pid, SpinnerType.normalSpinner));
        backend.Database.Change(() => Service<LuckySpinners>().Collect(Player.Pid, SpinnerType.normalSpinner));
        FetchReceipt();
        Spinner.TriggerAd();
        stage.Advance(7);
        // Holds back the state that follows the clip. It was written while the turn was unused and
        // says so when it arrives.
        var state = Delay("/user/onCollectLuckySpinnerReward");
        play.Tap("CollectButton");
        Await(() => state.IsGiven);
        // A receipt tells of it before that.
        FetchReceipt();
        Assert.Equal(1, Spinner.TurnsOn(SpinnerType.normalSpinner));
        Log.Watch(Spinner.OnLuckySpinnerSpins(SpinnerType.normalSpinner));
        Await(() => Spinner.HasPrize(SpinnerType.normalSpinner));
        // The turn has been used by now. Taking this old answer at its word would bring back a
        // turn that the server no longer has.
        state.Arrive();
        Await(AllIsAnswered);
        stage.Advance(1);
        Assert.Equal(0, Spinner.TurnsOn(SpinnerType.normalSpinner));
    }

    [Fact]
    public void A_golden_turn_is_bought_and_there_are_only_so_many_a_day()
    {
        Begin();
        var before = Purse;
        Spinner.Open();
        stage.Advance(1);
        Tap("OtherButton");
        Tap("PurchaseButton");
        Tap("PayButton");
        // One golden turn is there, and of the two a day one is left to buy.
        Await(() => (Spinner.TurnsOn(SpinnerType.goldSpinner), Spinner.LuckySpinnerUserData.goldSpinnerPurchaseLeft) == (1, 1));
        stage.Advance(3);
        Tap("CollectButton");
        stage.Advance(2);
        Tap("SpinButton");
        Await(() => Spinner.HasPrize(SpinnerType.goldSpinner));
        Collect();
        // The cash has grown by the whole prize of 7, so the price of the golden turn was not
        // taken from it.
        Assert.Equal((before.Coins, before.Cash + 7), Purse);
    }

    [Fact]
    public void Wheels_stop_as_often_as_they_say()
    {
        const int draws = 100_000;
        var rules = JsonSerializer.Deserialize<LuckySpinnerRules>(
            File.ReadAllText(Sources.Inside("src", "Backend", "Features", "LuckySpinner", "Content", "luckySpinner.json")),
            new JsonSerializerOptions(JsonSerializerDefaults.Web) { ReadCommentHandling = JsonCommentHandling.Skip })!;
        foreach (var wheel in rules.NormalSpinner.Concat(rules.GoldSpinner))
        {
            // The draws are spread evenly over 0 to 1 instead of at random, so the result is the
            // same on each run. A field with a chance of 12.5 should be met 12,500 times in
            // 100,000.
            var drawn = Enumerable.Range(0, draws).CountBy(i => wheel.Draw((i + .5) / draws)).ToDictionary();
            // Shares are compared to two decimals. A field that is never drawn has no entry in
            // drawn, and the lookup itself fails the test.
            foreach (var (i, field) in wheel.Fields.Index()) Assert.Equal(field.Chance, drawn[i] * 100.0 / draws, 2);
        }
    }

    [Fact]
    public void The_next_turn_brings_another_prize_after_a_lost_answer()
    {
        Begin();
        backend.Database.Change(() => Service<LuckySpinners>().AddTurns(Player.Pid, SpinnerType.goldSpinner, 1));
        FetchReceipt();
        void Turn() => Log.Watch(Spinner.OnLuckySpinnerSpins(SpinnerType.goldSpinner));
        // Waits until the prize is known, shows it anew and collects it. It ends once the prize is
        // gone, so that the next turn can't be mistaken for this one.
        void Take()
        {
            Await(() => Spinner.HasPrize(SpinnerType.goldSpinner));
            // The lobby may have offered it already.
            PopupController.Instance.HideAllActivePopups();
            Spinner.CheckAndShowCongratualionLayer(SpinnerType.goldSpinner);
            Collect();
            Await(() => !Spinner.HasPrize(SpinnerType.goldSpinner));
        }
        // The server turns the wheel, but the client doesn't hear the answer. Its count of turns
        // is therefore out of date until the prize is known.
        GoUnheard("/user/onLuckySpinner", Turn);
        Take();
        // One more comes, and all looks as before.
        backend.Database.Change(() => Service<LuckySpinners>().AddTurns(Player.Pid, SpinnerType.goldSpinner, 1));
        FetchReceipt();
        Turn();
        Take();
        // No turn is left on the server, so the second spin really used its own turn and was not
        // answered with the first one's result.
        Assert.Equal(0, Service<LuckySpinners>().TurnsOf(Player.Pid).goldSpinner);
    }
}
