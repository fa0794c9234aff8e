namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the lobby has been built.</summary>
    public virtual void OnLobbyLoaded() { }
    /// <summary>Told when the lobby has been built and the player's record is there, and again with every new record.</summary>
    public virtual void OnLobby(LobbyComponent lobby) { }
    /// <summary>Whether an old picture on the device is still in use: the clean-up leaves it alone.</summary>
    public virtual bool Shows(string file) => false;
}
