/*
 * Demonstrates shapes, pictures, a cut-out and a camera view, nearly all driven from the real
 * clock in OnFrame. OnStarted must run first, because it gives the shining picture a material of
 * its own and passes the camera's pictures on to the screen.
 */
using SkiaSharp;

namespace Gallery;

/// <summary>What shapes and pictures can do.</summary>
internal sealed class PicturesCard : Component
{
    [Bound] private Shape ring_ = null!;
    [Bound] private Picture shining_ = null!, filling_ = null!, wiping_ = null!, tinted_ = null!, screen_ = null!;
    [Bound] private Frame behind_ = null!, eye_ = null!, card_ = null!, model_ = null!;
    [Bound] private CutOut hole_ = null!;
    [Bound] private Camera viewer_ = null!;
    [Bound] private Cube die_ = null!;

    protected override void OnStarted()
    {
        hole_.Add(eye_, HoleShape.Circle, 0);
        // OnFrame writes to this material, and the copy keeps those changes away from others that
        // use the same one.
        shining_.Material = shining_.Material!.Copy();
        viewer_.Pictured += picture => screen_.Image = picture;
    }

    protected override void OnFrame()
    {
        var time = (float)Clock.RealTime;
        var wave = .5f - .5f * MathF.Cos(time * 1.2f);
        ring_.Sweep = filling_.FillAmount = wiping_.FillAmount = wave;
        // Repeats from 0 to 1 every 1.6 seconds: at 2 seconds it is 1.25 % 1 = .25.
        shining_.Material!.Set("Phase", time / 1.6f % 1);
        tinted_.Color = SKColor.FromHsv(time * 60 % 360, 45, 100);
        behind_.AnchoredPosition = new(70 * MathF.Sin(time), 0);
        card_.Tilt = new(0, 60 * MathF.Sin(time * 1.5f));
        eye_.AnchoredPosition = new(22 * MathF.Cos(time * 1.4f), 8);
        model_.Rotation = 14 * MathF.Sin(time * 2);
        die_.Rotation = new(24, time * 70, 0);
    }
}
