namespace Duzu;

/// <summary>When players are asked what they think of the game: 2 after a game won, 0 never.</summary>
public sealed class RateUsConfig
{
    public int placement { get; set; }
}
