namespace Duzu;

/// <summary>What the server tells a player of this feature.</summary>
public sealed class ExampleInfo
{
    public bool isCollected;
}
