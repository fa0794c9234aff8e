/*
 * Checks WebRequest and WebSocketClient against servers on the local machine, in good cases and in
 * bad ones: silence, answers cut or broken, nobody there. What the clients report must arrive on
 * the thread that steps the stage, so the methods wait with LoopbackServer.Await, which steps
 * until the outcome is there. Network.Delay is static, so Dispose sets it back to zero for whoever
 * comes next.
 */
using System.Diagnostics;
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;

namespace Engine.Tests;

public sealed class WebTests : IDisposable
{
    private readonly Stage stage_ = new();

    public void Dispose()
    {
        Network.Delay = TimeSpan.Zero;
        stage_.Dispose();
    }

    /// <summary>
    /// Work runs up to its await at once and finishes while Await steps the stage. The thread's id,
    /// which can't be 0, doubles as the sign that it is done, and must be that of the sending
    /// thread. Failures don't throw here; they are read from the request.
    /// </summary>
    private WebRequest Send(WebRequest request)
    {
        var thread = 0;
        async void Work() { await request.Send(); thread = Environment.CurrentManagedThreadId; }
        Work();
        LoopbackServer.Await(stage_, () => thread != 0);
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
        return request;
    }

    [Fact]
    public void A_server_that_takes_the_call_and_says_nothing_counts_as_failed()
    {
        // The system completes the connection though nobody accepts it, so only LongestConnect can
        // end the wait for the handshake's answer.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        var error = "";
        using var line = new WebSocketClient($"ws://{silent.LocalEndpoint}/") { LongestConnect = TimeSpan.FromSeconds(.1) };
        line.Failed += reason => error = reason;
        line.Connect();
        LoopbackServer.Await(stage_, () => error.Length > 0);
        Assert.False(line.IsOpen);
    }

    [Fact]
    public void Forms_go_out_and_every_outcome_comes_back()
    {
        using var server = new LoopbackServer(context =>
        {
            if (context.Request.Url!.AbsolutePath == "/gone") LoopbackServer.Write(context, "no", 404);
            else if (context.Request.Url.AbsolutePath == "/half")
            {
                context.Response.AddHeader("Content-Encoding", "gzip");
                using var packed = new MemoryStream();
                using (var zip = new GZipStream(packed, CompressionLevel.Fastest, true)) zip.Write(new byte[100_000]);
                // Only half of the packed bytes go out, so unpacking starts well and then runs
                // dry.
                context.Response.OutputStream.Write(packed.ToArray(), 0, (int)packed.Length / 2);
            }
            else if (context.Request.Url.AbsolutePath == "/broken")
            {
                context.Response.AddHeader("Content-Encoding", "gzip");
                LoopbackServer.Write(context, "this was never packed");
            }
            else LoopbackServer.Write(context, context.Request.HttpMethod + context.Request.Headers["X-Key"] + LoopbackServer.Read(context));
            return Task.CompletedTask;
        });
        var form = Send(WebRequest.Post(server.Url, new Dictionary<string, string> { ["b"] = "1&2 é+", ["a"] = "" }).Header("X-Key", "k"));
        // POST and k are the method and the header sent back. The rest is the form, in which &,
        // space, é and + are escaped and the empty a keeps its equals sign.
        Assert.Equal(("POSTkb=1%262%20%C3%A9%2B&a=", 200, false, ""), (form.Text, form.Status, form.IsStatusError, form.Error));
        // Whoever closes a view aborts what it asked for, also when it's long over.
        form.Dispose();
        form.Abort();
        var gone = Send(WebRequest.Get(server.Url + "gone"));
        // A 404 is still an answer: its text can be read, and it isn't a network error.
        Assert.Equal((404, true, false, "no"), (gone.Status, gone.IsStatusError, gone.IsNetworkError, gone.Text));
        foreach (var path in new[] { "broken", "half" })
        {
            var broken = Send(WebRequest.Get(server.Url + path));
            // What was unpacked before the fault isn't given out: Bytes is empty.
            Assert.Equal((true, true, 0), (broken.IsDone, broken.IsNetworkError, broken.Bytes.Length));
        }
        server.Dispose();
        var dead = Send(WebRequest.Get(server.Url));
        Assert.Equal((0, false, true), (dead.Status, dead.IsStatusError, dead.IsNetworkError));
        Assert.NotEmpty(dead.Error);
        Assert.Throws<UriFormatException>(() => WebRequest.Get("file:///etc/passwd"));
    }

    [Fact]
    public void A_silent_server_is_given_up()
    {
        var end = new TaskCompletionSource();
        using var server = new LoopbackServer(_ => end.Task);
        var request = WebRequest.Get(server.Url);
        request.Timeout = .05f;
        // Send stands first in the tuple, so it has run by the time Error is read.
        Assert.Equal((true, "Request timeout"), (Send(request).IsNetworkError, request.Error));
        var aborted = WebRequest.Get(server.Url);
        _ = aborted.Send();
        aborted.Abort();
        // Sending again after an abort only reports the abort.
        Assert.Equal((true, "Request aborted"), (Send(aborted).IsNetworkError, aborted.Error));
        end.SetResult();
    }

    [Theory]
    [InlineData(10, true)]
    [InlineData(9, false)]
    public void An_answer_that_never_ends_is_given_up(int mostBytes, bool fits)
    {
        using var server = new LoopbackServer(async context =>
        {
            // If the answer fits, the server sends ten bytes and ends; otherwise it writes until
            // the connection fails. The limit includes its own number: ten bytes pass at 10, and
            // at 9 nothing is kept.
            do await context.Response.OutputStream.WriteAsync(new byte[10]);
            while (!fits);
        });
        var request = WebRequest.Get(server.Url);
        request.MostBytes = mostBytes;
        Assert.Equal((!fits, fits ? "" : "The answer is longer than 9 bytes", fits ? 10 : 0),
            (Send(request).IsNetworkError, request.Error, request.Bytes.Length));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(40)]
    public void A_socket_speaks_in_order_however_slowly_and_says_why_it_ends(int delay)
    {
        var clock = Stopwatch.StartNew();
        Network.Delay = TimeSpan.FromMilliseconds(delay);
        using var server = new LoopbackServer(async context =>
        {
            var socket = (await context.AcceptWebSocketAsync("nodejs1", TimeSpan.Zero)).WebSocket;
            var buffer = new byte[100];
            for (var i = 0; i < 2; i++)
            {
                var part = await socket.ReceiveAsync(buffer, default);
                await socket.SendAsync(buffer.AsMemory(0, part.Count), WebSocketMessageType.Text, true, default);
            }
            // Codes from 4000 up are free for applications and have no name in the enum, hence the
            // cast.
            await socket.CloseAsync((WebSocketCloseStatus)4001, "full", default);
        });
        var log = new List<string>();
        var thread = Environment.CurrentManagedThreadId;
        void Note(string what) => log.Add(thread == Environment.CurrentManagedThreadId ? what : "other thread");
        using var socket = new WebSocketClient($"ws://{server.Address}/", "nodejs1");
        socket.Opened += () => { Note("open"); socket.Send("é1"); socket.Send("2"); };
        socket.Received += Note;
        socket.Closed += (code, reason) => Note($"{code} {reason}");
        socket.Failed += error => Note("failed " + error);
        // The socket isn't open yet, so this is dropped; otherwise it would use up one of the
        // server's two echoes and show in the log.
        socket.Send("too early");
        socket.Connect();
        LoopbackServer.Await(stage_, () => log.Count >= 4);
        Assert.Equal(["open", "é1", "2", "4001 full"], log);
        Assert.True(clock.ElapsedMilliseconds >= delay);
        Assert.False(socket.IsOpen);
    }

    [Fact]
    public void A_socket_that_finds_nobody_fails_and_a_disposed_one_is_silent()
    {
        var log = new List<string>();
        // The server is started only to learn a port and closed at once, so that nobody listens
        // there.
        var address = new LoopbackServer(_ => Task.CompletedTask) is var server ? server.Address : "";
        server.Dispose();
        using var quiet = new WebSocketClient($"ws://{address}/");
        quiet.Failed += _ => log.Add("quiet");
        quiet.Connect();
        quiet.Dispose();
        using var socket = new WebSocketClient($"ws://{address}/");
        socket.Failed += _ => log.Add("failed");
        socket.Connect();
        // Silence can't be waited for, so the second socket's failure ends the wait, and quiet
        // must not have spoken by then.
        LoopbackServer.Await(stage_, () => log.Count > 0);
        Assert.Equal(["failed"], log);
    }
}
