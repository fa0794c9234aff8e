using System.Collections;

namespace Duzu;

/// <summary>
/// Counts down to a moment, with a bar and a text. Hidden, it stands still: call <see cref="Init"/> whenever it is shown.
/// </summary>
public sealed class TimerPanel : Component
{
    public sealed class TimerPanelInitParams
    {
        public float Duration;
        /// <summary>The token of its text, which has a place for TIME.</summary>
        public string TimerToken = "";
        /// <summary>Whether the bar empties; otherwise it fills.</summary>
        public bool SliderDecrement = true;
        public Action? OnTimerEnd;
        /// <summary>The moment at which it ends, by <see cref="Utils.SteadyNow"/>.</summary>
        public long EndTimeMs;
    }

    [Bound(Optional = true)] private ProgressBar? timerBar = null;
    [Bound(Optional = true)] private Label? timerText = null;
    [Bound(Optional = true)] private SceneObject? rootPanel = null;
    private TimerPanelInitParams? params_;
    private Routine? timerRoutine;
    private long endTimeSeconds;
    private float totalDuration;

    private long Remaining => Math.Max(0, endTimeSeconds - Utils.SteadyNow() / 1000);

    public void Init(TimerPanelInitParams initParams)
    {
        params_ = initParams;
        endTimeSeconds = initParams.EndTimeMs / 1000;
        totalDuration = endTimeSeconds - Utils.SteadyNow() / 1000;
        rootPanel?.SetActive(true);
        if (IsRunning) Begin();
    }

    // Init may have come before the panel was first shown.
    protected override void OnStarted()
    {
        if (params_ != null && timerRoutine == null) Begin();
    }

    private void Begin()
    {
        timerRoutine?.Stop();
        if (timerBar != null) timerBar.Max = Math.Max(0, totalDuration);
        // The countdown may have ended already, and its callback started the next one.
        if (StartRoutine(Tick()) is { IsDone: false } running) timerRoutine = running;
    }

    private IEnumerator Tick()
    {
        while (true)
        {
            var remaining = Remaining;
            if (timerBar != null) timerBar.Value = params_!.SliderDecrement ? remaining : totalDuration - remaining;
            timerText?.UpdateTokenAndRefresh(params_!.TimerToken, ("TIME", Utils.FormatTwoTime(remaining)));
            if (remaining == 0) break;
            yield return Wait.RealSeconds(1);
        }
        // The callback may start the next countdown; this one mustn't begin again with the panel's first frame.
        var ended = params_!;
        params_ = null;
        rootPanel?.SetActive(false);
        ended.OnTimerEnd?.Invoke();
    }
}
