/*
 * Keeps the player's current mini event and answers questions about its phase, next reward and
 * boost. The login steps at the end hand a freshly read MiniEventsData to SetMiniEventData, which
 * replaces the old object, and OnTaskProgress then changes that object in place. Both ways raise
 * Changed, after which the question methods compute their answers anew from MiniEventsData.
 */
using Engine;

namespace Duzu;

/// <summary>The mini event that the player is in. As yet it keeps it; its popups are still to come.</summary>
public sealed class MiniEventController : AbstractController<MiniEventController>, IEventMultiplierHandler
{
    private const int UnlockLevel = 4;
    private const string Name = "miniEvent";

    /// <summary>
    /// Null until the first event arrives; a later event replaces the whole object, so a kept
    /// reference goes stale.
    /// </summary>
    public MiniEventsData? MiniEventsData { get; private set; }
    /// <summary>Of the last event, by kind: "cash", "coins" and "chest".</summary>
    public Dictionary<string, int> rewardData { get; } = [];

    /// <summary>Another event, or other points.</summary>
    public event Action? Changed;

    /// <summary>
    /// Without a user the level is null and the comparison false, so nobody is eligible before
    /// there is a user.
    /// </summary>
    public bool IsFeatureEligible() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_MINI_EVENTS) > 0 && UserController.GetCurrentUser()?.Level >= UnlockLevel;
    public bool IsMiniEventRunning() => MiniEventsData?.state == MiniEventsData.MiniEventsState.Started;
    public bool IsMiniEventInPromo() => MiniEventsData?.state == MiniEventsData.MiniEventsState.Promotion;
    public bool IsMiniEventFinalRewardCollected() => MiniEventsData is { isChestCollected: true, state: MiniEventsData.MiniEventsState.Ended };
    public bool IsMiniEventsUnlocked() => MiniEventsData is { isUnlocked: true } or { isAutoUnlock: true };
    public bool CanShowPromo() => IsMiniEventInPromo() || IsMiniEventRunning() && !IsMiniEventsUnlocked();

    /// <summary>After the last reward on the way comes the chest.</summary>
    public MiniEventReward? GetMilestoneReward() => MiniEventsData is { } data ? data.Rewards.ElementAtOrDefault(data.CurrentMilestone) ?? data.FinalReward : null;
    /// <summary>
    /// With rewards at 10 and 30 points, CurrentMilestone 1 gives 30, and 2 lies past the end and
    /// gives the chest's points. 0 means that there is no event.
    /// </summary>
    public int GetMilestoneTarget() => GetMilestoneReward()?.point ?? 0;
    public bool claimableState() => IsMiniEventRunning() && MiniEventsData!.MilestoneProgression >= GetMilestoneTarget();
    public bool hasLobbyNotif() => DuzuCache.miniEventsRedDot || claimableState();

    public void SetMiniEventData(MiniEventsData data)
    {
        // Stored first, because handlers and listeners called below read the event through this
        // property.
        MiniEventsData = data;
        if (data.endTime > Clock.UtcNow) EventsMultiplierController.Instance.RegisterHandlers(Name, this);
        else EventsMultiplierController.Instance.UnRegisterHandlers(Name);
        Log.Tell(Changed);
    }

    public Dictionary<string, int> GetUncollectedRewards(MiniEventsUncollectedRewards rewards)
    {
        (rewardData["cash"], rewardData["coins"], rewardData["chest"]) = (Math.Max(0, rewards.cash), Math.Max(0, rewards.coins), Math.Max(0, rewards.chest));
        // The same dictionary is handed out each time, so the next call overwrites what a caller
        // holds.
        return rewardData;
    }

    internal void OnTaskProgress(MiniEventProgression progress)
    {
        // Deserialize creates boostData for a started event, so in earlier phases the whole
        // message is dropped, points included.
        if (!IsFeatureEligible() || MiniEventsData?.boostData is not { } boost) return;
        UpdateMilestoneProgressData(progress);
        (boost.isBoosted, boost.boostEndTime) = (progress.isBoosted, MiniEventBoostData.EndsIn(progress.boostStartTimestamp));
    }

    public void UpdateMilestoneProgressData(MiniEventProgression progress)
    {
        if (!IsFeatureEligible() || !IsMiniEventRunning()) return;
        MiniEventsData!.MilestoneProgression = progress.milestone;
        Log.Tell(Changed);
    }

    public bool CheckEventIsActive(int ruleType, int gameType) => IsMiniEventRunning();

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        // The multiplier is set even when the result is false, and falls back to 1; a boost of 1
        // doesn't count as one.
        boosterMultiplier = MiniEventsData?.boostData?.adBoostMultiplier ?? 1;
        return MiniEventsData?.boostData is { isBoosted: true } && boosterMultiplier > 1;
    }
}

public static partial class LoginSteps
{
    public static readonly bool MiniEvents = Login.Add(answer =>
    {
        if (!MiniEventController.Instance.IsFeatureEligible()) return;
        // Data without a theme reads as null and leaves the present event in place.
        if (answer.user.Node["miniEventsData"].As(MiniEventsData.From) is { } data) MiniEventController.Instance.SetMiniEventData(data);
        if (!answer.OfflineUser && answer.user.Node["miniEventsUncollectedRewards"].As(MiniEventsUncollectedRewards.From) is { } rewards) MiniEventController.Instance.GetUncollectedRewards(rewards);
    });
    public static readonly bool MiniEventProgress = Receipt.Add(receipt =>
    {
        if (receipt.Node["miniEventsData"].As(MiniEventsData.From) is { } data && MiniEventController.Instance.IsFeatureEligible()) MiniEventController.Instance.SetMiniEventData(data);
    });
}
