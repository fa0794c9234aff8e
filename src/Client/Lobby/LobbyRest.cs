namespace Duzu;

/// <summary>What moves by itself stops when nobody has been there for a while, and nothing has to be drawn; a touch wakes it.</summary>
public sealed class LobbyRest : Component
{
    private const double RestsAfter = 60;

    private Animator[] resting_ = [];
    private double awakeUntil_;

    protected override void OnEnabled() => Wake();
    protected override void OnDisabled() => Wake();

    protected override void OnFocused(bool focused)
    {
        if (focused) Wake();
    }

    protected override void OnFrame()
    {
        if (Stage.Pointers.Touches.Count > 0) Wake();
        else if (resting_.Length == 0 && Clock.RealTime > awakeUntil_)
        {
            resting_ = [.. Object.GetComponentsInChildren<Animator>().Where(animator => animator.IsPlaying)];
            SetSpeed(0);
        }
    }

    private void Wake()
    {
        awakeUntil_ = Clock.RealTime + RestsAfter;
        SetSpeed(1);
        resting_ = [];
    }

    private void SetSpeed(float speed)
    {
        foreach (var animator in resting_) animator.Speed = speed;
    }
}
