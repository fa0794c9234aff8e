using System.Net;
using System.Text;

namespace Engine;

/// <summary>
/// One HTTP exchange. It never throws for what the network or the server does: the outcome is in its properties,
/// set when it is done. Awaited on the main thread, it resumes there.
/// </summary>
public sealed class WebRequest : IWaitable, IDisposable
{
    private static readonly HttpClient client_ = new(new SocketsHttpHandler
    {
        AutomaticDecompression = DecompressionMethods.All,
        ConnectTimeout = TimeSpan.FromSeconds(15),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    }) { Timeout = System.Threading.Timeout.InfiniteTimeSpan };

    private readonly HttpRequestMessage message_;
    private readonly CancellationTokenSource cancel_ = new();
    private Task<WebRequest>? sending_;
    private bool aborted_;

    /// <exception cref="UriFormatException">The address isn't one of the web.</exception>
    public WebRequest(HttpMethod method, string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
            throw new UriFormatException($"'{url}' is no web address");
        Url = url;
        message_ = new(method, uri);
    }

    public static WebRequest Get(string url) => new(HttpMethod.Get, url);

    /// <summary>A form, its fields in the order given.</summary>
    public static WebRequest Post(string url, IEnumerable<KeyValuePair<string, string>> fields) => Post(url, Form(fields), "application/x-www-form-urlencoded");
    public static WebRequest Post(string url, string body, string type = "application/json") => Post(url, Encoding.UTF8.GetBytes(body), type);

    public static WebRequest Post(string url, byte[] body, string type)
    {
        var request = new WebRequest(HttpMethod.Post, url);
        request.message_.Content = new ByteArrayContent(body) { Headers = { { "Content-Type", type } } };
        return request;
    }

    public static string Form(IEnumerable<KeyValuePair<string, string>> fields) =>
        string.Join('&', fields.Select(f => $"{Uri.EscapeDataString(f.Key)}={Uri.EscapeDataString(f.Value)}"));

    public string Url { get; }
    /// <summary>The request fails after this many seconds without any progress; 0 waits for ever.</summary>
    public float Timeout { get; set; } = 60;
    /// <summary>The most bytes of an answer; a longer one counts as a failure. The largest bundle has far fewer.</summary>
    public int MostBytes { get; set; } = 128 << 20;

    public bool IsDone { get => Volatile.Read(ref field); private set => Volatile.Write(ref field, value); }
    /// <summary>No answer came, or it broke off.</summary>
    public bool IsNetworkError { get; private set; }
    /// <summary>Whether there was no connection: the server can't have heard the request.</summary>
    public bool IsUnheard { get; private set; }
    /// <summary>The server answered with a status of 400 or more.</summary>
    public bool IsStatusError => Status >= 400;
    /// <summary>The answer's HTTP status; 0 without an answer.</summary>
    public long Status { get; private set; }
    /// <summary>What went wrong, or empty.</summary>
    public string Error { get; private set; } = "";
    public byte[] Bytes { get; private set; } = [];
    public string Text => field ??= Encoding.UTF8.GetString(Bytes.AsSpan().StartsWith("\uFEFF"u8) ? Bytes.AsSpan(3) : Bytes);
    public IReadOnlyDictionary<string, string> Answer { get; private set; } = new Dictionary<string, string>();

    public WebRequest Header(string name, string value)
    {
        if (!message_.Headers.TryAddWithoutValidation(name, value)) message_.Content?.Headers.TryAddWithoutValidation(name, value);
        return this;
    }

    /// <summary>Sends the request once; later calls wait for the same answer.</summary>
    public Task<WebRequest> Send() => sending_ ??= Task.Run(Run);

    public void Abort()
    {
        if (IsDone) return;
        aborted_ = true;
        cancel_.Cancel();
    }

    private async Task<WebRequest> Run()
    {
        try
        {
            await Task.Delay(Network.Delay, cancel_.Token);
            Progress();
            using var answer = await client_.SendAsync(message_, HttpCompletionOption.ResponseHeadersRead, cancel_.Token);
            using var body = new MemoryStream();
            await using var stream = await answer.Content.ReadAsStreamAsync(cancel_.Token);
            var buffer = new byte[1 << 16];
            for (int read; (read = await stream.ReadAsync(buffer, cancel_.Token)) > 0; Progress())
            {
                if (body.Length + read > MostBytes) throw new InvalidDataException($"The answer is longer than {MostBytes} bytes");
                body.Write(buffer, 0, read);
            }
            Bytes = body.ToArray();
            Answer = answer.Headers.Concat(answer.Content.Headers).ToDictionary(h => h.Key, h => string.Join(", ", h.Value), StringComparer.OrdinalIgnoreCase);
            Status = (long)answer.StatusCode;
            if (IsStatusError) Error = $"HTTP/1.1 {Status} {answer.ReasonPhrase}";
        }
        // Not only the network fails: an answer may be packed wrongly, too.
        catch (Exception exception)
        {
            IsNetworkError = true;
            IsUnheard = exception is HttpRequestException {
                HttpRequestError: HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError or HttpRequestError.SecureConnectionError };
            Error = exception is not OperationCanceledException ? exception.Message : aborted_ ? "Request aborted" : "Request timeout";
        }
        IsDone = true;
        return this;
    }

    private void Progress()
    {
        if (Timeout > 0 && !aborted_) cancel_.CancelAfter(TimeSpan.FromSeconds(Timeout));
    }

    public void Dispose()
    {
        if (!IsDone) Abort();
        message_.Dispose();
        if (IsDone) cancel_.Dispose();
    }
}
