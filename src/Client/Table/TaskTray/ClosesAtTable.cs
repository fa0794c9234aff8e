namespace Duzu;

/// <summary>
/// Closes an event's popup, and those that were opened from it, some seconds after it was opened during a game: the others at the table wait for the player.
/// </summary>
public sealed class ClosesAtTable : Component
{
    private const float Longest = 10;

    /// <summary>The names of popups that can be opened from this one, and close with it.</summary>
    public string[] With { get; set; } = [];

    /// <summary>Whether the player has had their time, and the popup may close.</summary>
    private bool gameSceneAutoCloseReady_;
    private InGameRewardCollectionController? autoCloseCollectionController_;

    private static bool ShouldAutoCloseGameScenePopup => GameController.Instance.IsActive();

    // A popup that was closed is kept, and shown again later.
    protected override void OnCreated()
    {
        var popup = GetComponent<PopupComponent>()!;
        popup.AddShowDelegate(StartGameSceneAutoCloseIfNeeded);
        popup.AddHideDelegate(StopGameSceneAutoClose);
    }

    protected override void OnDisabled() => StopGameSceneAutoClose();

    private void StartGameSceneAutoCloseIfNeeded()
    {
        StopGameSceneAutoClose();
        if (!ShouldAutoCloseGameScenePopup) return;
        autoCloseCollectionController_ = InGameRewardCollectionController.Instance;
        Follow(autoCloseCollectionController_.CollectionFinished, OnCollectionFinished);
        if (Hud != null) Follow(Hud.SlidOut, TryAutoCloseGameScenePopup);
        Schedule(OnTimeIsUp, Longest);
    }

    private void StopGameSceneAutoClose()
    {
        CancelAll();
        gameSceneAutoCloseReady_ = false;
        if (autoCloseCollectionController_ == null) return;
        autoCloseCollectionController_ = null;
    }

    /// <summary>Closes the popup in its own way; null for one that is just hidden.</summary>
    internal Action? Leave { private get; set; }

    private PopupHud? Hud => Object.GetComponentInChildren<PopupHud>(true);

    private void OnTimeIsUp()
    {
        gameSceneAutoCloseReady_ = true;
        TryAutoCloseGameScenePopup();
    }

    /// <summary>Closes the popup after a reward was collected: the player hears of that first.</summary>
    private void OnCollectionFinished(bool isCollected) => Schedule(TryAutoCloseGameScenePopup, 0);

    /// <summary>Closes the popup when its time is over. While a reward is on its way, the popup stays open until that has arrived.</summary>
    private void TryAutoCloseGameScenePopup()
    {
        if (!gameSceneAutoCloseReady_ || !ShouldAutoCloseGameScenePopup || autoCloseCollectionController_!.IsBusy || Hud is { IsRewardAnimating: true }) return;
        StopGameSceneAutoClose();
        CloseOverlayPopupsIfOpen();
        (Leave ?? GetComponent<PopupComponent>()!.HidePopup)();
    }

    private void CloseOverlayPopupsIfOpen()
    {
        foreach (var popup in With) PopupController.Instance.HidePopup(POPUPS.Hash(popup));
    }
}
