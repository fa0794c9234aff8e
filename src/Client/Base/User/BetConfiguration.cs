namespace Duzu;

/// <summary>The bets that one rule and kind of table offers: parallel lists, one entry a tier, in the server's order.</summary>
public sealed class BetConfiguration
{
    public List<long> BetAmount = [];
    public List<float> RewardMultiplier = [];
    /// <summary>What second place wins, as a multiple of the bet; 0 when it wins nothing.</summary>
    public List<float> SecondMultiplier = [];
    /// <summary>When a timed tier opens and closes; -1 in both for one that is always open.</summary>
    public List<long> StartTimer = [];
    public List<long> EndTimer = [];

    /// <summary>
    /// Adds a tier for each row. A row begins with the bet and its multiplier; a row of three ends with the multiplier of the second prize, a row of seven
    /// with start and end.
    /// </summary>
    public void Add(params double[][] rows)
    {
        foreach (var row in rows)
        {
            BetAmount.Add((long)row.ElementAtOrDefault(0));
            RewardMultiplier.Add((float)row.ElementAtOrDefault(1));
            SecondMultiplier.Add(row is [_, _, var second] ? (float)second : 0);
            (long, long) open = row is [_, _, _, _, _, var start, var end, ..] ? ((long)start, (long)end) : (-1, -1);
            StartTimer.Add(open.Item1);
            EndTimer.Add(open.Item2);
        }
    }

    /// <summary>The bets of an answer by rule and kind of table: "1_3".</summary>
    public static StringBetConfigDictionary Of(OfferedBets offered)
    {
        var bets = new StringBetConfigDictionary();
        foreach (var (rule, types) in offered.newBets)
            foreach (var (type, rows) in types) (bets[$"{rule}_{type}"] = new()).Add(rows);
        return bets;
    }

    /// <summary>Whether the bet opens and closes at a certain time.</summary>
    public bool IsTimed(long bet) => BetAmount.IndexOf(bet) is var tier and >= 0 && StartTimer[tier] >= 1 && EndTimer[tier] > 0;

    /// <summary>The tier of exactly that bet, or the cheapest one above it; -1 when there is neither.</summary>
    public int GetPreferredIndexForMinimumBet(long minBetAmount)
    {
        var found = -1;
        for (var i = 0; i < BetAmount.Count; i++)
        {
            if (BetAmount[i] == minBetAmount) return i;
            if (BetAmount[i] > minBetAmount && (found < 0 || BetAmount[i] < BetAmount[found])) found = i;
        }
        return found;
    }
}
