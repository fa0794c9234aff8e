/*
 * Adds a hand-over step to the login that runs the lobby-button rearrangement with the lobby's
 * loaded state as its condition.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool LobbyButtons = HandOver.Add(HandOverStep.LobbyButtons, _ =>
        ActionController.Instance.RunActionOnCondition(ActionRearrangeLobbyButton.Create(), SceneController.Instance.IsLobbyLoaded));
}
