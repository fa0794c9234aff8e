namespace Duzu;

/// <summary>The clock of a Rush game. It warns twice, and ends with the announcement of the last move.</summary>
public sealed class Timer : Component
{
    private const long Grace = 500, ShakeLength = 10_000;

    [Bound] private Label TimerText = null!;
    [Bound] private Label FinalMoveText = null!;
    /// <summary>The time and the clock beside it, which shake and flash.</summary>
    [Bound] private Animator TimerClock = null!;

    private long gameTime, firstCritical, secondCritical;
    private double then;
    private bool isTimerShake_, isGenericTimer, isSecondTimer, isInitialized_, isTimer_;

    public long timerTimeLeft { get; private set; }

    /// <summary>The present time: a game on this device stands still while the machine sleeps; servers don't wait.</summary>
    private static double Now => GameController.Instance.IsOffline() ? Clock.Time : Clock.RealTime;

    /// <param name="gameTime">Milliseconds left.</param>
    /// <param name="criticalone">Milliseconds left at the first warning.</param>
    /// <param name="criticaltwo">Milliseconds left at the last warning.</param>
    /// <param name="startGame">Whether the clock starts anew; otherwise one that runs goes on.</param>
    public void StartTimer(long gameTime, long criticalone, long criticaltwo, bool startGame)
    {
        if (isInitialized_ && !startGame) return;
        (isInitialized_, isTimer_) = (true, true);
        this.gameTime = timerTimeLeft = gameTime;
        then = Now;
        (firstCritical, secondCritical) = (criticalone + Grace, criticaltwo + Grace);
        isTimerShake_ = isGenericTimer = isSecondTimer = false;
        TimerClock.Object.SetActive(true);
        FinalMoveText.Object.SetActive(false);
        TimerClock.Play("ClockText");
    }

    protected override void OnFrame()
    {
        if (!isTimer_) return;
        var left = timerTimeLeft = Math.Max(0, gameTime - (long)((Now - then) * 1000));
        TimerText.Text = $"{left / 1000 % 3600 / 60:00}:{left / 1000 % 60:00}";
        if (left >= secondCritical && left <= firstCritical)
        {
            if (left > firstCritical - ShakeLength) Once(ref isTimerShake_, "Timer Colock", SOUNDS.RUSH_TIMER_SHAKE);
            else Once(ref isSecondTimer, "ColorSwap", "");
        }
        else if (left <= secondCritical) Once(ref isGenericTimer, "ColorFadeIn&Out", SOUNDS.RUSH_TIMER_LAST_10_SECONDS);
        if (left > 0) return;
        TimerClock.Object.SetActive(false);
        FinalMoveText.Object.SetActive(true);
        isInitialized_ = isTimer_ = false;
        SoundManager.Instance.StopPlayingOneShot();
    }

    private void Once(ref bool done, string state, string sound)
    {
        if (done) return;
        done = true;
        TimerClock.Play(state);
        if (sound.Length > 0) SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
    }

    public void EnableTimer() => Object.SetActive(true);
    public void DisableTimer() => Object.SetActive(false);
}
