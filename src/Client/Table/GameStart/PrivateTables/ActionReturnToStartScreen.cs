namespace Duzu;

/// <summary>A newcomer leaves a friend's table, and is where they have come from.</summary>
public sealed class ActionReturnToStartScreen : LobbyAction
{
    private bool withFriends_;

    /// <param name="withFriends">With the ways to play with friends.</param>
    public static void Leave(bool withFriends)
    {
        GameController.Instance.ManualUserLeaveGame();
        ActionController.Instance.RunActionOnCondition(new ActionReturnToStartScreen { withFriends_ = withFriends }, IsLobbyFree);
    }

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        ActionShowPopup.Create(POPUPS.FTUE_V3_START_SCREEN).RunAction();
        if (withFriends_) ActionShowPopup.Create(POPUPS.FTUE_V3_PRIVATE_JOIN).RunAction();
    }
}
