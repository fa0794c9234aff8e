using System.Collections;

namespace Duzu;

/// <summary>Shows players what they have been granted; it's theirs already. One grant waits until the one before has been seen.</summary>
public sealed class DuzuRewardController : AbstractController<DuzuRewardController>
{
    private readonly Queue<DuzuRewards> waiting_ = [];
    private Routine? showing_;

    /// <param name="rewards">What to show.</param>
    /// <param name="arrival">The money among it, while the purse doesn't show it yet.</param>
    public void TriggerRewardFlow(DuzuRewards rewards, Purse.Arrival? arrival = null)
    {
        rewards.Arrival = arrival;
        waiting_.Enqueue(rewards);
        if (showing_ is not { IsDone: false }) showing_ = StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        while (waiting_.TryDequeue(out var rewards))
        {
            yield return rewards.ShownBy?.Invoke(rewards);
            yield return RewardSteps.Shown.Run(rewards);
            // What nobody let fly is there all the same.
            rewards.Arrival?.Dispose();
        }
    }
}
