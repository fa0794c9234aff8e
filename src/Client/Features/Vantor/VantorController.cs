using Duzu;
using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>The player as the library knows them.</summary>
public sealed record VantorSession(string PlayerId, string DeviceId, string AccessToken, long ClientVersion, string Name, string Snuid);

/// <summary>
/// The live-ops library as the game sees it: it has one controller for each kind of live events, and brings them what servers say.
/// Each player's session has a new one.
/// </summary>
public sealed partial class VantorController : Singleton<VantorController>
{
    private const int VANTOR_VERSION = 22;

    private readonly VantorDependencyResolver resolver_ = new();
    private Dictionary<string, AbstractFeatureController>? features_;

    private VantorController() { }

    /// <summary>What the library has of the game; null until the game has started.</summary>
    public IVantorBridge? VantorBridge { get; private set; }

    /// <summary>The first bridge stays.</summary>
    public void Init(IVantorBridge bridge) => VantorBridge ??= bridge;

    /// <summary>Who plays; null until somebody is signed in.</summary>
    public VantorSession? Session { get; private set; }

    /// <summary>What the library and the client call themselves together.</summary>
    public string VANTOR_CLIENT_VERSION => $"{VANTOR_VERSION}.{Session?.ClientVersion ?? 0}";

    /// <summary>Seconds since 1970, by the server's clock: the device's may be wrong.</summary>
    public static long SecondsNow => Utils.SecondsNow() + DuzuCache.ServerSecondsAhead;

    /// <summary>As soon as it's known who plays, features show what they last knew of that player.</summary>
    public void InitializeSession(VantorSession session)
    {
        var isNew = Session?.PlayerId != session.PlayerId;
        Session = session;
        if (!isNew) return;
        foreach (var feature in Features.Values) Engine.Log.Guard(feature.LoadStoredData);
    }

    /// <summary>By address. The rows of the game's features say which there are.</summary>
    private Dictionary<string, AbstractFeatureController> Features
    {
        get
        {
            if (features_ != null) return features_;
            features_ = [];
            foreach (var entry in FeatureList.Rows<VantorFeatureEntry>()) RegisterFeatureController(entry);
            return features_;
        }
    }

    /// <summary>It takes the place of the one at its address.</summary>
    public void RegisterFeatureController(VantorFeatureEntry entry) => Features[entry.featureId] = entry.Create();

    /// <param name="feature">Its address or its name: servers use both.</param>
    public AbstractFeatureController? Find(string feature) =>
        Features.GetValueOrDefault(feature) ?? Features.Values.FirstOrDefault(one => one.FeatureName == feature);

    public T Get<T>() where T : AbstractFeatureController => Features.Values.OfType<T>().First();

    /// <summary>Players can have what it grants.</summary>
    public bool IsFeatureActive(string featureUri) => Find(featureUri) is { IsActive: true };

    internal void OnFriendsEvent(FriendEventNews news)
    {
        foreach (var feature in Features.Values) Engine.Log.Guard(() => feature.OnFriendsEvent(news));
    }

    /// <summary>Ends with the player's session.</summary>
    internal void Dispose()
    {
        foreach (var feature in (features_ ?? []).Values) feature.Object.Destroy();
        features_ = null;
    }

    /// <summary>Something has happened that features may wait for: <see cref="GameEventState"/>.</summary>
    public void RegisterGameLifeCycleEvent(string name) => resolver_.MarkCompleted(name);
    /// <summary>It has to happen again.</summary>
    public void CleanUpEvent(string name) => resolver_.Remove(name);
    /// <param name="name">Another one of that name takes its place.</param>
    /// <param name="requiredEvents">All of them.</param>
    /// <param name="action">Runs once, at once when they have happened already.</param>
    public void RegisterDynamicEvent(string name, IReadOnlyCollection<string> requiredEvents, Action action) => resolver_.Register(name, requiredEvents, action);

    /// <summary>What rewards wait for before they are shown.</summary>
    public IReadOnlyCollection<string> GetVantorFeatureDependenciesForRewards() => Features.ContainsKey(FEATURE_URI.Album) ? [GameEventState.AlbumServiceConnected] : [];

    /// <summary>A link has led to an event: "VTR_album_" with anything after it.</summary>
    public void HandleDeeplink(string place)
    {
        if (place.Split('_') is [_, var feature, ..]) Find(feature)?.Open();
    }
}
