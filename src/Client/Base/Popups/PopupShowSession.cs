namespace Duzu;

/// <summary>
/// Counts how often a popup may show itself: so often since the game began, in all, or so often in a row before it stays away for a while. Whoever shows it
/// remembers the numbers that outlive the game.
/// </summary>
public sealed class PopupShowSession
{
    /// <summary>How often it has shown itself since the game began.</summary>
    public int SessionCount { get; private set; }

    public bool IsFreqLessThanSessionFreq(int configFrequency) => SessionCount < configFrequency;
    public static bool IsSessionFreqLessThanLifeTime(int configFrequencyLife, int lifeTimeCount) => lifeTimeCount < configFrequencyLife;

    /// <summary>Limits below 0 are none.</summary>
    public bool CanPopupBeShown(int configFrequencyLife, int configFrequencySession, int lifeTimeCount) =>
        configFrequencyLife < 0 || configFrequencySession < 0
            || (IsSessionFreqLessThanLifeTime(configFrequencyLife, lifeTimeCount) && IsFreqLessThanSessionFreq(configFrequencySession));

    /// <returns>What is to be remembered as shown in all.</returns>
    public int UpdateToCache(int lifeTimeCount)
    {
        SessionCount++;
        return lifeTimeCount + 1;
    }

    /// <summary>Whether the popup may show itself, with pauses. Each question counts as an opportunity: a pause is over after so many.</summary>
    public static bool CanPopupBeShownWithCooldown(int configFrequencyLife, int configFrequencySession, int configCooldownFrequency, int lifeTimeCount,
        int shownCountInWindow, Action<int> setShownCountInWindow, int cooldownRemainingTriggerCount, Action<int> setCooldownRemainingTriggerCount)
    {
        if (configFrequencyLife >= 0 && !IsSessionFreqLessThanLifeTime(configFrequencyLife, lifeTimeCount)) return false;
        if (configFrequencySession <= 0) return configFrequencySession < 0;
        if (configCooldownFrequency >= 1 && cooldownRemainingTriggerCount >= 1)
        {
            setCooldownRemainingTriggerCount(cooldownRemainingTriggerCount - 1);
            return false;
        }
        if (shownCountInWindow < configFrequencySession) return true;
        setShownCountInWindow(0);
        if (configCooldownFrequency >= 1) setCooldownRemainingTriggerCount(configCooldownFrequency);
        return false;
    }

    public void UpdateToCacheWithCooldown(int lifeTimeCount, Action<int> setLifeTimeCount, int configFrequencySession, int configCooldownFrequency,
        int shownCountInWindow, Action<int> setShownCountInWindow, Action<int> setCooldownRemainingTriggerCount)
    {
        setLifeTimeCount(UpdateToCache(lifeTimeCount));
        if (configFrequencySession < 1) return;
        var isFull = Math.Max(0, shownCountInWindow) + 1 >= configFrequencySession;
        setShownCountInWindow(isFull ? 0 : Math.Max(0, shownCountInWindow) + 1);
        if (isFull) setCooldownRemainingTriggerCount(Math.Max(0, configCooldownFrequency));
    }
}
