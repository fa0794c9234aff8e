/*
 * Shows boosters to the player: a preview where one is bought or used, a congratulation after a
 * purchase, and entries in the lobby, the store and the steps after a game. BoosterController
 * holds the balances, times and prices; the popups keep only the type they were given and ask it
 * for the rest. A store item opens the preview, a successful purchase there hides it and runs the
 * action for the congratulation, and from that popup the booster is activated or kept for later.
 * Both popups need Init before they are shown, since their type otherwise stays XpBooster.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>From the lobby: all boosters, and what still runs.</summary>
public sealed class BoosterQuickAccessPopUp : PopupBase;

/// <summary>One booster: what it does, and the ways to get and to use it.</summary>
public sealed class BoosterPreviewPopUp : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label HeaderText = null!, BoosterDesc = null!, Stock = null!, Time = null!, Price = null!;
    [Bound] private Picture Image = null!;
    [Bound] private SceneObject BoosterAlreadyActive = null!;
    [Bound] private Button ActivateAddButton = null!, BuyButton = null!;

    private BoosterType type_ = BoosterType.XpBooster;

    private static BoosterController Boosters => BoosterController.Instance;

    /// <summary>
    /// Only stores the type; the drawing waits for OnPopupEnable, which reads it.
    /// </summary>
    public void Init(BoosterType type) => type_ = type;

    public void OnPopupEnable()
    {
        // Paired with the removal in OnPopupDisable; a handler left behind would let the
        // controller go on calling a closed popup.
        Boosters.OnBoosterDataUpdated += UpdateView;
        Boosters.TriggerGenericStat("popup", type_, "booster_preview", "");
        UpdateView();
        // UpdateView has drawn the time once already, so the schedule only has to keep it current.
        Schedule(ShowTime, 1, 1);
    }

    public void OnPopupDisable()
    {
        Boosters.OnBoosterDataUpdated -= UpdateView;
        Cancel(nameof(ShowTime));
    }

    /// <summary>
    /// Draws everything anew from the controller, on opening and after each change of booster data,
    /// so a purchase or an activation shows without further calls.
    /// </summary>
    private void UpdateView()
    {
        var (asset, count, most) = (BoosterController.AssetOf(type_), Boosters.GetCurrentBalance(type_), Boosters.GetMaxCount(type_));
        Image.Art = BoosterController.PictureOf(type_);
        HeaderText.UpdateTokenAndRefresh(asset.Name);
        // The cast to long drops a fraction of the reward value. MAX comes from a
        // RecoinBoosterReward; where the type has none, it is 0.
        BoosterDesc.UpdateTokenAndRefresh(asset.Description, new Dictionary<string, string>
        {
            ["NUM"] = Utils.GetLocaleNumber((long)Boosters.GetRewardValue(type_)), ["MAX"] = Utils.GetLocaleNumber(Boosters.GetRewardData<RecoinBoosterReward>(type_)?.Most ?? 0), ["TIME"] = Boosters.GetAddTimeHourValue(type_),
        });
        Stock.UpdateTokenAndRefresh("BOOSTER_STOCK", new Dictionary<string, string> { ["COUNT"] = $"{count}", ["ALL"] = $"{most}" });
        // With none in stock there is nothing to activate, so the button goes away. Otherwise its
        // text depends on whether the effect runs already: time is added then, instead of a first
        // start.
        ActivateAddButton.Object.SetActive(count > 0);
        ActivateAddButton.Label!.UpdateTokenAndRefresh(Boosters.IsBoosterEffectActive(type_) ? "BOOSTER_ADD_TIME" : "BOOSTER_ACTIVATE", new Dictionary<string, string> { ["TIME"] = Boosters.GetAddTimeHourValue(type_) });
        // Buying stops at the maximum: with 4 of 5 in stock the button works, with 5 of 5 it
        // doesn't.
        BuyButton.Interactable = count < most;
        Price.Text = Utils.GetLocaleNumber(Boosters.GetPurchaseOption(type_).Value?.Cost ?? 0);
        ShowTime();
    }

    private void ShowTime()
    {
        // Whole seconds only: with 0.9 seconds left this is 0, and the booster counts as no longer
        // running. The label then keeps its last text, as only the notice is switched off.
        var left = (long)Boosters.GetCurrentTimeLeft(type_).TotalSeconds;
        BoosterAlreadyActive.SetActive(left > 0);
        if (left > 0) Time.UpdateTokenAndRefresh("BOOSTER_RUNS", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(left) });
    }

    private async Task OnBuyCtaClicked()
    {
        // Without a successful purchase the preview stays open, so the player can try again or
        // activate what is in stock.
        if (!await Boosters.BuyBooster(type_, BuyButton)) return;
        Hide();
        ActionShowBoosterCongratsPopup.Create(type_).RunAction();
    }
    private Task OnActivateCtaClicked() => Boosters.ActivateBooster(type_, ActivateAddButton);
}

/// <summary>A booster has been bought: it can begin at once, or wait.</summary>
public sealed class BoosterCongratsPopUp : PopupBase
{
    [Bound] private Picture Image = null!;
    [Bound] private Label Name = null!, PurchaseMaxBoosterText = null!;
    [Bound] private Button ActivateButton = null!;
    private BoosterType type_ = BoosterType.XpBooster;

    private static BoosterController Boosters => BoosterController.Instance;

    /// <summary>
    /// Fills the popup once and starts the confetti. Nothing here listens for later changes, so
    /// stock and button text are those of the moment of the call, and the purchase must be booked
    /// before it.
    /// </summary>
    public void Init(BoosterType type)
    {
        type_ = type;
        Image.Art = BoosterController.PictureOf(type);
        Name.UpdateTokenAndRefresh(BoosterController.AssetOf(type).Name);
        PurchaseMaxBoosterText.UpdateTokenAndRefresh("BOOSTER_STOCK", new Dictionary<string, string> { ["COUNT"] = $"{Boosters.GetCurrentBalance(type)}", ["ALL"] = $"{Boosters.GetMaxCount(type)}" });
        ActivateButton.Label!.UpdateTokenAndRefresh(Boosters.IsBoosterEffectActive(type) ? "BOOSTER_ADD_TIME" : "BOOSTER_ACTIVATE", new Dictionary<string, string> { ["TIME"] = Boosters.GetAddTimeHourValue(type) });
        Boosters.TriggerGenericStat("popup", type, "booster_congrats_popup", "");
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    private void OnLater()
    {
        Boosters.TriggerGenericStat("button", type_, "booster_congrats_popup", "collect");
        // The picture's frame is handed over before Hide, while the picture still stands in the
        // open popup.
        BoosterFlights.Keep(type_, Image.Frame);
        Hide();
    }

    private async Task OnActivateCtaClicked()
    {
        Boosters.TriggerGenericStat("button", type_, "booster_congrats_popup", "activate");
        // Closes only when the activation succeeded; otherwise both ways out remain.
        if (await Boosters.ActivateBooster(type_, ActivateButton)) Hide();
    }
}

/// <summary>
/// Creates the congratulation, fills it and then shows it, all within Start. If no popup could be
/// created, nothing is shown, but OnComplete still ends the action.
/// </summary>
public sealed class ActionShowBoosterCongratsPopup : PopupAction
{
    private BoosterType type_;

    public static ActionShowBoosterCongratsPopup Create(BoosterType type) => new() { type_ = type };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.BOOSTER_CONGRATS_POPUP) is { } popup)
        {
            popup.GetComponent<BoosterCongratsPopUp>()!.Init(type_);
            PopupController.Instance.ShowPopup(popup);
        }
        OnComplete();
    }
}

/// <summary>
/// Gets its popup through a callback, so the action is complete only once that has run, not when
/// Start returns.
/// </summary>
public sealed class ActionShowBoosterPreviewPopup : PopupAction
{
    private BoosterType type_;

    public static ActionShowBoosterPreviewPopup Create(BoosterType type) => new() { type_ = type };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.BOOSTER_PREVIEW_POPUP, popup =>
    {
        popup?.GetComponent<BoosterPreviewPopUp>()!.Init(type_);
        PopupController.Instance.ShowPopup(popup);
        OnComplete();
    });
}

public static partial class LobbyEntries
{
    /// <summary>
    /// There while at least one of the user's boosters is in stock or running. The clock takes the
    /// longest time: with 90 and 600 seconds left it shows 600.
    /// </summary>
    public static readonly LobbyEntry Boosters = new()
    {
        Name = "boosters", Place = LobbyPlace.Top, Picture = "Art/rocket", Token = "INVENTORY_BOOSTERS",
        IsThere = () => BoosterController.Instance is { CanShowBooster: true } boosters && boosters.GetBoostersForUser().Any(type => boosters.GetCurrentBalance(type) > 0 || boosters.IsBoosterEffectActive(type)),
        SecondsLeft = () => (long)BoosterController.Instance.GetBoostersForUser().Max(BoosterController.Instance.GetCurrentTimeLeft).TotalSeconds,
        Open = () => ActionShowPopup.Create(POPUPS.BOOSTER_QUICK_ACCESS_POPUP).RunAction(),
    };
}

public static partial class StoreSections
{
    /// <summary>
    /// Has no goods while boosters can't be shown. Buy opens the preview instead of paying at once,
    /// and without a purchase option the price is an empty text.
    /// </summary>
    public static readonly StoreSection Boosters = new()
    {
        Name = "boosters", Tab = StoreTab.Chests, Token = "INVENTORY_BOOSTERS",
        Goods = () => BoosterController.Instance.CanShowBooster ? BoosterController.Instance.GetBoostersForUser().Select(type => new StoreGoods
        {
            Name = LanguageManager.Instance.GetText(BoosterController.AssetOf(type).Name), Picture = BoosterController.PictureOf(type), Currency = "Art/cash",
            Price = $"{BoosterController.Instance.GetPurchaseOption(type).Value?.Cost}", Buy = _ => ActionShowBoosterPreviewPopup.Create(type).RunAction(),
        }) : [],
    };
}

public static partial class ResultSteps
{
    private const float CoinsBackTime = 4;

    /// <summary>
    /// Null, so no step, for the winner or without the RecoverCoinBooster. CoinsBack is read here,
    /// as the argument is evaluated at once while the iterator's body starts later; a total that
    /// grows in between is still noticed.
    /// </summary>
    public static readonly bool CoinsBack = Add(game => game.MyRank != 1 && BoosterController.Instance.isBoosterAvailable(BoosterType.RecoverCoinBooster) ? TellOfCoinsBack(game, BoosterController.Instance.CoinsBack) : null, order: 6);

    /// <summary>
    /// Waits until the total has passed its earlier value or the time is up, then shows only the
    /// difference: from 500 to 620 gives "+120". If nothing came in time the difference is 0 and
    /// the step ends silently.
    /// </summary>
    private static IEnumerator TellOfCoinsBack(FinishedGame game, long before)
    {
        var until = Clock.Time + CoinsBackTime;
        yield return Wait.Until(() => BoosterController.Instance.CoinsBack > before || Clock.Time > until);
        if (BoosterController.Instance.CoinsBack - before is > 0 and var coins) yield return game.Bring("Art/booster-coins", "+" + Utils.GetLocaleNumber(coins));
    }
}
