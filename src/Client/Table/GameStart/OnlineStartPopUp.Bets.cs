namespace Duzu;

// Which bet is chosen.
public abstract partial class OnlineStartPopUp
{
    [Bound] protected MaxBetToolTipNew maxBetReference = null!;

    protected int betIndex_ { get; private set; }
    private long lastBetSelected = -1;

    private protected BetTiers Tiers => new(User, ruleType_, gameType_);
    protected long Bet => Tiers.Bet(betIndex_);

    private void ResolveBetAmountUsingCache()
    {
        UpdateBetAmount(Tiers.First(Choices.Bet, lastBetSelected, out var choice));
        if (choice == FirstBet.AboveHighest) TWLogger.LogAnalyticsEvent("max_plus_n");
        if (choice != FirstBet.Usual) maxBetReference.ShowMaxBetUi();
    }

    /// <summary>
    /// Keeps the chosen bet when the list of bets has changed, wherever it stands now. When it's no longer offered, a lower one takes its place.
    /// </summary>
    private void KeepBet()
    {
        if (PopupComponent.IsActive && !forOffline_) UpdateBetAmount(Math.Max(0, Tiers.FindLast(bet => bet <= lastBetSelected)));
    }

    protected void UpdateBetAmount(int betIndex)
    {
        TWLogger.Log($"Halvik UpdateBetAmount {ruleType_} {gameType_}");
        var tiers = Tiers;
        betIndex_ = betIndex;
        if (!tiers.Exist) TWLogger.Log($"Halvik UpdateBetAmount null null null {ruleType_} {gameType_}");
        else
        {
            if (betIndex_ > tiers.Last)
            {
                // The server has sent fewer bets meanwhile.
                TW.StatsController.CountV2("debug", 1, "df_private", "bet_conf_error", $"{betIndex_}", $"{Bet}");
                betIndex_ = tiers.Last;
            }
            lastBetSelected = Choices.Bet = Bet;
            FeatureList.Tell(feature => feature.OnBetChosen(ruleType_, Bet));
        }
        ShowBet();
    }

    /// <summary>Shows the chosen bet, or that there is none.</summary>
    protected abstract void ShowBet();

    public void SelectMinBetAmount(long minBetAmount)
    {
        if (minBetAmount > 0 && Tiers.ForMinimum(minBetAmount) is var tier and >= 0) UpdateBetAmount(tier);
    }

    public bool HasAffordableBet() => Tiers.FindLast(bet => !UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, bet)) >= 0;

    /// <summary>Chooses the highest bet that the player has the coins for.</summary>
    public void SelectAffordableBet() => UpdateBetAmount(Tiers.GetMaxBetIndex());

    public abstract void OnEventEndRefresh();
}
