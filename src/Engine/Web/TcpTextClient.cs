using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine;

/// <summary>A TCP line that carries texts, each ended by one byte.</summary>
public sealed class TcpTextClient(string host, int port, byte end = (byte)'\n', Action<Action>? post = null) : TextLine(post)
{
    /// <summary>The other side hung up. Nothing comes after it.</summary>
    public event Action? Closed;

    /// <summary>The address of the other side; empty until it has answered.</summary>
    public string ConnectAddress { get; private set; } = "";

    private static readonly TimeSpan goodbye_ = TimeSpan.FromSeconds(1);

    /// <summary>Hangs up once all is sent.</summary>
    public void Close() => Finish(goodbye_);

    protected override async Task Talk()
    {
        using var client = new TcpClient { NoDelay = true };
        await client.ConnectAsync(host, port, End);
        ConnectAddress = $"{(client.Client.RemoteEndPoint as IPEndPoint)?.Address}";
        var stream = client.GetStream();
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

    private async Task SendAll(NetworkStream stream)
    {
        await foreach (var text in TakeOutgoing()) await stream.WriteAsync((byte[])[.. Encoding.UTF8.GetBytes(text), end], End);
    }

    private async Task ReceiveAll(NetworkStream stream)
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
