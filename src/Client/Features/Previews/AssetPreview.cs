using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A die on its turntable. It sways; a drag spins it in the air, and after a while it comes to rest.</summary>
public sealed class AssetPreview : Component, IDraggable
{
    /// <summary>Degrees a unit, and what is left of the speed after a second.</summary>
    private const float rotationSpeed = .45f, angularDrag = .12f, Still = 25;

    [Bound] public Dice Dice = null!;
    [Bound] private Animator Sway = null!;
    private Vector3 spin_;

    /// <summary>The player has taken it, and let it go.</summary>
    public event Action? Taken, Rested;

    public void StartRotation() => Sway.Play("Sway");

    public void StopRotation()
    {
        StopAllRoutines();
        spin_ = default;
        Sway.Play("Still");
    }

    // Sideways leads to the next thing.
    public bool AcceptsDrag(Vector2 direction) => Math.Abs(direction.Y) > Math.Abs(direction.X);

    public void OnDragBegin(Touch touch)
    {
        StopRotation();
        Taken?.Invoke();
    }

    public void OnDrag(Touch touch)
    {
        var by = new Vector3(touch.Delta.Y, -touch.Delta.X, 0) * rotationSpeed;
        Dice.Turn(by);
        if (Clock.Delta > 0) spin_ = by / Clock.Delta;
    }

    public void OnDragEnd(Touch touch) => StartRoutine(SpinDown());

    private IEnumerator SpinDown()
    {
        while (spin_.Length() > Still)
        {
            Dice.Turn(spin_ * Clock.Delta);
            spin_ *= MathF.Pow(angularDrag, Clock.Delta);
            yield return null;
        }
        Rested?.Invoke();
    }
}
