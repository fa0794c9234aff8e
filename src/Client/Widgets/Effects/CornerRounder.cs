using System.Numerics;

namespace Duzu;

/// <summary>Rounds the corners of pictures and whatever else has square ones.</summary>
public sealed class CornerRounder : GraphicEffect, IMeshEffect, IMaterialEffect
{
    private Vector4 radiiSerialized = new(40);
    private bool independent;

    /// <summary>Upper left, upper right, lower right, lower left, as they were asked for.</summary>
    public Vector4 Radii { get => radiiSerialized; set => SetRadii(value); }
    public float Radius { get => radiiSerialized.X; set => SetRadii(new(value)); }
    /// <summary>The corners differ.</summary>
    public bool Independent => independent;

    public void SetRadii(Vector4 radii)
    {
        independent = radii != new Vector4(radii.X);
        if (EffectValues.Approximately(radii, radiiSerialized)) return;
        radiiSerialized = radii;
        Refresh();
    }

    /// <summary>As the graphic can have them.</summary>
    public Vector4 GetNormalizedRadii()
    {
        if (Graphic == null) return radiiSerialized;
        var (width, height) = (Math.Abs(Frame.Width), Math.Abs(Frame.Height));
        float Fit(float radius) => CornerRounderExtensions.NormalizeAngleToSize(radius, width, height);
        return new(Fit(radiiSerialized.X), Fit(radiiSerialized.Y), Fit(radiiSerialized.Z), Fit(radiiSerialized.W));
    }

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var radii = GetNormalizedRadii();
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            (vertex.Uv1, vertex.Uv2) = (new(Frame.Width / 2, Frame.Height / 2, radii.X, radii.Y), new(radii.Z, radii.W, 0, 0));
            mesh[i] = vertex;
        }
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.GradientLut : material;
}

public static class CornerRounderExtensions
{
    private static readonly Vector2 s_WNorm = new(.70710677f, -.70710677f), s_HNorm = new(.70710677f);

    /// <summary>The rectangle turned by 45° that cuts the corners off where their circles end: its middle, and half of its length and height.</summary>
    public static Vector4 RecalculateProps(Vector2 size, Vector4 radii)
    {
        var length = Vector2.Dot(new(size.X, radii.X + radii.Z - size.Y), s_WNorm) / 2;
        var height = Vector2.Dot(new(size.X, size.Y - radii.W - radii.Y), s_HNorm) / 2;
        var across = (size.X - radii.X - radii.Y) * s_HNorm.X;
        var middle = new Vector2(radii.X - size.X / 2, size.Y / 2) + across * s_HNorm + length * s_WNorm - height * s_HNorm;
        return new(middle, length, height);
    }

    /// <summary>A radius as a rectangle can have it: whole units, and no more than half of a side.</summary>
    public static int NormalizeAngleToSize(float radius, float width, float height) =>
        radius <= 0 ? 0 : Math.Max(0, (int)(width / radius < 2 || height / radius < 2 ? Math.Min((int)(width / 2), (int)(height / 2)) : radius));
}
