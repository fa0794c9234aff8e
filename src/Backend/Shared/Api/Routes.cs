namespace Duzu.Backend.Api;

/// <summary>Maps the addresses that clients call to their handlers. A handler returns a record or a JSON node.</summary>
public sealed class Routes(IEndpointRouteBuilder endpoints, PlayerStore players, Purses purses, Receipts receipts, Features features, Database database)
{
    /// <summary>Fields that an answer has only until it's sent: which of its fields are balances, and what these leave out.</summary>
    private const string Owned = "$owned", Apart = "$apart";
    private const int LongestRequestId = 64;
    /// <summary>How many answers are kept for each player. Clients repeat a question for some minutes, in which nobody asks so many others.</summary>
    private const int KeptAnswers = 200;
    private static readonly TimeSpan longestKept_ = TimeSpan.FromDays(1);

    /// <summary>
    /// Lets in two requests at a time that change something: one that works, and the next. If all waited for the database, there would be no thread
    /// left for players who only read, or play.
    /// </summary>
    private readonly SemaphoreSlim changes_ = new(2);
    /// <summary>Limits how many long answers are written at once: each keeps a processor busy, and two stay free where there are more.</summary>
    private readonly SemaphoreSlim long_ = new(Math.Max(1, Environment.ProcessorCount - 2));

    /// <summary>Whether a call fails that takes coins or cash without <see cref="ApiCall.MustHaveSeen{T}"/>; tests set it.</summary>
    public static bool ChecksPayments { get; set; }

    /// <summary>The place for routes whose requests aren't forms, or whose answers have no envelope.</summary>
    public IEndpointRouteBuilder Endpoints => endpoints;

    public void Read(string path, Func<ApiCall, object> handler) => Map(path, call => Form(call, handler(call)), null);

    /// <summary>Answers questions that change something, but whose answers aren't kept.</summary>
    internal void ReadAndChange(string path, Func<ApiCall, object> handler) => Map(path, call => Form(call, handler(call)), changes_);

    /// <summary>
    /// As <see cref="ReadAndChange"/>, for questions that seldom change anything: they are tried first as questions that only read, and wait for nobody then.
    /// </summary>
    internal void ReadOrChange(string path, Func<ApiCall, object> handler) => Map(path, call => Form(call, handler(call)), changes_, readsFirst: true);

    /// <summary>
    /// Answers signed-in players. All that the handler changes happens, or nothing when it throws. The answer is kept under the request's id in the same step:
    /// whoever asks again hears it again, and nothing happens twice.
    /// </summary>
    /// <param name="secret">Asked before the handler, for answers that hold a token: they are never kept. Null leaves the question to the handler.</param>
    public void Change(string path, Func<ApiCall, object> handler, Func<ApiCall, object?>? secret = null) =>
        Map(path, call => secret?.Invoke(call) is { } told ? Form(call, told) : Once(call, path, handler, isChoice: false), changes_);

    /// <summary>
    /// As <see cref="Change"/>, for what players set one way and then another. An answer is repeated only while it's the player's last one: after another
    /// change, the same choice is made anew.
    /// </summary>
    public void Choose(string path, Func<ApiCall, object> handler) => Map(path, call => Once(call, path, handler, isChoice: true), changes_);

    private JSONNode Once(ApiCall call, string path, Func<ApiCall, object> handler, bool isChoice) => database.Change(() =>
    {
        var (pid, request) = (call.Pid, call.RequestId);
        if (request.Length > LongestRequestId) throw new ApiException(ReturnCode.BadParams, $"A request id has at most {LongestRequestId} characters");
        if (request.Length > 0 && Find(pid, path, request, isChoice) is { } before) return before;
        var held = ChecksPayments ? purses.BalancesOf(pid) : null;
        var answer = Form(call, handler(call));
        if (held != null && !call.HasCompared && purses.HasSpentSince(pid, held.n))
            throw new ApiException(ReturnCode.Error, $"{path} takes money, and doesn't ask what the player saw: call.{nameof(call.MustHaveSeen)}");
        if (request.Length > 0) Keep(pid, path, request, answer);
        return answer;
    });

    /// <summary>Writes a handler's result, with what answers have in common.</summary>
    private JSONNode Form(ApiCall call, object result)
    {
        if (result is GenericReceiptGetResponse { Receipt: null } receipt) receipt.Receipt = receipts.Issue(call.Pid);
        if (result is OnlyTaskProgress { taskProgress: null } news) features.Tell(feature => feature.OnTaskProgress(call.Pid, news.taskProgress ??= new()));
        var (answer, form) = (Records.ToNode(result), AnswerForm.Of(result.GetType()));
        if (result is SharedAnswer shared) answer.AddPart(shared.Node);
        form.Put(answer, call.Granted);
        if (form.Balances.Count == 0) return answer;
        (answer[Owned], answer[Apart]) = (JSONNode.Object(), JSONNode.Object());
        foreach (var (key, of) in form.Balances) (answer[Owned][key], answer[Apart][key]) = ((int)of, form.Apart(call.Granted, of));
        return answer;
    }

    /// <summary>Adds what the player owns now, also to a repeated answer.</summary>
    private static void AddBalances(JSONNode answer, PurseBalances? held)
    {
        if (held != null)
            foreach (var (key, of) in answer[Owned].Entries)
            {
                var balance = (Balance)of.Int;
                answer[key] = balance switch { Balance.Coins => held.coins, Balance.Cash => held.cash, _ => held.xp } - answer[Apart][key].Long;
            }
        answer.Remove(Owned);
        answer.Remove(Apart);
    }

    private JSONNode? Find(string pid, string path, string request, bool mustBeLast) => database.Query("""
        SELECT answer FROM answers WHERE pid = $pid AND path = $path AND request = $request
            AND (NOT $mustBeLast OR id = (SELECT max(id) FROM answers WHERE pid = $pid))
        """, row => JSONNode.Parse(row.GetString(0)), ("$pid", pid), ("$path", path), ("$request", request), ("$mustBeLast", mustBeLast)).FirstOrDefault();

    private void Keep(string pid, string path, string request, JSONNode answer)
    {
        var now = ServerTime.Now;
        database.Execute("INSERT OR REPLACE INTO answers (pid, at, path, request, answer) VALUES ($pid, $now, $path, $request, $answer)",
            ("$pid", pid), ("$now", now.ToUnixTimeMilliseconds()), ("$path", path), ("$request", request), ("$answer", answer.ToString()));
        // Also those of players who never come back. A few at a time: more go than come.
        database.Execute("DELETE FROM answers WHERE id IN (SELECT id FROM answers ORDER BY id LIMIT 5) AND at < $old",
            ("$old", (now - longestKept_).ToUnixTimeMilliseconds()));
        database.Execute("DELETE FROM answers WHERE pid = $pid AND id <= (SELECT id FROM answers WHERE pid = $pid ORDER BY id DESC LIMIT 1 OFFSET $kept)",
            ("$pid", pid), ("$kept", KeptAnswers));
    }

    /// <param name="gate">Where a question waits until its turn comes.</param>
    private void Map(string path, Func<ApiCall, JSONNode> work, SemaphoreSlim? gate, bool readsFirst = false) =>
        endpoints.MapPost(path, async (HttpContext context) =>
        {
            var form = await Answers.ReadForm(context.Request);
            var call = new ApiCall(context, form, players);
            try
            {
                JSONNode? answer = null;
                if (readsFirst)
                {
                    await long_.WaitAsync();
                    try { database.TryRead(() => work(call), out answer); }
                    finally { long_.Release(); }
                }
                if (answer == null)
                {
                    if (readsFirst) call = new(context, form, players);
                    if (gate != null) await gate.WaitAsync();
                    try { answer = work(call); }
                    finally { gate?.Release(); }
                }
                var held = Held();
                if (answer.IsObject) AddBalances(answer, held);
                await Answers.Write(context, answer, held);
            }
            catch (ApiException refusal) { await Answers.Write(context, refusal, Held()); }

            PurseBalances? Held() => call.IsSignedIn ? purses.BalancesOf(call.Pid) : null;
        });
}
