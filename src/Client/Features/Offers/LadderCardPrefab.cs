namespace Duzu;

/// <summary>One step of a ladder: what it brings, and what it takes when it's its turn.</summary>
public sealed class LadderCardPrefab : Component
{
    private const float InitLockScale = 1, UnlockLockScale = 1.5f, UnlockTime = .3f, LockedTextTime = 2.5f, LockedTextWay = 120;

    [Bound] private SceneObject RewardView = null!, PaidDiscountLayer = null!;
    [Bound] private Picture LockImg = null!;
    [Bound] private BundleItemCard rewardImage = null!;
    [Bound] private Label PaidLayerText = null!, DiscountValText = null!, DiscountLayerCrossPriceText = null!;
    /// <summary>Rises from a step that was tapped too early.</summary>
    [Bound] private CanvasGroup LockedLayerObj = null!;
    [Bound] private Button freeButton = null!;
    [Bound] private OfferButton paidButton = null!;
    private LadderSaleAbstract _ladderSaleController = null!;
    private TierReward tierReward = new();
    private int tierNumber;
    private bool isLocked;

    protected override void OnCreated()
    {
        paidButton.Pressed = () => CountButton("claim");
        freeButton.Clicked += OnClaimButtonClicked;
        LockImg.GetComponent<Button>()!.Clicked += OnLockImgClicked;
    }

    protected override void OnDisabled() => LockedLayerObj.Object.SetActive(false);

    public void Initialize(int tierNumber, LadderSaleAbstract ladderSaleAbstract, bool isLocked)
    {
        (this.tierNumber, _ladderSaleController, tierReward) = (tierNumber, ladderSaleAbstract, ladderSaleAbstract.getTierReward(tierNumber) ?? new());
        BundleItemCard.Fill(rewardImage, RewardView, LadderSaleAbstract.RewardsOf(tierReward));
        if (tierReward.Pack is { } pack)
        {
            PaidLayerText.UpdateTextAndRefresh(BundleController.PriceOf(pack.pkgId, pack.prices));
            paidButton.Set(pack.pkgId, pack.prices, ladderSaleAbstract.Id);
        }
        PaidDiscountLayer.SetActive(tierReward.DiscountIapPack != null);
        DiscountValText.Text = $"−{tierReward.DiscountPercent}%";
        DiscountLayerCrossPriceText.Text = tierReward.IapPack is { } before ? BundleController.PriceOf(tierReward.DiscountIapPack?.cutPkgId ?? "", before.prices) : "";
        Tweens.Kill(LockImg.Frame);
        LockImg.Frame.Scale = new(InitLockScale);
        IsLockActive(isLocked);
    }

    public void IsLockActive(bool isLocked)
    {
        this.isLocked = isLocked;
        LockImg.Object.SetActive(isLocked);
        var looks = GetComponent<Looks>()!;
        looks.Set("next", !isLocked);
        var isLast = isLocked && tierNumber == _ladderSaleController.Tiers.Count - 1;
        looks.Set("last", isLast);
        foreach (var reward in RewardView.GetComponentsInChildren<BundleItemCard>()) reward.GetComponent<Looks>()!.Set("onDark", isLast);
        RefreshActionLayerUi();
    }

    /// <summary>A price, clips, or a word for what is free; a button only when it's its turn.</summary>
    public void RefreshActionLayerUi()
    {
        var (isSold, clips) = (tierReward.Pack != null, _ladderSaleController.Ads.GetAdsRemaining(tierNumber));
        PaidLayerText.Object.SetActive(isLocked);
        paidButton.Object.SetActive(!isLocked && isSold);
        freeButton.Object.SetActive(!isLocked && !isSold);
        Tell(freeButton.Label!, clips, "COLLECT_TEXT");
        if (!isSold) Tell(PaidLayerText, clips, "FREE_TOKEN");

        static void Tell(Label label, int clips, string free) => label.UpdateTokenAndRefresh(clips > 0 ? "LADDER_WATCH" : free, new Dictionary<string, string> { ["NUM"] = $"{clips}" });
    }

    private void OnClaimButtonClicked()
    {
        CountButton("claim");
        if (_ladderSaleController.Ads.GetAdsRemaining(tierNumber) > 0) _ladderSaleController.Ads.HandlePurchaseAction(freeButton, RewardView.Frame);
        else Log.Watch(_ladderSaleController.ClaimLadderSaleReward(freeButton, RewardView.Frame));
    }

    private void OnLockImgClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_SHAKE, SOUNDPOOL.COMMON);
        Utils.PunchScale(LockImg.Object, .2f, .4f);
        CountButton("locked");
        // It rises over the others; in a row that would change their order.
        if (Object.Parent?.GetComponent<Row>() == null) Object.MoveToFront();
        Tweens.Kill(LockedLayerObj);
        Tweens.Kill(LockedLayerObj.Frame);
        LockedLayerObj.Object.SetActive(true);
        (LockedLayerObj.Opacity, LockedLayerObj.Frame.AnchoredPosition) = (1, default);
        LockedLayerObj.Frame.MoveAnchoredY(LockedTextWay, LockedTextTime).Ease(Ease.OutQuad);
        LockedLayerObj.Fade(0, LockedTextTime).Ease(Ease.InQuad).OnComplete(() => LockedLayerObj.Object.SetActive(false));
    }

    /// <summary>Its lock springs open.</summary>
    public void PlayUnLockAnimationOnce()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_UNLOCK_2, SOUNDPOOL.COMMON);
        LockImg.Frame.Scale(UnlockLockScale, UnlockTime).Ease(Ease.OutBack).OnComplete(() =>
        {
            IsLockActive(false);
            Utils.PunchScale(Object, .06f, .4f);
        });
    }

    private void CountButton(string state)
    {
        var reward = LadderSaleAbstract.RewardsOf(tierReward).First();
        TW.StatsController.CountV2("button", tierNumber, $"{_ladderSaleController.Id}_card", "primary_btn", $"{reward.type}_{(reward.IsMoney ? $"{reward.point}" : reward.GetId())}", tierReward.Pack?.pkgId ?? (tierReward.Clips > 0 ? "ads" : "free"), state);
    }
}
