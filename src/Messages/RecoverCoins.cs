namespace Duzu;

/// <summary>The prices for getting lost coins back, and the steps in which the player chooses how many.</summary>
public sealed class RecoverCoinConfigData
{
    /// <summary>The prices; the first that fits an amount counts.</summary>
    public List<RecoverCoinEquation> recoverCoinEquation = [];
    public List<CoinSliderInterval> coinSliderInterval = [];
    public AutoLobbyThresholdTime autoLobbyThresholdTime = new();

    /// <summary>The cash that an amount costs; 0 for one that has no price.</summary>
    public long GetCashAmountForCoin(long coinAmount) => recoverCoinEquation.Find(equation => equation.Fits(coinAmount))?.PriceOf(coinAmount) ?? 0;

    /// <param name="bet">The most that can be had back.</param>
    /// <returns>The step in which the player chooses an amount; -1 when there is none for this bet.</returns>
    public int GetIntervalFromConfig(long bet) =>
        coinSliderInterval.Find(interval => interval.minBetAmount <= bet && bet <= interval.maxBetAmount)?.sliderInterval ?? -1;

    /// <summary>The most coins that somebody with so much cash can have back; the least when it's too little for anything.</summary>
    public long GetMaxCoinForCash(long cashAmount, long minCoinValue, long maxCoinValue)
    {
        var step = GetIntervalFromConfig(maxCoinValue);
        if (step < 1) return -1;
        var best = minCoinValue;
        for (var coins = minCoinValue; coins < maxCoinValue + step; coins += step)
            if (Math.Min(coins, maxCoinValue) is var amount && GetCashAmountForCoin(amount) <= cashAmount) best = amount;
        return best;
    }
}

public sealed class RecoverCoinEquation
{
    /// <summary>"linear" or "logarithmic"; prices of other types are ignored.</summary>
    public string type = "";
    public CoinRange range = new();
    public Constants constants = new();

    public bool Fits(long coins) => range.min_coin <= coins && coins <= range.max_coin && type is "linear" or "logarithmic";

    public long PriceOf(long coins) =>
        type == "linear" ? (long)(coins / constants.c) : (long)Math.Ceiling(coins / (constants.c + Math.Log(coins) * constants.m));
}

public sealed class CoinRange
{
    public int min_coin, max_coin;
}

public sealed class Constants
{
    [BelowZero] public double c, m;
}

public sealed class CoinSliderInterval
{
    public int minBetAmount, maxBetAmount, sliderInterval;
}

public sealed class AutoLobbyThresholdTime
{
    /// <summary>Seconds after the last touch in which nothing interrupts the player.</summary>
    public int thresholdTime;
}

/// <summary>Buys back what was lost in a game, at the price that the player sees.</summary>
public sealed class RecoverCoin
{
    public string gameId = "";
    public long coinAmount, cashAmount;
    /// <summary>The id of the game that was played: at the same table another stake may be lost.</summary>
    [WhichOne] public long? games;
}

public sealed class RecoverCoinClaimResponse
{
    public int coinAmount, cashAmount;
}
