/*
 * Shows today's coins and claims them. Create fills in the text, the collect button asks through
 * Claim.Take, and an answer goes on to DailyBonusController.OnTaken, which ends the eligibility.
 * Closing runs TakeUnseen, which asks the server only while the bonus is still open.
 */
namespace Duzu;

/// <summary>Today's present. However it's closed, the player gets it.</summary>
public sealed class DailybonusPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string Clips = AdsController.RewardedPlacements.DAILY_BONUS;

    [Bound] private Label RewardText = null!;
    [Bound] private Frame Bag = null!;

    /// <summary>Ready to be shown.</summary>
    public static SceneObject? Create()
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.DAILY_BONUS_POPUP);
        // A popup that couldn't be made skips this and is returned as null.
        popup?.GetComponent<DailybonusPopup>()!.RewardText.UpdateTokenAndRefresh("GOT_COINS", new Dictionary<string, string> { ["NUM"] = Utils.GetNewLocaleNumber(DailyBonusController.Instance.GetCoinsReward()) });
        return popup;
    }

    public void OnPopupEnable() => TW.StatsController.CountV2("dailybonus_popup", 1, "open");

    private async Task OnCollectPressed(Button button)
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect");
        // The offer to double is passed along only while this placement has ads left; otherwise it
        // is null.
        var shown = AdsController.Instance.GetAdsCountLeft(Clips) > 0 ? SequentialGrantLayer.With(new("DAILY_BONUS_DOUBLE", static button => AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(Double(button))))) : null;
        if (await Claim.Take<PdbNewGrantFlowResponse>(button, DailyBonusController.Grant, from: Bag, shownBy: shown) is { } answer) DailyBonusController.Instance.OnTaken(answer);
    }

    /// <summary>The same once more.</summary>
    private static async Task Double(Button button)
    {
        if (await Claim.Take<AdPlacement>(button, "/ads/reward", new WatchedAd { placement = Clips }, closes: false) is not { } now) return;
        AdsController.Instance.Update(Clips, now);
        // Reached only when the claim brought an answer, so one success ends doubling from this
        // button.
        button.Interactable = false;
    }

    public void OnPopupDisable() => Log.Watch(DailyBonusController.Instance.TakeUnseen());
}
