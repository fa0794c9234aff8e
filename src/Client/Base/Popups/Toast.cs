using System.Collections;

namespace Duzu;

/// <summary>A line that shows for a moment and goes by itself.</summary>
public class Toast : PopupBase
{
    public override bool GoesByItself => true;

    /// <summary>How far above the lower edge the line stands: over a scene, and over a popup, whose buttons are high.</summary>
    private const float AboveBottom = 330, AboveButtons = 400;

    [Bound] private Frame Line = null!, Card = null!;
    [Bound] public Label MessageText = null!, CardText = null!;
    private float visibleSeconds = 2;
    private Routine? autoHide_;
    private Tween? fade_;
    private bool isOnPopup_;

    /// <summary>Finds the part of the present scene that the line mustn't cover.</summary>
    internal static Func<Frame?>? Above { private get; set; }
    /// <summary>Finds the buttons of the present popup, where they stand lower than in other popups.</summary>
    internal static Func<Frame?>? OnButtons { private get; set; }

    public static void Show(string token, params (string Name, string Value)[] words) => Show(token, Texts.Named(words));
    public static void Show(string token, Dictionary<string, string>? args) => PopupController.Instance.ShowToast(token, -1, args);

    /// <param name="autoHideSeconds">For this and later messages; 0 or less leaves it as it was.</param>
    public void SetMessage(string token, Dictionary<string, string>? args, float autoHideSeconds)
    {
        foreach (var label in new[] { MessageText, CardText }) label.UpdateTokenAndRefresh(token, args);
        Place();
        if (autoHideSeconds > 0) visibleSeconds = autoHideSeconds;
        RestartAutoHide();
    }

    /// <summary>Places the toast: as a card where news stands, if that place is free, or else as a line; over popups at their foot.</summary>
    private void Place()
    {
        isOnPopup_ = PopupController.Instance.IsAnyPopupActive();
        if (NewsPlace.Speaker == Object) NewsPlace.Speaker = null;
        var spot = isOnPopup_ || NewsPlace.IsTaken ? null : NewsPlace.Find();
        Card.Object.SetActive(spot != null);
        Line.Object.SetActive(spot == null);
        if (spot is { } free)
        {
            NewsPlace.Speaker = Object;
            InGameNotifBase.Bring(Card, free);
            return;
        }
        Line.AnchoredPosition = new(0, isOnPopup_ ? AboveButtons : AboveBottom);
        // At an upright table the dice are there; below them is the line that tells what to do.
        if (!isOnPopup_ && Above?.Invoke() is { Position.X: 0 } advice) Line.Position = new(0, advice.WorldBounds.Y);
        else if (isOnPopup_ && OnButtons?.Invoke() is { } buttons) Line.Position = new(0, buttons.WorldBounds.Top);
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, StandAnew);

    private void StandAnew()
    {
        Place();
        Tweens.Kill(Card, complete: true);
    }

    /// <summary>Finds a new place when the popup below has gone: some close with their last word.</summary>
    protected override void OnFrame()
    {
        if (PopupComponent.IsActive && isOnPopup_ != PopupController.Instance.IsAnyPopupActive()) Place();
    }

    public void RestartAutoHide()
    {
        autoHide_?.Stop();
        fade_?.Kill();
        GetComponent<CanvasGroup>()!.Opacity = 1;
        autoHide_ = PopupController.Instance.StartRoutine(AutoHide());
    }

    private IEnumerator AutoHide()
    {
        yield return Wait.Seconds(visibleSeconds);
        if (this.Exists()) yield return fade_ = GetComponent<CanvasGroup>()!.Fade(0, InGameNotifBase.Goes);
        autoHide_ = null;
        if (this.Exists()) PopupComponent.HidePopup();
    }

    protected override void OnDestroyed() => autoHide_?.Stop();
}
