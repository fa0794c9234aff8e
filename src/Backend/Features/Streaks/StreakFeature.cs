namespace Duzu.Backend.Streaks;

/// <summary>In online games good moves fill a meter that pays.</summary>
public sealed class StreakFeature(Grants grants, PlayerStore players, ContentFiles content) : Feature
{
    private readonly Content<StreakRules> rules_ = content.Open<StreakRules>("streaks");

    public override TableFeature? JoinTable(TableKind kind)
    {
        var rules = rules_.Always;
        return new TableStreaks(pid => rules.Worth(Reward.WorthFor(players.Find(pid))), Pay);
    }

    /// <summary>An account can be deleted while its game goes on.</summary>
    private JSONNode? Pay(string pid, StreakRules.Milestone milestone) => players.Find(pid) == null ? null : grants.Give(pid, "streak", milestone.Reward);
}
