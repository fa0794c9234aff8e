using System.Diagnostics;

namespace Duzu;

/// <summary>The short way to ask the server something for the player who is signed in.</summary>
public static class Server
{
    /// <summary>Seconds before a question is put again. A connection that was merely cut is there again at once.</summary>
    private static readonly float[] pauses_ = [0, .5f, 1, 2, 4];
    /// <summary>
    /// Seconds to wait for one answer; after twice as long, no question is sent again. They are real seconds, as the network's are: tests may need more.
    /// </summary>
    internal static float Patience { get; set; } = Usually;
    internal const float Usually = 8;
    private static float AllPatience => 2 * Patience;

    private static readonly PerSession<OpenQuestions> open_ = new(() => new());

    private static readonly PerSession<SemaphoreSlim> choices_ = new(() => new(1));
    private static readonly Lazy<Whereabouts?> here_ = new(() => FeatureList.Rows<Whereabouts>().FirstOrDefault());

    /// <summary>
    /// Asks the server until it answers, and gives up after some seconds. A gateway's answer in the server's place doesn't count. The server may get a
    /// question several times: when it knows questions by their ids, it does what is asked only once; otherwise the receipt tells what has happened. When
    /// another player has signed in by then, the task is cancelled.
    /// </summary>
    /// <param name="path">As the back end's routes name it: "/quests/claim".</param>
    /// <param name="request">A record, or new { chest = 3 }.</param>
    /// <param name="validateChecksum">An answer without a digest counts as a failure.</param>
    public static async Task<ResponsePayload<T>> Call<T>(string path, object? request = null, bool validateChecksum = true) where T : class, new()
    {
        var askedAt = here_.Value?.Read();
        var answer = request?.GetType().IsDefined(typeof(ChoiceAttribute), false) == true
            ? await Choose<T>(path, request, validateChecksum)
            : await Ask<T>(path, request, validateChecksum, IsReading(path));
        answer.AskedAt = askedAt;
        return answer;
    }

    /// <summary>Tells what the player has chosen, after all that they chose before.</summary>
    private static async Task<ResponsePayload<T>> Choose<T>(string path, object request, bool validateChecksum) where T : class, new()
    {
        var (session, turn) = (PlayerSession.Current, choices_.Value);
        await turn.WaitAsync();
        try
        {
            return !session.HasEnded ? await Ask<T>(path, request, validateChecksum) : throw new OperationCanceledException("The player has gone");
        }
        finally { turn.Release(); }
    }

    /// <summary>
    /// Asks how the player stands, until there is an answer. When other calls have changed something meanwhile, the answer is out of date, and the question
    /// is put again.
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

    /// <summary>The first and the longest pause, in seconds, between questions that the game itself puts to a server that doesn't answer.</summary>
    private const int FirstRest = 5, LongestRest = 60;
    private static readonly PerSession<SemaphoreSlim> unheard_ = new(() => new(1));
    private static bool isSilent_;

    /// <summary>Notes that the server can be reached: waiting questions are sent now.</summary>
    internal static void EndSilence() => isSilent_ = false;

    /// <summary>Calls the server until it answers. For what the game asks or says by itself, where no player would press again.</summary>
    public static Task<ResponsePayload<T>> Insist<T>(string path, object? request = null) where T : class, new() => Insist(() => Call<T>(path, request));

    /// <summary>
    /// Asks until there is an answer, however long the server can't be reached. Meanwhile one question at a time finds out whether it answers again, and
    /// all others follow.
    /// </summary>
    /// <param name="unheard">Called when nobody has answered for some seconds: whoever waits may be told.</param>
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

    /// <param name="isReading">Whether a new question is put each time: who asks how things stand wants to hear how they are now, also after a lost
    /// answer.</param>
    private static async Task<ResponsePayload<T>> Ask<T>(string path, object? request, bool validateChecksum, bool isReading = false) where T : class, new()
    {
        var (session, open, user) = (PlayerSession.Current, open_.Value, UserController.Instance);
        var form = user.getRequestParams();
        var question = open.Put(form["pid"], path, request, isReading);
        foreach (var (name, value) in question.Said.Entries)
            if (value.Exists) form[name] = value.IsObject || value.IsArray ? value.ToString() : value.Text;

        var (receiptBefore, extendedBefore, changesBefore) = (user.ReceiptCount, user.ExtendedCount, user.ChangeCount);
        var answer = await Try<T>(path, form, question, session, validateChecksum, isReading);
        // The answer may leave out what other calls have changed.
        var isOutdated = !AnswerForm.Of(typeof(T)).SaysNothing && user.IsOutdated(answer, changesBefore);
        if (!answer.IsLost)
        {
            EndSilence();
            open.Close(question);
            // Two presses are one question: only the caller who hears the answer first shows what it gives.
            if (question.IsGiven.Value) answer.Grant = null;
            question.IsGiven.Value |= answer.Grant != null;
        }
        if (!isReading)
        {
            if (answer.IsLost || answer.Success) user.ChangeCount++;
            // What was asked may have happened, and a receipt may have told of it before the answer: then it's counted twice by now.
            var isUncertain = answer.IsLost || question.IsPutAgain || isOutdated || answer.Success && user.ReceiptCount != receiptBefore;
            if (isUncertain && SessionController.Instance.HasPlayer) user.FetchPlayerReceipt(fromLobby: false);
            if (answer.Success && user.ExtendedCount != extendedBefore) user.StartExtendedUserDataGet();
            if (answer.ErrorMessage == SeenAttribute.Changed) user.TellAnew();
        }
        return answer.IsLost ? new() { ErrorCode = NetworkController.RETURN_CODE_HOST_UNREACHABLE } : answer;
    }

    /// <summary>Sends a question until there is an answer, or no sense in asking on.</summary>
    private static async Task<ResponsePayload<T>> Try<T>(string path, Dictionary<string, string> form, OpenQuestions.Question question, PlayerSession session,
        bool validateChecksum, bool isReading) where T : class, new()
    {
        var waiting = Stopwatch.StartNew();
        for (var tries = 0; ; tries++)
        {
            using var sent = NetworkController.getPostRequestParams(UserApiController.Instance.getActiveApiUrl() + path, form);
            sent.Timeout = Patience;
            if (!isReading) _ = sent.Header(RequestId.Header, question.Id);
            if (question.Seen.Count > 0) _ = sent.Header(RequestId.SeenHeader, question.Seen.ToString());
            var answer = await NetworkController.Ask<T>(sent, session, question.Pid, validateChecksum);
            if (!UserController.IsStill(question.Pid, path)) throw new OperationCanceledException("The player has gone");
            var goesOn = answer.IsLost && tries < pauses_.Length && waiting.Elapsed.TotalSeconds < AllPatience
                && (sent.IsUnheard || isReading || IsDoneOnce(path));
            if (!goesOn) return answer;
            await Tween.Call(pauses_[tries], static () => { });
            if (session.HasEnded) throw new OperationCanceledException("The player has gone");
        }
    }

    /// <summary>Whether the server does only once what a call asks, however often it gets the call.</summary>
    private static bool IsDoneOnce(string path) =>
        UserController.Instance.Purse.IsNumbered || path.StartsWith(LoginAccountService.Route, StringComparison.Ordinal);

    /// <summary>Whether a call only asks how things are, and changes nothing.</summary>
    private static bool IsReading(string path) =>
        Array.Exists(["get", "fetch", "profile", "page", "data", "list", "rooms", "refreshRewards", "extendedDelta", "syncLb"],
            verb => Path.GetFileName(path).StartsWith(verb, StringComparison.Ordinal));
}
