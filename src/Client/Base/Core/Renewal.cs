namespace Duzu;

/// <summary>
/// Asks the server again when something that it has told of, such as an offer, is over. While nothing new comes, the pauses between the questions grow longer.
/// </summary>
public sealed class Renewal
{
    /// <summary>
    /// Seconds between two checks whether the old offer is over, and the first and the longest pause between two questions. Devices check at different
    /// moments, so that they don't all ask at once.
    /// </summary>
    private const float Beat = 5, FirstPause = 5, LongestPause = 600;

    private readonly Func<bool> isOver_;
    private readonly Func<Task> ask_;
    private float pause_ = FirstPause;
    /// <summary>When the server is asked next, by a clock that nobody sets back.</summary>
    private double askAt_;
    private Task asking_ = Task.CompletedTask;

    /// <param name="owner">The renewal lasts as long as this component.</param>
    public Renewal(Component owner, Func<bool> isOver, Func<Task> ask)
    {
        (isOver_, ask_) = (isOver, ask);
        owner.Schedule(Look, 1, Beat);
    }

    private void Look()
    {
        if (!isOver_())
        {
            // The server has told of something else, whose end is noticed at once.
            (pause_, askAt_) = (FirstPause, 0);
            return;
        }
        if (!asking_.IsCompleted || Clock.RealTime < askAt_ || NetworkController.Instance.IsUserOffline()) return;
        (askAt_, pause_) = (Clock.RealTime + pause_, Math.Min(2 * pause_, LongestPause));
        Log.Watch(asking_ = ask_());
    }
}
