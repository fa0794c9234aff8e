using System.Net.Security;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Text;

namespace Engine;

/// <summary>A WebSocket that speaks in texts.</summary>
/// <param name="tls">Versions allowed on wss addresses; none leaves it to the system.</param>
public sealed class WebSocketClient(string address, string? subprotocol = null, SslProtocols tls = SslProtocols.None, Action<Action>? post = null)
    : TextLine(post)
{
    private static readonly TimeSpan goodbye_ = TimeSpan.FromSeconds(5);

    /// <summary>How long connecting may take: some servers take the call, and then say nothing.</summary>
    public TimeSpan LongestConnect { get; init; } = TimeSpan.FromSeconds(10);

    /// <summary>The line has ended, from either side: told with the status code and the reason. Nothing comes after it.</summary>
    public event Action<int, string>? Closed;

    /// <summary>Says good-bye once all is sent; <see cref="Closed"/> follows. A server that doesn't answer is hung up on.</summary>
    public void Close() => Finish(goodbye_);

    protected override async Task Talk()
    {
        using var socket = new ClientWebSocket();
        socket.Options.KeepAliveInterval = TimeSpan.Zero;
        if (subprotocol != null) socket.Options.AddSubProtocol(subprotocol);
        using var web = new HttpMessageInvoker(new SocketsHttpHandler { SslOptions = new SslClientAuthenticationOptions { EnabledSslProtocols = tls } });
        using (var patience = CancellationTokenSource.CreateLinkedTokenSource(End))
        {
            patience.CancelAfter(LongestConnect);
            await socket.ConnectAsync(new Uri(address), web, patience.Token);
        }
        Open();
        var sending = SendAll(socket);
        // A line that breaks is told of once, by who receives.
        _ = sending.ContinueWith(task => task.Exception, TaskContinuationOptions.OnlyOnFaulted);
        await ReceiveAll(socket);
        HangUp();
        await sending;
        var (status, reason) = (socket.CloseStatus ?? WebSocketCloseStatus.NormalClosure, socket.CloseStatusDescription ?? "");
        Tell(() => Closed?.Invoke((int)status, reason));
    }

    private async Task SendAll(ClientWebSocket socket)
    {
        await foreach (var text in TakeOutgoing()) await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, End);
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "", End);
    }

    private async Task ReceiveAll(ClientWebSocket socket)
    {
        var buffer = new byte[1 << 14];
        using var message = new MemoryStream();
        while (true)
        {
            var part = await socket.ReceiveAsync(buffer, End);
            if (part.MessageType == WebSocketMessageType.Close) return;
            message.Write(buffer, 0, part.Count);
            if (message.Length > MostBytes) throw new InvalidDataException("A message is too long");
            if (!part.EndOfMessage) continue;
            if (part.MessageType == WebSocketMessageType.Text) Receive(Encoding.UTF8.GetString(message.GetBuffer(), 0, (int)message.Length));
            message.SetLength(0);
        }
    }
}
