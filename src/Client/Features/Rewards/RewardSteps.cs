namespace Duzu;

/// <summary>What features do when the player is granted something. A feature adds itself in its own folder.</summary>
public static partial class RewardSteps
{
    // Made by the first Add, whichever file it stands in.
    private static AnswerSteps<DuzuRewards>? granted_;
    private static ShowSteps<DuzuRewards>? shown_;

    /// <summary>The game learns what the player owns now, at once.</summary>
    public static AnswerSteps<DuzuRewards> Granted => granted_ ??= new();

    /// <summary>The player sees it. Coins, cash and experience have flown to the purse by then.</summary>
    public static ShowSteps<DuzuRewards> Shown => shown_ ??= new();

    public static readonly bool OfFeatures = FeatureList.Join((feature, name) =>
    {
        Granted.Add(feature.OnGranted, name: name);
        Shown.Add(feature.Show);
    });

    /// <summary>At a table the purse stands beside the player's seat.</summary>
    public static readonly bool AtTheTable = Granted.Add(_ => Utils.ShowPurseAtTheTable());
}
