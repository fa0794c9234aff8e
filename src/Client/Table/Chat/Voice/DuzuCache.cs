namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The player has said that the game may use the microphone.</summary>
    public static bool MicrophoneAllowed { get => microphoneAllowed_.Value; set => microphoneAllowed_.Value = value; }
    private static readonly CacheValue<bool> microphoneAllowed_ = Flag("tw:t:microphoneAllowed");

    /// <summary>When the player was told of a friend to talk to, in seconds.</summary>
    public static long VCRNotifierLastShown { get => voiceTip_.Value; set => voiceTip_.Value = value; }
    private static readonly CacheValue<long> voiceTip_ = Long(PerPlayer("tw:vcrNotifierLastShown"));
}
