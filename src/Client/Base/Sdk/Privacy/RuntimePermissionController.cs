namespace Duzu;

public enum RuntimePermission { MICRO_PHONE }

/// <summary>What the player has answered when asked for a permission. After a denial for good, only the settings change that.</summary>
public enum RuntimePermissionStatus { NOT_ASKED = 1, GRANTED, DENIED, DENIED_NEVER_ASK_AGAIN }

/// <summary>What the player lets the game use of the machine, such as the microphone. Whoever needs a permission explains it before asking.</summary>
public sealed class RuntimePermissionController : AbstractController<RuntimePermissionController>
{
    protected override bool BelongsToDevice => true;

    private readonly EditorPermission m_PlatformPermission = new();

    private static string Marker(RuntimePermission permission) => $"PERMISSION_{permission}";
    private static void MarkAsked(RuntimePermission permission) => DuzuCacheReaderWriter.Instance.SaveIntToCache(Marker(permission), 1);

    public RuntimePermissionStatus GetPermissionStatus(RuntimePermission permission)
    {
        var status = m_PlatformPermission.GetPermissionStatus();
        return status >= RuntimePermissionStatus.DENIED && DuzuCacheReaderWriter.Instance.GetIntFromCache(Marker(permission)) < 1
            ? RuntimePermissionStatus.NOT_ASKED
            : status;
    }

    public void AskPermission(RuntimePermission permission, Action<RuntimePermission, RuntimePermissionStatus> callback) =>
        m_PlatformPermission.AskPermission(status =>
        {
            MarkAsked(permission);
            callback(permission, status);
        });

    /// <summary>Allows or denies something by its switch in the game's own settings.</summary>
    public void SetPermission(RuntimePermission permission, bool isGranted)
    {
        MarkAsked(permission);
        m_PlatformPermission.Set(isGranted ? RuntimePermissionStatus.GRANTED : RuntimePermissionStatus.DENIED_NEVER_ASK_AGAIN);
    }

    /// <summary>Notes that the player doesn't want it now: they can be asked again.</summary>
    public void Decline(RuntimePermission permission)
    {
        MarkAsked(permission);
        m_PlatformPermission.Set(RuntimePermissionStatus.DENIED);
    }

    /// <param name="answered">Hears whether it's allowed now.</param>
    public void OpenPermissionSettings(Action<bool> answered) => m_PlatformPermission.OpenPermissionSettings(answered);
}

/// <summary>Permissions on a desktop, which asks by itself when the microphone opens. A message takes the place of a system's settings.</summary>
public sealed class EditorPermission
{
    private const string Key = "editor_perm";

    /// <summary>The player's answer. Earlier versions stored only whether the player had agreed.</summary>
    public RuntimePermissionStatus GetPermissionStatus() =>
        (RuntimePermissionStatus)DuzuCacheReaderWriter.Instance.GetIntFromCache(Key,
            (int)(DuzuCache.MicrophoneAllowed ? RuntimePermissionStatus.GRANTED : RuntimePermissionStatus.NOT_ASKED));

    public void Set(RuntimePermissionStatus status) => DuzuCacheReaderWriter.Instance.SaveIntToCache(Key, (int)status);

    /// <summary>Grants the permission: the player has just agreed to it.</summary>
    public void AskPermission(Action<RuntimePermissionStatus> callback)
    {
        Set(RuntimePermissionStatus.GRANTED);
        callback(RuntimePermissionStatus.GRANTED);
    }

    public void OpenPermissionSettings(Action<bool> answered)
    {
        void Answer(bool isGranted)
        {
            Set(isGranted ? RuntimePermissionStatus.GRANTED : RuntimePermissionStatus.DENIED);
            answered(isGranted);
        }
        ActionShowGenericPopup.Create("PERMISSION_TITLE", "PERMISSION_SETTINGS_ASK", () => Answer(true), () => Answer(false), "PERMISSION_GRANT",
            "PERMISSION_DENY", twoButtons: true, secondaryActionOnClose: true, secondaryButtonColor: PopupButtonColor.Red).RunAction();
    }
}

public static partial class DuzuCache
{
    internal static bool MicrophoneAllowed => microphoneAllowed_.Value;
    private static readonly CacheValue<bool> microphoneAllowed_ = Flag("tw:t:microphoneAllowed");
}
