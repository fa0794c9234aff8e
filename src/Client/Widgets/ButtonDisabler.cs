using SkiaSharp;

namespace Duzu;

/// <summary>Greys a button together with all that is drawn on it.</summary>
public class ButtonDisabler : Component
{
    [Bound(Optional = true)] public Button? targetButton = null;
    private readonly Dictionary<Graphic, SKColor> own_ = [];

    /// <param name="color">Tints everything; white brings the button's own colours back.</param>
    public void DisableButtonWithVisualSync(SKColor color, bool interactableVal)
    {
        if (targetButton == null) return;
        foreach (var (graphic, own) in own_) graphic.Color = own;
        own_.Clear();
        targetButton.Interactable = interactableVal;
        if (color == SKColors.White) return;
        // The look of a disabled button is what gets tinted.
        if (targetButton.GetComponent<Looks>() is { } looks) Tweens.Kill(looks, complete: true);
        foreach (var graphic in targetButton.Object.GetComponentsInChildren<Graphic>(true))
        {
            own_[graphic] = graphic.Color;
            graphic.Color = Tint(graphic.Color, color);
        }
    }

    private static SKColor Tint(SKColor own, SKColor color)
    {
        static byte Times(byte a, byte b) => (byte)(a * b / 255);
        return new(Times(own.Red, color.Red), Times(own.Green, color.Green), Times(own.Blue, color.Blue), Times(own.Alpha, color.Alpha));
    }
}
