using System.Security.Authentication;

namespace Duzu;

/// <summary>The connection for secure addresses; the ones without a socket derive from it.</summary>
public class SharpConnection : WebSocketConnection
{
    public static SharpConnection Create(string url) => Create<SharpConnection>(url);

    protected override WebSocketClient MakeSocket() => new(url_, tls: url_.Contains("wss") ? SslProtocols.Tls12 : SslProtocols.None, post: Queue);

    protected override string CloseText(int status, string reason) => $"{status} {reason}";
}
