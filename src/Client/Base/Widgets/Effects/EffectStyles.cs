/*
 * Carries the values for one effect in a record and writes them to a target in one call of Apply.
 * Each Apply first tests the target, then assigns the record's values together, also those left at
 * their defaults, so an argument that is left out overwrites what the target had. Only a missing
 * gradient is passed over. The records keep no link to a target, so one can be applied to several,
 * or again.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu;

// Looks that views put on while the game runs, a record for each effect. Nothing happens where the effect is missing.

public sealed record UiGradientLutProperty(ColorBlendMode blendMode = ColorBlendMode.Overlay, float intensity = 0, float angle = 0,
    ColorGradient? gradient = null)
{
    /// <summary>Gives the target this look. When it has no gradient, the target keeps its own.</summary>
    public void Apply(UIGradientLut? target)
    {
        // The pattern fails for null as well as for a destroyed target, so neither is written to.
        if (target is not { IsDestroyed: false }) return;
        (target.BlendMode, target.Intensity, target.Angle) = (blendMode, intensity, angle);
        // The target gets the record's own gradient object, so targets given the same record are
        // handed the same one.
        if (gradient != null) target.Gradient = gradient;
    }
}

/// <summary>
/// Without a shadowColor the colour has an alpha of 0: new(blur: 8) writes a blur of 8 and a fully
/// transparent shadow.
/// </summary>
public sealed record UiDropShadowProperty(float offsetX = 0, float offsetY = 0, float spread = 0, float blur = 0, SKColor shadowColor = default)
{
    public void Apply(UIDropShadow? target)
    {
        if (target is { IsDestroyed: false })
            (target.offsetX, target.offsetY, target.spread, target.blur, target.shadowColor) = (offsetX, offsetY, spread, blur, shadowColor);
    }
}

public sealed record RectOutlineProperty(float outlineWidth = 0, float cornerRadius = 0, bool useIndependentCornerRadii = false,
    CornerRadii independentCornerRadii = default)
{
    public void Apply(RectOutline? target)
    {
        // Both kinds of radius are written whatever the flag says: a record with only cornerRadius
        // 12 also resets the target's independent radii and turns their use off.
        if (target is { IsDestroyed: false })
            (target.OutlineWidth, target.CornerRadius, target.UseIndependentCornerRadii, target.IndependentCornerRadii) =
                (outlineWidth, cornerRadius, useIndependentCornerRadii, independentCornerRadii);
    }
}

public sealed record ShadowProperty(SKColor effectColor = default, Vector2 effectDistance = default, bool useGraphicsAlpha = false)
{
    public void Apply(Shadow? target)
    {
        if (target is { IsDestroyed: false })
            (target.EffectColor, target.EffectDistance, target.UseGraphicAlpha) = (effectColor, effectDistance, useGraphicsAlpha);
    }
}

/// <summary>
/// Both shadows are off by default, so a record that enables just one switches the other off on the
/// target.
/// </summary>
public sealed record BoxShadowProperty(
    ShadowShapeMode shadowShape = ShadowShapeMode.RoundedRect, float shapeAlphaThreshold = 0,
    bool dropShadowEnabled = false, float dropOffsetX = 0, float dropOffsetY = 0, float dropSpread = 0, float dropBlur = 0, SKColor dropShadowColor = default,
    bool innerShadowEnabled = false, SKColor innerShadowColor = default, float innerBlur = 0, float innerSpread = 0)
{
    /// <summary>Gives the target these shadows. Mode, offset and sides of the inner shadow stay the target's own.</summary>
    public void Apply(UIBoxShadow? target)
    {
        if (target is not { IsDestroyed: false }) return;
        (target.dropShadowEnabled, target.dropOffsetX, target.dropOffsetY, target.dropSpread, target.dropBlur, target.dropShadowColor) =
            (dropShadowEnabled, dropOffsetX, dropOffsetY, dropSpread, dropBlur, dropShadowColor);
        (target.innerShadowEnabled, target.innerShadowColor, target.innerBlur, target.innerSpread) =
            (innerShadowEnabled, innerShadowColor, innerBlur, innerSpread);
        (target.shadowShape, target.shapeAlphaThreshold) = (shadowShape, shapeAlphaThreshold);
    }
}
