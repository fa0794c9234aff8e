using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A die on its turntable. Now and then it's thrown and shows what it does on a six; a drag spins it in the air.</summary>
public sealed class DiceAssetGamePreview : Component, IItemPreview, IDraggable
{
    private const float LogoTime = .8f, RollTime = 1.2f, SixTime = 5;
    /// <summary>Degrees a unit, and what is left of the speed after a second.</summary>
    private const float DragSpin = .45f, SpinLeft = .12f, Still = 25;

    [Bound] private Dice upgradeAnimationDice = null!;
    [Bound] private Animator Sway = null!;
    private Routine? show_;
    private Vector3 spin_;

    public void Play(string assetId, int level)
    {
        upgradeAnimationDice.onDiceClickAction = () => Play(assetId, level);
        upgradeAnimationDice.SetSkin(assetId, level);
        upgradeAnimationDice.IsHeard = true;
        Restart();
    }

    private void Restart()
    {
        spin_ = default;
        show_?.Stop();
        show_ = StartRoutine(showDiceRollAnimation());
    }

    private IEnumerator showDiceRollAnimation()
    {
        while (true)
        {
            upgradeAnimationDice.DiceValue = 0;
            upgradeAnimationDice.Reset();
            upgradeAnimationDice.ShowDiceValue(0, true);
            Sway.Play("Sway");
            yield return Wait.Seconds(LogoTime);
            Sway.Play("Still");
            upgradeAnimationDice.TryRolling(false, upgradeAnimationDice.IsHeard);
            yield return Wait.Seconds(RollTime);
            upgradeAnimationDice.DiceValue = 6;
            yield return Wait.Seconds(SixTime);
            upgradeAnimationDice.IsHeard = false;
        }
    }

    // Sideways leads to the next thing.
    public bool AcceptsDrag(Vector2 direction) => Math.Abs(direction.Y) > Math.Abs(direction.X);

    public void OnDragBegin(Touch touch)
    {
        show_?.Stop();
        upgradeAnimationDice.Reset();
        Sway.Play("Still");
    }

    public void OnDrag(Touch touch) => Turn(new Vector3(touch.Delta.Y, -touch.Delta.X, 0) * DragSpin);

    private void Turn(Vector3 by)
    {
        upgradeAnimationDice.Turn(by);
        if (Clock.Delta > 0) spin_ = by / Clock.Delta;
    }

    public void OnDragEnd(Touch touch) => StartRoutine(SpinDown());

    private IEnumerator SpinDown()
    {
        while (spin_.Length() > Still)
        {
            upgradeAnimationDice.Turn(spin_ * Clock.Delta);
            spin_ *= MathF.Pow(SpinLeft, Clock.Delta);
            yield return null;
        }
        Restart();
    }
}
