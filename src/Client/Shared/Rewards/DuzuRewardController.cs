using System.Collections;

namespace Duzu;

/// <summary>Shows players what they have been granted, which is theirs already.</summary>
public sealed class DuzuRewardController : AbstractController<DuzuRewardController>
{
    private readonly DuzuRewardSequencer _rewardSequencer = new();
    private Routine? showing_;

    /// <summary>Whether the player is still looking at what was granted.</summary>
    public bool IsShowing => showing_ is { IsDone: false };

    /// <param name="rewards">What to show.</param>
    /// <param name="arrival">The money among it, while the purse doesn't show it yet.</param>
    /// <param name="askedAt">What <see cref="Match.Here"/> was when the player asked for it. In any other game the rewards wait for the lobby.</param>
    public void TriggerRewardFlow(DuzuRewards rewards, Purse.Arrival? arrival = null, string? askedAt = null)
    {
        (rewards.Arrival, rewards.AskedAt) = (arrival, askedAt);
        // Nobody would see it fly.
        if (Match.HasBegunSince(askedAt)) arrival?.Dispose();
        _rewardSequencer.Enqueue(rewards);
        if (!IsShowing) showing_ = StartRoutine(_rewardSequencer.ProcessNextReward());
    }

    /// <summary>Calls something after an offer has closed, and after the player has seen what they have bought there.</summary>
    public void GoOnAfter(Action next)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            // What was bought is shown just after the offer has gone.
            yield return null;
            yield return Engine.Wait.Until(() => !IsShowing);
            next();
        }
    }

    /// <summary>Tells all features what the player has been granted. Nothing is shown.</summary>
    public static void ApplyAllRewards(DuzuRewards rewards)
    {
        RewardSteps.Granted.Run(rewards);
        foreach (var others in (rewards.chests ?? []).Select(chest => chest.Content?.Others).OfType<DuzuRewards>()) ApplyAllRewards(others);
    }
}
