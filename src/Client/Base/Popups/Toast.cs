using System.Collections;

namespace Duzu;

/// <summary>A line that shows for a moment and goes by itself.</summary>
public class Toast : PopupBase
{
    public override bool GoesByItself => true;

    /// <summary>The buttons at the foot of popups are high.</summary>
    private const float AboveBottom = 330, AboveButtons = 400;

    [Bound] private Frame Line = null!;
    [Bound] public Label MessageText = null!;
    private float visibleSeconds = 2;
    private Routine? autoHide_;

    /// <summary>What it mustn't cover in the present scene.</summary>
    internal static Func<Frame?>? Above { private get; set; }
    /// <summary>Buttons of the present popup that stand lower than those of others.</summary>
    internal static Func<Frame?>? OnButtons { private get; set; }

    public static void Show(string token, Dictionary<string, string>? args = null) => PopupController.Instance.ShowToast(token, -1, args);

    /// <param name="autoHideSeconds">For this and later messages; 0 or less leaves it as it was.</param>
    public void SetMessage(string token, Dictionary<string, string>? args, float autoHideSeconds)
    {
        MessageText.UpdateTokenAndRefresh(token, args);
        var isOnPopup = PopupController.Instance.IsAnyPopupActive();
        Line.AnchoredPosition = new(0, isOnPopup ? AboveButtons : AboveBottom);
        // At an upright table the dice are there; below them is the line that tells what to do.
        if (!isOnPopup && Above?.Invoke() is { Position.X: 0 } advice) Line.Position = new(0, advice.WorldBounds.Y);
        else if (isOnPopup && OnButtons?.Invoke() is { } buttons) Line.Position = new(0, buttons.WorldBounds.Top);
        if (autoHideSeconds > 0) visibleSeconds = autoHideSeconds;
        RestartAutoHide();
    }

    public void RestartAutoHide()
    {
        autoHide_?.Stop();
        autoHide_ = PopupController.Instance.StartRoutine(AutoHide());
    }

    private IEnumerator AutoHide()
    {
        yield return Wait.Seconds(visibleSeconds);
        autoHide_ = null;
        if (this.Exists()) PopupComponent.HidePopup();
    }

    protected override void OnDestroyed() => autoHide_?.Stop();
}
