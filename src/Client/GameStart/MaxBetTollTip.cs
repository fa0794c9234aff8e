/*
 * Plays a short hint on the highest bet, rationed by the user's daily allowance.
 * CheckForMaxBetUISelection has to run first: it decides whether hints are allowed and spends one
 * of the allowance. UpdateMaxBetUiPositionAndAnimate then obeys that flag, and ResetMaxBetUI cuts
 * a running hint off.
 */
namespace Duzu;

/// <summary>Points at the highest bet that the player can afford; a few times a day.</summary>
public sealed class MaxBetTollTip : Component
{
    private const float GrowTime = .3f, Stay = 2;

    /// <summary>Allowed while the popup is open this time.</summary>
    private bool maxBetUIShow;

    private static int Variant => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_MAX_BET_V3);

    public void CheckForMaxBetUISelection()
    {
        if (Variant < 2) return;
        var now = Clock.UtcNow;
        // The count starts over 24 hours after the last opening that was allowed, not at midnight.
        if ((now - DuzuCache.LastMaxBetUiShown).TotalDays >= 1) DuzuCache.MAxBetUiCount = 0;
        // Without a user the allowance is 0, so no hint shows.
        maxBetUIShow = DuzuCache.MAxBetUiCount < (UserController.GetCurrentUser()?.MaxNBetSelectPerDay ?? 0);
        if (!maxBetUIShow) return;
        DuzuCache.LastMaxBetUiShown = now;
        DuzuCache.MAxBetUiCount++;
    }

    public void UpdateMaxBetUiPositionAndAnimate()
    {
        if (Variant < 2 || !maxBetUIShow) return;
        Tweens.Kill(Frame);
        Object.SetActive(true);
        Frame.Scale = default;
        new Sequence().Append(Frame.Scale(1, GrowTime).Ease(Ease.InOutSine)).Wait(Stay).Append(Frame.Scale(0, GrowTime).Ease(Ease.InOutSine)).Target(Frame);
    }

    public void ResetMaxBetUI()
    {
        Tweens.Kill(Frame);
        Object.SetActive(false);
    }
}
