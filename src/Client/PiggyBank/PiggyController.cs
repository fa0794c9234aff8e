namespace Duzu;

/// <summary>The bank that won games fill. As yet it knows how full it is and what opens it; its popups are still to come.</summary>
public sealed class PiggyController : AbstractController<PiggyController>
{
    private long piggyResetTimer;

    /// <summary>Milliseconds since 1970; 0 while there is room.</summary>
    public long TimeWhenPiggyMaxedOut { get; set; }
    public int PiggyTimerLevel { get; set; }
    /// <summary>The server allows the form of its own that some regions have.</summary>
    public bool ClienthasallaEligible { get; set; }

    /// <summary>Until the bank begins anew: set as what is left, read as when that is, in milliseconds.</summary>
    public long PiggyResetTimer { get => piggyResetTimer; set => piggyResetTimer = value > 0 ? Utils.MillisecondsNow() + value : 0; }
    public long GetResetRemainingTime => piggyResetTimer - Utils.MillisecondsNow();

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);
    public bool IsPiggyFeaturePresent() => Variant(ExperimentController.ExperimentNames.DUZU_PIGGY_BANK) > 1;

    /// <summary>The bank of the player's level; while the time runs, of the level that the server has set.</summary>
    public PiggyWalletConfig? getCurrentPiggyCurrentPack()
    {
        if (UserController.GetCurrentUser() is not { } user) return null;
        var level = GetResetRemainingTime > 0 && PiggyTimerLevel > 0 ? PiggyTimerLevel : user.Level;
        return user.userData_.piggyWalletConfig_.Find(bank => bank.minLevel <= level && level <= bank.maxLevel);
    }

    public long MaxWalletLimit() => getCurrentPiggyCurrentPack()?.maxVal ?? 0;
    public bool IsPiggyFull() => getCurrentPiggyCurrentPack() is { } bank && UserController.GetCurrentUser()!.PiggyWallet >= bank.maxVal;
    public bool IsPiggyBreakLimitReached() => UserController.GetCurrentUser() is { } user && user.PiggyBreakCount >= user.MaxPiggyBreakCount;
}

public static partial class LoginSteps
{
    public static readonly bool Piggy = Login.Add(answer =>
    {
        var (piggy, user) = (PiggyController.Instance, answer.user);
        (piggy.PiggyResetTimer, piggy.PiggyTimerLevel) = (user.piggy_reset_timer, user.piggy_timer_level);
        (piggy.TimeWhenPiggyMaxedOut, piggy.ClienthasallaEligible) = (user.piggy_time_full, user.isClientIsZuzaredEligible);
    });
    public static readonly bool PiggyState = Receipt.Add(receipt =>
    {
        // Many receipts don't speak of it.
        if ((receipt.piggy_reset_timer, receipt.piggy_timer_level, receipt.piggy_time_full) == default) return;
        var piggy = PiggyController.Instance;
        (piggy.PiggyResetTimer, piggy.PiggyTimerLevel, piggy.TimeWhenPiggyMaxedOut) = (receipt.piggy_reset_timer, receipt.piggy_timer_level, receipt.piggy_time_full);
    });
}
