namespace Duzu;

/// <summary>How far a number of points leads along the steps of an event.</summary>
public sealed class SingleTrackProgressionState
{
    /// <summary>The last step that is reached, counted from 0; -1 for none.</summary>
    public int completedTier = -1;
    /// <summary>The points that the next step still needs and, as <see cref="Target"/>, all that it takes; both -1 after the last step.</summary>
    public int remainingProgressForCurrentMs = -1, Target = -1;
    public int maxTiers = -1;
    /// <summary>Points beyond the last step that is reached.</summary>
    public int progressInCurrentMS;
    /// <summary>The last step whose reward the player has; -1 for none.</summary>
    public int collected = -1;
    /// <summary>All points.</summary>
    public int progress;

    public int Claimable => completedTier - collected;
    public bool claimedLast => maxTiers == collected + 1;
    public bool HasTiersToComplete => Target >= 0;
    /// <summary>Whether the lobby has still to tell the player of the last step that they have reached.</summary>
    public bool ShowTaskTray => completedTier != DuzuCache.CCompletedTier;
    public void SetTaskTrayShown() => DuzuCache.CCompletedTier = completedTier;
    public float getFractionCompletion => HasTiersToComplete ? ((float)progressInCurrentMS / Target + completedTier + 1) / maxTiers : 1;
}

public sealed class SingleTrackProgressionRewardHandler(CollectionTierData[] tiers)
{
    /// <summary>All points that the player has, as far as the client knows.</summary>
    public int currentProgression { get; private set; }
    /// <summary>The last step whose reward the player has.</summary>
    public int RewardCollected { get; private set; } = -1;

    public void HandleLoginData(TKCollectionEventsModel told) => (currentProgression, RewardCollected) = ((int)told.MilestoneProgress, told.RewardCollected);
    public void SetProgress(int progress) => currentProgression = progress;
    public void SetReward(int index) => RewardCollected = index;
    public void IncrementProgression(int delta) => currentProgression += delta;

    public SingleTrackProgressionState GetCurrentState() => getStateForProgress(currentProgression);

    public SingleTrackProgressionState getStateForProgress(int points)
    {
        if (tiers.Length == 0) return new();
        var state = new SingleTrackProgressionState { maxTiers = tiers.Length, collected = RewardCollected, progress = points, progressInCurrentMS = points };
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
