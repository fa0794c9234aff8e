namespace Duzu;

public static partial class SettingSwitches
{
    /// <summary>Who has allowed it can take that back, and is asked anew before the next talk.</summary>
    public static readonly SettingSwitch Microphone = new()
    {
        Name = "microphone", Picture = "Art/mic", Token = "MICROPHONE_SETTINGS", IsThere = () => DuzuCache.MicrophoneAllowed, IsOn = () => DuzuCache.MicrophoneAllowed,
        Set = on =>
        {
            DuzuCache.MicrophoneAllowed = on;
            if (!on && OnGameAVManager.Instance.IsMicrophoneOpen) OnGameAVManager.Instance.OnMicrophonePressed();
            return Task.CompletedTask;
        },
    };
}
