/*
 * Keeps the chosen bet of the start popup and updates what follows from it: the prize, the plus
 * and minus buttons, the event multipliers and the piggy bank notice. Changes go through
 * UpdateBetAmount, which takes a tier index, remembers the amount behind it and redraws. An index
 * has a meaning only for the current user, rule and game type, because Tiers is built anew on each
 * access. ResolveBetAmountUsingCache therefore finds the starting index from remembered amounts.
 */
using System.Collections;
using System.Globalization;

namespace Duzu;

// The bet, and what it can win.
public sealed partial class OnlineStartPopUpV3
{
    private const string TooHigh = "tooHigh", Best = "best";
    private const int RakeVariant = 2;
    private const float FeedbackStays = .85f;

    /// <summary>In the order of the statistics.</summary>
    private static readonly string[] countedEvents_ =
    [
        EventMultiplierEvents.RANKINGPOINTS, EventMultiplierEvents.MINIEVENT, EventMultiplierEvents.COLLECTIONEVENT, EventMultiplierEvents.GOLDPASS,
        EventMultiplierEvents.PUZZLE, EventMultiplierEvents.STREAK,
    ];

    [Bound] private SceneObject BetSelection = null!;
    [Bound] private Label BetText = null!;
    [Bound] private Label PrizeText = null!;
    [Bound] private Button plusButton = null!;
    [Bound] private Button minusButton = null!;
    [Bound] private MaxBetTollTip maxBetReference = null!;
    [Bound] private SceneObject maxBetHightLight = null!;
    [Bound] private EventsMultiplierSpawner multiplierSpawner = null!;
    [Bound] private SceneObject levelupTextForEventsMultplier = null!;

    [Bound] private SceneObject RerollSelection = null!;
    [Bound] private RerollToggleComponent RerollToggle = null!;
    [Bound] private Label feedBackLayerRef = null!;

    private int betIndex_;
    /// <summary>
    /// An amount of coins, not an index; -1 until UpdateBetAmount has run with tiers that exist.
    /// </summary>
    private long lastBetSelected = -1;
    private Routine? feedback_;

    private BetTiers Tiers => new(User, ruleType_, gameType_);
    private long Bet => Tiers.Bet(betIndex_);

    /// <summary>
    /// Tiers.First turns the remembered amounts into an index and tells how it chose. A choice
    /// other than Usual starts the highest-bet hint, which still stays hidden unless it was allowed
    /// beforehand.
    /// </summary>
    private void ResolveBetAmountUsingCache()
    {
        UpdateBetAmount(Tiers.First(Choices.Bet, lastBetSelected, out var choice));
        if (choice == FirstBet.AboveHighest) TWLogger.LogAnalyticsEvent("max_plus_n");
        if (choice != FirstBet.Usual) maxBetReference.UpdateMaxBetUiPositionAndAnimate();
    }

    /// <summary>
    /// Makes betIndex the current tier. Without tiers the popup shows dashes, can't be started and
    /// leaves the remembered bet alone. An index above the last tier is reported and lowered to it:
    /// with 5 as the last, 7 becomes 5.
    /// </summary>
    private void UpdateBetAmount(int betIndex)
    {
        TWLogger.Log($"Halvik UpdateBetAmount {ruleType_} {gameType_}");
        var tiers = Tiers;
        betIndex_ = betIndex;
        StartButton.Interactable = tiers.Exist;
        if (!tiers.Exist)
        {
            TWLogger.Log($"Halvik UpdateBetAmount null null null {ruleType_} {gameType_}");
            BetText.Text = PrizeText.Text = "–";
            plusButton.Interactable = minusButton.Interactable = false;
            ShowEventMultipliers();
            return;
        }
        if (betIndex_ > tiers.Last)
        {
            // The server has sent fewer bets meanwhile.
            TW.StatsController.CountV2("debug", 1, "df_private", "bet_conf_error", $"{betIndex_}", $"{Bet}");
            betIndex_ = tiers.Last;
        }
        // Has to follow the correction above, since Bet is read through betIndex_.
        lastBetSelected = Choices.Bet = Bet;
        CheckToShowMandatoryPiggyPopUp();
        BetText.Text = Number(Bet);
        // A bet above the player's coins changes the look alone; whether the start button works
        // was settled above by the tiers.
        BetText.GetComponent<Looks>()?.Set(TooHigh, User is { } user && user.Coins < Bet);
        PrizeText.Text = Number(tiers.Prize(betIndex_));
        // Step adds without a check of its own, so these two flags keep it within the open tiers.
        minusButton.Interactable = tiers.IsOpen(betIndex_ - 1);
        plusButton.Interactable = tiers.IsOpen(betIndex_ + 1);
        ShowEventMultipliers();
    }

    private static string Number(long coins) => Utils.GetLocaleNumber(coins, minDecimalPoints: 2);

    private void PlusButton()
    {
        Step(1, "increase");
        // Counted after the step, so Bet is the new amount here.
        TW.StatsController.CountV2("button", 1, gameType_ == GameType.TYPE_PRIVATE ? "bet_private_layer" : "bet_select_layer", "plus", $"{Bet}", "", ModeName);
    }

    private void MinusButton() => Step(-1, "decrease");

    private void Step(int by, string counted)
    {
        PlayClick();
        maxBetReference.ResetMaxBetUI();
        UpdateBetAmount(betIndex_ + by);
        CountChoice("bet_selection", counted);
    }

    public void SelectMinBetAmount(long minBetAmount)
    {
        // Without a positive minimum, or when ForMinimum answers with a negative index, the bet
        // stays as it was.
        if (minBetAmount > 0 && Tiers.ForMinimum(minBetAmount) is var tier and >= 0) UpdateBetAmount(tier);
    }

    /// <summary>The bet stands out while it is pointed at.</summary>
    private void ShowAsHighest(bool isHighest)
    {
        BetText.GetComponent<Looks>()?.Set(Best, isHighest);
        // In a private game the highlight also needs multipliers to be enabled; the look of the
        // text follows isHighest alone.
        maxBetHightLight.SetActive(isHighest && (gameType_ != GameType.TYPE_PRIVATE || EventsMultiplierController.Instance.isMultiplierEnabled));
    }

    /// <summary>
    /// A negative index means that no tier is within the player's coins. Without a user the answer
    /// is false.
    /// </summary>
    public bool HasAffordableBet() => User is { } user && Tiers.FindLast(bet => bet <= user.Coins) >= 0;

    /// <summary>The highest bet that the player has the coins for.</summary>
    public void SelectAffordableBet() => UpdateBetAmount(Tiers.HighestAffordable());

    public bool CheckForReRollOptIn() => RerollToggleController.Instance.GetReRollOptinVal();

    /// <summary>Says for a moment what has been switched on.</summary>
    private void SetFeedBack(string token)
    {
        feedBackLayerRef.UpdateTokenAndRefresh(token);
        feedBackLayerRef.Object.Parent!.SetActive(true);
        // A message that follows within .85 seconds stops the earlier timer, which would otherwise
        // hide the new text too soon.
        feedback_?.Stop();
        feedback_ = StartRoutine(HideFeedBack());
    }

    private IEnumerator HideFeedBack()
    {
        yield return Wait.RealSeconds(FeedbackStays);
        StopFeedBack();
    }

    private void StopFeedBack()
    {
        feedback_?.Stop();
        feedback_ = null;
        feedBackLayerRef.Object.Parent!.SetActive(false);
    }

    /// <summary>High bets put more into the piggy bank; a player hears it now and then.</summary>
    private void CheckToShowMandatoryPiggyPopUp()
    {
        // The threshold is looked up by the number of the rule. A missing user, a missing entry or
        // a value of 0 or less ends the check, and so does a smaller bet: with a threshold of 500,
        // a bet of 499 stops here and 500 goes on.
        if (User?.MinBetMandateRakeConfig.GetValueOrDefault($"{(int)ruleType_}", -1) is not (> 0 and var from) || Bet < from) return;
        if (!UserController.Instance.UserOnlineLoginComplete || ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_MANDATORY_RAKE) != RakeVariant) return;
        if (!DuzuCache.CanShowMandatoryRakePopUp) return;
        ActionController.Instance.RunActionInNextFrame(ActionShowMandatePiggyPopUp.Create());
        // Cleared at once, so that further bet changes don't queue the popup again until something
        // sets the flag anew.
        DuzuCache.CanShowMandatoryRakePopUp = false;
    }

    /// <summary>The events that get more points from this bet.</summary>
    private void ShowEventMultipliers()
    {
        var multipliers = EventsMultiplierController.Instance;
        var highest = Tiers.HighestAffordable();
        var applied = new Dictionary<string, (string Event, float Multiplier, bool IsBoosted)>();
        foreach (var name in EventMultiplierEvents.All)
            if (multipliers.TryGetAppliedMultiplier((int)ruleType_, (int)gameType_, name, Bet, betIndex_, highest, out var multiplier, out var isBoosted)) applied[name] = (name, multiplier, isBoosted);
        // The spawner gets all applied events, while the statistics below take just those in
        // countedEvents_.
        multiplierSpawner.Show(applied.Values);
        levelupTextForEventsMultplier.SetActive(multipliers.isMultiplierEnabled && applied.Count == 0 && gameType_ != GameType.TYPE_PRIVATE);
        // Codes and multipliers are joined from this one list, so the first number belongs to the
        // first code. Multipliers of 1.5 and 2 are reported as 1.5_2, with a decimal point in any
        // language. The count is 1 on the highest affordable tier and 0 elsewhere.
        var counted = countedEvents_.Where(applied.ContainsKey).ToList();
        TW.StatsController.CountV2("button", betIndex_ == highest ? 1 : 0, "event_multiplier", "game_start", string.Join('_', counted.Select(EventsMultiplierObject.CodeOf)),
            string.Join('_', counted.Select(name => applied[name].Multiplier.ToString("0.##", CultureInfo.InvariantCulture))));
    }

    public void OnEventEndRefresh()
    {
        if (!forOffline_) ShowEventMultipliers();
    }
}
