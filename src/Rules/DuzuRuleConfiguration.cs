namespace Duzu;

/// <summary>The quarter of a variant's track, as the board views measure it.</summary>
public sealed class DuzuRuleConfiguration
{
    public int QuadrantLength;
    public int QuadrantStartIdx;
}
