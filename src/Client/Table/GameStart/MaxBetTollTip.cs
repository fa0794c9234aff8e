namespace Duzu;

/// <summary>Points at the highest bet that the player can afford; a few times a day.</summary>
public sealed class MaxBetTollTip : Component
{
    private const float GrowTime = .3f, Stay = 2;
    private const int HighlightVariant = 3;

    /// <summary>Allowed while the popup is open this time.</summary>
    private bool maxBetUIShow;

    /// <summary>The bet itself may stand out for as long as it is pointed at.</summary>
    public event Action<bool>? OnMaxBetUIShow;

    private static int Variant => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_MAX_BET_V3);

    public void CheckForMaxBetUISelection()
    {
        if (Variant < 2) return;
        var now = Clock.UtcNow;
        if ((now - DuzuCache.LastMaxBetUiShown).TotalDays >= 1) DuzuCache.MAxBetUiCount = 0;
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
        if (Variant == HighlightVariant) OnMaxBetUIShow?.Invoke(true);
        new Sequence().Append(Frame.Scale(1, GrowTime).Ease(Ease.InOutSine)).Wait(Stay).Append(Frame.Scale(0, GrowTime).Ease(Ease.InOutSine)).Target(Frame)
            .OnKill(End);
    }

    private void End()
    {
        Object.SetActive(false);
        OnMaxBetUIShow?.Invoke(false);
    }

    public void ResetMaxBetUI() => Tweens.Kill(Frame);
}
