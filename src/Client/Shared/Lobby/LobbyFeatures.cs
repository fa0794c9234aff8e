namespace Duzu;

/// <summary>Gives every entry its place in the lobby, and those without one a place behind "All events".</summary>
public sealed class LobbyFeatures : Component
{
    private const float Beat = .5f;

    [Bound] internal Frame Lanterns = null!;
    private LobbyCards[] places_ = [];

    protected override void OnCreated() => places_ = [.. Object.GetComponentsInChildren<LobbyCards>(true)];

    protected override void OnStarted()
    {
        Refresh();
        Schedule(Refresh, Beat, Beat);
    }

    private void Refresh()
    {
        LobbyNotificationController.Instance.Refresh();
        var isNew = false;
        foreach (var place in places_)
        {
            var entries = LobbyEntries.Shown(place.Place);
            if (place.Place == LobbyPlace.Event && EventHubController.HasHub && LobbyEntries.Listed.Count > entries.Count) entries.Add(EventHubFeature.Hub);
            if (!place.Show(entries)) continue;
            isNew = true;
            if (entries.Contains(EventHubFeature.Hub)) TW.StatsController.CountV2("debug", 1, "events_hub_visible", "icon");
        }
        if (isNew) Object.GetComponentInChildren<LobbyLayout>()!.Arrange();
    }
}
