namespace Duzu;

/// <summary>The small torch at the player's own seat.</summary>
public sealed class StreakEventGameUI
{
    private const float FlightTime = .6f, FlightScale = 5;

    private StreakEventPlayerUI? own_;

    public void Show(Game game, int points)
    {
        Hide();
        if (ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(game.MyIndex) is not { } seat) return;
        own_ = Views.Create("Board/StreakBadge", seat.ProfilePicComponent.Object).GetComponent<StreakEventPlayerUI>()!;
        own_.Init(points);
    }

    public void Hide()
    {
        if (own_.Exists()) own_!.Object.Destroy();
        own_ = null;
    }

    /// <summary>Lets the own flame grow and fly into the middle; null when there is none.</summary>
    public Tween? AnimateSelfStreak() => own_.Exists() ? own_!.AnimateStreak(FlightTime, FlightScale) : null;
}

/// <summary>A torch with the points of the streak.</summary>
public sealed class StreakEventPlayerUI : Component
{
    [Bound] private StreakFire fire = null!;

    public void Init(int points) => fire.Init(points);

    public Tween AnimateStreak(float seconds, float scale)
    {
        Object.SetParent(ActionController.Instance.componentHolder_!.WorldCanvas, true);
        Frame.Move(default, seconds).Ease(Ease.Linear);
        return Frame.Scale(Frame.Scale.X * scale, seconds).Ease(Ease.Linear);
    }
}
