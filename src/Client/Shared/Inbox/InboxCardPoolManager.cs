namespace Duzu;

/// <summary>A card that shows an item of the inbox; it's used again for other items.</summary>
public interface IInboxCardView
{
    /// <param name="data">The item's data.</param>
    /// <param name="onRemoveComplete">To be called by the card once it has shown that its item leaves: the item then goes from the list.</param>
    void SetData(object data, Action onRemoveComplete);
    void ReturnViewToPool() { }
    void GetViewFromPool() { }
}

/// <summary>A feature's row that names the view of its items, with an <see cref="IInboxCardView"/> on it.</summary>
/// <param name="maxPoolSize">The most cards that are kept: more than a tall window has in sight.</param>
public sealed record InboxCardPrefabEntry(InboxDataType cardType, string prefab, int maxPoolSize = 24);

/// <summary>The cards that aren't in sight, by what they show.</summary>
public sealed class InboxCardPoolManager : Component
{
    private const float UsualHeight = 150;

    private sealed class Pool(InboxCardPrefabEntry entry)
    {
        public InboxCardPrefabEntry Entry => entry;
        public Queue<SceneObject> Idle { get; } = [];
        /// <summary>Cards that wait for an answer, and stay with their item, by its id.</summary>
        public Dictionary<string, SceneObject> Waiting { get; } = [];
        public int TotalCreatedCount;
        /// <summary>The height of the last card of this kind, which is assumed for items whose cards aren't in sight yet.</summary>
        public float Height = UsualHeight;
    }

    private readonly Dictionary<InboxDataType, Pool> pools = FeatureList.Rows<InboxCardPrefabEntry>()
        .ToDictionary(entry => entry.cardType, entry => new Pool(entry));

    public float GetCardHeight(InboxDataType cardType) => pools.TryGetValue(cardType, out var pool) ? pool.Height : UsualHeight;

    /// <summary>A card for an item; null when no feature has a card for its type, and when too many are in use.</summary>
    public SceneObject? GetCard(InboxListItem item, SceneObject parent)
    {
        if (!pools.TryGetValue(item.Type, out var pool)) return null;
        if (!pool.Waiting.Remove(item.Id, out var card))
            // Other cards have had their answer while they were out of sight.
            foreach (var (id, answered) in pool.Waiting.Where(other => !Control.WaitsOn(other.Value)).ToArray())
            {
                pool.Waiting.Remove(id);
                Rest(pool, answered);
            }
        if (card == null && !pool.Idle.TryDequeue(out card))
        {
            if (pool.TotalCreatedCount >= pool.Entry.maxPoolSize) return null;
            pool.TotalCreatedCount++;
            card = Views.Create(pool.Entry.prefab, parent);
        }
        card.SetParent(parent, false);
        card.SetActive(true);
        if (!Control.WaitsOn(card)) card.GetComponent<IInboxCardView>()?.GetViewFromPool();
        return card;
    }

    public void ReturnToPool(InboxListItem item, SceneObject card)
    {
        var (pool, waits) = (pools[item.Type], Control.WaitsOn(card));
        if (card.Frame.Height > 0) pool.Height = card.Frame.Height;
        card.SetActive(false);
        card.SetParent(Object, false);
        if (waits) pool.Waiting[item.Id] = card;
        else Rest(pool, card);
    }

    private static void Rest(Pool pool, SceneObject card)
    {
        card.GetComponent<IInboxCardView>()?.ReturnViewToPool();
        pool.Idle.Enqueue(card);
    }
}
