namespace Duzu.Backend.Games;

/// <summary>What holds for one player in one game. Features change it when the game begins.</summary>
public sealed class Perks(int[] powerUpPrices)
{
    /// <summary>Times the experience of everybody else: each feature multiplies it.</summary>
    public int XpFactor = 1;
    /// <summary>Times that: players see apart what a booster adds.</summary>
    public int BoosterXpFactor = 1;
    /// <summary>Times the points for the player's league.</summary>
    public int LeagueFactor = 1;
    /// <summary>Percent of the stake that come back when the game is lost, and how many coins at most.</summary>
    public int StakeBack, MostBack;
    /// <summary>The kinds that work in this game, for players to see.</summary>
    public int[] Boosters = [];
    /// <summary>In cash, of the first, the second ... in the game.</summary>
    public int[] PowerUpPrices = powerUpPrices;
    /// <summary>Whatever else they cost.</summary>
    public bool ArePowerUpsFree;
    /// <summary>The first one is a present.</summary>
    public bool HasGift;
    /// <summary>How many power-ups that cost something are free. Whoever grants that hears of each that is used.</summary>
    public (int Count, Action Used) FreePowerUps;
    private (int From, int Count) free_;
    /// <summary>So many by now.</summary>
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

    /// <param name="number">In this game, counted from 0.</param>
    internal void Use(int number)
    {
        Used++;
        if (IsFree(number)) FreePowerUps.Used();
    }
}
