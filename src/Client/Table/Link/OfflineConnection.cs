/*
 * Passes messages by direct call to LocalGameServer, which knows the line by this object from
 * ConnectWs until Close.
 */
namespace Duzu;

/// <summary>The line to the game server on this device: no socket, the same protocol.</summary>
public sealed class OfflineConnection : Connection
{
    public static OfflineConnection Create(string url) => Create<OfflineConnection>(url);

    public override void ConnectWs()
    {
        // Must precede the open callback, because the server drops messages from a line it hasn't
        // registered.
        LocalGameServer.Instance.OnConnectionCreated(this, OfflineOnMessage);
        wsReady_ = true;
        OfflineOnOpen();
    }

    private void OfflineOnOpen() => Queue(() => openListener_(this));
    private void OfflineOnMessage(string text) => Queue(() => messageListener_(this, text));

    public override void SendMessage(string text) => LocalGameServer.Instance.OnClientMessage(this, text);

    public override bool IsReadyState() => wsReady_;

    public override void Close()
    {
        wsReady_ = false;
        // The server forgets the line before it removes the player, so what the room says about
        // the leaving isn't delivered here.
        LocalGameServer.Instance.CloseConnection(this);
        base.Close();
    }
}
