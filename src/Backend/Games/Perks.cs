namespace Duzu.Backend.Games;

/// <summary>What holds for one player in one game. Features change it when the game begins.</summary>
public sealed class Perks(int[] powerUpPrices)
{
    /// <summary>Times the experience of everybody else.</summary>
    public int XpFactor = 1;
    /// <summary>Percent of the stake that come back when the game is lost.</summary>
    public int StakeBack;
    /// <summary>In cash, of the first, the second ... in the game.</summary>
    public int[] PowerUpPrices = powerUpPrices;
    /// <summary>Whatever else they cost.</summary>
    public bool ArePowerUpsFree;
}
