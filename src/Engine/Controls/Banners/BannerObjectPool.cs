namespace Engine;

/// <summary>Copies of one template. Each is bound to a place in a row, or waits for the next one.</summary>
internal sealed class BannerObjectPool
{
    public sealed class Entry(SceneObject root)
    {
        public SceneObject Root => root;
        /// <summary>The place in the row; <see cref="Unbound"/> while it waits.</summary>
        public int Index { get; set; } = Unbound;
        public bool IsBound => Index != Unbound;
    }

    // Endless rows have places below 0 too.
    private const int Unbound = int.MinValue;
    private readonly List<Entry> entries_ = [];

    public int Count => entries_.Count;
    private SceneObject? template_, parent_;

    public void Configure(SceneObject template, SceneObject parent) => (template_, parent_) = (template, parent);

    public IEnumerable<Entry> Bound => entries_.Where(entry => entry.IsBound);
    public Entry? FindByIndex(int index) => entries_.Find(entry => entry.Index == index);

    /// <summary>Makes the copies that are missing, hidden until they are bound.</summary>
    public void EnsureCount(int target)
    {
        while (entries_.Count < target)
        {
            var made = new Entry(template_!.Copy(parent_!));
            made.Root.SetActive(false);
            // What else stands among the pages, such as their dots, stays in front of them.
            made.Root.MoveToBack();
            entries_.Add(made);
        }
    }

    /// <summary>A copy that waits, or a new one.</summary>
    public Entry TakeUnbound()
    {
        if (entries_.Find(entry => !entry.IsBound) is { } free) return free;
        EnsureCount(entries_.Count + 1);
        return entries_[^1];
    }

    public void UnbindOutside(int min, int max)
    {
        foreach (var entry in entries_)
            if (entry.Index < min || entry.Index > max) entry.Index = Unbound;
    }

    public void UnbindAll() => entries_.ForEach(entry => entry.Index = Unbound);

    public void DeactivateUnbound()
    {
        foreach (var entry in entries_)
            if (!entry.IsBound) entry.Root.SetActive(false);
    }
}
