namespace Duzu;

/// <summary>A game that the server has ready for new players.</summary>
public sealed class FirstGame
{
    public int gameRule, gameType;
    public long betAmount;
}
