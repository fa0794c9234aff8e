namespace Duzu;

/// <summary>
/// Limits how often a popup shows itself: within a session, in all, or in a row before it stays away for a while. The caller stores the numbers that
/// outlive the session.
/// </summary>
public sealed class PopupShowSession
{
    /// <summary>How often the popup has shown itself in this session.</summary>
    public int SessionCount { get; private set; }

    public bool IsFreqLessThanSessionFreq(int configFrequency) => SessionCount < configFrequency;
    public static bool IsSessionFreqLessThanLifeTime(int configFrequencyLife, int lifeTimeCount) => lifeTimeCount < configFrequencyLife;

    /// <summary>Whether the popup has reached neither limit. When one of the two is below 0, there is no limit at all.</summary>
    public bool CanPopupBeShown(int configFrequencyLife, int configFrequencySession, int lifeTimeCount) =>
        configFrequencyLife < 0 || configFrequencySession < 0
            || (IsSessionFreqLessThanLifeTime(configFrequencyLife, lifeTimeCount) && IsFreqLessThanSessionFreq(configFrequencySession));

    /// <returns>How often the popup has been shown in all, to be stored.</returns>
    public int UpdateToCache(int lifeTimeCount)
    {
        SessionCount++;
        return lifeTimeCount + 1;
    }

    /// <summary>Whether the popup may show itself. After some showings it pauses; each call shortens the pause by one.</summary>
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
