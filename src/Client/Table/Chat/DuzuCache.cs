namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player reads and writes at tables. Ready-made lines and emojis are always there. Earlier versions had another key for it.</summary>
    public static bool ChatEnabled { get => chatEnabled_.Value; set => chatEnabled_.Value = value; }
    private static readonly CacheValue<bool> chatEnabled_ = Flag("tw:t:user_configuration_chat", Store.GetBoolFromCache("tw:t:user_chat", true), When.Changed);

    /// <summary>The player gives gifts at tables.</summary>
    public static bool GiftEnabled { get => giftEnabled_.Value; set => giftEnabled_.Value = value; }
    private static readonly CacheValue<bool> giftEnabled_ = Flag("tw:t:user_configuration_gift", true, When.Changed);
}
