using Duzu;

namespace Vantor;

/// <summary>Moments that features wait for.</summary>
public static class GameEventState
{
    public const string UserLogin = "UserLogin", RouterJoin = "RouterJoin", LobbyLoaded = "LobbyLoaded", VantorServiceConnectReceived = "VantorServiceConnectReceived";
    /// <summary>Rewards can hold stickers: until the album is there, they have nowhere to go.</summary>
    public const string AlbumServiceConnected = "AlbumServiceConnected";
}

/// <summary>Does something as soon as all that it needs has happened.</summary>
public sealed class VantorDependencyResolver
{
    private readonly Dictionary<string, (IReadOnlyCollection<string> Needs, Action Do)> waiting_ = [];
    private readonly HashSet<string> completed_ = [];

    /// <summary>Takes the place of what waits under that name.</summary>
    public void Register(string name, IReadOnlyCollection<string> needs, Action action)
    {
        waiting_[name] = (needs, action);
        CheckAll();
    }

    public void MarkCompleted(string name)
    {
        if (completed_.Add(name)) CheckAll();
    }

    public bool IsCompleted(string name) => completed_.Contains(name);

    /// <summary>It has to happen again.</summary>
    public void Remove(string name) => completed_.Remove(name);

    private void CheckAll()
    {
        foreach (var (name, (needs, action)) in waiting_.Where(one => one.Value.Needs.All(completed_.Contains)).ToArray())
            // What one does may have done another.
            if (waiting_.Remove(name)) Engine.Log.Guard(action);
    }
}
