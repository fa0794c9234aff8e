/*
 * Shows over a game how its connection stands. ComponentHolder makes the layer when it's first
 * needed and passes each state on; Show then sets both objects from that state alone, so at most
 * one is seen.
 */
namespace Duzu;

/// <summary>Over a game whose server isn't heard: the banner, or only a small sign.</summary>
public sealed class ReconnectionLayer : Component
{
    [Bound] private SceneObject banner = null!;
    [Bound] private SceneObject noInternetIcon = null!;

    public void Show(ReconnectionUIState state)
    {
        banner.SetActive(state is ReconnectionUIState.RECONNECTION_BANNER or ReconnectionUIState.RECONNECTION_POPUP);
        noInternetIcon.SetActive(state == ReconnectionUIState.NO_INTERNET_ICON_UI);
    }
}

public partial class ComponentHolder
{
    private ReconnectionLayer? reconnection_;

    public void ShowReconnection(ReconnectionUIState state)
    {
        // NONE needn't build a layer that has nothing to hide. Once there is one, NONE must reach
        // it to switch both objects off.
        if (reconnection_ == null && state == ReconnectionUIState.NONE) return;
        reconnection_ ??= Views.Create<ReconnectionLayer>("Game/Reconnection", Object);
        reconnection_.Show(state);
    }
}
