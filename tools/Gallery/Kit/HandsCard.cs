/*
 * A sound board and a draggable thing, independent of each other. HandsCard copies one template
 * cell per sound and plays everything through the "Kit" group, which is what lets a single slider
 * set the loudness of all of it.
 */
using System.Numerics;

namespace Gallery;

/// <summary>Something to hear and something to drag.</summary>
internal sealed class HandsCard : Component
{
    [Bound] private SceneObject sounds_ = null!, sound_ = null!;
    [Bound] private Toggle music_ = null!;
    [Bound] private Slider loudness_ = null!;

    protected override void OnStarted()
    {
        foreach (var name in new[] { "dice_roll", "Duzu_NewLevelUp", "game_win" })
        {
            var cell = sound_.Copy(sounds_);
            var wave = cell.GetComponentInChildren<SoundWave>(true)!;
            wave.Sound = SoundRecipe.Load("Sounds/" + name)!;
            cell.GetComponent<Button>()!.Clicked += () => wave.Voice = Stage.Sound.Play(wave.Sound, name, "Kit");
            cell.SetActive(true);
        }
        music_.Changed += on =>
        {
            // The channel name given here is the one that StopChannel uses below, so the two must
            // stay equal.
            if (on) Stage.Sound.Play(SoundRecipe.Load("Sounds/background_music")!, "Music", "Kit", loop: true);
            else Stage.Sound.StopChannel("Music");
        };
        // The lowest position of the slider jumps to -80 instead of passing on its own value.
        loudness_.Changed += decibels => Stage.Sound.Mixer.Group("Kit").Decibels = decibels <= loudness_.Min ? -80 : decibels;
    }

    protected override void OnDisabled() => Stage.Sound.StopAll();
}

/// <summary>Follows the finger, and goes back to its place when it's let go.</summary>
internal sealed class Dragged : Component, IDraggable
{
    public void OnDragBegin(Touch touch)
    {
        // Stops a return that is still running, which would otherwise pull against the finger.
        Tweens.Kill(Frame);
        Frame.Scale(1.15f, .1f);
    }

    public void OnDrag(Touch touch) => Frame.Position += touch.Delta;

    public void OnDragEnd(Touch touch)
    {
        Frame.Scale(1, .2f);
        // The resting place is anchored zero, not the spot where the drag began.
        Frame.MoveAnchored(Vector2.Zero, .6f).Ease(Ease.OutElastic);
    }
}
