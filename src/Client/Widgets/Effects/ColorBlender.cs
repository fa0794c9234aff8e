using SkiaSharp;

namespace Duzu;

/// <summary>How a colour is put over another.</summary>
public enum ColorBlendMode { Overlay, Multiply, Difference }

public static class ColorBlender
{
    /// <param name="c1">Underneath.</param>
    /// <param name="intensity">How much of the change is made, 0 to 1.</param>
    public static SKColorF Blend(ColorBlendMode mode, SKColorF c1, SKColorF c2, float intensity)
    {
        var part = Math.Clamp(intensity, 0, 1);
        float Mix(float from, float to) => from + (to - from) * part;
        return mode switch
        {
            ColorBlendMode.Overlay => new(Mix(c1.Red, c2.Red), Mix(c1.Green, c2.Green), Mix(c1.Blue, c2.Blue), Mix(c1.Alpha, c2.Alpha)),
            ColorBlendMode.Difference => new(Math.Abs(c1.Red - c2.Red) * part, Math.Abs(c1.Green - c2.Green) * part, Math.Abs(c1.Blue - c2.Blue) * part, c1.Alpha),
            _ => new(Mix(c1.Red, c1.Red * c2.Red), Mix(c1.Green, c1.Green * c2.Green), Mix(c1.Blue, c1.Blue * c2.Blue), Mix(c1.Alpha, c1.Alpha * c2.Alpha)),
        };
    }
}
