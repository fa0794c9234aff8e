namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player hasn't seen yet that the pig is full.</summary>
    public static bool EnableLobbyPiggyRedDot { get => enableLobbyPiggyRedDot_.Value; set => enableLobbyPiggyRedDot_.Value = value; }
    private static readonly CacheValue<bool> enableLobbyPiggyRedDot_ = Flag("tw:t:piggy_reddot", true, When.Changed);
    /// <summary>Prizes feed the pig.</summary>
    public static bool PiggyEnabled { get => piggyEnabled_.Value; set => piggyEnabled_.Value = value; }
    private static readonly CacheValue<bool> piggyEnabled_ = Flag("tw:t:user_configuration_piggy", true, When.Changed);
}
