using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A cube with rounded edges and six pictures, in perspective: for dice. x points right, y up and z away from the viewer.
/// </summary>
public class Cube : Graphic
{
    private const float Distance = 5, Roundness = .38f;
    private static readonly Vector3 light_ = Vector3.Normalize(new(-.2f, 1, -1.3f));

    /// <summary>Normal and right-hand side of each face, in the order of <see cref="Faces"/>; turned to the viewer they stand upright.</summary>
    private static readonly (Vector3 Out, Vector3 Right, Vector3 Up)[] sides_ =
    [
        (-Vector3.UnitZ, Vector3.UnitX, Vector3.UnitY), (Vector3.UnitZ, -Vector3.UnitX, Vector3.UnitY),
        (Vector3.UnitX, Vector3.UnitZ, Vector3.UnitY), (-Vector3.UnitX, -Vector3.UnitZ, Vector3.UnitY),
        (Vector3.UnitY, -Vector3.UnitX, -Vector3.UnitZ), (-Vector3.UnitY, -Vector3.UnitX, Vector3.UnitZ),
    ];

    private string[] faces_ = new string[6];
    private Vector3 rotation_;
    [Derived] private SKColor edge_;
    /// <summary>The scale that the faces were made for.</summary>
    [Derived] private float made_;

    /// <summary>
    /// Resource paths of the pictures in front (-z), behind (+z), at the right (+x), at the left (-x), on top (+y) and below (-y). Their
    /// upper square is used.
    /// </summary>
    public string[] Faces
    {
        get => faces_;
        set
        {
            (faces_, edge_, made_) = (value, default, 0);
            foreach (var art in value)
                if (!string.IsNullOrEmpty(art)) Art.Prepare(art);
            Changed();
        }
    }
    /// <summary>Degrees about each axis: first z, then x, then y.</summary>
    public Vector3 Rotation { get => rotation_; set { if (rotation_ != value) { rotation_ = value; Changed(); } } }

    /// <summary>How far a corner that points sideways reaches out of the frame.</summary>
    protected internal override float Overflow => Frame.Width * .15f;

    private Matrix4x4 Turn
    {
        get
        {
            var (x, y, z) = (rotation_.X * MathF.PI / 180, rotation_.Y * MathF.PI / 180, rotation_.Z * MathF.PI / 180);
            return Matrix4x4.CreateRotationZ(z) * Matrix4x4.CreateRotationX(x) * Matrix4x4.CreateRotationY(y);
        }
    }

    /// <summary>Names all faces, before the first of its turns shows them one after the other.</summary>
    internal override void AddNeeds(float restScale, List<(string Path, int Width, int Height)> needs)
    {
        if (made_ == restScale) return;
        made_ = restScale;
        foreach (var art in faces_)
            if (!string.IsNullOrEmpty(art) && PixelsOf(art, HalfEdge(Frame.DrawRect), restScale) is { Width: > 0 } size)
                needs.Add((art, size.Width, size.Height));
    }

    /// <summary>Half an edge in pixels: at rest the front fills the frame.</summary>
    private static float HalfEdge(SKRect rect) => Math.Min(rect.Width, rect.Height) / 2 * (Distance - 1) / Distance;

    private static SKSizeI PixelsOf(string art, float size, float scale)
    {
        var native = Art.Size(art);
        var pixels = (int)MathF.Ceiling(2 * size * scale);
        return native.Width <= 0 ? default : new(pixels, (int)MathF.Round(pixels * native.Height / native.Width));
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        var size = HalfEdge(rect);
        var turn = Turn;
        canvas.Save();
        canvas.Translate(rect.MidX, rect.MidY);
        if (opacity < 1)
        {
            var fade = Brush;
            fade.Color = SKColors.White.WithAlpha(Alpha(255, opacity));
            canvas.SaveLayer(fade);
        }
        DrawBody(canvas, turn, size);
        for (var i = 0; i < sides_.Length; i++)
            if (faces_.Length > i && !string.IsNullOrEmpty(faces_[i])) DrawFace(canvas, turn, size, sides_[i], faces_[i]);
        if (opacity < 1) canvas.Restore();
        canvas.Restore();
    }

    /// <summary>The colour between the faces: that of the first picture's edge.</summary>
    private SKColor Edge
    {
        get
        {
            if (edge_.Alpha > 0) return edge_;
            using var pixels = faces_.Length > 0 && !string.IsNullOrEmpty(faces_[0]) ? Art.Borrow(faces_[0], 100, 100)?.PeekPixels() : null;
            return edge_ = pixels?.GetPixelColor(2, 50) ?? SKColors.White;
        }
    }

    private static SKPoint Project(Vector3 point, float size)
    {
        var near = size * Distance / (Distance + point.Z);
        return new(point.X * near, -point.Y * near);
    }

    /// <summary>The outline of a smaller cube, drawn with a thick round pen.</summary>
    private void DrawBody(SKCanvas canvas, Matrix4x4 turn, float size)
    {
        Span<SKPoint> corners = stackalloc SKPoint[8];
        for (var i = 0; i < 8; i++)
        {
            var corner = new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i & 4) / 2 - 1) * (1 - Roundness);
            corners[i] = Project(Vector3.Transform(corner, turn), size);
        }
        using var builder = new SKPathBuilder();
        builder.AddPoly(Hull(corners), true);
        using var outline = builder.Detach();
        var paint = Brush;
        paint.Style = SKPaintStyle.StrokeAndFill;
        paint.StrokeJoin = SKStrokeJoin.Round;
        paint.StrokeWidth = 2 * Roundness * size * Distance / (Distance - .5f);
        using var shade = SKShader.CreateLinearGradient(new(0, -size), new(0, size * 1.2f), [Edge, Shaded(Edge, .8f)], SKShaderTileMode.Clamp);
        paint.Shader = shade;
        canvas.DrawPath(outline, paint);
    }

    private static SKColor Shaded(SKColor color, float light) =>
        new((byte)(color.Red * light), (byte)(color.Green * light * .9f), (byte)(color.Blue * light * .8f), color.Alpha);

    private void DrawFace(SKCanvas canvas, Matrix4x4 turn, float size, (Vector3 Out, Vector3 Right, Vector3 Up) side, string art)
    {
        var (outward, right, up) = (Vector3.Transform(side.Out, turn), Vector3.Transform(side.Right, turn), Vector3.Transform(side.Up, turn));
        // Seen from the eye, not only from the front.
        if (Vector3.Dot(outward, outward + new Vector3(0, 0, Distance)) >= -1e-3f) return;
        var pixels = PixelsOf(art, size, RestScale);
        if (Art.Borrow(art, pixels.Width, pixels.Height) is not { } image) return;

        canvas.Save();
        // One unit of the face's own plane is half an edge; the last row is the distance from the eye.
        canvas.Concat(new SKMatrix(right.X * size, -up.X * size, outward.X * size, -right.Y * size, up.Y * size, -outward.Y * size,
            right.Z / Distance, -up.Z / Distance, 1 + outward.Z / Distance));
        // Only a face that looks straight at the viewer reaches the rounded outline.
        var half = .85f + .09f * Math.Clamp(10 * (-outward.Z - .9f), 0, 1);
        var face = SKRect.Create(-half, -half, 2 * half, 2 * half);
        var paint = Brush;
        // The pictures' own lip shows at their lower corners.
        using var picture = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear),
            new SKMatrix(2 * half / image.Width, 0, -half, 0, 2 * half / image.Width, -half, 0, 0, 1));
        paint.Shader = picture;
        canvas.DrawRoundRect(face, half / 2, half / 2, paint);
        paint.Shader = null;
        var light = Math.Clamp(.52f + .6f * Vector3.Dot(outward, light_), 0, 1);
        if (light < .99f)
        {
            paint.Color = new SKColor(0x5A, 0x21, 0x30, (byte)(150 * (1 - light)));
            canvas.DrawRoundRect(face, half / 2, half / 2, paint);
        }
        canvas.Restore();
    }

    /// <summary>The outermost of the points, in order around all others.</summary>
    private static SKPoint[] Hull(Span<SKPoint> points)
    {
        points.Sort(static (a, b) => a.X != b.X ? a.X.CompareTo(b.X) : a.Y.CompareTo(b.Y));
        var hull = new List<SKPoint>(9);
        static float Turn(SKPoint a, SKPoint b, SKPoint c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
        void Add(SKPoint point, int from)
        {
            while (hull.Count >= from + 2 && Turn(hull[^2], hull[^1], point) <= 0) hull.RemoveAt(hull.Count - 1);
            hull.Add(point);
        }
        foreach (var point in points) Add(point, 0);
        var upper = hull.Count - 1;
        for (var i = points.Length - 2; i >= 0; i--) Add(points[i], upper);
        hull.RemoveAt(hull.Count - 1);
        return [.. hull];
    }
}
