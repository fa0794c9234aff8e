namespace Duzu;

/// <summary>How far so many points lead along the steps of an event.</summary>
public sealed class SingleTrackProgressionState
{
    /// <summary>The last step that is reached, counted from 0; -1 for none.</summary>
    public int completedTier = -1;
    /// <summary>Points that the next step takes, and those that are still missing; -1 after the last.</summary>
    public int Target = -1, remainingProgressForCurrentMs = -1;
    /// <summary>Points beyond the last step that is reached.</summary>
    public int progressInCurrentMS;
    public int maxTiers;
    /// <summary>Steps whose reward the player has.</summary>
    public int collected;

    public int Claimable => completedTier + 1 - collected;
    public bool HasTiersToComplete => Target >= 0;
    public float getFractionCompletion => HasTiersToComplete ? ((float)progressInCurrentMS / Target + completedTier + 1) / maxTiers : 1;
}

public sealed class SingleTrackProgressionRewardHandler(CollectionTierData[] tiers)
{
    public int currentProgression { get; set; }
    public int RewardCollected { get; set; }

    public SingleTrackProgressionState GetCurrentState() => getStateForProgress(currentProgression);

    public SingleTrackProgressionState getStateForProgress(int points)
    {
        var state = new SingleTrackProgressionState { maxTiers = tiers.Length, collected = RewardCollected, progressInCurrentMS = points };
        foreach (var tier in tiers)
        {
            if (state.progressInCurrentMS < tier.tasksPointsRequired)
            {
                (state.Target, state.remainingProgressForCurrentMs) = (tier.tasksPointsRequired, tier.tasksPointsRequired - state.progressInCurrentMS);
                break;
            }
            state.progressInCurrentMS -= tier.tasksPointsRequired;
            state.completedTier++;
        }
        return state;
    }
}
