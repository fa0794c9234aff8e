/*
 * Plays races with a client and a backend that run together, from joining to the prize. Begin sets
 * small, predictable content and connects, TakeOff joins the player through the popups, and Rival
 * joins somebody else directly in the backend. Games then bring points, by PlayGames for the
 * player and by Play for rivals, and the tests compare what the client shows with what the backend
 * pays. Connect has the client told anew, RestartBackend shows what outlasts a restart, and
 * ServerTime.Ahead moves the backend's clock, so that hours or days pass at once.
 */
using System.Globalization;
using Duzu.Backend;
using Duzu.Backend.Race;

namespace Duzu.Tests;

public sealed class RaceTests : OnlineLobby
{
    private static RaceEventController Live => RaceEventController.Instance;
    private static RaceLevelController Race => RaceLevelController.Instance;

    /// <summary>Two levels of ten points, with two cups each. A pawn that comes home brings one, a win two more.</summary>
    /// <param name="rest">Hours after which computer players play; by default they don't.</param>
    /// <param name="games">The number of games that a player must have played to take part.</param>
    /// <param name="hoursAgo">The hours since the race began; it takes 96.</param>
    private void Begin(double rest = 100_000, int games = 0, double hoursAgo = 1)
    {
        // Only the first level takes its rest from the parameter; the second keeps 100000 hours.
        // The number is written in the invariant culture, because a decimal comma would break the
        // JSON.
        SetContent("raceHills", $$"""
            { "bundle": "race-hills", "version": 1, "levels": [
              { "target": 10, "rest": [{{rest.ToString(CultureInfo.InvariantCulture)}}, {{rest.ToString(CultureInfo.InvariantCulture)}}], "prizes": [{ "coins": 700 }, { "coins": 60 }] },
              { "target": 10, "rest": [100000, 100000], "prizes": [{ "cash": 9 }, { "cash": 3 }] }] }
            """);
        // An event of 96 hours comes back every 7 days, which the season test relies on. With four
        // racers and two cups a level, somebody can end without a prize.
        SetContent("race", $$"""
            { "when": {{Calendar.When(hoursAgo: hoursAgo, hours: 96, everyDays: 7)}}, "games": {{games}}, "racers": 4, "joinMinutes": 45,
              "points": { "home": 1, "win": 2 }, "computerNames": ["Clover", "Pepper", "Mochi", "Maple"], "openPopupAfterDeltaProgress": 1000, "openPromoPopupAfterGames": 0, "order": ["raceHills"] }
            """);
        // Both contents have to be set before this, as the client learns of them by connecting.
        // The check of Games shows that they have arrived.
        Connect();
        Assert.Equal(games, Live.Games);
    }

    /// <summary>
    /// By default worth 6 points, 4 for the pawns and 2 for the win. One such game stays below the
    /// target of 10, and two reach it with 12.
    /// </summary>
    private static GameResult Game(string pid, int homes = 4, bool won = true, GameType type = GameType.TYPE_1v1) =>
        new(pid, RuleType.CLASSIC, type, 0, 0, won, 0) { Homes = homes };

    /// <summary>
    /// Needs Begin first. Shown alone isn't enough for the race popup: Me is there only once the
    /// player has joined, and the tests that follow read it.
    /// </summary>
    private void TakeOff()
    {
        Live.Open();
        Await(() => IsShown(POPUPS.RACE_EVENT_PROMO_POPUP));
        stage.Advance(1);
        Tap("startButton");
        Await(() => IsShown(POPUPS.RACE_EVENT_POPUP) && Race.Me != null);
        stage.Advance(1);
    }

    /// <summary>
    /// Joins inside a database change, without a client. While the player's race still takes
    /// racers, the newcomer lands in it, so TakeOff has to come before this.
    /// </summary>
    private Player Rival()
    {
        var rival = Service<PlayerStore>().Create("DE", 0).Player;
        Service<Database>().Change(() => Service<Races>().Join(rival.Pid));
        return rival;
    }

    /// <summary>
    /// Takes the stake before it settles the game, as a rival has no client to do so. The race
    /// points follow from Settle and aren't written here.
    /// </summary>
    private void Play(string pid, GameResult game)
    {
        Service<Bets>().Take(pid, [pid], 100);
        Service<Bets>().Settle(pid, [game]);
    }

    [Fact]
    public void Two_people_in_a_race_see_each_other_come_further_at_once_and_the_lobby_tells_who_has_passed()
    {
        Begin();
        TakeOff();
        PlayGames(1, Game(Player.Pid, homes: 2, won: false));
        Connect();
        Await(() => Race.Me?.CurrentPoints == 2);
        stage.Advance(4);
        // The player must be present at the router before the rival joins, for the news has to
        // reach the client without a Connect from here on.
        Await(() => Service<Backend.Presence.Routers>().IsPresent(Player.Pid));
        var rival = Rival();
        // Nobody has asked for it.
        Await(() => Race.GetCachedLocalRank(rival.Pid) > 0);
        PopupController.Instance.HideAllActivePopups();
        Assert.Null(Race.OvertakenBy);
        // The rival's 6 points pass the player's 2. That gives the player rank 2 and makes the
        // rival OvertakenBy until the race is opened.
        Play(rival.Pid, Game(rival.Pid));
        Await(() => Race.Me?.Rank == 2);
        Assert.Equal((rival.Pid, 6), (Race.OvertakenBy?.Pid, Race.Event.playersInfo[0].CurrentPoints));
        Live.Open();
        // Seen, it's no news any more.
        Await(() => Race.OvertakenBy == null);
        Assert.Contains(rival.Name, play.Texts);
        // A new start of the game forgets none of it.
        LoginController.Instance.ReloadGame();
        Await(() => !InLobby);
        Await(() => Vantor.VantorController.Instance.sessionInitialized);
        // The server hasn't answered yet, so points and names here come from what the client has
        // kept. Only the Connect below brings the server's own word.
        Assert.Equal((false, 2, rival.Name), (Vantor.VantorController.Instance.HasServerAnswered, Race.Me?.CurrentPoints, Race.Event.playersInfo[0].Name));
        Await(AllIsAnswered);
        Connect();
        Assert.Equal((false, 2, 1), (Race.canShowRedDot(), Race.GetCachedLocalRank(Player.Pid), Race.GetCachedLocalRank(rival.Pid)));
    }

    /// <summary>
    /// The promo popup for the next try mustn't push itself in front of the chest, so time passes
    /// before this is checked. It ends only when the chest is closed, after which callers may
    /// compare coins.
    /// </summary>
    private void OpenChest()
    {
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP) && play.Texts.Contains("Prize chest"));
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.RACE_EVENT_PROMO_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(2);
    }

    [Fact]
    public void Balloons_that_pass_each_other_stay_alike_when_the_window_changes()
    {
        Begin();
        TakeOff();
        stage.Fit(new(720, 1280));
        stage.Advance(1);
        var racers = stage.Scenes.FindComponents<RaceProgressMarker>(false).ToArray();
        // The window changes a tenth into the pass, while the balloon's scale is still moving.
        // Afterwards all scales must be equal; the count of four makes sure that this isn't true
        // merely for want of balloons.
        racers[0].Pass(isAhead: true);
        stage.Advance(.1);
        stage.Fit(new(1920, 1010));
        stage.Advance(1);
        Assert.Equal(4, racers.Length);
        Assert.Single(racers.Select(racer => racer.Object.FindDeep("racingObject")!.Frame.Scale).Distinct());
    }

    [Fact]
    public void Who_comes_in_gets_the_cup_of_their_place_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        TakeOff();
        var rival = Rival();
        Play(rival.Pid, Game(rival.Pid));
        Play(rival.Pid, Game(rival.Pid));
        // A game that was left brings nothing. The next two bring 6 each, the private one
        // included, so the player comes in with 12, behind the rival who did so first.
        PlayGames(1, Game(Player.Pid) with { HasLeft = true });
        Assert.Equal(0, Race.Me!.CurrentPoints);
        PlayGames(1, Game(Player.Pid));
        PlayGames(1, Game(Player.Pid, type: GameType.TYPE_PRIVATE));
        var coins = Player.Coins;
        // The finish is in, but its result hasn't been fetched; it has to outlast the restart.
        RestartBackend();
        Await(() => IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        stage.Advance(1);
        Assert.Contains("Your place: 2", play.Texts);
        // The first answer to the collecting is lost, so the client has to ask again. The position
        // is kept beforehand, and both taps go to the same spot even if the button changes after
        // the first.
        Lose(FeatureApiRoutes.CollectReward);
        var button = play.Find("collectBtn")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        OpenChest();
        RestartBackend();
        // Connecting twice after another restart gives a second payment the chance to show. It
        // must stay at 60 coins for place 2, with level 2 waiting to be started.
        Connect();
        Connect();
        Assert.Equal((coins + 60, null, 2, FeatureUserState.USER_PAUSED), (Player.Coins, Race.Event.result, Race.Event.currentLevel, Race.Event.state));
        Await(() => IsShown(POPUPS.RACE_EVENT_PROMO_POPUP));
    }

    [Fact]
    public void Who_collects_a_cup_while_the_race_is_told_anew_isnt_offered_it_again()
    {
        Begin();
        TakeOff();
        PlayGames(2, Game(Player.Pid));
        Connect();
        Await(() => IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        stage.Advance(1);
        Connect();
        // Holds back the answer, so that the Connect below tells of the race while the cup is
        // still being collected. Until then the button is locked, and afterwards the end popup
        // mustn't come back.
        var cup = Delay(FeatureApiRoutes.CollectReward);
        Tap("collectBtn");
        stage.Advance(3);
        Assert.False(play.Find("collectBtn")!.GetComponent<Engine.Button>()!.Interactable);
        Connect();
        cup.Arrive();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
    }

    [Fact]
    public void When_all_cups_are_taken_the_race_is_over_and_the_level_waits_for_another_try()
    {
        Begin();
        TakeOff();
        var rivals = new[] { Rival(), Rival() };
        PlayGames(1, Game(Player.Pid));
        // Each rival comes in with 12 points and takes one of the two cups. The player, with 6, is
        // third: the race ends for them without a reward, and currentLevel stays 1.
        foreach (var rival in rivals)
        {
            Play(rival.Pid, Game(rival.Pid));
            Play(rival.Pid, Game(rival.Pid));
        }
        Await(() => Race.Event.result != null);
        Assert.Equal((3, 0, 1), (Race.Event.result!.rank, Race.Event.result.reward.Length, Race.Event.currentLevel));
        // It counts for nothing any more.
        PlayGames(1, Game(Player.Pid));
        Await(() => IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        stage.Advance(1);
        // Coins are read after the last game, so its stake and winnings don't blur the check that
        // "okBtn" pays nothing.
        var coins = Player.Coins;
        Tap("okBtn");
        Await(() => Race.Event is { result: null, state: FeatureUserState.USER_PAUSED });
        Assert.Equal(coins, Player.Coins);
    }

    [Fact]
    public void A_race_without_a_cup_is_news_until_two_days_after_its_event()
    {
        // Six of the 96 hours are left. A day ahead is 18 hours after the end, so the result is
        // still told; three days ahead is 66 hours after it, beyond the two days.
        Begin(hoursAgo: 90);
        TakeOff();
        PopupController.Instance.TryClosingActivePopup();
        foreach (var (days, isNews) in new[] { (1, true), (3, false) })
        {
            ServerTime.Ahead = TimeSpan.FromDays(days);
            Connect();
            Assert.Equal(isNews, Race.Event.result != null);
        }
    }

    [Fact]
    public void The_end_of_the_event_ends_every_race_and_what_it_brought_waits()
    {
        // The level reached before the race doubles the first cup, from 700 to 1400 coins.
        // Reaching 20 after joining mustn't change it.
        Levels.Reach(backend, 8);
        Begin();
        TakeOff();
        // It pays what it has shown all the same.
        Levels.Reach(backend, 20);
        PlayGames(1, Game(Player.Pid));
        PopupController.Instance.TryClosingActivePopup();
        // Eight days and one hour after the start, the second season has been running for 25
        // hours. The first ended 97 hours ago, but its result is still there, since a cup waits in
        // it.
        ServerTime.Ahead = TimeSpan.FromDays(8);
        RestartBackend();
        Connect();
        Assert.Equal((1, true, 2), (Race.Event.result!.rank, Race.Event.result.isTimeOver, Live.Info.Season));
        Live.Open();
        Await(() => IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        stage.Advance(1);
        var coins = Player.Coins;
        Tap("collectBtn");
        OpenChest();
        Assert.Equal(coins + 1400, Player.Coins);
    }

    [Fact]
    public void Who_watches_the_end_is_told_how_it_has_ended()
    {
        // At 95.9 of 96 hours, 6 minutes are left. Stepping the client on by 7 takes it past the
        // end, while the server still holds the race to be running.
        Begin(hoursAgo: 95.9);
        TakeOff();
        PlayGames(1, Game(Player.Pid));
        Connect();
        Await(() => Race.Me?.CurrentPoints > 0);
        Await(AllIsAnswered);
        // The server's clock is behind, and is asked now and then.
        var answers = 0;
        RaceEventController.Instance.Changed.Add(() => answers++);
        stage.Step(7 * 60);
        var since = Engine.Clock.Time;
        // Counts how often Changed is told in this gap. Fewer than 3 would mean that the client
        // has stopped asking, more than 9 that it asks without a pause.
        Await(() => answers > 2 && Engine.Clock.Time > since + 2);
        // Others ask, too, as when the link is made anew; only who never waits comes to more.
        Assert.InRange(answers, 3, 9);
        ServerTime.Ahead = TimeSpan.FromMinutes(7);
        Await(() => IsShown(POPUPS.VANTOR_END_RESULT_POPUP));
        Assert.Contains("Your place: 1", play.Texts);
    }

    [Fact]
    public void Computer_players_say_so_and_rise_by_themselves_the_same_for_whoever_looks()
    {
        Begin(rest: 4);
        TakeOff();
        Assert.All(Race.Event.playersInfo.Where(racer => racer.isComputer), racer => Assert.StartsWith(PlayerNames.Computer + " ", racer.Name));
        Await(() => Race.Event.playersInfo.Where(racer => racer.isComputer).Select(racer => racer.Name).Distinct().Count() == 3);
        var before = 0;
        for (var hour = 1; Race.Event.result == null; hour++)
        {
            // The event has 95 hours left, as one is gone at the start. This also keeps the loop
            // from running on if no result comes.
            Assert.InRange(hour, 1, 95);
            ServerTime.Ahead = TimeSpan.FromHours(hour);
            Connect();
            var standing = Race.Event.playersInfo.Select(racer => (racer.Pid, racer.CurrentPoints)).ToArray();
            RestartBackend();
            Connect();
            // Points and order must be the same after a restart, so the computers' progress can't
            // hang on what the backend had in memory.
            Assert.Equal(standing, Race.Event.playersInfo.Select(racer => (racer.Pid, racer.CurrentPoints)));
            // The player never plays and stays at 0, so the sum is that of three computers with at
            // most 10 points each. It may stand still from hour to hour, but not fall.
            Assert.InRange(standing.Sum(racer => racer.CurrentPoints), before, 30);
            before = standing.Sum(racer => racer.CurrentPoints);
        }
        Assert.InRange(Race.Event.result!.rank, 3, 4);
    }

    [Theory, InlineData("raceHills"), InlineData("raceSea"), InlineData("raceTowns")]
    public void Whoever_plays_three_games_in_a_row_mostly_wins_a_first_cup_and_whoever_rests_mostly_none(string course)
    {
        Begin();
        // Each course is put in the place of raceHills in turn, so that the same test judges all
        // three. It overwrites what Begin has set and has to come after it.
        SetContent("raceHills", File.ReadAllText(Sources.Inside("src", "Backend", "Features", "Race", "Content", course + ".json")));
        // Everybody is alone with the computer.
        SetContent("race", File.ReadAllText(Sources.Inside("src", "Backend", "Features", "Race", "Content", "race.json"))
            .Replace("\"joinMinutes\": 45", "\"joinMinutes\": 0").Replace("\"games\": 6", "\"games\": 0")
            .Replace("2026-01-05T12:00:00Z", Calendar.Now.AddHours(-1).ToString("O", CultureInfo.InvariantCulture)));
        RestartBackend();
        var races = Service<Races>();
        void Change(Action work) => Service<Database>().Change(work);
        var (keen, calm) = (Enumerable.Range(0, 40).Select(_ => Service<PlayerStore>().Create("DE", 0).Player.Pid).ToArray(), Enumerable.Range(0, 40)
            .Select(_ => Service<PlayerStore>().Create("DE", 0).Player.Pid).ToArray());
        foreach (var pid in keen.Concat(calm)) Change(() => races.Join(pid));
        // Counts players whose race has ended with or without a reward, as asked. Who has no
        // result yet counts for neither, and more than one result would throw.
        int Ended(string[] pids, bool withCup) =>
            pids.Count(pid => races.PayloadFor(pid, new Dictionary<string, int>()).RE.Values.SingleOrDefault() is { } result
                && result.RewardsJson.Count > 0 == withCup);
        ServerTime.Ahead = TimeSpan.FromMinutes(25);
        foreach (var pid in keen)
            foreach (var won in new[] { true, false, true }) Change(() => races.Count(Game(pid, won ? 4 : 1, won)));
        // At least 30 of 40 have to get a cup, and below at least 30 of the 40 who rest have to
        // get none. A range is checked, not an exact number, since single races may go the other
        // way.
        Assert.InRange(Ended(keen, withCup: true), 30, 40);
        ServerTime.Ahead = TimeSpan.FromHours(80);
        Assert.InRange(Ended(calm, withCup: false), 30, 40);
    }

    [Fact]
    public void Newcomers_are_left_alone_and_a_link_leads_to_the_race()
    {
        Begin(games: 2);
        // Among all events it has a lock, and no button that would open nothing.
        EventHubController.ShowEventHub();
        stage.Advance(1);
        // The label texts are compared as a whole, so a button with a caption on the locked card
        // would fail the test.
        var card = PopupPool.instance!.Object.GetComponentsInChildren<EventHubCard>().Single(card => card.Entry.Name == "race_event_locked");
        Assert.Equal(["Balloon race", "2 games"],
            card.Object.GetComponentsInChildren<Engine.Label>().Select(label => label.Text).Where(text => text.Length > 0));
        PopupController.Instance.HideAllActivePopups();
        PopupSurfacingHelper.OnPromoUIActionTrigger("/feature/raceevent");
        stage.Advance(1);
        Assert.Contains("Opens after 2 games", play.Texts);
        PlayGames(2, Game(Player.Pid));
        Connect();
        PopupSurfacingHelper.OnPromoUIActionTrigger("/feature/raceevent");
        Await(() => IsShown(POPUPS.RACE_EVENT_PROMO_POPUP));
        stage.Advance(1);
        // Who leaves before the answer isn't led there.
        play.Tap("startButton");
        PopupController.Instance.TryClosingActivePopup();
        Await(() => Race.Me != null);
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.RACE_EVENT_POPUP));
    }
}
