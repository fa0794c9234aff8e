/*
 * Accepts web sockets on a loopback server, keeps each so that a test can speak on it, and queues
 * the texts that it hears. The handler runs beside the test, hence the lock around the lines and
 * the concurrent queue.
 */
using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;

namespace Duzu.Tests;

/// <summary>A game server that says only what the test tells it to.</summary>
internal sealed class ScriptedGameServer : IDisposable
{
    private readonly LoopbackServer web_;
    private readonly List<WebSocket> lines_ = [];

    public ScriptedGameServer() => web_ = new LoopbackServer(async context =>
    {
        var line = (await context.AcceptWebSocketAsync("nodejs1")).WebSocket;
        lock (lines_) lines_.Add(line);
        var buffer = new byte[1 << 14];
        try
        {
            // Ends with a close message, or through the exception when the line breaks.
            while (await line.ReceiveAsync(buffer, default) is { MessageType: WebSocketMessageType.Text } part)
                Heard.Enqueue(Encoding.UTF8.GetString(buffer, 0, part.Count));
        }
        catch (WebSocketException) { }
    });

    public string Address => $"ws://{web_.Address}/game";
    public ConcurrentQueue<string> Heard { get; } = new();
    public int Lines { get { lock (lines_) return lines_.Count; } }

    /// <summary>
    /// Lines count from 0 in the order of their arrival; wait for Lines first, as an index too high
    /// throws.
    /// </summary>
    public void Say(string text, int line = 0)
    {
        WebSocket socket;
        lock (lines_) socket = lines_[line];
        socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default).Wait();
    }

    public void Dispose()
    {
        lock (lines_) lines_.ForEach(line => line.Dispose());
        web_.Dispose();
    }
}
