using System.Collections;

namespace Duzu;

/// <summary>
/// What the lobby shows by itself, and when. What would be too late on the next visit, or answers what the player has just done, comes as soon as
/// the lobby is free. What is the player's has room for two windows of a visit: <see cref="LobbyPrize"/>. Only a visit without any of these tells,
/// explains or sells something: one thing, or as many as the server allows. Where it's one, each has its turn.
/// </summary>
public static class LobbyTurn
{
    internal const int NoLimit = -1;
    private const int RoomForPrizes = 2;
    /// <summary>Seconds after a visit that told something; and after a window, out of which another may come.</summary>
    private const double Rest = 600, Breath = .5;

    private sealed class Question(Func<bool?> isDue)
    {
        public int ShownOn { get; set; }
        public bool? IsDue => LobbyEntries.Ask(isDue, false);
        public bool Waits => ShownOn != Visit && IsDue == true;
        public bool Is(Func<bool?> other) => isDue == other;
    }

    private static readonly List<Question> asked_ = [];
    private static int told_;
    private static bool isQuiet_;
    /// <summary>Who has waited longest of those that want this visit's last word: since when.</summary>
    private static long keptSince_ = long.MaxValue;
    private static double restsUntil_, busyAt_;
    private static readonly List<Task> awaited_ = [];
    /// <summary>What is said again takes the place of what still waits.</summary>
    private static readonly Dictionary<int, object> suggested_ = [];

    static LobbyTurn() => PlayerSession.Ended.Add(() =>
    {
        asked_.Clear();
        awaited_.Clear();
        suggested_.Clear();
        (told_, isQuiet_, keptSince_, restsUntil_, busyAt_, Visit) = (0, false, long.MaxValue, 0, 0, 0);
    });

    internal static int Limit => UserController.GetCurrentUser()?.MaxPopUpPerLobbyVisit ?? 0;
    internal static bool HasLimit => Limit != NoLimit;
    private static bool IsAfterGame => SceneController.Instance.IsLastScene(SceneController.GAME_SCENE_NAME);
    private static bool Rests => IsAfterGame && Clock.RealTime < restsUntil_;
    internal static int Visit { get; private set; }
    /// <summary>The server is still to say whether something is due.</summary>
    internal static bool IsUnsure => asked_.Exists(question => question.IsDue == null);
    /// <summary>The last word of this visit is for somebody who has waited for it longer.</summary>
    internal static bool IsKeptFrom(int popup) =>
        HasLimit && told_ + 1 >= Limit && keptSince_ < long.MaxValue && (Limit > 1 || keptSince_ <= LastShown(popup));

    private static int Urgent => asked_.Count(question => question.Waits);
    private static bool HasRoom(int windows) => !HasLimit || told_ + Urgent < Math.Max(windows, Limit);
    internal static bool HasRoomForPrize => HasRoom(RoomForPrizes);
    internal static bool HasRoomForNews => HasRoom(1) && (!HasLimit || !LobbyPrize.Waits);

    private static long LastShown(int popup) => DuzuCache.ShownInLobby.GetValueOrDefault(popup);

    /// <summary>The lowest is asked first: what has never been shown, then what was shown longest ago.</summary>
    internal static long PlaceOf(ILobbyAutoShow offer) => LastShown(offer.GetPopUpId()) switch
    {
        _ when offer.FollowsGame && IsAfterGame => long.MinValue + LastShown(offer.GetPopUpId()),
        0 when offer.EndsSoon => -1,
        var last => last,
    };

    /// <summary>
    /// Who comes from a game soon after the last word finds the lobby alone. Only what is meant for just then may come, each once a week: it takes the
    /// word of the next start, and others come once a later start has had its own. Servers that allow more words want them all the same.
    /// </summary>
    internal static bool MayTell(int popup, bool followsGame) => Limit != 1 || !isQuiet_
        && (!Rests || followsGame && DuzuCache.LobbyLoan == LobbyLoan.None && Utils.SecondsNow() - LastShown(popup) >= TIME_IN_SECONDS.WEEK);

    /// <summary>All that matters more has been asked for.</summary>
    internal static void BeginChoice()
    {
        isQuiet_ = Limit == 1 && !IsAfterGame && DuzuCache.LobbyLoan == LobbyLoan.Owed && HasRoomForNews;
        if (isQuiet_) DuzuCache.LobbyLoan = LobbyLoan.PaidBack;
    }

    /// <summary>The player has seen something that tells, explains or sells.</summary>
    internal static void Remember(int popup)
    {
        DuzuCache.ShownInLobby = new(DuzuCache.ShownInLobby) { [popup] = Utils.SecondsNow() };
        if (Rests) DuzuCache.LobbyLoan = LobbyLoan.Owed;
        else if (!IsAfterGame) DuzuCache.LobbyLoan = LobbyLoan.None;
    }

    internal static void BeginVisit()
    {
        if (told_ > 0) restsUntil_ = Clock.RealTime + Rest;
        Visit++;
        (told_, isQuiet_, keptSince_, busyAt_) = (0, false, long.MaxValue, 0);
    }

    /// <summary>In each frame of the lobby.</summary>
    internal static void Watch()
    {
        if (!IsFreeNow) busyAt_ = Clock.RealTime;
    }

    /// <summary>Something is shown on this visit, whoever has asked for it.</summary>
    internal static void CountShown()
    {
        told_++;
        busyAt_ = Clock.RealTime;
    }

    /// <summary>What is shown with the answer to a question has its place kept: nothing else opens meanwhile.</summary>
    public static Task<T> KeepFree<T>(Task<T> answer)
    {
        awaited_.RemoveAll(static task => task.IsCompleted);
        awaited_.Add(answer);
        return answer;
    }

    private static bool IsFreeNow =>
        LobbyAction.IsLobbyFree() && !LobbyAutoShowScheduler.IsGameAskedFor && awaited_.TrueForAll(static task => task.IsCompleted);
    internal static bool IsFree() => IsFreeNow && Clock.RealTime >= busyAt_ + Breath;

    /// <param name="hasRoom">Asked only when the lobby is free: whoever waits tries it in every frame.</param>
    private static bool TryTakeTurn(Func<bool> hasRoom)
    {
        if (!IsFree() || !hasRoom()) return false;
        CountShown();
        return true;
    }

    /// <summary>
    /// For what can't wait, or is waited for: it comes as soon as the lobby is free. That's once a visit until it's no longer due; to say the same
    /// again changes nothing.
    /// </summary>
    /// <param name="isDue">Null while the server is still to say.</param>
    public static void ShowSoon(Action show, Func<bool?> isDue)
    {
        if (asked_.Exists(question => question.Is(isDue))) return;
        var question = new Question(isDue);
        asked_.Add(question);
        ApplicationController.Instance.StartRoutine(ShowWhenFree(show, question));
    }

    /// <summary>The same for what is shown once.</summary>
    public static void ShowSoon(Action show)
    {
        var isDue = true;
        ShowSoon(() =>
        {
            isDue = false;
            show();
        }, () => isDue);
    }

    /// <summary>At once; in the lobby, when a game has begun since the player asked for it.</summary>
    /// <param name="askedAt"><see cref="Match.Here"/>, as they did.</param>
    public static void ShowUnlessPlaying(Action show, string? askedAt)
    {
        if (Match.HasBegunSince(askedAt)) ShowSoon(show);
        else show();
    }

    private static IEnumerator ShowWhenFree(Action show, Question question)
    {
        while (true)
        {
            yield return Wait.Until(() => !asked_.Contains(question) || question.IsDue == false || question.Waits && TryTakeTurn(static () => true));
            if (!asked_.Contains(question) || question.IsDue == false) break;
            question.ShownOn = Visit;
            Log.Guard(show);
        }
        asked_.Remove(question);
    }

    /// <summary>For news that have a routine of their own: when they get their turn, they show themselves at once.</summary>
    public static bool TryTakeTurn() => TryTakeTurn(since: 0);

    private static bool TryTakeTurn(long since)
    {
        keptSince_ = Math.Min(keptSince_, since);
        return TryTakeTurn(() => HasRoomForNews && since <= keptSince_);
    }

    /// <param name="isMore">The player has just collected something of the same.</param>
    internal static bool TryTakeTurnForPrize(bool isMore) => TryTakeTurn(() => (isMore || HasRoomForPrize) && Urgent == 0);

    /// <summary>For news: they come on the next visit that has nothing of more weight.</summary>
    /// <param name="isNews">It's still true: asked again when its turn comes.</param>
    public static void ShowWhenCalm(Action show, Func<bool> isNews) => Start(ShowInTurn(show, isNews, TryTakeTurn));

    /// <summary>For what only offers or explains something, and isn't an <see cref="ILobbyAutoShow"/>: it takes its turn among those.</summary>
    /// <param name="popup">By which it's remembered.</param>
    /// <param name="isTrue">Asked again when its turn comes.</param>
    public static void Suggest(int popup, Action show, Func<bool> isTrue, bool followsGame = false)
    {
        var id = suggested_[popup] = new();
        Start(ShowInTurn(() =>
        {
            Remember(popup);
            show();
        }, () => suggested_[popup] == id && isTrue(), () => MayTell(popup, followsGame) && TryTakeTurn(LastShown(popup))));
    }

    // Not by the steps' controller: it drops all that waits when a game begins.
    private static void Start(IEnumerator turn) => ApplicationController.Instance.StartRoutine(turn);

    private static IEnumerator ShowInTurn(Action show, Func<bool> isNews, Func<bool> tryTakeTurn)
    {
        var (session, isOld) = (PlayerSession.Current, false);
        yield return Wait.Until(() => (isOld = session.HasEnded || !isNews()) || tryTakeTurn());
        if (!isOld) show();
    }
}

/// <summary>A word after a game is lent by the next start, which is quiet then.</summary>
internal enum LobbyLoan { None, Owed, PaidBack }
