/*
 * Splits the triangles of a mesh along one line for each key time of the gradient, then rebuilds
 * the mesh and recolours its vertices by their place along the gradient's axis. Each pass of Cut
 * works on the result of the one before, so later lines also split the new pieces.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>
/// A gradient in the colours of a graphic's corners. Between them colours pass evenly, so the graphic is first cut wherever the gradient has a key.
/// </summary>
public sealed class UIGradientEffect : GradientEffect, IMeshEffect
{
    public void ChangeMesh(VertexList mesh)
    {
        var box = Frame.Box;
        if (!IsRunning || box.Width <= 0 || box.Height <= 0) return;
        var (start, end) = GradientExtensions.Axis(box, Angle);
        var axis = end - start;
        var across = GradientExtensions.Rotate(axis, 90);
        var triangles = new List<Vertex>();
        mesh.ReadTriangles(triangles);
        // Alpha and colour keys at the same time need one cut between them.
        foreach (var time in Gradient.AlphaKeys.Select(k => k.Time).Concat(Gradient.ColorKeys.Select(k => k.Time)).Distinct())
            triangles = Cut(triangles, start + axis * time, across);
        mesh.Clear();
        mesh.AddTriangles(triangles);
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            // Projects the vertex onto the axis: 0 at its start, 1 at its end. With an axis of
            // (100, 0), a vertex 25 to the right of the start gets 2500 / 10000 = .25.
            var time = Vector2.Dot(Place(vertex) - start, axis) / axis.LengthSquared();
            vertex.Color = (SKColor)ColorBlender.Blend(BlendMode, vertex.Color, Gradient.Evaluate(time), Intensity);
            mesh[i] = vertex;
        }
    }

    private static Vector2 Place(Vertex vertex) => new(vertex.Position.X, vertex.Position.Y);

    private static List<Vertex> Cut(List<Vertex> triangles, Vector2 point, Vector2 direction)
    {
        var cut = new List<Vertex>(triangles.Count);
        for (var i = 0; i + 2 < triangles.Count; i += 3) GetVertices(triangles[i], triangles[i + 1], triangles[i + 2], cut, direction, point);
        return cut;
    }

    /// <summary>One triangle, or the three that a line makes of it.</summary>
    private static void GetVertices(Vertex p, Vertex q, Vertex r, List<Vertex> output, Vector2 direction, Vector2 point)
    {
        float Factor(Vertex from, Vertex to) => GradientExtensions.CalculateIntersectionFactor(Place(from), Place(to), point, direction);
        var (pq, qr, rp) = (Factor(p, q), Factor(q, r), Factor(r, p));
        var (onPq, onQr, onRp) = (GradientExtensions.Lerp(p, q, pq), GradientExtensions.Lerp(q, r, qr), GradientExtensions.Lerp(r, p, rp));
        // A line that enters a triangle also leaves it, so two sides tell which corner is cut off,
        // and rp needs no test. Where the line passes through p and the middle of qr, pq is 0 and
        // the first case applies; its first piece then has no area.
        output.AddRange((pq.IsBetween(), qr.IsBetween()) switch
        {
            (true, true) => [p, onPq, r, onPq, onQr, r, onPq, q, onQr],
            (true, false) => [r, onRp, q, onRp, onPq, q, onRp, p, onPq],
            (false, true) => [q, onQr, p, onQr, onRp, p, onQr, r, onRp],
            _ => (IEnumerable<Vertex>)[p, q, r],
        });
    }
}

internal static class UIGradientEffectExtensions
{
    public static bool IsBetween(this float factor) => factor is >= 0 and <= 1;
}
