/*
 * A card with one offer of extra pieces and up to two buttons, one for cash and one for a clip.
 * Init fills the card and starts a check, repeated every second, of whether a clip is there. A
 * request goes through Take, which blocks both buttons while it waits, then explains a failure or
 * hands what was granted to the callback given to Init. The flag isAsking_ is shared by Take and
 * the repeated check, so that the check can't free the clip button during a request.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Pieces that a chest offers beside its contents: for cash, or for whoever watches a clip.</summary>
public sealed class BonusItemCard : Component
{
    private const float TurnTime = .25f;

    [Bound] private GenericRewardIconCard Thing = null!;
    [Bound] private Label AssetName = null!, costText = null!;
    [Bound] private Button cashButton = null!, watchAdsButton = null!;
    private MysteryItemData mysteryItemData_ = new();
    private Action<DuzuRewards> taken_ = null!;
    private bool isAsking_;

    /// <param name="taken">Shows what the player has got.</param>
    public void Init(MysteryItemData offer, Action<DuzuRewards> taken)
    {
        (mysteryItemData_, taken_) = (offer, taken);
        // Only the first entry of Pieces is shown and counted; an offer without any throws here.
        var (thing, count) = offer.Pieces.First();
        Thing.SetReward(new(TokkaraPassReward.RewardType.fragments, offer.rarity, count) { assetId = thing });
        AssetName.UpdateTokenAndRefresh(InventoryController.Instance.FindCard(thing)?.Item.Title ?? "");
        costText.Text = Utils.GetLocaleNumber(offer.cost);
        // Each button is hidden only by the other's way, so an offer that is neither ADS nor CASH
        // shows both.
        cashButton.Object.SetActive(offer.Way != CTAType.ADS);
        watchAdsButton.Object.SetActive(offer.Way != CTAType.CASH);
        // Clears what an earlier Init has scheduled before the check starts afresh, at once and
        // then every second.
        CancelAll();
        Schedule(HandleWatchAdsInteractable, 0, 1);
    }

    /// <summary>There may be a clip later, or none any more.</summary>
    private void HandleWatchAdsInteractable()
    {
        if (!isAsking_) watchAdsButton.Interactable = ChestAdsController.Instance.IsBonusItemAdsAvailable();
    }

    private async Task BuyBonusItemOnCash()
    {
        // Counted before the player agrees to the price, so the number holds taps and not
        // purchases.
        TW.StatsController.CountV2("button", mysteryItemData_.cost, "bonus_item_cash", "cash");
        if (await ChestPopup.Agree(mysteryItemData_.cost, "bonus_item_insufficient_cash")) await Take<BonusItemPurchaseResponse>(cashButton, "/user/grantBonusItem");
    }

    private void BuyBonusItemOnAds()
    {
        TW.StatsController.CountV2("button", 1, "bonus_item_ads", "watchAds", "", "", "first_screen");
        ChestAdsController.Instance.TriggerBonusItemAds(() => Log.Watch(Take<DummyPayload>(watchAdsButton, AdsController.Reward, AdsController.Instance.Report)));
    }

    /// <summary>It turns away, and what was bought takes its place.</summary>
    internal Tween AnimateBonusCardRotation() => Frame.Scale(new Vector2(0, Frame.Scale.Y), TurnTime).Ease(Ease.InQuad).OnComplete(() => Object.SetActive(false));

    private async Task<T?> Take<T>(Button button, string path, object? request = null) where T : class, new()
    {
        if (Utils.CheckAndShowOfflinePopup()) return null;
        // Set before the buttons are blocked: the check may run while the answer is awaited and
        // would otherwise make the clip button usable again.
        isAsking_ = true;
        foreach (var way in new[] { cashButton, watchAdsButton }) way.Interactable = false;
        Utils.ShowSpinner(button.Object);
        var answer = await Server.Call<T>(path, request);
        Utils.HideSpinner(button.Object);
        (isAsking_, cashButton.Interactable) = (false, true);
        // Asks at once instead of leaving the clip button blocked until the next check; it works
        // only after isAsking_ is false again.
        HandleWatchAdsInteractable();
        if (!answer.Success) Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // Who has gone on finds it among their things.
        else if (IsRunning && answer.Granted is { } granted) taken_(granted);
        return answer.Payload;
    }
}
