using System.Globalization;
using Duzu.Backend.Tests;
using Duzu.Backend;
using Duzu.Backend.Tournaments;

namespace Duzu.Tests;

public sealed class TournamentTests : IDisposable
{
    private readonly GameWorld world_ = new();
    private readonly DateTimeOffset start_ = Calendar.Now.AddMinutes(10);

    private Duzu.Backend.Tournaments.Tournaments Cups => world_.Service<Duzu.Backend.Tournaments.Tournaments>();

    public void Dispose()
    {
        ServerTime.Ahead = TimeSpan.Zero;
        world_.Dispose();
    }

    private void Announce(int players, int price = 500, int prize = 4000) => world_.SetContent("tournaments", $$"""
        { "players": {{players}}, "firstCheckIn": 300, "checkIn": 90, "window": 60, "computerNames": ["Clover", "Pepper", "Saffron", "Bramble", "Mochi", "Puddle", "Maple", "Crumb"],
          "cups": [{ "id": "frost", "name": "Frost cup", "picture": "cup", "begins": "{{start_.ToString("O", CultureInfo.InvariantCulture)}}", "everyMinutes": 600, "openMinutes": 60,
          "price": {{price}}, "rule": "CLASSIC",
                     "prizes": [{ "coins": {{prize}} }, { "coins": {{prize * 3 / 8}} }, { "coins": {{prize * 3 / 20}} }] }] }
        """);

    /// <summary>Lets time go by at once. For the back end it's as if it had been away so long.</summary>
    private void Wait(TimeSpan time)
    {
        ServerTime.Ahead += time;
        Cups.Look();
    }

    /// <summary>Lets time go by second by second, while the back end looks at its tournaments.</summary>
    private void Watch(int seconds)
    {
        for (var i = 0; i < seconds; i++) Wait(TimeSpan.FromSeconds(1));
    }

    private TournamentTree TreeOf(ScriptedClient client) => Cups.PageOf(client.Pid).mine!;

    private void Enter(params ScriptedClient[] clients)
    {
        foreach (var client in clients) world_.Change(() => Cups.Enter(client.Pid, "frost-0"));
        Wait(TimeSpan.FromMinutes(6));
        foreach (var client in clients) world_.Change(() => Cups.CheckIn(client.Pid, "frost-0"));
    }

    private static void Come(ScriptedClient client, string bracket, bool isRejected = false) =>
        client.Say(new RoomJoinPacket(client.Pid, "", client.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1,
            tournamentGameMetaInfo: new() { TournamentProvider = "zederu", BracketId = bracket, IsJoinRejected = isRejected }));

    [Fact]
    public void Eight_play_three_rounds_although_one_doesnt_come_and_anothers_line_is_cut()
    {
        Announce(players: 8);
        var clients = Enumerable.Range(0, 4).Select(_ => world_.NewPlayer()).ToArray();
        var (missing, cut) = (clients[0], clients[1]);
        Enter(clients);
        Assert.All(clients, client => Assert.Equal(4500, world_.Players.Find(client.Pid)!.Coins));
        Wait(TimeSpan.FromMinutes(5));
        Assert.All(clients, client => Assert.Equal((ZederuUserMatchState.MATCH_LIVE, 8), (TreeOf(client).state, TreeOf(client).players.Length)));
        // What the next one brings is for those who play in it.
        Announce(players: 8, prize: 400);

        for (var round = 1; round <= 3; round++)
        {
            var live = clients.Where(client => client != missing && TreeOf(client).state == ZederuUserMatchState.MATCH_LIVE).ToArray();
            foreach (var client in live) Come(client, TreeOf(client).bracketId);
            if (round == 1)
            {
                world_.PassUntil(() => cut.Game?.IsActive() == true || cut.Heard.OfType<RoomUpdatePacket>().Any(update => update.HackyPacket is StandupPacket));
                world_.Cut(cut);
            }
            // The computer plays on for who is away.
            world_.PassUntil(() => world_.Server.TableCount == 0 || live.All(client => TreeOf(client).state == ZederuUserMatchState.MATCH_FINISHED));
            // Whoever goes on is warned of other games.
            Assert.All(live.Where(client => TreeOf(client).state == ZederuUserMatchState.MATCH_FINISHED),
                client => Assert.Equal(TreeOf(client).rank == 0, Cups.EventsOf(client.Pid, 0).IsCheckedInForMatch()));
            Watch(61);
            foreach (var client in clients.Where(client => client != missing && TreeOf(client).state == ZederuUserMatchState.MATCH_CHECK_IN_OPEN))
                world_.Change(() => Cups.CheckIn(client.Pid, "frost-0"));
            Watch(91);
        }

        Assert.Equal(5, TreeOf(missing).rank);
        Assert.Equal(7, TreeOf(missing).matches.Count(match => match.winner >= 0));
        foreach (var client in clients)
        {
            var rank = TreeOf(client).rank;
            Assert.InRange(rank, 1, 5);
            Assert.Equal(rank switch { 1 => 4000, 2 => 1500, 3 => 600, _ => 0 },
                world_.States.Read<TournamentPrizes>(client.Pid).prizes.GetValueOrDefault("frost-0")?.reward["coins"].Long ?? 0);
        }
    }

    [Fact]
    public void Whoever_waits_in_vain_goes_on_and_whoever_isnt_called_finds_no_table()
    {
        Announce(players: 2);
        var (here, away, stranger) = (world_.NewPlayer(), world_.NewPlayer(), world_.NewPlayer());
        Enter(here, away);
        Wait(TimeSpan.FromMinutes(5));
        var bracket = TreeOf(here).bracketId;
        Come(stranger, bracket);
        Assert.Equal((int)ForceKickReason.INVALID_TOURNAMENT_ROOM, stranger.Last<ForceKickPacket>().Reason);
        Come(here, bracket);
        world_.PassUntil(() => here.Updates<StandupPacket>().Any(packet => packet.StandupReason == StandupPacket.NotEnoughPlayers));
        Watch(61);
        Assert.Equal((1, 2), (TreeOf(here).rank, TreeOf(away).rank));
        // As long as a prize waits it can be looked at; then the next cup takes its place.
        Wait(TimeSpan.FromHours(1));
        world_.Change(() =>
        {
            var prizes = world_.States.Read<TournamentPrizes>(away.Pid);
            prizes.prizes.Clear();
            world_.States.Save(prizes);
        });
        Assert.Equal((true, false), (Cups.PageOf(here.Pid).mine != null, Cups.PageOf(away.Pid).mine != null));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_goes_in_the_countdown_has_lost_and_whose_line_is_cut_plays_on(bool leaves)
    {
        Announce(players: 2);
        var (stays, other) = (world_.NewPlayer(), world_.NewPlayer());
        Enter(stays, other);
        Wait(TimeSpan.FromMinutes(5));
        var bracket = TreeOf(stays).bracketId;
        // Who only looks in can still come back.
        Come(other, bracket);
        other.Leave();
        other = world_.Connect(other.Pid);
        foreach (var client in new[] { stays, other }) Come(client, bracket);
        if (leaves) other.Leave();
        else world_.Cut(other);
        world_.PassUntil(() => stays.Game!.IsActive() || world_.Server.TableCount == 0);
        Assert.Equal(leaves, stays.Updates<StandupPacket>().Any(packet => packet.StandupReason == StandupPacket.NotEnoughPlayers));
        if (!leaves)
        {
            var back = world_.Connect(other.Pid);
            back.ComeBack(other.Game!);
            Assert.Equal([stays.Pid, other.Pid], back.Game!.SeatedPlayers.Select(player => player.Pid).OrderBy(pid => pid != stays.Pid));
            world_.PassUntil(() => stays.Game!.IsGameOver);
        }
        Wait(TimeSpan.FromSeconds(1));
        Assert.Equal(leaves ? 1 : stays.Game!.GetMyRank(), TreeOf(stays).rank);
        Assert.Equal(3 - TreeOf(stays).rank, TreeOf(other).rank);
    }

    [Fact]
    public void A_match_is_for_its_two_alone_and_waits_for_them_when_the_back_end_was_away_whatever_has_become_of_another_cup()
    {
        Announce(players: 2);
        var (one, two, stranger) = (world_.NewPlayer(), world_.NewPlayer(), world_.NewPlayer());
        var broken = new Cup
        {
            id = "broken-1", kind = "frost", hasBegun = true, startsAt = start_.ToUnixTimeMilliseconds(), players = [new() { pid = stranger.Pid }],
            matches = [.. Enumerable.Range(0, 2).Select(i => new CupMatch { id = $"b{i}", round = 1, sides = [0, 1], stage = CupMatchStage.Over })],
        };
        world_.Change(() => world_.Service<Backend.Store.Database>()
            .Execute("INSERT INTO cups (id, state) VALUES ($id, $state)", ("$id", broken.id), ("$state", Engine.Records.Write(broken))));
        Enter(one, two);
        Wait(TimeSpan.FromMinutes(5));
        var bracket = TreeOf(one).bracketId;
        Come(one, bracket);
        stranger.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 0, one.Game!.RoomId);
        Assert.Null(stranger.Game);
        // Whoever was in what nobody could end has the price back, once.
        Assert.Equal(5500, world_.Players.Find(stranger.Pid)!.Coins);

        world_.Restart();
        Wait(TimeSpan.FromMinutes(3));
        (one, two) = (world_.Connect(one.Pid), world_.Connect(two.Pid));
        foreach (var client in new[] { one, two }) Come(client, bracket);
        world_.PassUntil(() => one.Game!.IsGameOver && two.Game!.IsGameOver);
        Wait(TimeSpan.FromSeconds(1));
        Assert.Equal((one.Game!.GetMyRank(), two.Game!.GetMyRank()), (TreeOf(one).rank, TreeOf(two).rank));
    }

    [Fact]
    public void Who_doesnt_come_has_back_what_they_paid_whatever_it_costs_by_then()
    {
        Announce(players: 2);
        var (missing, other) = (world_.NewPlayer(), world_.NewPlayer());
        world_.Change(() => Cups.Enter(missing.Pid, "frost-0"));
        Announce(players: 2, price: 900);
        Waiting.Until(() => Cups.PageOf(other.Pid).cups[0].price == 900);
        Wait(TimeSpan.FromMinutes(11));
        Assert.Equal(5000, world_.Players.Find(missing.Pid)!.Coins);
    }

    [Theory]
    [InlineData("other prizes", false)]
    [InlineData("another cup", false)]
    [InlineData("none", false)]
    [InlineData("nothing", true)]
    public void An_entry_keeps_what_was_paid_for_whatever_becomes_of_the_content(string change, bool isOfEarlierVersion)
    {
        Announce(players: 4);
        var (player, misses) = (world_.NewPlayer(), world_.NewPlayer());
        foreach (var client in new[] { player, misses })
        {
            Assert.Equal(4000, Cups.PageOf(client.Pid).cups[0].prize);
            world_.Change(() => Cups.Enter(client.Pid, "frost-0"));
        }
        var newcomer = world_.NewPlayer().Pid;
        if (isOfEarlierVersion) world_.Change(() => world_.Service<Backend.Store.Database>().Execute("UPDATE cups SET state = json_remove(state, '$.plan')"));
        if (change == "other prizes") Announce(players: 2, price: 50, prize: 40);
        else if (change != "nothing") world_.SetContent("tournaments", $$"""
            { "players": 2, "firstCheckIn": 1, "checkIn": 1, "window": 1, "computerNames": ["Clover", "Pepper"], "cups": [{{(change == "none" ? "" : """
                { "id": "sun", "name": "Sun cup", "picture": "sun", "begins": "2026-01-01", "everyMinutes": 600, "openMinutes": 60, "price": 50, "rule": "RUSH",
                  "prizes": [{ "coins": 40 }] }
                """)}}] }
            """);
        Waiting.Until(() => change == "nothing" || Cups.PageOf(newcomer).cups.All(cup => cup.price == 50));

        Wait(TimeSpan.FromMinutes(6));
        world_.Change(() => Cups.CheckIn(player.Pid, "frost-0"));
        Wait(TimeSpan.FromMinutes(5));
        Assert.Equal(5000, world_.Players.Find(misses.Pid)!.Coins);
        for (var cup = TreeOf(player).cup; TreeOf(player).rank == 0; cup = TreeOf(player).cup)
        {
            Assert.Equal(("Frost cup", 500, 4000, 4), (cup.name, cup.price, cup.prize, cup.places));
            if (TreeOf(player).state == ZederuUserMatchState.MATCH_CHECK_IN_OPEN) world_.Change(() => Cups.CheckIn(player.Pid, "frost-0"));
            Wait(TimeSpan.FromSeconds(1));
            Assert.Equal(RuleType.CLASSIC, Cups.FindMatch(player.Pid, TreeOf(player).bracketId)!.Rule);
            Come(player, TreeOf(player).bracketId);
            world_.PassUntil(() => world_.Server.TableCount == 0);
            Wait(TimeSpan.FromSeconds(1));
        }
        Assert.Equal(TreeOf(player).rank switch { 1 => 4000, 2 => 1500, _ => 600 }, TreeOf(player).reward["coins"].Long);
    }

    [Fact]
    public void Whoever_reads_of_another_prize_plays_for_that_and_what_nobody_knows_any_more_is_paid_back()
    {
        Announce(players: 2);
        var (early, late, lost) = (world_.NewPlayer(), world_.NewPlayer(), world_.NewPlayer());
        world_.Change(() => Cups.Enter(early.Pid, "frost-0"));
        Announce(players: 2, price: 50, prize: 40);
        Waiting.Until(() => Cups.PageOf(late.Pid).cups[0].price == 50);
        world_.Change(() => Cups.Enter(late.Pid, "frost-0"));
        Assert.Equal(("frost-0", 4000, "frost-0.2", 40), (TreeOf(early).cup.id, TreeOf(early).cup.prize, TreeOf(late).cup.id, TreeOf(late).cup.prize));

        var forgotten = new Cup { id = "moon-1", kind = "moon", startsAt = start_.ToUnixTimeMilliseconds(), players = [new() { pid = lost.Pid, paid = 300 }] };
        world_.Change(() =>
        {
            world_.Service<Backend.Store.Database>()
                .Execute("INSERT INTO cups (id, state) VALUES ($id, $state)", ("$id", forgotten.id), ("$state", Engine.Records.Write(forgotten)));
            var state = world_.States.Read<TournamentPrizes>(lost.Pid);
            state.last = forgotten.id;
            world_.States.Save(state);
        });
        Assert.Null(Cups.PageOf(lost.Pid).mine);
        for (var i = 0; i < 2; i++) Wait(TimeSpan.FromSeconds(1));
        Assert.Equal(5300, world_.Players.Find(lost.Pid)!.Coins);
    }

    [Fact]
    public void A_prize_that_waits_stays_beside_that_of_a_later_cup_of_the_same_name()
    {
        Announce(players: 2);
        var player = world_.NewPlayer();
        world_.Change(() =>
        {
            var state = world_.States.Read<TournamentPrizes>(player.Pid);
            state.prizes["frost-0"] = new() { rank = 1, reward = JSONNode.Parse("""{ "coins": 7 }""") };
            world_.States.Save(state);
        });
        Enter(player);
        Wait(TimeSpan.FromMinutes(5));
        world_.Change(() => Cups.Reject(player.Pid, TreeOf(player).bracketId));
        Wait(TimeSpan.FromSeconds(1));
        Assert.Equal([7, 1500], world_.States.Read<TournamentPrizes>(player.Pid).prizes.Values.Select(prize => prize.reward["coins"].Long));
    }

    [Fact]
    public void A_machine_that_slept_between_two_matches_loses_nobody_the_cup()
    {
        Announce(players: 4);
        var clients = Enumerable.Range(0, 4).Select(_ => world_.NewPlayer()).ToArray();
        Enter(clients);
        Wait(TimeSpan.FromMinutes(5));
        Wait(TimeSpan.FromMinutes(10));
        ScriptedClient[] finalists = [.. clients.GroupBy(client => TreeOf(client).bracketId).Select(match => match.First())];
        foreach (var client in clients.Except(finalists)) world_.Change(() => Cups.Reject(client.Pid, TreeOf(client).bracketId));
        Wait(TimeSpan.FromSeconds(1));
        Assert.All(finalists, client => Assert.Equal(ZederuUserMatchState.MATCH_CHECK_IN_OPEN, TreeOf(client).state));
        // Their press may be the first thing that it hears.
        ServerTime.Ahead += TimeSpan.FromMinutes(10);
        foreach (var client in finalists) world_.Change(() => Cups.CheckIn(client.Pid, "frost-0"));
        Cups.Look();
        Assert.All(finalists, client => Assert.Equal(ZederuUserMatchState.MATCH_LIVE, TreeOf(client).state));
        foreach (var client in finalists) Come(client, TreeOf(client).bracketId);
        // Whoever sits at the table already isn't disturbed.
        Wait(TimeSpan.FromMinutes(10));
        Assert.All(finalists, client => Assert.Equal(ZederuUserMatchState.MATCH_IN_GAME_TOASTER_ACCEPTED, TreeOf(client).state));
        world_.PassUntil(() => finalists.All(client => client.Game!.IsGameOver));
        Wait(TimeSpan.FromSeconds(1));
        Assert.All(finalists, client => Assert.Equal(client.Game!.GetMyRank(), TreeOf(client).rank));
    }

    [Fact]
    public void The_computer_has_the_face_that_the_draw_shows()
    {
        Announce(players: 2);
        var player = world_.NewPlayer();
        Enter(player);
        Wait(TimeSpan.FromMinutes(5));
        Come(player, TreeOf(player).bracketId);
        world_.PassUntil(() => player.Game!.IsActive());
        Assert.Equal(TreeOf(player).players.ToDictionary(one => one.pid == player.Pid, one => one.avatar),
            player.Game!.SeatedPlayers.ToDictionary(one => one.Pid == player.Pid, one => one.Avatar));
    }

    [Fact]
    public void The_computer_plays_under_a_name_of_its_own_for_who_has_deleted_their_account()
    {
        Announce(players: 2);
        var (here, gone) = (world_.NewPlayer(), world_.NewPlayer());
        Enter(here, gone);
        Wait(TimeSpan.FromMinutes(5));
        world_.Change(() => Cups.Forget(gone.Pid));
        Come(here, TreeOf(here).bracketId);
        world_.PassUntil(() => here.Game!.IsActive());
        var computer = here.Game!.SeatedPlayers.Single(player => player.Pid != here.Pid);
        Assert.Equal(TreeOf(here).players.Single(player => player.pid != here.Pid).name, computer.Name);
    }

    [Fact]
    public void Players_share_a_cup_and_beside_a_full_one_there_is_another()
    {
        Announce(players: 2);
        var clients = Enumerable.Range(0, 4).Select(_ => world_.NewPlayer()).ToArray();
        foreach (var client in clients) world_.Change(() => Cups.Enter(client.Pid, "frost-0"));
        Assert.Equal(["frost-0", "frost-0", "frost-0.2", "frost-0.2"], clients.Select(client => TreeOf(client).cup.id));
        Assert.Equal("frost-0.3", Cups.PageOf(world_.NewPlayer().Pid).cups[0].id);
        Wait(TimeSpan.FromMinutes(6));
        foreach (var client in clients) world_.Change(() => Cups.CheckIn(client.Pid, TreeOf(client).cup.id));
        Wait(TimeSpan.FromMinutes(5));
        foreach (var client in clients) Come(client, TreeOf(client).bracketId);
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Wait(TimeSpan.FromSeconds(1));
        Assert.Equal([1, 1, 2, 2], clients.Select(client => TreeOf(client).rank).Order());
    }

    [Fact]
    public void Who_has_entered_and_isnt_there_has_the_price_back()
    {
        Announce(players: 8);
        var client = world_.NewPlayer();
        world_.Change(() => Cups.Enter(client.Pid, "frost-0"));
        Wait(TimeSpan.FromMinutes(11));
        Assert.Equal(5000, world_.Players.Find(client.Pid)!.Coins);
    }
}
