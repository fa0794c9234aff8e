namespace Duzu;

/// <summary>Points at the highest bet that the player can afford; a few times a day.</summary>
public class MaxBetToolTipNew : Component
{
    private const float scaleDuration = .3f, holdDuration = 2;

    /// <summary>Whether the tip may show while the popup is open. It does so only a few times a day.</summary>
    private bool maxBetUIShow;

    protected static int Variant => ExperimentController.Variant(ExperimentNames.DUZU_MAX_BET_V3);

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

    public void ShowMaxBetUi()
    {
        if (Variant < 2 || !maxBetUIShow) return;
        ResetMaxBetUI();
        Object.SetActive(true);
        Frame.Scale = default;
        HighlightBet(true);
        new Sequence().Append(Frame.Scale(1, scaleDuration).Ease(Ease.InOutSine)).Wait(holdDuration).Append(Frame.Scale(0, scaleDuration).Ease(Ease.InOutSine))
            .Target(Frame).OnKill(End);
    }

    private void End()
    {
        Object.SetActive(false);
        HighlightBet(false);
    }

    public void ResetMaxBetUI() => Tweens.Kill(Frame);

    protected virtual void HighlightBet(bool on) { }
}

/// <summary>Points at the highest bet, which itself may stand out meanwhile.</summary>
public sealed class MaxBetTollTip : MaxBetToolTipNew
{
    private const int HighlightVariant = 3;

    public event Action<bool>? OnMaxBetUIShow;

    protected override void HighlightBet(bool on)
    {
        if (!on || Variant == HighlightVariant) OnMaxBetUIShow?.Invoke(on);
    }
}
