using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A die on its turntable. Now and then it's thrown and shows what it does on a six; a drag spins it in the air.</summary>
public sealed class DiceAssetGamePreview : Component, IItemPreview, IDraggable
{
    private const float RestTime = 2.6f, TumbleTime = .5f, LookTime = 2.6f;
    /// <summary>Degrees a unit, and what is left of the speed after a second.</summary>
    private const float DragSpin = .45f, SpinLeft = .12f, Still = 25;

    [Bound] private Dice Die = null!;
    [Bound] private Animator Sway = null!;
    private Routine? show_;
    private Vector3 spin_;

    public void Play(string assetId, int level)
    {
        Die.onDiceClickAction = () => Play(assetId, level);
        Die.SetSkin(assetId, level);
        Die.IsHeard = true;
        Restart(.5f);
    }

    private void Restart(float rest)
    {
        spin_ = default;
        show_?.Stop();
        show_ = StartRoutine(Show(rest));
    }

    private IEnumerator Show(float rest)
    {
        while (true)
        {
            Die.DiceValue = 0;
            Die.Reset();
            Die.ShowDiceValue(0, true);
            Sway.Play("Sway");
            yield return Wait.Seconds(rest);
            Sway.Play("Still");
            Die.TryRolling(false, Die.IsHeard);
            yield return Wait.Seconds(TumbleTime);
            Die.DiceValue = 6;
            yield return Wait.Until(() => !Die.isRolling_);
            yield return Wait.Seconds(LookTime);
            Die.IsHeard = false;
            rest = RestTime;
        }
    }

    // Sideways leads to the next thing.
    public bool AcceptsDrag(Vector2 direction) => Math.Abs(direction.Y) > Math.Abs(direction.X);

    public void OnDragBegin(Touch touch)
    {
        show_?.Stop();
        Die.Reset();
        Sway.Play("Still");
    }

    public void OnDrag(Touch touch) => Turn(new Vector3(touch.Delta.Y, -touch.Delta.X, 0) * DragSpin);

    private void Turn(Vector3 by)
    {
        Die.Turn(by);
        if (Clock.Delta > 0) spin_ = by / Clock.Delta;
    }

    public void OnDragEnd(Touch touch) => StartRoutine(SpinDown());

    private IEnumerator SpinDown()
    {
        while (spin_.Length() > Still)
        {
            Die.Turn(spin_ * Clock.Delta);
            spin_ *= MathF.Pow(SpinLeft, Clock.Delta);
            yield return null;
        }
        Restart(1);
    }
}
