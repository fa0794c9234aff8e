/*
 * Gives the lobby a scheduler for popups that show by themselves, and after login holds the button
 * rearrangement back until the lobby is loaded.
 */
namespace Duzu;

public sealed class LobbyFeature : Feature
{
    public override IEnumerable<object> Rows => [new AutoShow(popups => new LobbyAutoShowScheduler(popups))];

    public override void OnLogin(UserGetResponse answer) =>
        ActionController.Instance.RunActionOnCondition(ActionRearrangeLobbyButton.Create(), SceneController.Instance.IsLobbyLoaded);
    public override void OnPlayerChanged() => ActionController.Instance.RunActionInNextFrame(ActionOnPlayerLoaded.Create());
}
