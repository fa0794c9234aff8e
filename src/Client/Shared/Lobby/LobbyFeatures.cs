using System.Numerics;

namespace Duzu;

/// <summary>Gives every entry its place in the lobby, and those without one a place behind "All events".</summary>
public sealed class LobbyFeatures : Component
{
    private const float Beat = .5f, BelowHead = 278, BelowSale = 295, FromTop = 10, DrawnIn = .2f, Lower = .8f;

    [Bound] internal Frame Lanterns = null!;
    private readonly LastLobby last_ = new();
    private LobbyCards[] places_ = [];
    private bool isDrawnUp_;

    protected override void OnCreated()
    {
        places_ = [.. Object.GetComponentsInChildren<LobbyCards>(true)];
        NewsPlace.OfScene = () => this.Exists() ? ForNews : null;
        Follow(Stage.Reshaped, () =>
        {
            if (NewsPlace.IsBroad) Tweens.Kill(Greeting);
        });
    }

    private Frame Greeting => Object.FindDeep("Greeting")!.Frame;

    /// <summary>The place for news, between experience and purse; in an upright window below the head, where the lanterns hang.</summary>
    private NewsPlace.Spot? ForNews
    {
        get
        {
            if (!NewsPlace.IsBroad)
            {
                var isSale = StoreController.SaleLeft(ItemTypes.Coins) > 0 || StoreController.SaleLeft(ItemTypes.Cash) > 0;
                return NewsPlace.AtTop(0, isSale ? BelowSale : BelowHead);
            }
            var (experience, purse) = (Object.FindDeep("LevelSlider")!.Frame.WorldBounds, Object.FindDeep("EconomyLayer")!.Frame.WorldBounds);
            var (left, right) = experience.X < purse.X ? (experience.Right, purse.X) : (purse.Right, experience.X);
            return NewsPlace.AtTop((left + right) / 2, FromTop);
        }
    }

    /// <summary>Draws up the lanterns while news is shown in their place, and lets the greeting make room.</summary>
    protected override void OnFrame()
    {
        var isDrawnUp = NewsPlace.IsTaken && !NewsPlace.IsBroad;
        if (isDrawnUp == isDrawnUp_) return;
        isDrawnUp_ = isDrawnUp;
        Lanterns.Scale(new Vector2(1, isDrawnUp ? 0 : 1), DrawnIn).CompleteWhenStopped();
        // In a broad window it's as large as the layout has made it.
        if (!NewsPlace.IsBroad) Greeting.Scale(isDrawnUp ? Lower : 1, DrawnIn).CompleteWhenStopped();
    }

    protected override void OnStarted()
    {
        Refresh();
        Schedule(Refresh, Beat, Beat);
    }

    private void Refresh()
    {
        last_.Refresh();
        var all = places_.Select(place => (Place: place, Entries: last_.Find(place.Place) ?? FindEntries(place.Place))).ToArray();
        LobbyNotificationController.Instance.Refresh([.. all.SelectMany(one => one.Entries)]);
        var isNew = false;
        foreach (var (place, entries) in all)
        {
            last_.Remember(place.Place, entries);
            if (!place.Show(entries)) continue;
            isNew = true;
            if (entries.Contains(EventHubFeature.Hub)) TW.StatsController.CountV2("debug", 1, "events_hub_visible", "icon");
        }
        if (isNew) Object.GetComponentInChildren<LobbyLayout>()!.Arrange();
    }

    private static List<LobbyEntry> FindEntries(LobbyPlace place)
    {
        var entries = LobbyEntries.Shown(place);
        if (place == LobbyPlace.Event && LobbyEntries.HasMore(entries)) entries.Add(EventHubFeature.Hub);
        return entries;
    }
}
