using static Duzu.PacketConstants;

namespace Duzu.Backend.Presence;

/// <summary>One window's link to the router, whatever carries it.</summary>
/// <param name="deliver">Takes the texts for the client. It never waits.</param>
internal sealed class RouterLine(Routers routers, Action<string> deliver)
{
    /// <summary>The player at the other end, once that is proven.</summary>
    public string Pid { get; private set; } = "";
    public string Device { get; private set; } = "";
    private bool isGreeted_;
    /// <summary>Whether the client has said how the player is: friends see them as offline until then.</summary>
    public bool IsReady { get; private set; }

    public void Send<T>(string service, string uri, T payload) =>
        deliver(RouterText.Of(new WsRouterMessage<T>(service, uri, 0, Pid, payload)));

    public void Send<T>(T message) where T : notnull
    {
        var place = RouterMessageAttribute.Of(typeof(T));
        Send(place.Service, place.Uri, message);
    }

    public void Send<T>(WsRouterMessage<T> message)
    {
        message.PID = Pid;
        deliver(RouterText.Of(message));
    }

    /// <summary>Takes a text from the client. What isn't a message, or not one for this moment, changes nothing.</summary>
    /// <returns>False when the client can't prove who its player is.</returns>
    public bool Receive(string text)
    {
        var message = JSONNode.ParseOrNone(text);
        switch (message[HEADER.ROUTER_HEADER].Text, message[HEADER.URI].Text)
        {
            case (ROUTER_SERVICE.ROUTER, ROUTER_URI.JOIN) when Pid == "":
                if (!routers.Proves(message["AT"].Text, message["PID"].Text)) return false;
                (Pid, Device) = (message["PID"].Text, message[HEADER.PAYLOAD]["DU"].Text);
                routers.Join(this);
                break;
            case (ROUTER_SERVICE.STATUS, ROUTER_URI.SERVICE_CONNECT) when Pid != "":
                Send(ROUTER_SERVICE.STATUS, ROUTER_URI.SERVICE_CONNECT_ACK, new DummyPayload());
                routers.Greet(this, isNew: !isGreeted_);
                isGreeted_ = true;
                break;
            case (ROUTER_SERVICE.STATUS, ROUTER_URI.SUBMIT_STATUS) when Pid != "":
                var status = (PlayerStatus)message[HEADER.PAYLOAD]["status"].Int;
                IsReady = status != PlayerStatus.STATUS_OFFLINE;
                if (status == PlayerStatus.STAUS_LOBBY) routers.Games.OnInLobby(Pid);
                break;
            case var (service, uri) when Pid != "":
                routers.Hear(this, service, uri, message);
                break;
        }
        return true;
    }

    public void Close() => routers.Leave(this);
}
