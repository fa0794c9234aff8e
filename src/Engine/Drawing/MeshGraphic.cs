/*
 * Draws a caller-filled triangle list through Skia, keeping the converted vertices between draws
 * and fetching the optional picture afresh each time.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Triangles of one's own, with colours and a picture stretched over them.</summary>
public class MeshGraphic : Graphic
{
    private string art_ = "";
    [Derived] private SKVertices? vertices_;
    [Derived] private int made_ = -1;

    public string Art { get => art_; set { if (art_ != value) { art_ = value; Changed(); } } }

    /// <summary>In the frame's space, seen from its pivot, y upwards. Call <see cref="Refresh"/> after changing it.</summary>
    public VertexList Mesh { get; } = new();

    public void Refresh() => Changed();

    protected internal override float Overflow
    {
        get
        {
            // Reach starts at 0, so vertices inside the box, whose distances are negative, add
            // nothing; with the right edge at 50, one at x = 70 gives 20.
            var (box, reach) = (Frame.Box, 0f);
            for (var i = 0; i < Mesh.Count; i++)
            {
                var p = Mesh[i].Position;
                reach = Math.Max(reach, Math.Max(Math.Max(box.X - p.X, p.X - box.Right), Math.Max(box.Y - p.Y, p.Y - box.Top)));
            }
            return reach;
        }
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (Mesh.Indices.Count == 0) return;
        var size = art_.Length > 0 ? Engine.Art.Size(art_) : default;
        // Asks for pixels at the resting scale: art 100 wide at 1.5 gives 150. Without a known
        // size, the triangles are drawn untextured.
        var image = size.Width > 0 ? Engine.Art.Borrow(art_, (int)(size.Width * RestScale), (int)(size.Height * RestScale)) : null;
        if (vertices_ == null || made_ != Version)
        {
            // Vertices hold native memory, so the old set is freed before its replacement is made.
            vertices_?.Dispose();
            vertices_ = Mesh.ToSkia(image?.Width ?? 1, image?.Height ?? 1);
            made_ = Version;
        }
        var paint = Brush;
        paint.Color = Color.WithAlpha(Alpha(Color.Alpha, opacity));
        using var texture = image?.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        paint.Shader = texture;
        // Modulate multiplies vertex colours by the texture, or by the paint's colour when there
        // is none.
        canvas.DrawVertices(vertices_, SKBlendMode.Modulate, paint);
    }
}
