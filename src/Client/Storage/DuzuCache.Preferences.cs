namespace Duzu;

/// <summary>What the player chose in the settings.</summary>
public static partial class DuzuCache
{
    /// <summary>NONE until one is chosen.</summary>
    public static Languages Language { get => language_.Value; set => language_.Value = value; }
    private static readonly CacheValue<Languages> language_ = Choice<Languages>("tw:t:user_configuration_locale", when: When.Changed);

    /// <summary>Music on.</summary>
    public static bool MusicEnabled { get => musicEnabled_.Value; set => musicEnabled_.Value = value; }
    private static readonly CacheValue<bool> musicEnabled_ = Flag("tw:t:user_configuration_music", true, When.Changed);

    /// <summary>Sound effects on.</summary>
    public static bool SfxEnabled { get => sfxEnabled_.Value; set => sfxEnabled_.Value = value; }
    private static readonly CacheValue<bool> sfxEnabled_ = Flag("tw:t:user_configuration_sound", true, When.Changed);

    /// <summary>Notifications on.</summary>
    public static bool NotificationEnabled { get => notificationEnabled_.Value; set => notificationEnabled_.Value = value; }
    private static readonly CacheValue<bool> notificationEnabled_ = Flag("tw:t:user_notifications", true, When.Changed);

    /// <summary>Vibration on.</summary>
    public static bool VibrationEnabled { get => vibrationEnabled_.Value; set => vibrationEnabled_.Value = value; }
    private static readonly CacheValue<bool> vibrationEnabled_ = Flag("tw:t:user_configuration_vibration", true, When.Changed);

    /// <summary>In-game chat on.</summary>
    public static bool ChatEnabled { get => chatEnabled_.Value; set => chatEnabled_.Value = value; }
    private static readonly CacheValue<bool> chatEnabled_ = Flag("tw:t:user_configuration_chat", true, When.Changed);

    /// <summary>Piggy bank shown.</summary>
    public static bool PiggyEnabled { get => piggyEnabled_.Value; set => piggyEnabled_.Value = value; }
    private static readonly CacheValue<bool> piggyEnabled_ = Flag("tw:t:user_configuration_piggy", true, When.Changed);

    /// <summary>Gifts accepted.</summary>
    public static bool GiftEnabled { get => giftEnabled_.Value; set => giftEnabled_.Value = value; }
    private static readonly CacheValue<bool> giftEnabled_ = Flag("tw:t:user_configuration_gift", true, When.Changed);

    /// <summary>The privacy notice was accepted.</summary>
    public static bool PrivacyPolicyShown { get => privacyPolicyShown_.Value; set => privacyPolicyShown_.Value = value; }
    private static readonly CacheValue<bool> privacyPolicyShown_ = Flag("tw:t:privacyPolicyShown", when: When.Changed);

    /// <summary>Name of the chosen application icon.</summary>
    public static string AppIconName { get => appIconName_.Value; set => appIconName_.Value = value; }
    private static readonly CacheValue<string> appIconName_ = Text("duzu:icon:appIconName", "default", When.Changed);

    /// <summary>Current lobby theme.</summary>
    public static string CurrentTheme { get => currentTheme_.Value; set => currentTheme_.Value = value; }
    private static readonly CacheValue<string> currentTheme_ = Text("duzu:theme", when: When.Changed);

    /// <summary>Where the player last had the window; null before the first time.</summary>
    public static WindowPlace? WindowPlace { get => windowPlace_.Value; set => windowPlace_.Value = value; }
    private static readonly CacheValue<WindowPlace?> windowPlace_ = Record<WindowPlace>("duzu:window");
}
