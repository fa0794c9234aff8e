using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A corner of a mesh, in its graphic's space with y upwards. What the further channels mean is up to the material.</summary>
public struct Vertex(Vector2 position, SKColor color, Vector2 uv)
{
    public Vector3 Position = new(position, 0);
    public Vector3 Normal;
    public SKColor Color = color;
    public Vector4 Uv0 = new(uv, 0, 0), Uv1, Uv2, Uv3;
}

/// <summary>Vertices and the triangles between them.</summary>
public sealed class VertexList
{
    private readonly List<Vertex> vertices_ = [];
    private readonly List<ushort> indices_ = [];

    public int Count => vertices_.Count;
    public Vertex this[int index] { get => vertices_[index]; set => vertices_[index] = value; }

    public void Add(Vertex vertex) => vertices_.Add(vertex);

    public void AddTriangle(int a, int b, int c)
    {
        indices_.Add((ushort)a);
        indices_.Add((ushort)b);
        indices_.Add((ushort)c);
    }

    /// <summary>A rectangle with the picture's upper left corner at texture coordinate (0, 1).</summary>
    public void AddBox(Box box, SKColor color)
    {
        var first = Count;
        Add(new(new(box.X, box.Y), color, new(0, 0)));
        Add(new(new(box.X, box.Top), color, new(0, 1)));
        Add(new(new(box.Right, box.Top), color, new(1, 1)));
        Add(new(new(box.Right, box.Y), color, new(1, 0)));
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    public void Clear()
    {
        vertices_.Clear();
        indices_.Clear();
    }

    /// <summary>Three vertices for every triangle; shared ones are repeated.</summary>
    public void ReadTriangles(List<Vertex> triangles)
    {
        foreach (var index in indices_) triangles.Add(vertices_[index]);
    }

    public void AddTriangles(IReadOnlyList<Vertex> triangles)
    {
        for (var i = 0; i + 2 < triangles.Count; i += 3)
        {
            var first = Count;
            for (var j = 0; j < 3; j++) Add(triangles[i + j]);
            AddTriangle(first, first + 1, first + 2);
        }
    }

    /// <summary>The mesh in the form that a canvas draws, where y runs downwards.</summary>
    public SKVertices ToSkia()
    {
        var (positions, colors) = (new SKPoint[Count], new SKColor[Count]);
        for (var i = 0; i < Count; i++)
        {
            var vertex = vertices_[i];
            positions[i] = new(vertex.Position.X, -vertex.Position.Y);
            colors[i] = vertex.Color;
        }
        return SKVertices.CreateCopy(SKVertexMode.Triangles, positions, null, colors, [.. indices_]);
    }
}
