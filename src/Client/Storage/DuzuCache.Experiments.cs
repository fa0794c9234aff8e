namespace Duzu;

/// <summary>Variants that are needed before the server answers.</summary>
public static partial class DuzuCache
{
    /// <summary>Variant of the account-login experiment.</summary>
    public static int LoginAccountExperimentVariant { get => loginAccountExperimentVariant_.Value; set => loginAccountExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> loginAccountExperimentVariant_ = Number("tw:t:LoginAccountExperimentVariant");

    /// <summary>The configuration fallback experiment is on.</summary>
    public static bool ConfigIssueExperiment { get => configIssueExperiment_.Value; set => configIssueExperiment_.Value = value; }
    private static readonly CacheValue<bool> configIssueExperiment_ = Flag("tw:t:ConfigIssue");
}
