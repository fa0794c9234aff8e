using Vantor;

namespace Duzu;

// What popups show besides themselves: previews of things that stand outside the screen, and confetti.
public partial class PopupPool
{
    private const float CompletesAfter = 2;

    [Bound(Optional = true)] public SceneObject? uiconfetti_down_up, uiconfetti_left_right, uiconfetti_left_right_small;

    public void ShowUIConfetti(ShowConfettiOptions? options = null)
    {
        options ??= new();
        var template = options.ConfettiObject ?? options.Direction switch
        {
            ConfettiDirection.BOTTOM_UP => uiconfetti_down_up,
            ConfettiDirection.CORNERS => uiconfetti_left_right,
            _ => uiconfetti_left_right_small,
        };
        if (template?.Copy(options.InstantiateParent ?? Object) is { } confetti)
        {
            if (options.Scale is { } scale) confetti.Frame.Scale = scale;
            if (options.Position is { } position) confetti.Frame.LocalPosition = position;
            confetti.SetActive(true);
            // Not a motion: those end with the game, and the confetti would stay for good.
            Schedule(confetti.Destroy, options.DestroyAfterSeconds);
        }
        if (options.PlaySound) SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.GAME);
        if (options.CompleteCallback is { } done) Tween.Call(CompletesAfter, done).RealTime().Target(this);
    }
}
