/*
 * Each time this is enabled, the mascot slides up from below, a pause follows, and then the bubble
 * grows and OnCompelete is called. Each step starts the next one when it is done.
 */
namespace Duzu;

/// <summary>Lets the mascot come up into the lobby and say what to do.</summary>
public sealed class LobbyMascottAnim : Component
{
    private const float Below = 1000, RiseTime = 1, BeforeWord = .5f, WordTime = .7f;

    [Bound] private SceneObject mascott = null!;
    [Bound] private SceneObject chatbubble = null!;

    public Action? OnCompelete { get; set; }

    protected override void OnEnabled()
    {
        // An earlier run leaves the bubble active, so it is hidden again before the mascot rises.
        chatbubble.SetActive(false);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.COMMON);
        mascott.Frame.AnchoredPosition = new(0, -Below);
        mascott.Frame.MoveAnchoredY(0, RiseTime).Ease(Ease.InOutCubic).OnComplete(() => Schedule(Speak, BeforeWord));
    }

    protected override void OnDisabled()
    {
        // During the pause no tween runs and only the scheduled Speak is pending, so both kinds
        // are stopped.
        CancelAll();
        Tweens.Kill(mascott);
        Tweens.Kill(chatbubble);
    }

    private void Speak()
    {
        chatbubble.SetActive(true);
        SoundManager.Instance.PlaySound(SOUNDS.RESULT_SCREEN_LIKE, SOUNDPOOL.COMMON);
        chatbubble.Frame.Scale = new(.2f);
        chatbubble.Frame.Scale(1, WordTime).Ease(Ease.InOutCubic).OnComplete(() => OnCompelete?.Invoke());
    }
}
