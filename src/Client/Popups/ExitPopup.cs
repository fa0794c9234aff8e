namespace Duzu;

/// <summary>Asks before the game is closed.</summary>
public class ExitPopup : PopupBase
{
    private void OnLeave()
    {
        SoundManager.Instance.StopAllSounds();
        SceneController.Instance.QuitApplication();
    }
}
