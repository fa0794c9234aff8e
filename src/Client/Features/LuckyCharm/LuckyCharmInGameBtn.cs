using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>The charm beside the board: a bar for each that is left. One that begins to work flies over the board; it never stops the game.</summary>
public sealed class LuckyCharmInGameBtn : Component
{
    private const float Beat = .5f, flyInDuration = .8f, holdDuration = 1, flyBackDuration = .5f;

    [Bound] private Button CharmButton = null!;
    [Bound] private Picture logoImage = null!;
    [Bound] private Frame Flight = null!;
    [Bound] private Looks[] indicatorImage = [];

    private ComponentHolder table_ = null!;

    private static LuckyCharmController Charm => LuckyCharmController.Instance;

    protected override void OnStarted()
    {
        table_ = Object.GetComponentInParent<ComponentHolder>()!;
        Schedule(Refresh, Beat, Beat);
    }

    private void Refresh()
    {
        var isHere = Charm is { State: not null } && Charm.IsLuckyCharmBundleDownloaded() && GameController.Instance is { Game.IsOfflineGame: false } games && games.IsActive();
        CharmButton.Object.SetActive(isHere);
        if (!isHere) return;
        table_.InGameHudComponent.Layout.PlaceBesideAdvice(CharmButton.Frame, 1);
        var left = Charm.State!.luckCounter;
        for (var i = 0; i < indicatorImage.Length; i++) indicatorImage[i].Set("selected", i < left);
        logoImage.Art = left > 0 || Charm.State.isActivated == true ? "Art/charm" : "Art/charm-off";
        if (!Charm.HasPendingGratification) return;
        Charm.HasPendingGratification = false;
        StartRoutine(Celebrate());
    }

    private System.Collections.IEnumerator Celebrate()
    {
        var home = CharmButton.Frame.Position;
        (Flight.Position, Flight.Scale) = (home, default);
        Flight.Scale(1, flyInDuration).Ease(Ease.OutBack);
        yield return Tween.Number(0f, 1f, flyInDuration, part => Flight.Position = Vector2.Lerp(home, table_.boardComponent.Frame.Position, part)).Ease(Ease.OutCubic).Target(Object);
        yield return Wait.Seconds(holdDuration);
        Flight.Scale(0, flyBackDuration).Ease(Ease.InBack);
        yield return Tween.Number(1f, 0f, flyBackDuration, part => Flight.Position = Vector2.Lerp(home, table_.boardComponent.Frame.Position, part)).Ease(Ease.InCubic).Target(Object);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "lucky_charm_ingame", "open");
        ActionShowPopup.Create(POPUPS.LUCKY_CHARM_INGAME_POPUP).RunAction();
    }
}

/// <summary>How many are left, and new ones for cash.</summary>
public sealed class LuckyCharmInGamePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int All = 5;

    [Bound] private Label luckCounterText = null!;
    [Bound] private Button buyBtn = null!;
    [Bound] private Picture Charm = null!;

    private static LuckyCharmController Charms => LuckyCharmController.Instance;

    public void OnPopupEnable()
    {
        Charms.OnPurchaseResponse += HandlePurchaseResponse;
        Refresh();
    }

    public void OnPopupDisable()
    {
        if (LuckyCharmController.NullableInstance is { } charms) charms.OnPurchaseResponse -= HandlePurchaseResponse;
    }

    private void Refresh()
    {
        if (Charms.State is not { } state) return;
        luckCounterText.Text = $"{state.luckCounter} / {All}";
        Charm.Art = state.luckCounter > 0 ? "Art/charm" : "Art/charm-off";
        buyBtn.Interactable = state.price > 0;
        buyBtn.Label!.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText("REFILL_LUCKY_CHARM_TOKEN")} <sprite name=\"cash\"> {(state.price > 0 ? state.price : state.lastPurchasePrice)}");
    }

    private void BuyBtnClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup() || Charms.State is not { } state) return;
        if (GameController.Instance.Game?.GetMyPlayer() is not { } me || me.Cash < state.price)
        {
            ActionShowInsufficientFundsPopup.Create("cash", state.price, false, "Lucky Charm").RunAction();
            return;
        }
        Utils.ShowSpinner(buyBtn.Object);
        Charms.PurchaseLuckyCharm();
    }

    private void HandlePurchaseResponse(bool isDone)
    {
        Utils.HideSpinner(buyBtn.Object);
        Refresh();
        if (!isDone) return;
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        Schedule(() => Hide(), 1);
    }
}

public static partial class POPUPS
{
    public static readonly int LUCKY_CHARM_INGAME_POPUP = Add("Popups/Game/LuckyCharmInGamePopup");
}
