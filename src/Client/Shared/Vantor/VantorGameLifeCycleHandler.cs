using Duzu;

namespace Vantor;

/// <summary>Moments that features wait for.</summary>
public static class GameEventState
{
    public const string UserLogin = "UserLogin", RouterJoin = "RouterJoin", VantorServiceConnectReceived = "VantorServiceConnectReceived",
        StreakServiceConnected = "StreakServiceConnected";
    /// <summary>The lobby is there, until the player leaves it.</summary>
    public const string LobbyLoaded = "LobbyLoaded";
    /// <summary>The server has sent the state of the album. Rewards can hold stickers, which have nowhere to go before that.</summary>
    public const string AlbumServiceConnected = "AlbumServiceConnected";

    /// <summary>The name of the moment at which the player's state in an event has come.</summary>
    public static string FeaturePlayerInfoLoaded(string eventId) => $"FeaturePlayerInfoLoaded#{eventId}";
}

/// <summary>The names of what happens again and again.</summary>
public static class GameObserverEvents
{
    public const string LobbyLoaded = "LobbyLoaded", GameSceneLoaded = "GameSceneLoaded";
}

/// <summary>Calls back as soon as everything has happened that was waited for.</summary>
public sealed class VantorDependencyResolver
{
    private readonly Dictionary<string, (IReadOnlyCollection<string> DependsOn, Action Callback)> dependencies = [];
    private readonly HashSet<string> completed = [];

    /// <summary>
    /// Calls something once all that it depends on has happened. It takes the place of what waits under the same name. What would wait for itself is
    /// refused.
    /// </summary>
    public void Register(string key, IReadOnlyCollection<string> dependsOn, Action callback)
    {
        if (dependsOn.Contains(key) || completed.Contains(key) || HasCycle(key, key, []))
        {
            TWLogger.LogException($"VantorDependencyResolver possible cyclic dependencies {key}");
            return;
        }
        dependencies[key] = (dependsOn, callback);
        CheckAll();
    }

    private bool HasCycle(string key, string node, HashSet<string> visited) =>
        dependencies.TryGetValue(node, out var waiting) && waiting.DependsOn.Any(name => name == key || visited.Add(name) && HasCycle(key, name, visited));

    public void MarkCompleted(string key)
    {
        if (completed.Add(key)) CheckAll();
    }

    public bool IsCompleted(string key) => completed.Contains(key);

    /// <summary>Forgets that something has happened, and what waits under its name.</summary>
    public void Remove(string key)
    {
        dependencies.Remove(key);
        completed.Remove(key);
    }

    private void CheckAll()
    {
        foreach (var (key, (dependsOn, callback)) in dependencies.Where(one => one.Value.DependsOn.All(completed.Contains)).ToArray())
            // One callback may have triggered another one already.
            if (dependencies.Remove(key)) Engine.Log.Guard(callback);
    }
}

/// <summary>Tells observers of moments that come again and again.</summary>
public sealed class VantorEventObserver
{
    private readonly Dictionary<string, Action> observerDict = [];

    public void RegisterEventObserver(string key, Action observer) => observerDict[key] = observerDict.GetValueOrDefault(key) + observer;

    public void TriggerEvent(string key) => Engine.Log.Tell(observerDict.GetValueOrDefault(key));
}
