namespace Duzu;

/// <summary>What the lobby offers to steps. Its object is tagged "lobbyComponentHolder".</summary>
public sealed partial class LobbyComponentHolder
{
    [Bound] private LobbyHudComponent LobbyHudComponent = null!;

    public LobbyHudComponent GetLobbyHudComponent() => LobbyHudComponent;
    public LobbyComponent GetLobbyComponent() => GetComponent<LobbyComponent>()!;
}
