namespace Duzu;

public enum RuntimePermission { MICRO_PHONE }

public enum RuntimePermissionStatus { NOT_ASKED = 1, GRANTED, DENIED }

/// <summary>
/// What of the machine the player lets the game use. A desktop has no question of its own for it: whoever needs something explains it,
/// and the settings can take it back.
/// </summary>
public static class RuntimePermissionController
{
    private static string Marker(RuntimePermission permission) => $"PERMISSION_{permission}";

    public static RuntimePermissionStatus GetPermissionStatus(RuntimePermission permission) =>
        DuzuCache.MicrophoneAllowed ? RuntimePermissionStatus.GRANTED
            : DuzuCacheReaderWriter.Instance.GetIntFromCache(Marker(permission)) < 1 ? RuntimePermissionStatus.NOT_ASKED : RuntimePermissionStatus.DENIED;

    /// <summary>Keeps the player's answer.</summary>
    public static void SetPermission(RuntimePermission permission, bool isGranted)
    {
        DuzuCacheReaderWriter.Instance.SaveIntToCache(Marker(permission), 1);
        DuzuCache.MicrophoneAllowed = isGranted;
    }
}

public static partial class DuzuCache
{
    /// <summary>The player has said that the game may use the microphone.</summary>
    internal static bool MicrophoneAllowed { get => microphoneAllowed_.Value; set => microphoneAllowed_.Value = value; }
    private static readonly CacheValue<bool> microphoneAllowed_ = Flag("tw:t:microphoneAllowed");
}
