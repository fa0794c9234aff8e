namespace Duzu;

/// <summary>The prizes that the player has read when they ask for a table, as multiples of the bet.</summary>
public sealed class ReadPrize
{
    public const string FeatureKey = "prize";

    public double? first, second;
}
