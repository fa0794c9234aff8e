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

    /// <summary>Current lobby theme.</summary>
    public static string CurrentTheme { get => currentTheme_.Value; set => currentTheme_.Value = value; }
    private static readonly CacheValue<string> currentTheme_ = Text("duzu:theme", when: When.Changed);

    /// <summary>Where the player last had the window; null before the first time.</summary>
    public static WindowPlace? WindowPlace { get => windowPlace_.Value; set => windowPlace_.Value = value; }
    private static readonly CacheValue<WindowPlace?> windowPlace_ = Record<WindowPlace>("duzu:window");
}
