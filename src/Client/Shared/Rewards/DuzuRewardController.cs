using System.Collections;

namespace Duzu;

/// <summary>Takes what players have been granted, and shows it to them; it's theirs already.</summary>
public sealed class DuzuRewardController : AbstractController<DuzuRewardController>
{
    private readonly DuzuRewardSequencer _rewardSequencer = new();
    private Routine? showing_;

    /// <summary>Whether the player is still looking at what was granted.</summary>
    public bool IsShowing => showing_ is { IsDone: false };

    /// <param name="rewards">What to show.</param>
    /// <param name="arrival">The money among it, while the purse doesn't show it yet.</param>
    /// <param name="askedAt"><see cref="Match.Here"/>, as the player asked for it: only there a game is covered. All else is seen after it.</param>
    public void TriggerRewardFlow(DuzuRewards rewards, Purse.Arrival? arrival = null, string? askedAt = null)
    {
        (rewards.Arrival, rewards.AskedAt) = (arrival, askedAt);
        // Nobody would see it fly.
        if (Match.HasBegunSince(askedAt)) arrival?.Dispose();
        _rewardSequencer.Enqueue(rewards);
        if (!IsShowing) showing_ = StartRoutine(_rewardSequencer.ProcessNextReward());
    }

    /// <summary>Goes on with what waits behind an offer that has closed: whoever has bought it sees first what was in it.</summary>
    public void GoOnAfter(Action next)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            // It comes just after the offer has gone.
            yield return null;
            yield return Engine.Wait.Until(() => !IsShowing);
            next();
        }
    }

    /// <summary>Tells the game that the player has it. Nothing is shown.</summary>
    public static void ApplyAllRewards(DuzuRewards rewards)
    {
        RewardSteps.Granted.Run(rewards);
        foreach (var others in (rewards.chests ?? []).Select(chest => chest.Content?.Others).OfType<DuzuRewards>()) ApplyAllRewards(others);
    }
}
