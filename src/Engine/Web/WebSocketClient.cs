using System.Net.Security;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Text;
using System.Threading.Channels;

namespace Engine;

/// <summary>
/// A WebSocket that speaks in texts. Its events come on the main thread, in order; after <see cref="Dispose"/> none come.
/// </summary>
/// <param name="post">Where the events are handed over, when not to the stage.</param>
/// <param name="tls">Versions allowed on wss addresses; none leaves it to the system.</param>
public sealed class WebSocketClient(string address, string? subprotocol = null, SslProtocols tls = SslProtocols.None, Action<Action>? post = null) : IDisposable
{
    private const int MostBytes = 16 << 20;
    private static readonly TimeSpan goodbye_ = TimeSpan.FromSeconds(5);
    private readonly Action<Action> post_ = post ?? Stage.Current.Post;
    private readonly Channel<string> outgoing_ = Channel.CreateUnbounded<string>();
    private readonly CancellationTokenSource cancel_ = new();
    private volatile bool open_, silent_;

    public event Action? Opened;
    public event Action<string>? Received;
    /// <summary>It couldn't connect, or the line broke. Nothing comes after it.</summary>
    public event Action<string>? Failed;
    /// <summary>The other side closed it, or this one did: the status code and the reason. Nothing comes after it.</summary>
    public event Action<int, string>? Closed;

    public bool IsOpen => open_;

    public void Connect() => _ = Task.Run(Run);

    /// <summary>Dropped when it isn't open.</summary>
    public void Send(string text)
    {
        if (open_) outgoing_.Writer.TryWrite(text);
    }

    /// <summary>Says good-bye once all is sent; <see cref="Closed"/> follows. A server that doesn't answer is hung up on.</summary>
    public void Close()
    {
        outgoing_.Writer.TryComplete();
        cancel_.CancelAfter(goodbye_);
    }

    public void Dispose()
    {
        silent_ = true;
        open_ = false;
        cancel_.Cancel();
    }

    private async Task Run()
    {
        using var socket = new ClientWebSocket();
        try
        {
            socket.Options.KeepAliveInterval = TimeSpan.Zero;
            if (subprotocol != null) socket.Options.AddSubProtocol(subprotocol);
            using var web = new HttpMessageInvoker(new SocketsHttpHandler { SslOptions = new SslClientAuthenticationOptions { EnabledSslProtocols = tls } });
            await socket.ConnectAsync(new Uri(address), web, cancel_.Token);
            open_ = true;
            Tell(() => Opened?.Invoke());
            var sending = SendAll(socket);
            await ReceiveAll(socket);
            open_ = false;
            outgoing_.Writer.TryComplete();
            await sending;
            Tell(() => Closed?.Invoke((int)(socket.CloseStatus ?? WebSocketCloseStatus.NormalClosure), socket.CloseStatusDescription ?? ""));
        }
        catch (Exception exception)
        {
            open_ = false;
            outgoing_.Writer.TryComplete();
            Tell(() => Failed?.Invoke(exception.InnerException is { } inner ? $"{exception.Message} {inner.Message}" : exception.Message));
        }
    }

    private void Tell(Action action) => post_(() =>
    {
        if (!silent_) action();
    });

    private async Task SendAll(ClientWebSocket socket)
    {
        await foreach (var text in outgoing_.Reader.ReadAllAsync(cancel_.Token))
            await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, cancel_.Token);
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "", cancel_.Token);
    }

    private async Task ReceiveAll(ClientWebSocket socket)
    {
        var buffer = new byte[1 << 14];
        using var message = new MemoryStream();
        while (true)
        {
            var part = await socket.ReceiveAsync(buffer, cancel_.Token);
            if (part.MessageType == WebSocketMessageType.Close) return;
            message.Write(buffer, 0, part.Count);
            if (message.Length > MostBytes) throw new InvalidDataException("A message is too long");
            if (!part.EndOfMessage) continue;
            if (part.MessageType == WebSocketMessageType.Text)
            {
                var text = Encoding.UTF8.GetString(message.GetBuffer(), 0, (int)message.Length);
                Tell(() => Received?.Invoke(text));
            }
            message.SetLength(0);
        }
    }
}
