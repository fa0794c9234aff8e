namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool LobbyButtons = Login.Add(_ =>
        ActionController.Instance.RunActionOnCondition(ActionRearrangeLobbyButton.Create(), SceneController.Instance.IsLobbyLoaded));
}
