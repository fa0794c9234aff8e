/*
 * Shows a tab's rows with cards only for those near the window, taken from the pool and given back
 * as it moves. The lists allItems and itemLayoutInfos run in parallel, and renderedCards maps an
 * index in them to a card, so a change of rows must keep all three in step. Filling the list or
 * removing a row ends in Arrange, which places the rows and calls UpdateVisibleCards; scrolling
 * calls that directly. After each frame, measured heights replace the assumed ones.
 */
namespace Duzu;

/// <summary>A tab's items below one another. Only those in and near its window have cards; two spacers stand in for the others.</summary>
public sealed class InboxPooledScrollView : Component
{
    /// <summary>How many cards there are beyond each edge.</summary>
    private const int bufferCount = 2;
    private const float Least = 1;

    private sealed class ItemLayoutInfo
    {
        public float YPosition, Height;
    }

    [Bound] private ScrollView scrollRect = null!;
    [Bound] private Column list = null!;
    [Bound] private InboxCardPoolManager poolManager = null!;
    [Bound] private LayoutItem topSpacer = null!, bottomSpacer = null!;
    [Bound] private SceneObject noDataView = null!, loadingView = null!;

    private readonly List<InboxListItem> allItems = [];
    private readonly List<ItemLayoutInfo> itemLayoutInfos = [];
    private readonly SortedDictionary<int, SceneObject> renderedCards = [];
    private float totalContentHeight;
    private int firstVisibleIndex = -1, lastVisibleIndex = -1;

    protected override void OnCreated() => scrollRect.Scrolled += UpdateVisibleCards;

    public void ShowLoading(bool show)
    {
        loadingView.SetActive(show);
        scrollRect.Object.SetActive(!show);
        noDataView.SetActive(false);
    }

    private void ShowNoData(bool show)
    {
        noDataView.SetActive(show);
        scrollRect.Object.SetActive(!show);
    }

    public void Hide() => ClearAllCards();

    public void ShowData(IEnumerable<InboxListItem> items)
    {
        Fill(items);
        scrollRect.Offset = default;
    }

    private void Fill(IEnumerable<InboxListItem> items)
    {
        ShowLoading(false);
        // The pairs are taken while the old indexes still hold. Emptying renderedCards next keeps
        // ClearAllCards from pooling these cards before the new rows can claim them.
        var before = renderedCards.Select(shown => (Item: allItems[shown.Key], Card: shown.Value)).ToArray();
        renderedCards.Clear();
        ClearAllCards();
        allItems.AddRange(items.Where(item => !item.IsDeleted));
        itemLayoutInfos.AddRange(allItems.Select(item => new ItemLayoutInfo { Height = poolManager.GetCardHeight(item.Type) }));
        // Items that were there before keep their cards: the player may be on one of them.
        foreach (var (item, card) in before)
            if (allItems.FindIndex(item.IsSame) is >= 0 and var index && renderedCards.TryAdd(index, card)) Show(card, allItems[index]);
            else poolManager.ReturnToPool(item, card);
        ShowNoData(allItems.Count == 0);
        Arrange();
    }

    /// <summary>Shows a new list of items: those that were there before keep their cards and their places.</summary>
    public void ReloadData(IReadOnlyList<InboxListItem> items)
    {
        // Rows already leaving are spared, so that their cards can finish. The array is needed
        // because RemoveCard changes allItems.
        foreach (var gone in allItems.Where((old, index) => !IsLeaving(index) && !items.Any(old.IsSame)).ToArray()) RemoveCard(gone);
        int[] staying = [.. Enumerable.Range(0, allItems.Count).Where(index => !IsLeaving(index))];
        // Only staying rows are compared, place by place: with A, B, C shown and B leaving, a new
        // list A, C fits and B's card lives on, while C, A calls for a Fill.
        if (staying.Length != items.Count || staying.Where((index, place) => !allItems[index].IsSame(items[place])).Any())
        {
            Fill(items);
            return;
        }
        foreach (var (index, item) in staying.Zip(items))
        {
            if (allItems[index].Data == item.Data) continue;
            allItems[index] = item;
            if (renderedCards.TryGetValue(index, out var card)) Bind(card, item);
        }
    }

    /// <summary>
    /// Whether an item is leaving: it was deleted, but its card may still say what became of it. A heading leaves with the last of its items.
    /// </summary>
    private bool IsLeaving(int index) =>
        allItems[index].IsDeleted
            || allItems[index].Type == InboxDataType.Heading
                && allItems.Skip(index + 1).TakeWhile(item => item.Type != InboxDataType.Heading).All(item => item.IsDeleted);

    /// <summary>
    /// The end of the list closes a group as a heading does; an index below 0 doesn't count, as no
    /// heading could be removed there.
    /// </summary>
    private bool IsHeadingAt(int index) => index >= 0 && (index >= allItems.Count || allItems[index].Type == InboxDataType.Heading);

    public void RemoveCard(InboxListItem item)
    {
        var index = allItems.FindIndex(item.IsSame);
        if (index < 0) return;
        // An item between two headings is alone in its group, so its heading goes too. In H, A, H,
        // B, removing B at 3 finds a heading at 2 and the end at 4: first is 2, count is 2.
        var isLastOfHeading = IsHeadingAt(index - 1) && IsHeadingAt(index + 1);
        var (first, count) = isLastOfHeading ? (index - 1, 2) : (index, 1);
        // Cards go back before the rows do, because ReturnCardToPool looks up the item by its
        // index. Those below then move up in ascending order, each to a key that is already free.
        for (var gone = first; gone < first + count; gone++) ReturnCardToPool(gone);
        // The other items keep their cards: one of them may be leaving, too.
        foreach (var below in renderedCards.Keys.Where(key => key >= first + count).Order().ToArray())
            if (renderedCards.Remove(below, out var card)) renderedCards[below - count] = card;
        allItems.RemoveRange(first, count);
        itemLayoutInfos.RemoveRange(first, count);
        if (allItems.Count == 0) ShowNoData(true);
        Arrange();
    }

    private void ClearAllCards()
    {
        ReturnCards();
        allItems.Clear();
        itemLayoutInfos.Clear();
    }

    private void ReturnCards()
    {
        foreach (var index in renderedCards.Keys.ToArray()) ReturnCardToPool(index);
        firstVisibleIndex = lastVisibleIndex = -1;
    }

    private void ReturnCardToPool(int index)
    {
        if (renderedCards.Remove(index, out var card)) poolManager.ReturnToPool(allItems[index], card);
    }

    private void Arrange()
    {
        var y = 0f;
        foreach (var info in itemLayoutInfos)
        {
            info.YPosition = y;
            y += info.Height + list.Spacing;
        }
        totalContentHeight = Math.Max(0, y - list.Spacing);
        // Forgetting the range makes UpdateVisibleCards go through even if the same indexes stay
        // visible, since spacers and cards may have changed.
        firstVisibleIndex = lastVisibleIndex = -1;
        UpdateVisibleCards();
    }

    private void UpdateVisibleCards()
    {
        if (allItems.Count == 0) return;
        var top = scrollRect.Offset.Y;
        // With 20 rows of 150, a spacing of 10, an offset of 480 and a window of 600, rows 3 to 6
        // touch the window and the buffer makes that 1 to 8. Past the end no first row is found,
        // and the last stands in.
        var first = itemLayoutInfos.FindIndex(info => info.YPosition + info.Height >= top);
        var last = itemLayoutInfos.FindLastIndex(info => info.YPosition <= top + scrollRect.Frame.Height);
        first = Math.Max(0, (first < 0 ? allItems.Count - 1 : first) - bufferCount);
        last = Math.Min(allItems.Count - 1, Math.Max(last, first) + bufferCount);
        if ((first, last) == (firstVisibleIndex, lastVisibleIndex)) return;
        (firstVisibleIndex, lastVisibleIndex) = (first, last);
        foreach (var index in renderedCards.Keys.Where(index => index < first || index > last).ToArray()) ReturnCardToPool(index);
        for (var index = first; index <= last; index++)
            if (!renderedCards.ContainsKey(index)) RenderCardAtIndex(index);
        UpdateSpacers(first, last);
        // Going from the last card to the first, each is put before the others, so the lowest
        // index ends up first.
        foreach (var card in renderedCards.Values.Reverse()) card.MoveToBack();
        topSpacer.Object.MoveToBack();
        bottomSpacer.Object.MoveToFront();
    }

    private void RenderCardAtIndex(int index)
    {
        if (poolManager.GetCard(allItems[index], list.Object) is not { } card) return;
        renderedCards[index] = card;
        Show(card, allItems[index]);
    }

    private void Show(SceneObject card, InboxListItem item)
    {
        // A card that waits for an answer shows its item already.
        if (!Control.WaitsOn(card)) Bind(card, item);
    }

    /// <summary>
    /// The callback holds the item and not its index, which shifts as other rows go; RemoveCard
    /// does nothing if the item has already left.
    /// </summary>
    private void Bind(SceneObject card, InboxListItem item) => Log.Guard(() => card.GetComponent<IInboxCardView>()!.SetData(item.Data, () => RemoveCard(item)));

    private void UpdateSpacers(int first, int last)
    {
        static void Set(LayoutItem spacer, float height)
        {
            spacer.Object.SetActive(height > 0);
            spacer.MinHeight = spacer.PreferredHeight = height;
        }
        // The column puts its own spacing beside a spacer, so one is taken off: a first row at 160
        // with a spacing of 10 needs a spacer of 150. At row 0 the result isn't positive, which
        // hides the spacer.
        Set(topSpacer, itemLayoutInfos[first].YPosition - list.Spacing);
        Set(bottomSpacer, totalContentHeight - itemLayoutInfos[last].YPosition - itemLayoutInfos[last].Height - list.Spacing);
    }

    /// <summary>Measures the cards once they are there: texts decide how high they are.</summary>
    protected override void OnAfterFrame()
    {
        var hasChanged = false;
        foreach (var (index, card) in renderedCards)
        {
            // A card without a height hasn't been laid out yet. Arrange waits until after the
            // loop, because it may change renderedCards.
            if (card.Frame.Height <= 0 || Math.Abs(card.Frame.Height - itemLayoutInfos[index].Height) < Least) continue;
            itemLayoutInfos[index].Height = card.Frame.Height;
            hasChanged = true;
        }
        if (hasChanged) Arrange();
    }
}
