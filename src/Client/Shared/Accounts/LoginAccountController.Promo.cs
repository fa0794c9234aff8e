namespace Duzu;

// When players are reminded that they can link accounts.
public sealed partial class LoginAccountController
{
    private const int UsualCooldown = 24;

    /// <summary>The reward that the reminders promise; null when there is none.</summary>
    public TokkaraPassReward? GetUnifiedExperimentRewardData() => IsFeatureEnabled() ? LoginAccountRewardResolver.ResolvePromoRewardData(GetConfig()) : null;

    public static LoginAccountNudgeCadenceConfig? ResolveActiveNudgeCadence(LoginAccountNudgeConfig? config, int userLevel) =>
        config == null ? null
            : (config.levelThreshold < 1 || userLevel < config.levelThreshold ? config.preLevel : config.postLevel) is { sessions: > 0 } cadence ? cadence
            : null;

    private static bool IsSessionEligibleForNudge(long loginCount, int sessionsCadence) => loginCount > 0 && loginCount % sessionsCadence == 0;

    /// <summary>Whether the player needs no reminder to link an account, as this device remembers it: the server may not have answered yet.</summary>
    private static bool IsPromoBlockedByPrimaryProvider() => DuzuCache.LoginAccountPromoBlockedByPrimaryProvider;
    private void SyncPromoBlockedByPrimaryProviderState() => DuzuCache.LoginAccountPromoBlockedByPrimaryProvider = HasLinkedGoogleOrApple();

    /// <summary>Whether linking is promoted: there must be something to get.</summary>
    public bool CanShowLinkProgressPromoPopup() => ShouldShowLinkProgressPromoPopup() && GetUnifiedExperimentRewardData() != null;

    /// <summary>Whether it's time for a reminder: now and then, and only while there is no account to find the player by.</summary>
    private bool ShouldShowLinkProgressPromoPopup()
    {
        if (!IsFeatureEnabled() || HasLinkedGoogleOrApple() || IsPromoBlockedByPrimaryProvider() || UserController.GetCurrentUser() is not { } player)
            return false;
        return ResolveActiveNudgeCadence(GetConfig()?.nudges, player.Level) is { } cadence
            && IsSessionEligibleForNudge(player.GetLoginCount(), cadence.sessions)
            && Utils.MillisecondsNow() - DuzuCache.LoginAccountPromoLastShown
                >= (cadence.cooldownHours < 1 ? UsualCooldown : cadence.cooldownHours) * TIME_IN_MILLISECONDS.HOUR;
    }

    public static void OnLinkProgressPromoAutoShowComplete(bool shown)
    {
        if (shown) DuzuCache.LoginAccountPromoLastShown = Utils.MillisecondsNow();
    }
}
