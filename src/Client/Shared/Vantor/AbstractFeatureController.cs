using Duzu;

namespace Vantor;

/// <summary>The names of what is kept of each event.</summary>
public static class StoredDataTypes
{
    public const string CONFIG = "config", DETAILS = "details";
}

/// <summary>What the device keeps of a feature, and how long it is good for.</summary>
public sealed class StoredFeatureData
{
    public string FeatureId = "", JsonData = "";
    /// <summary>When the data are out of date, in seconds since 1970; -1 for never.</summary>
    public long ExpiryUnixSeconds = -1;
}

/// <summary>What the table shows of something that the player has won in the game for an event.</summary>
public sealed class ActionResultForUI
{
    public int Currency;
    /// <summary>The picture of what was won: "Art/puzzle-token".</summary>
    public string Art = "";
    public string featureName = "", featureEventId = "";
}

/// <summary>
/// A feature of the live-ops library: takes what servers say of it, part by part, and keeps it for the time without a connection. Timed events derive
/// from <see cref="BaseEventController"/>.
/// </summary>
public abstract class AbstractFeatureController : Component
{
    private readonly Dictionary<string, AbstractFeatureController> m_embeddedFeatures = [];

    internal VantorFeatureEntry Entry { get; set; } = null!;
    public virtual string FeatureUri => Entry.featureId;
    /// <summary>The feature's name in paths and rewards: "streak".</summary>
    public virtual string GetFeatureName() => Entry.featureName;

    private string Section => $"{VantorSharedData.Instance.Pid}/{GetFeatureName()}";

    /// <summary>Adds a part of this feature that has data of its own, under its name or address.</summary>
    protected T AddEmbeddedFeature<T>(string name) where T : AbstractFeatureController, new()
    {
        var child = AddComponent<T>();
        m_embeddedFeatures.Add(name, child);
        return child;
    }

    /// <summary>This feature, or the first of its parts, that is a <typeparamref name="T"/>; null when none is.</summary>
    internal T? GetCapability<T>() where T : class =>
        this as T ?? m_embeddedFeatures.Values.Select(child => child.GetCapability<T>()).FirstOrDefault(found => found != null);

    /// <summary>Restores what the device has kept of the feature for the player who has signed in.</summary>
    public virtual void InitializeSession()
    {
        foreach (var part in m_embeddedFeatures.Values) part.InitializeSession();
        var disk = VantorDiskCacheHandler.getInstance();
        foreach (var section in disk.GetAllSectionsWithPrefix(Section))
        {
            if (Read(disk, section, StoredDataTypes.CONFIG) is { } stored)
            {
                var config = JSONNode.ParseOrNone(stored.JsonData);
                HandleFeatureConfig(stored.FeatureId, config);
                RequestBundles(config);
            }
            if (Read(disk, section, StoredDataTypes.DETAILS) is { } details)
                HandleSavedFeatureDetails(details.FeatureId, JSONNode.ParseOrNone(details.JsonData));
        }
        RefreshView();
    }

    /// <summary>Reads what the device keeps of an event. Data that are out of date are deleted.</summary>
    private static StoredFeatureData? Read(VantorDiskCacheHandler disk, string section, string entry)
    {
        var stored = Records.Read<StoredFeatureData>(JSONNode.ParseOrNone(disk.Value(section, entry)));
        if (stored.FeatureId.Length == 0) return null;
        if (stored.ExpiryUnixSeconds < 0 || VantorController.SecondsNow <= stored.ExpiryUnixSeconds) return stored;
        disk.deleteSection(section);
        return null;
    }

    /// <param name="featureId">The event's id.</param>
    /// <param name="node">What is to be kept.</param>
    /// <param name="fileName">One of <see cref="StoredDataTypes"/>.</param>
    protected void SaveFeatureData(string featureId, JSONNode node, string fileName) => VantorDiskCacheHandler.getInstance().UpdateData(
        $"{Section}/{featureId}", fileName,
        Records.Write(new StoredFeatureData { FeatureId = featureId, JsonData = node.ToString(), ExpiryUnixSeconds = GetFeatureExpiryTimeInSec(featureId) }));

    /// <summary>Stores the whole state of the feature, as the server has sent it.</summary>
    /// <param name="payload">A <see cref="FeaturePayload"/>.</param>
    internal void HandleServiceConnectAck(JSONNode payload)
    {
        IsTold = true;
        try { HandleServiceConnect(payload); }
        catch (Exception exception) { TWLogger.LogException(new InvalidDataException($"AFC_{GetFeatureName()}: HandleServiceConnectAck", exception)); }
    }

    protected virtual void HandleServiceConnect(JSONNode payload)
    {
        HandleResults(payload["RE"], isAll: true);
        HandleDataAndRefreshView(payload["EVI"]);
    }

    /// <summary>Handles a message of the router to this feature.</summary>
    public virtual void HandleFeatureMessage(string uri, JSONNode payload)
    {
        if (uri is PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK or PacketConstants.ROUTER_URI.URI_FEATURE_GET_ACK) HandleServiceConnectAck(payload);
    }

    /// <summary>Stores news of some of the feature's events, and shows what has changed.</summary>
    /// <param name="events">A <see cref="FeatureNode"/> by each event's id.</param>
    public void HandleDataAndRefreshView(JSONNode events)
    {
        foreach (var (id, node) in events.Entries)
        {
            if (!node.Exists) continue;
            if (node["PE"]["DE"].Bool)
            {
                VantorDiskCacheHandler.getInstance().deleteSection($"{Section}/{id}");
                ClearFeatureInfo(id);
            }
            else
            {
                var config = Complete(id, node["EC"]);
                HandleFeatureConfig(id, config);
                RequestBundles(config);
                HandleFeatureInfo(id, node["PE"]);
                HandleResults(node["RE"], isAll: false);
                if (config.IsObject) SaveFeatureData(id, config, StoredDataTypes.CONFIG);
                if (node["FCI"].Exists) HandlePlayerDetailInfo(node["FCI"]);
                HandleStats(id);
            }
            // A part of an event can outlive it.
            foreach (var (name, parts) in node["embedded"].Entries)
                (m_embeddedFeatures.GetValueOrDefault(name) ?? m_embeddedFeatures.Values.FirstOrDefault(child => child.FeatureUri == name))
                    ?.HandleDataAndRefreshView(parts);
        }
        RefreshView();
    }

    /// <summary>Completes a configuration: servers may send only what has changed, and the rest stays as the device knows it.</summary>
    private JSONNode Complete(string featureId, JSONNode config)
    {
        if (!config.IsObject) return config;
        var stored = VantorDiskCacheHandler.getInstance().Value($"{Section}/{featureId}", StoredDataTypes.CONFIG);
        var whole = JSONNode.ParseOrNone(Records.Read<StoredFeatureData>(JSONNode.ParseOrNone(stored)).JsonData);
        if (!whole.IsObject) return config;
        foreach (var (key, value) in config.Entries)
            if (key is "clientMeta" or "featureMeta" or "eligibility" or "data" && value.IsObject && whole[key].IsObject)
                foreach (var (part, told) in value.Entries) whole[key][part] = told;
            else whole[key] = value;
        return whole;
    }

    private void HandleResults(JSONNode results, bool isAll)
    {
        HandleResultInfo(results, isAll);
        foreach (var (_, result) in results.Entries) RequestBundles(result);
    }

    /// <summary>Loads the texts that an event brings. Its pictures are loaded by the views that show them.</summary>
    private static void RequestBundles(JSONNode node)
    {
        foreach (var (_, bundle) in node["clientMeta"]["bundles"]["abd"].Entries)
            VantorController.Instance.VantorBridge?.AssetBundleRequestController
                .RequestAsset<LocalizeFeatureAsset>(Records.Read<AssetBundleDetails>(bundle), _ => { }, initializeLocalization: true);
    }

    /// <summary>The versions of what the device has, so that it isn't sent again.</summary>
    public virtual Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions() => [];
    internal FeatureServiceConnectRequestPayload BuildVantorZeroFeatureParams() => new() { EI = GetFeatureMinorVersions() };

    /// <summary>Asks the server for the whole state of the feature.</summary>
    public virtual void SendServiceConnect() =>
        VantorController.Instance.SendServiceConnect(FeatureUri,
            new() { EI = GetFeatureMinorVersions(), NV = VantorController.Instance.VANTOR_CLIENT_VERSION });

    /// <summary>Asks the server for details that it only sends on request.</summary>
    protected void SendFetchDetails<T>(T payload) => VantorController.Instance.Send(FeatureUri, PacketConstants.ROUTER_URI.URI_FEATURE_GET, payload);

    protected virtual void HandleFeatureConfig(string featureId, JSONNode config) { }
    protected virtual void HandleFeatureInfo(string featureId, JSONNode info) { }
    protected virtual void HandleSavedFeatureDetails(string featureId, JSONNode details) { }
    /// <summary>Stores the rewards that wait for the player.</summary>
    /// <param name="results">A <see cref="FeatureResultsInfo"/> by season.</param>
    /// <param name="isAll">Whether these are all rewards that wait.</param>
    protected virtual void HandleResultInfo(JSONNode results, bool isAll) { }
    /// <summary>Stores what the server tells of other players in the event.</summary>
    protected virtual void HandlePlayerDetailInfo(JSONNode players) { }
    /// <summary>Forgets an event that the server has taken away.</summary>
    protected virtual void ClearFeatureInfo(string featureId) { }
    /// <summary>Counts the player's state in an event.</summary>
    protected virtual void HandleStats(string featureId) { }
    /// <summary>When what is kept of an event is out of date, in seconds since 1970; -1 for never.</summary>
    protected virtual long GetFeatureExpiryTimeInSec(string featureId) => -1;
    /// <summary>Shows what has changed, once all data that came together have been taken.</summary>
    protected virtual void RefreshView() { }

    /// <summary>The event's id and the player's state in it; empty without an event.</summary>
    public virtual string GetCurrentEventState() => "";
    private string EventStateCacheKey => $"VTR_EVT_ST_{GetFeatureName()}_{VantorSharedData.Instance.Pid}";
    /// <summary>Whether <see cref="GetCurrentEventState"/> has changed since it was last saved, also in an earlier run.</summary>
    public bool IsEventStateChanged() => GetCurrentEventState() != DuzuCacheReaderWriter.Instance.GetStringFromCache(EventStateCacheKey, "");
    public void SaveEventState() => DuzuCacheReaderWriter.Instance.SaveStringToCache(EventStateCacheKey, GetCurrentEventState());
    /// <summary>Whether players can have what the feature grants.</summary>
    public virtual bool IsFeatureActive => true;
    /// <summary>Whether the player has all that the feature grants, and gets something else where that is promised.</summary>
    public virtual bool IsFull => false;

    /// <summary>Stores the feature's part of a grant, and returns what to show of it; null for nothing.</summary>
    public virtual VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data) => null;
    /// <summary>Stores what a game has changed, and returns what the table shows of it; null for nothing.</summary>
    public virtual ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver) => null;
    /// <summary>Called when a friend has reached something, perhaps in this event: the name of the news says what.</summary>
    public virtual void OnFriendsEvent(FriendEventNews news) { }
    /// <summary>Shows the feature, when a link has led to it.</summary>
    public virtual void Open() { }

    /// <summary>Whether the server has sent the state of the feature in this session.</summary>
    internal bool IsTold { get; set; }
}
