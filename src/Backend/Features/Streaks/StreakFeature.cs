namespace Duzu.Backend.Streaks;

/// <summary>A meter that good moves fill in online games, and that pays.</summary>
public sealed class StreakFeature(Grants grants, PlayerStore players, ContentFiles content) : Feature
{
    private readonly Content<StreakRules> rules_ = content.Open<StreakRules>("streaks");

    public override TableFeature? JoinTable(TableKind kind)
    {
        var rules = rules_.Always;
        return new TableStreaks(pid => rules.Worth(Reward.WorthFor(players.Find(pid))), Pay);
    }

    /// <summary>Pays a milestone, unless the account was deleted while its game went on.</summary>
    private JSONNode? Pay(string pid, StreakRules.Milestone milestone) => players.Find(pid) == null ? null : grants.Give(pid, "streak", milestone.Reward);
}
