namespace Duzu;

/// <summary>A bubble with all that a place or the end of a way brings. It closes by itself.</summary>
public sealed class FirstPositionReward : Component
{
    private const float ShownFor = 3, Gap = 12, Edge = 16;

    [Bound] private Button RewardIconCard = null!;
    private readonly List<Button> instantiated = [];

    public bool IsRewardVisible => Object.ActiveSelf;

    public void Init(JSONNode rewards)
    {
        foreach (var card in instantiated) card.Object.Destroy();
        instantiated.Clear();
        foreach (var reward in TokkaraPassReward.DeserializeBulk(rewards))
        {
            var card = Views.Copy(RewardIconCard, Object);
            card.Object.GetComponentInChildren<GenericRewardIconCard>(true)!.SetReward(reward);
            card.Clicked += () => RewardPreviewHandler.TryShowPreview(reward);
            instantiated.Add(card);
        }
    }

    public void SetRewardState(bool show)
    {
        CancelAll();
        Object.SetActive(show);
        if (show) Schedule(() => SetRewardState(false), ShownFor);
    }

    /// <summary>Stands over that place of its parent, as far as it has room.</summary>
    public void SetArrowTarget(float x)
    {
        var half = instantiated.Count * (RewardIconCard.Frame.Width + Gap) / 2 + Edge;
        Frame.AnchoredPosition = Frame.AnchoredPosition with { X = Math.Clamp(x, half, Math.Max(half, Frame.Parent!.Width - half)) };
    }
}
