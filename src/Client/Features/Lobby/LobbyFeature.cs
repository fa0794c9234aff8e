/*
 * Supplies the scheduler of automatic popups, and runs ActionOnPlayerLoaded one frame after the
 * player changes.
 */
namespace Duzu;

public sealed class LobbyFeature : Feature
{
    public override IEnumerable<object> Rows => [new AutoShow(popups => new LobbyAutoShowScheduler(popups))];

    public override void OnPlayerChanged() => ActionController.Instance.RunActionInNextFrame(ActionOnPlayerLoaded.Create());
}
