namespace Duzu;

/// <summary>A clock with the time that is left, hidden when that is over.</summary>
public sealed class TimerDurationView : Component
{
    [Bound] private Label rentDurationText = null!;
    private long end_;

    /// <summary>Starts the clock. Below a second there is nothing to show.</summary>
    public void Init(long timeLeftInMsSeconds)
    {
        ResetLayer();
        if (timeLeftInMsSeconds < 1000) return;
        end_ = Utils.SecondsNow() + timeLeftInMsSeconds / 1000;
        Object.SetActive(true);
        Schedule(Tick, 1, 1);
        Tick();
    }

    private void Tick()
    {
        var left = end_ - Utils.SecondsNow();
        if (left > 0) rentDurationText.Text = Utils.FormatTwoTime(left, true);
        else ResetLayer();
    }

    public void ResetLayer()
    {
        CancelAll();
        Object.SetActive(false);
    }
}
