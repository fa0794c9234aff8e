/*
 * Offers one coin pack and one cash pack, and leads to the store rather than selling by itself.
 * ElpPopUpLobbyAutoShow asks the starter ladder controller whether the player is eligible, creates
 * the popup and hands it the pack type. The popup then fills its two halves, and builds up a stat
 * string that goes with every count it makes.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ELP_SURFACING_POPUP = Add("Popups/Lobby/ELPSurfacingPopup");
}

/// <summary>The cheapest coins and the cheapest cash for whoever has hardly paid yet.</summary>
public sealed class ELPSurfacingPopup : PopupBase, IPopupDisable
{
    private const string Kingdom = "elp_buy_popup";

    [Bound] private Label coinAmt = null!, cashAmt = null!, coinPrice = null!, cashPrice = null!;
    [Bound] private SceneObject coinContainer = null!, cashContainer = null!;
    private string statString = "";

    public void OnPopupInitialize(StarterLadderPackType type)
    {
        // Must come before the two calls of Show, which append to it, and before the first count,
        // which sends it. The type serves only for this string; the packs are asked for with None.
        statString = $"elp_popup_{type}";
        var packs = StarterLadderPackController.Instance;
        Show(ItemTypes.Cash, packs.GetVisibleELPCashPacks(StarterLadderPackType.None), cashContainer, cashAmt, cashPrice);
        Show(ItemTypes.Coins, packs.GetVisibleELPCoinPacks(StarterLadderPackType.None), coinContainer, coinAmt, coinPrice);
        Count("popup", "show");
    }

    private void Show(string currency, List<MoneyPack> packs, SceneObject container, Label amount, Label price)
    {
        container.SetActive(packs.Count > 0);
        // Packs are compared by the last entry of their Prices. With an empty list there is no
        // cheapest: the container stays hidden, and the currency is left out of the stat string,
        // which thus tells what was offered.
        if (packs.MinBy(pack => pack.Prices[^1]) is not { } cheapest) return;
        amount.Text = Utils.GetLocaleNumber(cheapest.amount, compress: false);
        price.Text = BundleController.PriceOf(cheapest.id, cheapest.Prices);
        statString += "_" + currency;
    }

    public void OnPopupDisable() => Count("popup", "hide");

    private void OnCoins() => OnClickCheckNow(ItemTypes.Coins);
    private void OnCash() => OnClickCheckNow(ItemTypes.Cash);

    /// <summary>
    /// Both buttons end here; the currency decides which part of the store is opened once the popup
    /// is hidden.
    /// </summary>
    private void OnClickCheckNow(string currency)
    {
        Count("button", "check_now");
        Hide();
        ActionShowStore.Create(currency, source: Kingdom).RunAction();
    }

    private void OnClose()
    {
        Count("button", "close");
        Hide();
    }

    private void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, Kingdom, what, statString);
}

/// <summary>Shows the popup by itself after a game, to whoever runs low.</summary>
public sealed class ElpPopUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ELP_SURFACING_POPUP;
    public int GetPriority() => 296;
    public bool Sells => true;

    public bool CanShow()
    {
        // Only eligibility matters here; GetPopUp asks again for the pack type.
        StarterLadderPackController.Instance.SetEligibleStarterPackLadderMeta(out _, out _, out var eligibleToShow);
        return eligibleToShow;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        StarterLadderPackController.Instance.SetEligibleStarterPackLadderMeta(out var packType, out _, out _);
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.ELP_SURFACING_POPUP);
        // If the popup couldn't be created, onLoaded still gets its answer, a null.
        popup?.GetComponent<ELPSurfacingPopup>()!.OnPopupInitialize(packType);
        onLoaded(popup);
    }

    public void OnShowComplete(bool shown)
    {
        // The time is kept only for a popup that really appeared, so a failed attempt doesn't
        // count as a showing.
        if (shown) DuzuCache.ELPPopUpLastShown = Utils.SecondsNow();
    }
}
