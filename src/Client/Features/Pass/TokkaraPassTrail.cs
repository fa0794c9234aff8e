namespace Duzu;

/// <summary>Shows season points that a move has earned, at the player's seat.</summary>
public sealed class TokkaraPassTrail : Component
{
    private const float Time = 2;

    [Bound] private Label Points = null!;

    public void Init(int count) => Points.Text = $"+{count}";

    public void AnimateGameSceneTrail(Frame seat)
    {
        Frame.Position = seat.Position;
        Schedule(Object.Destroy, Time);
    }
}

/// <summary>Shows the season points of a move, after the move itself has been seen.</summary>
public sealed class ActionShowPassTrail : BoardAction
{
    private int points_;

    public static ActionShowPassTrail Create(int points) => new() { points_ = points };
    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (Seat(MyIndex) is { } seat)
        {
            var trail = Views.Create<TokkaraPassTrail>("Board/PassTrail", PersistentComponent!.WorldCanvas);
            trail.Init(points_);
            trail.AnimateGameSceneTrail(seat.ProfilePicComponent.Frame);
            // During autoplay, the button that ends it lies on the seat.
            if (seat.GetAutoBot().isAutoBot) trail.Frame.Y += seat.Frame.Height;
        }
        OnComplete();
    }
}
