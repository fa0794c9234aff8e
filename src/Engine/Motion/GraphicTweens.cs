using SkiaSharp;

namespace Engine;

/// <summary>Motions of colours and opacity. Their target, to find them by, is the graphic.</summary>
public static class GraphicTweens
{
    /// <summary>Changes a graphic's colour, its opacity included.</summary>
    public static Tween Tint(this Graphic graphic, SKColor to, float seconds) =>
        Tween.To(() => graphic.Color, v => graphic.Color = v, to, seconds).Target(graphic);

    /// <param name="to">The opacity in the end, from 0 to 1.</param>
    public static Tween Fade(this Graphic graphic, float to, float seconds) =>
        Tween.To(() => graphic.Color.Alpha / 255f, v => graphic.Color = graphic.Color.WithAlpha((byte)Math.Clamp(v * 255 + .5f, 0, 255)), to, seconds)
            .Target(graphic);

    public static Tween Fade(this CanvasGroup group, float to, float seconds) =>
        Tween.To(() => group.Opacity, v => group.Opacity = v, to, seconds).Target(group);

    /// <summary>Changes the part of a picture that is filled, from 0 to 1.</summary>
    public static Tween Fill(this Picture picture, float to, float seconds) =>
        Tween.To(() => picture.FillAmount, v => picture.FillAmount = v, to, seconds).Target(picture);
}
