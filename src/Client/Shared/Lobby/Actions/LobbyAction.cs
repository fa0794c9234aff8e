namespace Duzu;

/// <summary>Something that other features want done to the lobby. In the other scenes it does nothing.</summary>
public abstract class LobbyAction : AbstractAction
{
    /// <summary>Whether the lobby shows nothing by itself any more, and what that has brought has been seen: for what waits until it can be seen.</summary>
    public static bool IsLobbyFree() => LobbyTurn.IsNothingOpen && !LobbyTurn.IsAnyDue;

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (PersistentLobbyComponent.Exists()) Start(PersistentLobbyComponent.GetLobbyComponent(), PersistentLobbyComponent.GetLobbyHudComponent());
        OnComplete();
    }

    protected abstract void Start(LobbyComponent lobby, LobbyHudComponent hud);
}
