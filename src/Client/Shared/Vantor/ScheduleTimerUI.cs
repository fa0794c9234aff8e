namespace Duzu;

/// <summary>A countdown to an event's end or, before it runs, to its beginning.</summary>
public sealed class ScheduleTimerUI : Component
{
    [Bound] private Label eventTimer = null!;

    private ScheduleEventData? schedule_;
    private Action? closeAction_;
    private bool ShouldShowToken;

    /// <param name="schedule">Null hides it.</param>
    /// <param name="closeAction">Called when the event is over.</param>
    /// <param name="shouldShowToken">Whether the text also names what the time runs to: the event's end, or its beginning.</param>
    public void UpdateSchedule(ScheduleEventData? schedule, Action? closeAction = null, bool shouldShowToken = true)
    {
        (schedule_, closeAction_, ShouldShowToken) = (schedule, closeAction, shouldShowToken);
        Object.SetActive(schedule != null);
        if (schedule != null) ShowTime();
    }

    protected override void OnEnabled() => Schedule(ShowTime, 1, 1);
    protected override void OnDisabled() => CancelAll();

    private void ShowTime()
    {
        if (schedule_ == null) return;
        var state = schedule_.GetState();
        if (state is EventScheduleState.STARTED or EventScheduleState.PROMOTION && !ShouldShowToken)
            eventTimer.UpdateTextAndRefresh(LobbyCard.TimeText(schedule_.GetSecondsLeft()));
        else if (state is EventScheduleState.STARTED or EventScheduleState.PROMOTION)
            eventTimer.UpdateTokenAndRefresh(state == EventScheduleState.STARTED ? "END_TIMER_TOKEN" : "START_TIMER_TOKEN",
                ("NUM", LobbyCard.TimeText(schedule_.GetSecondsLeft())));
        else
        {
            eventTimer.Text = "";
            closeAction_?.Invoke();
        }
    }
}
