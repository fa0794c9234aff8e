namespace Duzu;

public static partial class DuzuCache
{
    private const string MutedPlayersKey = "tw:t:mutedPlayers_";

    /// <summary>The player reads and writes at tables. Ready-made lines and emojis are always there.</summary>
    public static bool ChatEnabled { get => chatEnabled_.Value; set => chatEnabled_.Value = value; }
    private static readonly CacheValue<bool> chatEnabled_ = Flag("tw:t:user_chat", true, When.Changed);

    /// <summary>The player gives gifts at tables, and sees them.</summary>
    public static bool GiftEnabled { get => giftEnabled_.Value; set => giftEnabled_.Value = value; }
    private static readonly CacheValue<bool> giftEnabled_ = Flag("tw:t:user_configuration_gift", true, When.Changed);

    /// <summary>Whom the player doesn't want to hear.</summary>
    public static List<string> MutedPlayers
    {
        get => Store.GetStringListFromCache(MutedPlayersKey + Pid) ?? [];
        set => Store.SaveStringListToCache(MutedPlayersKey + Pid, value);
    }
}
