/*
 * Lets the player pick the required number of items from a bundle and sends that choice along with
 * the purchase. Create builds the popup and calls Init, which deals one CustomBundleItemCard for
 * each option; OnPopupEnable then starts the clock and the intro, during which clicks are ignored.
 * After that each click changes selectedItems and goes through UpdateSelectionState, the one place
 * that brings ticks, text, buy button, arrow and preview in line with it. OnPopupDisable stops the
 * looping animations and counts a close unless the bundle was bought.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CUSTOM_BUNDLES_POPUP = Add("Popups/Lobby/CustomBundles");
}

/// <summary>A bundle of which the player chooses a part. What was chosen last is seen in play.</summary>
public sealed class CustomBundlesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string PurchaseSource = "customBundlePopup";
    private const int FramesToFold = 3;
    /// <summary>
    /// The times are in seconds. The intro of a card takes GrowTime + HoldTime + FlyTime, which is
    /// 1.45 in all.
    /// </summary>
    private const float GrowTime = .35f, HoldTime = .5f, FlyTime = .6f, GrownScale = 1.2f, Fan = 90, ArrowWay = 12, ArrowTime = .4f, LayoutTime = .1f,
        PulseScale = .82f, PulseTime = .5f;

    [Bound] private Label Plate = null!, selectionText = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private ItemPreviewComponent itemPreview = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private SceneObject introBundleContents = null!;
    [Bound] private BundlePopupCard Item = null!;
    [Bound] private Grid optionalItemsParent = null!;
    [Bound] private CustomBundleItemCard optionalItem = null!;
    [Bound] private OfferButton purchaseBuyButton = null!;
    /// <summary>Covers the price until enough is chosen.</summary>
    [Bound] private SceneObject selectionRequiredBuyButton = null!;
    /// <summary>The arrow that points to the things until enough is chosen.</summary>
    [Bound] private Frame selectionArrow = null!;
    [Bound] private CanvasGroup purchaseReadyGlow = null!;
    /// <summary>The buttons to go through the chosen things.</summary>
    [Bound] private SceneObject previousPreviewButton = null!, nextPreviewButton = null!;
    /// <summary>
    /// The selected cards are a part of the spawned ones, in the order they were chosen, so index 0
    /// is the oldest choice.
    /// </summary>
    private readonly List<CustomBundleItemCard> spawnedOptionalItems = [], selectedItems = [];
    private BundlePackData bundlePackData_ = new();
    /// <summary>
    /// The preview index points into selectedItems, not into the spawned cards.
    /// </summary>
    private int previewIndex, requiredSelectionCount;
    private bool isPurchaseButtonEnabled, isBought_;
    /// <summary>Whether the things still fly from the pack to their places.</summary>
    private bool isIntroPlaying;

    public static SceneObject? Create(BundlePackData pack)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.CUSTOM_BUNDLES_POPUP) is not { } popup) return null;
        // Init has to come before the popup is shown, because OnPopupEnable uses the pack for its
        // clock and the cards for the intro.
        popup.GetComponent<CustomBundlesPopup>()!.Init(pack);
        popup.GetComponent<PopupComponent>()!.setTrackingData(CustomBundleController.GetPopupTrackingData(pack));
        return popup;
    }

    public void Init(BundlePackData pack)
    {
        (bundlePackData_, requiredSelectionCount, isBought_) = (pack, pack.SelectableItems?.RequiredCount ?? 0, false);
        // Init can be called again on the same popup, so the cards and the choice of the last
        // bundle go first.
        foreach (var old in spawnedOptionalItems) old.Object.Destroy();
        spawnedOptionalItems.Clear();
        selectedItems.Clear();
        Plate.UpdateTokenAndRefresh(BundleController.TitleOf(pack));
        BundlePopupCard.Fill(Item, introBundleContents, pack.Items);
        BundleItem[] options = [.. CustomBundleController.OptionsOf(pack)];
        foreach (var option in options)
        {
            var card = Views.Copy(optionalItem, optionalItemsParent.Object);
            card.Init(option, OnOptionalItemClicked);
            spawnedOptionalItems.Add(card);
        }
        Scene.Show(options.Select(TokkaraPassReward.Of));
        // The selection is built by a function, so it holds the cards chosen when it is called and
        // not the empty list of this moment. It uses the selection type and id, which
        // ResolveSelectableItem looks for among the purchases.
        purchaseBuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), PurchaseSource,
            () => new() { SelectedItems = [.. selectedItems.Select(card => new CustomBundleSelectedItem
            {
                Type = card.Item.SelectionType, ItemId = card.Item.SelectionId,
            })] });
        purchaseBuyButton.Pressed = () => CustomBundleController.TrackButton("purchase", "popup");
        // With no cards nothing would ever call CompleteOptionalItemsIntro, so the intro must not
        // count as playing. Set before UpdateSelectionState, which leaves the arrow alone during
        // the intro.
        isIntroPlaying = spawnedOptionalItems.Count > 0;
        UpdateSelectionState();
    }

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        // The popup closes by itself when the bundle's time runs out.
        Clock.Count(() => BundleController.Instance.SecondsLeft(bundlePackData_), Hide);
        StartRoutine(PlayOptionalItemsIntro());
    }

    private IEnumerator PlayOptionalItemsIntro()
    {
        // Hidden by scale and not switched off, so that the grid still gives them places while the
        // frames pass.
        foreach (var option in spawnedOptionalItems) option.Frame.Scale = default;
        // The panel folds when it is in the window; by then they have their places.
        for (var frame = 0; frame < FramesToFold; frame++) yield return Wait.EndOfFrame;
        foreach (var (i, option) in spawnedOptionalItems.Index())
        {
            // The place is read before the card is moved, as it is where the card flies back to.
            var (card, home) = (option.Frame, option.Frame.Position);
            // Spreads the cards around the middle of the scene, 90 apart: three cards stand at
            // -90, 0 and 90, four at -135, -45, 45 and 135.
            card.Position = Scene.Frame.Position + new Vector2((i - (spawnedOptionalItems.Count - 1) / 2f) * Fan, 0);
            new Sequence().Append(card.Scale(GrownScale, GrowTime).Ease(Ease.OutBack)).Wait(HoldTime).Append(card.Move(home, FlyTime).Ease(Ease.InOutQuad))
                .Join(card.Scale(1, FlyTime).Ease(Ease.InOutQuad)).Append(CompleteOptionalItemsIntro).Target(card);
        }
    }

    private void CompleteOptionalItemsIntro()
    {
        // Every card calls this at the end of its flight; only the first call does the work.
        if (!isIntroPlaying) return;
        isIntroPlaying = false;
        // The cards were placed by hand during the intro, so the grid has to lay them out again.
        Stage.Layout.MarkDirty(optionalItemsParent.Object);
        SetSelectionArrowVisible(!isPurchaseButtonEnabled);
    }

    private void SetSelectionArrowVisible(bool visible)
    {
        Tweens.Kill(selectionArrow);
        selectionArrow.Object.SetActive(visible);
        // A bounce that was cut off can leave the arrow away from its place, and the next one
        // should start from there.
        selectionArrow.AnchoredPosition = default;
        if (!visible) return;
        PointToThings();
        UiAnimations.PlayBounceRoutine(selectionArrow, ArrowWay, ArrowTime);
    }

    private void PointToThings()
    {
        // On a wide screen they are beside it. The turn is mirrored with the layout.
        var (things, here) = (optionalItemsParent.Frame.WorldBounds, selectionArrow.Position.X);
        // Turned when the arrow is left or right of the things. With things from 400 to 900, an
        // arrow at 200 gets 90 and one at 600 gets 0. The parent is turned, so the arrow's own
        // anchored position stays untouched.
        selectionArrow.Object.Parent!.Frame.Rotation = things.X > here || things.Right < here ? 90 : 0;
    }

    protected override void OnRectChanged()
    {
        // Things that are still dealt have other places to go to.
        foreach (var option in spawnedOptionalItems) Tweens.Kill(option.Frame, complete: true);
        // The panel folds a little later.
        Schedule(PointToThings, LayoutTime);
    }

    /// <summary>Lets the price draw the eye, once enough is chosen.</summary>
    private void SetPurchaseButtonEnabled(bool enabled)
    {
        // Stands before the early return because the arrow has to follow even when the state of
        // the button is unchanged. During the intro CompleteOptionalItemsIntro shows it later.
        if (!isIntroPlaying) SetSelectionArrowVisible(!enabled);
        // Swapping one item for another keeps the choice complete, and the pulse shouldn't start
        // over then.
        if (enabled == isPurchaseButtonEnabled) return;
        isPurchaseButtonEnabled = enabled;
        Tweens.Kill(purchaseBuyButton.Frame);
        Tweens.Kill(purchaseReadyGlow);
        (purchaseBuyButton.Frame.Scale, purchaseReadyGlow.Opacity) = (Vector2.One, 0);
        if (!enabled) return;
        new Sequence().Append(purchaseReadyGlow.Fade(1, .16f)).Append(purchaseReadyGlow.Fade(0, .22f)).Target(purchaseReadyGlow);
        // Shrinks to .82 and back, one second a round, without end; only the Kill above stops it.
        new Sequence().Append(purchaseBuyButton.Frame.Scale(PulseScale, PulseTime).Ease(Ease.InOutSine))
            .Append(purchaseBuyButton.Frame.Scale(1, PulseTime).Ease(Ease.InOutSine)).Loop().Target(purchaseBuyButton.Frame);
    }

    public void OnPopupDisable()
    {
        // Ends the pulse, but can also show the arrow and start its bounce again, so the arrow has
        // to be killed after this call and not before.
        SetPurchaseButtonEnabled(false);
        Tweens.Kill(selectionArrow);
        foreach (var option in spawnedOptionalItems) Tweens.Kill(option.Frame);
        itemPreview.Stop();
        if (isBought_) return;
        CustomBundleController.TrackButton("close", "popup");
        CustomBundleController.TrackPopupClose(bundlePackData_);
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // The event comes for every pack, also for those bought elsewhere.
        if (pack != bundlePackData_.PackageId) return;
        // Set before Hide, so that OnPopupDisable doesn't count a purchase as a close.
        isBought_ = isBought;
        if (isBought) Hide();
        else UpdateSelectionState();
    }

    /// <summary>Chooses a thing, or gives it back if it was chosen. When enough is chosen already, the new thing replaces the first.</summary>
    private void OnOptionalItemClicked(CustomBundleItemCard card)
    {
        // While the order is open the choice must stay as it was sent.
        if (isIntroPlaying || PaymentController.Instance.IsPaid(bundlePackData_.PackageId)) return;
        SoundManager.Instance.PlayClickSound();
        if (!selectedItems.Remove(card))
        {
            // With 2 required and A and B chosen, a click on C drops A and leaves B and C.
            // Removing needs a required count above zero, which HasEnoughUnownedOptions demands of
            // each bundle that Available gives.
            if (selectedItems.Count == requiredSelectionCount) selectedItems.RemoveAt(0);
            selectedItems.Add(card);
            card.PlaySelectionAnimation();
            CustomBundleController.TrackItemSelected(card.Item);
        }
        UpdateSelectionState();
    }

    private void UpdateSelectionState()
    {
        foreach (var option in spawnedOptionalItems) option.SetSelected(selectedItems.Contains(option));
        // Never below zero, since a click on a full selection replaces an item instead of adding
        // one.
        var missing = requiredSelectionCount - selectedItems.Count;
        selectionText.UpdateTokenAndRefresh(
            missing == 0 ? "CUSTOM_BUNDLE_ALL_SET" : selectedItems.Count == 0 ? "CUSTOM_BUNDLE_PICK_ITEMS" : "CUSTOM_BUNDLE_PICK_MORE",
            ("COUNT", $"{missing}"));
        selectionRequiredBuyButton.SetActive(missing > 0);
        SetPurchaseButtonEnabled(missing == 0);
        // Checked apart from the count, because a complete choice must not be paid for twice.
        // OnPurchase calls this method again after a failed payment to free the button.
        purchaseBuyButton.GetComponent<Button>()!.Interactable = missing == 0 && !PaymentController.Instance.IsPaid(bundlePackData_.PackageId);
        // Goes to the latest choice, or to 0 when nothing is chosen.
        previewIndex = Math.Max(0, selectedItems.Count - 1);
        PlaySelectedItemPreview();
    }

    /// <summary>Shakes the things from which the player still has to choose.</summary>
    private void JiggleOptionalItems()
    {
        const float far = 30, beat = .1f;
        if (isIntroPlaying) return;
        var grid = optionalItemsParent.Frame;
        // A shake that is cut off may leave the grid to one side; the new one ends at 0 all the
        // same.
        Tweens.Kill(grid);
        new Sequence().Append(grid.MoveAnchoredX(-far, beat)).Append(grid.MoveAnchoredX(far, beat)).Append(grid.MoveAnchoredX(-far, beat))
            .Append(grid.MoveAnchoredX(0, beat)).Target(grid);
    }

    /// <summary>Shows the chosen things in play, one after the other, over and over.</summary>
    private void PlaySelectedItemPreview()
    {
        var requests = selectedItems.ConvertAll(card => card.GetPreviewRequest());
        // False for an empty selection too, and then the scene with all options is shown instead.
        var canPreview = requests.Exists(request => ItemPreviewComponent.CanPreview(request.ItemType));
        Scene.Object.SetActive(!canPreview);
        itemPreview.Object.SetActive(canPreview);
        if (canPreview)
        {
            // PlayNext can step one past the end, and the remainder brings it back to the start:
            // index 3 of 3 becomes 0. The loop then skips what can't be previewed, and it ends
            // because canPreview promises at least one that can.
            previewIndex %= requests.Count;
            while (!ItemPreviewComponent.CanPreview(requests[previewIndex].ItemType)) previewIndex = (previewIndex + 1) % requests.Count;
            // A single item gets no callback, as there is nothing to go on to.
            itemPreview.Play(requests[previewIndex], requests.Count > 1 ? PlayNext : null);
        }
        UpdatePreviewNavigation();

        void PlayNext()
        {
            previewIndex++;
            PlaySelectedItemPreview();
        }
    }

    private void UpdatePreviewNavigation()
    {
        // Hiding the buttons at both ends keeps NavigatePreview in range. An index of -1 would
        // stay negative after the remainder and fail as a list index.
        previousPreviewButton.SetActive(previewIndex > 0);
        nextPreviewButton.SetActive(previewIndex < selectedItems.Count - 1);
    }

    private void ShowPreviousPreview() => NavigatePreview(-1);
    private void ShowNextPreview() => NavigatePreview(1);

    private void NavigatePreview(int by)
    {
        SoundManager.Instance.PlayClickSound();
        previewIndex += by;
        PlaySelectedItemPreview();
    }
}

/// <summary>The card of a thing in the bundle that the player can choose.</summary>
public sealed class CustomBundleItemCard : Component
{
    private const float OwnedOpacity = .59f;

    [Bound] private Picture Icon = null!;
    [Bound] private Label Title = null!, Kind = null!;
    [Bound] private SceneObject Tick = null!, Owned = null!;

    public BundleItem Item { get; private set; } = null!;

    /// <summary>
    /// Meant to be called once for each card, since every call adds another click handler.
    /// </summary>
    public void Init(BundleItem item, Action<CustomBundleItemCard> chosen)
    {
        Item = item;
        var look = RewardRendererHelper.GetRenderValues(TokkaraPassReward.Of(item));
        Icon.Art = look.Art;
        Title.UpdateTokenAndRefresh(look.Token);
        RewardRendererHelper.ShowKind(look, Kind);
        SetOwned(item.IsOwned());
        GetComponent<Button>()!.Clicked += () => chosen(this);
    }

    /// <summary>Marks what was bought here, which stays in its place.</summary>
    private void SetOwned(bool owned)
    {
        Icon.GetComponent<CanvasGroup>()!.Opacity = owned ? OwnedOpacity : 1;
        Owned.SetActive(owned);
        // An owned card can't be clicked, so it never gets into selectedItems and is never sent
        // with a purchase.
        GetComponent<Button>()!.Interactable = !owned;
    }

    public ItemPreviewRequest GetPreviewRequest()
    {
        var reward = TokkaraPassReward.Of(Item);
        // Without a card to play, the request carries the reward's type name and the icon already
        // set by Init. CanPreview decides by that type whether it can be shown.
        return RewardPreviewHandler.CardOf(reward) is { } card ? new(card.Kind, card.assetId) : new($"{reward.type}", reward.GetId(), StaticSprite: Icon.Art);
    }

    public void SetSelected(bool selected)
    {
        Tick.SetActive(selected);
        GetComponent<Button>()!.IsSelected = selected;
    }

    public void PlaySelectionAnimation()
    {
        const float grown = 1.15f, growTime = .16f, shrinkTime = .18f, tickDelay = .05f, tickTime = .24f;
        // A quick second click may cut the first animation short; the new one still ends at scale
        // 1.
        Tweens.Kill(Frame);
        new Sequence().Append(Frame.Scale(grown, growTime).Ease(Ease.OutQuad)).Append(Frame.Scale(1, shrinkTime).Ease(Ease.OutBack)).Target(Frame);
        // The tick starts from nothing and grows from .05 to .29 seconds, while the card is done
        // after .34.
        Tick.Frame.Scale = default;
        Tick.Frame.Scale(1, tickTime).Ease(Ease.OutBack).Delay(tickDelay);
    }
}
