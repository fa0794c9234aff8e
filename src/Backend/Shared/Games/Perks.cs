namespace Duzu.Backend.Games;

/// <summary>What holds for one player in one game. Features change it when the game begins.</summary>
public sealed class Perks(int[] powerUpPrices)
{
    /// <summary>The factor for the experience that the player gets: each feature multiplies it.</summary>
    public int XpFactor = 1;
    /// <summary>The factor that a booster adds to <see cref="XpFactor"/>; players see it apart.</summary>
    public int BoosterXpFactor = 1;
    /// <summary>The factor for the points that the game brings in the player's league.</summary>
    public int LeagueFactor = 1;
    /// <summary>The percentage of the stake that comes back when the game is lost, and the most coins.</summary>
    public int StakeBack, MostBack;
    /// <summary>The kinds of boosters that work in this game, for players to see.</summary>
    public int[] Boosters = [];
    /// <summary>The prices in cash of the first, the second ... power-up in the game.</summary>
    public int[] PowerUpPrices = powerUpPrices;
    /// <summary>Whether all power-ups are free.</summary>
    public bool ArePowerUpsFree;
    /// <summary>Whether the first power-up is a present.</summary>
    public bool HasGift;
    /// <summary>How many of the power-ups that have a price are free for the player, and what is called for each of these that is used.</summary>
    public (int Count, Action Used) FreePowerUps;
    private (int From, int Count) free_;
    /// <summary>The number of power-ups that the player has used.</summary>
    internal int Used { get; private set; }

    internal void Settle()
    {
        if (ArePowerUpsFree) PowerUpPrices = new int[PowerUpPrices.Length];
        free_ = default;
        var from = Array.FindIndex(PowerUpPrices, price => price > 0);
        if (from < 0) return;
        free_ = (from, Math.Min(FreePowerUps.Count, PowerUpPrices.Length - from));
        PowerUpPrices = [.. PowerUpPrices.Select((price, i) => IsFree(i) ? 0 : price)];
    }

    private bool IsFree(int number) => number >= free_.From && number < free_.From + free_.Count;

    /// <summary>Notes that a power-up is used.</summary>
    /// <param name="number">Its number in this game, counted from 0.</param>
    internal void Use(int number)
    {
        Used++;
        if (IsFree(number)) FreePowerUps.Used();
    }
}
