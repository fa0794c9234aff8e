using System.Globalization;
using Duzu.Backend.Tests.Games;
using Duzu.Backend;
using Duzu.Backend.Tournaments;

namespace Duzu.Tests;

public sealed class TournamentTests : IDisposable
{
    private readonly GameWorld world_ = new();
    private readonly DateTimeOffset start_ = DateTimeOffset.UtcNow.AddMinutes(10);

    private Duzu.Backend.Tournaments.Tournaments Cups => world_.Service<Duzu.Backend.Tournaments.Tournaments>();

    public void Dispose()
    {
        ServerTime.Ahead = TimeSpan.Zero;
        world_.Dispose();
    }

    private void Announce(int players) => world_.SetContent("tournaments", $$"""
        { "players": {{players}}, "firstCheckIn": 300, "checkIn": 90, "window": 60, "computerNames": ["Clover", "Pepper", "Saffron", "Bramble", "Mochi", "Puddle", "Maple", "Crumb"],
          "cups": [{ "id": "frost", "name": "Frost cup", "picture": "cup", "begins": "{{start_.ToString("O", CultureInfo.InvariantCulture)}}", "everyMinutes": 600, "openMinutes": 60, "price": 500, "rule": "CLASSIC",
                     "prizes": [{ "coins": 4000 }, { "coins": 1500 }, { "coins": 600 }] }] }
        """);

    private void Wait(TimeSpan time)
    {
        ServerTime.Ahead += time;
        Cups.Follow();
    }

    private TournamentTree TreeOf(ScriptedClient client) => Cups.Tell(client.Pid).mine!;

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
            Wait(TimeSpan.FromSeconds(61));
            foreach (var client in clients.Where(client => client != missing && TreeOf(client).state == ZederuUserMatchState.MATCH_CHECK_IN_OPEN))
                world_.Change(() => Cups.CheckIn(client.Pid, "frost-0"));
            Wait(TimeSpan.FromSeconds(91));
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
        Wait(TimeSpan.FromSeconds(61));
        Assert.Equal((1, 2), (TreeOf(here).rank, TreeOf(away).rank));
        // As long as a prize waits it can be looked at; then the next cup takes its place.
        Wait(TimeSpan.FromHours(1));
        world_.Change(() =>
        {
            var prizes = world_.States.Read<TournamentPrizes>(away.Pid);
            prizes.prizes.Clear();
            world_.States.Save(prizes);
        });
        Assert.Equal((true, false), (Cups.Tell(here.Pid).mine != null, Cups.Tell(away.Pid).mine != null));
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
