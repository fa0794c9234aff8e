/*
 * Plays leagues end to end, with the game's client and a back end whose services the tests can
 * reach through Service. Begin stores a small league setup and signs in again; games are then
 * settled on the back end, and the tests wait until LeagueController has heard of the points. Time
 * has two sides: ServerTime.Ahead moves the back end, ComeBackAfter the client, and WaitUntil
 * moves both. Call Begin before anything that counts points, since the expected numbers come from
 * its table.
 */
using System.Globalization;
using Duzu.Backend;
using Duzu.Backend.Leagues;

namespace Duzu.Tests;

public sealed class LeagueTests : OnlineLobby
{
    private static LeagueController League => LeagueController.Instance;
    /// <summary>
    /// Use it only once the player is in a group; before that, tests match GetMyPlayerInfo()
    /// against a pattern, which also copes with null.
    /// </summary>
    private static LeaguePlayerInfo Me => League.GetMyPlayerInfo()!;

    /// <summary>Two leagues with groups of five; computer players hardly play.</summary>
    private void Begin(double gamesADay = .001)
    {
        // The season is already 30 hours old, lasts 166 hours and comes every 168, which leaves
        // two hours of cooldown. Numbers and dates are written with the invariant culture, because
        // a decimal comma would break the JSON.
        SetContent("leagues", $$"""
            { "begins": "{{Calendar.Now.AddHours(-30).ToString("O", CultureInfo.InvariantCulture)}}", "days": 7, "hours": 166, "unlockLevel": 1, "players": 5, "joinHours": 24, "headStart": 1,
              "points": { "win": { "TYPE_1v1": 30 }, "home": 5 }, "computerNames": ["Clover", "Pepper", "Mochi", "Maple", "Crumb"],
              "leagues": [
                { "name": "Bronze", "icon": "badge_bronze", "upTo": 1, "downFrom": 0, "gamesADay": {{gamesADay.ToString(CultureInfo.InvariantCulture)}},
                  "prizes": [{ "upTo": 1, "coins": 700 }, { "upTo": 2, "coins": 60 }], "promotion": { "cash": 3 } },
                { "name": "Silver", "icon": "badge_silver", "upTo": 0, "downFrom": 3, "gamesADay": 1, "prizes": [{ "upTo": 1, "coins": 900 }] }] }
            """);
        // The client signed in before this content was set, so it has to be told again; the level
        // asserted below shows that the new setup has arrived.
        SignInAgain();
        Assert.Equal(1, League.LeagueEnableLevel);
    }

    /// <summary>Tells the game what a login would tell of leagues at this moment.</summary>
    private void SignInAgain()
    {
        // The standing goes through a node and is read back, the way a login's text would reach
        // the client.
        League.OnOnlineLogin(Records.Read<LeagueLogin>(Records.ToNode(Service<Database>().Change(() => Service<WeeklyLeagues>().StandingOf(Player.Pid)))));
        League.CheckAndShowLeagueAutoPopup();
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Only_who_knows_the_game_with_fewer_leagues_hears_of_new_ones(bool knowsFewer)
    {
        BeginAnew();
        // As on a device that the player has just come to.
        DuzuCache.canShowAdditionalTierFTUE = true;
        // Who knows fewer leagues gets two logins, without and then with the additional ones, and
        // the flag stays true. Who sees them all at the first login must have it turned off.
        foreach (var hasMore in knowsFewer ? [false, true] : new[] { true })
        {
            var told = Service<Database>().Change(() => Service<WeeklyLeagues>().StandingOf(Player.Pid));
            told.additionalTiersExpOn = hasMore;
            League.OnOnlineLogin(told);
        }
        Assert.Equal(knowsFewer, DuzuCache.canShowAdditionalTierFTUE);
    }

    [Fact]
    public void Nobody_can_ask_a_computer_to_be_a_friend_whose_line_a_player_had()
    {
        // One card serves both players, the person first, so a button left over from the earlier
        // line would be noticed.
        var line = Views.Create("Widgets/LeagueCard").GetComponent<LeagueCard>()!;
        bool CanBeAsked(string pid)
        {
            line.SetInfo(new() { CanAsk = true, LeaguePlayerInfo = new() { Pid = pid } });
            // The card has to keep to its decision when friend requests change, too. CanAsk is
            // true both times, so the pid alone makes the difference.
            FriendRequestService.Instance.OnFriendRequestsUpdate.Tell();
            return line.Object.FindDeep("friendRequestButtonUI")!.IsActive;
        }
        Assert.True(CanBeAsked("47700158"));
        Assert.False(CanBeAsked("BOT7"));
    }

    /// <summary>Lets time go by on both sides, until so long after the beginning.</summary>
    private void WaitUntil(TimeSpan since)
    {
        // Must come before Ahead is set, since the client sleeps for the difference. Time counts
        // from the start of the test, not of the season: from 137 hours to seven days are 31 hours
        // of sleep.
        ComeBackAfter((since - ServerTime.Ahead).TotalSeconds);
        ServerTime.Ahead = since;
        // After a long sleep the game begins anew.
        Await(AllIsAnswered);
        // The league is asked for again only when the line to the server is open.
        Await(RouterController.Instance.IsConnected);
        League.retryAfterTimeOut();
    }

    /// <summary>The coins and cash that leagues have paid, by the back end's ledger.</summary>
    private (long Coins, long Cash) Paid =>
        Service<Database>().Query("SELECT coalesce(sum(coins), 0), coalesce(sum(cash), 0) FROM ledger WHERE pid = $pid AND reason LIKE 'league%'",
            row => (row.GetInt64(0), row.GetInt64(1)), ("$pid", Player.Pid))[0];

    /// <summary>Waits for the league's result: after a week away, other popups come first.</summary>
    private void AwaitResult() => AwaitTurn(POPUPS.LEAGUES_RESULT_POPUP);

    /// <summary>
    /// Unless told otherwise this is a won 1v1, worth 30 points by Begin's table; tests set Homes
    /// or LeagueFactor by "with".
    /// </summary>
    private static GameResult Game(string pid, bool won = true, GameType type = GameType.TYPE_1v1) => new(pid, RuleType.CLASSIC, type, 0, 0, won, 0);

    private void Open()
    {
        ActionShowPopup.Create(POPUPS.LEAGUES_POPUP).RunAction();
        Await(() => IsShown(POPUPS.LEAGUES_POPUP));
        stage.Advance(1);
    }

    [Fact]
    public void The_first_game_brings_the_player_into_a_group_and_who_wins_passes_others_before_their_eyes()
    {
        Begin();
        Open();
        Assert.Contains("Your first game of the week puts you in a group.", play.Texts);
        // A private game must not bring the player into a group; the exact 30 points after the
        // next game show that it added nothing.
        PlayGames(1, Game(Player.Pid, type: GameType.TYPE_PRIVATE));
        Assert.False(League.CanAssignLeagues());
        PlayGames(1, Game(Player.Pid));
        Await(() => League.GetMyPlayerInfo() is { Points: 30, Rank: 1 });
        Assert.Equal(5, League.GetLeaguesLeaderBoardData().Count);

        // The rival plays on the back end alone, so this client can learn of it only from the
        // server. A win and four homes make 30 + 4 × 5 = 50 points, which pass the player's 30.
        var rival = Service<PlayerStore>().Create("DE", 0).Player;
        Service<Bets>().Take(rival.Pid, [rival.Pid], 100);
        Service<Bets>().Settle(rival.Pid, [Game(rival.Pid) with { Homes = 4 }]);
        // Nobody has asked for it.
        Await(() => Me.Rank == 2);
        Assert.Equal((rival.Pid, 50), (League.GetLeaguesLeaderBoardData()[0].Pid, League.GetLeaguesLeaderBoardData()[0].Points));
        // The fall from place 1 to 2 is shown in the lobby, so the popup has to be out of the way.
        PopupController.Instance.TryClosingActivePopup();
        Await(() => play.Texts.Contains("↓1"));
    }

    [Fact]
    public void Who_has_come_back_into_a_game_is_told_what_that_one_brings()
    {
        Begin();
        PlayGames(1, Game(Player.Pid));
        // The loaded 30 points are the base from which the next game's gain is reckoned.
        Await(() => League.GetMyPlayerInfo() is { Points: 30 } && League.PlayerPointsLoaded);
        // This client hasn't seen it begin.
        PlayGames(1, Game(Player.Pid));
        Await(() => Me.Points == 60);
        // The gain is the difference, 60 - 30, and not the new total.
        Assert.Equal(30, League.AddedByGame.Points);
    }

    [Fact]
    public void A_week_ends_for_everybody_and_its_prize_comes_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        PlayGames(2, Game(Player.Pid));
        Await(() => League.GetMyPlayerInfo() is { Points: 60 });
        // 137 hours from now is hour 167 of the season: past its end at 166, before the next one
        // at 168.
        WaitUntil(TimeSpan.FromHours(166 - 30 + 1));
        Await(() => League.IsInCooldown);
        Open();
        Await(() => play.Texts.ToHashSet().IsSupersetOf(["Place 1", "Prizes come when the next season begins."]));
        PopupController.Instance.HideAllActivePopups();
        // A game during cooldown counts for neither season: the points stay at 60 here and are 0
        // when the next begins.
        PlayGames(1, Game(Player.Pid));
        Assert.Equal(60, Me.Points);

        // The ended season has to survive in the database, as nothing in the back end's memory
        // outlasts this.
        RestartBackend();
        WaitUntil(TimeSpan.FromDays(7));
        Await(() => League is { IsInCooldown: false, MyLeague: 2 } && League.GetMyPlayerInfo() is { Points: 0 });
        AwaitResult();
        stage.Advance(4);
        Assert.Contains("Up! Welcome to the Silver league", play.Texts);
        Lose("/league/reward");
        // The place is kept because the second tap must land there even if the button has gone
        // after the first.
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        RestartBackend();
        FetchReceipt();
        SignInAgain();
        // Place 1 falls under both prizes, but only the first that fits is paid: 700 coins, not
        // 760. The 3 cash are for the promotion. Two taps, a lost answer and a restart must not
        // add a second payment to the ledger.
        Assert.Equal((700, 3, null), (Paid.Coins, Paid.Cash, League.GetResults()));
    }

    [Fact]
    public void Who_only_looks_into_the_week_after_a_prize_keeps_it_and_their_league()
    {
        Begin();
        PlayGames(1, Game(Player.Pid));
        foreach (var weeks in new[] { 1, 2 })
        {
            // Only the back end's clock moves, and connecting is all the player does in these two
            // seasons. The result of the first week has to remain, with league 2 reached.
            ServerTime.Ahead = TimeSpan.FromDays(7 * weeks);
            Service<WeeklyLeagues>().Connect(Player.Pid, new());
        }
        var told = Service<Database>().Change(() => Service<WeeklyLeagues>().StandingOf(Player.Pid));
        Assert.Equal((700, 2, 2, false), (told.leagues.result?.chips, told.leagues.result?.newLeague, told.leagues.league, told.wasUserInactive));
    }

    [Fact]
    public void What_was_collected_on_another_device_keeps_nobody()
    {
        Begin();
        PlayGames(1, Game(Player.Pid));
        WaitUntil(TimeSpan.FromDays(7));
        AwaitResult();
        stage.Advance(4);
        // Takes the result away on the back end while the popup still shows it, as if another
        // device had collected it.
        Service<Database>().Change(() =>
        {
            var state = Service<PlayerStates>().Read<LeagueState>(Player.Pid);
            state.results.Clear();
            Service<PlayerStates>().Save(state);
        });
        var coins = Player.Coins;
        var popup = PopupController.Instance.GetPopup(POPUPS.LEAGUES_RESULT_POPUP, onlyIfActive: true)!;
        popup.FindDeep("CollectButton")!.GetComponent<Button>()!.Click();
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        // The claim finds nothing to pay, yet the popup closes and the client drops its result.
        Assert.Equal((coins, null), (Player.Coins, League.GetResults()));
    }

    [Fact]
    public void A_result_that_the_server_does_not_answer_for_is_offered_again()
    {
        Begin();
        PlayGames(1, Game(Player.Pid));
        WaitUntil(TimeSpan.FromDays(7));
        AwaitResult();
        stage.Advance(4);
        // So many answers are lost that repeated attempts fail as well, unlike the single loss
        // from which a claim recovers.
        Lose("/league/reward", 100);
        PopupController.Instance.GetPopup(POPUPS.LEAGUES_RESULT_POPUP, onlyIfActive: true)!.FindDeep("CollectButton")!.GetComponent<Button>()!.Click();
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        // The popup has closed without an answer, so the result must still be held and come up on
        // the next visit.
        VisitLobby();
        AwaitResult();
    }

    /// <summary>Whoever presses beside the popup just wants to go on, and gets the reward, too.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Results_that_waited_before_leagues_had_other_prizes_are_paid_whole(bool isPressedBeside)
    {
        // Stored before Begin, so that the state is there when leagues first read it. Its rewards
        // are a list of two, and both must be paid: 700 coins, and 2 + 3 = 5 cash.
        Service<Database>().Change(() => Service<Database>().Execute(
            "INSERT INTO playerStates (pid, name, version, state) VALUES ($pid, 'LeagueState', 1, $state)", ("$pid", Player.Pid), ("$state", """
            {"league":2,"best":2,"results":[{"leagueId":"7","change":1,"newLeague":2,"rank":1,"points":60,"players":[],"rewards":[{"coins":700,"cash":2},{"cash":3}]}]}
            """)));
        Begin();
        AwaitResult();
        stage.Advance(4);
        // Read only now, right before the reward, so that nothing earned earlier is counted with
        // it.
        var (coins, cash) = (Player.Coins, Player.Cash);
        if (isPressedBeside) PopupController.Instance.GetPopup(POPUPS.LEAGUES_RESULT_POPUP, onlyIfActive: true)!.GetComponent<PopupComponent>()!.OverLay!.Click();
        else Tap("CollectButton");
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        FetchReceipt();
        Assert.Equal((coins + 700, cash + 5), (Player.Coins, Player.Cash));
    }

    [Fact]
    public void Computer_players_say_so_and_win_points_as_time_goes_by_the_same_for_whoever_looks()
    {
        Begin(gamesADay: 12);
        // A lost game is enough to get a group, and leaves the computer players' points as the
        // ones to watch.
        PlayGames(1, Game(Player.Pid, won: false));
        var before = 0L;
        (string, long)[] Look()
        {
            // Asks anew and waits for both the group and the points; with only one of them the
            // list would be half old.
            Await(RouterController.Instance.IsConnected);
            League.retryAfterTimeOut();
            Await(() => League is { isLeagueInfoReceived: true, PlayerPointsLoaded: true });
            return [.. League.GetLeaguesLeaderBoardData().Select(player => (player.Pid, player.Points))];
        }
        for (var day = 0; day < 6; day++)
        {
            ServerTime.Ahead = TimeSpan.FromDays(day);
            // Yesterday's receipt no longer opens the line to the server, and another is asked for once a minute.
            stage.Step(60);
            // The same standing before and after a restart shows that the computers' points don't
            // hang on anything kept in memory.
            var standing = Look();
            RestartBackend();
            Assert.Equal(standing, Look());
            var computers = League.GetLeaguesLeaderBoardData().Where(player => player.isComputer).ToArray();
            Assert.All(computers, player => Assert.StartsWith(PlayerNames.Computer + " ", player.Name));
            // The group has five places, and one is the player's.
            Assert.Equal(4, computers.Select(player => player.Name).Distinct().Count());
            // Points of computer players may stand still from one day to the next, but never fall.
            Assert.True(computers.Sum(player => player.Points) is var now && now >= before);
            before = now;
        }
        // A rough check: four players with about 12 games a day make some 240 games in five days.
        Assert.InRange(before, 100, 10_000);
    }

    [Fact]
    public void A_booster_multiplies_the_points_of_games_that_begin_while_it_runs()
    {
        Begin();
        // What is offered arrives some time after signing in, and the purchase below needs it.
        Await(() => BoosterController.Instance.isBoosterAvailable(BoosterType.LeagueBooster));
        ActionShowInventoryPopup.Create(InventoryCardType.DICE).RunAction();
        Await(() => IsShown(POPUPS.INVENTORY_POPUP_V2));
        Open();
        Tap("Booster");
        Tap("BuyButtonComp");
        Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.BOOSTER_CONGRATS_POPUP));
        stage.Advance(1);
        Tap("ActivateAddButtonComp");
        Await(() => BoosterController.Instance.IsBoosterEffectActive(BoosterType.LeagueBooster));
        // The league's badge has to be seen.
        Await(() => !IsShown(POPUPS.INVENTORY_POPUP_V2));
        // PlayGames settles a finished game without starting one, so the test asks the features
        // itself what a game beginning now would get. This has to follow the activation; the
        // factor then turns 30 points into 60.
        var perks = new Perks([]);
        Service<Features>().Tell(feature => feature.OnGameStarts(Player.Pid, perks));
        PlayGames(1, Game(Player.Pid) with { LeagueFactor = perks.LeagueFactor });
        Await(() => League.GetMyPlayerInfo() is { Points: 60 });
        Await(() => play.Texts.Contains("×2"));
    }

    [Fact]
    public void A_booster_that_has_just_begun_is_not_in_the_way_of_the_next_game()
    {
        Begin();
        LeagueRankingAnimation.Create().RunAction();
        stage.Advance(.5f);
        // Makes sure that the flight is under way; without this, finding none at the end would
        // prove nothing.
        Assert.NotEmpty(stage.Scenes.FindComponents<LeagueBoosterFlight>());
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        Assert.Empty(stage.Scenes.FindComponents<LeagueBoosterFlight>());
    }

    [Fact]
    public void A_higher_bet_brings_as_much_more_as_the_start_popup_says()
    {
        Begin();
        Await(() => EventsMultiplierController.Instance.isMultiplierEnabled);
        // Asks the client what it promises for a bet of 1000, then settles such a game on the back
        // end. Both sides must agree: 30 × 1.5 = 45.
        Assert.True(EventsMultiplierController.Instance.TryGetAppliedMultiplier((int)RuleType.CLASSIC, (int)GameType.TYPE_1v1,
            EventMultiplierEvents.RANKINGPOINTS, 1000, 1, 3, out var factor, out _));
        Service<Bets>().Take("table", [Player.Pid], 1000);
        Service<Bets>().Settle("table", [Game(Player.Pid)]);
        Assert.Equal(1.5f, factor);
        Await(() => League.GetMyPlayerInfo() is { Points: 45 });
    }
}
