namespace Duzu;

/// <summary>A game pays no more than its stakes, and says why.</summary>
public sealed class StakesNote
{
    public const string FeatureKey = "stakes";

    /// <summary>The name of a text.</summary>
    public string text = "";
}
