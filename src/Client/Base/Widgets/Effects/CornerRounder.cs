using System.Numerics;

namespace Duzu;

/// <summary>Rounds the corners of a graphic, and of the shadows that others on its object cast.</summary>
public sealed class CornerRounder : GraphicEffect, IMeshEffect, IMaterialEffect
{
    private Vector4 radiiSerialized = new(40);

    /// <summary>The corners' radii as they were asked for: upper left, upper right, lower right, lower left.</summary>
    public Vector4 Radii { get => radiiSerialized; set => SetRadii(value); }

    public void SetRadii(Vector4 radii) => Set(ref radiiSerialized, radii);

    /// <summary>The radii as the graphic can have them.</summary>
    public Vector4 GetNormalizedRadii() => Graphic == null ? radiiSerialized : radiiSerialized.Normalize(Vector2.Abs(Frame.Size));

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var (half, radii) = (Frame.Size / 2, GetNormalizedRadii());
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            (vertex.Uv1, vertex.Uv2) = (new(half, radii.X, radii.Y), new(radii.Z, radii.W, 0, 0));
            mesh[i] = vertex;
        }
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.ForSurface(material) : material;
}

public static class CornerRounderExtensions
{
    /// <summary>A radius as a rectangle can have it: whole units, and no more than half of a side.</summary>
    public static int NormalizeAngleToSize(float radius, float width, float height) =>
        radius <= 0 ? 0 : Math.Max(0, (int)(width / radius < 2 || height / radius < 2 ? Math.Min((int)(width / 2), (int)(height / 2)) : radius));

    /// <param name="spread">By how much the rectangle has grown; square corners stay square.</param>
    public static Vector4 Normalize(this Vector4 radii, Vector2 size, float spread = 0)
    {
        if (radii == default) return default;
        float Fit(float radius) => NormalizeAngleToSize(radius + spread, size.X, size.Y);
        return new(Fit(radii.X), Fit(radii.Y), Fit(radii.Z), Fit(radii.W));
    }
}
