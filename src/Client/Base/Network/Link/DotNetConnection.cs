using System.Security.Authentication;

namespace Duzu;

/// <summary>The connection for plain addresses. It doesn't wait long for a server that doesn't pick up.</summary>
public sealed class DotNetConnection : WebSocketConnection
{
    private const string Subprotocol = "nodejs1";
    private const string TimeoutReason = "Error: Custom Self Timeout";

    public static DotNetConnection Create(string url) => Create<DotNetConnection>(url);

    private static float Timeout => ExperimentController.Variant(ExperimentNames.DUZU_POPUP_FLOW_CHANGE) switch
    {
        2 => 3.5f,
        3 => 4,
        4 => 4.5f,
        _ => 2.5f,
    };

    protected override WebSocketClient MakeSocket() => new(url_, Subprotocol, SslProtocols.Tls12, Queue);

    protected override string CloseText(int status, string reason) => "closed_socket_";

    public override void ConnectWs()
    {
        TWLogger.Log("creating ws connection");
        Cancel(nameof(CheckTimeout));
        base.ConnectWs();
        // A server takes as long to pick up when the game runs fast.
        Schedule(CheckTimeout, Timeout * Clock.Pace);
    }

    private void CheckTimeout()
    {
        if (!wsConnecting_) return;
        TW.StatsController.CountV2("debug", 1, "game_start_error", "net_timeout", url_);
        if (ExperimentController.Variant("duzu_ws_library_timeout") > 1) Lose(null, TimeoutReason);
    }
}
