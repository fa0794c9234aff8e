namespace Duzu;

/// <summary>A connection over plain TCP.</summary>
public sealed class TCPConnection : Connection
{
    private const float ConnectTimeout = 5;
    private TcpTextClient? client_;

    public static TCPConnection Create(string url, int port)
    {
        var connection = Create<TCPConnection>(url);
        connection.port_ = port;
        return connection;
    }

    public override void ConnectWs()
    {
        client_ = new(url_, port_, (byte)RouterText.End, Queue);
        client_.Opened += () =>
        {
            Cancel(nameof(GiveUp));
            openListener_(this);
        };
        client_.Received += text =>
        {
            if (text == RouterText.Goodbye) closeListener_(this, "");
            else messageListener_(this, text);
        };
        client_.Failed += error => errorListener_(this, error);
        client_.Closed += () => closeListener_(this, "");
        client_.Connect();
        Schedule(GiveUp, ConnectTimeout);
    }

    private void GiveUp()
    {
        client_!.Dispose();
        errorListener_(this, $"Connect timed out after {ConnectTimeout * 1000}ms");
    }

    public override void SendMessage(string text) => client_?.Send(text);
    public override bool IsReadyState() => client_ is { IsOpen: true };

    protected override void OnDestroyed()
    {
        if (!IsReadyState()) client_?.Dispose();
        else
        {
            client_!.Send(RouterText.Goodbye);
            client_.Close();
        }
    }
}
