/*
 * Fills the lobby's card places at the start and twice a second after that, and starts the routine
 * that tells the news.
 */
namespace Duzu;

/// <summary>Gives every entry its place in the lobby, and those without one a place behind "All events".</summary>
public sealed class LobbyFeatures : Component
{
    private const float Beat = .5f;

    [Bound] internal Frame Lanterns = null!;
    [Bound] private LobbyTray Tray = null!;
    private LobbyCards[] places_ = [];

    protected override void OnCreated() => places_ = [.. Object.GetComponentsInChildren<LobbyCards>(true)];

    protected override void OnStarted()
    {
        Refresh();
        Schedule(Refresh, Beat, Beat);
        StartRoutine(Tray.TellAll());
    }

    private void Refresh()
    {
        LobbyNotificationController.Instance.Refresh();
        var isNew = false;
        foreach (var place in places_)
        {
            var entries = LobbyEntries.Shown(place.Place);
            // More entries listed than shown here means that some wait elsewhere, so the hub's
            // card joins them.
            if (place.Place == LobbyPlace.Event && LobbyEntries.Listed.Count > entries.Count) entries.Add(EventHubFeature.Hub);
            // Unlike ||, this calls Show for each place even when an earlier one has changed.
            isNew |= place.Show(entries);
        }
        if (isNew) Object.GetComponentInChildren<LobbyLayout>()!.Arrange();
    }
}
