namespace Duzu;

/// <summary>One milestone on the way, with what it brings: for everybody, and for the owners of the pass.</summary>
public sealed class MilestoneButton : Component
{
    [Bound] private MilestonePrize Prize = null!, PassPrize = null!;
    [Bound] private Picture Badge = null!;
    [Bound] private Label Number = null!;
    [Bound] private SceneObject Ring = null!;
    [Bound] private Frame Done = null!;
    private EventMilestone milestone_ = null!;
    private bool isChosen_;

    public Action<EventMilestone>? Pressed { get; set; }
    internal MilestonePrize Pass => PassPrize;

    public void UpdateUI(EventMilestone milestone, EventMilestone chosen)
    {
        (milestone_, isChosen_) = (milestone, milestone == chosen);
        var quest = QuestController.Instance;
        var state = quest.Event.GetMilestoneState(milestone);
        Number.Text = $"{milestone.Id}";
        Badge.Art = state switch { MilestoneState.COMPLETED => "Art/tier-reached", MilestoneState.CURRENT => "Art/tier-now", _ => "Art/tier-next" };
        Ring.SetActive(isChosen_);
        Prize.Show(milestone.Reward, milestone.HasUncollectedRewards(QuestPart.FreeTier), isLocked: false);
        PassPrize.Object.SetActive(quest.IsEligibleForEventPass);
        if (quest.IsEligibleForEventPass) PassPrize.Show(milestone.PassReward, milestone.ReadyRewards(quest.CurrentOwnedTier).Any(ready => ready.Tier == QuestPart.PassTier), isLocked: !quest.HasOwnedEventPass);
        // The way runs from the middle between two of them to the next.
        var part = state == MilestoneState.COMPLETED ? 1 : !milestone.IsAvailable ? 0 : .5f;
        Done.Object.SetActive(part > 0);
        Done.AnchorMax = Done.AnchorMax with { X = part };
    }

    /// <summary>The first press chooses it, the next one shows its reward.</summary>
    private void OnPressed()
    {
        if (!isChosen_) Pressed?.Invoke(milestone_);
        else if (!milestone_.Reward.Items.Concat(milestone_.PassReward.Items).Any(reward => RewardPreviewHandler.TryShowPreview(reward))) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>What a milestone brings on one track: the best of it.</summary>
public sealed class MilestonePrize : Component
{
    private const float OpenTime = .35f;

    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    [Bound] private SceneObject Check = null!, Lock = null!;

    public void Show(QuestReward reward, bool isReady, bool isLocked)
    {
        // The last of them is the greatest.
        (Icon.Art, Amount.Text) = ("", "");
        if (reward.Items.Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>().LastOrDefault() is { } best && RewardRendererHelper.GetRenderValues(best) is var look) (Icon.Art, Amount.Text) = (look.Art, look.Text);
        Check.SetActive(reward.HasCollected);
        Lock.SetActive(isLocked);
        Lock.Frame.Scale = new(1);
        var looks = GetComponent<Looks>()!;
        looks.Set("ready", isReady);
        looks.Set("collected", reward.HasCollected);
    }

    /// <summary>The pass was bought.</summary>
    public void OpenLock(float delay)
    {
        Lock.SetActive(true);
        Lock.Frame.Scale(0, OpenTime).Ease(Ease.InBack).Delay(delay).OnKill(() => { if (this.Exists()) Lock.SetActive(false); });
    }
}
