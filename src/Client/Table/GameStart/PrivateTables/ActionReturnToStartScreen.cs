using System.Collections;

namespace Duzu;

/// <summary>Leads a newcomer who has left a table before their first game was over back to the start screen, which they have in place of the lobby.</summary>
public sealed class ActionReturnToStartScreen : AbstractAction
{
    private bool withFriends_;

    /// <param name="withFriends">Whether the ways to play with friends are shown.</param>
    public static ActionReturnToStartScreen Create(bool withFriends) => new() { withFriends_ = withFriends };

    /// <summary>Leaves the table for the start screen or, without one, for the lobby.</summary>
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

    /// <summary>Shows the start screen after the present switch of scenes, whose end closes everything that opens meanwhile.</summary>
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
