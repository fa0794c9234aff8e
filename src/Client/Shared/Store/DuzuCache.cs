namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the new store configuration.</summary>
    public static string NewStoreConfigVersion { get => newStoreConfigVersion_.Value; set => newStoreConfigVersion_.Value = value; }
    private static readonly CacheValue<string> newStoreConfigVersion_ = Of("NewStoreConfiguration", Text("tw:t:NewStoreConfigVersion", when: When.Filled));

    /// <summary>
    /// What the store had for the player the last time. <see cref="ShowStoreHighlight"/> is whether the lobby points to something new.
    /// </summary>
    public static string StoredStoreItems { get => storedStoreItems_.Value; set => storedStoreItems_.Value = value; }
    private static readonly CacheValue<string> storedStoreItems_ = Text(PerPlayer("tw:t:show_stored_store"));
    public static bool ShowStoreHighlight { get => showStoreHighlight_.Value; set => showStoreHighlight_.Value = value; }
    private static readonly CacheValue<bool> showStoreHighlight_ = Flag(PerPlayer("tw:t:show_highlight_store", wasShared: true));

    /// <summary>Names of the sections that the player was told of.</summary>
    public static string ToldStoreSections { get => toldStoreSections_.Value; set => toldStoreSections_.Value = value; }
    private static readonly CacheValue<string> toldStoreSections_ = Text(PerPlayer("tw:t:store_news"));
}
