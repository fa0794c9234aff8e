namespace Duzu;

/// <summary>An event that may bring art of its own.</summary>
public interface IEventWithAssets
{
    string EventId { get; }
    /// <summary>It is content with what ships with the game.</summary>
    bool UseStaticAsset { get; }
    AssetBundleParams Assets { get; }
    /// <summary>Names of the bundles that its rewards need.</summary>
    IEnumerable<string> GetAssetBundlesUsed();
    bool AreAssetsAvailableV2();
}

// The art of the running quest, of the next one, and of the mini event.
public sealed partial class AssetController
{
    private const string StoredQuestsKey = "questAssetStored";
    private readonly Dictionary<string, EventAssetConfig> eventAssetConfig = [];

    /// <summary>The quest sets both.</summary>
    public Func<IEventWithAssets?> CurrentEvent { get; set; } = () => null;
    public Func<IEventWithAssets?> FutureEvent { get; set; } = () => null;

    public bool AreCurrentEventAssetsAvailable() => IsAvailable(CurrentEvent());
    public bool AreFutureEventAssetsAvailable() => IsAvailable(FutureEvent());
    public string GetCurrentEventAssetsUnavailable() => Missing(CurrentEvent());

    private bool IsAvailable(IEventWithAssets? quest)
    {
        if (quest == null || quest.UseStaticAsset) return quest != null;
        var (name, version, _, crc) = quest.Assets;
        return AssetBundleManager.getAssetBundle(name, AssetBundleType.EVENT, version, crc) != null && AreAssetBundlesPresent(quest.GetAssetBundlesUsed()) && quest.AreAssetsAvailableV2();
    }

    private string Missing(IEventWithAssets? quest) => quest switch
    {
        null => "config",
        { UseStaticAsset: true } => "not_required",
        { Assets: var assets } when GetAssetBundle(assets.BundleName) == null => $"{assets.BundleName}_{assets.Version}",
        _ => AreAssetBundlesPresent(quest.GetAssetBundlesUsed()) ? "none" : "rewards",
    };

    private IEventWithAssets? Event(string eventId) => new[] { CurrentEvent(), FutureEvent() }.FirstOrDefault(quest => eventId.Length > 0 && quest?.EventId == eventId);

    public bool ShouldUseStaticAsset(string eventId) => Event(eventId)?.UseStaticAsset ?? false;

    /// <summary>Null while its bundle isn't loaded, and for an event without one.</summary>
    public EventAssetConfig? GetEventAssets(string eventId)
    {
        if (eventAssetConfig.TryGetValue(eventId, out var known)) return known;
        if (Event(eventId) is not { UseStaticAsset: false } quest || GetAssetBundle(quest.Assets.BundleName) is not { } bundle) return null;
        DeletePreviousQuests();
        if (bundle.Record<EventAssetConfig>(quest.Assets.BundleName) is { } config) eventAssetConfig[eventId] = config;
        return eventAssetConfig.GetValueOrDefault(eventId);
    }

    /// <summary>The bundles of quests that are over leave the disk; those of the running and the next one stay.</summary>
    private void DeletePreviousQuests()
    {
        if (User is not { } user) return;
        var (cache, key) = (DuzuCacheReaderWriter.Instance, StoredQuestsKey + user.Pid);
        string[] now = [.. new[] { CurrentEvent(), FutureEvent() }.OfType<IEventWithAssets>().Select(quest => quest.Assets.BundleName).Where(name => name.Length > 0)];
        foreach (var old in cache.GetStringFromCache(key).Split(';', StringSplitOptions.RemoveEmptyEntries).Except(now))
        {
            TW.StatsController.CountV2("debug", 1, "asset_delete", old);
            AssetBundleManager.DeleteFromDisk(old);
        }
        cache.SaveStringToCache(key, string.Join(';', now));
    }
}
