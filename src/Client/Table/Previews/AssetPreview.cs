using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>
/// A die on its turntable. It spins slowly until the game has been left untouched for a while. A drag spins it freely, until it comes to rest.
/// </summary>
public sealed class AssetPreview : Component, IDraggable
{
    /// <summary>Radians a second about each axis, degrees for a unit of a drag, and what a drag's spin loses in a second.</summary>
    private const float initialRotationSpeed = .8f, rotationSpeed = .45f, angularDrag = .4f;
    private const float Still = 25, Slowing = 2;

    [Bound] public Dice Dice = null!;
    /// <summary>How the die spins: degrees a second about each axis.</summary>
    private Vector3 spin_;
    private Routine? spinning_;

    /// <summary>Called when the player has taken hold of the die.</summary>
    public event Action? Taken;

    public void StartRotation() => Spin(new Vector3(-initialRotationSpeed, -initialRotationSpeed, 0) * (180 / MathF.PI), 0);

    public void StopRotation() => spinning_?.Stop();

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

    public void OnDragEnd(Touch touch) => Spin(spin_, angularDrag);

    private void Spin(Vector3 speed, float drag)
    {
        StopRotation();
        spin_ = speed;
        spinning_ = StartRoutine(drag > 0 ? TurnOut(drag) : Turn());
    }

    private IEnumerator Turn()
    {
        for (var time = 0f; ; time += Clock.Delta)
        {
            var pace = (ItemPreviewComponent.Patience - Math.Min(time, (float)Stage.Untouched)) / Slowing;
            if (pace > 0) Dice.Turn(spin_ * Math.Min(1, pace) * Clock.Delta);
            yield return null;
        }
    }

    private IEnumerator TurnOut(float drag)
    {
        while (spin_.Length() > Still)
        {
            Dice.Turn(spin_ * Clock.Delta);
            spin_ *= MathF.Pow(1 - drag, Clock.Delta);
            yield return null;
        }
    }
}
