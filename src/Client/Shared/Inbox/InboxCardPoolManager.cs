namespace Duzu;

/// <summary>What shows an item of the inbox, and another one when that has gone.</summary>
public interface IInboxCardView
{
    /// <param name="data">The item's.</param>
    /// <param name="onRemoveComplete">For a card that has taken leave by itself.</param>
    void SetData(object data, Action onRemoveComplete);
    void ReturnViewToPool() { }
    void GetViewFromPool() { }
}

/// <summary>A row of the feature's with the view of its items, an <see cref="IInboxCardView"/> on it.</summary>
/// <param name="maxPoolSize">More than a tall window has in sight.</param>
public sealed record InboxCardPrefabEntry(InboxDataType cardType, string prefab, int maxPoolSize = 24);

/// <summary>The cards that aren't in sight, by what they show.</summary>
public sealed class InboxCardPoolManager : Component
{
    private const float UsualHeight = 150;

    private sealed class Pool(InboxCardPrefabEntry entry)
    {
        public InboxCardPrefabEntry Entry => entry;
        public Queue<SceneObject> Idle { get; } = [];
        public int TotalCreatedCount;
        /// <summary>As the last one was.</summary>
        public float Height = UsualHeight;
    }

    private readonly Dictionary<InboxDataType, Pool> pools = FeatureList.Rows<InboxCardPrefabEntry>()
        .ToDictionary(entry => entry.cardType, entry => new Pool(entry));

    public float GetCardHeight(InboxDataType cardType) => pools.TryGetValue(cardType, out var pool) ? pool.Height : UsualHeight;

    /// <summary>Null for what nobody shows, and when too many are in use.</summary>
    public SceneObject? GetCard(InboxDataType cardType, SceneObject parent)
    {
        if (!pools.TryGetValue(cardType, out var pool)) return null;
        if (!pool.Idle.TryDequeue(out var card))
        {
            if (pool.TotalCreatedCount >= pool.Entry.maxPoolSize) return null;
            pool.TotalCreatedCount++;
            card = Views.Create(pool.Entry.prefab, parent);
        }
        card.SetParent(parent, false);
        card.SetActive(true);
        card.GetComponent<IInboxCardView>()?.GetViewFromPool();
        return card;
    }

    public void ReturnToPool(InboxDataType cardType, SceneObject card)
    {
        var pool = pools[cardType];
        if (card.Frame.Height > 0) pool.Height = card.Frame.Height;
        card.GetComponent<IInboxCardView>()?.ReturnViewToPool();
        card.SetActive(false);
        card.SetParent(Object, false);
        pool.Idle.Enqueue(card);
    }
}
