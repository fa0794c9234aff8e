/*
 * Counts the leave, runs the SDK's closing work and stops the sounds before it quits the
 * application.
 */
namespace Duzu;

/// <summary>Asks before the game is closed.</summary>
public class ExitPopup : PopupBase
{
    private void OnLeave()
    {
        TW.StatsController.CountV2("button", 1, "leave_game", "lobby");
        Log.Guard(TW.TWSDK.HandleAppkillAndBackgroundEvents);
        SoundManager.Instance.StopAllSounds();
        SceneController.Instance.QuitApplication();
    }
}
