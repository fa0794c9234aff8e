/*
 * Shows the sections of the chosen tab as headings and cards in one list. Refresh runs on a beat
 * and compares the sections with cards_: it creates what is missing, refills cards whose data has
 * changed, folds what is gone and puts the rest in order. So a change elsewhere, such as fetched
 * letters, needs no event to appear. Switching tabs clears the list and builds it anew, and
 * leaving a tab, also by closing, calls Seen on its sections.
 */
namespace Duzu;

/// <summary>All that waits for the player to be read, taken or answered.</summary>
public sealed class InboxPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f, FoldTime = .2f;
    /// <summary>Of a section at once; the others follow as these go.</summary>
    private const int MostCards = 40;

    [Bound] private Toggle RequestsTab = null!, AnnouncementsTab = null!;
    [Bound] private ReddotNotif RequestsBadge = null!, AnnouncementsBadge = null!;
    [Bound] private SceneObject Head = null!, List = null!, Empty = null!, TakeAll = null!;
    [Bound] private Label Heading = null!, TakeAllText = null!;
    [Bound] private ScrollView Scroll = null!;
    /// <summary>
    /// Headings are kept under the section's name, cards under the name, a space and the item's id,
    /// so equal ids in two sections don't clash.
    /// </summary>
    private readonly Dictionary<string, (SceneObject View, object Data)> cards_ = [];
    /// <summary>
    /// Changes only in Enter, so during a switch it still names the tab being left.
    /// </summary>
    private InboxTabType tab_;

    protected override void OnCreated()
    {
        foreach (var tab in new[] { RequestsTab, AnnouncementsTab })
            tab.Changed += isOn =>
            {
                if (!isOn) return;
                SoundManager.Instance.PlayClickSound();
                // Leave and the count need the old tab_, so both come before Enter. Clear comes
                // before Refresh, or the old tab's cards would fold away among the new ones.
                Leave();
                Count("close");
                Enter();
                Clear();
                Refresh();
            };
    }

    public void OnPopupEnable()
    {
        // Where something waits for an answer.
        var hasRequests = CountWaiting(InboxTabType.Requests) > 0 && CountWaiting(InboxTabType.Announcements) == 0;
        // Silently, or the handlers would leave and count a tab that was never entered. Two
        // requests and no announcements open Requests; two and one open Announcements.
        RequestsTab.SetSilently(hasRequests);
        AnnouncementsTab.SetSilently(!hasRequests);
        Enter();
        Schedule(Refresh, 0, Beat);
        Log.Watch(InboxController.Instance.Fetch());
    }

    public void OnPopupDisable()
    {
        // Stops the beat first, so that no Refresh fills the list again after Clear.
        CancelAll();
        Clear();
        Leave();
    }

    private void Enter()
    {
        tab_ = RequestsTab.IsOn ? InboxTabType.Requests : InboxTabType.Announcements;
        Count("open");
    }

    private void Leave()
    {
        // Told on leaving and not on entering, so that what is new stays marked while the player
        // looks at it.
        foreach (var section in InboxSections.All.Where(section => section.Tab == tab_)) Log.Tell(section.Seen);
    }

    private void Count(string what) => TW.StatsController.CountV2("popup", 1, "inbox", what, $"tab_{tab_}");

    private static int CountWaiting(InboxTabType tab) => InboxSections.All.Where(section => section.Tab == tab).Sum(section => section.Badge());

    private void Refresh()
    {
        RequestsBadge.UpdateNum(CountWaiting(InboxTabType.Requests));
        AnnouncementsBadge.UpdateNum(CountWaiting(InboxTabType.Announcements));
        // Zero on the requests tab, which hides the button there; on the other it takes at least
        // two gifts to show it.
        var gifts = tab_ == InboxTabType.Announcements ? InboxController.Instance.Letters.Count(letter => letter.gift.Exists) : 0;
        TakeAll.SetActive(gifts > 1);
        // A broad window is low: there it stands beside the tabs, and the letters have its room.
        var place = PopupLayer.IsBroad(Frame.Size) ? Head : PopupComponent.Content!;
        if (TakeAll.Parent != place) TakeAll.SetParent(place, false);
        TakeAllText.UpdateTokenAndRefresh("INBOX_TAKE_ALL", new Dictionary<string, string> { ["NUM"] = $"{gifts}" });

        var shown = new List<string>();
        foreach (var section in InboxSections.All.Where(section => section.Tab == tab_))
        {
            InboxListItem[] items = [.. section.Items().Take(MostCards)];
            // An empty section adds nothing to shown, so a heading left from an earlier beat is
            // folded below.
            if (items.Length == 0) continue;
            shown.Add(section.Name);
            if (!cards_.ContainsKey(section.Name))
            {
                var heading = Views.Copy(Heading, List);
                heading.UpdateTokenAndRefresh(section.Token);
                cards_[section.Name] = (heading.Object, section);
            }
            foreach (var item in items)
            {
                var key = $"{section.Name} {item.Id}";
                shown.Add(key);
                var view = cards_.TryGetValue(key, out var card) ? card.View : Views.Create(section.Card, List);
                // Compared by reference: a new card has null here and is filled, an unchanged
                // object is left alone, and one altered in place would not be drawn again.
                if (card.Data != item.Data) view.GetComponent<IInboxCardView>()!.SetData(item.Data);
                cards_[key] = (view, item.Data);
            }
        }
        // Copied to an array first, because the loop removes from the dictionary it walks.
        foreach (var key in cards_.Keys.Except(shown).ToArray())
        {
            // Once out of cards_, the view is left to its tween, which destroys it at the end; an
            // item that returns gets a new view.
            Fold(cards_[key].View);
            cards_.Remove(key);
        }
        // Those that fold stay where they were.
        foreach (var key in Enumerable.Reverse(shown)) cards_[key].View.MoveToBack();
        Empty.SetActive(shown.Count == 0);
    }

    private static void Fold(SceneObject view)
    {
        // The layout item lets the height shrink to nothing, so the cards below slide up instead
        // of jumping when the view is destroyed.
        var size = view.AddComponent<LayoutItem>();
        size.MinHeight = 0;
        Tween.Number(view.Frame.Height, 0f, FoldTime, height => size.PreferredHeight = height).Target(view).OnComplete(view.Destroy);
        view.Frame.Scale(new System.Numerics.Vector2(1, 0), FoldTime);
    }

    private void Clear()
    {
        foreach (var (view, _) in cards_.Values) view.Destroy();
        cards_.Clear();
        Scroll.Offset = default;
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowGenericPopup.Create("INBOX_TITLE", "INBOX_INFO", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }

    /// <summary>
    /// Passes no id, which asks for the gifts of all letters; the next beat folds the cards that
    /// go.
    /// </summary>
    private Task OnTakeAll(Button button) => InboxController.Instance.TakeGifts(button);
}
