namespace Duzu;

/// <summary>What features do when the player is granted something.</summary>
public static class RewardSteps
{
    /// <summary>Steps when something is granted: the game learns what the player owns now, at once.</summary>
    public static AnswerSteps<DuzuRewards> Granted { get; } = new();
    /// <summary>Steps when the player sees it. Coins, cash and experience have flown to the purse by then.</summary>
    public static ShowSteps<DuzuRewards> Shown { get; } = new();
    /// <summary>Steps when the player has seen all of it, also things in play.</summary>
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
