namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the player was told that coins were seized from them.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag(PerPlayer("tw:t:isCoinSeizePopupShown", wasShared: true));

    /// <summary>When a guest was asked what they would like to be called, in milliseconds; empty or "0" until then.</summary>
    public static string GetGuestNameChangePopupLastShown(string pid) =>
        Store.GetStringFromCache(GuestNameKey(pid), Store.GetBoolFromCache(GuestNameKey(pid)) ? "1" : "");
    public static void SetGuestNameChangePopupLastShown(string pid, string value) => Store.SaveStringToCache(GuestNameKey(pid), value);
    private static string GuestNameKey(string pid) => getPidBasedKey(CacheKeys.GUEST_NAME_CHANGE_POPUP_LAST_SHOWN, pid);

    /// <summary>Whether the player has opened the popup in which name and picture can be changed.</summary>
    public static bool CustomProfileNotifSeen { get => customProfileNotifSeen_.Value; set => customProfileNotifSeen_.Value = value; }
    private static readonly CacheValue<bool> customProfileNotifSeen_ = Flag(PerPlayer("tw:t:customProfileNotifSeen"));

    /// <summary>Whether the player has got a picture for a clip, and is to be told when its time is over.</summary>
    public static bool ShouldCheckProfileAdExpiry { get => shouldCheckProfileAdExpiry_.Value; set => shouldCheckProfileAdExpiry_.Value = value; }
    private static readonly CacheValue<bool> shouldCheckProfileAdExpiry_ = Flag(PerPlayer("tw:t:checkProfileAdExpiry"));

    /// <summary>Whether the player has seen that profiles tell of games won in a row.</summary>
    public static bool ShownProfileMetaHighlight { get => shownProfileMetaHighlight_.Value; set => shownProfileMetaHighlight_.Value = value; }
    private static readonly CacheValue<bool> shownProfileMetaHighlight_ = Flag(PerPlayer("tw:t:shownProfileMetaHighlight_"))
        .OnceUnder(PerPlayer("tw:t:shownProfileMetaHighlight"));

    /// <summary>When the pictures of players were last thrown away, in seconds.</summary>
    public static long ProfilePicDelTime { get => profilePicDelTime_.Value; set => profilePicDelTime_.Value = (int)value; }
    private static readonly CacheValue<int> profilePicDelTime_ = NumberOnceText("tw:t:profilePicDelTime");
    /// <summary>Whether the players' pictures on the disk may be deleted, as they are once a week.</summary>
    public static bool CanDeleteProfilePics() => Utils.SecondsNow() - ProfilePicDelTime > 7 * TIME_IN_SECONDS.DAY;

    /// <summary>How many seized coins the player was last told of.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal(PerPlayer("tw:t:currentSeizedCoins", wasShared: true));

    /// <summary>The version for which the pictures on the disk were last thrown away.</summary>
    public static string GetProfilePicInvalidateVersion() => Store.GetStringFromCache(PROFILE_PIC_INVALIDATE_VERSION_CACHE_KEY);
    public static void SaveProfilePicInvalidateVersion(string version) => Store.SaveStringToCache(PROFILE_PIC_INVALIDATE_VERSION_CACHE_KEY, version);
    private const string PROFILE_PIC_INVALIDATE_VERSION_CACHE_KEY = "tw:t:profilePicInvalidateVersion";
}
