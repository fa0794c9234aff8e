using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>What all shadows do with a graphic's vertices: copies of them, drawn first.</summary>
internal static class ShadowCopies
{
    // Meshes are made one after the other.
    private static readonly List<Vertex> s_Vertices = new(128);

    /// <summary>The vertices as triangles, until <see cref="Write"/>.</summary>
    public static List<Vertex> Read(VertexList mesh)
    {
        s_Vertices.Clear();
        mesh.ReadTriangles(s_Vertices);
        return s_Vertices;
    }

    public static void Write(VertexList mesh)
    {
        mesh.Clear();
        mesh.AddTriangles(s_Vertices);
        s_Vertices.Clear();
    }

    /// <summary>Puts changed copies of all vertices from <paramref name="start"/> on before these vertices.</summary>
    public static void ApplyShadowZeroAlloc(List<Vertex> list, int start, Func<Vertex, Vertex> copy)
    {
        var count = list.Count - start;
        list.EnsureCapacity(list.Count + count);
        for (var i = 0; i < count; i++) list.Add(list[start + i]);
        for (var i = 0; i < count; i++) list[start + i] = copy(list[start + count + i]);
    }

    /// <summary>The offset that moves a vertex away from the middle.</summary>
    public static Vector3 GetSpreadOffset(Vector3 position, Vector2 centre, float spread) =>
        new(spread * MathF.Sign(position.X - centre.X), spread * MathF.Sign(position.Y - centre.Y), 0);

    /// <summary>The shadow's colour, as faint as what casts it.</summary>
    public static SKColor ApplyShadowColor(SKColor source, SKColor shadow) => shadow.WithAlpha((byte)(shadow.Alpha * source.Alpha / 255));
}

/// <summary>A shadow that is a plain copy of the graphic behind it.</summary>
public sealed class Shadow : GraphicEffect, IMeshEffect, IMaterialEffect
{
    private SKColor effectColor = SKColors.Black.WithAlpha(128);
    private Vector2 effectDistance = new(1, -1);
    private bool useGraphicAlpha = true;

    public SKColor EffectColor { get => effectColor; set => Set(ref effectColor, value); }
    /// <summary>How far the shadow is moved; y grows upwards.</summary>
    public Vector2 EffectDistance { get => effectDistance; set => Set(ref effectDistance, value); }
    public bool UseGraphicAlpha { get => useGraphicAlpha; set => Set(ref useGraphicAlpha, value); }

    protected override float Reach => Math.Max(Math.Abs(effectDistance.X), Math.Abs(effectDistance.Y));

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning || effectColor.Alpha == 0) return;
        var vertices = ShadowCopies.Read(mesh);
        for (var i = 0; i < vertices.Count; i++) vertices[i] = vertices[i] with { Normal = Vector3.UnitX };
        ShadowCopies.ApplyShadowZeroAlloc(vertices, 0, vertex => vertex with
        {
            Position = vertex.Position + new Vector3(effectDistance, 0),
            Normal = default,
            Color = useGraphicAlpha ? ShadowCopies.ApplyShadowColor(vertex.Color, effectColor) : effectColor,
        });
        ShadowCopies.Write(mesh);
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.ForSurface(material) : material;
}
