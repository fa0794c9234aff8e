/*
 * Fills the hub's two layers of cards, events and offers, from the lobby's entries, and renews
 * them every half second while the popup is open. Opening it also schedules two things for one
 * beat later, when cards exist to aim at: keys that fly to the mini event, and a tour that
 * explains the chest once. Closing cancels the schedule and empties both layers.
 */
namespace Duzu;

/// <summary>Everything that runs or is announced, also what the lobby has no room for, and a free chest.</summary>
public sealed class EventHubPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f, WordsBesideChest = 210;

    /// <summary>
    /// The chest's controller searches the cards in this popup for its own name, to claim with that
    /// card's button.
    /// </summary>
    [Bound] private LobbyCards EventHubFLayer = null!, Offers = null!;
    [Bound] private SceneObject OffersTitle = null!;
    [Bound] private Frame TrailAnim = null!;
    [Bound] private FtueGenericSequence Tour = null!;

    /// <summary>Whether the chest is explained: all else lies in the dark.</summary>
    internal bool IsTouring => Tour.IsShown;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "events_hub", "open");
        // For the daily challenge a waiting reward outranks progress: a badge of 1 counts as
        // "Reward" even with progress 3, and progress 0 without a badge as "Open".
        foreach (var entry in LobbyEntries.Listed)
        {
            TW.StatsController.CountV2("debug", 0, "events_hub_visible", entry.KindName);
            if (entry.EventType == EventsType.DailyChallenge)
                TW.StatsController.CountV2("popup", 1, "daily_challenges", "event_hub", "Card_state",
                    LobbyEntries.Ask(entry.Badge) > 0 ? "Reward" : LobbyEntries.Ask(entry.GetCardProgress) is { currentProgress: > 0 } ? "Progress" : "Open");
        }
        Refresh();
        Schedule(Refresh, Beat, Beat);
        Follow(Stage.Reshaped, () => { if (IsTouring) Stand(); });
        Schedule(FlyMiniEventKeys, Beat);
        // The chest has a badge only while it can be opened, so the tour waits for such a visit.
        // This leaves the whole method: steps meant for every opening belong above it.
        if (DuzuCache.HasSeenEventHub || !LobbyEntries.Listed.Exists(entry => entry.Name == EventHubChestController.Name && LobbyEntries.Ask(entry.Badge) > 0))
            return;
        // The tiles have their places by then.
        Schedule(ShowTour, Beat);
    }

    private void FlyMiniEventKeys()
    {
        if (NetworkController.Instance.IsUserOffline()
            || LobbyEntries.Listed.Find(entry => entry is { EventType: EventsType.MiniEvent, TrailSprite.Length: > 0 }) is not { } entry)
            return;
        var keys = entry.TrailSprite;
        // Cleared before the card is looked for, so the same keys never fly twice. Offline the
        // method has returned earlier and the keys are kept for another opening.
        entry.TrailSprite = "";
        if (EventHubFLayer.Objects.FirstOrDefault(card => card.Name == entry.Name) is not { } card) return;
        card.GetComponentInParent<ScrollView>()?.EnsureVisibility(card, 0);
        ActionInitiateFlyIconToTarget.Fly(keys, TrailAnim.Position, card.Frame);
    }

    private void ShowTour()
    {
        // Without a card the tour isn't marked as seen, and a later opening tries again.
        if (!EventHubFLayer.Objects.Any(card => card.Name == EventHubChestController.Name)) return;
        Stand();
        DuzuCache.HasSeenEventHub = true;
        Tour.RestartSequence();
    }

    /// <summary>Places what is said of the chest above it or below, wherever there is more room.</summary>
    private void Stand()
    {
        if (EventHubFLayer.Objects.FirstOrDefault(card => card.Name == EventHubChestController.Name) is not { } card) return;
        // Scrolling moves the card, so its bounds are read only afterwards.
        card.GetComponentInParent<ScrollView>()?.EnsureVisibility(card, 0);
        var chest = card.Frame.WorldBounds;
        var words = Tour.Object.GetComponentInChildren<FtueSequenceItem>(true)!.Frame;
        // Zero is the middle of the height: a chest in the upper half gets its words below. If the
        // popup stands 1.5 times as high in the world as in its own units, the distance of 210
        // becomes 315.
        var below = chest.Center.Y > 0;
        // Broad windows have larger popups.
        var away = WordsBesideChest * Frame.WorldBounds.Height / Frame.Height;
        words.Position = new(0, below ? chest.Y - away : chest.Top + away);
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "events_hub", "close");
        // Cancelled before the layers are emptied, or a waiting Refresh could fill them again.
        CancelAll();
        EventHubFLayer.Show([]);
        Offers.Show([]);
    }

    private void Refresh()
    {
        // A lookup gives an empty sequence for a missing key, so having no offers needs no check.
        // Events are sorted by priority, while offers keep the order of Listed.
        var all = LobbyEntries.Listed.ToLookup(entry => entry.Place == LobbyPlace.Offer);
        EventHubFLayer.Show(EventHubController.Instance.ReorderCardsByPriority(all[false]));
        Offers.Show([.. all[true]]);
        OffersTitle.SetActive(Offers.Count > 0);
    }

    /// <summary>Hides the popup's title and cross while another popup stands before it: they would stick out behind that.</summary>
    protected override void OnFrame() =>
        PopupComponent.Content!.SetActive(PopupController.Instance is var popups && (popups.StackCount == 0 || popups.IsOnTop(Object)));
}

public static partial class POPUPS
{
    /// <summary>
    /// Add gives these ids at run time, so they can't be used where a constant is required, such as
    /// in case labels.
    /// </summary>
    public static readonly int EVENT_HUB_POPUP = Add("Popups/Lobby/EventHubPopup");
    public static readonly int EVENT_HUB_FTUE = Add("Popups/Lobby/EventHubFtue");
}
