/*
 * Checks TcpTextClient against a listener in the same process, which plays the server or a proxy.
 * The client's events write to heard_, and Until steps the stage until enough has been heard, for
 * a minute at the longest. Handlers are added before Connect so that no event is missed.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine.Tests;

public sealed class TcpTextTests : IDisposable
{
    private readonly Stage stage_ = new();
    private readonly TcpListener server_ = new(IPAddress.Loopback, 0);
    private readonly List<string> heard_ = [];

    public TcpTextTests() => server_.Start();

    public void Dispose()
    {
        server_.Dispose();
        stage_.Dispose();
    }

    private void Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        for (var waiting = Stopwatch.StartNew(); !condition(); Thread.Yield())
        {
            if (waiting.Elapsed.TotalSeconds > 60)
                throw new TimeoutException($"It didn't happen within a minute: {what}\nHeard was: {string.Join(", ", heard_)}");
            stage_.Step(0);
        }
    }

    [Fact]
    public void Texts_arrive_whole_however_the_line_cuts_them()
    {
        using var client = new TcpTextClient("127.0.0.1", ((IPEndPoint)server_.LocalEndpoint).Port, (byte)'`');
        client.Opened += () => heard_.Add("open");
        client.Received += heard_.Add;
        client.Closed += () => heard_.Add("closed");
        client.Connect();
        using (var line = server_.AcceptTcpClient())
        {
            var bytes = Encoding.UTF8.GetBytes("{\"a\":\"é\"}`HB`half");
            // Seven bytes end between the two that make up é, so the client has to keep half a
            // character until the rest comes.
            line.GetStream().Write(bytes.AsSpan(0, 7));
            Until(() => heard_.Count == 1);
            line.GetStream().Write(bytes.AsSpan(7));
            Until(() => heard_.Count == 3);
            client.Send("ja");
            var answer = new byte[3];
            line.GetStream().ReadExactly(answer);
            Assert.Equal("ja`", Encoding.UTF8.GetString(answer));
        }
        // The line is closed by now. The word half had no separator after it and is not passed on.
        Until(() => heard_.Count == 4);
        Assert.Equal(["open", "{\"a\":\"é\"}", "HB", "closed"], heard_);
        Assert.False(client.IsOpen);
    }

    [Fact]
    public void The_way_out_leads_through_the_proxy()
    {
        var own = HttpClient.DefaultProxy;
        // The default proxy is static, hence the finally. The host router.example counts as
        // outside, so the client must turn to server_ first.
        HttpClient.DefaultProxy = new OwnNetwork(new WebProxy($"http://{server_.LocalEndpoint}"));
        try
        {
            using var client = new TcpTextClient("router.example", 5191);
            client.Received += heard_.Add;
            client.Connect();
            using var line = server_.AcceptTcpClient();
            var request = new StreamReader(line.GetStream());
            Assert.Equal("CONNECT router.example:5191 HTTP/1.1", request.ReadLine());
            // Skips the request's headers up to the blank line that ends them.
            while (request.ReadLine() is { Length: > 0 }) { }
            // The hello comes in the same write as the proxy's answer and must not be lost with
            // it.
            line.GetStream().Write("HTTP/1.1 200 OK\r\n\r\nhello\n"u8);
            Until(() => heard_.Count == 1);
            client.Send("ja");
            Assert.Equal("ja", request.ReadLine());
        }
        finally { HttpClient.DefaultProxy = own; }
    }

    [Fact]
    public void Nobody_there_is_a_failure()
    {
        // Nobody is expected on port 1; the refusal must come as a Failed event, not as an
        // exception from Connect.
        server_.Stop();
        using var client = new TcpTextClient("127.0.0.1", 1);
        client.Failed += heard_.Add;
        client.Connect();
        Until(() => heard_.Count == 1);
    }
}
