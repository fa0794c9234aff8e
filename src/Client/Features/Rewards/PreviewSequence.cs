namespace Duzu;

/// <summary>Rewards of one list: from one that is looked at the arrows lead to the next, whatever it is.</summary>
public sealed class PreviewSequence(IReadOnlyList<TokkaraPassReward> rewards, int at)
{
    public bool IsLong => rewards.Count > 1;

    /// <summary>Another thing takes the place of the one in the popup; anything else has a popup of its own.</summary>
    public void Go(int by, PopupComponent popup, Action<InventoryCardInfo> show)
    {
        SoundManager.Instance.PlayClickSound();
        at = (at + by + rewards.Count) % rewards.Count;
        if (RewardPreviewHandler.CardOf(rewards[at]) is { } card)
        {
            show(card);
            return;
        }
        PopupController.Instance.HidePopup(popup);
        RewardPreviewHandler.Show(this, rewards[at]);
    }

    internal void Leave(int by, PopupComponent popup) => Go(by, popup, _ =>
    {
        PopupController.Instance.HidePopup(popup);
        RewardPreviewHandler.Show(this, rewards[at]);
    });
}

/// <summary>The arrows of a popup that shows one reward. They are there when it was come to from a list.</summary>
public sealed class PreviewArrows : Component
{
    [Bound] private SceneObject Left = null!, Right = null!;
    private PreviewSequence? sequence_;

    protected override void OnEnabled()
    {
        sequence_ = RewardPreviewHandler.TakeSequence();
        foreach (var arrow in new[] { Left, Right }) arrow.SetActive(sequence_ != null);
    }

    private void OnLeft() => Go(-1);
    private void OnRight() => Go(1);
    private void Go(int by) => sequence_!.Leave(by, Object.GetComponentInParent<PopupComponent>()!);
}
