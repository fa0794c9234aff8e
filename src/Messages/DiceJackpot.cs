namespace Duzu;

/// <summary>A bet of coins on the sum of two dice: below 7, exactly 7 or above.</summary>
public sealed class DiceJackpotRoll
{
    public const int Less = 1, Exactly = 2, More = 3, UnlockLevel = 10;
    public const long MinBetAmount = 500, MaxBetAmount = 10_000_000;
    private const string UsualCash = "max(2,-62+7.6*ln(%bet%))";

    public long betAmount;
    public int betType;

    public static int Outcome(int sum) => sum < 7 ? Less : sum == 7 ? Exactly : More;

    /// <param name="formula">The formula for the cash that a bet wins. When it can't be read, the usual one counts.</param>
    public static long CalculateCash(long bet, string formula)
    {
        var parser = new ExpressionParser();
        parser.AddConst("%bet%", () => bet);
        return (long)parser.Evaluate(parser.ValidIdentifier(formula) ? formula : UsualCash);
    }
}

/// <summary>How far a task of the quest is after a roll.</summary>
public sealed class JackpotQuestNotice
{
    [Strict] public string taskId = "";
    [Strict] public int value;
}

public sealed class DiceJackpotResponse : ReceiptGetResponse
{
    /// <summary>The bet that the next visit begins with; null when it stays as it was.</summary>
    public long? jackpot_default_betamount;
    public int[] rollVal = [];
    public int rollValueSum;
    public bool won;
    /// <summary>What the bet has won: cash when the roll was one for cash and the bet on exactly 7, else coins.</summary>
    public long winAmount;
    /// <summary>Whether the next roll is one for cash.</summary>
    public bool jackpotCashTurn;
    /// <summary>How far the roll has brought the quest's tasks: those for rolling, for winning, and for winning coins.</summary>
    public JackpotQuestNotice? playJackpotNotifData, winJackpotNotifData, winCoinsJackpotNotifData;
}
