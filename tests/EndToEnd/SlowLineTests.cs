/*
 * Plays a whole online game through a small TCP relay that the test can break. The window connects
 * to the port of server_, where door_ listens; Accept hands each connection to Connect, which
 * opens a second one to the back end at behind_ and lets two Pass loops copy the bytes both ways.
 * Cut closes all open sockets and turns new ones away until isCut_ is false again. At the end the
 * database must show one game and one bet.
 */
using System.Net;
using System.Net.Sockets;

namespace Duzu.EndToEnd;

/// <summary>The back end is far away, and the way there breaks off again and again.</summary>
public sealed class SlowLineTests : RealGame
{
    private readonly List<Socket> open_ = [];
    private readonly TcpListener door_;
    private readonly OwnBackend backend_;
    private readonly int behind_ = Ports.Take();
    /// <summary>
    /// Volatile because the test's thread sets it while Accept reads it on another.
    /// </summary>
    private volatile bool isCut_;

    public SlowLineTests() : base("slow-line-", 4, startsBackend: false)
    {
        // The back end gets its own port, so the line that keeps it running goes past the relay
        // and outlives each cut.
        backend_ = new(BackendData, $"http://127.0.0.1:{behind_}", speed: 4);
        door_ = new(IPAddress.Loopback, new Uri(server_).Port);
        door_.Start();
        _ = Accept();
    }

    public override void Dispose()
    {
        // The door closes first, which ends Accept; base.Dispose comes last because the back end
        // works in the folder that it removes.
        door_.Stop();
        Cut();
        backend_.Dispose();
        base.Dispose();
    }

    private async Task Accept()
    {
        try
        {
            while (true)
            {
                var client = await door_.AcceptSocketAsync();
                if (isCut_) client.Dispose();
                else _ = Connect(client);
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException) { }
    }

    private async Task Connect(Socket client)
    {
        var server = new Socket(SocketType.Stream, ProtocolType.Tcp);
        // Connections begin on other threads while Cut goes through the list, hence the lock.
        lock (open_) open_.AddRange([client, server]);
        try
        {
            await server.ConnectAsync(IPAddress.Loopback, behind_);
            // When one direction ends, both sockets are closed, and that ends the other direction
            // too.
            await Task.WhenAny(Pass(client, server), Pass(server, client));
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException) { }
        client.Dispose();
        server.Dispose();
    }

    private static async Task Pass(Socket from, Socket to)
    {
        var part = new byte[16_384];
        try
        {
            while (await from.ReceiveAsync(part) is > 0 and var count) await to.SendAsync(part.AsMemory(0, count));
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException) { }
    }

    private void Cut()
    {
        // Set before the sockets are closed, so that a window which tries again at once is turned
        // away.
        isCut_ = true;
        lock (open_)
        {
            foreach (var socket in open_) socket.Dispose();
            open_.Clear();
        }
    }

    [WindowFact]
    public void A_whole_game_is_played_and_paid_once_although_the_line_is_slow_and_cut_three_times()
    {
        using var game = Start(1280, 800, settings: new() { ["DUZU_DELAY"] = "800" });
        game.Tap("LanguageCard", "English");
        game.Read("CoinsValue");
        PlayOnline(game);
        var hand = new Hand(game);
        for (var i = 0; i < 3; i++)
        {
            hand.Roll(2);
            Cut();
            // The line stays dead for 600 milliseconds, and attempts to connect are closed on
            // arrival.
            Thread.Sleep(600);
            Picture(game, $"cut-{i + 1}", 0);
            isCut_ = false;
        }
        Picture(game, "goes-on");
        hand.PlayToTheEnd();
        Picture(game, "result");
        hand.LeaveBy("LobbyBtn");
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        // One game played and one ledger line for the bet: a request repeated after a cut must not
        // count twice.
        Assert.Equal((1L, 1L), database.Query("SELECT played, (SELECT count(*) FROM ledger WHERE reason LIKE 'bet%') FROM players",
            row => (row.GetInt64(0), row.GetInt64(1)))
            .Single());
    }
}
