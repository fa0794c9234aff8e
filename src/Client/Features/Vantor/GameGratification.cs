/*
 * Queues a short toast over the board for a prize of a live event. Init only chooses the looks and
 * hands the toaster queue a function. Play is the coroutine which that function starts: it grows,
 * holds, shrinks and destroys one toast.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

public enum GameGratificationType { CO_OP_CURRENCY = 0, PUZZLE_TOKEN = 1 }

/// <summary>How such a prize shows.</summary>
/// <param name="AnimationDelay">The last move is seen first.</param>
internal sealed record GratificationData(ToasterPriority Priority, float AnimationDelay, SKColor GlowColor);

/// <summary>Shows over the board what the player has just won for a live event.</summary>
public sealed class GameGratification : Component
{
    private const float AnimationDuration = 1.667f, Fading = .3f;

    private static readonly GratificationData coOp_ = new(ToasterPriority.CO_OP_CURRENCY, .5f, new(0, 230, 255)), puzzle_ = new(ToasterPriority.PUZZLE_TOKEN, 1.3f, new(173, 105, 250));

    [Bound] private Picture Glow = null!, Icon = null!;
    [Bound] private Label Value = null!;

    /// <param name="type">What it is.</param>
    /// <param name="art">"Art/puzzle-token".</param>
    /// <param name="customValue">Beside it: "+2".</param>
    public static void Init(GameGratificationType type, string art, string customValue)
    {
        // Whatever isn't a puzzle token gets the looks of the co-op currency.
        var data = type == GameGratificationType.PUZZLE_TOKEN ? puzzle_ : coOp_;
        GameToasterQueueManager.Instance.Enqueue(data.Priority, () => Play(data, art, customValue));
    }

    private static IEnumerator Play(GratificationData data, string art, string value)
    {
        yield return Wait.Seconds(data.AnimationDelay);
        // Looked up only after the delay, since the board may have gone meanwhile; without it no
        // toast is made.
        if (ActionController.Instance.componentHolder_?.WorldCanvas is not { IsDestroyed: false } table) yield break;
        var toast = Views.Create("Board/GameGratification", table).GetComponent<GameGratification>()!;
        (toast.Glow.Color, toast.Icon.Art, toast.Value.Text) = (data.GlowColor, art, value);
        SoundManager.Instance.PlaySound(SOUNDS.ACHIEVEMENT_BADGE_1, SOUNDPOOL.COMMON);
        toast.Frame.Scale = Vector2.Zero;
        toast.Frame.Scale(1, Fading).Ease(Ease.OutBack);
        // Growing counts in this wait: 1.667 - .3 = 1.367 s, then .3 s of shrinking, 1.667 s in
        // all.
        yield return Wait.Seconds(AnimationDuration - Fading);
        // The toast may have been destroyed during the wait.
        if (!toast.Exists()) yield break;
        yield return toast.Frame.Scale(0, Fading).Ease(Ease.InBack);
        if (toast.Exists()) toast.Object.Destroy();
    }
}
