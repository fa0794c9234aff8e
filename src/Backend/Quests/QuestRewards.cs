using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Quests;

/// <summary>The pass of the quest that runs when it's given.</summary>
[RewardKey("questPass")]
public sealed class QuestPassReward(WeeklyQuests quests) : RewardKind<bool>
{
    /// <summary>For whoever has paid for it twice, on two devices.</summary>
    private const int CashForSecond = 120;

    internal static readonly Reward Promise = Reward.Parse("""{ "questPass": true }""");

    protected override void Give(Grant grant, bool value)
    {
        if (quests.OwnPass(grant.Pid)) grant.Set("quest", Records.ToNode(quests.Tell(grant.Pid)));
        else grant.Give(Reward.Of(cash: CashForSecond));
    }
}

/// <summary>Less time until the next milestone.</summary>
[RewardKey("questTime")]
public sealed class QuestTimeReward(WeeklyQuests quests) : RewardKind<TimeToSave>
{
    protected override void Give(Grant grant, TimeToSave value) => quests.Hurry(grant.Pid, TimeSpan.FromMinutes(value.Minutes));
}
