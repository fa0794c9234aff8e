namespace Duzu;

/// <summary>What the daily bonus brings.</summary>
public sealed class DailyBonusMeta
{
    public long coins, gems;
}
