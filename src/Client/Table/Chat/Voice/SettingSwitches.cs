namespace Duzu;

public static partial class SettingSwitches
{
    /// <summary>Who was asked can change their mind; who has taken it back is asked anew before the next talk.</summary>
    public static readonly SettingSwitch Microphone = new()
    {
        Name = "microphone", Picture = "Art/mic", Token = "MICROPHONE_SETTINGS", IsThere = () => RuntimePermissionController.GetPermissionStatus(RuntimePermission.MICRO_PHONE) != RuntimePermissionStatus.NOT_ASKED, IsOn = () => RuntimePermissionController.GetPermissionStatus(RuntimePermission.MICRO_PHONE) == RuntimePermissionStatus.GRANTED,
        Set = on =>
        {
            RuntimePermissionController.SetPermission(RuntimePermission.MICRO_PHONE, on);
            if (!on && OnGameAVManager.Instance.IsMicrophoneOpen) OnGameAVManager.Instance.OnMicrophonePressed();
            return Task.CompletedTask;
        },
    };
}
