namespace Duzu;

/// <summary>What features do when the player is granted something.</summary>
public static class RewardSteps
{
    /// <summary>Steps when the player is granted something: features learn at once what the player owns now.</summary>
    public static AnswerSteps<DuzuRewards> Granted { get; } = new();
    /// <summary>Steps that show the parts of a grant to the player, each feature in its <see cref="Feature.GrantOrder"/>.</summary>
    public static ShowSteps<DuzuRewards> Shown { get; } = new();
    /// <summary>Steps when the player has seen the whole grant, also its things in play.</summary>
    public static ShowSteps<DuzuRewards> Seen { get; } = new();

    static RewardSteps()
    {
        foreach (var feature in FeatureList.All)
        {
            Granted.Add(feature.OnGranted, name: feature.GetType().Name);
            Shown.Add(feature.Show, feature.GrantOrder);
            Seen.Add(feature.ShowNext);
        }
    }
}
