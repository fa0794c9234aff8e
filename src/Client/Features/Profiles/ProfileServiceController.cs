using TWDiskCache;

namespace Duzu;

public sealed class ProfileCachePolicy
{
    public long refreshIntervalSec = 86_400;
    /// <summary>Those that were fetched under a lower one are fetched again.</summary>
    public int profileVersion;
}

/// <summary>The server may say otherwise.</summary>
public sealed class ProfileServiceConfig
{
    public int initialBatchSize = 50, retryBatchSize = 50, refetchDebounceMs = 300;
    /// <summary>Whom the server couldn't tell yet, it's asked for again after that.</summary>
    public int retryDelayMs = 3000;
    [Key("default", "defaultPolicy")] public ProfileCachePolicy defaultPolicy = new();
    /// <summary>Goes before the policy's interval.</summary>
    public long profileTtlMs;

    public long SecondsFresh => profileTtlMs > 0 ? profileTtlMs / 1000 : defaultPolicy.refreshIntervalSec;
}

/// <summary>
/// Who other players are, by their ids. What the device has seen is there at once; what is new or a day old is asked of the server, many
/// at a time, and then told by <see cref="ProfileUpdated"/>.
/// </summary>
public sealed class ProfileServiceController : AbstractController<ProfileServiceController>
{
    private sealed class CacheRecord
    {
        public string Key = "";
        /// <summary>Null when nobody has that id.</summary>
        public UserProfileData? Data;
        public long FetchedAtUnix;
        public int Version;
    }

    private readonly DiskCache<CacheRecord> store_ = new(new() { KeySelector = record => record.Key, FileName = "profiles.json", MaxItems = 5000 });
    private readonly HashSet<string> queued_ = [], inFlight_ = [];

    public ProfileServiceConfig Cfg { get; set; } = new();

    public event Action<IReadOnlyCollection<string>>? ProfileUpdated;

    /// <summary>Pictures that the player may wear for a time.</summary>
    public List<int> LentAvatars { get; set; } = [];

    protected override void Initialize() => store_.Load();

    /// <summary>Those that are known by now.</summary>
    public Dictionary<string, UserProfileData> Get(params IReadOnlyCollection<string> pids)
    {
        var (known, now, before) = (store_.GetManyFromCache(pids, true), Utils.SecondsNow(), queued_.Count);
        queued_.UnionWith(pids.Where(pid => pid.Length > 0 && !inFlight_.Contains(pid) && !(known.TryGetValue(pid, out var record) && IsFresh(record, now))));
        if (queued_.Count > before)
        {
            Cancel(nameof(Ask));
            Schedule(Ask, Cfg.refetchDebounceMs / 1000f);
        }
        return known.Values.Where(record => record.Data != null).ToDictionary(record => record.Key, record => record.Data!);
    }

    private bool IsFresh(CacheRecord record, long now) => now - record.FetchedAtUnix <= Cfg.SecondsFresh && record.Version >= Cfg.defaultPolicy.profileVersion;

    /// <summary>Waits for the server where it must; null when nobody has that id, or there is no answer in time.</summary>
    public async Task<UserProfileData?> Find(string pid, float patience)
    {
        if (Get(pid).GetValueOrDefault(pid) is { } known) return known;
        var found = new TaskCompletionSource<UserProfileData?>();
        void Take(IReadOnlyCollection<string> pids)
        {
            if (pids.Contains(pid)) found.TrySetResult(Get(pid).GetValueOrDefault(pid));
        }
        ProfileUpdated += Take;
        var end = Tween.Call(patience, () => found.TrySetResult(null)).Target(this);
        try { return await found.Task; }
        finally
        {
            ProfileUpdated -= Take;
            end.Kill();
        }
    }

    private void Ask()
    {
        string[] pids = [.. queued_];
        queued_.Clear();
        inFlight_.UnionWith(pids);
        foreach (var batch in pids.Chunk(Math.Max(1, Cfg.initialBatchSize))) Log.Watch(Fetch(batch));
    }

    /// <summary>Each time it waits longer.</summary>
    private void Retry(string[] pids, int tries) => Tween.Call(Cfg.retryDelayMs / 1000f * (1 << Math.Min(tries, 6)), () =>
    {
        foreach (var batch in pids.Chunk(Math.Max(1, Cfg.retryBatchSize))) Log.Watch(Fetch(batch, tries + 1));
    }).Target(this);

    private async Task Fetch(string[] pids, int tries = 0)
    {
        try
        {
            var answer = await Server.Call<ProfilesResponse>("/user/profiles", new FindProfiles { pids = string.Join(',', pids) });
            // Without an answer they're asked for again when somebody next wants them.
            if (!answer.Success || answer.Payload?.profiles is not { } profiles) return;
            var (now, pending) = (Utils.SecondsNow(), answer.Payload.pending);
            if (pending.Count > 0) Retry([.. pending], tries);
            foreach (var pid in pids.Except(pending)) store_.Upsert(new() { Key = pid, Data = profiles.GetValueOrDefault(pid), FetchedAtUnix = now, Version = Cfg.defaultPolicy.profileVersion });
            _ = Task.Run(store_.Save);
        }
        finally { inFlight_.ExceptWith(pids); }
        Log.Tell(ProfileUpdated, call => call(pids));
    }
}

public sealed class ProfilesFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("ProfileResolve", "profileResolve", "tw:t:ProfileResolveVersion")
            { Document = "profileResolve.data", Version = "profileResolve.version", IsExtended = true, Take = config => ProfileServiceController.Instance.Cfg = Records.Read<ProfileServiceConfig>(config) },
    ];

    public override void OnLogin(UserGetResponse answer) => ProfileServiceController.Instance.LentAvatars = [.. answer.user.Node["lentAvatars"].Ints()];
}
