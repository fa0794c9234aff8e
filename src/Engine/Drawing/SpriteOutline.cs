using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A band around a box with round corners, with a picture that runs along it: dashes, lights, stripes. The picture's lower edge lies on the box.
/// </summary>
public sealed class SpriteOutline : Graphic
{
    private string art_ = "";
    private float _outlineWidth = 100, _cornerRadius = 50, _mappingBias = .5f, period_;
    private bool _useIndependentCornerRadii, _fillCenter;
    private CornerRadii _cornerRadii = new(50);
    private int _cornerSegments = 10;
    [Derived] private readonly VertexList _verts = new();

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Changed();
    }

    public string Art
    {
        get => art_;
        set
        {
            Engine.Art.Prepare(value);
            Set(ref art_, value);
        }
    }
    /// <summary>About how long one copy of the picture is along the band, which is filled with whole copies. 0 stretches a single one all round.</summary>
    public float Period { get => period_; set => Set(ref period_, value); }
    public float OutlineWidth { get => _outlineWidth; set => Set(ref _outlineWidth, value); }
    /// <summary>The radius of every corner of the box, unless each has its own.</summary>
    public float CornerRadius { get => _cornerRadius; set => Set(ref _cornerRadius, value); }
    public bool UseIndependentCornerRadii { get => _useIndependentCornerRadii; set => Set(ref _useIndependentCornerRadii, value); }
    public CornerRadii IndependentCornerRadii { get => _cornerRadii; set => Set(ref _cornerRadii, value); }
    public int CornerSegments { get => _cornerSegments; set => Set(ref _cornerSegments, value); }
    /// <summary>Where in the band the picture keeps its length at corners: 0 at the inner edge, 1 at the outer one.</summary>
    public float MappingBias { get => _mappingBias; set => Set(ref _mappingBias, value); }
    public bool FillCenter { get => _fillCenter; set => Set(ref _fillCenter, value); }

    protected internal override float Overflow => Math.Max(0, _outlineWidth);
    protected internal override bool IsCostly => true;

    /// <summary>The radius of each corner, from the lower left clockwise.</summary>
    public Vector4 GetCornerRadii(Box rectangle)
    {
        var half = Math.Min(rectangle.Width, rectangle.Height) / 2;
        return _useIndependentCornerRadii
            ? Vector4.Clamp(new(_cornerRadii.bottomLeft, _cornerRadii.topLeft, _cornerRadii.topRight, _cornerRadii.bottomRight), Vector4.Zero, new(half))
            : new(Math.Min(half, _cornerRadius));
    }

    /// <summary>The band's vertices: the first channel runs from 0 to 1 once around, and from 0 at the inner edge to 1 at the outer one.</summary>
    /// <returns>How long the band is.</returns>
    public float Build(VertexList mesh, Box box)
    {
        mesh.Clear();
        var (radii, segments) = (GetCornerRadii(box), Math.Max(1, _cornerSegments));
        ReadOnlySpan<Vector2> corners = [new(box.X, box.Y), new(box.X, box.Top), new(box.Right, box.Top), new(box.Right, box.Y)];
        Span<float> sides = stackalloc float[4], arcs = stackalloc float[4];
        var length = 0f;
        for (var i = 0; i < 4; i++)
        {
            sides[i] = Math.Max(0, (i % 2 == 0 ? box.Height : box.Width) - radii[i] - radii[(i + 1) % 4]);
            arcs[i] = (radii[i] + _outlineWidth * Math.Clamp(_mappingBias, 0, 1)) * MathF.PI / 2;
            length += sides[i] + arcs[i];
        }
        var u = 0f;
        for (var i = 0; i < 4; i++)
        {
            var radius = radii[i];
            var centre = corners[i] + radius * new Vector2(i < 2 ? 1 : -1, i is 0 or 3 ? 1 : -1);
            for (var j = 0; j <= segments; j++)
            {
                var (sin, cos) = MathF.SinCos((float)j / segments * MathF.PI / 2 + MathF.PI / 2 - i * 1.5f * MathF.PI);
                mesh.Add(new(centre + radius * new Vector2(cos, -sin), Color, new(u, 0)));
                mesh.Add(new(centre + (radius + _outlineWidth) * new Vector2(cos, -sin), Color, new(u, 1)));
                if (_fillCenter) mesh.Add(new(box.Center, Color, new(u, 0)));
                u += (j < segments ? arcs[i] / segments : sides[i]) / length;
            }
        }
        var step = _fillCenter ? 3 : 2;
        for (var i = 0; i < step; i++) mesh.Add(mesh[i] with { Uv0 = new(1, i == 0 ? 0 : 1, 0, 0) });
        for (var k = 0; k < mesh.Count - step; k += step)
        {
            mesh.AddTriangle(k, k + 1, k + step + 1);
            mesh.AddTriangle(k, k + step + 1, k + step);
            if (!_fillCenter) continue;
            mesh.AddTriangle(k + 2, k, k + 3);
            mesh.AddTriangle(k + 2, k + 3, k + 5);
        }
        return length;
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        var length = Build(_verts, new(rect.Left, -rect.Bottom, rect.Width, rect.Height));
        if (art_.Length == 0 || length <= 0 || _outlineWidth <= 0) return;
        var times = period_ > 0 ? Math.Max(1, MathF.Round(length / period_)) : 1;
        var (width, height) = ((int)MathF.Ceiling(length / times * RestScale), (int)MathF.Ceiling(_outlineWidth * RestScale));
        if (Engine.Art.Borrow(art_, width, height) is not { } picture) return;
        using var along = picture.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        using var band = Textured(times * picture.Width, picture.Height);
        var paint = Brush;
        (paint.Shader, paint.Color) = (along, SKColors.White.WithAlpha(Alpha(255, opacity)));
        canvas.DrawVertices(band, SKBlendMode.Modulate, paint);
        paint.Shader = null;
    }

    private SKVertices Textured(float width, float height)
    {
        var all = new List<Vertex>();
        _verts.ReadTriangles(all);
        return SKVertices.CreateCopy(SKVertexMode.Triangles, [.. all.Select(v => new SKPoint(v.Position.X, -v.Position.Y))],
            [.. all.Select(v => new SKPoint(v.Uv0.X * width, (1 - v.Uv0.Y) * height))], [.. all.Select(v => v.Color)]);
    }
}

public record struct CornerRadii(float topLeft, float topRight, float bottomLeft, float bottomRight)
{
    public CornerRadii(float radius) : this(radius, radius, radius, radius) { }
}
