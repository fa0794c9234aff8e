namespace Duzu;

/// <summary>Variants that are needed before the server answers.</summary>
public static partial class DuzuCache
{
    /// <summary>Variant of the bid-floor experiment.</summary>
    public static int BidFloorExperimentVariant { get => bidFloorExperimentVariant_.Value; set => bidFloorExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> bidFloorExperimentVariant_ = Number("tw:t:BidFloorExperimentVariant");

    /// <summary>Variant of the bid-floor automatic retry experiment.</summary>
    public static int BidFloorAutoRetryExperimentVariant { get => bidFloorAutoRetryExperimentVariant_.Value; set => bidFloorAutoRetryExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> bidFloorAutoRetryExperimentVariant_ = Number("tw:t:BidFloorAutoRetryExperimentVariant");

    /// <summary>Variant of the account-login experiment.</summary>
    public static int LoginAccountExperimentVariant { get => loginAccountExperimentVariant_.Value; set => loginAccountExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> loginAccountExperimentVariant_ = Number("tw:t:LoginAccountExperimentVariant");

    /// <summary>Variant of the chest experiment.</summary>
    public static int CurrentChestExperimentVariant { get => currentChestExperimentVariant_.Value; set => currentChestExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> currentChestExperimentVariant_ = Number(PerPlayer("tw:t:current_chest_experiment_variant_"), when: When.Changed);

    /// <summary>Variant of the community experiment.</summary>
    public static int CurrentCommunityExperimentVariant { get => currentCommunityExperimentVariant_.Value; set => currentCommunityExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> currentCommunityExperimentVariant_ = Number(PerPlayer("tw:t:current_community_experiment_variant_"), when: When.Changed);

    /// <summary>Variant of the Parcheesi experiment.</summary>
    public static int CurrentParcheesiExperimentVariant { get => currentParcheesiExperimentVariant_.Value; set => currentParcheesiExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> currentParcheesiExperimentVariant_ = Number("tw:t:current_parcheesi_experiment_variant", when: When.Changed);

    /// <summary>Variant of the lazy interstitial experiment.</summary>
    public static int CurrentInterstitialLazyLoadExceptionVariant { get => currentInterstitialLazyLoadExceptionVariant_.Value; set => currentInterstitialLazyLoadExceptionVariant_.Value = value; }
    private static readonly CacheValue<int> currentInterstitialLazyLoadExceptionVariant_ = Number(PerPlayer("tw:t:current_lazy_interstitial_experiment_variant_"), when: When.Changed);

    /// <summary>The configuration fallback experiment is on.</summary>
    public static bool ConfigIssueExperiment { get => configIssueExperiment_.Value; set => configIssueExperiment_.Value = value; }
    private static readonly CacheValue<bool> configIssueExperiment_ = Flag("tw:t:ConfigIssue");

    /// <summary>Crash reporter variant.</summary>
    public static int CrashReporterVariant { get => crashReporterVariant_.Value; set => crashReporterVariant_.Value = value; }
    private static readonly CacheValue<int> crashReporterVariant_ = Number("tw:t:crashreporterEnabled");
}
