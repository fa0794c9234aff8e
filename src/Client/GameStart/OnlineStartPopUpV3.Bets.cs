namespace Duzu;

// The bet, and what it can win.
public sealed partial class OnlineStartPopUpV3
{
    private const string TooHigh = "tooHigh", Best = "best";

    [Bound] private SceneObject BetSelection = null!;
    [Bound] private Label BetText = null!;
    [Bound] private Label PrizeText = null!;
    [Bound] private Button plusButton = null!;
    [Bound] private Button minusButton = null!;
    [Bound] private MaxBetTollTip maxBetReference = null!;

    private int betIndex_;
    private long lastBetSelected = -1;

    private BetTiers Tiers => new(User, ruleType_, gameType_);
    private long Bet => Tiers.Bet(betIndex_);

    private void ResolveBetAmountUsingCache()
    {
        UpdateBetAmount(Tiers.First(Choices.Bet, lastBetSelected));
        if (betIndex_ == Tiers.HighestAffordable()) maxBetReference.UpdateMaxBetUiPositionAndAnimate();
    }

    private void UpdateBetAmount(int betIndex)
    {
        var tiers = Tiers;
        betIndex_ = betIndex;
        StartButton.Interactable = tiers.Exist;
        if (!tiers.Exist)
        {
            TWLogger.Log($"There are no bets for {ruleType_} {gameType_}");
            BetText.Text = PrizeText.Text = "–";
            plusButton.Interactable = minusButton.Interactable = false;
            return;
        }
        lastBetSelected = Choices.Bet = Bet;
        BetText.Text = Utils.GetLocaleNumber(Bet);
        BetText.GetComponent<Looks>()?.Set(TooHigh, User is { } user && user.Coins < Bet);
        PrizeText.Text = Utils.GetLocaleNumber(tiers.Prize(betIndex_));
        minusButton.Interactable = tiers.IsOpen(betIndex_ - 1);
        plusButton.Interactable = tiers.IsOpen(betIndex_ + 1);
    }

    private void PlusButton()
    {
        Step(1, "increase");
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
        if (minBetAmount > 0 && Tiers.ForMinimum(minBetAmount) is var tier and >= 0) UpdateBetAmount(tier);
    }

    public bool HasAffordableBet() => User is { } user && Tiers.FindLast(bet => bet <= user.Coins) >= 0;

    /// <summary>The highest bet that the player has the coins for.</summary>
    public void SelectAffordableBet() => UpdateBetAmount(Tiers.HighestAffordable());
}
