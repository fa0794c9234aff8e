namespace Duzu;

/// <summary>The player's profile.</summary>
public static partial class DuzuCache
{
    /// <summary>The phone number may be sent.</summary>
    public static bool IsEligibleToSendPhoneNumber { get => isEligibleToSendPhoneNumber_.Value; set => isEligibleToSendPhoneNumber_.Value = value; }
    private static readonly CacheValue<bool> isEligibleToSendPhoneNumber_ = Flag("tw:t:isEligibleToSendPhoneNumber");

    /// <summary>The phone number was sent.</summary>
    public static bool HasSubmittedPhoneNumber { get => hasSubmittedPhoneNumber_.Value; set => hasSubmittedPhoneNumber_.Value = value; }
    private static readonly CacheValue<bool> hasSubmittedPhoneNumber_ = Flag("tw:t:hasSubmittedPhoneNumber");

    /// <summary>Time (seconds) of the last profile-picture deletion.</summary>
    public static int ProfilePicDelTime { get => profilePicDelTime_.Value; set => profilePicDelTime_.Value = value; }
    private static readonly CacheValue<int> profilePicDelTime_ = Number("tw:t:profilePicDelTime");

    /// <summary>The profile highlight was shown.</summary>
    public static bool ShownProfileMetaHighlight { get => shownProfileMetaHighlight_.Value; set => shownProfileMetaHighlight_.Value = value; }
    private static readonly CacheValue<bool> shownProfileMetaHighlight_ = Flag(PerPlayer("tw:t:shownProfileMetaHighlight_"));

    /// <summary>The custom-profile notice was seen.</summary>
    public static bool CustomProfileNotifSeen { get => customProfileNotifSeen_.Value; set => customProfileNotifSeen_.Value = value; }
    private static readonly CacheValue<bool> customProfileNotifSeen_ = Flag(PerPlayer("tw:t:customProfileNotifSeen"));

    /// <summary>The profile ad reward's expiry must be checked.</summary>
    public static bool ShouldCheckProfileAdExpiry { get => shouldCheckProfileAdExpiry_.Value; set => shouldCheckProfileAdExpiry_.Value = value; }
    private static readonly CacheValue<bool> shouldCheckProfileAdExpiry_ = Flag(PerPlayer("tw:t:checkProfileAdExpiry"));
}
