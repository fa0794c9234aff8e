namespace Duzu.Backend.Games;

/// <summary>What players can buy for their rolls: Content/powerUps.json.</summary>
public sealed class PowerUpSettings
{
    /// <summary>The prices in cash of the first, the second ... power-up of a game. After the last there are no more.</summary>
    public required int[] Prices;
    /// <summary>The levels from which players have power-ups, by their ids. Two dice have a number each.</summary>
    public required Dictionary<string, int> Levels;
    /// <summary>How often in a game players are told that one would help, unless they have used any.</summary>
    public required int Hints;
    /// <summary>The number of games in which the first hint becomes a lesson.</summary>
    public required int Lessons;
    /// <summary>The number of games of which one brings a power-up more, for nothing.</summary>
    public required int GiftEvery;
    public required int RerollLevel;
    /// <summary>Seconds until the lobby tells of them once more; 0 for never.</summary>
    public long RerollPopupCooldown;
    /// <summary>How long a roll can be taken back, in milliseconds.</summary>
    public required long RerollTime;
}
