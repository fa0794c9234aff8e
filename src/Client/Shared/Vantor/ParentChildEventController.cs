namespace Vantor;

/// <summary>An event with parts to collect from: the pages of an album, or pictures in pieces.</summary>
/// <typeparam name="TChild">The class of a part.</typeparam>
public abstract class ParentChildEventController<TChild> : BaseEventController
{
    private readonly Dictionary<string, TChild> childFeatures_ = [];
    private Duzu.EventConfig? built_;

    /// <summary>The parts of the live event, by their id; they are made anew whenever its configuration comes.</summary>
    public IReadOnlyDictionary<string, TChild> ChildFeatures
    {
        get
        {
            if (built_ == Config) return childFeatures_;
            built_ = Config;
            childFeatures_.Clear();
            foreach (var (id, config) in Config.FeatureMeta?.Collection?.Pages ?? []) childFeatures_[id] = CreateChildFeature(id, config);
            return childFeatures_;
        }
    }

    public int GetTotalChildFeature() => ChildFeatures.Count;

    protected abstract TChild CreateChildFeature(string childFeatureId, Duzu.EventConfig childConfig);
}

/// <summary>A part of an event, and what is to be collected of it.</summary>
/// <param name="id">Letters and digits.</param>
public abstract class ChildCollectionFeature<TCollectionItem>(string id)
{
    private const char CollectionItemIdSeparator = '-';

    public string Id => id;
    /// <summary>The things to collect, by id: "kitchen-1" is the first one in the part "kitchen".</summary>
    public Dictionary<string, TCollectionItem> CollectionItemsById { get; } = [];
    public List<string> SortedCollectionItemIds { get; } = [];

    protected void InitializeCollectionItems(Duzu.EventConfig config)
    {
        foreach (var (key, item) in (config.FeatureMeta?.Collection?.Cards ?? []).OrderBy(card => card.Key, Comparer<string>.Create(CompareCollectionItemIds)))
        {
            var itemId = $"{id}{CollectionItemIdSeparator}{key}";
            CollectionItemsById[itemId] = CreateCollectionItem(itemId, item);
            SortedCollectionItemIds.Add(itemId);
        }
    }

    protected abstract TCollectionItem CreateCollectionItem(string id, Duzu.CollectionItemConfig config);

    /// <summary>Compares ids of things to collect: numbers come first, each after the smaller ones.</summary>
    private static int CompareCollectionItemIds(string left, string right)
    {
        var (isLeft, isRight) = (int.TryParse(left, out var a), int.TryParse(right, out var b));
        return isLeft && isRight && a != b ? a.CompareTo(b) : isLeft != isRight ? isRight.CompareTo(isLeft) : string.CompareOrdinal(left, right);
    }
}
