using System.Diagnostics;
using System.Reflection;

namespace Duzu;

/// <summary>The short way to ask the server something for the player who is signed in.</summary>
public static class Server
{
    /// <summary>Seconds before a question is put again. A connection that was merely cut is there again at once.</summary>
    private static readonly float[] pauses_ = [0, .5f, 1, 2, 4];
    /// <summary>Seconds for one answer, and after which no question is put again. They're real ones, as the network's are: tests may need more.</summary>
    internal static float Patience { get; set; } = Usually;
    internal const float Usually = 8;
    private static float AllPatience => 2 * Patience;

    /// <summary>Seconds. Who asks for the same later than that wants it once more. The server remembers its answers for a day.</summary>
    private const long StaysOpen = 300;

    /// <param name="Id">The server does once what is asked under it.</param>
    /// <param name="Fields">As they were sent first.</param>
    private sealed record Question(string Id, JSONNode Fields)
    {
        /// <summary>When it was asked for the last time, in which frame, and what the player saw then.</summary>
        public long AskedAt, Frame;
        public string Shown = "";
    }

    /// <summary>Those that nobody has answered yet: put again, also by the player, they're still the same.</summary>
    private static readonly PerSession<Dictionary<string, Question>> openQuestions_ = new(() => []);

    private static readonly PerSession<SemaphoreSlim> choices_ = new(() => new(1));

    /// <summary>
    /// Asks until there is an answer, and gives up after some seconds. What a gateway says in the server's place is none. A server that
    /// knows questions by their ids does what is asked once, however often it hears it; from others the player learns what has become of
    /// it by the receipt. Nothing after the await happens when another player has signed in: the task is cancelled.
    /// </summary>
    /// <param name="path">As the back end's routes name it: "/quests/claim".</param>
    /// <param name="request">A record, or new { chest = 3 }.</param>
    /// <param name="validateChecksum">An answer without a digest counts as a failure.</param>
    public static async Task<ResponsePayload<T>> Call<T>(string path, object? request = null, bool validateChecksum = true) where T : class, new()
    {
        if (request?.GetType().IsDefined(typeof(ChoiceAttribute), false) != true) return await Ask<T>(path, request, validateChecksum, IsReading(path));
        var (session, turn) = (PlayerSession.Current, choices_.Value);
        await turn.WaitAsync();
        try
        {
            return !session.HasEnded ? await Ask<T>(path, request, validateChecksum) : throw new OperationCanceledException("The player has gone");
        }
        finally { turn.Release(); }
    }

    /// <summary>
    /// Asks how the player stands, until there is an answer. One that others have overtaken knows nothing of what they have changed: then it's
    /// asked anew.
    /// </summary>
    /// <param name="unheard">As for <see cref="Insist{T}(Func{Task{ResponsePayload{T}}}, Action?)"/>.</param>
    /// <param name="validateChecksum">An answer without a digest counts as a failure.</param>
    public static async Task<ResponsePayload<T>> Learn<T>(string path, object? request = null, Action? unheard = null, bool validateChecksum = true)
        where T : class, new()
    {
        while (true)
        {
            var changesBefore = 0;
            var answer = await Insist(() =>
            {
                changesBefore = UserController.Instance.ChangeCount;
                return Ask<T>(path, request, validateChecksum, isReading: true);
            }, unheard);
            if (!UserController.Instance.IsOutdated(answer, changesBefore)) return answer;
        }
    }

    /// <summary>Seconds between two questions that a silent server is asked by the game itself: each waits longer the next time.</summary>
    private const int FirstRest = 5, LongestRest = 60;
    private static readonly PerSession<SemaphoreSlim> unheard_ = new(() => new(1));
    private static bool isSilent_;

    /// <summary>The line stands: what waits for it is asked now.</summary>
    internal static void EndSilence() => isSilent_ = false;

    /// <summary>For what the game asks or says by itself, and nobody would press again.</summary>
    public static Task<ResponsePayload<T>> Insist<T>(string path, object? request = null) where T : class, new() => Insist(() => Call<T>(path, request));

    /// <summary>
    /// Asks until there is an answer, however long the line is dead. Meanwhile one question at a time finds out whether it stands again, and all
    /// others follow.
    /// </summary>
    /// <param name="unheard">Nobody has answered for some seconds: whoever waits may be told.</param>
    public static async Task<ResponsePayload<T>> Insist<T>(Func<Task<ResponsePayload<T>>> ask, Action? unheard = null) where T : class
    {
        static bool IsHeard(ResponsePayload<T> answer) => !(isSilent_ = answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE);

        var (session, turn) = (PlayerSession.Current, unheard_.Value);
        var answer = await ask();
        if (IsHeard(answer)) return answer;
        unheard?.Invoke();
        // One path alone may be without an answer, too.
        for (var (least, rest) = (0, FirstRest); ; (least, rest) = (FirstRest, Math.Min(2 * rest, LongestRest)))
        {
            await turn.WaitAsync();
            try
            {
                for (var second = 0; second < (isSilent_ ? rest : least) && !session.HasEnded; second++) await Tween.Call(1, static () => { });
                if (session.HasEnded) throw new OperationCanceledException("The player has gone");
                if (IsHeard(answer = await ask())) return answer;
            }
            finally { turn.Release(); }
        }
    }

    /// <param name="isReading">Whoever asks how things stand wants to hear how they are now, also after a lost answer.</param>
    private static async Task<ResponsePayload<T>> Ask<T>(string path, object? request, bool validateChecksum, bool isReading = false) where T : class, new()
    {
        var (session, form, open) = (PlayerSession.Current, UserController.Instance.getRequestParams(), openQuestions_.Value);
        var (pid, fields, now) = (form["pid"], JSONNode.Parse(Fields(request)), Utils.SecondsNow());
        // What the player wants: the same at each press.
        var (sight, wanted) = Part(Part(fields, request, Is<OfMomentAttribute>).Others, request, IsOnlySeen);
        var (wish, shown) = ($"{pid} {path} {wanted}", $"{sight}");
        // A receipt may have told that it has happened: in what has been open since then they still mean that one.
        var isPutAgain = open.TryGetValue(wish, out var before) && !isReading && Math.Abs(now - before.AskedAt) < StaysOpen
            && (before.Shown == shown || PopupController.Instance.PlaceOpenedAt <= before.Frame);
        var question = open[wish] = (isPutAgain ? before! : new($"{Guid.NewGuid():N}", fields)) with { Shown = shown, AskedAt = now, Frame = Clock.Frame };
        var (seen, said) = Part(question.Fields, request, Is<SeenAttribute>);
        foreach (var (name, value) in said.Entries)
            if (value.Exists) form[name] = value.IsObject || value.IsArray ? value.ToString() : value.Text;

        var (receiptBefore, extendedBefore) = (UserController.Instance.ReceiptCount, UserController.Instance.ExtendedCount);
        var waiting = Stopwatch.StartNew();
        for (var tries = 0; ; tries++)
        {
            using var sent = NetworkController.getPostRequestParams(UserApiController.Instance.getActiveApiUrl() + path, form);
            sent.Timeout = Patience;
            if (!isReading) _ = sent.Header(RequestId.Header, question.Id);
            if (seen.Count > 0) _ = sent.Header(RequestId.SeenHeader, seen.ToString());
            var answer = await NetworkController.Ask<T>(sent, session, pid, validateChecksum);
            if (!UserController.IsStill(pid, path)) throw new OperationCanceledException("The player has gone");
            if (answer.IsLost && tries < pauses_.Length && waiting.Elapsed.TotalSeconds < AllPatience && (sent.IsUnheard || isReading || IsDoneOnce(path)))
            {
                await Tween.Call(pauses_[tries], static () => { });
                if (!session.HasEnded) continue;
                throw new OperationCanceledException("The player has gone");
            }
            if (!answer.IsLost)
            {
                EndSilence();
                // The same may have been wished for once more meanwhile: that one is still open.
                if (open.GetValueOrDefault(wish)?.Id == question.Id) open.Remove(wish);
            }
            if (!isReading)
            {
                if (answer.IsLost || answer.Success) UserController.Instance.ChangeCount++;
                // It may have happened, and what was told before the answer may have had it already: then it's counted twice by now.
                if ((answer.IsLost || isPutAgain || answer.Success && UserController.Instance.ReceiptCount != receiptBefore)
                    && SessionController.Instance.HasPlayer)
                    UserController.Instance.FetchPlayerReceipt(fromLobby: false);
                if (answer.Success && UserController.Instance.ExtendedCount != extendedBefore) UserController.Instance.StartExtendedUserDataGet();
                if (answer.ErrorMessage == SeenAttribute.Changed) UserController.Instance.TellAnew();
            }
            return answer.IsLost ? new() { ErrorCode = NetworkController.RETURN_CODE_HOST_UNREACHABLE } : answer;
        }
    }

    /// <summary>Whether the server does it once, however often it hears of it.</summary>
    private static bool IsDoneOnce(string path) =>
        UserController.Instance.Purse.IsNumbered || path.StartsWith(LoginAccountService.Route, StringComparison.Ordinal);

    /// <summary>Whether a call takes and gives nothing.</summary>
    private static bool IsReading(string path) =>
        Array.Exists(["get", "fetch", "profile", "page", "data", "list", "rooms", "refreshRewards", "extendedDelta", "syncLb"],
            verb => Path.GetFileName(path).StartsWith(verb, StringComparison.Ordinal));

    private static bool IsOnlySeen(FieldInfo field) => Is<SeenAttribute>(field) && !Is<WhichOneAttribute>(field);
    private static bool Is<T>(FieldInfo field) where T : Attribute => field.IsDefined(typeof(T), false);

    /// <summary>Fields that are marked so in the request's record, and all others.</summary>
    private static (JSONNode Marked, JSONNode Others) Part(JSONNode fields, object? request, Predicate<FieldInfo> isMarked)
    {
        var (marked, others) = (JSONNode.Object(), fields.Copy());
        foreach (var field in request?.GetType().GetFields() ?? [])
            if (isMarked(field) && fields.Has(field.Name))
            {
                marked[field.Name] = fields[field.Name];
                others.Remove(field.Name);
            }
        return (marked, others);
    }

    /// <summary>Records by their own names, and what a caller writes down in passing.</summary>
    private static string Fields(object? request) =>
        request == null ? "{}" : request.GetType().GetFields().Length > 0 ? Records.Write(request) : Records.WriteTyped(request);
}
