using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;

namespace Engine;

/// <summary>
/// A TCP line that carries texts, each ended by one byte. Its events come on the main thread, in order;
/// after <see cref="Dispose"/> none come.
/// </summary>
public sealed class TcpTextClient(string host, int port, byte end = (byte)'\n', Action<Action>? post = null) : IDisposable
{
    private const int MostBytes = 16 << 20;
    private readonly Action<Action> post_ = post ?? Stage.Current.Post;
    private readonly Channel<string> outgoing_ = Channel.CreateUnbounded<string>();
    private readonly CancellationTokenSource cancel_ = new();
    private volatile bool open_, silent_;

    public event Action? Opened;
    public event Action<string>? Received;
    /// <summary>It couldn't connect, or the line broke. Nothing comes after it.</summary>
    public event Action<string>? Failed;
    /// <summary>The other side hung up. Nothing comes after it.</summary>
    public event Action? Closed;

    public bool IsOpen => open_;

    public void Connect() => _ = Task.Run(Run);

    /// <summary>Dropped when it isn't open.</summary>
    public void Send(string text)
    {
        if (open_) outgoing_.Writer.TryWrite(text);
    }

    public void Dispose()
    {
        silent_ = true;
        open_ = false;
        cancel_.Cancel();
    }

    private async Task Run()
    {
        try
        {
            using var client = new TcpClient { NoDelay = true };
            await client.ConnectAsync(host, port, cancel_.Token);
            var stream = client.GetStream();
            open_ = true;
            Tell(() => Opened?.Invoke());
            var sending = SendAll(stream);
            await ReceiveAll(stream);
            open_ = false;
            outgoing_.Writer.TryComplete();
            await sending;
            Tell(() => Closed?.Invoke());
        }
        catch (Exception exception)
        {
            open_ = false;
            outgoing_.Writer.TryComplete();
            Tell(() => Failed?.Invoke(exception.Message));
        }
    }

    private void Tell(Action action) => post_(() =>
    {
        if (!silent_) action();
    });

    private async Task SendAll(NetworkStream stream)
    {
        await foreach (var text in outgoing_.Reader.ReadAllAsync(cancel_.Token))
            await stream.WriteAsync((byte[])[.. Encoding.UTF8.GetBytes(text), end], cancel_.Token);
    }

    private async Task ReceiveAll(NetworkStream stream)
    {
        var buffer = new byte[1 << 14];
        using var message = new MemoryStream();
        while (await stream.ReadAsync(buffer, cancel_.Token) is var count and > 0)
        {
            var rest = buffer.AsMemory(0, count);
            while (rest.Span.IndexOf(end) is var cut and >= 0)
            {
                message.Write(rest.Span[..cut]);
                var text = Encoding.UTF8.GetString(message.GetBuffer(), 0, (int)message.Length);
                Tell(() => Received?.Invoke(text));
                message.SetLength(0);
                rest = rest[(cut + 1)..];
            }
            message.Write(rest.Span);
            if (message.Length > MostBytes) throw new InvalidDataException("A message is too long");
        }
    }
}
