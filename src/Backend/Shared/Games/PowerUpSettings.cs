namespace Duzu.Backend.Games;

/// <summary>What players can buy for their rolls: Content/powerUps.json.</summary>
public sealed class PowerUpSettings
{
    /// <summary>The prices in cash of the first, the second ... power-up of a game. After the last there are no more.</summary>
    public required int[] Prices;
    /// <summary>The level from which players have each power-up, by its id. Two dice have an id each.</summary>
    public required Dictionary<string, int> Levels;
    /// <summary>How often in a game players are told that a power-up would help, unless they have used one.</summary>
    public required int Hints;
    /// <summary>The number of games in which the first hint becomes a lesson.</summary>
    public required int Lessons;
    /// <summary>One game in this many brings a free power-up.</summary>
    public required int GiftEvery;
    public required int RerollLevel;
    /// <summary>Seconds until the lobby tells of re-rolls once more; 0 for never.</summary>
    public long RerollPopupCooldown;
    /// <summary>How long a roll can be taken back, in milliseconds.</summary>
    public required long RerollTime;
}
