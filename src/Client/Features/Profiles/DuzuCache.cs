namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The coin-seize popup was shown.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag("tw:t:isCoinSeizePopupShown");

    /// <summary>When a guest was asked what they would like to be called, in milliseconds; empty or "0" until then.</summary>
    public static string GuestNameChangePopupLastShown { get => guestNameChangePopupLastShown_.Value; set => guestNameChangePopupLastShown_.Value = value; }
    private static readonly CacheValue<string> guestNameChangePopupLastShown_ = Text(PerPlayer("tw:t:guestNameChangePopupLastShown_"));

    /// <summary>The same, from before the time was kept.</summary>
    public static bool GuestNameAsked => guestNameAsked_.Value;
    private static readonly CacheValue<bool> guestNameAsked_ = Flag(PerPlayer("tw:t:guestNameChangePopupLastShown_"));

    /// <summary>The player has been to where name and picture can be changed.</summary>
    public static bool CustomProfileNotifSeen { get => customProfileNotifSeen_.Value; set => customProfileNotifSeen_.Value = value; }
    private static readonly CacheValue<bool> customProfileNotifSeen_ = Flag(PerPlayer("tw:t:customProfileNotifSeen"));

    /// <summary>The player has seen that profiles tell of games won in a row.</summary>
    public static bool ShownProfileMetaHighlight { get => shownProfileMetaHighlight_.Value; set => shownProfileMetaHighlight_.Value = value; }
    private static readonly CacheValue<bool> shownProfileMetaHighlight_ = Flag(PerPlayer("tw:t:shownProfileMetaHighlight"));

    /// <summary>When the pictures of players were last thrown away, in seconds.</summary>
    public static long ProfilePicDelTime { get => profilePicDelTime_.Value; set => profilePicDelTime_.Value = value; }
    private static readonly CacheValue<long> profilePicDelTime_ = Long("tw:t:profilePicDelTime");

    /// <summary>Coins seized from a penalised player.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal("tw:t:currentSeizedCoins");

    /// <summary>For which the pictures on the disk were last thrown away.</summary>
    public static string ProfilePicInvalidateVersion { get => profilePicInvalidateVersion_.Value; set => profilePicInvalidateVersion_.Value = value; }
    private static readonly CacheValue<string> profilePicInvalidateVersion_ = Text("tw:t:profilePicInvalidateVersion");
}
