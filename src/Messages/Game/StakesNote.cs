namespace Duzu;

/// <summary>A game pays no more than its stakes, or is against the computer, and says why.</summary>
public sealed class StakesNote
{
    public const string FeatureKey = "stakes";
    /// <summary>Holds for many games: once is enough.</summary>
    public const string Computer = "STAKES_COMPUTER";

    /// <summary>The name of a text.</summary>
    public string text = "";
}
