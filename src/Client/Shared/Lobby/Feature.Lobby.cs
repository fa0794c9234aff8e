namespace Duzu;

public abstract partial class Feature
{
    /// <summary>The lobby stands.</summary>
    public virtual void OnLobbyLoaded() { }
    /// <summary>The lobby stands, and the player's record is there. It comes again with every record.</summary>
    public virtual void OnLobby(LobbyComponent lobby) { }
    /// <summary>Whether an old picture on the device is still in use: the clean-up leaves it alone.</summary>
    public virtual bool Shows(string file) => false;
}
