/*
 * Connects one WebSocket to a voice channel. The first message must be the key; after that, Read
 * passes the client's messages to the channel while Write sends what the channel put into the
 * outgoing queue. Both run until one of them finishes, and then the line leaves the channel and
 * end_ stops the other. Cancelling end_ is also how the channel cuts a line, and it happens when
 * the request is aborted or the server stops.
 */
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Duzu.Backend.Voice;

/// <summary>Carries voices over a WebSocket: the key first, then sound as binary frames, and texts for microphones that open and close.</summary>
internal sealed class VoiceSocket
{
    private const int LongestMessage = 1500, FramesPerSecond = 60;
    /// <summary>How many messages wait at most: what couldn't be sent in time is too old to be heard.</summary>
    private const int MostWaiting = 50;
    /// <summary>
    /// Limits the wait for the key, and sets the interval and timeout of the keep-alive pings.
    /// </summary>
    private static readonly TimeSpan patience_ = TimeSpan.FromSeconds(10);

    private readonly WebSocket socket_;
    private readonly CancellationTokenSource end_;
    /// <summary>
    /// Several speakers may write at once, but only Write reads. With DropOldest a full queue
    /// accepts the new message, so a slow listener never holds up a speaker.
    /// </summary>
    private readonly Channel<(byte[] Data, bool IsText)> outgoing_ = Channel.CreateBounded<(byte[], bool)>(new BoundedChannelOptions(MostWaiting)
    {
        SingleReader = true, FullMode = BoundedChannelFullMode.DropOldest,
    });
    private readonly VoiceLine line_;

    private VoiceSocket(WebSocket socket, CancellationTokenSource end)
    {
        (socket_, end_) = (socket, end);
        line_ = new((data, isText) => outgoing_.Writer.TryWrite((data, isText)), end.Cancel);
    }

    public static void Map(IEndpointRouteBuilder endpoints) => endpoints.MapGet("/voice", async (HttpContext context, VoiceChannels channels,
        IHostApplicationLifetime life) =>
    {
        if (!context.WebSockets.IsWebSocketRequest)
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        // Who is gone without a word isn't shown to the others for long.
        using var socket = await context.WebSockets.AcceptWebSocketAsync(
            new WebSocketAcceptContext { KeepAliveInterval = patience_, KeepAliveTimeout = patience_ });
        // Whoever dismisses the player may do so at any time: it isn't disposed.
        var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, life.ApplicationStopping);
        await new VoiceSocket(socket, end).Run(channels);
    });

    private async Task Run(VoiceChannels channels)
    {
        try
        {
            var buffer = new byte[LongestMessage];
            // This limit applies to the key alone; later a player may be silent for as long as
            // they like.
            using var late = CancellationTokenSource.CreateLinkedTokenSource(end_.Token);
            late.CancelAfter(patience_);
            var key = await socket_.ReceiveAsync(buffer, late.Token);
            if (channels.Enter(Encoding.UTF8.GetString(buffer, 0, key.Count), line_) is not { } channel) return;
            // WhenAny returns the task that finished first, and the second await rethrows its
            // exception for the catch below. Leave runs either way, so the others learn that the
            // player has gone.
            try { await await Task.WhenAny(Read(channel, buffer), Write()); }
            finally { channel.Leave(line_); }
        }
        catch (Exception exception) when (exception is OperationCanceledException or WebSocketException or IOException) { }
        finally { await end_.CancelAsync(); }
    }

    private async Task Read(VoiceChannel channel, byte[] buffer)
    {
        var (second, frames) = (0L, 0);
        while (true)
        {
            var message = await socket_.ReceiveAsync(buffer, end_.Token);
            // A message that doesn't fit into the 1500 bytes of the buffer arrives without
            // EndOfMessage and ends the connection.
            if (message.MessageType == WebSocketMessageType.Close || !message.EndOfMessage) return;
            var now = Environment.TickCount64 / 1000;
            if (now != second) (second, frames) = (now, 0);
            // Counts sound and texts together in each whole second; from the 61st on they are read
            // but dropped, and the line stays open.
            if (++frames > FramesPerSecond) continue;
            // Speak copies the sound into a new array, so the buffer can be used again for the
            // next message.
            if (message.MessageType == WebSocketMessageType.Binary) channel.Speak(line_, buffer.AsSpan(0, message.Count));
            else channel.OpenMicrophone(line_, JSONNode.ParseOrNone(Encoding.UTF8.GetString(buffer, 0, message.Count))["isOpen"].Bool);
        }
    }

    private async Task Write()
    {
        await foreach (var (data, isText) in outgoing_.Reader.ReadAllAsync(end_.Token))
            await socket_.SendAsync(data, isText ? WebSocketMessageType.Text : WebSocketMessageType.Binary, true, end_.Token);
    }
}
