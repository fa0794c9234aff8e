namespace Duzu;

/// <summary>How long the server lets a game fall silent before the client reconnects. 0 switches a check off.</summary>
public sealed class ReconnectionUSControlledParams
{
    /// <summary>Seconds to wait after the player's own move, and after an opponent's time ran out.</summary>
    [Key("rd_self_a")] public float reconnectDelayAfterPlayerAction;
    [Key("rd_opp_t")] public float reconnectDelayAfterOppoenntTimer;
    /// <summary>Whether the player sees that the check has fired: they do for a number above 0.</summary>
    [Key("rux_self_a")] public int uxOnPlayerActionTimeout;
    [Key("rux_opp_t")] public int uxOnOpponentTimeout;
}
