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

    static LobbyTurn() => PlayerSession.Ended += () =>
    {
        asked_.Clear();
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

    internal static void Use()
    {
        told_++;
        busyAt_ = Clock.RealTime;
    }

    internal static bool IsFree()
    {
        if (!LobbyAction.IsLobbyFree() || LobbyAutoShowScheduler.IsGameAskedFor) busyAt_ = Clock.RealTime;
        return Clock.RealTime >= busyAt_ + Breath;
    }

    /// <param name="hasRoom">Asked only when the lobby is free: whoever waits tries it in every frame.</param>
    private static bool Take(Func<bool> hasRoom)
    {
        if (!IsFree() || !hasRoom()) return false;
        Use();
        return true;
    }

    /// <summary>For what can't wait, or is waited for. It's asked once a visit until it's no longer due; to ask for the same again changes nothing.</summary>
    /// <param name="isDue">Null while the server is still to say.</param>
    public static void Ask(Func<bool?> isDue, Action show)
    {
        if (asked_.Exists(question => question.Is(isDue))) return;
        var question = new Question(isDue);
        asked_.Add(question);
        ApplicationController.Instance.StartRoutine(AskWhenFree(question, show));
    }

    /// <summary>The same for what is shown once.</summary>
    public static void Ask(Action show)
    {
        var isDue = true;
        Ask(() => isDue, () =>
        {
            isDue = false;
            show();
        });
    }

    private static IEnumerator AskWhenFree(Question question, Action show)
    {
        while (true)
        {
            yield return Wait.Until(() => !asked_.Contains(question) || question.IsDue == false || question.Waits && Take(static () => true));
            if (!asked_.Contains(question) || question.IsDue == false) break;
            question.ShownOn = Visit;
            Log.Guard(show);
        }
        asked_.Remove(question);
    }

    /// <summary>For what tells, explains or sells something. True when it's the asker's turn, who shows it at once then.</summary>
    public static bool Take()
    {
        isAwaited_ = true;
        return Take(static () => HasRoomForNews);
    }

    /// <param name="isMore">The player has just collected something of the same.</param>
    internal static bool TakeForPrize(bool isMore) => Take(() => (isMore || HasRoomForPrize) && Urgent == 0);

    /// <param name="isNews">It's still true: asked again when its turn comes.</param>
    /// <param name="canWait">It only offers or explains something.</param>
    public static void Tell(Action show, Func<bool> isNews, bool canWait = false) =>
        // Not the steps' controller: it drops all that waits when a game begins.
        ApplicationController.Instance.StartRoutine(TellInTurn(show, isNews, canWait));

    private static IEnumerator TellInTurn(Action show, Func<bool> isNews, bool canWait)
    {
        var (session, isOld) = (PlayerSession.Current, false);
        yield return Wait.Until(() => (isOld = session.HasEnded || !isNews()) || !(canWait && Rests) && Take());
        if (!isOld) show();
    }
}
