namespace Duzu.Backend.Quests;

/// <summary>Finishes all tasks of the milestone that the player is at.</summary>
[RewardKey("questMilestone")]
public sealed class QuestMilestoneReward(WeeklyQuests quests) : RewardKind<bool>
{
    /// <summary>The cash for whoever has no tasks left to finish.</summary>
    private const int CashInstead = 25;

    protected override void Give(Grant grant, bool value)
    {
        if (!quests.FinishMilestone(grant.Pid))
        {
            grant.Give(Reward.Of(cash: CashInstead));
            return;
        }
        grant.Set("quest", Records.ToNode(quests.QuestFor(grant.Pid)));
        grant.Count(1, "questMilestones");
    }
}
