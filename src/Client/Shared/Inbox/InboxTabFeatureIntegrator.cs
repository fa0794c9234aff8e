/*
 * Merges the features of one tab, in the order of their registration, into one list of rows and
 * one count. The view data object is reused, but each GetTabData puts a new list into it, so a
 * list handed out earlier stays as it was.
 */
namespace Duzu;

public sealed class InboxTabViewData
{
    public List<InboxListItem> Items { get; set; } = [];
    public int NotifCount { get; set; }
}

/// <summary>Brings together what the features of a tab have for the player.</summary>
public sealed class InboxTabFeatureIntegrator
{
    private readonly List<IInboxFeature> features = [];
    private readonly InboxTabViewData viewData = new();

    public void RegisterFeature(IInboxFeature feature) => features.Add(feature);

    public bool IsInitialzed() => features.TrueForAll(feature => feature.InboxDataInitialized());

    public InboxTabViewData GetTabData()
    {
        // A feature without items gets no heading: two features with 2 and 0 items make 3 rows.
        viewData.Items = [.. features.SelectMany(feature => feature.GetInboxData() is { Count: > 0 } items
            ? items.Prepend(new(InboxDataType.Heading, feature.Heading, feature.Heading))
            : [])];
        viewData.NotifCount = features.Sum(feature => feature.GetNotifCount());
        return viewData;
    }

    /// <summary>
    /// Features whose items aren't known yet are left out, so a count can be had before the whole
    /// tab is ready.
    /// </summary>
    public void Refresh() => viewData.NotifCount = features.Where(feature => feature.InboxDataInitialized()).Sum(feature => feature.GetNotifCount());

    public int GetNotificationCount()
    {
        Refresh();
        return viewData.NotifCount;
    }

    public void OnTabView()
    {
        foreach (var feature in features) Log.Guard(feature.OnTabView);
    }
}
