using System.Collections;
using System.Numerics;

namespace Duzu;

public enum FtueCanvasEntryAnimation { FadeIn, MoveAndFadeFromTop, MoveAndFadeFromBottom, MoveAndFadeFromLeft, MoveAndFadeFromRight }

/// <summary>One thing that a screen explains: it comes in, stays for a time or until a tap, and goes.</summary>
public sealed class FtueSequenceItem : Component
{
    /// <summary>
    /// The name of the object that is lit while this item shows, anywhere on the screen. An item that stays until a tap waits for one on that object.
    /// </summary>
    public string Lights { get; set; } = "";
    public FtueCanvasEntryAnimation EntryAnimation { get; set; }
    public float AnimationDuration { get; set; } = .25f;
    /// <summary>Seconds that the item stays; 0 waits for a tap.</summary>
    public float WaitTimeSeconds { get; set; }

    internal Vector2 Offset => EntryAnimation switch
    {
        FtueCanvasEntryAnimation.MoveAndFadeFromTop => new(0, Frame.Height),
        FtueCanvasEntryAnimation.MoveAndFadeFromBottom => new(0, -Frame.Height),
        FtueCanvasEntryAnimation.MoveAndFadeFromLeft => new(-Frame.Width, 0),
        FtueCanvasEntryAnimation.MoveAndFadeFromRight => new(Frame.Width, 0),
        _ => default,
    };
}

/// <summary>
/// Explains a popup item by item, with all else dimmed. The view has everything for it: a dimming layer, and below it the items with what they show.
/// </summary>
public sealed class FtueGenericSequence : Component
{
    [Bound] private CutOut sequenceOverlay = null!;
    [Bound] private TapOverlayHandler tapOverlayHandler = null!;
    private FtueSequenceItem[] steps = [];
    private Routine? _sequenceRoutine;
    private bool isDone_;
    /// <summary>How far the list with the lit object has been scrolled.</summary>
    private Vector2 offset_;

    /// <summary>Called when the last item has gone.</summary>
    public event Action? SequenceCompleted;

    public bool IsShown => sequenceOverlay.Object.IsActive;

    protected override void OnCreated()
    {
        steps = [.. Object.GetComponentsInChildren<FtueSequenceItem>(true)];
        StopSequence();
    }

    protected override void OnDisabled() => StopSequence();

    public void RestartSequence()
    {
        StopSequence();
        sequenceOverlay.Object.SetActive(true);
        _sequenceRoutine = StartRoutine(Run());
    }

    public void StopSequence()
    {
        ComponentExtensions.StopSafely(ref _sequenceRoutine);
        tapOverlayHandler.InitializeStep(new());
        sequenceOverlay.Object.SetActive(false);
        foreach (var step in steps) step.Object.SetActive(false);
    }

    private IEnumerator Run()
    {
        foreach (var step in steps)
        {
            isDone_ = false;
            var lit = LightUp(step);
            yield return Show(step);
            var until = step.WaitTimeSeconds > 0 ? Clock.RealTime + step.WaitTimeSeconds : double.MaxValue;
            yield return Wait.Until(() =>
            {
                // Lists are made anew now and then, and are empty while their popup is closed.
                if (!lit.Exists() && Find(step) != null) lit = LightUp(step);
                KeepInSight(lit);
                return isDone_ || Clock.RealTime >= until;
            });
            yield return step.GetComponent<CanvasGroup>()!.Fade(0, step.AnimationDuration).RealTime();
            step.Object.SetActive(false);
        }
        StopSequence();
        Log.Tell(SequenceCompleted);
    }

    private SceneObject? Find(FtueSequenceItem step) => step.Lights.Length == 0 ? null
        : Object.GetComponentInParent<PopupComponent>()!.Object.Descendants(false).FirstOrDefault(item => item.Name == step.Lights);

    /// <summary>Lights up the object that a step names, and returns it. Returns null when there is none: then any tap will do.</summary>
    private SceneObject? LightUp(FtueSequenceItem step)
    {
        var lit = Find(step);
        if (lit?.GetComponentInParent<ScrollView>() is { } list)
        {
            list.EnsureVisibility(lit, 0);
            offset_ = list.Offset;
        }
        sequenceOverlay.Clear();
        if (lit != null) sequenceOverlay.Add(lit.Frame, margin: 12, radius: 56);
        // Badges stick out.
        foreach (var badge in lit?.GetComponentsInChildren<ReddotNotif>() ?? []) sequenceOverlay.Add(badge.Frame, radius: 56);
        var button = lit?.GetComponent<Button>();
        if (button != null) button.Clicked += () => isDone_ = true;
        tapOverlayHandler.InitializeStep(new()
        {
            Mode = lit != null && step.WaitTimeSeconds == 0 ? FTUEMode.TapOnCutout : FTUEMode.TapAnywhere, CutoutRects = lit == null ? [] : [lit.Frame],
            // A finger that comes down on a button may begin a drag, which doesn't press it.
            OnStepComplete = () => isDone_ |= button == null || Stage.Pointers.TargetAt(button.Frame.WorldBounds.Center) != button.Object,
        });
        return lit;
    }

    /// <summary>Keeps what is lit where it is, and the focus there: the wheel or keys would scroll it out of the light.</summary>
    private void KeepInSight(SceneObject? lit)
    {
        if (!lit.Exists() || lit.GetComponentInParent<ScrollView>() is not { } list) return;
        var isElsewhere = Stage.Pointers.Focus is Control focus && !focus.Object.IsWithin(lit) && focus.Object.IsWithin(list.Object);
        if (isElsewhere) Stage.Pointers.Focus = lit.GetComponentInChildren<Control>();
        if (isElsewhere || list.IsMoving) list.ScrollTo(offset_);
        list.EnsureVisibility(lit, 0);
        offset_ = list.Offset;
    }

    private static Tween Show(FtueSequenceItem step)
    {
        step.Object.SetActive(true);
        var (group, place) = (step.GetComponent<CanvasGroup>()!, step.Frame.AnchoredPosition);
        group.Opacity = 0;
        step.Frame.AnchoredPosition = place + step.Offset;
        step.Frame.MoveAnchored(place, step.AnimationDuration).RealTime().CompleteWhenStopped();
        return group.Fade(1, step.AnimationDuration).RealTime();
    }
}
