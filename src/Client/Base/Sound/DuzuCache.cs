/*
 * Holds the player's two sound switches as cached flags. SoundManager reads both when it starts
 * and after the output is reset, and sets its mixer groups to 0 or -80 decibels accordingly.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether music is on.</summary>
    public static bool MusicEnabled { get => musicEnabled_.Value; set => musicEnabled_.Value = value; }
    private static readonly CacheValue<bool> musicEnabled_ = Flag("tw:t:user_configuration_music", true, When.Changed);

    /// <summary>Whether sound effects are on.</summary>
    public static bool SfxEnabled { get => sfxEnabled_.Value; set => sfxEnabled_.Value = value; }
    private static readonly CacheValue<bool> sfxEnabled_ = Flag("tw:t:user_configuration_sound", true, When.Changed);
}
