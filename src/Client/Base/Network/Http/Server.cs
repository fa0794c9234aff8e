using System.Diagnostics;

namespace Duzu;

/// <summary>The short way to ask the server something for the player who is signed in.</summary>
public static class Server
{
    /// <summary>Seconds before a question is put again. A connection that was merely cut is there again at once.</summary>
    private static readonly float[] pauses_ = [0, .5f, 1, 2, 4];
    /// <summary>Seconds for one answer, and after which no question is put again. They're real ones, as the network's are.</summary>
    internal const float Patience = 8;
    private const float AllPatience = 15;

    /// <summary>The ids of questions that nobody has answered yet: put again, also by the player, they're still the same.</summary>
    private static readonly PerSession<Dictionary<string, string>> openQuestions_ = new(() => []);

    /// <summary>
    /// Asks until there is an answer, and gives up after some seconds. A server that knows questions by their ids does what is asked
    /// once, however often it hears it; from others the player learns what has become of it by the receipt.
    /// Nothing after the await happens when another player has signed in: the task is cancelled.
    /// </summary>
    /// <param name="path">As the back end's routes name it: "/quests/claim".</param>
    /// <param name="request">A record, or new { chest = 3 }.</param>
    /// <param name="validateChecksum">An answer without a digest counts as a failure.</param>
    public static async Task<ResponsePayload<T>> Call<T>(string path, object? request = null, bool validateChecksum = true) where T : class, new()
    {
        var (session, fields) = (PlayerSession.Current, Fields(request));
        var form = UserController.Instance.getRequestParams();
        foreach (var (name, value) in JSONNode.Parse(fields).Entries)
            if (value.Exists) form[name] = value.IsObject || value.IsArray ? value.ToString() : value.Text;
        var (pid, question) = (form["pid"], $"{form["pid"]} {path} {fields}");
        var open = openQuestions_.Value;
        if (!open.TryGetValue(question, out var id)) open[question] = id = $"{Guid.NewGuid():N}";

        var waiting = Stopwatch.StartNew();
        for (var tries = 0; ; tries++)
        {
            using var sent = NetworkController.getPostRequestParams(UserApiController.Instance.getActiveApiUrl() + path, form);
            sent.Timeout = Patience;
            _ = sent.Header(RequestId.Header, id);
            var answer = await NetworkController.Ask<T>(sent, session, pid, validateChecksum);
            if (!UserController.IsStill(pid, path)) throw new OperationCanceledException("The player has gone");
            if (!sent.IsNetworkError) open.Remove(question);
            else if (!sent.IsUnheard && !UserController.Instance.Purse.IsNumbered && !IsReading(path))
                UserController.Instance.FetchPlayerReceipt(fromLobby: false);
            else if (tries < pauses_.Length && waiting.Elapsed.TotalSeconds < AllPatience)
            {
                await Tween.Call(pauses_[tries], static () => { });
                if (!session.HasEnded) continue;
                throw new OperationCanceledException("The player has gone");
            }
            if (answer.Success && !IsReading(path)) UserController.Instance.ChangeCount++;
            return answer;
        }
    }

    /// <summary>Whether a call takes and gives nothing.</summary>
    private static bool IsReading(string path) =>
        Array.Exists(["get", "fetch", "profile"], verb => Path.GetFileName(path).StartsWith(verb, StringComparison.Ordinal));

    /// <summary>Records by their own names, and what a caller writes down in passing.</summary>
    private static string Fields(object? request) =>
        request == null ? "{}" : request.GetType().GetFields().Length > 0 ? Records.Write(request) : Records.WriteTyped(request);
}
