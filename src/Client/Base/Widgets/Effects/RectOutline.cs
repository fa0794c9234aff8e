using System.Numerics;

namespace Duzu;

/// <summary>Leaves a band along the inside of a graphic's rectangle and nothing within.</summary>
public sealed class RectOutline : GraphicEffect, IMeshEffect
{
    private float _outlineWidth = 8, _cornerRadius = 24;
    private bool _useIndependentCornerRadii;
    private CornerRadii _cornerRadii = new(24);

    public float OutlineWidth { get => _outlineWidth; set => Set(ref _outlineWidth, Math.Max(0, value)); }
    /// <summary>The radius of every corner, unless each has its own.</summary>
    public float CornerRadius { get => _cornerRadius; set => Set(ref _cornerRadius, Math.Max(0, value)); }
    public bool UseIndependentCornerRadii { get => _useIndependentCornerRadii; set => Set(ref _useIndependentCornerRadii, value); }
    public CornerRadii IndependentCornerRadii { get => _cornerRadii; set => Set(ref _cornerRadii, value); }

    /// <summary>The corners' radii, clockwise from the upper left, as vertices carry them.</summary>
    public Vector4 GetCornerRadii(Box rectangle)
    {
        var half = Math.Min(rectangle.Width, rectangle.Height) / 2;
        return _useIndependentCornerRadii
            ? Vector4.Clamp(new(_cornerRadii.topLeft, _cornerRadii.topRight, _cornerRadii.bottomRight, _cornerRadii.bottomLeft), Vector4.Zero, new(half))
            : new(Math.Min(half, _cornerRadius));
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
        var (half, radii) = (Frame.Size / 2, GetCornerRadii(Frame.Box));
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            (vertex.Uv1, vertex.Uv2) = (new(half, radii.X, radii.Y), new(radii.Z, radii.W, _outlineWidth, 0));
            mesh[i] = vertex;
        }
    }
}
