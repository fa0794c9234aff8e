namespace Duzu;

/// <summary>A list of rewards through which the arrows of previews lead, whatever their kinds.</summary>
public sealed class PreviewSequence(IReadOnlyList<TokkaraPassReward> previewEntries, int startIndex)
{
    private readonly IReadOnlyList<TokkaraPassReward> _activePreviewEntries = previewEntries;
    private int _activePreviewIndex = startIndex;

    /// <summary>For how many milliseconds the shown reward is lent; 0 when it's to be kept.</summary>
    public long rentDurationMs => _activePreviewEntries.ElementAtOrDefault(_activePreviewIndex)?.rentedAsset?.rentDur ?? 0;
    /// <summary>The names by which statistics count the first preview; null for the usual ones.</summary>
    public TrackingData? Tracking { get; init; }
    /// <summary>The place where the player has found the rewards, for all that is counted later; null for the usual one.</summary>
    public string? Source { get; init; }
    public int Index => _activePreviewIndex;
    public bool HasPrev => _activePreviewIndex > 0;
    public bool HasNext => _activePreviewIndex < _activePreviewEntries.Count - 1;

    /// <summary>Goes on to the next reward. A thing takes the place of the one in the popup; anything else has a popup of its own.</summary>
    public void Go(int by, PopupComponent popup, Action<InventoryCardInfo> show)
    {
        if (by < 0 ? !HasPrev : !HasNext) return;
        SoundManager.Instance.PlayClickSound();
        _activePreviewIndex += by;
        if (RewardPreviewHandler.CardOf(_activePreviewEntries[_activePreviewIndex]) is { } card)
        {
            show(card);
            return;
        }
        PopupController.Instance.HidePopup(popup);
        RewardPreviewHandler.ShowPreview(this, _activePreviewEntries[_activePreviewIndex]);
    }

    internal void Leave(int by, PopupComponent popup) => Go(by, popup, _ =>
    {
        PopupController.Instance.HidePopup(popup);
        RewardPreviewHandler.ShowPreview(this, _activePreviewEntries[_activePreviewIndex]);
    });
}

/// <summary>The arrows of a popup that shows one reward. They are there when the reward is one of a <see cref="PreviewSequence"/>.</summary>
public sealed class PreviewArrows : Component
{
    [Bound] private SceneObject Left = null!, Right = null!;
    private PreviewSequence? sequence_;

    protected override void OnCreated() => Object.GetComponentInParent<PopupComponent>()?.AddShowDelegate(TakeSequence);

    private void TakeSequence()
    {
        sequence_ = RewardPreviewHandler.TakeSequence();
        Left.SetActive(sequence_ is { HasPrev: true });
        Right.SetActive(sequence_ is { HasNext: true });
    }

    private void ShowPreviousPreviewEntry() => Go(-1);
    private void ShowNextPreviewEntry() => Go(1);
    private void Go(int by) => sequence_!.Leave(by, Object.GetComponentInParent<PopupComponent>()!);
}
