namespace Duzu;

/// <summary>A clip doubles what was won, or brings back what was lost: once for each game.</summary>
public sealed class GameClip : Component
{
    private const string Clips = AdsController.RewardedPlacements.REGAIN_COINS;

    private long coins_;
    private bool hasWon_;

    /// <summary>So many coins have come.</summary>
    public event Action<long>? Paid;

    private Button Button => GetComponent<Button>()!;

    protected override void OnCreated() => Button.Clicked += ShowRecoveryAds;

    /// <param name="coins">What the server would pay; 0 for nothing.</param>
    /// <param name="hasWon">The player has won that much.</param>
    /// <returns>Whether there is anything to have.</returns>
    public bool Offer(long coins, bool hasWon)
    {
        var games = GameController.Instance;
        var isOffered = coins > 0 && AdsController.Instance.IsVideoAvailable(Clips) && !games.IsPrivate() && !games.GetGameSummary().IsTournamentRoom();
        Object.SetActive(isOffered);
        if (!isOffered) return false;
        (coins_, hasWon_, Button.Interactable) = (coins, hasWon, true);
        Button.Label!.UpdateTokenAndRefresh(hasWon ? "GAME_CLIP_WON" : "GAME_CLIP_LOST", new Dictionary<string, string> { ["COINS"] = $"<sprite name=\"coin\"> {Utils.GetLocaleNumber(coins)}" });
        return true;
    }

    private void ShowRecoveryAds()
    {
        TW.StatsController.CountV2("button", 1, hasWon_ ? "double_up_win" : "recover_coins", "result_screen");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(Take()), customParams: new() { ["Recovery"] = $"{coins_}" });
    }

    private async Task Take()
    {
        if (await AdsController.Instance.Collect(Button, closes: false) == null) return;
        // Nobody has to be comforted in the lobby any more.
        AdsController.Instance.SummaryPopupShown = true;
        // A rematch asks the seat's purse.
        Utils.ApplyGameEconomyRewardUiEvent(new() { coins = (int)coins_ });
        Log.Tell(Paid, coins_);
        if (this.Exists()) Object.SetActive(false);
    }
}
