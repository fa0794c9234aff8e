/*
 * Compares the height-to-width ratio of the available area with that of the design, and sets the
 * frame's scale from the quotient. It does so anew when enabled, when started and whenever the
 * rectangle changes, so a scale set elsewhere is overwritten.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Shrinks its object on screens that are lower, for their width, than the one that it was designed for.</summary>
public sealed class PopupScaleOtherResolution : Component
{
    private const float kAspectTolerance = .001f, kResolutionTolerance = 1;

    public Vector2 m_DesignResolution { get; set; } = new(1240, 2772);
    public float minScale { get; set; } = .85f;
    public float maxScale { get; set; } = 1.1f;

    protected override void OnEnabled() => RefreshScale();
    protected override void OnStarted() => RefreshScale();
    protected override void OnRectChanged() => RefreshScale();

    public void RefreshScale() => Frame.Scale = new(CalculateDesignRatioHeightFitScale());

    private float CalculateDesignRatioHeightFitScale()
    {
        var (design, current) = (m_DesignResolution, GetCurrentResolution());
        // Keeps the divisions below from a zero width; the object then has its full size.
        if (Math.Min(design.X, design.Y) <= 0 || Math.Min(current.X, current.Y) <= 0) return 1;
        var (designAspectRatio, currentAspectRatio) = (design.Y / design.X, current.Y / current.X);
        // The design's ratio is about 2.24. A 1080 by 1920 area has 1.78, which gives .80 and is
        // raised to .85.
        return IsBaseDesignResolution(current, currentAspectRatio, designAspectRatio)
            ? 1
            : Math.Clamp(Math.Min(1, currentAspectRatio / designAspectRatio), minScale, maxScale);
    }

    /// <summary>
    /// Without a layer above, or while its size isn't positive, the whole screen counts.
    /// </summary>
    private Vector2 GetCurrentResolution() => Object.GetComponentInParent<PopupLayer>()?.Frame.Size is { X: > 0, Y: > 0 } layer ? layer : Stage.ScreenSize;

    private bool IsBaseDesignResolution(Vector2 currentResolution, float currentAspectRatio, float designAspectRatio) =>
        Math.Abs(currentAspectRatio - designAspectRatio) <= kAspectTolerance
        || Math.Abs(currentResolution.X - m_DesignResolution.X) <= kResolutionTolerance
            && Math.Abs(currentResolution.Y - m_DesignResolution.Y) <= kResolutionTolerance;
}
