namespace Duzu;

public enum PiggyTimerState { INACTIVE, ACTIVE, SESSION_END }

/// <summary>Follows the pig that eats a share of every prize. The server feeds it; whoever buys the hammer has what is in it.</summary>
public sealed class PiggyController : AbstractController<PiggyController>
{
    private PiggyTimerState piggyTimerState;
    private long piggyResetTimer;
    private bool isZuzaredEligible;
    private Purse.Arrival? arrival_;

    /// <summary>The pigs by the player's level.</summary>
    public List<PiggyWalletConfig> PiggyWalletConfig { get; private set; } = [];
    /// <summary>The coins of the last pig that was broken.</summary>
    public long AmountAdded { get; private set; }
    /// <summary>The coins in the pig before the last game; <see cref="NewBalance"/> has the coins after the game.</summary>
    public long OldBalance { get; private set; }
    public long NewBalance { get; private set; }
    /// <summary>When the pig became full, in milliseconds since 1970; 0 while it isn't full.</summary>
    public long TimeWhenPiggyMaxedOut { get; private set; }
    public int PiggyTimerLevel { get; private set; }
    public int PiggyBreakCount { get; private set; }
    public int MaxPiggyBreakCount { get; private set; } = 2;
    /// <summary>Whether a game has filled the pig, and the player hasn't opened its popup since.</summary>
    public bool EnableLobbyFullTxtAnim { get; private set; }

    public News OnPiggyStateChange { get; } = new();

    private static UserModel? User => UserController.GetCurrentUser();

    public bool IsPiggyFeaturePresent() => ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_BANK) > 1 && getCurrentPiggyCurrentPack() != null;
    /// <summary>Whether a money box is shown in place of the pig.</summary>
    public bool IsEligibleForMiddleEast() => isZuzaredEligible && ExperimentController.Variant(ExperimentNames.DUZU_MIDDLE_EAST_PIGGY) > 1;
    public static bool ShouldShowPiggyLobbyIconWithTab() => ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_SURFACING_LOBBY_BTN) is 2 or 4;
    public static bool ShouldShowPiggyLobbyIconWithResetTimer() => ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_SURFACING_LOBBY_BTN) is 3 or 4;
    public static bool IsEligibleForNewPiggyScreen() => ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_SURFACING_NEW_PIGGY_SCREEN) > 1;
    /// <summary>Whether high bets put more into the piggy bank.</summary>
    public static bool IsRakeMandatory => ExperimentController.Variant(ExperimentNames.DUZU_MANDATORY_RAKE) == 2;
    /// <summary>Whether the pig stands among the gifts.</summary>
    public static bool ShowPiggyInrewardHub() => InboxController.IsActive();
    public static bool CanShowPiggyFullPopUpWithin24HrOfMaxingOut() =>
        ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_SURFACING_FULL_POPUP_FREQUENCY) > 1;
    public static float GetCloseBtnDelayTimeForPiggyFullPopUp() => ExperimentController.Variant(ExperimentNames.DUZU_PIGGY_SURFACING_FULL_POPUP) == 3 ? 2 : 0;
    public string Art => IsEligibleForMiddleEast() ? "Art/money-box" : "Art/piggy-bank";
    public string NameToken => IsEligibleForMiddleEast() ? "PIGGY_ME_NAMES" : "PIGGY_BANK_SETTINGS";

    /// <summary>Milliseconds until the present pig goes and a new one comes.</summary>
    public long GetResetRemainingTime => Utils.GetTimeRemaining(piggyResetTimer);

    /// <summary>Whether the pig's time is running, or has ended. When it ends, the pig is gone with its coins, and a new one comes.</summary>
    public PiggyTimerState GetPiggyTimerState
    {
        get => piggyTimerState;
        private set
        {
            if (piggyTimerState == value) return;
            piggyTimerState = value;
            if (value != PiggyTimerState.SESSION_END) return;
            Log.Watch(OnPiggyWalletUpdate());
            ShowTimerInfoGenericPopup();
        }
    }

    /// <summary>The pig of the player's level, or of the one they had when its time began.</summary>
    public PiggyWalletConfig? getCurrentPiggyCurrentPack()
    {
        if (User is not { } user) return null;
        var level = GetPiggyTimerState == PiggyTimerState.ACTIVE && PiggyTimerLevel > 0 || IsEligibleForNewPiggyScreen() ? PiggyTimerLevel : user.Level;
        return PiggyWalletConfig.Find(pig => pig.minLevel <= level && level <= pig.maxLevel);
    }

    /// <summary>The most coins that the pig holds; no limit while there is no pig for the player's level.</summary>
    public long MaxWalletLimit() => getCurrentPiggyCurrentPack()?.maxVal ?? long.MaxValue;
    public long CalculateFinalPiggyWalletAmount(long wallet, long amount) => Math.Max(wallet, Math.Min(wallet + amount, MaxWalletLimit()));
    public bool IsPiggyFull() => User?.PiggyWallet >= MaxWalletLimit();
    public bool IsPiggyBreakLimitReached() => PiggyBreakCount >= MaxPiggyBreakCount;

    protected override void Initialize()
    {
        Follow(GameController.Instance.GameStarted, setOldPiggyBalance);
        Schedule(FollowTime, 1, 1);
    }

    private void setOldPiggyBalance(Game? game) => OldBalance = User?.PiggyWallet ?? 0;

    /// <summary>Adds the share of a game that was won. The server says the same a moment later, or has said it already.</summary>
    public void IncrementPiggyWallet(long amount)
    {
        NewBalance = CalculateFinalPiggyWalletAmount(OldBalance, amount);
        if (User is { } user && user.PiggyWallet < NewBalance) user.SetPiggyWallet(NewBalance);
        if (OldBalance < NewBalance && IsPiggyFull()) DuzuCache.EnableLobbyPiggyRedDot = EnableLobbyFullTxtAnim = true;
    }

    public void LoadPiggyConfiguration(List<PiggyWalletConfig> levels)
    {
        PiggyWalletConfig = levels;
        PaymentController.Instance.AddNewProduct(GetPaymentConfig());
    }

    public void OnLogin(PiggyLogin told)
    {
        (isZuzaredEligible, DuzuCache.PiggyEnabled, PiggyBreakCount, MaxPiggyBreakCount) =
            (told.isZuzaredEligible, told.piggy_turned_on, told.piggy_break_count, told.max_piggy_break_count);
        SetTimes(told.piggy_reset_timer, told.piggy_time_full, told.piggy_timer_level);
        setOldPiggyBalance(null);
    }

    public void OnReceipt(PiggyReceipt told)
    {
        // Broken pigs are counted anew each day.
        PiggyBreakCount = told.piggy_break_count ?? PiggyBreakCount;
        if (told.piggy_reset_timer is { } left) SetTimes(left, told.piggy_time_full ?? TimeWhenPiggyMaxedOut, told.piggy_timer_level ?? PiggyTimerLevel);
    }

    private void SetTimes(long left, long full, int level)
    {
        (TimeWhenPiggyMaxedOut, PiggyTimerLevel) = (full, level);
        (piggyResetTimer, piggyTimerState) = (Utils.MillisecondsNow() + left, left > 0 ? PiggyTimerState.ACTIVE : PiggyTimerState.INACTIVE);
        OnPiggyStateChange.Tell();
    }

    private TW.ConfigObj GetPaymentConfig() => new()
    {
        packs = [.. PiggyWalletConfig.Select(pig => new TW.ConfigItem
        {
            pkg_id = pig.pkgId, price = PricesOf(pig), image = Art, description_text = LanguageManager.Instance.GetText(NameToken),
        })],
    };

    private static List<double> PricesOf(PiggyWalletConfig pig) => [.. pig.price.Select(Utils.ParseDouble)];
    public static string PriceOf(PiggyWalletConfig pig) => BundleController.PriceOf(pig.pkgId, PricesOf(pig));

    private void FollowTime()
    {
        if (GetPiggyTimerState == PiggyTimerState.ACTIVE && GetResetRemainingTime < 1 && SceneController.Instance.IsInLobby())
            GetPiggyTimerState = PiggyTimerState.SESSION_END;
    }

    private void ShowTimerInfoGenericPopup()
    {
        TW.StatsController.CountV2("popup", 1, "piggy_timer_generic");
        ActionShowGenericPopup.Create(NameToken, "RESET_PIGGY_NOW_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }

    /// <summary>Switches the pig on or off. Without an answer it stays as it was.</summary>
    public async Task OnPiggySettingsChanged(bool enabled, string source)
    {
        var answer = await Send(enabled, source);
        if (!answer.Success) Claim.Explain(answer);
    }

    /// <summary>Asks for the pig that comes next. Without an answer the next receipt tells of it.</summary>
    public async Task OnPiggyWalletUpdate()
    {
        if (await Send(DuzuCache.PiggyEnabled, "piggyWalletUpdate") is not { Success: true, Payload: { } now }) return;
        if (now.piggy_wallet is > 0 and var wallet) User!.SetPiggyWallet(wallet);
        SetTimes(now.piggy_reset_timer, now.piggy_time_full, now.piggy_timer_level);
    }

    private static async Task<ResponsePayload<PiggySettingChangeResponse>> Send(bool enabled, string source)
    {
        var answer = await Server.Call<PiggySettingChangeResponse>("/user/onPiggySettingsChanged", new PiggySetting
        {
            piggyEnabled = enabled, piggySwitchSource = source,
        });
        if (answer.Success) DuzuCache.PiggyEnabled = answer.Payload!.piggy_turned_on;
        return answer;
    }

    /// <summary>
    /// Handles the purchase of a hammer. Whoever bought it in the pig's popup breaks the pig there; until then the purse doesn't show the coins.
    /// </summary>
    public void OnPiggyPurchaseResponse(PiggyPurchase told)
    {
        if (told.piggyWallet == 0) return;
        User!.SetPiggyWallet(told.piggyWallet);
        (PiggyBreakCount, AmountAdded, DuzuCache.EnableLobbyPiggyRedDot) = (told.piggyBreakCount, told.piggyAmountAdded, true);
        if (GetPiggyBankPopupComponent() is { IsBuying: true } popup)
        {
            UpdateHudWallet();
            arrival_ = UserController.Instance.Purse.HoldBack(new(AmountAdded, 0, 0));
            popup.ShowCongratulationLayer();
        }
        SetTimes(told.piggy_reset_timer, told.piggy_time_full, told.piggy_timer_level);
    }

    public static PiggyBankPopup? GetPiggyBankPopupComponent() =>
        PopupController.Instance.GetPopup(POPUPS.PIGGY_BANK_POPUP, true)?.GetComponent<PiggyBankPopup>();

    /// <summary>Hands over the pig's coins that the purse doesn't show yet, for the caller to let them arrive there; null when there are none.</summary>
    public Purse.Arrival? TakeCoins()
    {
        var arrival = arrival_;
        arrival_ = null;
        return arrival;
    }

    /// <summary>Shows the coins in the purse at once.</summary>
    public void UpdateHudWallet() => TakeCoins()?.Dispose();

    public void ShowPiggyBankPopup()
    {
        TW.StatsController.CountV2("button", 1, "piggy_bank");
        Open();
    }

    internal void Open()
    {
        if (!NetworkController.Instance.CheckForOnlineAndShowPopup("showPiggy")) return;
        EnableLobbyFullTxtAnim = false;
        ActionShowPopup.Create(POPUPS.PIGGY_BANK_POPUP).RunAction();
    }
}
