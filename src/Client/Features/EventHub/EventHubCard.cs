/*
 * Draws one event's card in the hub. UpdateDynamicUI lets LobbyCard update first, then asks the
 * entry for rank, news, lock and progress; rank, lock and consuming are known only for an
 * EventHubUI and count as absent for other entries. One of four action states is shown, and
 * progress appears as words or as numbers.
 */
namespace Duzu;

/// <summary>An event among all others: also how far the player is, and what a press is good for.</summary>
public sealed class EventHubCard : LobbyCard
{
    [Bound] private Label progressionText = null!, RankText = null!, xpUnlockText = null!;
    [Bound] private SceneObject NewTag = null!, RankLayer = null!, claimState = null!, consumeState = null!, lockedState = null!, OpenState = null!;

    public override void UpdateDynamicUI()
    {
        base.UpdateDynamicUI();
        RankText.Text = LobbyEntries.Ask((Entry as EventHubUI)?.RankText, "");
        RankLayer.SetActive(RankText.Text.Length > 0);
        NewTag.SetActive(redCount == 0 && LobbyEntries.Ask(Entry.News) is { } news && !news.IsSeen);
        ShowActionState();
        ShowProgress();
    }

    private void ShowActionState()
    {
        var levelLock = (Entry as EventHubUI)?.LevelLock;
        // The first match wins: a level lock hides a claim, a claim hides what can be consumed,
        // and OpenState is left for the rest.
        var state = levelLock != null ? lockedState : redCount > 0 ? claimState : LobbyEntries.Ask((Entry as EventHubUI)?.CanConsume) ? consumeState : OpenState;
        foreach (var one in new[] { lockedState, claimState, consumeState, OpenState }) one.SetActive(one == state);
        if (levelLock != null) xpUnlockText.UpdateTokenAndRefresh("MODE_UNLOCK", new Dictionary<string, string> { ["NUM"] = $"{LobbyEntries.Ask(levelLock)}" });
    }

    private void ShowProgress()
    {
        // Without progress the bar and its text stay as they were.
        if (LobbyEntries.Ask(Entry.GetCardProgress) is not { } progress) return;
        // Words need the room.
        Bar!.Object.SetActive(!progress.rewardAvaliable && !progress.IsDone);
        // A reward to collect outranks completion; after that the entry's own token comes before
        // plain numbers such as 3/10.
        if (progress.rewardAvaliable) progressionText.UpdateTokenAndRefresh("REWARDS_TEXT_TOKEN");
        else if (progress.IsDone) progressionText.UpdateTokenAndRefresh("COMPLETED_TOKEN");
        else if (progress.progressionTextToken.Length > 0) progressionText.UpdateTokenAndRefresh(progress.progressionTextToken, progress.progressionTextArgs);
        else progressionText.UpdateTextAndRefresh($"{Utils.GetLocaleNumber(progress.currentProgress)}/{Utils.GetLocaleNumber(progress.totalProgress)}");
    }
}
