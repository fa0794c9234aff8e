using System.Collections;

namespace Duzu;

/// <summary>
/// A visit to the lobby tells one thing by itself, or as many as the server allows, whoever brings it. What isn't the first waits for the
/// next visit.
/// </summary>
public static class LobbyTurn
{
    internal const int NoLimit = -1;
    /// <summary>Seconds after a visit that told something.</summary>
    private const double Rest = 600;
    private static int told_;
    private static double restsUntil_;

    static LobbyTurn() => PlayerSession.Ended += () => (told_, restsUntil_) = (0, 0);

    internal static int Limit => UserController.GetCurrentUser()?.MaxPopUpPerLobbyVisit ?? 0;
    internal static int Left => Limit == NoLimit ? int.MaxValue : Math.Max(1, Limit) - told_;
    /// <summary>Who comes from a game soon after the last word finds the lobby alone; servers that allow more words want them all the same.</summary>
    internal static bool Rests =>
        Limit == 1 && SceneController.Instance.IsLastScene(SceneController.GAME_SCENE_NAME) && Clock.RealTime < restsUntil_;
    internal static int Visit { get; private set; }
    /// <summary>Somebody has asked for a turn on this visit.</summary>
    internal static bool IsAwaited { get; private set; }

    /// <summary>The visit greets who was away for days, before all else; null until that's known.</summary>
    internal static bool? Greets { get; set; }

    internal static void BeginVisit()
    {
        if (told_ > 0) restsUntil_ = Clock.RealTime + Rest;
        Visit++;
        (told_, IsAwaited, Greets) = (0, false, null);
    }

    internal static void Use() => told_++;

    /// <summary>True when it's the asker's turn, who shows something at once then.</summary>
    public static bool Take()
    {
        IsAwaited = true;
        if (Left <= 0 || LobbyAutoShowScheduler.IsGameAskedFor || !LobbyAction.IsLobbyFree()) return false;
        Use();
        return true;
    }

    /// <summary>There was nothing to tell after all: others may speak.</summary>
    /// <param name="visit">On which the turn was taken.</param>
    internal static void GiveBack(int visit)
    {
        if (visit == Visit) told_--;
    }

    /// <param name="action">Shows it.</param>
    /// <param name="isNews">There is still something to tell; else nobody's turn is used for it.</param>
    /// <param name="canWait">It only offers or explains something.</param>
    public static void Tell(IAction action, Func<bool>? isNews = null, bool canWait = false) =>
        // Not the steps' controller: it drops all that waits when a game begins.
        ApplicationController.Instance.StartRoutine(TellInTurn(action, isNews, canWait));

    private static IEnumerator TellInTurn(IAction action, Func<bool>? isNews, bool canWait)
    {
        var (session, isOld) = (PlayerSession.Current, false);
        yield return Wait.Until(() => (isOld = session.HasEnded || isNews?.Invoke() == false)
            || !(canWait && Rests) && Take());
        if (!isOld) ActionController.Instance.RunAction(action);
    }
}
