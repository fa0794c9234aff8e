/*
 * Offers a cash pack in a bubble at the player's seat during an online game. OnFrame watches whose
 * turn it is and acts when that changes: another's turn may open the bubble through NudgeForBuy,
 * the player's own turn counts a round and closes it. How often it comes is limited by the store's
 * gameIapNudgeConfig, with counters that begin anew once there is no running game. A purchase
 * starts in OnBuyClicked and ends in OnPurchaseCompleted, which reacts to the payment event.
 */
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameBuyToolTip InGameBuyToolTip = null!;
}

/// <summary>
/// The smallest pack of cash, at the player's own seat. It comes while others play, when the player can't pay the next
/// power-up, and not often; it goes when the player's own turn begins. Newcomers have an offer of their own there.
/// </summary>
public sealed class InGameBuyToolTip : Component
{
    private const float ShowTime = .3f, PunchTime = 1.5f;

    [Bound] private Frame Bubble = null!, Card = null!;
    [Bound] private Label lowCashText = null!, actualPriceTextView = null!, crossedPriceTextView = null!;
    [Bound] private SceneObject crossedTextGo = null!;
    [Bound] private Button buyButton = null!;
    private ComponentHolder holder_ = null!;
    private MoneyPack? pack_;
    /// <summary>
    /// The index whose turn was last seen, -1 for none; the player's own turns so far; and how
    /// often the bubble has come in this game.
    /// </summary>
    private int turn_ = -1, roundCount_, shownCount_;

    private static GameIapNudgeConfig Limits => StoreController.Instance.gameIapNudgeConfig;

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;
    protected override void OnEnabled() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchaseCompleted;

    protected override void OnDisabled()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchaseCompleted;
    }

    protected override void OnFrame()
    {
        // Offline games, finished ones and those where the player has no seat count as no game.
        if (GameController.Instance.Game is not { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } game)
        {
            if (Bubble.Object.ActiveSelf) Dismiss();
            (turn_, roundCount_, shownCount_) = (-1, 0, 0);
            return;
        }
        // This runs each frame; without the check, rounds would be counted by frames and not by
        // turns.
        if (game.CurrentIndex == turn_) return;
        turn_ = game.CurrentIndex;
        if (turn_ != game.MyIndex) NudgeForBuy(game.GetMyPlayer());
        else
        {
            roundCount_++;
            Dismiss();
        }
    }

    private void NudgeForBuy(GamePlayer? me)
    {
        var packs = StoreController.Instance.CashAtTheTable;
        // With a roundOffset of 3 the bubble may come after the player's 3rd, 6th and 9th turn has
        // begun, while others play. Round 0 is excluded by itself because 0 % 3 is 0 too, and an
        // offset of 0 turns the offer off and has to be tested before the division.
        if (Bubble.Object.ActiveSelf || packs.Count == 0 || EPPTooltip.Pack != null || shownCount_ >= Limits.maxCount || roundCount_ == 0 || Limits.roundOffset == 0 || roundCount_ % Limits.roundOffset != 0) return;
        // It needs a power-up that can be had and cash below its price; with exactly the price the
        // player can pay, and nothing comes.
        if (me is not { PowerUps: not null, PowerupCount: > 0 } || me.Cash >= me.PowerupPrice) return;
        shownCount_++;
        var pack = pack_ = packs[0];
        actualPriceTextView.Text = Utils.GetLocaleNumber(pack.amount);
        // A pack on sale for a limited time is announced by its percentage, any other by the lack
        // of cash.
        if (pack.SecondsLeft > 0) lowCashText.UpdateTokenAndRefresh("STORE_NEWS_SALE", new Dictionary<string, string> { ["NUM"] = $"{pack.salePercent}" });
        else lowCashText.UpdateTokenAndRefresh("INSUF_CASH_TOKEN");
        crossedTextGo.SetActive(pack.salePercent > 0);
        crossedPriceTextView.Text = Utils.GetLocaleNumber(pack.usualAmount);
        buyButton.Label!.Text = BundleController.PriceOf(pack.id, pack.Prices);
        TW.StatsController.CountV2("popup", 1, "gameIapTooltip", "enabled");

        holder_.InGameHudComponent.Layout.PlaceAtOwnSeat(Bubble);
        Bubble.Object.SetActive(true);
        Card.Scale = Vector2.Zero;
        Card.Scale(1, ShowTime).Ease(Ease.OutBack).OnComplete(() => Utils.PunchScale(buyButton.Object, .2f, PunchTime));
    }

    private void Dismiss() => Bubble.Object.SetActive(false);

    private void OnBuyClicked()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "gameIapTooltip", "buy", pack_!.id);
        // Locked against a second tap until the payment event arrives, whether the pack was given
        // or not.
        buyButton.Interactable = false;
        PaymentController.Instance.Purchase(pack_.id, "inGameBuyToolTip", needGratification: false);
    }

    private void OnPurchaseCompleted(string pack, bool isGiven)
    {
        buyButton.Interactable = true;
        if (!isGiven) return;
        Dismiss();
        Utils.PunchScale(holder_.InGameHudComponent.CashLeftLayer, .2f, .5f);
    }
}
