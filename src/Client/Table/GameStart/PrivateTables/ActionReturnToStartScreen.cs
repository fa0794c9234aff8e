using System.Collections;

namespace Duzu;

/// <summary>Who has left a table before their first game was over is back at the ways into one: they stand where others have the lobby.</summary>
public sealed class ActionReturnToStartScreen : AbstractAction
{
    private bool withFriends_;

    /// <param name="withFriends">With the ways to play with friends.</param>
    public static ActionReturnToStartScreen Create(bool withFriends) => new() { withFriends_ = withFriends };

    /// <summary>A newcomer leaves a friend's table.</summary>
    public static void Leave(bool withFriends)
    {
        var leadsBack = StartScreen.Current != null;
        GameController.Instance.LeaveTable(goToLobby: !leadsBack);
        if (leadsBack) Create(withFriends).RunAction();
    }

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (SceneController.Instance.IsSwitching) ApplicationController.Instance.StartRoutine(ShowAfterSwitch());
        else Show();
    }

    /// <summary>The end of a switch clears away what opens meanwhile.</summary>
    private IEnumerator ShowAfterSwitch()
    {
        yield return Wait.Until(() => !SceneController.Instance.IsSwitching);
        Show();
    }

    private void Show()
    {
        PopupController.Instance.HideAllActivePopups();
        SceneController.Instance.UnloadCurrentScene();
        if (StartScreen.Current is { } screen)
        {
            ActionShowPopup.Create(screen.Popup).RunAction();
            if (withFriends_) ActionShowPopup.Create(screen.WithFriends).RunAction();
            SceneController.Instance.RunQueuedActions(SceneController.LOBBY_SCENE_NAME);
        }
        OnComplete();
    }
}
