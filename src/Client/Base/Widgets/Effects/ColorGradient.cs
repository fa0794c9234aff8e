using SkiaSharp;

namespace Duzu;

/// <summary>Colours and opacities at times from 0 to 1, each with keys of its own.</summary>
/// <param name="IsFixed">Whether values jump at the keys instead of passing evenly: each holds from the key before up to its own.</param>
public sealed record ColorGradient((SKColor Color, float Time)[] ColorKeys, (float Alpha, float Time)[] AlphaKeys, bool IsFixed = false)
{
    public ColorGradient() : this([SKColors.White, SKColors.White]) { }

    /// <param name="stops">Where each colour stands; evenly spread when there are fewer than colours.</param>
    public ColorGradient(SKColor[] colors, params float[] stops)
        : this([.. colors.Select((c, i) => (c, Stop(i, colors, stops)))], [.. colors.Select((c, i) => (c.Alpha / 255f, Stop(i, colors, stops)))]) { }

    private static float Stop(int i, SKColor[] colors, float[] stops) => stops.Length >= colors.Length ? stops[i] : i / Math.Max(1f, colors.Length - 1);

    public SKColorF Evaluate(float time)
    {
        var color = At(ColorKeys, time, (a, b, t) => (SKColor)GradientExtensions.Lerp((SKColorF)a, b, t));
        var alpha = At(AlphaKeys, time, float.Lerp);
        return ((SKColorF)color).WithAlpha(alpha);
    }

    private T At<T>((T Value, float Time)[] keys, float time, Func<T, T, float, T> between)
    {
        var next = Array.FindIndex(keys, k => k.Time >= time);
        if (next < 0) return keys[^1].Value;
        if (next == 0 || IsFixed) return keys[next].Value;
        var (before, after) = (keys[next - 1], keys[next]);
        return between(before.Value, after.Value, (time - before.Time) / (after.Time - before.Time));
    }
}
