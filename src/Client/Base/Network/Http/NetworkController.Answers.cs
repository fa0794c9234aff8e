using System.Reflection;
using System.Text.RegularExpressions;

namespace Duzu;

public sealed partial class NetworkController
{
    private const int LogPiece = 8192;
    private static readonly Lazy<GrantReader?> grants_ = new(() => FeatureList.Rows<GrantReader>().FirstOrDefault());

    /// <summary>The payload's own reader, where it has one.</summary>
    private static class Payloads<T>
    {
        public static readonly Action<T, JSONNode>? Deserialize =
            typeof(T).GetMethod("Deserialize", BindingFlags.Instance | BindingFlags.Public, [typeof(JSONNode)])?.CreateDelegate<Action<T, JSONNode>>();
    }

    private sealed record Reading<T>(GenericResponse Envelope, T? Payload, JSONNode Node, string? Failure);

    /// <summary>Requests without an answer yet.</summary>
    internal int OpenCalls { get; private set; }

    /// <summary>Sends a request, and reads and judges what comes back. Cancelled when the session has ended by then: nobody waits any more.</summary>
    /// <param name="pid">Who asks: the purse in the answer is theirs.</param>
    internal static async Task<ResponsePayload<T>> Ask<T>(WebRequest request, PlayerSession session, string? pid, bool validateChecksum = true,
        bool isJsonNodeParse = true) where T : class, new()
    {
        var calls = Instance;
        calls.OpenCalls++;
        try { return await Exchange<T>(request, session, pid, validateChecksum, isJsonNodeParse); }
        finally { calls.OpenCalls--; }
    }

    private static async Task<ResponsePayload<T>> Exchange<T>(WebRequest request, PlayerSession session, string? pid, bool validateChecksum,
        bool isJsonNodeParse) where T : class, new()
    {
        var startTime = Utils.MillisecondsNow();
        await request;
        var (url, status) = (request.Url, request.Status);
        TWLogger.Log($"NetworkController: OnRequestServed :: {status}for url : {url}");
        var label = url.Length < 41 ? url : url[^41..^1];
        var elapsed = Utils.MillisecondsNow() - startTime;
        TW.StatsController.CountV2("debug", (int)status, "http_request", "response", $"{elapsed}", request.Error, label);
        var answer = new ResponsePayload<T> { requestTimeInMs = elapsed, RawRequestObj = request };

        var reading = new Reading<T>(new(), null, JSONNode.None, null);
        if (!request.IsNetworkError)
        {
            reading = await Read<T>(request, isJsonNodeParse);
            TW.StatsController.CountV2("request_parsed", 1, Path.GetFileName(new Uri(url).AbsolutePath), reading.Failure == null ? "success" : "failure");
            if (validateChecksum) UserApiController.Instance.onRequestSuccess();
        }
        // Those of others, which have none, say nothing about our server.
        else if (validateChecksum) UserApiController.Instance.onRequestFailure();

        Judge(answer, request, reading, validateChecksum);
        (answer.ErrorMessage, answer.Purse) = (reading.Envelope.errorMsg, reading.Envelope.purse);
        if (status is not (200 or 404 or 500) && !request.IsNetworkError)
            TW.StatsController.CountV2("debug", answer.ErrorCode, "http_request", "callback", $"{status}", "fail", label);
        if (session.HasEnded) throw new OperationCanceledException("The player has gone");
        var form = AnswerForm.Of(typeof(T));
        answer.IsEmpty = !form.IsSaid(reading.Node);
        var granted = answer.Success && form.Granted(reading.Node).ToArray() is { Length: > 0 } grants ? grants_.Value?.Read(grants) : null;
        if (UserController.GetCurrentUser()?.Pid == pid)
        {
            if (answer.Purse != null) UserController.Instance.Purse.Take(answer.Purse);
            else if (answer.Success)
            {
                var (coins, cash, xp) = (form.Find(reading.Node, Balance.Coins), form.Find(reading.Node, Balance.Cash), form.Find(reading.Node, Balance.Xp));
                UserController.Instance.Purse.Take(coins, cash, xp);
                // What no balance tells adds to the one that is known.
                var given = granted?.Money ?? default;
                UserController.Instance.Purse.Gain(new(coins == null ? given.Coins : 0, cash == null ? given.Cash : 0, xp == null ? given.Xp : 0));
            }
            if (answer is { Success: true, Payload: OnlyTaskProgress news }) Take(news, session);
        }
        if (granted != null)
        {
            answer.Grant = granted;
            UserController.Instance.ChangeCount++;
            granted.Apply();
        }
        if (answer.Success) FeatureList.Tell(feature => feature.OnAnswer(reading.Node));
        return answer;
    }

    private static void Take(OnlyTaskProgress news, PlayerSession session)
    {
        if (news is GenericReceiptGetResponse receipt) UserController.Instance.Take(receipt);
        if (news.taskProgress is { } progress) Stage.Current.Post(() => { if (!session.HasEnded) TaskProgressionController.ProcessTaskProgress(progress); });
    }

    private static void Judge<T>(ResponsePayload<T> answer, WebRequest request, Reading<T> reading, bool validateChecksum) where T : class
    {
        var (read, code) = (reading.Failure == null, reading.Envelope.returnCode);
        (answer.ErrorCode, answer.ErrorMsg, answer.Payload) = request switch
        {
            { IsNetworkError: true } => (RETURN_CODE_HOST_UNREACHABLE, "", null),
            // The body is the message here, and the code may be 0.
            { Status: 500 } => (code, request.Text, reading.Payload),
            { Status: 404 } => (RETURN_CODE_BAD_URL, reading.Failure ?? "", null),
            { Status: not 200 } => (RETURN_CODE_ERROR, reading.Failure ?? "", reading.Payload),
            _ when !read => (RETURN_CODE_BAD_RESPONSE, reading.Failure!, null),
            _ when code is not (RETURN_CODE_SUCCESS or RETURN_CODE_ATTEMPTED_HACK) => (code, "", null),
            _ when validateChecksum && reading.Envelope.h.Length == 0 => (RETURN_CODE_BAD_CHECKSUM, "", null),
            _ => (code, "", reading.Payload),
        };
        answer.Success = request.Status == 200 && read && answer.ErrorCode == RETURN_CODE_SUCCESS;
    }

    private static async Task<Reading<T>> Read<T>(WebRequest request, bool isJsonNodeParse) where T : class, new()
    {
        var envelope = new GenericResponse();
        try
        {
            var node = await Task.Run(() =>
            {
                var body = JSONNode.Parse(request.Text);
                if (body.IsObject) Records.Fill(envelope, body);
                // Services of others answer without an envelope, and a server with nothing to say may say "null".
                return envelope.payload.Length > 0 && JSONNode.Parse(envelope.payload) is { Exists: true } payload ? payload : body;
            });
            if (!node.IsObject) throw new InvalidDataException("HTTP response: unable to understand response. could be null.");
            var payload = Records.Read<T>(node);
            if (isJsonNodeParse) await Deserialize(payload, node);
            return new(envelope, payload, isJsonNodeParse ? node : JSONNode.None, null);
        }
        catch (Exception failure)
        {
            LogUnreadable(request, typeof(T).Name, failure);
            return new(envelope, null, JSONNode.None, failure.Message);
        }
    }

    private static async Task Deserialize<T>(T payload, JSONNode node) where T : class
    {
        if (payload is not IBackgroundDeserializable large)
        {
            Payloads<T>.Deserialize?.Invoke(payload, node);
            return;
        }
        try { await Task.Run(() => large.DeserializeOnBackgroundThread(node)); }
        catch (Exception exception)
        {
            TWLogger.LogException(new Exception($"NetworkController :: DeserializeOnBackgroundThread failed for {typeof(T).Name}", exception));
            throw;
        }
        large.ApplyMainThreadSideEffects();
    }

    private static void LogUnreadable(WebRequest request, string name, Exception failure)
    {
        var body = WithoutTokens(request.Text);
        for (var i = 0; i < body.Length; i += LogPiece) TWLogger.Log($"NetworkController :: payload text is  {body[i..Math.Min(i + LogPiece, body.Length)]}");
        TWLogger.Log($"NetworkController: ObjName :: {name} :: Stack Trace {failure.StackTrace} :: Inner Exception ::{failure.InnerException?.StackTrace}");
        TWLogger.LogException(new Exception(
            $"parsing error rc ObjName :: {name} {request.Status} ne {request.IsNetworkError} {failure.Message} {failure.InnerException?.Message}", failure));
    }

    /// <summary>The payload is text within text, so quotes may have any number of backslashes before them.</summary>
    internal static string WithoutTokens(string body) => TokenValue().Replace(body, "$1***");

    [GeneratedRegex("""("[^"\\]*token\\*"\s*:\s*\\*")[^"\\]*""", RegexOptions.IgnoreCase)]
    private static partial Regex TokenValue();
}
