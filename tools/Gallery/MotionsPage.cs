/*
 * Shows the shared UI animations side by side, each in its own cell, and a strip that scrolls to
 * one item after another. OnStarted builds a cell for each motion through Show, which either
 * starts it once, for motions that go on by themselves, or adds it to again_. One scheduled action
 * then runs everything in again_ at a fixed interval. Cell and Item are templates that Made
 * copies.
 */
using System.Numerics;
using Duzu;
using Engine;
using SkiaSharp;

namespace Gallery;

/// <summary>Every motion that views share, over and over.</summary>
internal sealed class MotionsPage : Component
{
    /// <summary>
    /// Seconds between two rounds. A motion in again_ that takes longer would be started anew while
    /// it still runs; the countdown, for one, is given 3.
    /// </summary>
    private const float Period = 4;

    [Bound] private SceneObject Cells = null!;
    [Bound] private SceneObject Cell = null!;
    [Bound] private HorizontalScrollToTop Strip = null!;
    [Bound] private SceneObject Item = null!;
    private readonly List<Action> again_ = [];
    private int focus_;

    protected override void OnStarted()
    {
        Show("Ping-pong", "Art/coin", thing => UiAnimations.DoPingPongAnimation(thing.Frame, new(120, 0)), once: true);
        Show("Punch", "Art/gift", thing => UiAnimations.PlayPunchScaleAnimation(thing.Frame));
        Show("Slide in, out", "Art/chest-gold", thing => UiAnimations.SlideInThenOut_BasedOnAnchoreedPos(thing.Frame, new(-260, 0), Vector2.Zero, holdDuration: 1));
        Show("Move", "Art/pawn-cat-blue", thing =>
        {
            // MoveInTime is given world positions, so the middle of the stage is converted first.
            // It is worked out anew in each round, which keeps it right after a resize.
            var middle = thing.Frame.Parent!.ToWorld(thing.Frame.Parent.Box.Center);
            UiAnimations.MoveInTime(thing.Frame, middle - new Vector2(100, 40), middle + new Vector2(100, 40), 2);
        });
        Show("Float away", "Art/cash", thing => UiAnimations.MoveAndFadeOut(thing.Frame, thing.AddComponent<CanvasGroup>(), new(0, -50), new(0, 90), 2));
        // Each round calls this again on the same object, so the label is added only if there is
        // none yet. The fade and the die below do likewise.
        Show("Countdown", null, thing => UiAnimations.RunTimer(this, thing.GetComponent<Label>() ?? Text(thing), 3));
        Show("Show, fade", "Art/trophy", thing =>
        {
            if (thing.GetComponent<CanvasGroup>() == null) thing.AddComponent<CanvasGroup>();
            UiAnimations.ShowAndFade(thing, 1, 1);
        });
        Show("Bounce", "Art/arrow-down", thing => UiAnimations.PlayBounceRoutine(thing), once: true);
        Show("Point", "Art/arrow-right", thing => UiAnimations.PlayPingPongMoveX(thing), once: true);
        Show("Breathe", "Art/chest-gold", Breathe, once: true);
        Show("Tumble", null, thing => StartRoutine(UiAnimations.RotateDiceTransform(thing.GetComponent<Cube>() ?? Die(thing), 2)));

        for (var i = 1; i <= 20; i++) Made(Item, Strip.GetComponent<ScrollView>()!.Content!.Object).GetComponentInChildren<Label>(true)!.Text = $"{i}";
        Strip.AnimationDuration = 2;
        // 7 and 20 have no common divisor, so the strip visits all 20 indexes before it repeats:
        // 7, 14, 1, 8 and so on.
        again_.Add(() => Strip.ScrollToTargetObject(focus_ = (focus_ + 7) % 20));
        Schedule("again", () => again_.ForEach(start => start()), .1f, Period);
    }

    /// <summary>
    /// Activates the copy, so the template itself may stay inactive in the scene.
    /// </summary>
    private static SceneObject Made(SceneObject template, SceneObject place)
    {
        var copy = template.Copy(place);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>
    /// With art null the object starts without a picture, and the start action has to add what is
    /// seen. Both kinds of motion begin a tenth of a second after the page.
    /// </summary>
    private void Show(string name, string? art, Action<SceneObject> start, bool once = false)
    {
        var cell = Made(Cell, Cells);
        cell.FindDeep("Name")!.GetComponent<Label>()!.Text = name;
        var thing = new SceneObject(name, cell.FindDeep("Stage"));
        thing.Frame.Size = new(150, 150);
        if (art != null) thing.AddComponent<Picture>().Art = art;
        if (once) Schedule(name, () => start(thing), .1f);
        else again_.Add(() => start(thing));
    }

    private static Label Text(SceneObject thing)
    {
        var label = thing.AddComponent<Label>();
        (label.FontSize, label.FontWeight, label.Color) = (84, 800, new SKColor(0xFF3B1631));
        thing.Frame.Size = new(300, 120);
        return label;
    }

    private static Cube Die(SceneObject thing)
    {
        var die = thing.AddComponent<Cube>();
        // Neighbours in the list add up to seven, as opposite sides of a die do: 5 and 2, 4 and 3,
        // 1 and 6.
        die.Faces = ["Art/die-5", "Art/die-2", "Art/die-4", "Art/die-3", "Art/die-1", "Art/die-6"];
        return die;
    }

    private static void Breathe(SceneObject thing)
    {
        // The glow is a sibling of the picture and goes to the back, so it lies behind it. A
        // radius of 75 on a 150 square makes it a circle.
        var glow = new SceneObject("Glow", thing.Parent).AddComponent<Shape>();
        (glow.Frame.Size, glow.Radius, glow.Color) = (new(150, 150), 75, new SKColor(0xFFFFCB3B));
        glow.Object.MoveToBack();
        UiAnimations.PlayBreathingWithGlow(thing.Frame, glow, 1.25f, 1.2f, .8f, .8f);
    }
}
