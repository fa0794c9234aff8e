using Duzu;
using Engine;

namespace Vantor;

/// <summary>A stored text of a feature's, and how long it is good for.</summary>
public sealed class StoredFeatureData
{
    public string FeatureId = "", JsonData = "";
    /// <summary>-1 for ever.</summary>
    public long ExpiryUnixSeconds = -1;
}

/// <summary>What the table shows of something that the player has won there.</summary>
public sealed class ActionResultForUI
{
    public int Currency;
    /// <summary>Its picture: "Art/puzzle-token".</summary>
    public string Art = "";
    public string featureName = "", featureEventId = "";
}

/// <summary>
/// A feature of the library: takes what servers say of it, part by part, and keeps it for the time without a connection.
/// Timed events derive from <see cref="BaseEventController"/>.
/// </summary>
public abstract class AbstractFeatureController : Component
{
    private const string Config = "config", Details = "details";

    private readonly Dictionary<string, AbstractFeatureController> embedded_ = [];

    internal VantorFeatureEntry Entry { get; set; } = null!;
    public virtual string FeatureUri => Entry.featureId;
    public virtual string FeatureName => Entry.featureName;

    private string Section => $"{VantorController.Instance.Session?.PlayerId}/{FeatureName}";

    /// <summary>A part of this feature that has data of its own, under its name or address.</summary>
    protected T AddEmbeddedFeature<T>(string name) where T : AbstractFeatureController, new()
    {
        var child = AddComponent<T>();
        embedded_.Add(name, child);
        return child;
    }

    /// <summary>What the device last knew of this player.</summary>
    internal void LoadStoredData()
    {
        foreach (var part in embedded_.Values) part.LoadStoredData();
        var disk = VantorDiskCacheHandler.getInstance();
        foreach (var section in disk.GetSectionsOf(Section))
        {
            if (Read(disk, section, Config) is { } config) HandleFeatureConfig(config.FeatureId, JSONNode.ParseOrNone(config.JsonData));
            if (Read(disk, section, Details) is { } details) HandleSavedFeatureDetails(details.FeatureId, JSONNode.ParseOrNone(details.JsonData));
        }
        RefreshView();
    }

    /// <summary>What is out of date goes.</summary>
    private static StoredFeatureData? Read(VantorDiskCacheHandler disk, string section, string entry)
    {
        var stored = Records.Read<StoredFeatureData>(JSONNode.ParseOrNone(disk.Value(section, entry)));
        if (stored.FeatureId.Length == 0) return null;
        if (stored.ExpiryUnixSeconds < 0 || VantorController.SecondsNow <= stored.ExpiryUnixSeconds) return stored;
        disk.deleteSection(section);
        return null;
    }

    private void Save(string featureId, JSONNode node, string entry) => VantorDiskCacheHandler.getInstance().UpdateData($"{Section}/{featureId}", entry,
        Records.Write(new StoredFeatureData { FeatureId = featureId, JsonData = node.ToString(), ExpiryUnixSeconds = GetFeatureExpiryTimeInSec(featureId) }));

    /// <summary>Keeps what the player has in it.</summary>
    protected void SaveDetails(string featureId, JSONNode node) => Save(featureId, node, Details);

    /// <summary>All there is of the feature.</summary>
    /// <param name="payload">A <see cref="FeaturePayload"/>.</param>
    internal virtual void HandleServiceConnectAck(JSONNode payload)
    {
        try
        {
            HandleResultInfo(payload["RE"], isAll: true);
            HandleDataAndRefreshView(payload["EVI"]);
        }
        catch (Exception exception) { TWLogger.LogException(new InvalidDataException($"AFC_{FeatureName}: HandleServiceConnectAck", exception)); }
    }

    /// <summary>What the router says to this feature.</summary>
    public virtual void HandleFeatureMessage(string uri, JSONNode payload) => HandleServiceConnectAck(payload);

    /// <summary>News of some of its events.</summary>
    /// <param name="events">By id: a <see cref="FeatureNode"/>.</param>
    public void HandleDataAndRefreshView(JSONNode events)
    {
        foreach (var (id, node) in events.Entries)
        {
            if (!node.Exists) continue;
            if (node["PE"]["DE"].Bool)
            {
                VantorDiskCacheHandler.getInstance().deleteSection($"{Section}/{id}");
                Forget(id);
            }
            else
            {
                HandleFeatureConfig(id, node["EC"]);
                HandleFeatureInfo(id, node["PE"]);
                HandleResultInfo(node["RE"], isAll: false);
                if (node["EC"].IsObject) Save(id, node["EC"], Config);
                if (node["FCI"].Exists) HandlePlayerDetailInfo(node["FCI"]);
            }
            // A part of an event can outlive it.
            foreach (var (name, parts) in node["embedded"].Entries)
                (embedded_.GetValueOrDefault(name) ?? embedded_.Values.FirstOrDefault(child => child.FeatureUri == name))?.HandleDataAndRefreshView(parts);
        }
        RefreshView();
    }

    /// <summary>The versions of what the device has, so that it isn't sent again.</summary>
    public virtual Dictionary<string, FeatureVersionInfoPayload> GetFeatureMinorVersions() => [];

    protected virtual void HandleFeatureConfig(string featureId, JSONNode config) { }
    protected virtual void HandleFeatureInfo(string featureId, JSONNode info) { }
    protected virtual void HandleSavedFeatureDetails(string featureId, JSONNode details) { }
    /// <param name="results">By season: a <see cref="FeatureResultsInfo"/>.</param>
    /// <param name="isAll">There is nothing besides.</param>
    protected virtual void HandleResultInfo(JSONNode results, bool isAll) { }
    /// <summary>Who else is in it.</summary>
    protected virtual void HandlePlayerDetailInfo(JSONNode players) { }
    /// <summary>It is no more.</summary>
    protected virtual void Forget(string featureId) { }
    /// <summary>-1 for what never gets old.</summary>
    protected virtual long GetFeatureExpiryTimeInSec(string featureId) => -1;
    /// <summary>After all that has come at once.</summary>
    protected virtual void RefreshView() { }

    /// <summary>The event's id and how the player stands in it; empty without one.</summary>
    public virtual string GetCurrentEventState() => "";
    /// <summary>Players can have what it grants.</summary>
    public virtual bool IsActive => true;

    /// <summary>Takes its part of a grant; null when it has nothing to show.</summary>
    public virtual VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data) => null;
    /// <summary>Takes what a game has changed; null when the table shows nothing of it.</summary>
    public virtual ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver) => null;
    /// <summary>A friend has reached something, perhaps in this event: its name says what.</summary>
    public virtual void OnFriendsEvent(FriendEventNews news) { }
    /// <summary>Shows itself: a link has led to it.</summary>
    public virtual void Open() { }
}
