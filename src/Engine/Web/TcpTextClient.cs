using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine;

/// <summary>A TCP line that carries texts, each ended by one byte.</summary>
public sealed class TcpTextClient(string host, int port, byte end = (byte)'\n', Action<Action>? post = null) : TextLine(post)
{
    /// <summary>The line has ended, as the other side hung up. Nothing comes after it.</summary>
    public event Action? Closed;

    /// <summary>The address of the other side; empty until it has answered.</summary>
    public string ConnectAddress { get; private set; } = "";

    private static readonly TimeSpan goodbye_ = TimeSpan.FromSeconds(1);
    private static readonly HttpClient proxies_ = new(new SocketsHttpHandler { UseProxy = false });

    /// <summary>Hangs up once all is sent.</summary>
    public void Close() => Finish(goodbye_);

    protected override async Task Talk()
    {
        await using var stream = await Tunnel() ?? await Dial();
        Open();
        // Both fail when the line is cut.
        await Task.WhenAll(Listen(), SendAll(stream));
        Tell(() => Closed?.Invoke());

        async Task Listen()
        {
            try { await ReceiveAll(stream); }
            finally { HangUp(); }
        }
    }

    private async Task<Stream> Dial()
    {
        var client = new TcpClient { NoDelay = true };
        try { await client.ConnectAsync(host, port, End); }
        catch
        {
            client.Dispose();
            throw;
        }
        ConnectAddress = $"{(client.Client.RemoteEndPoint as IPEndPoint)?.Address}";
        return client.GetStream();
    }

    /// <summary>Connects through the proxy of the network that this machine is in; null when there is none, or it lets only web pages through.</summary>
    private async Task<Stream?> Tunnel()
    {
        var there = new UriBuilder("http", host, port).Uri;
        if (HttpClient.DefaultProxy.IsBypassed(there) || HttpClient.DefaultProxy.GetProxy(there) is not { Scheme: "http" } proxy) return null;
        using var request = new HttpRequestMessage(HttpMethod.Connect, proxy) { Headers = { Host = $"{host}:{port}" } };
        try
        {
            var answer = await proxies_.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, End);
            return answer.IsSuccessStatusCode ? await answer.Content.ReadAsStreamAsync(End) : null;
        }
        catch (HttpRequestException) { return null; }
    }

    private async Task SendAll(Stream stream)
    {
        await foreach (var text in TakeOutgoing()) await stream.WriteAsync((byte[])[.. Encoding.UTF8.GetBytes(text), end], End);
    }

    private async Task ReceiveAll(Stream stream)
    {
        var buffer = new byte[1 << 14];
        using var message = new MemoryStream();
        while (await stream.ReadAsync(buffer, End) is var count and > 0)
        {
            var rest = buffer.AsMemory(0, count);
            while (rest.Span.IndexOf(end) is var cut and >= 0)
            {
                message.Write(rest.Span[..cut]);
                Receive(Encoding.UTF8.GetString(message.GetBuffer(), 0, (int)message.Length));
                message.SetLength(0);
                rest = rest[(cut + 1)..];
            }
            message.Write(rest.Span);
            if (message.Length > MostBytes) throw new InvalidDataException("A message is too long");
        }
    }
}
