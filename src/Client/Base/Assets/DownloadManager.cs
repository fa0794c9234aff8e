namespace Duzu;

/// <summary>
/// Fetches files and bundles, a few at a time and the urgent ones first. What can wait does so while a game is on the
/// screen, and during the very first start.
/// </summary>
public sealed partial class DownloadManager : AbstractController<DownloadManager>
{
    protected override bool BelongsToDevice => true;

    private readonly List<DownloadRequest> downloads_ = [];
    private readonly Dictionary<string, DownloadRequest> queuedDownloadUrls_ = [];
    private readonly Dictionary<string, int> downloadsRetries_ = [];
    private uint ParallelRequestsLimit = 1, maxGLobalRetries_ = 1;
    private bool inGameDownloadEnabled_ = true, isInGame_;

    public int InProgressDownloadsCount { get; private set; }

    /// <summary>The bundles on this device.</summary>
    public static BundleCache Bundles => new(GeneratePath("Bundles"));

    public static DownloadRequest CreateDownloadRequest() => new();

    /// <summary>A path inside the data folder; names from outside can't lead out of it.</summary>
    public static string GeneratePath(string filename) => AppFolder.Inside(filename);

    public static string GenerateUrl(string assetBundleName, string type, uint version, out int cdnVariant)
    {
        cdnVariant = ExperimentController.NullableInstance?.GetVariantForExperiment(ExperimentNames.DUZU_ASSET_CDN_SWITCH) ?? -1;
        var server = cdnVariant >= 2 ? ConstantsDuzu.AlternateAssetBundleBaseUrl : ConstantsDuzu.AssetBundleBaseUrl;
        return $"{server}{ConstantsDuzu.PlatformPath}/{type}/{version}/{assetBundleName.ToLowerInvariant()}";
    }

    /// <summary>Sets how many downloads may run at once, and how often each may be tried again. 0 changes nothing.</summary>
    public void UpdateDownloadLimit(uint limit)
    {
        if (limit != 0) ParallelRequestsLimit = maxGLobalRetries_ = limit;
    }

    /// <summary>Lets downloads that failed too often be tried again: the server has just answered.</summary>
    public void ForgetFailures() => downloadsRetries_.Clear();

    public void EnableDownload(bool enable) => inGameDownloadEnabled_ = enable;
    public void MarkInGame(bool isInGame) => isInGame_ = isInGame;
    public bool canProcessMiscDownloads() => inGameDownloadEnabled_ || !isInGame_;
    public bool HasInternet() => Network.Reachability != Reachability.NotReachable;

    public void Enqueue(DownloadRequest dr, bool forceInstantProcess = false)
    {
        var priority = Resolve(dr);
        var id = dr.GetIdentifier();
        if (!queuedDownloadUrls_.TryAdd(id, dr))
        {
            var known = queuedDownloadUrls_[id];
            // Somebody wants to use what was only to be fetched.
            known.DownloadOnly &= dr.DownloadOnly;
            if (known.IsGivenUp) known.TakeOver(dr);
            Move(known, priority);
            return;
        }
        var tries = downloadsRetries_.GetValueOrDefault(id);
        if (tries > maxGLobalRetries_)
        {
            queuedDownloadUrls_.Remove(id);
            if (dr.ErrorMessage.Length == 0) dr.ErrorMessage = "Tried too often";
            Log.Tell(dr.OnFailure, dr);
            return;
        }
        downloadsRetries_[id] = tries + 1;
        (dr.Priority, dr.IsOnDisk) = (priority, dr.AssetBundleInfo is { } wanted && Bundles.Has(wanted.BundleName, wanted.Version));
        downloads_.Add(dr);
        if (forceInstantProcess) ProcessQueue();
    }

    private DownloadPriority Resolve(DownloadRequest dr)
    {
        var priority = dr.Priority == DownloadPriority.SYNC ? DownloadPriority.OWNED : dr.Priority;
        if (inGameDownloadEnabled_ || priority is DownloadPriority.CONFIG or DownloadPriority.OWNED or DownloadPriority.FIRSTGAME or DownloadPriority.ON_DEMAND)
            return priority;
        if (!dr.IsAssetBundle()) return DownloadPriority.NONE;
        return priority == DownloadPriority.NONE ? DownloadPriority.SUPPORT : priority;
    }

    /// <summary>Gives a request another urgency: whoever asked last knows best.</summary>
    private void Move(DownloadRequest request, DownloadPriority priority)
    {
        if (request.Priority == priority || !downloads_.Remove(request)) return;
        request.Priority = priority;
        downloads_.Add(request);
    }

    protected override void OnFixedTick()
    {
        for (var i = InProgressDownloadsCount; i < ParallelRequestsLimit && downloads_.Count > 0; i++) ProcessQueue();
    }

    public void ProcessQueue()
    {
        if (InProgressDownloadsCount >= ParallelRequestsLimit) return;
        var (isOnline, priorities) = (HasInternet(), WhatMayRun().ToArray());
        DownloadRequest? Find(Func<DownloadRequest, bool> isMeant) => downloads_.Find(dr => isMeant(dr) && (isOnline || dr.IsOnDisk));
        var next = priorities.Select(priority => Find(dr => dr.Priority == priority && !dr.IsGivenUp && dr.Earliest <= Clock.RealTime))
            .FirstOrDefault(dr => dr != null);
        // Downloads that were given up take turns: the server of one may never come back.
        if (next == null && silentUntil_ <= Clock.RealTime) next = Find(dr => dr.IsGivenUp && priorities.Contains(dr.Priority));
        if (next == null) return;
        downloads_.Remove(next);
        Start(next);
    }

    private IEnumerable<DownloadPriority> WhatMayRun()
    {
        var scenes = SceneController.Instance;
        yield return DownloadPriority.FIRSTGAME;
        if (!scenes.IsInGame()) yield return DownloadPriority.ON_DEMAND;
        // A new player waits for the first screen and plays the first game undisturbed.
        if (ApplicationController.Instance.isFirstLaunch && (scenes.IsLoadingLoaded() || scenes.IsInGame() && IsTutorialGame)) yield break;
        yield return DownloadPriority.CONFIG;
        yield return DownloadPriority.OWNED;
        if (scenes.IsInGame()) yield break;
        if (canProcessMiscDownloads())
        {
            yield return DownloadPriority.PREVIEW;
            yield return DownloadPriority.SUPPORT;
        }
        yield return DownloadPriority.NONE;
    }

    /// <summary>Whether the tutorial's game is being played; the tutorial sets it.</summary>
    public bool IsTutorialGame { get; set; }
}
