/*
 * Has the lobby buttons rearranged after a login, on condition that the lobby is loaded.
 */
namespace Duzu;

public sealed class LobbyButtonsFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => ActionController.Instance.RunActionOnCondition(ActionRearrangeLobbyButton.Create(), SceneController.Instance.IsLobbyLoaded);
}
