using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameBuyToolTip InGameBuyToolTip = null!;
}

/// <summary>
/// The smallest pack of cash, or of coins where no cash is sold, at the player's own seat. It comes while others play, when the player can't pay the next
/// power-up, and not often; it goes when the player's own turn begins. Newcomers have an offer of their own there.
/// </summary>
public sealed class InGameBuyToolTip : Component
{
    private const float ShowTime = .3f, PunchTime = 1.5f, Pause = .5f;
    private const int Coins = 20;

    [Bound] private Frame Bubble = null!, Card = null!;
    [Bound] private Label lowCashText = null!, actualPriceTextView = null!, buyPriceTextView = null!, crossedPriceTextView = null!;
    [Bound] private SceneObject crossedTextGo = null!;
    [Bound] private Button buyButton = null!;
    [Bound] private Picture currencySprite = null!;
    private ComponentHolder holder_ = null!;
    private MoneyPack? _packResponseItem;
    private int turn_ = -1, RoundCount, BuyNudgeShownCount;

    private static GameIapNudgeConfig Limits => StoreController.Instance.gameIapNudgeConfig;

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;

    protected override void OnEnabled()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseCompleted);
        Follow(StoreController.Instance.OnStorePackDataRefresh, UpdateViewData);
    }

    protected override void OnFrame()
    {
        if (GameController.Instance.Game is not { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } game)
        {
            if (Bubble.Object.ActiveSelf) Hide();
            (turn_, RoundCount, BuyNudgeShownCount) = (-1, 0, 0);
            return;
        }
        if (game.CurrentIndex == turn_) return;
        turn_ = game.CurrentIndex;
        if (turn_ != game.MyIndex) NudgeForBuy(game.GetMyPlayer());
        else
        {
            RoundCount++;
            Hide();
        }
    }

    private void NudgeForBuy(GamePlayer? me)
    {
        if (Bubble.Object.ActiveSelf || StoreController.Instance.GetPackItems().Count == 0 || EPPTooltip.HasOffer || BuyNudgeShownCount >= Limits.MaxCount
            || RoundCount == 0 || Limits.RoundOffset == 0 || RoundCount % Limits.RoundOffset != 0)
            return;
        if (me is not { PowerUps: not null, PowerupCount: > 0 } || me.Cash >= me.PowerupPrice) return;
        BuyNudgeShownCount++;
        holder_.InGameHudComponent.Layout.PlaceAtOwnSeat(Bubble);
        Bubble.Object.SetActive(true);
        UpdateViewData();
        TW.StatsController.CountV2("popup", 1, "gameIapTooltip", "nudged");
        Card.Scale = Vector2.Zero;
        Card.Scale(1, ShowTime).Ease(Ease.OutBack);
        resetNudgeAnim();
        for (var i = 0; i < Limits.LoopCount; i++) Schedule(Punch, ShowTime + i * (PunchTime + Pause));
    }

    private void Punch() => Utils.PunchScale(buyButton.Object, .2f, PunchTime);

    /// <summary>An offer may end while it's to be seen.</summary>
    private void UpdateViewData()
    {
        if (!Bubble.Object.ActiveSelf || StoreController.Instance.GetPackItems().FirstOrDefault() is not { } pack) return;
        _packResponseItem = pack;
        currencySprite.Art = pack.currency == ItemTypes.Cash ? "Art/cash-small" : "Art/coins-small";
        actualPriceTextView.Text = Utils.GetLocaleNumber(pack.amount);
        updateSaleText(pack);
        crossedTextGo.SetActive(pack.salePercent > 0);
        crossedPriceTextView.Text = Utils.GetLocaleNumber(pack.usualAmount);
        buyPriceTextView.Text = BundleController.PriceOf(pack.id, pack.Prices);
    }

    private void updateSaleText(MoneyPack pack)
    {
        if (pack.SecondsLeft > 0) lowCashText.UpdateTokenAndRefresh("STORE_NEWS_SALE", new Dictionary<string, string> { ["NUM"] = $"{pack.salePercent}" });
        else lowCashText.UpdateTokenAndRefresh(pack.currency == ItemTypes.Cash ? "INSUF_CASH_TOKEN" : "INSUF_COIN_TOKEN");
    }

    private void resetNudgeAnim()
    {
        Cancel(nameof(Punch));
        Tweens.Kill(buyButton.Frame);
        buyButton.Frame.Scale = Vector2.One;
    }

    private void Hide()
    {
        resetNudgeAnim();
        Bubble.Object.SetActive(false);
    }

    private void OnBuyClicked()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "gameIapTooltip", "buy", _packResponseItem!.id);
        buyButton.Interactable = false;
        PaymentController.Instance.Purchase(_packResponseItem.id, "inGameBuyToolTip", needGratification: false);
    }

    private void OnPurchaseCompleted(string pack, bool isGiven)
    {
        buyButton.Interactable = true;
        TW.StatsController.CountV2("debug", 1, "gameIapTooltip", "purchaseComplete", isGiven ? "completed" : "failed", pack);
        if (!isGiven) return;
        var hud = holder_.InGameHudComponent;
        if (Bubble.Object.ActiveSelf)
            ActionCoinFlyAnimation.Create(buyButton.Frame.Position, hud.CashLeftLayer.Frame.Position, hud.Object, FLY_ANIMATION_TYPE.UP, 0,
                _packResponseItem!.currency, Coins, () => Utils.PunchScale(hud.CashLeftLayer, .2f, .5f))
                .RunAction();
        Hide();
    }
}
