/*
 * Starts the back end with a clock that is days or years off, puts it right again, and checks that
 * the player has lost nothing and was paid nothing twice. Begin moves the events so that they are
 * running, the tests give the player points, passes and cards, and StartWith goes through the
 * wrong and the right time. What is compared is the state saved in the database, read anew through
 * Read, and the ledger of payments. Content that is set with SetContent moves the beginning of
 * seasons and quests where a test needs a new one.
 */
using System.Text.Json;
using Duzu.Backend.Album;
using Duzu.Backend.CollectionEvent;
using Duzu.Backend.DailyChallenge;
using Duzu.Backend.Inventory;
using Duzu.Backend.Leagues;
using Duzu.Backend.MiniEvent;
using Duzu.Backend.Pass;
using Duzu.Backend.Quests;

namespace Duzu.Tests;

/// <summary>What goes by the calendar: quests, passes, leagues, and all kinds of events.</summary>
public sealed class WrongClockTests : OnlineLobby
{
    private T Read<T>() where T : PlayerState, new() => Service<PlayerStates>().Read<T>(Player.Pid);

    private void Give(string reward) => Service<Grants>().Give(Player.Pid, "test", JsonSerializer.Deserialize<Reward>(reward, JsonSerializerOptions.Web)!);

    /// <summary>Begins some hours after the start of all events, with a player whose level lets them take part.</summary>
    private void Begin()
    {
        // Replace changes nothing if it doesn't find the date, so these dates have to be the same
        // as in the shipped content. If they differ, the events keep their shipped beginning and
        // the tests depend on the day they run.
        SetContent("miniEvents", QuietDays.Shipped("miniEvents").Replace("2026-01-10T06:00:00Z", $"{Calendar.Now.AddHours(-5):O}"));
        SetContent("collectionEvent", QuietDays.Shipped("collectionEvent").Replace("2026-01-03T10:00:00Z", $"{Calendar.Now.AddHours(-5):O}"));
        // Sets the experience through the purse, as the level is worked out from it. The game
        // starts anew afterwards to learn of the level and the moved events.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(9)));
        BeginAnew();
    }

    /// <summary>Starts the back end and the game with a clock that is wrong by so many days, and once more with the right one.</summary>
    private void StartWith(int days)
    {
        // The shifts add up: after -40 days, another 40 lead back to the right time. The game
        // starts at both times, so the player's state is brought up to date under the wrong clock,
        // too.
        foreach (var away in new[] { days, -days })
        {
            RestartBackend(TimeSpan.FromDays(away));
            BeginAnew();
        }
    }

    private long LeaguePoints() => backend.Database.Query("SELECT sum(points) FROM leagueMembers", row => row.GetInt64(0))[0];
    /// <summary>
    /// Ordered by id, so that everything after a remembered count was entered later.
    /// </summary>
    private List<string> Ledger() => backend.Database.Query("SELECT reason FROM ledger ORDER BY id", row => row.GetString(0));

    [Theory]
    [InlineData(-9 * 365), InlineData(8 * 365), InlineData(-40), InlineData(100)]
    public void A_start_with_a_wrong_clock_costs_nothing_and_pays_nothing_twice(int days)
    {
        Begin();
        var (quests, events, tokens) = (Service<WeeklyQuests>(), Service<MiniEvents>(), Service<CollectionEvents>());
        backend.Database.Change(() =>
        {
            var league = Read<LeagueState>();
            league.league = 3;
            Service<PlayerStates>().Save(league);
            var challenge = Read<ChallengeState>();
            challenge.stars = 2;
            Service<PlayerStates>().Save(challenge);
            Give("""{ "assets": { "rent": { "dice": { "id": { "16": 604800000 } } } } }""");
            Give("""{ "seasonPass": { "track": "Gold" } }""");
            Service<Passes>().Give(Player.Pid, 1000);
            Give("""{ "vantor": [{ "album": { "cardPack": { "id": "GOLD" }, "fallback": { "coins": 50 } } }] }""");
            quests.Begin(Player.Pid);
            Assert.True(quests.OwnPass(Player.Pid, ""));
            quests.FinishMilestone(Player.Pid);
            events.Unlock(Player.Pid);
            Assert.Equal(12, events.GiveKeys(Player.Pid, 12));
            Assert.True(tokens.Add(Player.Pid, 25) == 25);
        });
        // The newcomers' quest waits for the next week.
        WinGames(1, homes: 4);
        // Gathers what must be the same afterwards in one tuple, which Assert.Equal compares by
        // value. The "is var" patterns always match and merely give each state a name inside the
        // expression. League points count only for a clock that was behind; otherwise zero stands
        // on both sides.
        object Standing() => (
            Read<PassState>() is var pass ? (pass.season, pass.points, pass.isGold) : default,
            Read<QuestState>() is var quest ? (quest.quest, quest.hasBegun, quest.hasPass, quest.steps[0].counts.Sum()) : default,
            Read<AlbumState>() is var album ? (album.season, album.worth, album.cards.Values.Sum()) : default,
            Read<MiniEventState>() is var mini ? (mini.number, mini.isUnlocked, mini.keys) : default,
            Read<CollectionState>() is var collection ? (collection.season, collection.points) : default,
            Read<ChallengeState>() is var challenge ? (challenge.season, challenge.stars) : default,
            Service<Items>().Rented(Player.Pid)["dice"].ContainsKey("16"),
            // A week that has seemed to be over begins anew, in the same league.
            Read<LeagueState>().league, days < 0 ? LeaguePoints() : 0);
        var (before, paid) = (Standing(), Ledger().Count);

        // The same mistake is made twice, because what is put right after the first time must not
        // be lost or paid out at the second.
        StartWith(days);
        StartWith(days);
        Assert.Equal(before, Standing());
        // Starts on other days may bring a daily bonus. Any other new entry would be a reward paid
        // again.
        Assert.All(Ledger().Skip(paid), reason => Assert.Equal("daily bonus", reason));
        // What could be collected waits by now, and isn't there a second time.
        var season = Service<Passes>().PassOf(Player.Pid);
        Assert.Equal((season.CurrentMilestone, season.CurrentMilestone), (season.FreeRewardCollected, season.TokkaraPassRewardCollected));
        // Each milestone reached leaves two rewards to collect, a free one and one of the pass: 3
        // milestones would make 6.
        Assert.Equal(2 * season.CurrentMilestone, Read<PassState>().uncollected.Count);
        var state = Read<QuestState>();
        Assert.True(state.steps[0] is { isPaid: true, isPassPaid: true } step && step.paid.All(isPaid => isPaid));
        Assert.Equal(state.steps[0].paid.Length + 2, state.left.Count);
        // A keeper ends both: what was paid for goes on, and no newcomers' quest comes before it.
        foreach (var name in new[] { "seasons", "quests" }) SetContent(name, QuietDays.BeginAt(Calendar.Now.AddMinutes(-1).UtcDateTime, QuietDays.Shipped(name)));
        BeginAnew();
        // The new season starts from zero points but keeps the gold track, and the new quest keeps
        // its pass.
        Assert.Equal((0, true, false, true), (Read<PassState>().points, Read<PassState>().isGold, Read<PassState>().isDiamond, Read<QuestState>().hasPass));
        Assert.Equal(Read<PassState>().season, Service<Passes>().PassOf(Player.Pid) is var goesOn ? int.Parse(goesOn.eventId) : 0);
        // Places among others are shared out once; where the clock was ahead, that was then.
        RestartBackend(TimeSpan.FromDays(4));
        BeginAnew();
        Assert.Equal(days < 0 ? 1 : 0, Read<CollectionState>().results.Count);
    }

    [Fact]
    public void A_paid_pass_goes_on_where_a_clock_that_was_ahead_has_led_the_player_before()
    {
        Begin();
        // The next season and quest begin tomorrow, so a clock that is two days ahead has already
        // led the player into them.
        foreach (var name in new[] { "seasons", "quests" }) SetContent(name, QuietDays.BeginAt(Calendar.Now.AddDays(1).UtcDateTime, QuietDays.Shipped(name)));
        StartWith(2);
        backend.Database.Change(() =>
        {
            // The passes are bought after the clock is right again, so they belong to the season
            // and quest of today, while the later ones have been visited without a pass.
            Give("""{ "seasonPass": { "track": "Gold" } }""");
            Assert.True(Service<WeeklyQuests>().OwnPass(Player.Pid, ""));
        });
        var (season, quest) = (Read<PassState>().season, Read<QuestState>().quest);
        RestartBackend(TimeSpan.FromDays(2));
        BeginAnew();
        // Two days later the next season and quest have really begun. Both numbers go up by one,
        // and the passes have to come along although the player had been there before.
        Assert.Equal((season + 1, true, quest + 1, true),
            (Read<PassState>().season, Read<PassState>().isGold, Read<QuestState>().quest, Read<QuestState>().hasPass));
    }

    [Theory, InlineData(-9 * 365), InlineData(-2), InlineData(100)]
    public void A_paid_pass_goes_on_where_the_first_start_after_another_beginning_has_a_wrong_clock(int days)
    {
        Begin();
        backend.Database.Change(() =>
        {
            Give("""{ "seasonPass": { "track": "Gold" } }""");
            Assert.True(Service<WeeklyQuests>().OwnPass(Player.Pid, ""));
        });
        // The beginning is moved to a minute ago after the passes were bought. The next start thus
        // meets the new beginning and the wrong clock at the same time.
        foreach (var name in new[] { "seasons", "quests" }) SetContent(name, QuietDays.BeginAt(Calendar.Now.AddMinutes(-1).UtcDateTime, QuietDays.Shipped(name)));
        StartWith(days);
        Assert.Equal((true, true), (Read<PassState>().isGold, Read<QuestState>().hasPass));
    }

    [Fact]
    public void Who_comes_by_a_clock_that_is_behind_and_then_not_before_the_event_is_over_has_what_they_had_won()
    {
        Begin();
        Assert.Equal(25, Service<CollectionEvents>().Add(Player.Pid, 25));
        // The shifts add up here as well: the first start is 40 days behind, the second 4 days
        // ahead of the true time, with none at the right time in between.
        foreach (var away in new[] { -40, 44 })
        {
            RestartBackend(TimeSpan.FromDays(away));
            BeginAnew();
        }
        Assert.Equal((2, 1), (Read<CollectionState>().left.Count, Read<CollectionState>().results.Count));
    }

    [Theory, InlineData(-9 * 365), InlineData(8 * 365)]
    public void Newcomers_go_on_with_their_own_quest_after_it(int days)
    {
        LoseGames(1);
        Service<Database>().Change(() => Service<WeeklyQuests>().FinishMilestone(Player.Pid));
        StartWith(days);
        // More than one step shows that the newcomers' quest went on after its first milestone
        // instead of starting over or giving way to a weekly one.
        Assert.True(QuestController.Instance.IsCurrentEventStarterQuest && Read<QuestState>() is { hasBegun: true, steps.Count: > 1 });
    }
}
