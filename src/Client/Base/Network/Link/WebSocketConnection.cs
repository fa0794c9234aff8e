namespace Duzu;

/// <summary>A connection over a WebSocket.</summary>
public abstract class WebSocketConnection : Connection
{
    protected WebSocketClient? Ws;

    protected abstract WebSocketClient MakeSocket();
    /// <summary>The reason that listeners are told when the line was closed.</summary>
    protected abstract string CloseText(int status, string reason);

    public override void ConnectWs()
    {
        Ws?.Dispose();
        wsConnecting_ = true;
        wsReady_ = false;
        try { Ws = MakeSocket(); }
        catch (UriFormatException exception)
        {
            Ws = null;
            Queue(() => Lose(exception.Message, exception.Message));
            return;
        }
        Ws.Opened += () =>
        {
            (wsConnecting_, wsReady_) = (false, true);
            openListener_(this);
        };
        Ws.Received += text => messageListener_(this, text);
        Ws.Failed += error => Lose(error, error);
        Ws.Closed += (status, reason) => Lose(null, CloseText(status, reason));
        Ws.Connect();
    }

    /// <summary>Tells the listeners that the line is lost. A failure is told as a close, too: recovery starts from that.</summary>
    protected void Lose(string? error, string reason)
    {
        Ws?.Dispose();
        Ws = null;
        wsConnecting_ = wsReady_ = false;
        if (error != null) errorListener_(this, error);
        closeListener_(this, reason);
    }

    public override void SendMessage(string text) => Ws?.Send(text);

    public override bool IsReadyState() => Ws is { IsOpen: true };

    protected override void OnDestroyed()
    {
        if (IsReadyState()) Ws!.Close();
        else Ws?.Dispose();
        Ws = null;
        wsConnecting_ = wsReady_ = false;
    }
}
