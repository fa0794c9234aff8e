/*
 * Tests the daily bonus from the server's grant to the coins in the purse: over midnight, through
 * lost answers, restarts and games at a table, and in its several popups. The rule behind most of
 * the sums is that the server adds a bonus when it grants it, while the client shows the balance
 * without it until it is collected. The first class plays against a test backend, the second
 * against recorded documents.
 */
using Duzu.Backend.DailyBonus;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>
/// Server and client have clocks of their own: ServerTime.Ahead shifts the first, the stage's steps
/// move the second, and a test that crosses midnight must move both. Replace puts the server five
/// minutes before midnight: with 10,000 seconds left it goes 9,700 ahead.
/// </summary>
public sealed class DailyBonusTests : OnlineLobby
{
    /// <summary>Lets the tests begin some minutes before the server's midnight.</summary>
    protected override void Replace(IServiceCollection services) => Backend.ServerTime.Ahead = TimeSpan.FromSeconds(DailyBonuses.SecondsLeft - 300);

    public override void Dispose()
    {
        base.Dispose();
        // Ahead is static, so without this the shift would carry over into later tests.
        Backend.ServerTime.Ahead = default;
    }

    /// <summary>The first day has no bonus; the second day begins while the game is open.</summary>
    [Fact]
    public void At_midnight_the_next_bonus_comes_by_itself()
    {
        Await(() => DailyBonusController.Instance.IsInitialized());
        Assert.False(DailyBonusController.Instance.IseligibleForBonus);
        // Read once, since the moves below must cover the same distance on both clocks.
        var left = DailyBonuses.SecondsLeft;
        Assert.InRange(DailyBonusController.Instance.TimeToBonus(), left - 5, left + 5);
        Backend.ServerTime.Ahead += TimeSpan.FromSeconds(left);
        // Five seconds more than the server needs, so that the client asks when the new day has
        // begun there.
        stage.Step(left + 5);
        Await(() => DailyBonusController.Instance.IseligibleForBonus);
        // The bonus is there but not collected, so the shown balance is still without its 300.
        Assert.Equal(5000, Player.Coins);
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        Assert.Contains("Today", play.Texts);
        play.Tap("claimButton");
        Await(() => Player.Coins == 5300);
        // Nearly a whole day of 86,400 seconds, less the little that the test has used.
        Assert.InRange(DailyBonusController.Instance.TimeToBonus(), 86_000, 86_400);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_left_the_game_open_overnight_is_shown_the_next_day_s_bonus(bool sleeps)
    {
        Await(() => DailyBonusController.Instance.IsInitialized());
        // From five minutes before midnight, eight hours lead well into the next day.
        const int Night = 8 * 3600;
        // A player who merely turns to another window loses the focus, while a sleeping machine
        // skips the time in one go.
        if (!sleeps) stage.Focus(false);
        Backend.ServerTime.Ahead += TimeSpan.FromSeconds(Night);
        if (sleeps) stage.WakeUp(Night);
        else stage.Step(Night);
        // Long enough for an answer, if anybody asked.
        for (var i = 0; i < 20; i++)
        {
            stage.Advance(.5);
            Await(AllIsAnswered);
        }
        // Coming back is what must bring the popup, whichever way the player was away.
        if (sleeps) ComeBackAfter(0);
        else stage.Focus(true);
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        stage.Advance(1);
        play.Tap("claimButton");
        Await(() => Player.Coins == 5300);
    }

    [Fact]
    public void Who_has_left_one_open_over_midnight_collects_it_before_the_next()
    {
        static int Day() => DailyBonusController.Instance.ProgressiveDbData.CurrentDay;
        // Making the player two days older gives them a bonus at once, without waiting for
        // midnight.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = created - $days", ("$days", 2 * Backend.ServerTime.Day)));
        FetchExtended();
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        var left = DailyBonuses.SecondsLeft;
        Backend.ServerTime.Ahead += TimeSpan.FromSeconds(left);
        stage.Step(left + 5);
        stage.Advance(5);
        // The new day has begun, but the open popup still belongs to day 1 and its coins are still
        // held back.
        Assert.Equal((1, 5000), (Day(), Player.Coins));
        play.Tap("claimButton");
        Await(() => Player.Coins == 5300);
        stage.Advance(3);
        // A clip still doubles it.
        play.Tap("adWatchedButton");
        stage.Advance(6);
        play.Tap("CollectButton");
        // The clip pays the 300 once more, on top of what was claimed.
        Await(() => Player.Coins == 5600);
        // Day 2 may take over after the first bonus and its doubling are finished.
        Await(() => Day() == 2 && IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        // Of the first day it says what that has brought, whatever the player's level is by now.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET xp = 1000000"));
        var days = Service<DailyBonuses>().RoundOf(Player.Pid).RewardData;
        // Day 1 keeps the 300 that it paid, while the raised xp lifts day 3, still to come, above
        // 500.
        Assert.True(days["1"].Coins == 300 && days["3"].Coins > 500);
        // The second bonus is on show and not collected, yet the coins owned must agree with the
        // database, which already has it.
        Assert.Equal(UserController.Instance.Purse.Owned.Coins, Service<Backend.Players.PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Fact]
    public void One_whose_answer_was_lost_comes_a_little_later_and_once()
    {
        // A creation time of 0 lies far enough back for a bonus to be due at once.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        Lose("/user/grantDailyBonus", 99);
        FetchExtended();
        // The server has granted and stored the bonus, though the client has not heard of it.
        Await(() => Service<Backend.Players.PlayerStore>().Find(Player.Pid)!.Coins == 5300);
        stage.Advance(20);
        Assert.False(DailyBonusController.Instance.IseligibleForBonus);
        Lose("/user/grantDailyBonus", 0);
        // Once answers get through again, the client must ask by itself within a minute.
        stage.Step(60);
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        stage.Advance(1);
        // The repeated request brings the bonus to be collected, so it is held back as usual.
        Assert.Equal(5000, Player.Coins);
        play.Tap("claimButton");
        Await(() => Player.Coins == 5300);
        FetchReceipt();
        // The grant was asked for several times, and the balance must still contain it once.
        Assert.Equal(5300, Player.Coins);
    }

    /// <summary>At a table everybody sees all that they own: from then on nothing leaves the purse again.</summary>
    /// <param name="isOpen">Whether the player is called to the table while they look at the bonus.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void Who_plays_before_collecting_it_has_it_in_the_purse_and_keeps_it_there(bool isOpen)
    {
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        FetchExtended();
        if (isOpen) Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        JoinTable();
        // 5,200 is the 5,000 with the bonus of 300, less the 100 that joining the table took.
        Await(() => SceneController.Instance.IsInGame() && Player.Coins == 5200);
        GameController.Instance.ManualUserLeaveGame();
        // Gathers the balances seen while waiting, so that even a brief drop back to the amount
        // without the bonus fails the test.
        var seen = new HashSet<long>();
        Await(() =>
        {
            seen.Add(Player.Coins);
            return IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP);
        });
        stage.Advance(1);
        seen.Add(Player.Coins);
        play.Tap("claimButton");
        stage.Advance(3);
        // Collecting changes nothing here, as the 300 were already shown at the table.
        Assert.Equal([5200], seen.Append(Player.Coins).Distinct());
        Assert.False(DailyBonusController.Instance.IseligibleForBonus);
    }

    /// <summary>The back end has given it, and won't say so again.</summary>
    /// <param name="plays">Whether the game is closed at a table, where the balance is shown with it.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void Who_closes_the_game_before_collecting_it_is_shown_it_the_next_time_and_once(bool plays)
    {
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        FetchExtended();
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        if (plays)
        {
            JoinTable();
            Await(() => SceneController.Instance.IsInGame() && Player.Coins == 5200);
            stage.Advance(2);
        }
        // Starts the game again while the bonus is uncollected, so it has to come from what the
        // device kept.
        BeginAnew();
        if (plays)
        {
            Await(() => play.Texts.Contains("Your game is still on"));
            stage.Advance(1);
            // The notice about the running game has to go before the bonus can show.
            PopupController.Instance.HideAllActivePopups();
        }
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        stage.Advance(1);
        var owned = plays ? 5200 : 5300;
        // Who was at a table has seen the full balance, and it stays so. Otherwise the 300 are
        // held back again: 5,000 now and 5,300 after the claim.
        Assert.Equal(plays ? owned : 5000, Player.Coins);
        Assert.True(DailyBonusController.Instance.CanDouble);
        play.Tap("claimButton");
        Await(() => Player.Coins == owned);
        // The database had the bonus from the start, so claiming must not add it a second time.
        Assert.Equal(owned, Service<Backend.Players.PlayerStore>().Find(Player.Pid)!.Coins);
        // Once collected, the kept bonus must be gone at the next start.
        BeginAnew();
        Await(() => DailyBonusController.Instance.IsInitialized());
        Assert.False(DailyBonusController.Instance.IseligibleForBonus);
    }

    [Fact]
    public void One_that_was_left_is_neither_another_players_nor_shown_in_the_place_of_the_next()
    {
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        FetchExtended();
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        // Read as its owner, since the next lines look at the same setting as another player.
        var (pid, given) = (DuzuCache.Pid, DuzuCache.GivenBonus!);
        DuzuCache.Pid = "1";
        // What is kept belongs to one player, so under another id there is nothing.
        Assert.Null(DuzuCache.GivenBonus);
        DuzuCache.Pid = pid;
        Assert.Equal(300, given.bMeta.coins);
        Backend.ServerTime.Ahead += TimeSpan.FromSeconds(DailyBonuses.SecondsLeft + 5);
        BeginAnew();
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        // The kept bonus of day 1 must give way to that of the new day.
        Assert.Equal(2, DailyBonusController.Instance.ProgressiveDbData.CurrentDay);
    }

    [Fact]
    public void A_day_that_brings_several_things_says_all_of_them()
    {
        // Set before the player's data is fetched, as the grant is made from this content: a
        // single day with coins, cash and a chest.
        SetContent("dailyBonus", """{ "days": [{ "rewards": [{ "coins": 70, "cash": 3, "chests": { "reward": { "SILVER": { "count": 1 } } } }] }] }""");
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        FetchExtended();
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        stage.Advance(1);
        play.KeepPicture("bonus");
        // One text must name all three, not three texts one each.
        Assert.Contains(play.Texts, text => text.Contains("70") && text.Contains('3') && text.Contains("Silver"));
    }

    [Fact]
    public void What_servers_say_is_shown_and_held_back_until_it_is_collected()
    {
        var told = Documents.Read("DailyBonus/extended.json");
        DailyBonusController.Instance.OnUserGetResponse(Records.Read<PDBData>(told["pdbMeta"]), told["pdbGrantEligible"].Bool);
        // The 700 of day 3 are taken off the shown balance as soon as the server tells of them:
        // 5,000 less 700 is 4,300.
        Assert.Equal((3, 700, 4300), (DailyBonusController.Instance.ProgressiveDbData.CurrentDay, DailyBonusController.Instance.GetCoinsReward(), Player.Coins));
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        play.Tap("claimButton");
        Await(() => Player.Coins == 5000);
    }

    [Fact]
    public void The_plain_one_says_what_a_clip_makes_of_it()
    {
        DailyBonusController.Instance.OnUserGetResponse(new() { daily_bonus_granted = true, bMeta = new() { coins = 450 } }, false);
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.DAILY_BONUS_POPUP));
        Assert.Contains("450", play.Text("RewardText"));
        // A clip doubles it, so the offer must end with twice 450.
        Assert.Contains(play.Texts, text => text.StartsWith("Watch", StringComparison.Ordinal) && text.EndsWith("900", StringComparison.Ordinal));
    }

    [Fact]
    public void Where_it_does_not_double_in_its_place_it_comes_on_cards_that_offer_that()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_PDB_NON_PAYER_2X, 2);
        var told = Documents.Read("DailyBonus/extended.json");
        // Marks day 3, the current day of this document, for the offer, which together with the
        // experiment moves the doubling to the cards.
        told["pdbMeta"]["progressiveDbData"]["config"]["3"]["2x"] = true;
        DailyBonusController.Instance.OnUserGetResponse(Records.Read<PDBData>(told["pdbMeta"]), false);
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        play.Tap("claimButton");
        Await(() => play.Find("ActionButton") != null);
        // Turning down the clip still pays the plain bonus, 4,300 and 700.
        play.Tap("CollectButton");
        Await(() => Player.Coins == 5000);
    }

    /// <summary>A server that only tells the amounts: they have a popup of their own.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Mere_amounts_are_collected_in_the_next_step_however_that_is_closed(bool isClosed)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_PDB_NON_PAYER_2X, 2);
        var told = Documents.Read("DailyBonus/extended.json")["pdbMeta"];
        // Without the reward there are just the amounts, which leads the claim to the popup for
        // them.
        told["progressiveDbData"].Remove("reward");
        DailyBonusController.Instance.OnUserGetResponse(Records.Read<PDBData>(told), false);
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        play.Tap("claimButton");
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_REWARD_POPUP));
        stage.Advance(1);
        Assert.Contains("700", play.Texts);
        // The first claim opens the next step and pays nothing yet.
        Assert.Equal(4300, Player.Coins);
        // Closing the popup must pay just as its button does, or the coins would stay held back.
        if (isClosed) PopupController.Instance.HidePopup(POPUPS.DAILY_BONUS_PROGRESSIVE_REWARD_POPUP);
        else play.Tap("OkayButton");
        Await(() => Player.Coins == 5000);
    }
}

/// <summary>
/// Checks when the bonus and its reminder come, with the server's answers taken from documents.
/// </summary>
public sealed class DailyBonusDocumentTests() : DocumentedLobby("DailyBonus")
{
    private static DailyBonusController Bonus => DailyBonusController.Instance;

    /// <summary>
    /// Finds the planned notification by its text in the current language. The result is its delay
    /// in milliseconds, or null if none is planned.
    /// </summary>
    private static long? Reminder =>
        TW.TWSDK.LNInstance.GetScheduledLocalNotifID().Select(id => TW.TWSDK.LNInstance.GetLNInfoById(id)!)
            .FirstOrDefault(planned => planned.message == LanguageManager.Instance.GetText("LOCAL_NOTIF_DAILYBONUS_ACTION"))?.delayTime;

    [Fact]
    public void It_comes_when_the_server_says_so_and_so_does_its_reminder()
    {
        // Collects without the popup: closes whatever is open and disposes what Collect returns,
        // if anything.
        void Collect()
        {
            Await(() => Bonus.IseligibleForBonus);
            PopupController.Instance.HideAllActivePopups();
            Bonus.Collect()?.Dispose();
        }
        Collect();
        // Empties the plan, so that the null below speaks of what happened since.
        TW.LocalNotif.Forget();
        unsigned = "/user/grantDailyBonus";
        // Names no bonus but the new way of granting, so the client has to ask the server for one.
        Bonus.OnUserGetResponse(null, pdbNewGrantFlow: true);
        Collect();
        Assert.Null(Reminder);
        // A new day is asked for, too, and the documents would tell of the last one again.
        said["/user/getUserExtendedInfo"] = "{}";
        stage.Step(86_400);
        Await(() => Bonus.ProgressiveDbData.CurrentDay == 4);
        // 79,200,000 milliseconds are 22 hours.
        Assert.Equal(79_200_000, Reminder);
    }

    /// <summary>Hours since midnight.</summary>
    [Theory]
    [InlineData(20, 20)]
    [InlineData(23, 33)]
    [InlineData(28, 35)]
    public void What_falls_into_the_night_is_told_in_the_morning(int due, int told)
    {
        // Both numbers count hours from today's local midnight. A bonus due at 20 is told on time,
        // one at 23 waits until 33, which is nine the next morning, and one at 28, four at night,
        // until 35, which is eleven.
        var now = Clock.UtcNow.ToLocalTime();
        TW.LocalNotif.Forget();
        Bonus.SetReminder(null);
        var left = (int)(now.Date.AddHours(due) - now).TotalSeconds;
        Bonus.OnUserGetResponse(new() { daily_bonus_granted = true, time_remaining_in_next_collect = left }, pdbNewGrantFlow: false);
        // The delay is in milliseconds, and the time left was cut to whole seconds, hence the
        // tolerance of one.
        Assert.Equal((now.Date.AddHours(told) - now).TotalSeconds, Reminder!.Value / 1000.0, 1.0);
    }
}
