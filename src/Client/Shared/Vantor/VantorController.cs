using Duzu;
using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>
/// The live-ops library as the game sees it: it has one controller for each kind of live events, and brings them what servers say.
/// Each player's session has a new one.
/// </summary>
public sealed partial class VantorController : Singleton<VantorController>
{
    private const int VANTOR_VERSION = 22;

    private readonly VantorDependencyResolver resolver = new();
    private readonly VantorEventObserver eventObserver = new();
    private readonly FeatureModule _featureModule = new();
    private bool hasFeatures_;

    private VantorController() { }

    /// <summary>What the library has of the game; null until the game has started.</summary>
    public IVantorBridge? VantorBridge { get; private set; }

    /// <summary>Gives the library its bridge; the first one stays.</summary>
    public void Init(IVantorBridge bridge) => VantorBridge ??= bridge;

    /// <summary>Whether somebody is signed in.</summary>
    public bool sessionInitialized => VantorSharedData.Instance.Pid.Length > 0;

    /// <summary>The version by which the library and the client name themselves together.</summary>
    public string VANTOR_CLIENT_VERSION => $"{VANTOR_VERSION}.{VantorSharedData.Instance.ClientVersion}";

    /// <summary>Seconds since 1970, by the server's clock: the device's may be wrong.</summary>
    public static long SecondsNow => Utils.SecondsNow() + DuzuCache.ServerSecondsAhead;

    /// <summary>Starts a player's session: features show at once what they last knew of that player.</summary>
    public void InitializeSession(string pid, long clientVersion, string name)
    {
        var player = VantorSharedData.Instance;
        var isNew = player.Pid != pid;
        (player.Pid, player.ClientVersion, player.Name) = (pid, clientVersion, name);
        if (!isNew) return;
        foreach (var feature in Features.All) Engine.Log.Guard(feature.InitializeSession);
    }

    /// <summary>The game's features, as their rows name them.</summary>
    private FeatureModule Features
    {
        get
        {
            if (hasFeatures_) return _featureModule;
            hasFeatures_ = true;
            foreach (var entry in FeatureList.Rows<VantorFeatureEntry>()) _featureModule.RegisterFeature(entry);
            return _featureModule;
        }
    }

    public void RegisterFeatureController(VantorFeatureEntry entry) => _featureModule.RegisterFeature(entry);

    /// <summary>Finds a feature, or a part of one, that is a <typeparamref name="T"/>.</summary>
    /// <param name="featureId">The feature's address.</param>
    /// <returns>Null when there is none.</returns>
    public T? GetFeatureHandler<T>(string featureId) where T : class =>
        Features.isFeatureRegistered(featureId) ? Features.GetFeatureControllerInternal(featureId)!.GetCapability<T>() : null;

    /// <summary>Whether players can have what a feature grants.</summary>
    public bool IsFeatureActive(string featureUri) => Features.GetFeatureControllerInternal(featureUri) is { IsFeatureActive: true };
    public bool IsFull(string featureUri) => Features.GetFeatureControllerInternal(featureUri) is { IsFull: true };

    internal void OnFriendsEvent(FriendEventNews news)
    {
        foreach (var feature in Features.All) Engine.Log.Guard(() => feature.OnFriendsEvent(news));
    }

    /// <summary>Ends the library's part in the player's session.</summary>
    internal void SessionReset()
    {
        VantorSharedData.ResetInstance();
        foreach (var feature in _featureModule.All) feature.Object.Destroy();
    }

    /// <summary>Says that something has happened that features may wait for.</summary>
    public void RegisterGameLifeCycleEvent(string name) => resolver.MarkCompleted(name);
    /// <summary>Forgets that something has happened: what waits for it waits for the next time.</summary>
    public void CleanUpEvent(string name) => resolver.Remove(name);
    /// <summary>Calls an action once, as soon as everything has happened that it needs.</summary>
    /// <param name="name">Its own name: another one of that name takes its place.</param>
    /// <param name="requiredEvents">What has to have happened.</param>
    /// <param name="action">Runs at once when all of it has happened already.</param>
    public void RegisterDynamicEvent(string name, IReadOnlyCollection<string> requiredEvents, Action action) => resolver.Register(name, requiredEvents, action);

    /// <summary>Calls an action each time that something happens.</summary>
    /// <param name="key">One of <see cref="GameObserverEvents"/>.</param>
    /// <param name="observer">Runs each time.</param>
    public void RegisterGameLifeCycleEventObserver(string key, Action observer) => eventObserver.RegisterEventObserver(key, observer);
    public void TriggerGameLifeCycleEvent(string key) => eventObserver.TriggerEvent(key);

    /// <summary>The moments that rewards wait for before they are shown.</summary>
    public IReadOnlyCollection<string> GetVantorFeatureDependenciesForRewards() =>
        Features.isFeatureRegistered(FEATURE_URI.Album) ? [GameEventState.AlbumServiceConnected] : [];

    /// <summary>Opens the event to which a link has led: "VTR_album_" with anything after it.</summary>
    public void HandleDeeplink(string place)
    {
        if (place.Split('_') is [_, var name, ..] && Features.GetFeatureControllerInternal(name) is { } feature) WhenTold(feature.Open);
    }
}
