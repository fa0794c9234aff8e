/*
 * Keeps a small shop bubble at the table in step with the game. OnFrame does the work: when the
 * turn passes on it counts the player's own turns, reloads the pack through UpdateViewData and may
 * start a nudge, and in every frame it shows or hides the bubble. _packResponseItem is the shared
 * state: null means nothing to sell, and the bubble stays hidden. It's also reloaded when the
 * store's data change and after a purchase here. InGameBuyTooltipEligible, which EPPTooltip uses
 * too, decides whether any of this runs, and losing it resets all counts.
 */
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameBuyToolTip InGameBuyToolTip = null!;
}

public partial class GameController
{
    /// <summary>Whether the table offers the player something for sale, all game long.</summary>
    public bool InGameBuyTooltipEligible => Game is { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } && LeaveLesson == null
        && ExperimentController.Variant(ExperimentNames.DUZU_GAME_SCENE_POLISH_EXPERIMENT) == 2;
}

/// <summary>
/// Offers the smallest pack of cash, or of coins where no cash is sold, all game long. When the player can't pay the next power-up its button shakes while
/// others play, and not often. Newcomers have an offer of their own there.
/// </summary>
public sealed class InGameBuyToolTip : Component
{
    /// <summary>
    /// A punch starts every PunchTime + Pause = 2 seconds. ShowTime only goes to the statistics;
    /// the bubble appears at once.
    /// </summary>
    private const float ShowTime = .3f, PunchTime = 1.5f, Pause = .5f;
    private const int Coins = 20;
    private const string Kingdom = "gameIapTooltip";

    [Bound] private Frame Bubble = null!;
    [Bound] private Label lowCashText = null!, actualPriceTextView = null!, buyPriceTextView = null!, crossedPriceTextView = null!;
    [Bound] private SceneObject crossedTextGo = null!;
    [Bound] private Button buyButton = null!;
    [Bound] private Picture currencySprite = null!;
    private ComponentHolder holder_ = null!;
    private MoneyPack? _packResponseItem;
    /// <summary>
    /// The last turn seen (-1 for none), the player's own turns so far and the nudges so far. They
    /// hold for one match, and OnFrame resets them together.
    /// </summary>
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
        var games = GameController.Instance;
        if (!games.InGameBuyTooltipEligible)
        {
            (_packResponseItem, turn_, RoundCount, BuyNudgeShownCount) = (null, -1, 0, 0);
            Hide();
            return;
        }
        // Runs once per change of turn, not per frame. Before the first turn both sides are -1 and
        // nothing happens.
        if (games.Game!.CurrentIndex != turn_)
        {
            turn_ = games.Game.CurrentIndex;
            if (turn_ == games.MyIndex) RoundCount++;
            // Must come before the nudge, which needs to know whether there is still a pack to
            // sell.
            UpdateViewData();
            if (turn_ != games.MyIndex) NudgeForBuy(games.GetMyPlayer());
        }
        // Emojis that are offered go first.
        if (_packResponseItem != null && holder_.InGameHudComponent.Layout.PlaceOffer(Bubble) && !QuickSuggestionController.Instance.IsShown) Show();
        else Hide();
    }

    private void Show()
    {
        // OnFrame calls this in every frame, so only the step from hidden to shown goes on and is
        // counted.
        if (Bubble.Object.ActiveSelf) return;
        TW.StatsController.CountV2("debug", 1, Kingdom, "updateAction", "start", "True");
        TW.StatsController.CountV2("debug", 1, Kingdom, "setup", _packResponseItem!.id, "started");
        Bubble.Object.SetActive(true);
        TW.StatsController.CountV2("debug", 1, Kingdom, "setup", _packResponseItem.id, "success");
        TW.StatsController.CountV2("popup", 1, Kingdom, "enabled", $"{ShowTime}");
    }

    private void Hide()
    {
        if (!Bubble.Object.ActiveSelf) return;
        TW.StatsController.CountV2("debug", 1, Kingdom, "updateAction", "start", "False");
        // Done while hiding, so that no planned punch runs on and the button has its full size
        // next time.
        resetNudgeAnim();
        Bubble.Object.SetActive(false);
        TW.StatsController.CountV2("popup", 1, Kingdom, SceneController.Instance.CurrentSceneName, "disabled");
    }

    /// <summary>
    /// Nudges only when the cash is below the price, on turns of others after every RoundOffset-th
    /// own turn. With an offset of 3 that is after turns 3, 6 and so on; at a table of four, each
    /// of the three turns that follow may nudge, until MaxCount is reached. An offset of 0 turns
    /// nudges off, and is checked before the remainder, which would fail on it.
    /// </summary>
    private void NudgeForBuy(GamePlayer? me)
    {
        if (_packResponseItem == null || BuyNudgeShownCount >= Limits.MaxCount || RoundCount == 0 || Limits.RoundOffset == 0
            || RoundCount % Limits.RoundOffset != 0 || me is not { PowerUps: not null } || me.Cash >= me.PowerupPrice)
            return;
        BuyNudgeShownCount++;
        TW.StatsController.CountV2("popup", 1, Kingdom, "nudged");
        resetNudgeAnim();
        // A negative number is for as long as it's to be seen.
        if (Limits.LoopCount < 0) Schedule(Punch, 0, PunchTime + Pause);
        // A LoopCount of 3 punches after 0, 2 and 4 seconds. For a negative one this loop does
        // nothing, and the repeating punch above runs until resetNudgeAnim.
        for (var i = 0; i < Limits.LoopCount; i++) Schedule(Punch, i * (PunchTime + Pause));
    }

    private void Punch() => Utils.PunchScale(buyButton.Object, .2f, PunchTime);

    /// <summary>Shows the pack as it is now: its offer may end while it's to be seen.</summary>
    private void UpdateViewData()
    {
        // The first pack in the store's list is the one offered. A newcomer's offer makes this
        // null, so the two never compete.
        _packResponseItem = GameController.Instance.InGameBuyTooltipEligible && !EPPTooltip.HasOffer
            ? StoreController.Instance.GetPackItems().FirstOrDefault()
            : null;
        // The old texts stay as they are; OnFrame hides the bubble, since there is no pack.
        if (_packResponseItem is not { } pack) return;
        currencySprite.Art = pack.currency == ItemTypes.Cash ? "Art/cash-small" : "Art/coins-small";
        actualPriceTextView.Text = Utils.GetShortNumber(pack.amount);
        updateSaleText(pack);
        crossedTextGo.SetActive(pack.salePercent > 0);
        crossedPriceTextView.Text = Utils.GetShortNumber(pack.usualAmount);
        buyPriceTextView.Text = BundleController.PriceOf(pack.id, pack.Prices);
    }

    private void updateSaleText(MoneyPack pack)
    {
        // Game can be relied on below: a pack is only set while the table is eligible, which
        // requires a game.
        var (isSale, isCash, game) = (pack.SecondsLeft > 0, pack.currency == ItemTypes.Cash, GameController.Instance);
        // Who can pay the next power-up, or another game, lacks nothing.
        var isLow = isCash ? game.GetMyPlayer() is { } me && me.Cash < me.PowerupPrice
            : UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, game.Game!.BetAmount);
        // A sale comes before a shortage in the text. With neither, the label's parent is hidden,
        // and the token set below isn't seen. Cash equal to the price isn't low: 30 of 30 hides
        // it, 29 shows it.
        lowCashText.Object.Parent!.SetActive(isSale || isLow);
        lowCashText.UpdateTokenAndRefresh(isSale ? "SALE_TOKEN_CAPITAL_V2" : isCash ? "INSUF_CASH_TOKEN" : "INSUF_COIN_TOKEN");
    }

    /// <summary>
    /// Takes three steps: planned punches are cancelled by name, the running one is stopped, and
    /// the scale is set back, as a punch stopped halfway would leave the button at an odd size.
    /// </summary>
    private void resetNudgeAnim()
    {
        Cancel(nameof(Punch));
        Tweens.Kill(buyButton.Frame);
        buyButton.Frame.Scale = Vector2.One;
    }

    private void OnBuyClicked()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, Kingdom, "buy", _packResponseItem!.id);
        // Keeps a second click from buying again; OnPurchaseCompleted enables the button,
        // whichever pack it's told of.
        buyButton.Interactable = false;
        StoreSections.Buy(_packResponseItem, "inGameBuyToolTip", needGratification: false);
    }

    private void OnPurchaseCompleted(string pack, bool isGiven)
    {
        TW.StatsController.CountV2("debug", 1, Kingdom, "purchaseComplete", "start", pack, $"{isGiven}");
        buyButton.Interactable = true;
        // Other things are bought at a table, too.
        if (isGiven && Bubble.Object.ActiveSelf && _packResponseItem is { currency: var currency } sold && sold.id == pack)
        {
            resetNudgeAnim();
            var hud = holder_.InGameHudComponent;
            ActionCoinFlyAnimation.Create(buyButton.Frame.Position, hud.CashLeftLayer.Frame.Position, hud.Object, FLY_ANIMATION_TYPE.UP, 0, currency, Coins,
                () => Utils.PunchScale(hud.CashLeftLayer, .2f, .5f)).RunAction();
            // The purchase may have changed the first pack, the sale or the shortage, so the
            // bubble is filled anew without waiting for the next turn.
            UpdateViewData();
        }
        TW.StatsController.CountV2("debug", 1, Kingdom, "purchaseComplete", isGiven ? "completed" : "failed", pack, $"{isGiven}");
    }
}
