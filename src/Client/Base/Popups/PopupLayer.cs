using System.Numerics;

namespace Duzu;

/// <summary>
/// A layer for popups, as large as the window. In a broad window, popups stand on a canvas of their own, half as high as an upright one: everything is
/// drawn about twice as large there.
/// </summary>
public sealed class PopupLayer : WideArea
{
    public const float BroadWidth = 1857, LeastBroadHeight = 1000;

    public static bool IsBroad(Vector2 window) => Stage.IsBroad(window);

    /// <summary>How large a popup's unit is in the world.</summary>
    public static float UnitOf(Vector2 window) => IsBroad(window) ? Math.Min(window.X / BroadWidth, window.Y / LeastBroadHeight) : 1;

    protected override void OnFrame()
    {
        var window = Stage.ScreenSize with { X = Stage.ScreenSize.X + 2 * Stage.SideWidth };
        var growth = UnitOf(window);
        if (Frame.Size == window / growth) return;
        (Frame.AnchorMin, Frame.AnchorMax, Frame.Size) = (new(.5f), new(.5f), window / growth);
        // Pictures are made for the size that they have there.
        (GetComponent<Canvas>() ?? Object.AddComponent<Canvas>()).WorldUnits = growth;
    }
}
