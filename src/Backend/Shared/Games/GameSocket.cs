/*
 * Accepts WebSocket connections at /game and gives each its own GameLine, through which texts
 * reach the game server and its tables. Three loops share the socket: Read hands whole messages to
 * the line, Write empties the queue that the line's sends fill, and Beat queues heartbeats while
 * the client is still heard. The first loop to end, or a full queue, makes Run cancel the others,
 * wait for them, and only then close the line.
 */
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Duzu.Backend.Games;

/// <summary>Carries game messages over a WebSocket, a text frame each.</summary>
public sealed class GameSocket
{
    /// <summary>
    /// In bytes. A message that fills the buffer is refused, so the longest that passes has 16,383.
    /// </summary>
    private const int LongestMessage = 16 << 10;
    /// <summary>The number of messages that wait for a client at most: one that is so far behind has gone, or means no good.</summary>
    private const int MostWaiting = 500;
    private static readonly TimeSpan heartbeat_ = TimeSpan.FromSeconds(5) / Clock.Pace;
    private static readonly TimeSpan longestSilence_ = TimeSpan.FromSeconds(30);

    private readonly WebSocket socket_;
    private readonly GameLine line_;
    private readonly Channel<string> outgoing_ = Channel.CreateBounded<string>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });
    /// <summary>
    /// Completed on whichever thread sends the text that no longer fits; asynchronous continuations
    /// keep Run's shutdown off that thread.
    /// </summary>
    private readonly TaskCompletionSource tooSlow_ = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private long lastHeard_ = Environment.TickCount64;

    private GameSocket(WebSocket socket, GameServer server)
    {
        socket_ = socket;
        line_ = new(server, text => { if (!outgoing_.Writer.TryWrite(text)) tooSlow_.TrySetResult(); });
    }

    public static void Map(IEndpointRouteBuilder endpoints) => endpoints.MapGet("/game", async (HttpContext context, GameServer server,
        IHostApplicationLifetime life) =>
    {
        if (!context.WebSockets.IsWebSocketRequest)
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        using var socket = await context.WebSockets.AcceptWebSocketAsync(context.WebSockets.WebSocketRequestedProtocols.FirstOrDefault());
        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, life.ApplicationStopping);
        await new GameSocket(socket, server).Run(end);
    });

    private async Task Run(CancellationTokenSource end)
    {
        Task[] work = [Read(end.Token), Write(end.Token), Beat(end.Token)];
        // WhenAny doesn't throw when a loop fails. The error comes out at WhenAll below, where
        // that of a cut link is swallowed and others pass on once the line is closed.
        await Task.WhenAny([.. work, tooSlow_.Task]);
        await end.CancelAsync();
        try { await Task.WhenAll(work); }
        catch (Exception exception) when (exception is OperationCanceledException or WebSocketException or IOException) { }
        // Last of all: the message that came last may only now have brought the player to a table.
        finally { line_.Close(); }
    }

    private async Task Read(CancellationToken end)
    {
        var buffer = new byte[LongestMessage];
        while (true)
        {
            var length = 0;
            ValueWebSocketReceiveResult part;
            do
            {
                // Each part lands behind the one before and decoding waits for the last, so a
                // character split between two frames stays whole.
                part = await socket_.ReceiveAsync(buffer.AsMemory(length), end);
                length += part.Count;
                if (part.MessageType != WebSocketMessageType.Text || length == buffer.Length)
                {
                    await socket_.CloseOutputAsync(
                        part.MessageType == WebSocketMessageType.Text ? WebSocketCloseStatus.MessageTooBig : WebSocketCloseStatus.NormalClosure, null, end);
                    return;
                }
            } while (!part.EndOfMessage);
            // Set before the line deals with the message: nothing is read meanwhile, so that time
            // counts as silence.
            Volatile.Write(ref lastHeard_, Environment.TickCount64);
            await line_.Receive(Encoding.UTF8.GetString(buffer, 0, length));
        }
    }

    private async Task Write(CancellationToken end)
    {
        await foreach (var text in outgoing_.Reader.ReadAllAsync(end))
            await socket_.SendAsync(Encoding.UTF8.GetBytes(text).AsMemory(), WebSocketMessageType.Text, true, end);
    }

    /// <summary>Sends signs of life. Clients take silence for a lost link, and answer each; one that doesn't is lost itself.</summary>
    private async Task Beat(CancellationToken end)
    {
        using var timer = new PeriodicTimer(heartbeat_);
        // Checked only between beats: with beats 5 seconds apart, a silent client is given up
        // after about 30 to 35 seconds.
        while (Environment.TickCount64 - Volatile.Read(ref lastHeard_) < longestSilence_.TotalMilliseconds)
        {
            await timer.WaitForNextTickAsync(end);
            line_.Send(new HeartBeatPacket());
        }
    }
}
