/*
 * Draws one milestone from the controller's current event and reports when it is pressed. UpdateUI
 * takes the milestone's number, counted from 1, and stores it, so it has to run before OnPressed
 * can hand on the right one. Nothing here listens to the quest: a change shows only when UpdateUI
 * is called again.
 */
namespace Duzu;

/// <summary>One milestone on the way, with the best of its rewards.</summary>
public sealed class MilestoneButton : Component
{
    [Bound] private Looks Prize = null!;
    [Bound] private Picture Icon = null!, Badge = null!;
    [Bound] private Label Number = null!;
    [Bound] private SceneObject Check = null!, Lock = null!;
    [Bound] private Frame Done = null!;
    private int milestone_;

    public Action<int>? Pressed { get; set; }

    public void UpdateUI(int milestone, int chosen)
    {
        milestone_ = milestone;
        var (quest, shown) = (QuestController.Instance, QuestController.Instance.Event.milestones[milestone - 1]);
        var state = quest.GetMilestoneState(milestone);
        Number.Text = $"{milestone}";
        Badge.Art = state switch { MilestoneState.COMPLETED => "Art/tier-reached", MilestoneState.CURRENT => "Art/tier-now", _ => "Art/tier-next" };
        // The last of them is the greatest.
        Icon.Art = RewardRendererHelper.GetRenderValues(TokkaraPassReward.DeserializeBulk(shown.reward).Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>().Last()).Art;
        // Both are needed: its own flag, and nothing left to collect.
        var isDone = shown is { hasCollected: true, HasUncollectedRewards: false };
        Check.SetActive(isDone);
        Lock.SetActive(!shown.isAvailable);
        Prize.Set("ready", shown.HasUncollectedRewards);
        Prize.Set("collected", isDone);
        Prize.Set("selected", milestone == chosen);
        // The way runs from the middle between two of them to the next.
        var part = state == MilestoneState.COMPLETED ? 1 : !shown.isAvailable ? 0 : .5f;
        // Completed gives 1, open .5 and closed 0, where the bar is hidden altogether.
        Done.Object.SetActive(part > 0);
        Done.AnchorMax = Done.AnchorMax with { X = part };
    }

    private void OnPressed() => Pressed?.Invoke(milestone_);
}
