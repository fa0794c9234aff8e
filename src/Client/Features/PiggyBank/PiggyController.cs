using System.Collections;

namespace Duzu;

public enum PiggyTimerState { INACTIVE, ACTIVE, SESSION_END }

/// <summary>The pig that eats a share of every prize. The server feeds it; whoever buys the hammer has what is in it.</summary>
public sealed class PiggyController : AbstractController<PiggyController>
{
    private PiggyLogin told_ = new();
    private long piggyResetTimer;

    public PiggyTimerState PiggyTimerState { get; private set; }
    /// <summary>Milliseconds until a new one comes.</summary>
    public long GetResetRemainingTime => piggyResetTimer - Utils.MillisecondsNow();

    private static UserModel? User => UserController.GetCurrentUser();

    public bool IsPiggyFeaturePresent() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_PIGGY_BANK) > 1 && getCurrentPiggyCurrentPack() != null;
    /// <summary>It's a money box.</summary>
    public bool IsEligibleForMiddleEast() => told_.isZuzaredEligible && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_MIDDLE_EAST_PIGGY) > 1;
    public string Art => IsEligibleForMiddleEast() ? "Art/money-box" : "Art/piggy-bank";

    /// <summary>The pig of the player's level, or of the one they had when its time began.</summary>
    public PiggyWalletConfig? getCurrentPiggyCurrentPack()
    {
        if (User is not { } user) return null;
        var level = PiggyTimerState == PiggyTimerState.ACTIVE && told_.piggy_timer_level > 0 ? told_.piggy_timer_level : user.Level;
        return user.userData_.piggyWalletConfig_.Find(pig => pig.minLevel <= level && level <= pig.maxLevel);
    }

    public bool IsPiggyFull() => getCurrentPiggyCurrentPack() is { } pig && User!.PiggyWallet >= pig.maxVal;
    public bool IsPiggyBreakLimitReached() => told_.piggy_break_count >= told_.max_piggy_break_count;

    /// <summary>And the player hasn't seen it so.</summary>
    public bool IsNewlyFull => DuzuCache.EnableLobbyPiggyRedDot && IsPiggyFull();

    protected override void Initialize()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Schedule(FollowTime, 1, 1);
    }

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    public void OnLogin(PiggyLogin told)
    {
        (told_, DuzuCache.PiggyEnabled) = (told, told.piggy_turned_on);
        SetTime(told.piggy_reset_timer, told.piggy_time_full, told.piggy_timer_level);
        PaymentController.Instance.AddNewProduct(new() { packs = [.. (User?.userData_.piggyWalletConfig_ ?? []).Select(pig => new TW.ConfigItem { pkg_id = pig.pkgId, price = [DollarsOf(pig)], image = "Art/piggy-bank", description_text = LanguageManager.Instance.GetText("PIGGY_BANK_SETTINGS") })] });
    }

    private static double DollarsOf(PiggyWalletConfig pig) => Utils.ParseDouble(pig.price.ElementAtOrDefault(1) ?? "");
    public static string PriceOf(PiggyWalletConfig pig) => BundleController.PriceOf(pig.pkgId, DollarsOf(pig));

    private void SetTime(long left, long full, int level)
    {
        (told_.piggy_time_full, told_.piggy_timer_level) = (full, level);
        (piggyResetTimer, PiggyTimerState) = (Utils.MillisecondsNow() + left, left > 0 ? PiggyTimerState.ACTIVE : PiggyTimerState.INACTIVE);
    }

    /// <summary>A new pig has come, and the old one with its coins is gone.</summary>
    private void FollowTime()
    {
        if (PiggyTimerState != PiggyTimerState.ACTIVE || GetResetRemainingTime > 0 || !SceneController.Instance.IsInLobby()) return;
        PiggyTimerState = PiggyTimerState.SESSION_END;
        Log.Watch(SetPiggyEnabled(DuzuCache.PiggyEnabled, "piggyWalletUpdate"));
        ActionShowGenericPopup.Create("PIGGY_BANK_SETTINGS", "RESET_PIGGY_NOW_TOKEN", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    /// <summary>Without an answer it stays as it was.</summary>
    public async Task SetPiggyEnabled(bool enabled, string source)
    {
        var answer = await Server.Call<PiggySettingChangeResponse>("/user/onPiggySettingsChanged", new PiggySetting { piggyEnabled = enabled, piggySwitchSource = source });
        if (!answer.Success)
        {
            Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
            return;
        }
        var now = answer.Payload!;
        DuzuCache.PiggyEnabled = now.piggy_turned_on;
        if (source != "piggyWalletUpdate") return;
        SetTime(now.piggy_reset_timer, now.piggy_time_full, now.piggy_timer_level);
        if (now.piggy_wallet is > 0 and var wallet) User!.SetPiggyWallet(wallet);
    }

    /// <summary>It's broken, and the next one has come.</summary>
    private void OnPurchase(string pack, bool isDone)
    {
        if (!isDone || User?.userData_.piggyWalletConfig_.Find(pig => pig.pkgId == pack) is not { } pig) return;
        told_.piggy_break_count++;
        User.SetPiggyWallet(pig.defaultVal);
        DuzuCache.EnableLobbyPiggyRedDot = true;
        UserController.Instance.FetchPlayerReceipt(false);
    }
}

public sealed class PiggyBankFeature : Feature
{
    private const float UntilItHasEaten = 4;

    private static PiggyController Piggy => PiggyController.Instance;

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Piggy.OnLogin(answer.user.Part<PiggyLogin>());
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        if (Maps.Typed<TkPiggyContriMulResponse>(answer.dataNode["tkContriPiggyMul"]) is { } shares && UserController.GetCurrentUser() is { } player) player.TkPiggyContriMultipliers = shares;
    }

    public override IEnumerable<object> Rows =>
    [
        new SettingSwitch
        {
            Name = "piggy", Picture = "Art/piggy-bank", Token = "PIGGY_BANK_SETTINGS", IsThere = () => Piggy.IsPiggyFeaturePresent() && !SceneController.Instance.IsInGame(),
            IsOn = () => DuzuCache.PiggyEnabled, Set = on => Piggy.SetPiggyEnabled(on, "settings"),
        },
        new LobbyEntry
        {
            Name = "piggy_bank", Place = LobbyPlace.Event, KeptPlace = 3, Picture = "Art/piggy-bank", Face = () => Piggy.Art, Token = "PIGGY_BANK_SETTINGS", IsThere = Piggy.IsPiggyFeaturePresent,
            Amount = () => UserController.GetCurrentUser()!.PiggyWallet, SecondsLeft = () => Piggy.PiggyTimerState == PiggyTimerState.ACTIVE ? Math.Max(0, Piggy.GetResetRemainingTime / 1000) : 0,
            Badge = () => Piggy.IsNewlyFull ? 1 : 0, Open = () => ActionShowPopup.Create(POPUPS.PIGGY_BANK_POPUP).RunAction(),
        },
    ];

    public override int ResultOrder => 5;
    public override IEnumerator? Show(FinishedGame game) => game.MyRank == 1 && Piggy.IsPiggyFeaturePresent() ? TellOfPiggy(game, UserController.GetCurrentUser()!.PiggyWallet) : null;

    /// <summary>The coins fall into it, and one that runs over is heard.</summary>
    private static IEnumerator TellOfPiggy(FinishedGame game, long before)
    {
        var until = Clock.Time + UntilItHasEaten;
        yield return Wait.Until(() => UserController.GetCurrentUser()?.PiggyWallet > before || Clock.Time > until);
        if (UserController.GetCurrentUser()?.PiggyWallet - before is not (> 0 and var eaten)) yield break;
        if (Piggy.IsPiggyFull()) SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME);
        yield return game.Bring(Piggy.Art, "+" + Utils.GetLocaleNumber(eaten));
    }
}

/// <summary>A full pig shows itself once.</summary>
public sealed class PiggyBreakLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.PIGGY_BANK_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => PiggyController.Instance.IsNewlyFull;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}
