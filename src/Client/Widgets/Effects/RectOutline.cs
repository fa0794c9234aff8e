/*
 * Writes a rectangle's half size, corner radii and band width into the second and third channels
 * of each vertex, from which the painter of the shared outline material cuts the shape. Enabling
 * the component puts that material on the graphic. Setters ask for a refresh only when a value
 * really differs, and radii are fitted to the rectangle when the mesh is changed, so the
 * properties keep what was asked for.
 */
using System.Numerics;

namespace Duzu;

/// <summary>
/// The bottom pair runs left, right here but right, left in the vertices; Row does the swap.
/// </summary>
public record struct CornerRadii(float topLeft, float topRight, float bottomLeft, float bottomRight)
{
    public CornerRadii(float radius) : this(radius, radius, radius, radius) { }
}

/// <summary>Leaves a band along the inside of a graphic's rectangle and nothing within.</summary>
public sealed class RectOutline : GraphicEffect, IMeshEffect
{
    private float outlineWidth_ = 8, cornerRadius_ = 24;
    private bool useIndependentCornerRadii_;
    private CornerRadii cornerRadii_ = new(24);

    /// <summary>
    /// At 0 the painter cuts no hole, so the rounded rectangle is filled.
    /// </summary>
    public float OutlineWidth { get => outlineWidth_; set => Set(ref outlineWidth_, Math.Max(0, value), EffectValues.Approximately(outlineWidth_, Math.Max(0, value))); }
    /// <summary>Of every corner, unless each has its own.</summary>
    public float CornerRadius { get => cornerRadius_; set => Set(ref cornerRadius_, Math.Max(0, value), EffectValues.Approximately(cornerRadius_, Math.Max(0, value))); }
    public bool UseIndependentCornerRadii { get => useIndependentCornerRadii_; set => Set(ref useIndependentCornerRadii_, value, useIndependentCornerRadii_ == value); }
    public CornerRadii IndependentCornerRadii { get => cornerRadii_; set => Set(ref cornerRadii_, value, EffectValues.Approximately(Row(cornerRadii_), Row(value))); }

    private void Set<T>(ref T field, T value, bool isSame)
    {
        if (isSame) return;
        field = value;
        Refresh();
    }

    // The order in which vertices carry them: clockwise from the upper left.
    private static Vector4 Row(CornerRadii radii) => new(radii.topLeft, radii.topRight, radii.bottomRight, radii.bottomLeft);

    public Vector4 GetCornerRadii(Box rectangle)
    {
        var half = Math.Min(rectangle.Width, rectangle.Height) / 2;
        // In a rectangle of 100 by 40 half is 20, so a radius of 24 becomes 20. Negative radii of
        // single corners become 0 only here, as their setter lets them through.
        return useIndependentCornerRadii_ ? Vector4.Clamp(Row(cornerRadii_), Vector4.Zero, new(half)) : new(Math.Min(half, cornerRadius_));
    }

    protected override void OnEnabled()
    {
        if (Graphic is { } graphic) graphic.Material = SurfaceMaterials.RectOutline;
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        // Somebody else may have given it another one.
        if (Graphic is { } graphic && graphic.Material == SurfaceMaterials.RectOutline) graphic.Material = null;
        base.OnDisabled();
    }

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var radii = GetCornerRadii(Frame.Box);
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            (vertex.Uv1, vertex.Uv2) = (new(Frame.Width / 2, Frame.Height / 2, radii.X, radii.Y), new(radii.Z, radii.W, outlineWidth_, 0));
            mesh[i] = vertex;
        }
    }
}
