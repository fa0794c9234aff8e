namespace Duzu;

/// <summary>What the lobby offers to steps. Its object is tagged "lobbyComponentHolder".</summary>
public partial class LobbyComponentHolder : Component;
