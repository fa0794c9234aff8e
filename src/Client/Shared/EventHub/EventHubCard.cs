/*
 * Refreshes an event's card on top of what LobbyCard draws. Each UpdateDynamicUI runs the base
 * first, then settles the new tag against the red dot, picks one of four action states, and may
 * start a routine that briefly announces a task. The inherited redCount steers both the tag and
 * the state.
 */
using System.Collections;

namespace Duzu;

/// <summary>An event's card in the popup of all events. It also shows how far the player is, and what a press does.</summary>
public sealed class EventHubCard : LobbyCard
{
    private const string unlockState = "eventpass_paidheadunlock";
    private const float UntilUnlock = 1, UnlockTime = 2.5f;

    [Bound] private Label progressionText = null!, xpUnlockText = null!, taskMetaDesc = null!;
    [Bound] private Animator TaskMeta = null!;
    /// <summary>
    /// Kept between refreshes, so that a refresh during an announcement doesn't start a second one.
    /// </summary>
    private Routine? unlocking_;
    [Bound] private SceneObject NewTag = null!, claimState = null!, consumeState = null!, lockedState = null!, OpenState = null!;

    public override void UpdateDynamicUI()
    {
        base.UpdateDynamicUI();
        // Something to claim outranks news: with a redCount above 0 the tag stays hidden and the
        // dot remains.
        var isNew = redCount == 0 && LobbyEntries.Ask(Entry.News) is { IsSeen: false };
        NewTag.SetActive(isNew);
        // One mark is enough.
        if (isNew) DeActiveRedDot();
        ShowActionState();
        if (unlocking_ is not { IsDone: false } && LobbyEntries.Ask((Entry as EventHubUI)?.GetTaskMetaOnCard) is { IsSeen: false } meta)
            unlocking_ = StartRoutine(ShowTaskMetaOnCard(meta));
    }

    protected override bool HasLock => true;

    /// <summary>
    /// Takes at least 3.5 seconds: 1 before the label appears and 2.5 while it shows. Only after
    /// that is the task saved as shown.
    /// </summary>
    private IEnumerator ShowTaskMetaOnCard(EventHubTaskTryMeta meta)
    {
        taskMetaDesc.UpdateTokenAndRefresh(meta.taskTitle, meta.Args);
        yield return Wait.Seconds(UntilUnlock);
        // Nobody reads it in the dark.
        yield return Wait.Until(() => Object.GetComponentInParent<EventHubPopup>() is not { IsTouring: true });
        TaskMeta.Object.SetActive(true);
        try
        {
            TaskMeta.Play(unlockState);
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
            yield return Wait.Seconds(UnlockTime);
            // What something covers meanwhile is said again.
            EventHubLobbyType.SaveEventLiveShown(meta);
        }
        finally { TaskMeta.Object.SetActive(false); }
    }

    private void ShowActionState()
    {
        var closed = Lock;
        // The next one takes its time.
        var isCollected = Entry.EventType == EventsType.EventHubChest && redCount == 0;
        // The first match wins, so a locked card with a redCount of 2 still shows as locked.
        var state = closed != null || isCollected ? lockedState
            : redCount > 0 ? claimState
            : LobbyEntries.Ask((Entry as EventHubUI)?.CanConsume) ? consumeState
            : OpenState;
        foreach (var one in new[] { lockedState, claimState, consumeState, OpenState }) one.SetActive(one == state);
        // Both cases share lockedState, and a collected chest's text goes before the lock's. In
        // the other states the text is left alone.
        if (isCollected) xpUnlockText.UpdateTokenAndRefresh("CLAIMED_TOKEN");
        else if (closed != null) xpUnlockText.UpdateTextAndRefresh(closed);
    }

    protected override void ShowProgress(EventMileStoneMetaForView progress)
    {
        // Words need the room.
        Bar!.Object.SetActive(!progress.rewardAvaliable && !progress.IsDone);
        // Rewards are checked before completion, so a finished event with one still waiting says
        // so. Without a token, 3 of 10 reads "3/10".
        if (progress.rewardAvaliable) progressionText.UpdateTokenAndRefresh("REWARDS_TEXT_TOKEN");
        else if (progress.IsDone) progressionText.UpdateTokenAndRefresh("COMPLETED_TOKEN");
        else if (progress.progressionTextToken.Length > 0) progressionText.UpdateTokenAndRefresh(progress.progressionTextToken, progress.progressionTextArgs);
        else progressionText.UpdateTextAndRefresh($"{Utils.GetLocaleNumber(progress.currentProgress)}/{Utils.GetLocaleNumber(progress.totalProgress)}");
    }
}
