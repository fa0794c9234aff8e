namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player has said that the game may use the microphone.</summary>
    public static bool MicrophoneAllowed { get => microphoneAllowed_.Value; set => microphoneAllowed_.Value = value; }
    private static readonly CacheValue<bool> microphoneAllowed_ = Flag("tw:t:microphoneAllowed");
}
