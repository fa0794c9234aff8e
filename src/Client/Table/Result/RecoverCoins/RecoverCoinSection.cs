/*
 * Lets the player choose an amount on a slider and buy it back through RecoverCoinController.
 * SetData must come first: it sets the prices, the limits and the interval by which
 * OnSliderValueChanged divides. Each new step of the slider updates the amounts and, unless the
 * opening slide moved it, renews the controller's hold on interruptions. A press on the button
 * leads through a confirmation to Buy, which tells Recovered when the coins have come.
 */
namespace Duzu;

/// <summary>Asks how many of the lost coins the player would like to have back, and says what that costs.</summary>
public sealed class RecoverCoinSection : Component
{
    private const float OpeningSlide = 2, Settles = .5f;

    [Bound] private Label minCoinText = null!, maxCoinText = null!, coinValueText = null!, cashValueText = null!;
    [Bound] private Slider coinSlider = null!;
    [Bound] private Button btn = null!;
    [Bound] private SceneObject goToScale = null!;
    [Bound] private SceneObject Amounts = null!;

    private RecoverCoinConfigData prices_ = new();
    /// <summary>
    /// These two belong together, as Buy sends both: change them through UpdateCoinValue, which
    /// also keeps the texts in step.
    /// </summary>
    private long coinValueToBeRecovered, CashValueToBeDebited;
    private int interval;
    private Tween? opening_;
    private bool isSliding_;

    /// <summary>Called with the number of coins that the player has got back.</summary>
    public event Action<long>? Recovered;

    public Frame Coins => goToScale.Frame;

    protected override void OnCreated()
    {
        coinSlider.Changed += OnSliderValueChanged;
        btn.Clicked += OnBuyBtnClick;
    }

    protected override void OnDisabled() => opening_?.Kill();

    private static RecoverCoinController Controller => RecoverCoinController.Instance;

    private void Count(string counter, string phylum, bool isDetailed = true)
    {
        // Whole coins for each unit of cash, rounded down: 1000 coins for 3 cash count as 333.
        // Without a price it is 0, which avoids dividing by zero.
        var ratio = CashValueToBeDebited == 0 ? 0 : coinValueToBeRecovered / CashValueToBeDebited;
        if (isDetailed) TW.StatsController.CountV2(counter, 1, "recover_coin_cash", phylum, $"{coinValueToBeRecovered}", $"{ratio}", $"{CashValueToBeDebited}");
        else TW.StatsController.CountV2(counter, 1, "recover_coin_cash", phylum);
    }

    public void SetData(RecoverCoinMeta rcm, RecoverCoinConfigData prices)
    {
        (prices_, interval) = (prices, Math.Max(1, prices.GetIntervalFromConfig(rcm.maxAmount)));
        (minCoinText.Text, maxCoinText.Text) = (Utils.GetLocaleNumber(rcm.minAmount), Utils.GetLocaleNumber(rcm.maxAmount));
        (coinSlider.Min, coinSlider.Max) = (rcm.minAmount, rcm.maxAmount);
        // Of the least that can be had back there is no part.
        Amounts.SetActive(rcm.minAmount < rcm.maxAmount);
        // The first choice depends on the cash that the player has, within the limits of the
        // offer.
        var initial = prices.GetMaxCoinForCash(UserController.GetCurrentUser()?.Cash ?? 0, rcm.minAmount, rcm.maxAmount);
        coinSlider.SetSilently(initial);
        UpdateCoinValue(initial);
        (btn.Interactable, coinSlider.Interactable) = (true, true);
    }

    private void UpdateCoinValue(long value)
    {
        (coinValueToBeRecovered, CashValueToBeDebited) = (value, prices_.GetCashAmountForCoin(value));
        (coinValueText.Text, cashValueText.Text) = (Utils.GetLocaleNumber(value), $"{CashValueToBeDebited}");
    }

    /// <summary>Lets the knob show its way once, from the least to the most.</summary>
    public void ShowInitialAnimation()
    {
        if (Object.ActiveSelf) autoSlideToValue(coinSlider.Min, coinSlider.Max, OpeningSlide);
    }

    private void autoSlideToValue(float from, float to, float seconds)
    {
        opening_?.Kill();
        // Setting Value, unlike SetSilently, is meant to reach OnSliderValueChanged, so that the
        // amounts follow the knob.
        opening_ = Tween.Number(from, to, seconds, value => coinSlider.Value = value).Target(this);
    }

    /// <summary>
    /// Rounds down to a multiple of interval, but not below the minimum. With an interval of 50 and
    /// a minimum of 120, 174 gives 150, while 130 gives 100 and is raised to 120.
    /// </summary>
    private void OnSliderValueChanged(float value)
    {
        // A step may lie below the least that can be had.
        var coins = Math.Max((long)coinSlider.Min, (long)MathF.Round(value) / interval * interval);
        // Movement within the same step changes nothing, so it neither renews the hold nor delays
        // the settling.
        if (coins == coinValueToBeRecovered) return;
        UpdateCoinValue(coins);
        Utils.PunchScale(goToScale);
        if (coinSlider.State == SelectionState.Pressed) opening_?.Kill();
        // Steps of the running slide update the amounts but stop here, since they aren't the
        // player's doing. A press on the knob has ended the slide just before.
        if (opening_ is { IsDone: false }) return;
        Controller.OnRecoverCoinSectionInteracted();
        if (!isSliding_) Count("button", "slider_start", isDetailed: false);
        isSliding_ = true;
        // Each step puts the settling off again, so that one drag counts a single start and a
        // single end.
        Cancel(nameof(PostSliderSettle));
        Schedule(nameof(PostSliderSettle), PostSliderSettle, Settles);
    }

    private void PostSliderSettle()
    {
        isSliding_ = false;
        Count("button", "slider_end");
    }

    private void OnBuyBtnClick()
    {
        // The slide has to stop first: the confirmation takes its texts now, but Buy reads the
        // amounts when the player agrees.
        opening_?.Kill();
        Count("button", "recover");
        SoundManager.Instance.PlayClickSound();
        Controller.OnRecoverCoinSectionInteracted();
        if (!PurchaseConfirmation.CanPay(ItemTypes.Cash, CashValueToBeDebited, "recover_coin_cash")) return;
        Count("popup", "confirm", isDetailed: false);
        ActionShowGenericPopup.Create("LOST_COINS_BACK", "CONFIRM_RECOVER", () => Log.Watch(Buy()), null, "RECOVER_COINS_BUY",
            twoButtons: true, showClose: true,
            bodyArgs: new() { ["COINS"] = coinValueText.Text, ["CASH"] = cashValueText.Text }).RunAction();
    }

    private async Task Buy()
    {
        Count("button", "confirm_buy", isDetailed: false);
        // Kept before the wait, so that Recovered is told the amount that was asked for, whatever
        // the field holds by then.
        var coins = coinValueToBeRecovered;
        coinSlider.Interactable = false;
        if (await Controller.RecoverCoin(btn, coins, CashValueToBeDebited, Coins)) Log.Tell(Recovered, coins);
        // The section may have gone during the wait.
        if (this.Exists()) Object.SetActive(false);
    }
}
