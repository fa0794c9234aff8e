/*
 * Shows an amount of experience popping up, pausing, then shrinking and fading on its way to a
 * target. The object is pooled: Reset activates it, and the end of the animation deactivates it,
 * which CanReuse reads.
 */
using System.Numerics;

namespace Duzu;

public interface IXpFlyAnimation
{
    void PlayAnimation(long amount, Vector2 target, Action? onComplete, float duration);
}

/// <summary>Experience that flies from where it was earned to the player's seat.</summary>
public sealed class XpFlight : Component, IPoolableObject, IXpFlyAnimation
{
    [Bound] private Label Amount = null!;
    [Bound] private CanvasGroup Group = null!;

    public SceneObject GetSceneObject => Object;
    public bool CanReuse() => !Object.ActiveSelf;

    public void Reset()
    {
        // Must precede the activation, as ending a running sequence hides the object through its
        // OnKill.
        Tweens.Kill(Frame);
        Object.SetActive(true);
        (Frame.Scale, Group.Opacity) = (new(.4f), 1);
    }

    public void PlayAnimation(long amount, Vector2 target, Action? onComplete, float duration)
    {
        Amount.Text = $"+{Utils.GetLocaleNumber(amount)}";
        // Growing and waiting take .2 + .25 = .45 seconds, and the flight gets the rest: 1 second
        // of 1.45. So the duration must exceed .45.
        new Sequence().Append(Frame.Scale(1.15f, .2f).Ease(Ease.OutBack)).Wait(.25f).Append(Frame.Move(target, duration - .45f).Ease(Ease.InQuad))
            .Join(Frame.Scale(.6f, duration - .45f))
            .Join(Group.Fade(.4f, duration - .45f).Ease(Ease.InQuad)).Target(Frame).OnKill(() =>
            {
                Object.SetActive(false);
                onComplete?.Invoke();
            });
    }
}
