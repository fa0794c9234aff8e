namespace Duzu;

/// <summary>A booster among the player's things.</summary>
public sealed class BoosterInventoryCell : BoosterPrimitive
{
    private const int LastSeconds = 60;

    protected override void OnTimerUpdatedEachSecond(TimeSpan timeLeft)
    {
        base.OnTimerUpdatedEachSecond(timeLeft);
        GetComponent<Looks>()!.Set("ending", timeLeft.TotalSeconds < LastSeconds);
    }

    protected override void OnPreviewClicked()
    {
        Boosters.TriggerGenericStat("button", BoosterType, "booster_inventory_preview", "");
        Preview(BoosterPreviewTriggerSource.BoosterInventory);
        Boosters.TriggerGenericStat("popup", BoosterType, "booster_inventory_preview_popup", "");
    }

    protected override void Count(string how)
    {
        Boosters.TriggerGenericStat("button", BoosterType, "booster_inventory_button", how);
        Boosters.TriggerGenericStat("popup", BoosterType, "booster_inventory_button_popup", how);
    }

    protected override Task OnBuyCtaClicked()
    {
        Boosters.TriggerGenericStat("button", BoosterType, "booster_inventory_button", "buy");
        return base.OnBuyCtaClicked();
    }
}

/// <summary>A booster in the lobby's list. Players who have none are led to where boosters are bought.</summary>
public sealed class BoosterQuickAccessCell : BoosterPrimitive
{
    protected override void UpdateCountText() => CountPanelComp.UpdateCountText($"{Boosters.GetCurrentBalance(BoosterType)}");
    protected override void OnTimerUpdatedEachSecond(TimeSpan timeLeft) => TimerComp.Show(Utils.FormatOneTime((long)timeLeft.TotalSeconds));

    protected override void Count(string how) => TW.StatsController.CountV2("button", 1, "booster_hud_popup", $"{BoosterType}", how);

    protected override void OnPreviewClicked()
    {
        Count("main_icon");
        Preview(BoosterPreviewTriggerSource.BoosterQuickAccess);
    }

    protected override Task OnBuyCtaClicked()
    {
        Count("buy");
        SoundManager.Instance.PlayClickSound();
        PopupController.Instance.HidePopup(POPUPS.BOOSTER_QUICK_ACCESS_POPUP);
        ActionShowInventoryPopup.Create(InventoryCardType.BOOSTER).RunAction();
        TW.StatsController.CountV2("popup", 1, "booster_inventory_popup", "hud_buy");
        return Task.CompletedTask;
    }
}

/// <summary>A booster in its own window, where it's switched on.</summary>
public sealed class BoosterPreviewCell : BoosterPrimitive
{
    private BoosterPreviewTriggerSource mTriggerSource;

    public void SetTriggerSource(BoosterPreviewTriggerSource source) => mTriggerSource = source;

    protected override void Count(string how) =>
        Boosters.TriggerGenericStat("button", BoosterType,
            mTriggerSource == BoosterPreviewTriggerSource.BoosterInventory ? "booster_inventory_popup" : "booster_lobby_popup", how);

    protected override Task OnActivateCtaClicked() => Activate("activate");
    protected override Task OnAddTimeCtaClicked() => Activate("add_time");

    private Task Activate(string how)
    {
        SoundManager.Instance.PlayClickSound();
        Count(how);
        return Utils.CheckAndShowOfflinePopup() ? Task.CompletedTask : Boosters.ActivateBooster(BoosterType, CtaViewComp.ActivateAddButtonComp);
    }

    protected override Task OnBuyCtaClicked()
    {
        Count("buy");
        return base.OnBuyCtaClicked();
    }
}

/// <summary>A booster that has just been bought, and can begin at once.</summary>
public sealed class BoosterCongratsCell : BoosterPrimitive
{
    private BoosterCongratsPopUp BoosterCongratsPopUpComp => GetComponent<BoosterCongratsPopUp>()!;
    internal Frame Picture => ImageComp.Frame;

    protected override Task OnActivateCtaClicked() => Activate("activate");
    protected override Task OnAddTimeCtaClicked() => Activate("add_time");

    private async Task Activate(string how)
    {
        SoundManager.Instance.PlayClickSound();
        Boosters.TriggerGenericStat("button", BoosterType, "booster_congrats_popup", how);
        if (Utils.CheckAndShowOfflinePopup()) return;
        BoosterCongratsPopUpComp.UpdateCtaInteractability(false);
        var isActive = await Boosters.ActivateBooster(BoosterType, CtaViewComp.ActivateAddButtonComp);
        BoosterCongratsPopUpComp.UpdateCtaInteractability(true);
        // If the booster couldn't begin, the player can try again.
        if (isActive) BoosterCongratsPopUpComp.Close();
    }

    /// <summary>Never shows the button to buy: the player has just got a booster.</summary>
    public override void UpdateBuyOptionButtonState(bool state) => base.UpdateBuyOptionButtonState(false);
}

/// <summary>Lists all kinds of boosters that the player can have.</summary>
public sealed class BoosterList : Component
{
    /// <summary>The cell that is copied for each booster; the view that has the list decides on its class.</summary>
    [Bound(Optional = true)] private BoosterPrimitive? Cell = null;
    private readonly List<BoosterPrimitive> cells_ = [];

    protected override void OnEnabled()
    {
        Follow(BoosterController.Instance.OnBoosterDataUpdated, SpawnOrRefreshCells);
        SpawnOrRefreshCells();
    }

    private void SpawnOrRefreshCells()
    {
        var mAvailableBoosters = Array.FindAll(BoosterController.Instance.GetBoostersForUser(), BoosterController.Instance.ShowInInventory);
        Views.ShowEach(mAvailableBoosters, cells_, (booster, cell) => cell.Init(booster), () => Views.Copy(Cell!, Object));
    }
}

/// <summary>Shows, beside the player's XP, that a booster makes it grow faster, and for how long.</summary>
public sealed class BoosterXpComponent : Component
{
    [Bound] private SceneObject BoosterXpSliderGO = null!;
    [Bound] private Label LevelText = null!;

    protected override void OnEnabled() => Schedule(UpdateXp, 0, 1);
    protected override void OnDisabled() => CancelAll();

    private void UpdateXp()
    {
        var left = (long)BoosterController.Instance.GetCurrentTimeLeft(BoosterType.XpBooster).TotalSeconds;
        BoosterXpSliderGO.SetActive(left > 0);
        if (left > 0) LevelText.Text = $"×{BoosterController.Instance.GetRewardValue(BoosterType.XpBooster)} {Utils.FormatOneTime(left)}";
    }
}
