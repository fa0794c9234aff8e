namespace Duzu;

/// <summary>Which features' chests may hold packs of album cards.</summary>
public sealed class ChestRewardIntegrationResponse
{
    public Dictionary<string, ChestFeatureIntegration?> Features { get; init; } = [];
}

public sealed class ChestFeatureIntegration
{
}

public sealed class RewardEligibility
{
}

/// <summary>The limits of the lucky chest.</summary>
public sealed class LuckyUserMeta
{
    /// <summary>-1 for no limit.</summary>
    public int maxOpenPerDay;
    public int dayOpenProgress;
    public bool showFbLoginPopup;
}
