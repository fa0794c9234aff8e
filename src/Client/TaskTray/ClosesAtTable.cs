namespace Duzu;

/// <summary>On an event's popup: opened during a game it closes by itself, since the others at the table wait for the player.</summary>
public sealed class ClosesAtTable : Component
{
    private const float Longest = 10;

    private static bool IsInGame => GameController.Instance.IsActive();

    protected override void OnEnabled()
    {
        if (IsInGame) Schedule(Close, Longest, 1);
    }

    protected override void OnDisabled() => CancelAll();

    private void Close()
    {
        if (IsInGame && !InGameRewardCollectionController.Instance.IsBusy && PopupController.Instance.IsOnTop(Object)) GetComponent<PopupComponent>()!.HidePopup();
    }
}
