using System.Collections;

namespace Duzu;

/// <summary>
/// What the lobby shows by itself, and when. What would be too late on the next visit, or answers what the player has just done, comes as soon as
/// the lobby is free. What is the player's has room for two windows of a visit: <see cref="LobbyPrize"/>. Only a visit without any of these tells,
/// explains or sells something: one thing, or as many as the server allows.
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
    private static bool isAwaited_;
    private static double restsUntil_, busyAt_;
    private static readonly List<Task> awaited_ = [];

    static LobbyTurn() => PlayerSession.Ended += () =>
    {
        asked_.Clear();
        awaited_.Clear();
        (told_, restsUntil_) = (0, 0);
    };

    internal static int Limit => UserController.GetCurrentUser()?.MaxPopUpPerLobbyVisit ?? 0;
    /// <summary>Who comes from a game soon after the last word finds the lobby alone; servers that allow more words want them all the same.</summary>
    internal static bool Rests =>
        Limit == 1 && SceneController.Instance.IsLastScene(SceneController.GAME_SCENE_NAME) && Clock.RealTime < restsUntil_;
    internal static int Visit { get; private set; }
    /// <summary>The server is still to say whether something is due.</summary>
    internal static bool IsUnsure => asked_.Exists(question => question.IsDue == null);
    /// <summary>The last word of this visit is for somebody who has waited for it.</summary>
    internal static bool IsKept => isAwaited_ && Limit != NoLimit && told_ + 1 >= Limit;

    private static int Urgent => asked_.Count(question => question.Waits);
    private static bool HasRoom(int windows) => Limit == NoLimit || told_ + Urgent < Math.Max(windows, Limit);
    internal static bool HasRoomForPrize => HasRoom(RoomForPrizes);
    internal static bool HasRoomForNews => HasRoom(1) && (Limit == NoLimit || !LobbyPrize.Waits);

    internal static void BeginVisit()
    {
        if (told_ > 0) restsUntil_ = Clock.RealTime + Rest;
        Visit++;
        (told_, isAwaited_, busyAt_) = (0, false, 0);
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

    /// <summary>For what tells, explains or sells something, and has a routine of its own: when it gets its turn, it shows itself at once.</summary>
    public static bool TryTakeTurn()
    {
        isAwaited_ = true;
        return TryTakeTurn(static () => HasRoomForNews);
    }

    /// <param name="isMore">The player has just collected something of the same.</param>
    internal static bool TryTakeTurnForPrize(bool isMore) => TryTakeTurn(() => (isMore || HasRoomForPrize) && Urgent == 0);

    /// <summary>For what tells, explains or sells something: it comes on a visit that has nothing of more weight.</summary>
    /// <param name="isNews">It's still true: asked again when its turn comes.</param>
    /// <param name="canWait">It only offers or explains something.</param>
    public static void ShowWhenCalm(Action show, Func<bool> isNews, bool canWait = false) =>
        // Not the steps' controller: it drops all that waits when a game begins.
        ApplicationController.Instance.StartRoutine(ShowInTurn(show, isNews, canWait));

    private static IEnumerator ShowInTurn(Action show, Func<bool> isNews, bool canWait)
    {
        var (session, isOld) = (PlayerSession.Current, false);
        yield return Wait.Until(() => (isOld = session.HasEnded || !isNews()) || !(canWait && Rests) && TryTakeTurn());
        if (!isOld) show();
    }
}
