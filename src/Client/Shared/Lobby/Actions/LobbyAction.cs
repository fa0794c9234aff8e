namespace Duzu;

/// <summary>Something that other features want done to the lobby. In the other scenes it does nothing.</summary>
public abstract class LobbyAction : AbstractAction
{
    /// <summary>Whether nothing is open over the lobby, and nothing waits to show itself there.</summary>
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
