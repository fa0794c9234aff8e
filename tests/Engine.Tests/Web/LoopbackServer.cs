/*
 * Runs an HttpListener on a free local port and hands each request to the answer function that a
 * test gives. The constructor claims the port and starts the loop that accepts; each request is
 * answered on a task of its own, so a slow one holds up nobody. Read, Write and Break help inside
 * the answer, while Await belongs to the test's side and steps the stage until a condition holds.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine.Tests;

/// <summary>A small web server of a test's own.</summary>
public sealed class LoopbackServer : IDisposable
{
    private HttpListener listener_ = new();

    public LoopbackServer(Func<HttpListenerContext, Task> answer)
    {
        while (!listener_.IsListening) Address = Claim();
        _ = Task.Run(async () =>
        {
            while (listener_.IsListening)
            {
                var context = await listener_.GetContextAsync();
                _ = Task.Run(async () =>
                {
                    await answer(context);
                    // A web socket goes on using the connection, so its response isn't closed
                    // here.
                    if (!context.Request.IsWebSocketRequest) context.Response.Close();
                });
            }
        });
    }

    /// <summary>Takes a free port, unless somebody else has it first.</summary>
    private string Claim()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        var address = $"127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}";
        probe.Stop();
        listener_ = new() { Prefixes = { $"http://{address}/" } };
        // Another program may take the port between Stop and Start; the listener then isn't
        // listening, and the constructor claims again.
        try { listener_.Start(); }
        catch (HttpListenerException) { }
        return address;
    }

    /// <summary>Host and port.</summary>
    public string Address { get; } = "";
    public string Url => $"http://{Address}/";

    public static string Read(HttpListenerContext context) => new StreamReader(context.Request.InputStream).ReadToEnd();

    public static void Write(HttpListenerContext context, string text, int status = 200)
    {
        // The status goes out ahead of the first bytes, so it is set before them.
        context.Response.StatusCode = status;
        context.Response.OutputStream.Write(Encoding.UTF8.GetBytes(text));
    }

    /// <summary>Cuts the line while the answer is on its way.</summary>
    public static void Break(HttpListenerContext context)
    {
        // Promises 1000 bytes and sends one, so the receiver can tell that the answer was cut
        // short.
        context.Response.ContentLength64 = 1000;
        context.Response.OutputStream.WriteByte((byte)'{');
        context.Response.Abort();
    }

    /// <summary>Steps the stage until something of the outside world has happened.</summary>
    public static void Await(Stage stage, Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        var clock = Stopwatch.StartNew();
        while (!happened())
        {
            if (clock.Elapsed.TotalSeconds > 60) throw new TimeoutException("It didn't happen within a minute: " + what);
            stage.Step(0);
            Thread.Yield();
        }
    }

    public void Dispose() => listener_.Close();
}
