namespace Duzu;

/// <summary>On an event's popup: opened during a game it closes by itself, with what was opened from it, since the others at the table wait for the player.</summary>
public sealed class ClosesAtTable : Component
{
    private const float Longest = 10;

    /// <summary>The names of popups that were opened from it.</summary>
    public string[] With { get; set; } = [];

    private static bool ShouldAutoCloseGameScenePopup => GameController.Instance.IsActive();

    protected override void OnEnabled()
    {
        if (ShouldAutoCloseGameScenePopup) Schedule(TryAutoCloseGameScenePopup, Longest, 1);
    }

    protected override void OnDisabled() => CancelAll();

    private void TryAutoCloseGameScenePopup()
    {
        if (!ShouldAutoCloseGameScenePopup || InGameRewardCollectionController.Instance.IsBusy || Object.GetComponentInChildren<PopupHud>() is { IsRewardAnimating: true }) return;
        foreach (var popup in With) PopupController.Instance.HidePopup(POPUPS.Hash(popup));
        if (PopupController.Instance.IsOnTop(Object)) GetComponent<PopupComponent>()!.HidePopup();
    }
}
