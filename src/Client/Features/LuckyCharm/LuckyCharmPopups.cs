/*
 * Sells refills during a game and introduces charms in the lobby, both on top of
 * LuckyCharmController. A purchase goes from the buy button to the controller, and its answer
 * comes back as news that redraws the popup and, on success, closes it after a short celebration.
 * The promo popup is offered by its lobby entry for as long as the controller allows it; closing
 * it sets the controller's flag that ends this.
 */
using Vantor;

namespace Duzu;

/// <summary>Shows how many charms are left, and sells new ones for cash.</summary>
public sealed class LuckyCharmInGamePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int All = 5;
    private const float UntilBurst = .5f, UntilItCloses = .8f;

    [Bound] private Label luckCounterText = null!, luckyCharmDesc = null!;
    [Bound] private Button buyBtn = null!;
    [Bound] private LuckyCharmCountIndicator luckyCharmCountIndicator = null!;
    /// <summary>
    /// The count at opening, kept for the statistics: a refill is reported with what the player had
    /// before it.
    /// </summary>
    private int _luckCounter;
    /// <summary>
    /// Set by a successful refill, so that the popup's closing isn't also counted as a refusal.
    /// </summary>
    private bool _isActivated;

    private static LuckyCharmController Charms => LuckyCharmController.Instance;

    private static void Count(string counter, string kingdom, string phylum, string class_ = "") =>
        TW.StatsController.CountV2(counter, 1, kingdom, phylum, class_, "", GameController.Instance.Game?.InstanceId ?? "");

    public void OnPopupEnable()
    {
        Count("popup", "show", "lucky_charm_ingame");
        (_luckCounter, _isActivated) = (Charms.LuckCounter, false);
        Follow(Charms.OnPurchaseResponse, HandlePurchaseResponse);
        // The answer may have come while it was closed.
        if (!Charms.IsRefilling) Utils.HideSpinner(buyBtn.Object);
        luckyCharmCountIndicator.Init();
        luckyCharmDesc.UpdateTokenAndRefresh(Charms.WhatItDoes);
        Refresh();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (!_isActivated) Count("button", "lucky_charm_popup", "close", $"{_luckCounter}");
        Count("popup", "hide", "lucky_charm_ingame");
    }

    private void Refresh()
    {
        // Counts a used charm until it's seen to go: with 4 left and one such, it reads 5 / 5.
        luckCounterText.Text = $"{Charms.ShownCounter} / {All}";
        luckyCharmCountIndicator.UpdateCharmState(Charms.ShownCounter);
        buyBtn.Interactable = Charms is { Price: > 0, IsRefilling: false };
        // A price of 0 means that nothing is needed, so the disabled button shows what was last
        // paid.
        buyBtn.Label!.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText("REFILL_LUCKY_CHARM_TOKEN")} "
            + $"<sprite name=\"cash\"> {(Charms.Price > 0 ? Charms.Price : Charms.LastPurchasePrice)}");
    }

    private void BuyBtnClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (!Charms.CanAffordRefill())
        {
            Charms.ShowInsufficientFundsForRefill();
            return;
        }
        // The spinner stays until the controller answers; without an acknowledgement it answers
        // with a failure after 5 seconds.
        Utils.ShowSpinner(buyBtn.Object);
        Charms.PurchaseLuckyCharm();
    }

    private void HandlePurchaseResponse(bool success)
    {
        Utils.HideSpinner(buyBtn.Object);
        // The controller ends IsRefilling before it tells, so this can enable the button again
        // after a failure. It also gives the indicator the count that HandleActivate needs.
        Refresh();
        if (!success) return;
        _isActivated = true;
        Count("button", "lucky_charm_popup", "refill", $"{_luckCounter}");
        luckyCharmCountIndicator.HandleActivate();
        // Confetti comes after .5 seconds and the popup goes at 1.3; five bars are lit by .76.
        Schedule(() =>
        {
            ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
            Schedule(() => Hide(), UntilItCloses);
        }, UntilBurst);
    }
}

/// <summary>Explains charms to players who have never had one, and leads them to a game.</summary>
public sealed class LuckyCharmPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Picture promoImage = null!;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "show", "lucky_charm_ftue");
        LuckyCharmController.Instance.RequestSprite("promoSprite", this, promoImage);
    }

    protected override void OnDestroyed() => AssetBundleRequestController.NullableInstance?.ReleaseOwner(this);

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "hide", "lucky_charm_ftue");
        // Set however the popup is closed, also by the button that leads to a game.
        LuckyCharmController.Instance.PromoShownForSession = true;
    }

    private void FeelLuckyBtnClick()
    {
        // Offline the popup stays open, so the offer isn't marked as seen.
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "lucky_charm_ftue", "cta");
        Hide();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }
}

public sealed class LuckyCharmPromoLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LUCKY_CHARM_PROMO_POPUP;
    public int GetPriority() => 400;
    /// <summary>
    /// False while the bundle is still loading, so the answer may change within a session.
    /// </summary>
    public bool CanShow() => LuckyCharmController.Instance.CanShowPromoPopup();
}

public static partial class POPUPS
{
    public static readonly int LUCKY_CHARM_INGAME_POPUP = Add("Popups/Game/LuckyCharm/LuckyCharmInGamePopup");
    public static readonly int LUCKY_CHARM_IN_GAME_GRATIFICATION_POPUP = Add("Popups/Game/LuckyCharm/LuckyCharmInGameGratificationPopup");
    public static readonly int LUCKY_CHARM_PROMO_POPUP = Add("Popups/Lobby/LuckyCharm/LuckyCharmPromoPopup");
}
