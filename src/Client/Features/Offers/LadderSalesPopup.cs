/*
 * Shows a ladder as four cards that are used over and over, with the next step at the foot. Create
 * makes the popup and hands it the ladder, and OnPopupEnable then draws everything and follows
 * changes. When the ladder moves on by one step, a routine slides the foot's card out and puts it
 * back on top; any other change of steps is redrawn at once. The fields shown_ and drawn_ hold
 * what is on screen, and comparing them with the ladder decides which of the two happens.
 */
using System.Collections;
using Vantor;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LADDER_SALES_POPUP = Add("Popups/Lobby/LadderSalesPopup");
}

/// <summary>A ladder: the next step at its foot, and three that follow. What was taken slides away, and the others come down.</summary>
public sealed class LadderSalesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Prizes = 3;
    private const float RowHeight = 150, Gap = 16, SlideTime = .5f, ProgressTime = .3f,
        JumpTime = .35f, JumpWay = 60;

    [Bound] private Label Plate = null!, Sum = null!, ladderProgressTxt = null!;
    [Bound] private ProgressBar ladderProgressSlider = null!;
    [Bound] private OfferClock timerUI = null!;
    [Bound] private Frame Ladder = null!;
    [Bound] private Picture bannerImage = null!, borderSpriteLeft = null!, borderSpriteRight = null!;
    [Bound] private BundleScene TopRewards = null!;
    [Bound] private LadderCardPrefab firstCard = null!, secondCard = null!, thirdCard = null!, forthCard = null!;
    /// <summary>Shown when all steps have been taken.</summary>
    [Bound] private CanvasGroup canvasGroup = null!;
    /// <summary>The steps that are seen, from the foot up.</summary>
    private LadderCardPrefab[] cards_ = [];
    /// <summary>
    /// Init has to set this before the popup is enabled, as OnPopupEnable reads it at once.
    /// </summary>
    private LadderSaleAbstract _ladderSaleController = null!;
    /// <summary>The step at the foot.</summary>
    private int shown_;
    /// <summary>The ladder's steps as they are drawn: the server may give it others while the popup is open.</summary>
    private IReadOnlyList<TierReward> drawn_ = [];
    /// <summary>
    /// Set while cards slide. Until it is null again, ladder changes and layout changes leave the
    /// cards alone.
    /// </summary>
    private Routine? sliding_;

    /// <summary>
    /// Makes the popup without showing it, so a caller can still add to it, such as tracking data;
    /// null when there is no popup to be had.
    /// </summary>
    public static SceneObject? Create(LadderSaleAbstract ladder)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LADDER_SALES_POPUP);
        popup?.GetComponent<LadderSalesPopup>()!.Init(ladder);
        return popup;
    }

    public static void Show(LadderSaleAbstract ladder)
    {
        if (Create(ladder) is { } popup) PopupController.Instance.ShowPopup(popup);
    }

    public void Init(LadderSaleAbstract ladder) => _ladderSaleController = ladder;

    public void OnPopupEnable()
    {
        Follow(LadderSaleFeatureController.Instance.Changed, OnLadderChanged);
        if (_ladderSaleController is LadderSaleAbstractWithPurchaseHandlers handled)
            Follow(handled.OnTierPurchaseRequirementUpdated, RefreshCurrentTierPurchaseRequirement);
        // Slides change the order of this array, so each opening starts again from the foot up.
        cards_ = [firstCard, secondCard, thirdCard, forthCard];
        var ladder = _ladderSaleController;
        if (!ladder.IsRunning)
        {
            Hide();
            return;
        }
        // A running ladder has at least one step, so its list differs from this empty one and
        // RefreshState draws the top rewards anew.
        drawn_ = [];
        // The standard look comes first, as the ladder's own may arrive later. By then the popup
        // may have been given another ladder, hence the check in the callback.
        UpdateThemeData(null);
        LadderTheme.Load(ladder, theme =>
        {
            if (_ladderSaleController == ladder) UpdateThemeData(theme);
        });
        RefreshState();
    }

    /// <summary>
    /// If the field stayed set, a popup opened again would take itself to be sliding and ignore
    /// changes.
    /// </summary>
    public void OnPopupDisable() => ComponentExtensions.StopSafely(ref sliding_);

    /// <summary>
    /// Each part falls back by itself: a theme with a scene but no rail gets its own scene and the
    /// standard rail. With null, all of them are standard.
    /// </summary>
    private void UpdateThemeData(LadderTheme? theme)
    {
        (bannerImage.Art, bannerImage.Image) = (theme?.Scene == null ? "Art/ladder-scene" : "", theme?.Scene);
        foreach (var border in new[] { borderSpriteLeft, borderSpriteRight })
            (border.Art, border.Image) = (theme?.Rail == null ? "Art/ladder-rail" : "", theme?.Rail);
        Plate.UpdateTokenAndRefresh(theme?.Title ?? _ladderSaleController.Title);
    }

    /// <summary>
    /// With step 2 at the foot, a pointer of 3 starts the slide, while 4 or a new list of steps
    /// redraws all. Lists are compared by reference, and each configuration read makes a new one. A
    /// change during a slide can be passed over because the slide compares again at its end, but a
    /// ladder that is over closes the popup even then.
    /// </summary>
    private void OnLadderChanged()
    {
        var ladder = _ladderSaleController;
        if (!ladder.IsRunning) Hide();
        else if (sliding_ != null) return;
        else if (ladder.LadderProgressPointer == shown_ + 1) sliding_ = StartRoutine(PlayCardDestroyAnimation());
        else if (ladder.LadderProgressPointer != shown_ || ladder.Tiers != drawn_) RefreshState();
        else cards_[0].RefreshActionLayerUi();
    }

    private void RefreshCurrentTierPurchaseRequirement(int tierPointer)
    {
        // A watched clip changes only what the step at the foot still asks for, so nothing else is
        // drawn again.
        if (tierPointer == _ladderSaleController.LadderProgressPointer) cards_[0].RefreshActionLayerUi();
    }

    private void RefreshState()
    {
        var ladder = _ladderSaleController;
        shown_ = ladder.LadderProgressPointer;
        // Takes the first reward of each banner step, up to three. This must come before drawn_ is
        // set, or the lists would always look the same.
        if (ladder.Tiers != drawn_)
            TopRewards.Show(ladder.getTopRewardIds().SelectMany(tier => LadderSaleAbstract.RewardsOf(tier).Take(1)).Take(Prizes));
        drawn_ = ladder.Tiers;
        var sold = ladder.Tiers.Where(tier => tier.Pack != null).ToArray();
        Sum.UpdateTokenAndRefresh(sold.Any(tier => tier.DiscountIapPack != null) ? "LADDER_SUM_SAVING" : "LADDER_SUM",
            ("PRICE", SumOf(sold.Select(tier => tier.Pack!))), ("WORTH", SumOf(sold.Select(tier => tier.IapPack!))));
        ladderProgressTxt.UpdateTextAndRefresh($"{shown_}/{ladder.Tiers.Count}");
        (ladderProgressSlider.Max, ladderProgressSlider.Value) = (ladder.Tiers.Count, shown_);
        timerUI.Count(() => ladder.PurchaseInited ? ladder.SecondsLeft : 0, Hide);
        foreach (var (i, card) in cards_.Index()) Fill(card, i);
        Arrange();
        canvasGroup.Object.SetActive(ladder.hasCollectedAllRewards());
        // A fade that was cut short may have left this below 1.
        canvasGroup.Opacity = 1;
    }

    /// <summary>
    /// Places beyond the last step are hidden: with 10 steps and step 8 at the foot, two cards show
    /// steps 8 and 9 and the other two are off. Only the foot's card is unlocked.
    /// </summary>
    private void Fill(LadderCardPrefab card, int place)
    {
        var tier = shown_ + place;
        card.Object.SetActive(tier < _ladderSaleController.Tiers.Count);
        if (card.Object.ActiveSelf) card.Initialize(tier, _ladderSaleController, isLocked: place > 0);
    }

    /// <summary>
    /// Adds the prices place by place: [1, 10] and [2, 20] give [3, 30], and no packs give [0, 0].
    /// Zip stops at the shorter list, so each pack needs both numbers.
    /// </summary>
    private static string SumOf(IEnumerable<IapPack> packs) =>
        BundleController.PriceOf("", packs.Select(pack => pack.prices)
            .Aggregate(new double[2], (sum, prices) => [.. sum.Zip(prices, (all, one) => all + one)]));

    private IEnumerator PlayCardDestroyAnimation()
    {
        // Raised before anything moves, so that Fill later gives the returning card the step three
        // above the new foot.
        shown_++;
        cards_[0].Frame.MoveAnchoredX(Ladder.Width, SlideTime).Ease(Ease.InCubic);
        for (var i = 1; i < cards_.Length; i++) cards_[i].Frame.MoveAnchoredY(HeightOf(i - 1), SlideTime).Ease(Ease.InOutQuad);
        yield return Wait.Seconds(SlideTime);
        // The one that has gone comes back as the highest.
        cards_ = [.. cards_[1..], cards_[0]];
        // The other cards keep their steps. The new foot is still drawn as locked until the unlock
        // animation at the end.
        Fill(cards_[^1], cards_.Length - 1);
        // Tweens still running would move the cards away again after Arrange has set their places.
        foreach (var card in cards_) Tweens.Kill(card.Frame);
        Arrange();
        var count = _ladderSaleController.Tiers.Count;
        ladderProgressTxt.UpdateTextAndRefresh($"{shown_}/{count}");
        Utils.PunchScale(ladderProgressTxt.Object, .2f, ProgressTime);
        yield return ladderProgressSlider.Run(shown_, ProgressTime);
        // Cleared before the last comparison, so that later changes are handled by OnLadderChanged
        // again. If the ladder moved on further or got new steps during the slide, RefreshState
        // catches up here.
        sliding_ = null;
        if (shown_ == count) TriggerCongratsAnimation();
        else if (shown_ == _ladderSaleController.LadderProgressPointer && drawn_ == _ladderSaleController.Tiers) cards_[0].PlayUnLockAnimationOnce();
        else RefreshState();
    }

    private void TriggerCongratsAnimation()
    {
        canvasGroup.Object.SetActive(true);
        canvasGroup.Opacity = 0;
        canvasGroup.Fade(1, JumpTime);
        // Starts the hop from the resting place, even if an earlier one was left halfway.
        canvasGroup.Frame.AnchoredPosition = default;
        new Sequence().Append(canvasGroup.Frame.MoveAnchoredY(JumpWay, JumpTime).Ease(Ease.OutQuad))
            .Append(canvasGroup.Frame.MoveAnchoredY(0, JumpTime).Ease(Ease.InQuad)).Target(canvasGroup.Frame);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    protected override void OnRectChanged()
    {
        // Arranging during a slide would make the cards jump to their places; the slide arranges
        // them itself when it ends.
        if (sliding_ == null) Arrange();
    }

    /// <summary>
    /// A place takes 150 for the card and 16 for the gap, so the cards stand at 16, 182, 348 and
    /// 514.
    /// </summary>
    private float HeightOf(int place) => Gap + place * (RowHeight + Gap);

    private void Arrange()
    {
        // The layout can change before OnPopupEnable has filled the array; without cards the
        // ladder would shrink to a single gap.
        if (cards_.Length == 0) return;
        // The height of a fifth place, 680, leaves one gap above the fourth card, which ends at
        // 664.
        Ladder.Height = HeightOf(cards_.Length);
        foreach (var (i, card) in cards_.Index())
        {
            card.Frame.Height = RowHeight;
            card.Frame.AnchoredPosition = new(0, HeightOf(i));
        }
    }
}
