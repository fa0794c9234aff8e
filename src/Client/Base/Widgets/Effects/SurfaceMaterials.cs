/*
 * Paints graphics whose vertices carry the settings of their effects. Paint splits the mesh into
 * equal blocks, hands each block but the last to PaintShadow, and then lets PaintGraphic draw the
 * graphic itself with the settings of the last vertex. Shadows become either blurred boxes or
 * silhouettes of the graphic; the graphic gets its cut corners, band, gradient and inner shadow.
 * The effects must therefore put their copies before the graphic's own vertices, and give all
 * vertices of a block the same settings. Settings for box shadows come from the rows of
 * UIBoxShadow, found by the number in the vertex.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>
/// The materials of the effects. Their painter does what the vertices say: shadows first (marked in the first channel or the normal), then the
/// graphic with its corners cut and a band left (half size and radii in the second and third channel), a gradient over it (its row, strength and
/// way in the fourth) and a shadow within. What is 0 isn't there, so that effects on one object work together.
/// </summary>
public static class SurfaceMaterials
{
    public static Material GradientLut { get; } = new("Materials/UI_Gradient LUT", Paint);
    public static Material RectOutline { get; } = new("Materials/UI_Rect Outline", Paint);
    /// <summary>
    /// ForSurface knows this one by its name, so other materials of that name are kept as well, and
    /// PaintShadow reads radii and blur from the material being painted.
    /// </summary>
    public static Material DropShadow { get; } = new("Materials/UI_Drop Shadow", Paint);

    static SurfaceMaterials()
    {
        Materials.Register(GradientLut);
        Materials.Register(RectOutline);
        Materials.Register(DropShadow);
    }

    /// <summary>The given material when it can do what effects ask for, else one that can.</summary>
    internal static Material ForSurface(Material? material) =>
        material != null && (material == RectOutline || material.Name == DropShadow.Name) ? material : GradientLut;

    private static void Paint(MaterialPainting painting)
    {
        var mesh = painting.Mesh;
        if (mesh.Count == 0) return;
        // Copies of the graphic's vertices, block by block, lie before them.
        var (last, own) = (mesh[^1], 0);
        while (own < mesh.Count && mesh[^(own + 1)] is var vertex && vertex.Normal.X == last.Normal.X && vertex.Uv0.Z == last.Uv0.Z) own++;
        // The own block was counted from the end, as long as both marks match the last vertex.
        // With 18 vertices of which the last 6 match, shadows start at 0 and 6, and the graphic at
        // 12 is left to PaintGraphic.
        for (var first = 0; first + own < mesh.Count; first += own) PaintShadow(painting, first, own);
        PaintGraphic(painting, last);
    }

    private static void PaintShadow(MaterialPainting painting, int first, int count)
    {
        var (mesh, vertex) = (painting.Mesh, painting.Mesh[first]);
        if (vertex.Color.Alpha == 0) return;
        var (low, high) = (vertex.Position, vertex.Position);
        for (var i = first + 1; i < first + count; i++) (low, high) = (Vector3.Min(low, mesh[i].Position), Vector3.Max(high, mesh[i].Position));
        // Vertices have y growing upwards and the canvas downwards, so heights from 10 to 50
        // become a top of -50 and a bottom of -10.
        var place = new SKRect(low.X, -high.Y, high.X, -low.Y);
        var color = vertex.Color.WithAlpha((byte)(vertex.Color.Alpha * painting.Opacity));
        // Both shadow tags of UIBoxShadow, -1 and -0.75, lie below this limit; its own vertices
        // have 1.
        if (vertex.Uv0.Z < -.5f)
        {
            // For a picture's outline UIBoxShadow has grown the vertices by the blur as well, to
            // make room for it. That is taken off again here: a picture 100 wide with a blur of 8
            // and no spread comes as 116 and is painted 100 wide.
            if (UIBoxShadow.Row((int)vertex.Uv0.W)[3].Z > 0)
                PaintSilhouette(painting, place, color, vertex.Uv2.W, SKRect.Inflate(place, -vertex.Uv2.W, -vertex.Uv2.W));
            else PaintBox(painting.Canvas, place, new(vertex.Uv1.Z, vertex.Uv1.W, vertex.Uv2.X, vertex.Uv2.Y), color, vertex.Uv2.W);
        }
        else if (vertex.Normal.X < 0)
            PaintBox(painting.Canvas, place, painting.Material.Get<Vector4>(UIDropShadow.ShadowRadii), color,
                painting.Material.Get<float>(UIDropShadow.ShadowBlur));
        else PaintSilhouette(painting, place, color, 0, place);
    }

    private static void PaintBox(SKCanvas canvas, SKRect place, Vector4 radii, SKColor color, float blur)
    {
        // Skia wants a standard deviation, for which half the blur's width is taken. Without blur
        // there is no filter and the edge stays sharp.
        using var soft = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur / 2) : null;
        using var paint = new SKPaint { Color = color, IsAntialias = true, MaskFilter = soft };
        using var box = Rounded(place, radii);
        canvas.DrawRoundRect(box, paint);
    }

    /// <summary>Paints what the graphic shows in one colour, elsewhere and maybe larger.</summary>
    private static void PaintSilhouette(MaterialPainting painting, SKRect area, SKColor color, float blur, SKRect place)
    {
        var (canvas, rect) = (painting.Canvas, painting.Rect);
        // SrcIn keeps only the transparency of what is drawn and replaces its colour by the
        // shadow's.
        using var tint = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn);
        using var soft = blur > 0 ? SKImageFilter.CreateBlur(blur / 2, blur / 2) : null;
        using var paint = new SKPaint { ColorFilter = tint, ImageFilter = soft };
        // The layer is opened before the canvas is scaled, so the blur isn't stretched along with
        // the graphic, and its bounds leave room for the soft edge.
        canvas.SaveLayer(SKRect.Inflate(area, blur, blur), paint);
        canvas.Translate(place.Left, place.Top);
        // Together with the moves around it, this maps the graphic's rectangle onto the place: 100
        // wide onto 120 gives a scale of 1.2. The lower limit of 1 prevents a division by zero.
        canvas.Scale(place.Width / Math.Max(rect.Width, 1), place.Height / Math.Max(rect.Height, 1));
        canvas.Translate(-rect.Left, -rect.Top);
        Cut(canvas, rect, painting.Mesh[^1]);
        painting.DrawWhite();
        canvas.Restore();
    }

    private static void PaintGraphic(MaterialPainting painting, Vertex vertex)
    {
        var canvas = painting.Canvas;
        // Cut leaves its clip on the canvas, so the state is saved here and restored at the end.
        var saved = canvas.Save();
        var (strength, mode, angle) = UIGradientLut.Unpack(vertex.Uv3.Y);
        using var colours = strength > 0 && painting.Rect is { Width: > 0, Height: > 0 } ? Shader(painting.Rect, vertex, mode, strength, angle) : null;
        var isBox = painting.Graphic is Shape { IsPlainBox: true };
        // A plain box is drawn with its corners and band already in shape. It needs the clip only
        // when it has box shadow data, since an inner shadow must stay within that shape.
        if (!isBox || vertex.Uv0.Z > .5f) Cut(canvas, painting.Rect, vertex);
        if (isBox) PaintPlainBox(painting, vertex, colours);
        else if (colours != null)
        {
            canvas.SaveLayer();
            painting.DrawWhite();
            using var paint = new SKPaint { Shader = colours, BlendMode = SKBlendMode.Modulate };
            canvas.DrawRect(SKRect.Inflate(painting.Rect, 1, 1), paint);
            canvas.Restore();
        }
        else painting.DrawPlain();
        if (vertex.Uv0.Z > .5f && UIBoxShadow.Row((int)vertex.Uv0.W) is var row && row[1].W > 0) PaintInnerShadow(painting, vertex, row);
        canvas.RestoreToCount(saved);
    }

    /// <summary>Paints a box in one colour, which most graphics with effects are: it needs no layer.</summary>
    private static void PaintPlainBox(MaterialPainting painting, Vertex vertex, SKShader? colours)
    {
        var (rect, radii, band) = (painting.Rect, new Vector4(vertex.Uv1.Z, vertex.Uv1.W, vertex.Uv2.X, vertex.Uv2.Y), vertex.Uv2.Z);
        // Radii of zero mean that no effect has set any, so the shape's own apply.
        if (radii == default) radii = ((Shape)painting.Graphic).Radii;
        // Shader has already mixed the vertex colour into the gradient, so white keeps it from
        // counting twice.
        var color = colours != null ? SKColors.White : vertex.Color;
        using var paint = new SKPaint { Shader = colours, Color = color.WithAlpha((byte)(color.Alpha * painting.Opacity)), IsAntialias = true };
        using var outside = Rounded(rect, radii);
        var hole = SKRect.Inflate(rect, -band, -band);
        // A band that reaches the middle leaves no hole, and the box is filled: 40 by 20 with a
        // band of 10 would leave a height of 0.
        if (band <= 0 || hole.Width <= 0 || hole.Height <= 0) painting.Canvas.DrawRoundRect(outside, paint);
        else
        {
            // The inner radii are smaller by the band, so that it is equally wide around the
            // corners: 6 with a band of 4 gives 2.
            using var inside = Rounded(hole, Vector4.Max(radii - new Vector4(band), Vector4.Zero));
            painting.Canvas.DrawRoundRectDifference(outside, inside, paint);
        }
    }

    /// <summary>Paints the shadow of a frame around the box, seen through the box.</summary>
    private static void PaintInnerShadow(MaterialPainting painting, Vertex vertex, Vector4[] row)
    {
        // The order of the values is that of UIBoxShadow.UploadConfigRow; the two must change
        // together.
        var (blur, spread, mode) = (row[1].X, row[1].Y, (InnerShadowMode)(int)row[1].Z);
        var (rect, beyond) = (painting.Rect, 2 * blur + 1);
        var hole = SKRect.Inflate(rect, -spread, -spread);
        // The offset's y grows upwards. An offset of (0, -5) moves the hole down by 5, so the
        // shadow shows along the top.
        if (mode == InnerShadowMode.Directional) hole.Offset(row[2].X, -row[2].Y);
        if (mode == InnerShadowMode.CustomSides)
        {
            // A side without a shadow has its edge so far away that nothing of it is seen.
            float Side(float share) => share * spread - (1 - share) * beyond;
            // With a spread of 2 and a blur of 12, a full share moves the edge 2 inwards and a
            // share of 0 moves it 25 outwards.
            hole = new(rect.Left + Side(row[2].Z), rect.Top + Side(row[2].W), rect.Right - Side(row[3].X), rect.Bottom - Side(row[3].Y));
        }
        using var inside = Rounded(hole, new(vertex.Uv1.Z, vertex.Uv1.W, vertex.Uv2.X, vertex.Uv2.Y));
        // The frame's outer edge lies beyond both box and hole, so far that its own blur doesn't
        // show in the box.
        using var outside = new SKRoundRect(SKRect.Inflate(SKRect.Union(rect, hole), beyond, beyond));
        using var soft = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur / 2) : null;
        using var paint = new SKPaint { ColorF = new(row[0].X, row[0].Y, row[0].Z, row[0].W * painting.Opacity), IsAntialias = true, MaskFilter = soft };
        painting.Canvas.Save();
        painting.Canvas.ClipRect(rect);
        painting.Canvas.DrawRoundRectDifference(outside, inside, paint);
        painting.Canvas.Restore();
    }

    /// <summary>
    /// Narrows the canvas to the rounded rectangle less its hole. The clip outlasts the call, so
    /// callers must save before and restore after.
    /// </summary>
    private static void Cut(SKCanvas canvas, SKRect rect, Vertex vertex)
    {
        var radii = new Vector4(vertex.Uv1.Z, vertex.Uv1.W, vertex.Uv2.X, vertex.Uv2.Y);
        var band = vertex.Uv2.Z;
        if (radii == default && band <= 0) return;
        using var outside = Rounded(rect, radii);
        canvas.ClipRoundRect(outside, SKClipOperation.Intersect, true);
        var hole = SKRect.Inflate(rect, -band, -band);
        if (band <= 0 || hole.Width <= 0 || hole.Height <= 0) return;
        using var inside = Rounded(hole, Vector4.Max(radii - new Vector4(band), Vector4.Zero));
        canvas.ClipRoundRect(inside, SKClipOperation.Difference, true);
    }

    /// <summary>
    /// Radii go clockwise from the upper left, the order Skia expects. The caller disposes of the
    /// result.
    /// </summary>
    internal static SKRoundRect Rounded(SKRect rect, Vector4 radii)
    {
        var result = new SKRoundRect();
        result.SetRectRadii(rect, [new(radii.X, radii.X), new(radii.Y, radii.Y), new(radii.Z, radii.Z), new(radii.W, radii.W)]);
        return result;
    }

    private static SKShader Shader(SKRect rect, Vertex vertex, ColorBlendMode mode, float strength, float angle)
    {
        SKColorF own = vertex.Color;
        var (row, stops) = UIGradientLut.Row((int)vertex.Uv3.X, mode);
        var (start, end) = GradientExtensions.Axis(new(rect.Left, -rect.Bottom, rect.Width, rect.Height), angle);
        // Each stop is blended with the vertex colour beforehand, so the shader alone gives the
        // final colours.
        var colours = Array.ConvertAll(row, c => (SKColor)ColorBlender.Blend(mode, own, c, strength));
        return SKShader.CreateLinearGradient(new(start.X, -start.Y), new(end.X, -end.Y), colours, stops, SKShaderTileMode.Clamp);
    }
}
