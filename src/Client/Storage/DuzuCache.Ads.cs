namespace Duzu;

/// <summary>Advertising, as the server allows it.</summary>
public static partial class DuzuCache
{
    /// <summary>Open statistics blocked.</summary>
    public static bool blockOpenStats { get => blockOpenStats_.Value; set => blockOpenStats_.Value = value; }
    private static readonly CacheValue<bool> blockOpenStats_ = Flag("tw:t:blockOpenStats");

    /// <summary>Counter statistics blocked.</summary>
    public static bool blockCountStats { get => blockCountStats_.Value; set => blockCountStats_.Value = value; }
    private static readonly CacheValue<bool> blockCountStats_ = Flag("tw:t:blockCountStats");
}
