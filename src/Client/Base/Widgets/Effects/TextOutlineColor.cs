using SkiaSharp;

namespace Duzu;

/// <summary>Gives a text an outline of its own, which stays when its language or font brings another look.</summary>
public sealed class TextOutlineColor : Component
{
    /// <summary>Width of the thickest outline, as a part of the letters' size.</summary>
    private const float Thickest = .25f;

    private SKColor outlineColor = SKColors.Black;
    private float outlineThickness;
    private bool isApplying;

    public SKColor OutlineColor { get => outlineColor; set { outlineColor = value; ApplyToCurrentText(); } }
    /// <summary>The thickness of the outline, from 0 to 1.</summary>
    public float OutlineThickness { get => outlineThickness; set { outlineThickness = Math.Clamp(value, 0, 1); ApplyToCurrentText(); } }

    protected override void OnEnabled()
    {
        if (GetComponent<Label>() is { } text) Follow(text.LaidOut, ApplyToCurrentText);
        ApplyToCurrentText();
    }

    private void ApplyToCurrentText()
    {
        // The text tells again when it changes.
        if (isApplying || !IsRunning || GetComponent<Label>() is not { } text) return;
        isApplying = true;
        (text.OutlineColor, text.Outline) = (outlineColor, outlineThickness * Thickest * text.FontSize);
        isApplying = false;
    }
}
