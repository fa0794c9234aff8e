namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the new store configuration.</summary>
    public static string NewStoreConfigVersion { get => newStoreConfigVersion_.Value; set => newStoreConfigVersion_.Value = value; }
    private static readonly CacheValue<string> newStoreConfigVersion_ = Of("NewStoreConfiguration", Text("tw:t:NewStoreConfigVersion", when: When.Filled));

    /// <summary>What the player has seen in the store.</summary>
    public static string KnownStoreItems { get => knownStoreItems_.Value; set => knownStoreItems_.Value = value; }
    private static readonly CacheValue<string> knownStoreItems_ = Text(PerPlayer("tw:t:show_stored_store"));

    /// <summary>Names of the sections that the player was told of.</summary>
    public static string ToldStoreSections { get => toldStoreSections_.Value; set => toldStoreSections_.Value = value; }
    private static readonly CacheValue<string> toldStoreSections_ = Text(PerPlayer("tw:t:store_news"));
}
