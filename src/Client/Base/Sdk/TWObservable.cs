using Duzu;

namespace TW;

public enum TWObservableType { Login = 1, NetworkChange, PushNotif, LocalNotif, Downloader, ForceUpdate, Permission, Friends, WormHole, DeepLink }

/// <summary>Listeners for events of the whole process, by the kind of event.</summary>
public sealed class TWObservable
{
    private readonly Dictionary<TWObservableType, List<Action<object?>>> dict = [];

    public static TWObservable Instance { get; } = new();

    public void RegisterListener(Action<object?> listener, TWObservableType type)
    {
        if (!dict.TryGetValue(type, out var listeners)) dict[type] = listeners = [];
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }
    public void UnregisterListener(Action<object?> listener, TWObservableType type) => dict.GetValueOrDefault(type)?.Remove(listener);

    /// <summary>Tells the listeners. One that fails or leaves doesn't keep the others from hearing; new ones hear it too.</summary>
    public void ExecuteListener(object? data, TWObservableType type)
    {
        if (!dict.TryGetValue(type, out var listeners)) return;
        var told = new HashSet<Action<object?>>();
        while (listeners.Find(told.Add) is { } listener)
        {
            try { listener(data); }
            catch (Exception exception) { TWLogger.fatal("Observable", exception); }
        }
    }
}
