namespace Duzu;

/// <summary>What the player has read that the game wins when they ask for a table, as multiples of the bet.</summary>
public sealed class ReadPrize
{
    public const string FeatureKey = "prize";

    public double? first, second;
}
