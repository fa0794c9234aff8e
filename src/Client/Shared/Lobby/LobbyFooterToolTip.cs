namespace Duzu;

/// <summary>A bubble at a place of the lobby's bar, for as long as there is a reason for it: the <see cref="LobbyEntry.ToolTip"/> of an entry.</summary>
public abstract class LobbyFooterToolTip : Component
{
    /// <summary>Looks whether there is still a reason for the bubble; called when the player is back in the lobby.</summary>
    public abstract void OnRefreshState();
}
