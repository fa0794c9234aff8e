using System.Buffers;
using System.IO.Pipelines;
using System.Text;
using System.Threading.Channels;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace Duzu.Backend.Presence;

/// <summary>
/// Carries the router's messages over plain TCP, at the address that serves everything else: a connection's first message tells which of the two it is.
/// </summary>
internal sealed class RouterSocket
{
    private const int LongestMessage = 16 << 10, MostWaiting = 500;
    private static readonly TimeSpan heartbeat_ = TimeSpan.FromSeconds(5) / Clock.Pace, longestSilence_ = TimeSpan.FromSeconds(15);

    private readonly ConnectionContext connection_;
    private readonly RouterLine line_;
    private readonly SemaphoreSlim gate_;
    private readonly Channel<string> outgoing_ = Channel.CreateBounded<string>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });
    private long lastHeard_ = Environment.TickCount64;

    private RouterSocket(ConnectionContext connection, Routers routers)
    {
        (connection_, gate_) = (connection, routers.Gate);
        line_ = new(routers, text => { if (!outgoing_.Writer.TryWrite(text)) connection.Abort(); });
    }

    /// <summary>Takes connections that don't begin as requests do: no request begins with a brace.</summary>
    public static void Share(ListenOptions listen) => listen.Use(next => async connection =>
    {
        var (services, input) = (listen.ApplicationServices, connection.Transport.Input);
        using var end = CancellationTokenSource.CreateLinkedTokenSource(connection.ConnectionClosed,
            services.GetRequiredService<IHostApplicationLifetime>().ApplicationStopping);
        // The server's own limits begin only with the first request.
        using var start = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        start.CancelAfter(TimeSpan.FromSeconds(services.GetRequiredService<BackendOptions>().FirstWord));
        ReadResult first;
        try { first = await input.ReadAsync(start.Token); }
        catch (Exception exception) when (IsEnd(exception)) { return; }
        var isRouter = !first.Buffer.IsEmpty && first.Buffer.FirstSpan[0] == '{';
        input.AdvanceTo(first.Buffer.Start);
        if (isRouter) await new RouterSocket(connection, services.GetRequiredService<Routers>()).Run(end);
        else await next(connection);
    });

    private static bool IsEnd(Exception exception) => exception is OperationCanceledException or IOException or ConnectionAbortedException;

    private async Task Run(CancellationTokenSource end)
    {
        Task[] work = [Read(end.Token), Write(end.Token), Beat(end.Token)];
        await Task.WhenAny(work);
        line_.Close();
        await end.CancelAsync();
        try { await Task.WhenAll(work); }
        catch (Exception exception) when (IsEnd(exception)) { }
    }

    private async Task Read(CancellationToken end)
    {
        var input = connection_.Transport.Input;
        while (true)
        {
            var part = await input.ReadAsync(end);
            var rest = part.Buffer;
            while (rest.PositionOf((byte)RouterText.EndMessageCode) is { } cut)
            {
                var text = Encoding.UTF8.GetString(rest.Slice(0, cut));
                rest = rest.Slice(rest.GetPosition(1, cut));
                Volatile.Write(ref lastHeard_, Environment.TickCount64);
                // Most of what thousands of clients say is this.
                if (text == RouterText.HEART_BEAT) continue;
                if (text == RouterText.EndConnectionCode || !await Receive(text, end)) return;
            }
            if (part.IsCompleted || rest.Length > LongestMessage) return;
            input.AdvanceTo(rest.Start, rest.End);
        }
    }

    private async Task<bool> Receive(string text, CancellationToken end)
    {
        // To be let in takes one look, and clients hang up when they wait long for it.
        if (line_.Pid.Length == 0) return line_.Receive(text);
        await gate_.WaitAsync(end);
        try { return line_.Receive(text); }
        finally { gate_.Release(); }
    }

    private async Task Write(CancellationToken end)
    {
        await foreach (var text in outgoing_.Reader.ReadAllAsync(end))
            await connection_.Transport.Output.WriteAsync(Encoding.ASCII.GetBytes(text + RouterText.EndMessageCode), end);
    }

    /// <summary>Asks the client for signs of life; one that doesn't answer is lost.</summary>
    private async Task Beat(CancellationToken end)
    {
        using var timer = new PeriodicTimer(heartbeat_);
        while (Environment.TickCount64 - Volatile.Read(ref lastHeard_) < longestSilence_.TotalMilliseconds)
        {
            await timer.WaitForNextTickAsync(end);
            outgoing_.Writer.TryWrite(RouterText.HEART_BEAT);
        }
    }
}
