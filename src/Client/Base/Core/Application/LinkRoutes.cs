using System.Collections;

namespace Duzu;

/// <summary>A feature's row: something that links of the game's own kind can ask for.</summary>
/// <param name="Key">The link's parameter that asks for it, which needs a value.</param>
/// <param name="Follow">Gets the value and all of the link's parameters.</param>
public sealed record LinkRoute(string Key, Action<string, IReadOnlyDictionary<string, string>> Follow)
{
    /// <summary>Whether the link waits for the lobby: nobody is torn out of a game.</summary>
    public bool NeedsLobby { get; init; }
    /// <summary>Where several routes fit a link, the one with the smallest number is followed.</summary>
    public int Order { get; init; }
}

public static class LinkRoutes
{
    private const float Pause = .3f, LongestWait = 5;

    private static readonly LinkRoute[] all_ = [.. FeatureList.Rows<LinkRoute>().OrderBy(route => route.Order)];
    private static Routine? waiting_;

    public static void Follow(IReadOnlyDictionary<string, string> link)
    {
        if (Array.Find(all_, route => link.ContainsKey(route.Key)) is not { } route || link[route.Key] is not { Length: > 0 } value) return;
        waiting_?.Stop();
        // The link brings the window to the front. After hours away that begins a new session, in which nothing opened now would be left.
        if (!Stage.Current.IsInUse)
        {
            waiting_ = ApplicationController.Instance.StartRoutine(FollowWhenBack(link));
            return;
        }
        if (route.NeedsLobby && !IsLobbyReady)
        {
            if (SceneController.Instance.isGameScene()) Toast.Show("LINK_WAITS");
            waiting_ = ApplicationController.Instance.StartRoutine(FollowInLobby(link));
            return;
        }
        // What the link asks for may be open already, behind other popups.
        if (route.NeedsLobby) PopupController.Instance.HideAllActivePopups();
        TW.StatsController.CountV2("click", 1, "link", route.Key, value);
        route.Follow(value, link);
    }

    private static bool IsLobbyReady =>
        SceneController.Instance.IsLobbyLoaded() && UserController.Instance.UserFetchComplete && !SessionController.Instance.OnlineLoginInProgress;

    private static IEnumerator FollowWhenBack(IReadOnlyDictionary<string, string> link)
    {
        yield return Wait.Until(() => Stage.Current.IsInUse);
        Follow(link);
    }

    private static IEnumerator FollowInLobby(IReadOnlyDictionary<string, string> link)
    {
        yield return Wait.Until(() => IsLobbyReady);
        // Which events are on is told when the lobby stands already.
        var until = Clock.Time + LongestWait;
        yield return Wait.Until(() => UserController.Instance.ExtendedUserDataFetchComplete || Clock.Time > until);
        // The previous scene may still be going, and takes all open popups with it.
        yield return Wait.Seconds(Pause);
        Follow(link);
    }
}
