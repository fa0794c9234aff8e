using System.Collections;

namespace Duzu;

/// <summary>
/// What links of the game's own kind can ask for, by the key that says so. A feature adds its own in its folder:
/// <code>public static readonly bool Store = Add("ft", (section, _) => ActionShowStore.Create(section).RunAction(), needsLobby: true);</code>
/// </summary>
public static partial class LinkRoutes
{
    private sealed record Route(int Order, string Key, bool NeedsLobby, Action<string, IReadOnlyDictionary<string, string>> Follow);

    private const float Pause = .3f;

    // Made by the first Add, whichever file it stands in.
    private static List<Route>? all_;
    private static Routine? waiting_;

    /// <param name="key">Of the link's parameter; without a value it asks for nothing.</param>
    /// <param name="follow">Gets the value and all of the link's parameters.</param>
    /// <param name="needsLobby">Elsewhere the link waits for it: nobody is torn out of a game.</param>
    /// <param name="order">Of several that a link names, the smallest is followed.</param>
    private static bool Add(string key, Action<string, IReadOnlyDictionary<string, string>> follow, bool needsLobby = false, int order = 0)
    {
        (all_ ??= []).Add(new(order, key, needsLobby, follow));
        return true;
    }

    public static void Follow(IReadOnlyDictionary<string, string> link)
    {
        if (all_!.OrderBy(route => route.Order).FirstOrDefault(route => link.ContainsKey(route.Key)) is not { } route || link[route.Key] is not { Length: > 0 } value) return;
        waiting_?.Stop();
        if (route.NeedsLobby && !IsLobbyReady)
        {
            if (SceneController.Instance.isGameScene()) Toast.Show("LINK_WAITS");
            waiting_ = ApplicationController.Instance.StartRoutine(FollowInLobby(link));
            return;
        }
        // It may be open already, behind others.
        if (route.NeedsLobby) PopupController.Instance.HideAllActivePopups();
        TW.StatsController.CountV2("click", 1, "link", route.Key, value);
        route.Follow(value, link);
    }

    private static bool IsLobbyReady => SceneController.Instance.IsLobbyLoaded() && UserController.Instance.UserFetchComplete && !SessionController.Instance.OnlineLoginInProgress;

    private static IEnumerator FollowInLobby(IReadOnlyDictionary<string, string> link)
    {
        yield return Wait.Until(() => IsLobbyReady);
        // The scene before is still going, with all popups.
        yield return Wait.Seconds(Pause);
        Follow(link);
    }
}
