using System.Numerics;

namespace Engine;

/// <summary>Lets the mouse wheel and the arrow keys turn the pages of the <see cref="BannerScrollSnapBase"/> on the same object.</summary>
public sealed class PageTurner : Component, IWheel
{
    private const double Rest = .2;
    private double next_;

    protected internal override void OnEnabled() => Follow(Stage.Pointers.KeyPressed, OnKey);

    public void OnWheel(Vector2 amount)
    {
        // In a list, up and down are for that.
        if (amount.X == 0 && Object.GetComponentInParent<ScrollView>() is { Vertical: true, Range.Y: > 0 } list)
        {
            list.OnWheel(amount);
            return;
        }
        // One notch comes as several small steps.
        if (Clock.RealTime < next_ || amount == Vector2.Zero) return;
        next_ = Clock.RealTime + Rest;
        Turn((Frame.IsMirrored ? -amount.X : amount.X) - amount.Y > 0);
    }

    private void OnKey(KeyInput key)
    {
        if (key.Key is not (Key.Left or Key.Right) || Stage.Pointers.At(Frame.WorldBounds.Center).FirstOrDefault()?.Object.IsWithin(Object) != true) return;
        Stage.Pointers.IsKeyTaken = true;
        Turn((key.Key == Key.Right) != Frame.IsMirrored);
    }

    private void Turn(bool forward)
    {
        var pages = GetComponent<BannerScrollSnapBase>()!;
        if (forward) pages.NextScreen();
        else pages.PreviousScreen();
    }
}
