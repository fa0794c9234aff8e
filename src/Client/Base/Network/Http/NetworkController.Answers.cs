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

    /// <param name="Envelope">Null when it isn't our server that speaks.</param>
    /// <param name="Payload">Null when it can't be read.</param>
    /// <param name="Node">The payload as it came.</param>
    /// <param name="Failure">The reason why it can't be read.</param>
    private sealed record Reading<T>(GenericResponse? Envelope, T? Payload, JSONNode Node, string? Failure);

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
        var answer = new ResponsePayload<T> { requestTimeInMs = Utils.MillisecondsNow() - startTime, RawRequestObj = request };
        TWLogger.Log($"NetworkController: OnRequestServed :: {request.Status}for url : {request.Url}");
        Count(request, (int)request.Status, "response", $"{answer.requestTimeInMs}", request.Error);
        // Answers of other services, which have no checksum, say nothing about our server.
        if (validateChecksum) FollowServer(request);

        var reading = request.IsNetworkError ? new(null, null, JSONNode.None, null) : await Read<T>(request, isJsonNodeParse);
        if (!request.IsNetworkError) CountReading(request, reading.Failure == null ? "success" : "failure");
        Judge(answer, request, reading, validateChecksum);
        // A refusal has the status of a success.
        if (!answer.Success && !request.IsNetworkError) TWLogger.Log($"{request.Url} was refused: {answer.ErrorCode} {answer.ErrorMessage}");
        if (request.Status is not (200 or 404 or 500) && !request.IsNetworkError) Count(request, answer.ErrorCode, "callback", $"{request.Status}", "fail");
        if (session.HasEnded) throw new OperationCanceledException("The player has gone");
        Apply(answer, reading.Node, pid, session);
        return answer;
    }

    private static void Count(WebRequest request, int count, string what, string detail, string outcome) =>
        TW.StatsController.CountV2("debug", count, "http_request", what, detail, outcome, request.Url.Length < 41 ? request.Url : request.Url[^41..^1]);

    private static void CountReading(WebRequest request, string outcome) =>
        TW.StatsController.CountV2("request_parsed", 1, Path.GetFileName(new Uri(request.Url).AbsolutePath), outcome);

    private static void FollowServer(WebRequest request)
    {
        if (request.IsNetworkError) UserApiController.Instance.onRequestFailure();
        else UserApiController.Instance.onRequestSuccess();
    }

    /// <summary>Tells the game what an answer says of the player, whatever was asked, before the caller gets the answer.</summary>
    private static void Apply<T>(ResponsePayload<T> answer, JSONNode node, string? pid, PlayerSession session) where T : class
    {
        var form = AnswerForm.Of(typeof(T));
        answer.IsEmpty = !form.IsSaid(node);
        answer.Grant = answer.Success && form.Granted(node).ToArray() is { Length: > 0 } grants ? grants_.Value?.Read(grants) : null;
        if (UserController.GetCurrentUser()?.Pid == pid)
        {
            if (answer.Purse != null) UserController.Instance.Purse.Take(answer.Purse);
            else if (answer.Success) TakeBalances(form, node, answer.Grant?.Money ?? default);
            if (answer is { Success: true, Payload: OnlyTaskProgress news }) Take(news, session);
        }
        if (answer.Grant != null)
        {
            UserController.Instance.ChangeCount++;
            answer.Grant.Apply();
        }
        if (answer.Success) FeatureList.Tell(feature => feature.OnAnswer(node));
    }

    /// <summary>
    /// Updates the balances by an answer of a server without a ledger. Where the answer has no balance, what it gives is added to the known one.
    /// </summary>
    private static void TakeBalances(AnswerForm form, JSONNode node, Money given)
    {
        var (coins, cash, xp) = (form.Find(node, Balance.Coins), form.Find(node, Balance.Cash), form.Find(node, Balance.Xp));
        UserController.Instance.Purse.Take(coins, cash, xp);
        UserController.Instance.Purse.Gain(new(coins == null ? given.Coins : 0, cash == null ? given.Cash : 0, xp == null ? given.Xp : 0));
    }

    private static void Take(OnlyTaskProgress news, PlayerSession session)
    {
        if (news is GenericReceiptGetResponse receipt) UserController.Instance.Take(receipt);
        if (news.taskProgress is { } progress) Stage.Current.Post(() => { if (!session.HasEnded) TaskProgressionController.ProcessTaskProgress(progress); });
    }

    /// <summary>The text that says why something hasn't happened.</summary>
    /// <param name="reason">The token of a text, when the server names one.</param>
    public static string ReasonOf(int code, string reason) => code == RETURN_CODE_HOST_UNREACHABLE ? "LIVESERVER_CONNECTION_ISSUE_TEXT"
        : TWLanguageManager.Instance.ContainsToken(reason) ? reason
        : "SOMETHING_WENT_WRONG";

    private static void Judge<T>(ResponsePayload<T> answer, WebRequest request, Reading<T> reading, bool validateChecksum) where T : class
    {
        var (read, code) = (reading.Failure == null, reading.Envelope?.returnCode ?? 0);
        (answer.ErrorCode, answer.ErrorMsg, answer.Payload) = request switch
        {
            { IsNetworkError: true } => (RETURN_CODE_HOST_UNREACHABLE, "", null),
            // The body is the message here, and the code may be 0.
            { Status: 500 } => (code, request.Text, reading.Payload),
            { Status: 404 } => (RETURN_CODE_BAD_URL, reading.Failure ?? "", null),
            { Status: not 200 } => (RETURN_CODE_ERROR, reading.Failure ?? "", reading.Payload),
            _ when !read => (RETURN_CODE_BAD_RESPONSE, reading.Failure!, null),
            _ when code is not (RETURN_CODE_SUCCESS or RETURN_CODE_ATTEMPTED_HACK) => (code, "", null),
            _ when validateChecksum && reading.Envelope is not { h.Length: > 0 } => (RETURN_CODE_BAD_CHECKSUM, "", null),
            _ => (code, "", reading.Payload),
        };
        answer.Success = request.Status == 200 && read && answer.ErrorCode == RETURN_CODE_SUCCESS;
        answer.IsLost = reading.Envelope == null && request.Status != 404;
        (answer.ErrorMessage, answer.Purse) = (reading.Envelope?.errorMsg ?? "", reading.Envelope?.purse);
    }

    private static async Task<Reading<T>> Read<T>(WebRequest request, bool isJsonNodeParse) where T : class, new()
    {
        GenericResponse? envelope = null;
        try
        {
            var node = await Task.Run(() =>
            {
                var body = JSONNode.Parse(request.Text);
                if (body.Has("returnCode") || body.Has("payload")) envelope = Records.Read<GenericResponse>(body);
                // Services of others answer without an envelope, and a server with nothing to say may say "null".
                return envelope?.payload is { Length: > 0 } text && JSONNode.Parse(text) is { Exists: true } payload ? payload : body;
            });
            if (!node.IsObject) throw new InvalidDataException("HTTP response: unable to understand response. could be null.");
            var payload = Records.Read<T>(node);
            if (isJsonNodeParse) await Deserialize(payload, node);
            return new(envelope, payload, isJsonNodeParse ? node : JSONNode.None, null);
        }
        catch (Exception failure)
        {
            LogUnreadable(request, typeof(T).Name, failure, isOurs: envelope != null);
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

    /// <summary>Notes an answer that can't be read.</summary>
    /// <param name="isOurs">Whether our own server has sent it: otherwise there is nothing that developers could mend.</param>
    private static void LogUnreadable(WebRequest request, string name, Exception failure, bool isOurs)
    {
        var body = WithoutTokens(request.Text);
        for (var i = 0; i < body.Length; i += LogPiece) TWLogger.Log($"NetworkController :: payload text is  {body[i..Math.Min(i + LogPiece, body.Length)]}");
        TWLogger.Log($"NetworkController: ObjName :: {name} :: Stack Trace {failure.StackTrace} :: Inner Exception ::{failure.InnerException?.StackTrace}");
        var report = new Exception(
            $"parsing error rc ObjName :: {name} {request.Status} ne {request.IsNetworkError} {failure.Message} {failure.InnerException?.Message}", failure);
        if (isOurs) TWLogger.LogException(report);
        else TWLogger.Record(report);
    }

    /// <summary>
    /// An answer without its sign-in tokens, for the log. The payload is text within text, so quotes may have any number of backslashes before them.
    /// </summary>
    internal static string WithoutTokens(string body) => TokenValue().Replace(body, "$1***");

    [GeneratedRegex("""("[^"\\]*token\\*"\s*:\s*\\*")[^"\\]*""", RegexOptions.IgnoreCase)]
    private static partial Regex TokenValue();
}
