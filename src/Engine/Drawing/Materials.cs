using SkiaSharp;

namespace Engine;

/// <summary>What a painter gets: the graphic, its vertices after all effects, and the canvas in the graphic's space.</summary>
public sealed record MaterialPainting(SKCanvas Canvas, Graphic Graphic, Material Material, VertexList Mesh, SKRect Rect, float Opacity)
{
    /// <summary>Draws the graphic as it would be without a material.</summary>
    public void DrawPlain() => Graphic.Draw(Canvas, Rect, Opacity);

    /// <summary>Draws the graphic in white, for a painter that brings colours of its own.</summary>
    public void DrawWhite() => Graphic.DrawWhite(Canvas, Rect, Opacity);
}

/// <summary>A way to paint graphics, with named values that it reads.</summary>
public sealed class Material(string name, Action<MaterialPainting> painter)
{
    private readonly Dictionary<string, object> values_ = [];

    public string Name => name;
    internal Action<MaterialPainting> Painter => painter;
    internal int Version { get; private set; }

    /// <summary>Whether the painter knows the value, or somebody set it.</summary>
    public bool Has(string value) => values_.ContainsKey(value);
    public T? Get<T>(string value) => values_.TryGetValue(value, out var found) && found is T typed ? typed : default;

    public Material Set<T>(string value, T to) where T : notnull
    {
        if (values_.TryGetValue(value, out var now) && to.Equals(now)) return this;
        values_[value] = to;
        Version++;
        Stage.Current.Redraw();
        return this;
    }

    /// <summary>A copy with values of its own.</summary>
    public Material Copy()
    {
        var copy = new Material(name, painter);
        foreach (var (value, is_) in values_) copy.values_[value] = is_;
        return copy;
    }
}

/// <summary>Materials by path. Features register their own.</summary>
public static class Materials
{
    private static readonly Dictionary<string, Material> all_ = [];

    /// <summary>Greys; "Amount" from 0 to 1.</summary>
    public const string Greyscale = "Materials/Greyscale";
    /// <summary>A band of light across the graphic; "Phase" moves it from 0 (before the left edge) to 1 (past the right one).</summary>
    public const string Shine = "Materials/Shine";
    /// <summary>The graphic's outline filled with its colour.</summary>
    public const string Silhouette = "Materials/Silhouette";
    /// <summary>Out of focus; "Radius" in canvas units.</summary>
    public const string Blur = "Materials/Blur";
    /// <summary>Light around the graphic's outline: "Color", "Radius".</summary>
    public const string Glow = "Materials/Glow";

    static Materials()
    {
        Register(new Material(Greyscale, PaintGreyscale).Set("Amount", 1f));
        Register(new Material(Shine, PaintShine).Set("Phase", .5f).Set("Color", SKColors.White.WithAlpha(150)));
        Register(new Material(Silhouette, PaintSilhouette));
        Register(new Material(Blur, PaintBlur).Set("Radius", 12f));
        Register(new Material(Glow, PaintGlow).Set("Radius", 24f).Set("Color", new SKColor(0xFF, 0xD9, 0x8A)));
    }

    public static void Register(Material material) => all_[material.Name] = material;

    /// <summary>The shared material of that path, or null. Copy it to change its values for one graphic.</summary>
    public static Material? Load(string path) => all_.GetValueOrDefault(path);

    private static void PaintGreyscale(MaterialPainting painting)
    {
        var (grey, own) = (painting.Material.Get<float>("Amount"), 1 - painting.Material.Get<float>("Amount"));
        var (r, g, b) = (.3f * grey, .59f * grey, .11f * grey);
        using var filter = SKColorFilter.CreateColorMatrix([r + own, g, b, 0, 0, r, g + own, b, 0, 0, r, g, b + own, 0, 0, 0, 0, 0, 1, 0]);
        // A picture needs no layer for it, and large ones are drawn in half the time.
        if (painting.Graphic is Picture picture) picture.DrawThrough(filter, painting.Canvas, painting.Rect, painting.Opacity);
        else Layer(painting, new SKPaint { ColorFilter = filter });
    }

    private static void PaintShine(MaterialPainting painting)
    {
        var (canvas, rect) = (painting.Canvas, painting.Rect);
        canvas.SaveLayer();
        painting.DrawPlain();
        var width = Math.Max(rect.Height, rect.Width * .3f);
        var x = rect.Left - width + painting.Material.Get<float>("Phase") * (rect.Width + width);
        var color = painting.Material.Get<SKColor>("Color");
        using var light = SKShader.CreateLinearGradient(new(x, rect.Top), new(x + width, rect.Top + width * .35f),
            [color.WithAlpha(0), color, color.WithAlpha(0)], SKShaderTileMode.Decal);
        using var paint = new SKPaint { Shader = light, BlendMode = SKBlendMode.SrcATop, Color = SKColors.White.WithAlpha((byte)(255 * painting.Opacity)) };
        canvas.DrawRect(rect, paint);
        canvas.Restore();
    }

    private static void PaintSilhouette(MaterialPainting painting)
    {
        using var filter = SKColorFilter.CreateBlendMode(painting.Graphic.Color.WithAlpha(255), SKBlendMode.SrcIn);
        Layer(painting, new SKPaint { ColorFilter = filter });
    }

    private static void PaintBlur(MaterialPainting painting)
    {
        var radius = painting.Material.Get<float>("Radius") / 2;
        using var filter = SKImageFilter.CreateBlur(radius, radius);
        Layer(painting, new SKPaint { ImageFilter = filter });
    }

    private static void PaintGlow(MaterialPainting painting)
    {
        var radius = painting.Material.Get<float>("Radius") / 3;
        using var light = SKImageFilter.CreateDropShadowOnly(0, 0, radius, radius, painting.Material.Get<SKColor>("Color"));
        Layer(painting, new SKPaint { ImageFilter = light });
        painting.DrawPlain();
    }

    private static void Layer(MaterialPainting painting, SKPaint paint)
    {
        using (paint)
        {
            painting.Canvas.SaveLayer(paint);
            painting.DrawPlain();
            painting.Canvas.Restore();
        }
    }
}
