namespace Duzu;

/// <summary>How long the server lets a game fall silent before the client reconnects. 0 switches a check off.</summary>
public sealed class ReconnectionUSControlledParams
{
    /// <summary>Seconds to wait after the player's own move, and after an opponent's time ran out.</summary>
    public float reconnectDelayAfterPlayerAction, reconnectDelayAfterOppoenntTimer;
    /// <summary>Above 0: the player sees that the check has fired.</summary>
    public int uxOnPlayerActionTimeout, uxOnOpponentTimeout;

    public void Deserialise(JSONNode node)
    {
        reconnectDelayAfterPlayerAction = node["rd_self_a"].Float;
        reconnectDelayAfterOppoenntTimer = node["rd_opp_t"].Float;
        uxOnPlayerActionTimeout = node["rux_self_a"].Int;
        uxOnOpponentTimeout = node["rux_opp_t"].Int;
    }
}
