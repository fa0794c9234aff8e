namespace Engine;

/// <summary>
/// Shapes of screens, by height over width, for layouts that differ between them. The ranges overlap: callers ask in an order of their own.
/// </summary>
public static class CanvasScaleController
{
    private const float Tab4By3ReferenceResX = 1670, Tab16By10ReferenceResX = 1400, DefaultReferenceResX = 1280, Default5By6ReferenceX = 1857;

    private static float Ratio => Stage.Current.ScreenRatio;

    /// <summary>The width of the canvas for a screen of that height over width: tablets show more, not larger things.</summary>
    public static float ReferenceWidth(float ratio) => ratio switch
    {
        >= 1.24f and <= 1.45f => Tab4By3ReferenceResX,
        > 1.45f and <= 1.65f => Tab16By10ReferenceResX,
        _ => (double)ratio <= 1.23 ? Default5By6ReferenceX : DefaultReferenceResX,
    };

    public static bool IsTab5by6 => (double)Ratio <= 1.23;
    public static bool IsTab4by3 => Ratio is >= 1.24f and <= 1.45f;
    public static bool IsTab16by10 => Ratio is > 1.45f and <= 1.65f;
    public static bool Is16by9 => Ratio is > 1.6f and <= 1.79f;
    public static bool Is19By9 => Ratio > 1.8f;
    public static bool Is20By9 => Ratio > 2;
    public static bool Is21By9 => Ratio > 2.1f;

    /// <summary>What distances in pixels are multiplied with on tablets.</summary>
    public static float GetPixelMoveFactor => IsTab4by3 ? 1.5f : IsTab16by10 ? 1.2f : 1;
}
