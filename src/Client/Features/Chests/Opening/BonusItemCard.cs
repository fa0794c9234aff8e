/*
 * Shows the offer of extra pieces and starts their purchase, with cash or with a clip.
 * SetupRewardCardUI fills the card and listens for clips until HideCard ends that. Both buying
 * methods first ask the popup whether the offer still stands, then show a spinner, which locks
 * both buttons until HideSpinner. The card grants nothing itself: it hands the request to a
 * controller, and AnimateBonusCardRotation makes room for the pieces afterwards.
 */
namespace Duzu;

/// <summary>The card for pieces that a chest offers beside its contents: for cash, or for whoever watches a clip.</summary>
public sealed class BonusItemCard : RewardCard<MysteryItemData>
{
    /// <summary>
    /// Turns must end on a quarter: the width is |cos(turned * 2π)|, so 2.25 turns give |cos(4.5π)|
    /// = 0 and the card is edge-on, thus invisible, when it is hidden. With 2 turns it would vanish
    /// at full width.
    /// </summary>
    private const float FadeTime = .25f, TurnTime = 1, Turns = 2.25f;

    [Bound] private Label AssetName = null!, costText = null!;
    [Bound] private Button cashButton = null!, watchAdsButton = null!;
    [Bound] private Frame mysteryItemCard = null!;
    [Bound] private CanvasGroup allTextGroup = null!;
    private MysteryItemData mysteryItemData_ = new();
    private ChestRewardPopup chestRewardPopup_ = null!;
    /// <summary>
    /// True from ShowSpinner to HideSpinner. Meanwhile news about clips must not enable the button
    /// again.
    /// </summary>
    private bool isAsking_;

    private static ChestAdsController Ads => ChestAdsController.Instance;

    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, MysteryItemData rewardInfo)
    {
        (chestRewardPopup_, mysteryItemData_) = (chestRewardPopup, rewardInfo);
        // Last throws on an empty list; the popup adds the offer to its rewards only if there are
        // pieces.
        var (thing, count) = rewardInfo.Pieces.Last();
        Face.SetReward(new(TokkaraPassReward.RewardType.fragments, rewardInfo.rarity, count) { assetId = thing });
        AssetName.UpdateTokenAndRefresh(InventoryController.Instance.FindCard(thing)?.Item.Title ?? "");
        costText.Text = Utils.GetLocaleNumber(rewardInfo.cost);
        HideCashSpinner();
        HideAdsSpinner();
        // Each button is hidden only by the other's way of paying, so any further value of CTAType
        // shows both.
        cashButton.Object.SetActive(rewardInfo.Way != CTAType.ADS);
        watchAdsButton.Object.SetActive(rewardInfo.Way != CTAType.CASH);
        (allTextGroup.Opacity, mysteryItemCard.Scale) = (1, new(1));
        // There may be a clip later, or none any more.
        Ads.SubscribeBonusAdsAvailabilityAction(HandleWatchAdsInteractable);
    }

    public override void HideCard()
    {
        Ads.ClearBonusAdsAvailabilityAction(HandleWatchAdsInteractable);
        Tweens.Kill(allTextGroup);
        Tweens.Kill(mysteryItemCard);
        base.HideCard();
    }

    private void HandleWatchAdsInteractable(bool isInteractable)
    {
        if (!isAsking_) watchAdsButton.Interactable = isInteractable;
    }

    private void ShowSpinner(Button button)
    {
        isAsking_ = true;
        cashButton.Interactable = watchAdsButton.Interactable = false;
        Utils.ShowSpinner(button.Object);
        SoundManager.Instance.PlayClickSound();
    }

    internal void HideCashSpinner() => HideSpinner(cashButton);
    internal void HideAdsSpinner() => HideSpinner(watchAdsButton);

    /// <summary>Removes the button's spinner, and lets the player choose again.</summary>
    private void HideSpinner(Button button)
    {
        isAsking_ = false;
        Utils.HideSpinner(button.Object);
        (cashButton.Interactable, watchAdsButton.Interactable) = (true, Ads.IsBonusItemAdsAvailable());
    }

    private void BuyBonusItemOnAds()
    {
        if (!chestRewardPopup_.CanGrantBonusItem() || Utils.CheckAndShowOfflinePopup()) return;
        chestRewardPopup_.PauseTap();
        ShowSpinner(watchAdsButton);
        TW.StatsController.CountV2("button", 1, "bonus_item_ads", "watchAds", chestRewardPopup_.GetChestInfo().chestId, "", "first_screen");
        Ads.TriggerBonusItemAds(mysteryItemData_);
    }

    private async Task BuyBonusItemOnCash()
    {
        if (!chestRewardPopup_.CanGrantBonusItem()) return;
        // Taken before the first await, so that the price the player confirms is also the price
        // sent with the purchase.
        var (chest, cost) = (chestRewardPopup_.GetChestInfo(), mysteryItemData_.cost);
        ShowSpinner(cashButton);
        TW.StatsController.CountV2("button", cost, "bonus_item_cash", "cash", chest.chestId);
        TW.StatsController.CountV2("popup", 1, "bonus_item_popup", "Cash Confirm", chest.chestId);
        var hasTooLittle = UserController.Instance.IsInsufficientCurrency("cash", cost);
        if (hasTooLittle) TW.StatsController.CountV2("popup", 1, "bonus_item_insufficient_cash");
        var agrees = await PurchaseConfirmation.Ask(ItemTypes.Cash, cost, "bonus_item_insufficient_cash");
        TW.StatsController.CountV2("button", 1, "bonus_item_confirmation", agrees || hasTooLittle ? "yes" : "no");
        // Whoever has gone on meanwhile wants it no more.
        if (!agrees || !IsRunning || !chestRewardPopup_.CanGrantBonusItem())
        {
            HideCashSpinner();
            return;
        }
        // Taps are not paused during the confirmation, which is why the offer is checked again
        // before this. From here the spinner stays on until the popup resets it or the card is set
        // up anew.
        chestRewardPopup_.PauseTap();
        await ChestController.Instance.BuyBonusItemOnCash(chest, cost);
    }

    /// <summary>Turns the card of the offer until it's gone; the pieces that were bought take its place.</summary>
    internal void AnimateBonusCardRotation(Action onComplete)
    {
        // The texts wait .25 s and fade for .25 s, then the card turns for 1 s: onComplete comes
        // after about 1.5 s, when the card is already hidden.
        allTextGroup.Fade(0, FadeTime).Ease(Ease.InQuad).Delay(FadeTime).OnComplete(() =>
            Tween.Number(0f, Turns, TurnTime, turned => mysteryItemCard.Scale = new(MathF.Abs(MathF.Cos(turned * MathF.Tau)), 1)).Ease(Ease.InSine)
                .Target(mysteryItemCard).OnComplete(() =>
                {
                    HideCard();
                    onComplete();
                }));
    }
}
