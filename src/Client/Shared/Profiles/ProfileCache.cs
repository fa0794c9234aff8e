using System.Text.Json.Serialization;
using TWDiskCache;

namespace Duzu;

/// <summary>What the device keeps of a player: the server's values, as text.</summary>
public sealed class CacheRecord
{
    /// <summary>The field that is "1" when the name comes from a social network: the server's name doesn't replace it.</summary>
    public const string FB_NAME_STICKY = "_nfb";
    /// <summary>
    /// The field with the id of the player whose social network has told the name. For other players on this device the record doesn't count.
    /// </summary>
    public const string KnownBy = "_nfbPid";
    public const string Name = "n", Coins = "c";

    [JsonPropertyName("k")] public string Key = "";
    [JsonPropertyName("d")] public Dictionary<string, string>? Data;
    [JsonPropertyName("v")] public int Version;
    [JsonPropertyName("t")] public long FetchedAtUnix;
    /// <summary>Whether the server knows nobody with that id.</summary>
    [JsonPropertyName("nf")] public bool NotFound;
    private UserProfileData? profile_;

    public string? Get(string field) => Data?.GetValueOrDefault(field);

    [JsonIgnore] public bool IsDisplayable => !NotFound && !string.IsNullOrEmpty(Get(Name));
    [JsonIgnore] public bool IsNamedForAnother => Get(FB_NAME_STICKY) == "1" && Get(KnownBy) != DuzuCache.Pid;
    [JsonIgnore] public bool HasStickyName => Get(FB_NAME_STICKY) == "1" && !string.IsNullOrEmpty(Get(Name));

    [JsonIgnore]
    public UserProfileData Profile
    {
        get
        {
            if (profile_ != null) return profile_;
            profile_ = Records.Read<UserProfileData>(Records.ToNode(Data ?? []));
            profile_.pid = Key;
            return profile_;
        }
    }
}

/// <summary>
/// The profiles of players by id, for one feature, or for all features without a cache of their own. Those on the device are there at once. Missing
/// and old ones are fetched, many at a time, and told by <see cref="ProfileUpdated"/>.
/// </summary>
public sealed class ProfileCache
{
    private readonly ProfileServiceController context_;
    private readonly string? feature_;
    private readonly DiskCache<CacheRecord> store_;
    private readonly HashSet<string> queued_ = [], inFlight_ = [];
    /// <summary>Players whose coins were told while their profile was on its way, which may be older.</summary>
    private readonly HashSet<string> toldMeanwhile_ = [];
    private Tween? dispatch_;

    public ProfileCache(ProfileServiceController context, string? feature)
    {
        (context_, feature_) = (context, feature);
        store_ = new(new()
        {
            KeySelector = record => record.Key, FileName = feature == null ? "profiles.json" : $"profiles_{feature}.json",
            MaxItems = Policy.maxItems,
        });
        store_.Load();
    }

    public News<IReadOnlyCollection<string>> ProfileUpdated { get; } = new();

    private ProfileCachePolicy Policy => context_.Cfg.PolicyFor(feature_);

    /// <summary>The profiles that are known by now. Missing and old ones are fetched.</summary>
    public Dictionary<string, CacheRecord> Get(IReadOnlyCollection<string> pids)
    {
        var (known, now, policy, before) = (Find(pids), Utils.SecondsNow(), Policy, queued_.Count);
        queued_.UnionWith(pids.Where(pid => IsQueueablePid(pid) && !inFlight_.Contains(pid) && NeedsRefetch(known.GetValueOrDefault(pid), now, policy)));
        if (queued_.Count > before)
        {
            dispatch_?.Kill();
            dispatch_ = Tween.Call(context_.Cfg.refetchDebounceMs / 1000f, DispatchQueued).Target(context_);
        }
        return known.Where(record => record.Value.IsDisplayable).ToDictionary();
    }

    private static bool IsQueueablePid(string pid) => !string.IsNullOrWhiteSpace(pid) && pid.ToLowerInvariant() is not ("undefined" or "null");

    private static bool NeedsRefetch(CacheRecord? record, long now, ProfileCachePolicy policy) =>
        record == null || record.Version < policy.profileVersion || now - record.FetchedAtUnix > policy.refreshIntervalSec;

    private void DispatchQueued()
    {
        string[] pids = [.. queued_];
        queued_.Clear();
        inFlight_.UnionWith(pids);
        toldMeanwhile_.ExceptWith(pids);
        Log.Watch(FetchChunks(pids, context_.Cfg.initialBatchSize, 0));
    }

    private async Task FetchChunks(string[] pids, int size, int tries)
    {
        var pending = new List<string>();
        foreach (var chunk in pids.Chunk(Math.Max(1, size)))
        {
            ProfilesResponse? answer = null;
            try { answer = await context_.Send(chunk); }
            finally
            {
                // Without an answer they're asked for again when somebody next wants them.
                inFlight_.ExceptWith(chunk.Except(answer?.pending ?? []));
            }
            if (answer == null) continue;
            pending.AddRange(answer.pending);
            HandleResponse(chunk, answer);
        }
        if (pending.Count > 0) SchedulePendingRetry([.. pending], tries);
    }

    /// <summary>Asks again for players whose profiles the server hasn't got yet, after a longer wait each time.</summary>
    private void SchedulePendingRetry(string[] pids, int tries) =>
        Tween.Call(context_.Cfg.retryDelayMs / 1000f * (1 << Math.Min(tries, 6)), () => Log.Watch(FetchChunks(pids, context_.Cfg.retryBatchSize, tries + 1)))
            .Target(context_);

    private void HandleResponse(string[] chunk, ProfilesResponse answer)
    {
        var rows = answer.profiles ?? [];
        foreach (var (pid, row) in rows)
        {
            var data = row.Entries.Where(entry => entry.Key != "pid").ToDictionary(entry => entry.Key, entry => entry.Value.Text);
            var known = Find(pid);
            if (known is { HasStickyName: true }) NameFromElsewhere(data, known.Get(CacheRecord.Name)!);
            if (toldMeanwhile_.Remove(pid) && known?.Get(CacheRecord.Coins) is { } coins) data[CacheRecord.Coins] = coins;
            Keep(pid, data, Policy.profileVersion, Utils.SecondsNow());
        }
        foreach (var pid in chunk.Except(rows.Keys).Except(answer.pending))
            store_.Upsert(new() { Key = pid, NotFound = true, Version = Policy.profileVersion, FetchedAtUnix = Utils.SecondsNow() });
        Tell([.. chunk.Except(answer.pending)]);
    }

    /// <summary>Whether the player knows somebody by the name that they have in a social network.</summary>
    public bool HasNameFromElsewhere(string pid) => Find(pid) is { HasStickyName: true };

    private static void NameFromElsewhere(Dictionary<string, string> data, string name) =>
        (data[CacheRecord.Name], data[CacheRecord.FB_NAME_STICKY], data[CacheRecord.KnownBy]) = (name, "1", DuzuCache.Pid);

    private Dictionary<string, CacheRecord> Find(IReadOnlyCollection<string> pids) =>
        store_.GetManyFromCache(pids, true).Where(record => !record.Value.IsNamedForAnother).ToDictionary();
    private CacheRecord? Find(string pid) => Find([pid]).GetValueOrDefault(pid);
    private void Keep(string pid, Dictionary<string, string> data, int version, long fetched) => store_.Upsert(new()
    {
        Key = pid, Data = data, Version = version, FetchedAtUnix = fetched,
    });

    private void Tell(IReadOnlyCollection<string> changed)
    {
        Log.Watch(Task.Run(store_.Save));
        if (changed.Count > 0) ProfileUpdated.Tell(changed);
    }

    /// <summary>Stores names of players that haven't come with their profiles.</summary>
    /// <param name="isFbSource">Whether the names come from a social network, and win over the server's.</param>
    public void UpsertResolvedBatch(IReadOnlyDictionary<string, string> namesByPid, bool isFbSource)
    {
        var changed = namesByPid.Where(pair => pair.Key.Length > 0 && pair.Value.Length > 0 && (isFbSource || Find(pair.Key) is not { HasStickyName: true }))
            .ToArray();
        foreach (var (pid, name) in changed) Update(pid, data =>
        {
            if (isFbSource) NameFromElsewhere(data, name);
            else data[CacheRecord.Name] = name;
        });
        if (changed.Length > 0) Tell([.. changed.Select(pair => pair.Key)]);
    }

    public void UpsertCoins(IReadOnlyDictionary<string, long> coinsByPid)
    {
        toldMeanwhile_.UnionWith(coinsByPid.Keys.Where(inFlight_.Contains));
        foreach (var (pid, coins) in coinsByPid) Update(pid, data => data[CacheRecord.Coins] = $"{coins}");
        if (coinsByPid.Count > 0) Tell([.. coinsByPid.Keys]);
    }

    /// <summary>Makes a player's profile count as old, so that it's fetched again: they may have played.</summary>
    public void Expire(string pid)
    {
        if (Find(pid) is { NotFound: false } known) Keep(pid, known.Data ?? [], known.Version, 0);
    }

    /// <summary>Changes a value of a record. The record doesn't count as fresh by that, as its other values aren't.</summary>
    private void Update(string pid, Action<Dictionary<string, string>> change)
    {
        var known = Find(pid);
        var data = new Dictionary<string, string>(known?.Data ?? []);
        change(data);
        Keep(pid, data, known?.Version ?? 0, known?.FetchedAtUnix ?? 0);
    }
}
