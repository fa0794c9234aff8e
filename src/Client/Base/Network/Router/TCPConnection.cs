/*
 * Carries text messages over a TcpTextClient and turns the client's events into calls of the
 * connection's listeners. Create keeps the address, and ConnectWs makes the client, hooks up its
 * events and starts the timer for GiveUp. Until ConnectWs has run there is no client: SendMessage
 * drops its text and IsReadyState is false.
 */
namespace Duzu;

/// <summary>A connection over plain TCP.</summary>
public sealed class TCPConnection : Connection
{
    private const int CONNECT_TIMEOUT_MS = 5000;
    private TcpTextClient? client_;

    public static TCPConnection Create(string url, int port)
    {
        var connection = Create<TCPConnection>(url);
        connection.port_ = port;
        return connection;
    }

    public override void ConnectWs()
    {
        client_ = new(url_, port_, (byte)RouterText.EndMessageCode, Queue);
        client_.Opened += () =>
        {
            // Otherwise GiveUp would still run 5000 / 1000 = 5 seconds after the start and dispose
            // a client that is open.
            Cancel(nameof(GiveUp));
            wsReady_ = true;
            openListener_(this);
        };
        client_.Received += text =>
        {
            if (text == RouterText.EndConnectionCode) closeListener_(this, "");
            else messageListener_(this, text);
        };
        client_.Failed += error =>
        {
            // Only a router that hangs up may have refused the player.
            if (wsReady_) closeListener_(this, error);
            else FailConnect();
        };
        client_.Closed += () => closeListener_(this, "");
        client_.Connect();
        Schedule(GiveUp, CONNECT_TIMEOUT_MS / 1000f);
    }

    private void GiveUp()
    {
        client_!.Dispose();
        FailConnect();
    }

    private void FailConnect() => errorListener_(this, "Failed to connect!");

    /// <summary>The address of the router's machine; empty until it has answered.</summary>
    public string ConnectAddress => client_?.ConnectAddress ?? "";

    public override void SendMessage(string text) => client_?.Send(text);
    public override bool IsReadyState() => client_ is { IsOpen: true };

    protected override void OnDestroyed()
    {
        if (!IsReadyState()) client_?.Dispose();
        else
        {
            // The code has to go out before Close; a client that isn't open can't send it and is
            // only disposed.
            client_!.Send(RouterText.EndConnectionCode);
            client_.Close();
        }
    }
}
