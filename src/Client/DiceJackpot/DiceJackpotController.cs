using System.Globalization;

namespace Duzu;

/// <summary>A bet on the sum of two dice. As yet it knows the stakes; the game itself is still to come.</summary>
public sealed class DiceJackpotController : AbstractController<DiceJackpotController>
{
    private const long SmallestBet = 500;
    private const string Bet = "%bet%", DefaultFormula = "max(2,-62+7.6*ln(%bet%))";

    public long jackpotDefaultBet { get; set; }
    /// <summary>The next throw of a seven pays cash.</summary>
    public bool jackpotCashTurn { get; set; }
    public string jackpotCashBetFormula { get; set; } = "";

    /// <summary>What is proposed: the last bet, as long as the player can afford it.</summary>
    public long GetDefaultBet
    {
        get
        {
            if (ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_DICEJACKPOT_BUCKETING) < 2) return SmallestBet;
            _ = long.TryParse(DuzuCache.DiceJackpotCacheBet, NumberStyles.None, CultureInfo.InvariantCulture, out var last);
            var coins = UserController.GetCurrentUser()?.Coins ?? 0;
            return coins >= last ? Math.Max(last, jackpotDefaultBet) : coins >= jackpotDefaultBet ? jackpotDefaultBet : SmallestBet;
        }
    }

    /// <summary>The cash that such a bet can win. A formula of the server that makes no sense is passed over.</summary>
    public long CalculateCashBet(long betAmount)
    {
        var parser = new ExpressionParser();
        parser.AddConst(Bet, () => betAmount);
        if (parser.ValidIdentifier(jackpotCashBetFormula))
            try { return (long)parser.Evaluate(jackpotCashBetFormula); }
            catch (ExpressionParser.ParseException exception) { TWLogger.LogException(exception); }
        return (long)parser.Evaluate(DefaultFormula);
    }
}

public static partial class LoginSteps
{
    public static readonly bool DiceJackpot = Login.Add(answer =>
    {
        var (jackpot, user) = (DiceJackpotController.Instance, answer.user);
        (jackpot.jackpotDefaultBet, jackpot.jackpotCashTurn, jackpot.jackpotCashBetFormula) = (user.jackpot_default_betamount, user.jackpotCashTurn, user.jackpotCashBetFormula);
    });
    public static readonly bool DiceJackpotBet = Receipt.Add(receipt =>
    {
        if (receipt.jackpot_default_betamount > 0) DiceJackpotController.Instance.jackpotDefaultBet = receipt.jackpot_default_betamount;
    });
}
