using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Shows over the board what the player has just won for a live event.</summary>
public sealed class GameGratification : Component
{
    /// <summary>The last move is seen first.</summary>
    private const float AnimationDelay = 1.3f, AnimationDuration = 1.667f, Fading = .3f;

    [Bound] private Picture Icon = null!;
    [Bound] private Label Value = null!;

    /// <param name="art">"Art/puzzle-token".</param>
    /// <param name="value">Beside it: "+2".</param>
    public static void Show(string art, string value, ToasterPriority priority) => GameToasterQueueManager.Instance.Enqueue(priority, () => Play(art, value));

    private static IEnumerator Play(string art, string value)
    {
        yield return Wait.Seconds(AnimationDelay);
        if (ActionController.Instance.componentHolder_?.WorldCanvas is not { IsDestroyed: false } table) yield break;
        var toast = Views.Create("Board/GameGratification", table).GetComponent<GameGratification>()!;
        (toast.Icon.Art, toast.Value.Text) = (art, value);
        SoundManager.Instance.PlaySound(SOUNDS.ACHIEVEMENT_BADGE_1, SOUNDPOOL.COMMON);
        toast.Frame.Scale = Vector2.Zero;
        toast.Frame.Scale(1, Fading).Ease(Ease.OutBack);
        yield return Wait.Seconds(AnimationDuration - Fading);
        if (!toast.Exists()) yield break;
        yield return toast.Frame.Scale(0, Fading).Ease(Ease.InBack);
        if (toast.Exists()) toast.Object.Destroy();
    }
}
