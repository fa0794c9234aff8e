namespace Duzu.Backend.Games;

/// <summary>What players can buy for their rolls: Content/powerUps.json.</summary>
public sealed class PowerUpSettings
{
    /// <summary>Cash for the first, the second ... of a game. After the last there are no more.</summary>
    public required int[] Prices;
    /// <summary>By power-up, the level from which players have it. Two dice have a number each.</summary>
    public required Dictionary<string, int> Levels;
    /// <summary>How often in a game players are told that one would help, unless they have used any.</summary>
    public required int Hints;
    /// <summary>In so many games the first hint becomes a lesson.</summary>
    public required int Lessons;
    /// <summary>In every so many games players have one more, for nothing.</summary>
    public required int GiftEvery;
    public required int RerollLevel;
    /// <summary>Seconds until the lobby tells of them once more; 0 for never.</summary>
    public long RerollPopupCooldown;
    /// <summary>How long a roll can be taken back, in milliseconds.</summary>
    public required long RerollTime;
}
