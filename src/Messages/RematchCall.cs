namespace Duzu;

/// <summary>Somebody would like to play again with a player who has gone to the lobby meanwhile.</summary>
[RouterMessage("RM", "CALL")]
public sealed class RematchCall
{
    public string room = "", name = "";
    public int avatar, rule, type;
    public long bet;
    /// <summary>For so long the place is kept.</summary>
    public int seconds;
}
