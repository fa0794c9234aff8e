/*
 * Listens on a local port for the browser's return from a sign-in. The constructor already opens
 * the port, so Address can be handed out before Receive is called. Receive takes one connection at
 * a time, gives the requested path to its handler and answers with a page, until the handler
 * accepts one. Dispose closes the port.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Duzu;

/// <summary>An address on this machine to which the browser comes back from a sign-in.</summary>
internal sealed class BrowserAnswer : IDisposable
{
    private const int LongestRequest = 16 << 10;
    /// <summary>
    /// Port 0 lets the system pick a free one.
    /// </summary>
    private readonly TcpListener door_ = new(IPAddress.Loopback, 0);

    public BrowserAnswer()
    {
        door_.Start();
        Address = $"http://{door_.LocalEndpoint}/";
    }

    public string Address { get; }

    /// <summary>Waits for the browser's answer. Other requests to this address are refused.</summary>
    /// <param name="handle">Takes a requested address, and says whether that is the answer.</param>
    /// <param name="end">Ends the wait.</param>
    public async Task Receive(Func<string, bool> handle, CancellationToken end)
    {
        while (true)
        {
            using var browser = await door_.AcceptTcpClientAsync(end);
            var stream = browser.GetStream();
            var url = await ReadUrl(stream, end);
            // The path is "" when the request couldn't be read or isn't a GET, so the handler must
            // cope with that.
            var isAnswer = handle(url);
            await Write(stream, isAnswer ? "200 OK" : "404 Not Found",
                isAnswer ? LanguageManager.Instance.GetText(Utils.ParseParams(url).ContainsKey("error") ? "SIGN_IN_FAILED" : "SIGN_IN_BACK_TO_GAME") : "");
            if (isAnswer) return;
        }
    }

    private static async Task<string> ReadUrl(NetworkStream stream, CancellationToken end)
    {
        // Connections are served in turn, so a silent one would hold up the real answer. After
        // five seconds it counts as "", while a cancelled end still throws out of Receive.
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end);
        patience.CancelAfter(TimeSpan.FromSeconds(5));
        var (buffer, length) = (new byte[LongestRequest], 0);
        try
        {
            // A request may arrive in pieces; the blank line ends its headers.
            while (length < buffer.Length && !buffer.AsSpan(0, length).EndsWith("\r\n\r\n"u8))
            {
                var count = await stream.ReadAsync(buffer.AsMemory(length), patience.Token);
                if (count == 0) break;
                length += count;
            }
        }
        catch (Exception exception) when (exception is IOException or OperationCanceledException && !end.IsCancellationRequested) { return ""; }
        // "GET /?code=...&state=... HTTP/1.1"
        return Encoding.ASCII.GetString(buffer, 0, length).Split(' ', 3) is ["GET", var path, _] ? path : "";
    }

    private static async Task Write(NetworkStream stream, string status, string text)
    {
        var page = Encoding.UTF8.GetBytes($"""
            <!doctype html><html dir="auto"><meta charset="utf-8"><title>Duzu</title>
            <body style="margin:0;min-height:100vh;display:grid;place-items:center;background:#3b1838;color:#fff6e4;
                font:24px system-ui,sans-serif;text-align:center">{WebUtility.HtmlEncode(text)}
            """);
        try
        {
            // Content-Length counts the encoded bytes, which can outnumber the characters.
            await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status}\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: {page.Length}\r\n"
                + "Referrer-Policy: no-referrer\r\nConnection: close\r\n\r\n"));
            await stream.WriteAsync(page);
        }
        catch (IOException) { }
    }

    public void Dispose() => door_.Dispose();
}
