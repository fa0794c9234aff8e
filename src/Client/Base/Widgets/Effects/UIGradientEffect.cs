using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>
/// Colours a graphic's vertices with a gradient: for plain runs of colour, which need no row in the table of <see cref="UIGradientLut"/>.
/// Triangles are cut where a key lies, or its colour would be lost between their corners.
/// </summary>
public sealed class UIGradientEffect : GradientEffect
{
    public override void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var box = Frame.Box;
        AdjustGradientPart(mesh, box);
        var (sin, cos) = MathF.SinCos(Angle * MathF.PI / 180);
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            var (x, y) = (vertex.Position.X - box.Center.X, vertex.Position.Y - box.Center.Y);
            var time = (sin * x / box.Width + cos * y / box.Height) / (Math.Abs(sin) + Math.Abs(cos)) + .5f;
            if (!float.IsFinite(time)) continue;
            vertex.Color = (SKColor)ColorBlender.Blend(BlendMode, vertex.Color, Gradient.Evaluate(time), Intensity);
            mesh[i] = vertex;
        }
    }

    /// <summary>Cuts the mesh along the lines on which the keys lie.</summary>
    private void AdjustGradientPart(VertexList mesh, Box box)
    {
        var (triangles, cut) = (new List<Vertex>(), new List<Vertex>());
        mesh.ReadTriangles(triangles);
        mesh.Clear();
        var (start, end) = GradientExtensions.Axis(box, Angle);
        var (sin, cos) = MathF.SinCos(Angle * MathF.PI / 180);
        var along = new Vector2(sin / box.Width, cos / box.Height).Rotate(90);
        foreach (var time in Gradient.AlphaKeys.Select(key => key.Time).Concat(Gradient.ColorKeys.Select(key => key.Time)).Distinct())
        {
            for (var i = 0; i < triangles.Count; i += 3) UIGradientEffectExtensions.GetVertices(triangles, i, cut, along, Vector2.Lerp(start, end, time));
            (triangles, cut) = (cut, triangles);
            cut.Clear();
        }
        mesh.AddTriangles(triangles);
    }
}

/// <summary>Cuts triangles.</summary>
public static class UIGradientEffectExtensions
{
    public static bool IsBetween(this float factor) => factor is >= 0 and <= 1;

    /// <summary>Adds a triangle to the output, or the three into which a line cuts it.</summary>
    public static void GetVertices(List<Vertex> triangles, int first, List<Vertex> output, Vector2 direction, Vector2 point)
    {
        var (p, q, r) = (triangles[first], triangles[first + 1], triangles[first + 2]);
        float Factor(Vertex from, Vertex to) => GradientExtensions.CalculateIntersectionFactor(from.Position, to.Position, point, direction);
        var (pq, qr, rp) = (Factor(p, q), Factor(q, r), Factor(r, p));
        if (!pq.IsBetween() && !qr.IsBetween())
        {
            output.AddRange([p, q, r]);
            return;
        }
        // The corner that stands alone on its side of the line comes between the other two.
        var (a, b, c, ab, bc) = !qr.IsBetween() ? (r, p, q, rp, pq) : pq.IsBetween() ? (p, q, r, pq, qr) : (q, r, p, qr, rp);
        var (onAb, onBc) = (GradientExtensions.Lerp(a, b, ab), GradientExtensions.Lerp(b, c, bc));
        output.AddRange([a, onAb, c, onAb, onBc, c, onAb, b, onBc]);
    }
}
