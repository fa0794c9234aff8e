/*
 * Draws one booster's cell and carries its clicks through to use or purchase, with small
 * components for the count, the time and the buttons. Init stores the type and fills every part
 * from BoosterController; ForceRefresh repeats it when the cell is enabled, when booster data
 * change and when the effect runs out. A timer ticks each second between enabling and disabling.
 * Clicks go to virtual methods, so a subclass can change what they do: using a booster leads to
 * its preview, buying asks for confirmation first.
 */
namespace Duzu;

/// <summary>Where a booster was looked at.</summary>
public enum BoosterPreviewTriggerSource { Default = 0, BoosterInventory = 1, BoosterQuickAccess = 2 }

/// <summary>One kind of booster: how many there are, how long it still works, and what can be done with it.</summary>
public class BoosterPrimitive : Component
{
    /// <summary>
    /// Values of a purchase option's PurchaseType; a purchase with neither of them ends in
    /// OnBuyCtaClicked without a question.
    /// </summary>
    internal const int ForCash = 3, BySeasonPass = 8;

    [Bound] protected Picture ImageComp = null!;
    [Bound] protected Label NameTextComp = null!;
    [Bound] protected BoosterCountPanel CountPanelComp = null!;
    /// <summary>How long the effect still lasts.</summary>
    [Bound] protected BoosterTimeViewComp TimerComp = null!;
    [Bound] protected BoosterCtaViewComp CtaViewComp = null!;
    /// <summary>How long a booster lasts; shown while none is running.</summary>
    [Bound(Optional = true)] protected Label? ActivateTimerComp = null;

    protected static BoosterController Boosters => BoosterController.Instance;

    public BoosterType BoosterType { get; private set; } = BoosterType.None;
    /// <summary>Told when the cell has been drawn anew.</summary>
    public News OnForceRefresh { get; } = new();

    protected override void OnCreated()
    {
        CtaViewComp.BuyButtonComp.Clicked += () => Log.Watch(OnBuyCtaClicked());
        // The effect is looked up at the click, not when the label was drawn, so an effect that
        // has just ended leads to activation.
        CtaViewComp.ActivateAddButtonComp.Clicked += () => Log.Watch(Boosters.IsBoosterEffectActive(BoosterType)
            ? OnAddTimeCtaClicked()
            : OnActivateCtaClicked());
    }

    protected override void OnEnabled()
    {
        Follow(Boosters.OnBoosterDataUpdated, ForceRefresh);
        Schedule(UpdateTimer, 1, 1);
        ForceRefresh();
    }

    protected override void OnDisabled() => CancelAll();

    public virtual void Init(BoosterType type)
    {
        // Comes first because UpdateCtaButtonState and UpdateTimer read the property, not the
        // parameter.
        BoosterType = type;
        ImageComp.Art = BoosterController.PictureOf(type);
        NameTextComp.UpdateTokenAndRefresh(BoosterController.GetBoosterAssetInfoByType(type).Name);
        CountPanelComp.Show(Boosters.GetCurrentBalance(type), Boosters.GetMaxCount(type));
        // Runs after Show, so an override can replace the "balance/most" text.
        UpdateCountText();
        ActivateTimerComp?.UpdateTextAndRefresh(Boosters.GetAddTimeHourValue(type));
        var canAdd = Boosters.CanShowAddTime(type);
        // If time can't be added and the booster can't be activated either, the buy button takes
        // this one's place.
        UpdateCtaButtonState(canAdd || Boosters.CanActivateBooster(type));
        CtaViewComp.ActivateAddButtonComp.Label!.UpdateTokenAndRefresh(canAdd ? "BOOSTER_ADD_TIME" : "BOOSTER_ACTIVATE",
            ("TIME", Boosters.GetAddTimeHourValue(type)));
        UpdateTimer();
    }

    protected virtual void UpdateCountText() { }
    protected virtual void OnTimerUpdatedEachSecond(TimeSpan timeLeft) => TimerComp.Show(LobbyCard.TimeText((long)timeLeft.TotalSeconds));

    private void ForceRefresh()
    {
        // OnEnabled gets here even before the first Init, when the type is still None.
        if (!Boosters.isBoosterAvailable(BoosterType)) return;
        Init(BoosterType);
        OnForceRefresh.Tell();
    }

    private void UpdateTimer()
    {
        // The timer's visibility serves as the memory that the effect was running, so it must be
        // read before UpdateTimerObjectStates changes it. The refresh is scheduled because it
        // comes back here through Init: called directly, it would find the timer still visible and
        // recurse without end.
        var left = Boosters.GetCurrentTimeLeft(BoosterType);
        // The buttons are others once the effect has run out.
        if (left <= TimeSpan.Zero && TimerComp.Object.ActiveSelf) Schedule(ForceRefresh, 0);
        UpdateTimerObjectStates(left > TimeSpan.Zero);
        GetComponent<Looks>()?.Set("running", left > TimeSpan.Zero);
        if (left > TimeSpan.Zero) OnTimerUpdatedEachSecond(left);
    }

    private void UpdateTimerObjectStates(bool runs)
    {
        TimerComp.Object.SetActive(runs);
        // Hides the parent, so whatever surrounds the duration goes with it.
        ActivateTimerComp?.Object.Parent!.SetActive(!runs);
    }

    /// <summary>Shows the button to use a booster, or else the one to buy it.</summary>
    protected virtual void UpdateCtaButtonState(bool canUse)
    {
        CtaViewComp.ActivateAddButtonComp.Object.SetActive(canUse);
        UpdateBuyOptionButtonState(!canUse);
    }

    public virtual void UpdateBuyOptionButtonState(bool state)
    {
        var option = Boosters.GetPurchaseOption(BoosterType).Value;
        // Without an option the comparison is null != false, which is true, so the button still
        // follows state; only an option that is not for sale hides it.
        CtaViewComp.BuyButtonComp.Object.SetActive(state && option?.IsForSale != false);
        if (option == null) return;
        CtaViewComp.BuyOptionImageComp.Object.SetActive(option.PurchaseType == ForCash);
        // Only a season pass option can be barred here; a later option of another type makes the
        // button usable again.
        CtaViewComp.BuyButtonComp.Interactable = option.PurchaseType != BySeasonPass || BoosterPass.CanBuy;
        if (option.PurchaseType == BySeasonPass) CtaViewComp.BuyOptionTextComp.UpdateTokenAndRefresh("SEASON_PASS");
        else CtaViewComp.BuyOptionTextComp.UpdateTextAndRefresh(Utils.GetLocaleNumber(option.Cost));
    }

    protected virtual void OnPreviewClicked() => Preview(BoosterPreviewTriggerSource.Default);

    protected void Preview(BoosterPreviewTriggerSource source)
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowBoosterPreviewPopup.Create(BoosterType, source).RunAction();
    }

    /// <summary>Opens the booster's own window, where it can be switched on.</summary>
    protected virtual Task OnActivateCtaClicked() => Open("activate");
    protected virtual Task OnAddTimeCtaClicked() => Open("add_time");

    private Task Open(string how)
    {
        // Counted before the offline check, so presses without a connection count too.
        Count(how);
        if (!Utils.CheckAndShowOfflinePopup()) Preview(BoosterPreviewTriggerSource.Default);
        return Task.CompletedTask;
    }

    /// <summary>Counts what was pressed.</summary>
    protected virtual void Count(string how) { }

    protected virtual async Task OnBuyCtaClicked()
    {
        SoundManager.Instance.PlayClickSound();
        // Kept in a local because Init may give the cell another type while the confirmation is
        // awaited.
        var type = BoosterType;
        if (Utils.CheckAndShowOfflinePopup() || Boosters.GetPurchaseOption(type).Value is not { } option) return;
        if (option.PurchaseType == BySeasonPass)
        {
            HideBoosterPopUps();
            BoosterPass.Open(type);
            return;
        }
        if (option.PurchaseType != ForCash) return;
        // Both are taken before the question: the statistics for popup and answer then agree on
        // canPay, and askedAt holds where the player was when buying. The question is asked even
        // if the cash doesn't suffice; only the statistics are left out.
        var (canPay, askedAt) = (!UserController.Instance.IsInsufficientCurrency(ItemTypes.Cash, option.Cost), Match.Here);
        if (canPay) Boosters.TriggerGenericStat("popup", type, "booster_purchase_confirmation", "");
        var isWanted = await PurchaseConfirmation.Ask(ItemTypes.Cash, option.Cost, "booster");
        if (canPay) Boosters.TriggerGenericStat("button", type, "booster_purchase_confirmation", isWanted ? "yes" : "no");
        // BuyBooster runs only after a yes, and congratulations follow only when it returns true.
        if (isWanted && await Boosters.BuyBooster(type, CtaViewComp.BuyButtonComp)) OnBuySuccess(type, askedAt);
    }

    private static void OnBuySuccess(BoosterType type, string? askedAt)
    {
        HideBoosterPopUps();
        LobbyTurn.ShowUnlessPlaying(ActionShowBoosterCongratsPopup.Create(type, BoosterPurchaseType.Cash).RunAction, askedAt);
    }

    private static void HideBoosterPopUps()
    {
        foreach (var popup in new[] { POPUPS.BOOSTER_QUICK_ACCESS_POPUP, POPUPS.BOOSTER_PREVIEW_POPUP })
            if (PopupController.Instance.IsActive(popup)) PopupController.Instance.HidePopup(popup);
    }
}

/// <summary>Shows how many boosters the player has, and how many they may hold: red for none, blue for some, green for all.</summary>
public sealed class BoosterCountPanel : Component
{
    [Bound] private SceneObject RedPanel = null!, BluePanel = null!, GreenPanel = null!;
    [Bound] private Label CountTextComp = null!;

    /// <summary>
    /// With a most of 3, a balance of 0 is red, 1 or 2 blue, 3 or more green. When both are 0 only
    /// green shows, as red needs a most above 0.
    /// </summary>
    public void Show(int balance, int most)
    {
        UpdateCountText($"{balance}/{most}");
        GreenPanel.SetActive(balance >= most);
        BluePanel.SetActive(balance > 0 && balance < most);
        RedPanel.SetActive(balance == 0 && most > 0);
    }

    public void UpdateCountText(string text) => CountTextComp.Text = text;
}

/// <summary>
/// Takes finished text; BoosterPrimitive formats the time and hides the object while nothing runs.
/// </summary>
public sealed class BoosterTimeViewComp : Component
{
    [Bound] private Label TimerTextComp = null!;

    public void Show(string left) => TimerTextComp.Text = left;
}

/// <summary>The buttons to buy a booster and to use it.</summary>
public sealed class BoosterCtaViewComp : Component
{
    [Bound] internal Button BuyButtonComp = null!, ActivateAddButtonComp = null!;
    [Bound] internal Picture BuyOptionImageComp = null!;
    [Bound] internal Label BuyOptionTextComp = null!;
}
