using System.Numerics;
using SkiaSharp;

namespace Duzu;

public enum FTUEMode { PassiveCutoutOnly = 0, TapAnywhere = 1, TapOnCutout = 2 }

/// <summary>Which taps a tutorial lets through, and what they mean.</summary>
public sealed class FTUEVisibilityData
{
    public FTUEMode Mode;
    /// <summary>The places that alone can be pressed in <see cref="FTUEMode.TapOnCutout"/>.</summary>
    public Frame[] CutoutRects = [];
    /// <summary>Called once, when the player has done what the step wants.</summary>
    public Action? OnStepComplete;
    public Action? OnTapOutsideCutout;
    /// <summary>Told of each tap, and whether it was one that counts.</summary>
    public Action<bool>? OnTapProcessed;
}

/// <summary>Lies over the whole screen and takes the taps that a tutorial doesn't want. Taps on cut-out places reach what lies below.</summary>
public sealed class TapOverlayHandler : Graphic, IPointerDown
{
    private FTUEVisibilityData step_ = new();
    private bool isKeyPressed_;

    /// <summary>Whether what lies below gets every tap, and the tutorial only hears of it.</summary>
    public bool LetsThrough { get; set; }

    protected override bool FillsSides => true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Follow(Stage.Pointers.ControlPressed, control => { if (PassesBy(control.Frame.WorldBounds.Center)) Complete(); });
        Follow(Stage.Pointers.KeyPressed, OnKey);
    }

    /// <summary>
    /// Lets Enter and the space bar complete a step for which any tap will do, or one on a button that Tab can't lead to, as something covers it. It ends
    /// with the frame, so that the next step doesn't hear the same key.
    /// </summary>
    private void OnKey(KeyInput key) => isKeyPressed_ |= key.Key is Key.Enter or Key.Space
        && (step_.Mode == FTUEMode.TapAnywhere ? IsMeantFor(Object, Frame.WorldBounds.Center) : step_.CutoutRects.Any(IsCoveredButton));

    private bool IsCoveredButton(Frame place) => place.Object.Exists() && place.Object.GetComponent<Button>() != null
        && PassesBy(place.WorldBounds.Center) && Stage.Pointers.TargetAt(place.WorldBounds.Center) != place.Object;

    public void InitializeStep(FTUEVisibilityData data) => step_ = data;

    protected override void Draw(SKCanvas canvas, SKRect rect, float opacity) { }

    protected override bool Covers(Vector2 local) =>
        !LetsThrough && step_.Mode != FTUEMode.PassiveCutoutOnly && (step_.Mode == FTUEMode.TapAnywhere || !IsCutOut(Frame.ToWorld(local)));

    private bool IsCutOut(Vector2 world) => step_.CutoutRects.Any(frame => frame.Object.Exists() && frame.Contains(world));

    public void OnPointerDown(Touch touch)
    {
        if (step_.Mode == FTUEMode.TapAnywhere)
        {
            Complete();
            return;
        }
        step_.OnTapProcessed?.Invoke(false);
        step_.OnTapOutsideCutout?.Invoke();
    }

    private bool PassesBy(Vector2 world) => step_.Mode == FTUEMode.TapOnCutout
        ? step_.CutoutRects.Any(frame => frame.Object.Exists() && frame.Contains(world) && IsMeantFor(frame.Object, world))
        : step_.Mode == FTUEMode.TapAnywhere && LetsThrough && IsMeantFor(Object, world);

    /// <summary>
    /// Whether a tap is meant for the lesson: not when it goes to a question that has opened above, or to the lobby while the popup with the lesson is closed.
    /// </summary>
    private bool IsMeantFor(SceneObject part, Vector2 world) => PopupOf(Stage.Pointers.At(world).FirstOrDefault()?.Object) == PopupOf(part);

    private static PopupComponent? PopupOf(SceneObject? part) => part?.GetComponentInParent<PopupComponent>();

    /// <summary>Completes the step at a tap that goes to what lies below the overlay.</summary>
    protected override void OnFrame()
    {
        if (step_.OnStepComplete != null && (isKeyPressed_ || Stage.Pointers.Touches.Any(touch => touch.Age == 0 && PassesBy(touch.Position))))
            Complete();
        isKeyPressed_ = false;
    }

    /// <summary>Completes the step, once.</summary>
    public void Complete()
    {
        var complete = step_.OnStepComplete;
        step_.OnStepComplete = null;
        if (complete == null) return;
        SoundManager.Instance.PlayClickSound();
        step_.OnTapProcessed?.Invoke(true);
        complete();
    }
}
