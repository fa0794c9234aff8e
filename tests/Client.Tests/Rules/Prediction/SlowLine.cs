/*
 * Relays TCP connections between a free local port and the server, and holds the bytes back by a
 * fixed delay of real time. Clients connect to Address; Listen opens a connection to the server
 * for each, with one Carry per direction.
 */
using System.Net;
using System.Net.Sockets;

namespace Duzu.Tests;

/// <summary>A line to a server on which everything takes its time, both ways.</summary>
public sealed class SlowLine : IDisposable
{
    private readonly TcpListener listener_ = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource end_ = new();
    private readonly Uri server_;
    private readonly TimeSpan delay_;

    public string Address => $"ws://127.0.0.1:{((IPEndPoint)listener_.LocalEndpoint).Port}{server_.AbsolutePath}";

    public SlowLine(string server, TimeSpan delay)
    {
        (server_, delay_) = (new(server), delay);
        listener_.Start();
        _ = Listen();
    }

    public void Dispose()
    {
        end_.Cancel();
        listener_.Stop();
        end_.Dispose();
    }

    private async Task Listen()
    {
        while (!end_.IsCancellationRequested)
        {
            var near = await listener_.AcceptTcpClientAsync(end_.Token);
            var far = new TcpClient();
            await far.ConnectAsync(server_.Host, server_.Port, end_.Token);
            _ = Carry(near.GetStream(), far.GetStream());
            _ = Carry(far.GetStream(), near.GetStream());
        }
    }

    private async Task Carry(NetworkStream from, NetworkStream to)
    {
        var last = Task.CompletedTask;
        for (var buffer = new byte[1 << 16]; await from.ReadAsync(buffer, end_.Token) is var length and > 0;)
        {
            // The range copies the bytes, as the next read overwrites the buffer.
            var (part, before) = (buffer[..length], last);
            last = Task.Run(async () =>
            {
                // Delays overlap, but writes keep their order: with 400 ms, parts read at 0 and 10
                // go out at about 400 and 410.
                await Task.WhenAll(before, Task.Delay(delay_, end_.Token));
                await to.WriteAsync(part, end_.Token);
            });
        }
        // The end is passed on only after the last part is written.
        await last;
        to.Socket.Shutdown(SocketShutdown.Send);
    }
}
