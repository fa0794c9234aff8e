using SkiaSharp;

namespace Duzu;

/// <summary>The base of what colours a graphic with a gradient.</summary>
public abstract class GradientEffect : GraphicEffect, IMeshEffect
{
    private ColorBlendMode blendMode;
    private float intensity = 1, angle;
    private ColorGradient gradient = new();
    private SKColor[] colors_ = [SKColors.White, SKColors.White];
    private float[] stops_ = [];

    /// <summary>How the gradient is put over the graphic's own colour.</summary>
    public ColorBlendMode BlendMode { get => blendMode; set => Set(ref blendMode, value); }
    public float Intensity { get => intensity; set => Set(ref intensity, Math.Clamp(value, 0, 1)); }
    /// <summary>The direction: 0 runs from the bottom to the top, 90 from left to right.</summary>
    public float Angle { get => angle; set => Set(ref angle, GradientExtensions.NormalizeAngle360(value)); }

    public ColorGradient Gradient
    {
        get => gradient;
        set
        {
            gradient = value;
            OnGradientChanged();
            Refresh();
        }
    }

    /// <summary>A gradient of these colours, for views.</summary>
    public SKColor[] Colors { get => colors_; set => Gradient = new(colors_ = value, stops_); }
    /// <summary>Where each colour stands, from 0 to 1; evenly spread without.</summary>
    public float[] Stops { get => stops_; set => Gradient = new(colors_, stops_ = value); }

    protected virtual void OnGradientChanged() { }

    public abstract void ChangeMesh(VertexList mesh);
}
