/*
 * Chooses at most one tip for the lobby's store button and brings it up after a delay. Being
 * enabled, a change in the store or a change in the bundles all lead to OnRefreshState, which
 * clears everything and chooses again. The choice is handed to Show, whose routine waits before
 * the tip appears. For the board's offer a countdown runs beside it and ends in EndBoardOffer. The
 * two routines are kept in fields so that a new choice or OnDisabled can stop them.
 */
using System.Collections;

namespace Duzu;

/// <summary>
/// A tip at the lobby's button to the store. It tells the first of these that there is: the offer of another player's board, free cash, or a sale.
/// </summary>
public sealed class StoreLobbyFooterTooltip : LobbyFooterToolTip
{
    private const float UntilShown = .5f, Height = 12, MoveTime = .6f;

    [Bound] private Frame AnimPosRef = null!, TooltipWithTimer = null!, DailyStoreToolTip = null!, SaleToolTipGo = null!;
    [Bound] private Label TimerText = null!, SaleText = null!;
    [Bound] private Picture TimerTooltipImage = null!, SaleImage = null!;
    private Routine? showing_, timer_;
    /// <summary>
    /// Set anew at each refresh that gets past the guide's check. Count relies on it being
    /// non-null, so only the paths of the board's tip may call that.
    /// </summary>
    private BundlePackData? board_;
    /// <summary>Whether the tip with the board has been counted. It appears anew whenever something changes in the store.</summary>
    private bool isCounted_;

    private static StoreController Store => StoreController.Instance;

    protected override void OnEnabled()
    {
        Follow(Store.OnStorePackDataRefresh, OnRefreshState);
        Follow(BundleController.Instance.Changed, OnRefreshState);
        OnRefreshState();
    }

    protected override void OnDisabled()
    {
        timer_?.Stop();
        showing_?.Stop();
    }

    public override void OnRefreshState()
    {
        // Both routines stop before the tips are hidden. One still waiting from an earlier choice
        // would otherwise bring up its tip beside the new one.
        timer_?.Stop();
        showing_?.Stop();
        foreach (var toolTip in new[] { TooltipWithTimer, DailyStoreToolTip, SaleToolTipGo })
        {
            Tweens.Kill(toolTip);
            toolTip.Object.SetActive(false);
        }
        if (LobbyGuide.Runs) return;
        board_ = ExperimentController.Variant(ExperimentNames.BOARD_FLAUNTING_V1) > 1 ? BundleController.Instance.OfFeature("boardSelector") : null;
        // The cast drops fractions: 90.7 seconds count as 90, and 0.9 as 0, which passes on to the
        // other tips as does an offer without an end.
        if (board_?.Ends is { } end && (long)(end - BundleController.Now).TotalSeconds is > 0 and var left)
        {
            if (BoardIn(board_) is { } board) TimerTooltipImage.Art = RewardRendererHelper.GetRenderValues(board).Art;
            timer_ = UiAnimations.RunTimer(this, TimerText, left, LobbyCard.TimeText, EndBoardOffer);
            Show(TooltipWithTimer, false);
        }
        else if (StoreController.EligibleOfferMeta is { } offer && ExperimentController.Variant(ExperimentNames.DUZU_LOBBY_SALE_TAG) > 1)
        {
            // Once the store has been visited in this session, the free cash no longer holds the
            // place and the sale gets its turn.
            if (Store.GiftOf(ItemTypes.Cash) is { ClaimStatus: true, Qty: > 0 } && Store.StoreVisitCountInSession < 1) Show(DailyStoreToolTip, true);
            else if (offer.LobbySalePromotion && StoreController.GetHighestOfferPackResponse(Store.Coins.Concat(Store.Cash)) is { } sale)
            {
                (SaleText.Text, SaleImage.Art) = ($"+{sale.salePercent}%", sale.currency == ItemTypes.Cash ? "Art/cash" : "Art/coins-small");
                Show(SaleToolTipGo, false);
            }
        }
    }

    private void EndBoardOffer()
    {
        // Only the tip is hidden here, and nothing else is chosen until the next refresh. Clearing
        // the flag lets a later offer be counted as shown again.
        TooltipWithTimer.Object.SetActive(false);
        isCounted_ = false;
        Count("hide");
    }

    private void Count(string how) =>
        TW.StatsController.CountV2("popup", 1, "board_flaunt_offer_tooltip", how, BoardIn(board_!)?.GetId() ?? "", board_!.BundleId);

    internal static TokkaraPassReward? BoardIn(BundlePackData pack) => pack.Items.Shown().Find(item => item.type == TokkaraPassReward.RewardType.board);

    private void Show(Frame toolTip, bool shouldAnimate) => showing_ = StartRoutine(AnimateTooltip(toolTip, shouldAnimate));

    private IEnumerator AnimateTooltip(Frame toolTip, bool shouldAnimate)
    {
        yield return Wait.Seconds(UntilShown);
        // Newcomers are shown other things first.
        yield return Wait.Until(static () => !LobbyAutoShowScheduler.IsNewcomer);
        toolTip.Object.SetActive(true);
        // Counted here and not in Show, so a tip that is replaced while it waits never counts as
        // seen.
        if (toolTip == TooltipWithTimer && !isCounted_) Count("show");
        isCounted_ |= toolTip == TooltipWithTimer;
        // A bounce that was killed midway may have left the frame elsewhere, so each appearance
        // starts from the reference position.
        toolTip.AnchoredPosition = AnimPosRef.AnchoredPosition;
        if (shouldAnimate) UiAnimations.PlayBounceRoutine(toolTip, Height, MoveTime);
    }

    private void OnTooltipClicked()
    {
        TW.StatsController.CountV2("button", 1, "store_tooltip",
            TooltipWithTimer.Object.ActiveSelf ? "board_flaunt_offer_tooltip" : DailyStoreToolTip.Object.ActiveSelf ? "daily_store_tooltip" : "sale_tooltip");
        SoundManager.Instance.PlayClickSound();
        StoreFeature.OpenFromLobby("");
    }
}
