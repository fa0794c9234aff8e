namespace Duzu;

/// <summary>Shows a player with their first borrowed trail where to switch it on and off: everything else is dark until they have tapped there.</summary>
public sealed class TrailInvFtueFlow : Component
{
    private const float FADE_DURATION = .25f;

    [Bound] private CanvasGroup _overlay = null!, _handPointer = null!;
    [Bound] private CutOut Dim = null!;
    /// <summary>The lit place, which takes the tap in place of the switch below it.</summary>
    [Bound] private Frame _trailCutout = null!;
    [Bound] private TapOverlayHandler _tapOverlayHandler = null!;
    private Frame? trailTarget_;
    private Action? _onTrailTapped;

    private bool _isShowing => trailTarget_ != null;

    public void TryShow(Frame trailTarget, Action onTrailTapped)
    {
        if (DuzuCache.trailToggleFtueSeen || _isShowing) return;
        PayerGratificationController.Instance.LogTrailVisibleStat("popup", "", "ftue_flow");
        (trailTarget_, _onTrailTapped) = (trailTarget, onTrailTapped);
        PlaceCutoutOn(trailTarget);
        Dim.Add(_trailCutout);
        ShowGroup(_overlay);
        ShowGroup(_handPointer);
        _handPointer.GetComponent<Animator>()!.Play("Tap");
        _tapOverlayHandler.InitializeStep(new() { Mode = FTUEMode.TapOnCutout, CutoutRects = [_trailCutout], OnStepComplete = OnTrailCutoutTapped });
    }

    /// <summary>Follows the popup, which may still be on its way in.</summary>
    protected override void OnFrame()
    {
        if (trailTarget_ is { } target && target.Object.Exists()) PlaceCutoutOn(target);
    }

    private void PlaceCutoutOn(Frame trailTarget)
    {
        var bounds = trailTarget.WorldBounds;
        _trailCutout.Position = _handPointer.Frame.Position = bounds.Center;
        _trailCutout.Size = new(bounds.Width / _trailCutout.World.M11, bounds.Height / _trailCutout.World.M22);
    }

    private static void ShowGroup(CanvasGroup group)
    {
        group.Opacity = 0;
        group.Fade(1, FADE_DURATION);
    }

    private void OnTrailCutoutTapped()
    {
        DuzuCache.trailToggleFtueSeen = true;
        var tapped = _onTrailTapped;
        Object.Destroy();
        tapped?.Invoke();
    }
}
