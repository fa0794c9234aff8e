namespace Duzu.Backend.Quests;

/// <summary>Gives the pass of one quest: "51", or that of the quest that runs when it's given.</summary>
[RewardKey("questPass")]
public sealed class QuestPassReward(WeeklyQuests quests) : RewardKind<string>
{
    /// <summary>The cash for whoever has paid for a pass twice, on two devices, or when its quest was over.</summary>
    private const int CashInstead = 120;

    internal static Reward Promise(string quest)
    {
        var promise = JSONNode.Object();
        promise["questPass"] = quest;
        return Reward.Parse(promise.ToString());
    }

    protected override void Give(Grant grant, string value)
    {
        if (quests.OwnPass(grant.Pid, value)) grant.Set("quest", Records.ToNode(quests.QuestFor(grant.Pid)));
        else grant.Give(Reward.Of(cash: CashInstead));
    }
}
