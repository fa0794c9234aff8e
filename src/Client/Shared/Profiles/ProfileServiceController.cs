namespace Duzu;

public sealed class ProfileCachePolicy
{
    /// <summary>How many profiles are kept. The number is read once, when the cache is first needed.</summary>
    public int maxItems = 5000;
    public long refreshIntervalSec = TIME_IN_SECONDS.DAY;
    /// <summary>Profiles that were fetched under a lower version are fetched again.</summary>
    public int profileVersion;
}

/// <summary>How profiles are kept, unless the server says otherwise.</summary>
public sealed class ProfileServiceConfig : ISerializationCallbacks
{
    public int initialBatchSize = 50, retryBatchSize = 25, refetchDebounceMs = 300;
    /// <summary>Milliseconds until the server is asked again for profiles that it hasn't got yet.</summary>
    public int retryDelayMs = 2500;
    [Key("default")] public ProfileCachePolicy defaultPolicy = new();
    /// <summary>Features with a cache of their own.</summary>
    public Dictionary<string, ProfileCachePolicy> features = [];
    /// <summary>If above 0, takes the place of the default policy's interval, in milliseconds.</summary>
    public long profileTtlMs;

    public void OnBeforeSerialize() { }

    public void OnAfterDeserialize()
    {
        if (profileTtlMs > 0) defaultPolicy.refreshIntervalSec = profileTtlMs / 1000;
        // The names of features become names of files.
        foreach (var name in features.Keys.Where(name => name.Length == 0 || !name.All(letter => char.IsLetterOrDigit(letter) || letter == '_')).ToArray())
            features.Remove(name);
    }

    public ProfileCachePolicy PolicyFor(string? feature) => feature != null && features.TryGetValue(feature, out var own) ? own : defaultPolicy;
}

/// <summary>Finds the profiles of players by their ids.</summary>
public sealed class ProfileServiceController : AbstractController<ProfileServiceController>
{
    private readonly Dictionary<string, ProfileCache> caches_ = [];
    private ProfileCache? shared_;

    public ProfileServiceConfig Cfg { get; set; } = new();

    public News<IReadOnlyCollection<string>> ProfileUpdated => Shared.ProfileUpdated;

    private ProfileCache Shared => shared_ ??= new(this, null);

    /// <summary>The cache of a feature: its own where the server gives it one, else the shared one.</summary>
    public ProfileCache Cache(string? feature)
    {
        if (feature == null || !Cfg.features.ContainsKey(feature)) return Shared;
        if (!caches_.TryGetValue(feature, out var cache)) caches_[feature] = cache = new(this, feature);
        return cache;
    }

    /// <summary>The profiles that are known by now; the others are asked for.</summary>
    public Dictionary<string, UserProfileData> Get(params IReadOnlyCollection<string> pids) =>
        Shared.Get(pids).ToDictionary(record => record.Key, record => record.Value.Profile);

    internal async Task<ProfilesResponse?> Send(string[] pids) =>
        await Server.Learn<ProfilesResponse>("/user/profiles", new FindProfiles { pids = string.Join(',', pids) }) is { Success: true, Payload: { } answer }
            ? answer
            : null;

    /// <summary>A player's profile. Waits for the server where it must; null when nobody has that id, or there is no answer in time.</summary>
    public async Task<UserProfileData?> Find(string pid, float patience)
    {
        if (Get(pid).GetValueOrDefault(pid) is { } known) return known;
        var found = new TaskCompletionSource<UserProfileData?>();
        void Take(IReadOnlyCollection<string> pids)
        {
            if (pids.Contains(pid)) found.TrySetResult(Get(pid).GetValueOrDefault(pid));
        }
        ProfileUpdated.Add(Take);
        var end = Tween.Call(patience, () => found.TrySetResult(null)).Target(this);
        try { return await found.Task; }
        finally
        {
            ProfileUpdated.Remove(Take);
            end.Kill();
        }
    }
}

public sealed class ProfilesFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("ProfileResolve", "profileResolve", "tw:t:profileServiceConfigVersion")
            {
                Document = "profileResolve.data", Version = "profileResolve.version", IsExtended = true, IsPerPlayer = true,
                Take = config => ProfileServiceController.Instance.Cfg = Records.Read<ProfileServiceConfig>(config),
            },
    ];

    public override void OnLogin(UserGetResponse answer) => UserController.GetCurrentUser()?.TakeLentAvatars(answer.user.Part<LentAvatarsLogin>());
}
