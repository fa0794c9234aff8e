using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Engine.Tests;

/// <summary>A small web server of a test's own.</summary>
public sealed class LoopbackServer : IDisposable
{
    private readonly HttpListener listener_ = new();

    public LoopbackServer(Func<HttpListenerContext, Task> answer)
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        Address = $"127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}";
        probe.Stop();
        listener_.Prefixes.Add($"http://{Address}/");
        listener_.Start();
        _ = Task.Run(async () =>
        {
            while (listener_.IsListening)
            {
                var context = await listener_.GetContextAsync();
                _ = Task.Run(async () =>
                {
                    await answer(context);
                    if (!context.Request.IsWebSocketRequest) context.Response.Close();
                });
            }
        });
    }

    /// <summary>Host and port.</summary>
    public string Address { get; }
    public string Url => $"http://{Address}/";

    public static string Read(HttpListenerContext context) => new StreamReader(context.Request.InputStream).ReadToEnd();

    public static void Write(HttpListenerContext context, string text, int status = 200)
    {
        context.Response.StatusCode = status;
        context.Response.OutputStream.Write(Encoding.UTF8.GetBytes(text));
    }

    /// <summary>Steps the stage until something of the outside world has happened.</summary>
    public static void Await(Stage stage, Func<bool> happened)
    {
        var clock = Stopwatch.StartNew();
        while (!happened())
        {
            if (clock.Elapsed.TotalSeconds > 10) throw new TimeoutException("It didn't happen");
            stage.Step(0);
            Thread.Yield();
        }
    }

    public void Dispose() => listener_.Close();
}
