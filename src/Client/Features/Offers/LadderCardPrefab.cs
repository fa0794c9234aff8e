/*
 * Shows one step of a ladder and handles the presses on it. Initialize takes the step's data from
 * the ladder's controller and ends in IsLockActive, which sets the looks and calls
 * RefreshActionLayerUi to choose between price, free button and a section such as the one for
 * clips. A section that has something to show registers itself with the card and hides the free
 * button; its presses come back through the card and go to the ladder's handler for that step.
 * Inventory updates repeat only the last part, the choice of the button.
 */
namespace Duzu;

/// <summary>The card of a ladder's step: its rewards, and what the step takes.</summary>
public class LadderCardPrefab : Component
{
    private const float initLockScale = 1, unlockLockScale = 1.5f, UnlockTime = .3f;

    [Bound] protected SceneObject RewardView = null!, FreeLayer = null!, PaidLayer = null!, PaidDiscountLayer = null!;
    [Bound] protected Button LockImgButton = null!;
    [Bound] protected BundleItemCard rewardImage = null!;
    [Bound] protected Label PaidLayerBuyButtonText = null!, DiscountValText = null!, DiscountLayerCrossPriceText = null!;
    /// <summary>The note that rises from a step when it's tapped while it's still locked.</summary>
    [Bound] protected CanvasGroup LockedLayerObj = null!;
    [Bound] protected Button freeButton = null!;
    [Bound] protected OfferButton paidButton = null!;
    [Bound] protected LadderCardAdsSection AdsLayer = null!;
    /// <summary>The sections that replace the button of a free step, as long as something has to be done for the step, such as watching clips.</summary>
    private Dictionary<PurchaseType, LadderCardPurchaseSection> _purchaseRequirementSectionMap = [];
    /// <summary>
    /// Null while no section is shown. The section sets it through AssignActivePurchaseSection, and
    /// each refresh clears it first.
    /// </summary>
    private LadderCardPurchaseSection? _activePurchaseSection;
    private LadderSaleAbstract _ladderSaleController = null!;
    private TierReward tierReward = new();
    /// <summary>
    /// Counted from 0: the last of 10 steps is 9.
    /// </summary>
    private int tierNumber;
    private bool isLocked;

    /// <summary>How far the note on a locked step rises.</summary>
    protected virtual float getMoveDistanceForLockedAnimText() => 200;
    /// <summary>For how many seconds the note on a locked step rises.</summary>
    protected virtual float getTimeForLockedAnimText() => 2.5f;

    protected override void OnCreated()
    {
        // A purchase type without an entry here gets no section, and the step keeps its usual
        // button.
        _purchaseRequirementSectionMap = new() { [PurchaseType.ADS] = AdsLayer };
        // Only counts the press; the card itself starts no purchase here.
        paidButton.Pressed = () => CountButton("claim");
        // Added here and not in Initialize, which can run again for another step and would then
        // add the handlers twice.
        freeButton.Clicked += OnClaimButtonClicked;
        LockImgButton.Clicked += OnLockImgClicked;
    }

    /// <summary>
    /// An inventory update can change whether the buttons may be pressed.
    /// </summary>
    protected override void OnEnabled() => Follow(InventoryController.Instance.OnInventoryUpdate, RefreshActionLayerUi);

    protected override void OnDisabled()
    {
        // The note's fading may be cut short when the card is disabled; without this it could
        // still be there when the card returns.
        LockedLayerObj.Object.SetActive(false);
    }

    public void Initialize(int tierNumber, LadderSaleAbstract ladderSaleAbstract, bool isLocked)
    {
        (this.tierNumber, _ladderSaleController, tierReward) = (tierNumber, ladderSaleAbstract, ladderSaleAbstract.getTierReward(tierNumber) ?? new());
        // Must come before the loop, which gives the reward cards found in the view their preview
        // action.
        BundleItemCard.Fill(rewardImage, RewardView, LadderSaleAbstract.RewardsOf(tierReward));
        foreach (var reward in RewardView.GetComponentsInChildren<BundleItemCard>())
            (reward.Previewed, reward.Source) = (OnPreviewButtonClicked, ladderSaleAbstract.getLadderCardStatsName());
        if (tierReward.Pack is { } pack) paidButton.Set(pack.pkgId, pack.prices, ladderSaleAbstract.getLadderCardPaymentSourceNanme());
        PaidDiscountLayer.SetActive(tierReward.DiscountIapPack != null);
        // Needs both packs with at least one price and compares the last price of each. A
        // percentage given by the step itself goes before the reckoned one; 30 is shown as "−30%".
        // Without both packs it's 0, which hides the note.
        var percent = tierReward is { DiscountIapPack.prices: [.., var price], IapPack.prices: [.., var worth] }
            ? tierReward.DiscountPercent ?? IapPack.PercentOff(price, worth)
            : 0;
        DiscountValText.Object.Parent!.SetActive(percent > 0);
        DiscountValText.Text = $"−{percent}%";
        DiscountLayerCrossPriceText.Text = tierReward.IapPack is { } before
            ? BundleController.PriceOf(tierReward.DiscountIapPack?.cutPkgId ?? "", before.prices)
            : "";
        // A card used again may still have a lock that is growing or has stayed at 1.5 from
        // PlayUnLockAnimationOnce.
        Tweens.Kill(LockImgButton.Frame);
        LockImgButton.Frame.Scale = new(initLockScale);
        IsLockActive(isLocked);
    }

    public void IsLockActive(bool isLocked)
    {
        this.isLocked = isLocked;
        LockImgButton.Object.SetActive(isLocked);
        var looks = GetComponent<Looks>()!;
        looks.Set("next", !isLocked);
        // Only a locked step gets the look of the last one. Once it's open it looks like any next
        // step.
        var isLast = isLocked && tierNumber == _ladderSaleController.getTotalTierCount() - 1;
        looks.Set("last", isLast);
        foreach (var reward in RewardView.GetComponentsInChildren<BundleItemCard>()) reward.GetComponent<Looks>()!.Set("onDark", isLast);
        RefreshActionLayerUi();
    }

    /// <summary>
    /// Shows what the step takes: a price, clips, or nothing. Only the next step has a button, which works once the pictures of its rewards are there.
    /// </summary>
    public void RefreshActionLayerUi()
    {
        // The card follows the inventory as soon as it's enabled, which can be before Initialize
        // has given it a ladder.
        if (_ladderSaleController == null) return;
        var isSold = tierReward.Pack != null;
        // A locked step has no button, but this layer tells what it will take: its price, its
        // clips, or that it's free.
        PaidLayer.SetActive(isLocked);
        if (isSold) PaidLayerBuyButtonText.UpdateTextAndRefresh(BundleController.PriceOf(tierReward.Pack!.pkgId, tierReward.Pack.prices));
        else ChangeToFree();
        paidButton.Object.SetActive(!isLocked && isSold);
        // Switched on for every open step without a price; a section with something left to do
        // switches it off again below, so this order matters.
        FreeLayer.SetActive(!isLocked && !isSold);
        // Hides the sections first, because the chosen one stays away by simply not showing
        // itself.
        foreach (var section in _purchaseRequirementSectionMap.Values) section.Hide();
        _activePurchaseSection = null;
        if (!isLocked)
            _purchaseRequirementSectionMap.GetValueOrDefault(tierReward.ResolvePurchaseType())?.ShowPurchaseSectionForTier(this,
                _ladderSaleController, tierNumber);
        var isThere = LadderSaleAbstract.RewardsOf(tierReward).All(RewardAssets.EnsureAssetAvailable);
        freeButton.Interactable = isThere;
        // A pack that is already paid for can't be pressed again. A step without a pack asks with
        // an empty id, and its paid button is hidden anyway.
        paidButton.GetComponent<Button>()!.Interactable = isThere && !PaymentController.Instance.IsPaid(tierReward.Pack?.pkgId ?? "");
    }

    internal void AssignActivePurchaseSection(LadderCardPurchaseSection section)
    {
        _activePurchaseSection = section;
        FreeLayer.SetActive(false);
    }

    private void ChangeToFree()
    {
        // With 3 clips left the text names the 3; with 0 the step is called free.
        var clips = LadderCardAdsSection.GetAdsRemaining(_ladderSaleController, tierNumber);
        PaidLayerBuyButtonText.UpdateTokenAndRefresh(clips > 0 ? "LADDER_WATCH" : "FREE_TOKEN", ("NUM", $"{clips}"));
    }

    private void OnClaimButtonClicked()
    {
        CountButton("claim");
        Log.Watch(_ladderSaleController.ClaimLadderSaleReward(freeButton, RewardView.Frame));
    }

    internal void HandlerPurchaseActionFromActiveSection()
    {
        // Counted before the check below, so a press counts even when no section is active.
        CountButton("claim");
        // Once nothing is left to be done, the free button replaces the section's own.
        if (_activePurchaseSection != null)
            (_ladderSaleController as LadderSaleAbstractWithPurchaseHandlers)?.GetActivePurchaseRequirementHandler(tierNumber)?.HandlePurchaseAction(tierNumber,
                freeButton, RewardView.Frame);
    }

    private void OnLockImgClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_SHAKE, SOUNDPOOL.COMMON);
        Utils.PunchScale(LockImgButton.Object, .2f, .4f);
        CountButton("locked");
        // It rises over the others; in a row that would change their order.
        if (Object.Parent?.GetComponent<Row>() == null) Object.MoveToFront();
        // The movements of an earlier tap have to end first, or its fading could hide the note
        // that this tap brings up.
        Tweens.Kill(LockedLayerObj);
        Tweens.Kill(LockedLayerObj.Frame);
        LockedLayerObj.Object.SetActive(true);
        (LockedLayerObj.Opacity, LockedLayerObj.Frame.AnchoredPosition) = (1, default);
        // Rising and fading take equally long, so the note is gone when it reaches the top: 200 up
        // in 2.5 seconds here, 50 in 1 second on a StarterLadderCard.
        LockedLayerObj.Frame.MoveAnchoredY(getMoveDistanceForLockedAnimText(), getTimeForLockedAnimText()).Ease(Ease.OutQuad);
        LockedLayerObj.Fade(0, getTimeForLockedAnimText()).Ease(Ease.InQuad).OnComplete(() => LockedLayerObj.Object.SetActive(false));
    }

    /// <summary>Springs the step's lock open.</summary>
    public void PlayUnLockAnimationOnce()
    {
        // The step counts as locked until the lock has finished growing after .3 seconds; then
        // IsLockActive hides the lock and brings the button.
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_UNLOCK_2, SOUNDPOOL.COMMON);
        LockImgButton.Frame.Scale(unlockLockScale, UnlockTime).Ease(Ease.OutBack).OnComplete(() =>
        {
            IsLockActive(false);
            Utils.PunchScale(Object, .06f, .4f);
        });
    }

    private void OnPreviewButtonClicked(TokkaraPassReward reward)
    {
        Count("button", "asset_preview");
        // Those two have popups of their own.
        if (reward.type is not (TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.board)) Count("popup", "asset_preview_popup");

        void Count(string counter, string kingdom) => TW.StatsController.CountV2(counter, tierNumber, kingdom, $"{reward.type}", reward.GetId(),
            _ladderSaleController.getLadderCardStatsName(), tierReward.Pack?.pkgId ?? "reward");
    }

    private void CountButton(string state)
    {
        // A step is counted under its first reward, so it must have at least one.
        var reward = LadderSaleAbstract.RewardsOf(tierReward).First();
        TW.StatsController.CountV2("button", tierNumber, _ladderSaleController.getLadderCardStatsName(), "primary_btn",
            $"{reward.type}_{LadderSaleAbstract.getRewardStatsValue(reward)}", tierReward.Pack?.pkgId ?? (tierReward.Clips > 0 ? "ads" : "free"), state);
    }
}

/// <summary>A step in the store, where there is less room above it.</summary>
public sealed class StarterLadderCard : LadderCardPrefab
{
    protected override float getMoveDistanceForLockedAnimText() => 50;
    protected override float getTimeForLockedAnimText() => 1;
}

/// <summary>What is to be done for a step before it's free.</summary>
public abstract class LadderCardPurchaseSection : Component
{
    /// <summary>Shows what is to be done; stays away when nothing is left.</summary>
    public abstract void ShowPurchaseSectionForTier(LadderCardPrefab owner, LadderSaleAbstract ladderSale, int tierPointer);
    public void Hide() => Object.SetActive(false);
}

/// <summary>The clips that are to be watched for a step.</summary>
public sealed class LadderCardAdsSection : LadderCardPurchaseSection
{
    [Bound] private Button AdsButton = null!;
    [Bound] private Label AdsButtonText = null!;
    /// <summary>
    /// The card that showed this section last; it receives the presses.
    /// </summary>
    private LadderCardPrefab? owner_;

    /// <summary>
    /// The owner is set before the section becomes visible, so it's there when the button can be
    /// pressed.
    /// </summary>
    protected override void OnCreated() => AdsButton.Clicked += () => owner_!.HandlerPurchaseActionFromActiveSection();

    /// <summary>
    /// Gives 0 when the ladder has no handlers, when the step has none, or when the handler is for
    /// something other than clips.
    /// </summary>
    internal static int GetAdsRemaining(LadderSaleAbstract ladderSale, int tierPointer) =>
        ((ladderSale as LadderSaleAbstractWithPurchaseHandlers)?.GetActivePurchaseRequirementHandler(tierPointer)
            as LadderSaleAdsPurchaseRequirementHandler)?.GetAdsRemaining(tierPointer) ?? 0;

    public override void ShowPurchaseSectionForTier(LadderCardPrefab owner, LadderSaleAbstract ladderSale, int tierPointer)
    {
        // With nothing left the section stays hidden, as the card left it, and doesn't register,
        // so the free button remains.
        if (GetAdsRemaining(ladderSale, tierPointer) is not (> 0 and var left)) return;
        owner_ = owner;
        owner.AssignActivePurchaseSection(this);
        Object.SetActive(true);
        ApplyAdsCount(left);
    }

    private void ApplyAdsCount(int adsRemaining)
    {
        // The number is shown from 2 clips on; for a single one the button is enough.
        AdsButtonText.Object.SetActive(adsRemaining > 1);
        AdsButtonText.UpdateTokenAndRefresh("WATCH_AD_POPUP_TXT02", ("NUM", $"{adsRemaining}"));
    }
}
