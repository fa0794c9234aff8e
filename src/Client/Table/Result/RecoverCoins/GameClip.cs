namespace Duzu;

/// <summary>Offers a clip that doubles what was won, or brings back what was lost: once for each game.</summary>
public sealed class GameClip : Component
{
    private const string Clips = AdsController.RewardedPlacements.REGAIN_COINS;

    /// <summary>The highest bet, and the highest prize, after which the client offers a clip by itself.</summary>
    private const long HighestBet = 1500, HighestPrize = 3000;

    [Bound] private Button DoubleupTooltip = null!, RecoverTooltip = null!;
    private long totalAmount_;

    /// <summary>Called with the number of coins that a clip has brought.</summary>
    public event Action<long>? Paid;

    /// <summary>The coins that a clip brings where the server doesn't name them: the prize once more, or the bet.</summary>
    internal static long FindCoins(long prize) =>
        ExperimentController.Variant(ExperimentNames.DUZU_RECOVER_COINS_ADS) > 1 && !GameController.Instance.IsOffline()
            && GameController.Instance.GetBetAmount() is <= HighestBet and var bet && prize <= HighestPrize
            ? prize > 0 ? prize : bet
            : 0;

    /// <param name="coins">The coins that the server would pay; 0 for nothing.</param>
    /// <param name="hasWon">Whether the player has won that much.</param>
    /// <returns>Whether there is anything to have.</returns>
    public bool SetAdsLayer(long coins, bool hasWon)
    {
        var isOffered = coins > 0 && AdsController.Instance.IsVideoAvailable(Clips);
        Object.SetActive(isOffered);
        if (!isOffered) return false;
        DoubleupTooltip.Object.SetActive(hasWon);
        RecoverTooltip.Object.SetActive(!hasWon);
        var button = hasWon ? DoubleupTooltip : RecoverTooltip;
        (totalAmount_, button.Interactable) = (coins, true);
        button.Label!.UpdateTokenAndRefresh(hasWon ? "GAME_CLIP_WON" : "GAME_CLIP_LOST", ("COINS", $"<sprite name=\"coin\"> {Utils.GetLocaleNumber(coins)}"));
        return true;
    }

    private void OnDoubleupPressed() => ShowRecoveryAds(DoubleupTooltip, "double_up_win");
    private void OnRecoverCoinsPressed() => ShowRecoveryAds(RecoverTooltip, "recover_coins");

    private void ShowRecoveryAds(Button button, string what)
    {
        TW.StatsController.CountV2("button", 1, what, "result_screen");
        SoundManager.Instance.PlayClickSound();
        AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(Take(button)), customParams: new() { ["Recovery"] = $"{totalAmount_}" });
    }

    private async Task Take(Button button)
    {
        if (await AdsController.Instance.Collect(button, closes: false) == null) return;
        // Nobody has to be comforted in the lobby any more, or to watch another one.
        (AdsController.Instance.SummaryPopupShown, AdsController.Instance.HasPlayed) = (true, false);
        // A rematch asks the seat's purse.
        Utils.ShowPurseAtTheTable();
        Log.Tell(Paid, totalAmount_);
        if (this.Exists()) Object.SetActive(false);
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with a clip after a game: above 1, the client offers one where the server leaves that to it.</summary>
    public const string DUZU_RECOVER_COINS_ADS = "duzu_recover_coins_ads";
}
