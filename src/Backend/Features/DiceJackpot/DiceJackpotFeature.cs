/*
 * Takes a bet in coins on the sum of two dice, rolls them on the server and pays a multiple of the
 * bet, or cash on a cash turn. Login tells the client the default bet, the cash formula and
 * whether the next roll is a cash turn. Roll uses that stored flag, then draws and saves the one
 * for the roll after it, and returns it with the result.
 */
using System.Security.Cryptography;

namespace Duzu.Backend.DiceJackpot;

/// <summary>
/// The flag lasts for one roll: it is drawn anew after each, even if the player bet on something
/// other than exactly 7 and got no cash from it.
/// </summary>
public sealed class DiceJackpotState : PlayerState
{
    /// <summary>Whether exactly 7 pays cash in the next roll.</summary>
    public bool isCashTurn;
}

/// <summary>Rolls two dice for whoever bets on their sum. In the long run that costs coins.</summary>
public sealed class DiceJackpotFeature(PlayerStates states, Purses purses, Features features, ContentFiles content, Database database) : Feature
{
    private sealed record Rules(long DefaultBet, int CashTurns, string CashFormula);

    private readonly ToldContent<Rules> rules_ = new(content, database, "diceJackpot");
    private readonly ToldContent<Dictionary<string, int>> experiments_ = new(content, database, "diceJackpot.experiments");

    /// <summary>The prize for a bet on exactly 7, as a multiple of the bet. Clients show it by the same experiment.</summary>
    private int TimesFor(string pid) => experiments_.For(pid).GetValueOrDefault("duzu_dice_sum_game") == 2 ? 4 : 3;

    public override void Map(Routes routes) => routes.Change("/user/diceJackpotRollUpdate", Roll);

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var rules = rules_.Tell(call.Pid);
        experiments_.Tell(call.Pid);
        user["jackpot_default_betamount"] = rules.DefaultBet;
        user["jackpotCashTurn"] = states.Read<DiceJackpotState>(call.Pid).isCashTurn;
        user["jackpotCashBetFormula"] = rules.CashFormula;
    }

    private DiceJackpotResponse Roll(ApiCall call)
    {
        var (bet, state) = (call.Read<DiceJackpotRoll>(), states.Read<DiceJackpotState>(call.Pid));
        // The bet is compared with itself after clamping, so the two are equal just when it lies
        // within the limits.
        call.MustHaveSeen(bet.betAmount, Math.Clamp(bet.betAmount, DiceJackpotRoll.MinBetAmount, DiceJackpotRoll.MaxBetAmount), "SOMETHING_WENT_WRONG");
        if (bet.betType is < DiceJackpotRoll.Less or > DiceJackpotRoll.More || call.Player.Level < DiceJackpotRoll.UnlockLevel)
            throw new ApiException(ReturnCode.Error, "SOMETHING_WENT_WRONG");
        purses.Spend(call.Pid, "dice jackpot", coins: bet.betAmount);
        // The upper bound is exclusive, so each die shows 1 to 6.
        int[] dice = [RandomNumberGenerator.GetInt32(1, 7), RandomNumberGenerator.GetInt32(1, 7)];
        var (sum, isCash) = (dice.Sum(), state.isCashTurn && bet.betType == DiceJackpotRoll.Exactly);
        // The stake is already spent, so the prize includes it: 100 on a winning Less or More
        // brings 200, a gain of 100. Six of the 36 pairs make 7, so three times the bet returns
        // half the stake on average, and four times two thirds.
        var prize = DiceJackpotRoll.Outcome(sum) != bet.betType ? 0
            : isCash ? DiceJackpotRoll.CalculateCash(bet.betAmount, rules_.For(call.Pid).CashFormula)
            : bet.betAmount * (bet.betType == DiceJackpotRoll.Exactly ? TimesFor(call.Pid) : 2);
        if (prize > 0) purses.Add(call.Pid, "dice jackpot", coins: isCash ? 0 : prize, cash: isCash ? prize : 0);
        // Drawn after the payout, so it can't change this roll. With CashTurns at 20 one roll in
        // 20 leads to a cash turn; 0 or less turns them off.
        state.isCashTurn = rules_.Always.CashTurns is > 0 and var turns && RandomNumberGenerator.GetInt32(turns) == 0;
        states.Save(state);
        // Lost rolls count as a deed too.
        features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Jackpot));
        return new() { rollVal = dice, rollValueSum = sum, won = prize > 0, winAmount = prize, jackpotCashTurn = state.isCashTurn };
    }
}
