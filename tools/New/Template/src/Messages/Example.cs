namespace Duzu;

/// <summary>What a player is told of it.</summary>
public sealed class ExampleInfo
{
    public bool isCollected;
}
