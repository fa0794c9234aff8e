/*
 * Tries out the shared view helpers on one page. Starting the page runs the countdown, the numbers
 * and the spinner once and fills two reward cards; the small handlers run single effects again on
 * the bound parts.
 */
namespace Gallery;

/// <summary>Small helpers that views share: spinner, countdown, running numbers, punch and wave.</summary>
internal sealed class HelpersPage : Component
{
    [Bound] private SceneObject Busy = null!;
    [Bound] private SceneObject Heart = null!;
    [Bound] private SceneObject Bell = null!;
    [Bound] private Label Coins = null!;
    [Bound] private TimerPanel Timer = null!;
    [Bound] private GenericRewardIconCard Gold = null!;
    [Bound] private GenericRewardIconCard Die = null!;
    private long coins_ = 950;

    protected override void OnStarted()
    {
        OnCountdown();
        OnCoins();
        Utils.ShowSpinner(Busy);
        Gold.SetReward(new(TokkaraPassReward.RewardType.coins, 2500));
        Die.SetReward(new(TokkaraPassReward.RewardType.dice, "22", 1));
    }

    private void OnBusy() => Utils.ShowSpinner(Busy, 2, 1);
    private void OnPunch() => Utils.PunchScale(Heart);
    private void OnWave() => Utils.AnimateWaveX(Bell, 60);
    /// <summary>
    /// Arguments are evaluated from left to right, so the old value is passed before the sum
    /// changes: first 950 to 2375, then 2375 to 5937.
    /// </summary>
    private void OnCoins() => Utils.ScrollingNumberAction(Coins, coins_, coins_ += coins_ * 3 / 2);
    /// <summary>
    /// Passes itself as the end handler, so the 75 seconds start over whenever they run out.
    /// </summary>
    private void OnCountdown() => Timer.Init(new() { TimerToken = "Ends in %TIME%", EndTimeMs = Utils.SteadyNow() + 75_000, OnTimerEnd = OnCountdown });
}
