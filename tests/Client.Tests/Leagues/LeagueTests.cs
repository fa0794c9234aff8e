using System.Globalization;
using Duzu.Backend;
using Duzu.Backend.Friends;
using Duzu.Backend.Games;
using Duzu.Backend.Leagues;
using Duzu.Backend.Players;
using Duzu.Backend.Store;

namespace Duzu.Tests;

public sealed class LeagueTests : OnlineLobby
{
    /// <summary>The answer to a claim is lost so many times.</summary>
    private volatile int lost_;

    public override void Dispose()
    {
        ServerTime.Ahead = TimeSpan.Zero;
        base.Dispose();
    }

    protected override string? Deliver(string path, string answer) => path == "/league/reward" && lost_ > 0 && lost_-- > 0 ? null : answer;

    private static LeagueController League => LeagueController.Instance;
    private static LeaguePlayerInfo Me => League.GetMyPlayerInfo()!;

    /// <summary>Two leagues with groups of five; computer players hardly play.</summary>
    private void Begin(double gamesADay = .001)
    {
        SetContent("leagues", $$"""
            { "begins": "{{DateTimeOffset.UtcNow.AddHours(-30).ToString("O", CultureInfo.InvariantCulture)}}", "days": 7, "hours": 166, "unlockLevel": 1, "players": 5, "joinHours": 24, "headStart": 1,
              "points": { "win": { "TYPE_1v1": 30 }, "home": 5 }, "computerNames": ["Clover", "Pepper", "Mochi", "Maple", "Crumb"],
              "leagues": [
                { "name": "copper", "upTo": 1, "downFrom": 0, "gamesADay": {{gamesADay.ToString(CultureInfo.InvariantCulture)}}, "prizes": [{ "upTo": 1, "reward": { "coins": 700 } }, { "upTo": 2, "reward": { "coins": 60 } }], "promotion": { "cash": 3 } },
                { "name": "silver", "upTo": 0, "downFrom": 3, "gamesADay": 1, "prizes": [{ "upTo": 1, "reward": { "coins": 900 } }] }] }
            """);
        FetchReceipt();
        Assert.Equal(1, League.Leagues.levelToUnlock);
    }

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
        Assert.Contains("Your first game of the week brings you into a group.", play.Texts);
        PlayGames(1, Game(Player.Pid, type: GameType.TYPE_PRIVATE));
        Assert.Equal(LeagueStage.Unplaced, League.Stage);
        PlayGames(1, Game(Player.Pid));
        Assert.Equal((30, 1, 5), (Me.Points, Me.Rank, League.Leagues.players.Length));

        var rival = Service<PlayerStore>().Create("DE", 0).Player;
        void Play(string pid)
        {
            Service<Bets>().Take(pid, [pid], 100);
            Service<Bets>().Settle(pid, [Game(pid) with { Homes = 4 }]);
        }
        Play(rival.Pid);
        League.Refresh();
        Await(() => Me.Rank == 2);
        Assert.Equal(rival.Pid, League.Leagues.players[0].Pid);
        Play(rival.Pid);
        // Nobody has asked for it.
        Await(() => League.Leagues.players[0].Points == 100);
        PopupController.Instance.TryClosingActivePopup();
        Await(() => play.Texts.Contains("↓1"));
    }

    [Fact]
    public void A_week_ends_for_everybody_and_its_prize_comes_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        PlayGames(2, Game(Player.Pid));
        ServerTime.Ahead = TimeSpan.FromHours(166 - 30 + 1);
        PlayGames(1, Game(Player.Pid));
        Assert.Equal((LeagueStage.Cooldown, 60), (League.Stage, Me.Points));
        var coins = Player.Coins;

        ServerTime.Ahead = TimeSpan.FromDays(7);
        RestartBackend();
        FetchReceipt();
        Assert.Equal((2, LeagueStage.Unplaced), (League.MyLeague, League.Stage));
        Await(() => IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        stage.Advance(4);
        Assert.Contains("Up! Welcome to the Silver league", play.Texts);
        lost_ = 1;
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        RestartBackend();
        FetchReceipt();
        Assert.Equal((coins + 700, 53, null), (Player.Coins, Player.Cash, League.Leagues.result));
    }

    [Fact]
    public void What_was_collected_on_another_device_keeps_nobody()
    {
        Begin();
        PlayGames(1, Game(Player.Pid));
        ServerTime.Ahead = TimeSpan.FromDays(7);
        FetchReceipt();
        Await(() => IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        stage.Advance(4);
        Service<Database>().Change(() =>
        {
            var state = Service<PlayerStates>().Read<LeagueState>(Player.Pid);
            state.results.Clear();
            Service<PlayerStates>().Save(state);
        });
        var coins = Player.Coins;
        Tap("CollectButton");
        Await(() => !IsShown(POPUPS.LEAGUES_RESULT_POPUP));
        Assert.Equal(coins, Player.Coins);
    }

    [Fact]
    public void Computer_players_say_so_and_win_points_as_time_goes_by_the_same_for_whoever_looks()
    {
        Begin(gamesADay: 12);
        PlayGames(1, Game(Player.Pid, won: false));
        var before = 0L;
        for (var day = 0; day < 6; day++)
        {
            ServerTime.Ahead = TimeSpan.FromDays(day);
            FetchReceipt();
            var standing = League.Leagues.players;
            RestartBackend();
            FetchReceipt();
            var computers = League.Leagues.players.Where(player => player.isComputer).ToArray();
            Assert.Equal(standing.Select(player => (player.Pid, player.Points)), League.Leagues.players.Select(player => (player.Pid, player.Points)));
            Assert.All(computers, player => Assert.StartsWith(PlayerNames.Computer + " ", player.Name));
            Assert.Equal(4, computers.Select(player => player.Name).Distinct().Count());
            Assert.True(computers.Sum(player => player.Points) is var now && now >= before);
            before = now;
        }
        Assert.InRange(before, 100, 10_000);
    }

    [Fact]
    public void A_booster_multiplies_the_points_of_games_that_begin_while_it_runs()
    {
        Begin();
        Await(() => BoosterController.Instance.isBoosterAvailable(BoosterType.LeagueBooster));
        Open();
        Tap("Booster");
        Tap("BuyButtonComp");
        Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.BOOSTER_CONGRATS_POPUP));
        stage.Advance(1);
        Tap("ActivateAddButtonComp");
        Await(() => BoosterController.Instance.IsBoosterEffectActive(BoosterType.LeagueBooster));
        var perks = new Perks([]);
        Service<Features>().Tell(feature => feature.OnGameStarts(Player.Pid, perks));
        PlayGames(1, Game(Player.Pid) with { LeagueFactor = perks.LeagueFactor });
        Assert.Equal(60, Me.Points);
        Await(() => play.Texts.Contains("×2"));
    }

    [Fact]
    public void A_higher_bet_brings_as_much_more_as_the_start_popup_says()
    {
        Begin();
        Await(() => EventsMultiplierController.Instance.isMultiplierEnabled);
        Assert.True(EventsMultiplierController.Instance.TryGetAppliedMultiplier((int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, EventMultiplierEvents.RANKINGPOINTS, 1000, 1, 3, out var factor, out _));
        Service<Bets>().Take("table", [Player.Pid], 1000);
        Service<Bets>().Settle("table", [Game(Player.Pid)]);
        FetchReceipt();
        Assert.Equal((1.5f, 45), (factor, Me.Points));
    }
}
