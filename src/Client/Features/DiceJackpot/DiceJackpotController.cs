/*
 * Holds what the dice game needs between rolls, and connects it to login, lobby and purchases.
 * DiceJackpotFeature fills the controller at login and opens the popup from the lobby card. The
 * popup then asks GetDefaultBet for a first bet and sends each roll through OnDiceRollClicked. A
 * successful answer updates the controller before the caller gets it, so by then isJackpotCashTurn
 * already speaks of the following roll. Receipts and purchases can change the proposed bet in
 * between.
 */
namespace Duzu;

/// <summary>
/// A game of chance: the player bets coins on the sum of two dice, which the server rolls. The controller knows the last rolls, and which bet to propose.
/// </summary>
public sealed class DiceJackpotController : AbstractController<DiceJackpotController>
{
    private const int Remembered = 7;

    private readonly List<(int Sum, bool Won)> rolls_ = [];

    public long JackPotDefaultBet { get; set; }
    /// <summary>Whether exactly 7 pays cash in the next roll.</summary>
    public bool isJackpotCashTurn { get; set; }
    public string JackpotCashFormula { get; set; } = "";

    /// <summary>The last rolls, the newest first. Those of earlier visits are forgotten.</summary>
    public IReadOnlyList<(int Sum, bool Won)> Rolls => rolls_;
    /// <summary>What exactly 7 pays, as a multiple of the bet.</summary>
    public static int card2Multiplier => ExperimentController.Variant(ExperimentNames.DICE_SUM_GAME) == 2 ? 4 : 3;

    /// <summary>
    /// Below variant 2 the last bet is neither stored nor proposed.
    /// </summary>
    private static bool RemembersBet => ExperimentController.Variant(ExperimentNames.DICE_JACKPOT_BUCKETING) >= 2;

    /// <summary>
    /// Without a user the comparison with null is false, so the game counts as locked.
    /// </summary>
    public static bool isDiceRoyalUnlocked() => UserController.GetCurrentUser()?.Level >= DiceJackpotRoll.UnlockLevel;

    /// <summary>
    /// Proposes the larger of last and default bet if the coins cover the last one, else the
    /// default if they cover that, else the minimum. With a last bet of 5,000 and a default of
    /// 3,000, 10,000 coins give 5,000, 4,000 coins give 3,000, and 1,000 coins give the minimum.
    /// </summary>
    public long GetDefaultBet()
    {
        var (coins, last) = (UserController.Instance.Purse.Owned.Coins, DuzuCache.DiceJackpotCacheBet);
        if (!RemembersBet) return DiceJackpotRoll.MinBetAmount;
        return coins >= last ? Math.Max(last, JackPotDefaultBet) : coins >= JackPotDefaultBet ? JackPotDefaultBet : DiceJackpotRoll.MinBetAmount;
    }

    public long CalculateCashBet(long betAmount)
    {
        // The check only reports a formula to statistics; the calculation below runs either way.
        if (!new ExpressionParser().ValidIdentifier(JackpotCashFormula))
            TW.StatsController.CountV2("debug", 1, "jackpotCashBetFormula", JackpotCashFormula, "isValid :False", "dice_jackpot");
        return DiceJackpotRoll.CalculateCash(betAmount, JackpotCashFormula);
    }

    public void ResetRollsHistory() => rolls_.Clear();

    public async Task<ResponsePayload<DiceJackpotResponse>> OnDiceRollClicked(long betAmount, int betType)
    {
        // Stored before the request, so the bet is remembered even if the roll fails.
        if (RemembersBet) DuzuCache.DiceJackpotCacheBet = betAmount;
        var answer = await Claim.Ask<DiceJackpotResponse>("/user/diceJackpotRollUpdate", new DiceJackpotRoll { betAmount = betAmount, betType = betType });
        TW.StatsController.CountV2("debug", 1, "server_response_came", "", $"{answer.Success}", "dice_jackpot");
        // A failed or empty answer leaves rolls, default bet and cash turn as they were. The
        // caller gets the answer in any case and has to deal with the failure.
        if (answer is { Success: true, Payload: { } roll }) OnRollClickResponse(roll);
        return answer;
    }

    /// <summary>
    /// An answer without a default bet keeps the present one. The cash turn is replaced each time,
    /// as it holds for one roll.
    /// </summary>
    private void OnRollClickResponse(DiceJackpotResponse roll)
    {
        (isJackpotCashTurn, JackPotDefaultBet) = (roll.jackpotCashTurn, roll.jackpot_default_betamount ?? JackPotDefaultBet);
        UpdateLastBetAmount(roll.rollValueSum, roll.won);
        QueueToaster(roll.playJackpotNotifData, roll.winJackpotNotifData, roll.winCoinsJackpotNotifData);
    }

    private void UpdateLastBetAmount(int rollSum, bool won)
    {
        rolls_.Insert(0, (rollSum, won));
        // One roll comes in at a time, so at most one is too many: the eighth, at index 7, which
        // is the oldest.
        if (rolls_.Count > Remembered) rolls_.RemoveAt(Remembered);
    }

    /// <summary>Shows how far the quest's tasks are.</summary>
    private static void QueueToaster(params IEnumerable<JackpotQuestNotice?> notices) =>
        TaskProgressionController.ProcessTaskProgress(new()
        {
            QuestTasks = [.. notices.OfType<JackpotQuestNotice>().Where(notice => notice is { taskId.Length: > 0, value: > 0 })
                .Select(notice => (notice.taskId, notice.value))],
        });
}

public sealed class DiceJackpotLogin
{
    public long jackpot_default_betamount;
    public bool jackpotCashTurn;
    public string jackpotCashBetFormula = "";
}

public sealed class DiceJackpotFeature : Feature
{
    public override IEnumerable<object> Rows => [diceJackpotEntry_];

    public override void OnLogin(UserGetResponse answer)
    {
        // All three values are replaced together. Later answers to rolls renew the first two but
        // not the formula, which stays as login gave it.
        var told = answer.user.Part<DiceJackpotLogin>();
        (DiceJackpotController.Instance.JackPotDefaultBet, DiceJackpotController.Instance.isJackpotCashTurn, DiceJackpotController.Instance.JackpotCashFormula)
            = (told.jackpot_default_betamount, told.jackpotCashTurn, told.jackpotCashBetFormula);
    }

    public override void OnLobby(LobbyComponent lobby) =>
        TW.StatsController.CountV2("debug", 1, "dice_jackpot_visible",
            $"{ExperimentController.Variant(ExperimentNames.DICE_SUM_GAME) > 1}");

    public override void OnReceipt(ReceiptGetResponse receipt) => Take(receipt);
    public override void OnPurchase(PurchaseResult result) => Take(result);

    private static void Take(SharedAnswer told)
    {
        // Many receipts and purchases say nothing of the bet; without the key the present value
        // stays.
        if (told.Node["jackpot_default_betamount"] is { Exists: true } bet) DiceJackpotController.Instance.JackPotDefaultBet = bet.Long;
    }

    /// <summary>
    /// The conditions and the note are functions, so experiment and level are read when the lobby
    /// asks, not when this entry is built.
    /// </summary>
    private static readonly LobbyEntry diceJackpotEntry_ = new()
    {
        Name = "dice_jackpot", Place = LobbyPlace.RewardHub, FeatureSprite = "Art/two-dice", TitleText = "DICE_JACKPOT_TITLE",
        IsThere = () => ExperimentController.Variant(ExperimentNames.DICE_JACKPOT) > 1,
        // The game stands among free things, so its card says what it costs.
        Note = () => DiceJackpotController.isDiceRoyalUnlocked()
            ? LanguageManager.Instance.GetText("DICE_JACKPOT_STAKE", ("NUM", $"{DiceJackpotRoll.MinBetAmount}"))
            : LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", UnlockLevelOfJackpot),
        OnCardClick = ShowDiceJackpotPopup,
    };

    private static void ShowDiceJackpotPopup()
    {
        TW.StatsController.CountV2("button", 1, "dice_jackpot");
        // The press is counted first, even if nothing opens. Being offline is checked before the
        // level, so a locked player without a connection sees the offline popup and not the toast.
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (DiceJackpotController.isDiceRoyalUnlocked()) ActionShowPopup.Create(POPUPS.DICE_JACKPOT_POPUP).RunAction();
        else Toast.Show("UNLOCK_TEXT_TOKEN", UnlockLevelOfJackpot);
    }

    private static Dictionary<string, string> UnlockLevelOfJackpot => new() { ["NUM"] = $"{DiceJackpotRoll.UnlockLevel}" };
}

public static partial class DuzuCache
{
    /// <summary>The player's last bet.</summary>
    public static long DiceJackpotCacheBet { get => diceJackpotCacheBet_.Value; set => diceJackpotCacheBet_.Value = value; }
    private static readonly CacheValue<long> diceJackpotCacheBet_ = Long(PerPlayer("tw:t:dicejackpotcachebet", wasShared: true), DiceJackpotRoll.MinBetAmount);
    /// <summary>Whether the player has been told of rolls for cash.</summary>
    public static bool IsJackpotFirstTimeCash { get => isJackpotFirstTimeCash_.Value; set => isJackpotFirstTimeCash_.Value = value; }
    private static readonly CacheValue<bool> isJackpotFirstTimeCash_ = Flag(PerPlayer("tw:t:jackpot_first_time_cash", wasShared: true));
}

public static partial class ExperimentNames
{
    public const string DICE_JACKPOT = "duzu_dice_jackpot", DICE_JACKPOT_BUCKETING = "duzu_dicejackpot_bucketing", DICE_JACKPOT_CASH = "duzu_dicejackpot_cash",
        DICE_SUM_GAME = "duzu_dice_sum_game";
}
