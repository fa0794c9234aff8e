using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Api;

/// <summary>What clients can ask. A handler gives a record or a JSON node.</summary>
public sealed class Routes(IEndpointRouteBuilder endpoints, PlayerStore players, Purses purses, Database database)
{
    private const int LongestRequestId = 64;
    /// <summary>Nobody asks again for what came before so many others.</summary>
    private const int KeptAnswers = 200;

    /// <summary>For what isn't a form with an answer in an envelope.</summary>
    public IEndpointRouteBuilder Endpoints => endpoints;

    public void Read(string path, Func<ApiCall, object> handler) => Map(path, call => Records.ToNode(handler(call)));

    /// <summary>
    /// For signed-in players. All that the handler changes happens, or nothing when it throws. The answer is kept under the form's
    /// "request_id" in the same step: who asks again hears it again, and nothing happens twice.
    /// </summary>
    public void Change(string path, Func<ApiCall, object> handler) => Map(path, call => database.Change(() =>
    {
        var (pid, request) = (call.Pid, call["request_id"]);
        if (request.Length > LongestRequestId) throw new ApiException(ReturnCode.BadParams, $"A request id has at most {LongestRequestId} characters");
        if (request.Length > 0 && Find(pid, path, request) is { } before) return before;
        var answer = Records.ToNode(handler(call));
        if (call.Granted.Count > 0) answer["granted"] = call.Granted;
        if (request.Length > 0) Keep(pid, path, request, answer);
        return answer;
    }));

    private JSONNode? Find(string pid, string path, string request) => database.Query("SELECT answer FROM answers WHERE pid = $pid AND path = $path AND request = $request",
        row => JSONNode.Parse(row.GetString(0)), ("$pid", pid), ("$path", path), ("$request", request)).FirstOrDefault();

    private void Keep(string pid, string path, string request, JSONNode answer)
    {
        database.Execute("INSERT INTO answers (pid, path, request, answer) VALUES ($pid, $path, $request, $answer)",
            ("$pid", pid), ("$path", path), ("$request", request), ("$answer", answer.ToString()));
        database.Execute("DELETE FROM answers WHERE pid = $pid AND id <= (SELECT id FROM answers WHERE pid = $pid ORDER BY id DESC LIMIT 1 OFFSET $kept)", ("$pid", pid), ("$kept", KeptAnswers));
    }

    private void Map(string path, Func<ApiCall, JSONNode> work) => endpoints.MapPost(path, async (HttpContext context) =>
    {
        var call = new ApiCall(context, await Answers.ReadForm(context.Request), players);
        JSONNode envelope;
        try { envelope = Answers.Envelope(work(call)); }
        catch (ApiException refusal) { envelope = Answers.Envelope(refusal); }
        if (call.IsSignedIn && purses.Tell(call.Pid) is { } held) envelope["purse"] = Records.ToNode(held);
        await Answers.Write(context, envelope);
    });
}
