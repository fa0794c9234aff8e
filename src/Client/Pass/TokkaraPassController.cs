using System.Globalization;
using TW;

namespace Duzu;

/// <summary>The season pass. As yet it knows the season, the player's way through it and what they own; its popups are still to come.</summary>
public sealed class TokkaraPassController : AbstractController<TokkaraPassController>
{
    private const string ConfigName = "TokkaraPassConfiguration";
    private const int UnlockLevel = 4;

    private TokkaraPassConfig? tokkaraPassConfig_;

    public TokkaraPassData? TokkaraPassData { get; private set; }
    /// <summary>What the season's whole track takes.</summary>
    public int TotalProgressPoints { get; private set; }

    public event Action<TokkaraPassData>? OnTokkaraPassDataRefreshed;
    public event Action? OnProgressPointsUpdate;

    public int GetTokkaraPassVariant() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_TOKKARA_PASS);
    public bool IsFeatureEligible() => GetTokkaraPassVariant() > 1 && UserController.GetCurrentUser() != null;
    public bool IsDiamondFeatureActive() => IsFeatureEligible() && TokkaraPassData is { isDiamondFeatureActive: true };
    public bool IsTokkaraPassRunning() => TokkaraPassData?.state == TokkaraPassState.Started;
    public bool IsTokkaraPassInPromo() => TokkaraPassData?.state == TokkaraPassState.Promotion;
    public bool IsTokkaraPassBought() => IsFeatureEligible() && TokkaraPassData is { isPaidUser: true };
    public bool IsDiamondPassBought() => IsFeatureEligible() && TokkaraPassData is { isDiamondUser: true };
    public bool IsFifthChestSlotGranted() => TokkaraPassData is { fifthChestSlot: true };
    public bool CanShowPromo() => IsTokkaraPassInPromo() || IsTokkaraPassRunning() && !IsTokkaraPassBought();
    public bool HasSeasonEnded() => TokkaraPassData is not { } season || season.endTime <= Clock.UtcNow;
    public int GetUnlockLevel() => TokkaraPassData?.unlockLevel ?? UnlockLevel;
    public bool IsTokkaraPassUnlocked() => TokkaraPassData is { } season && UserController.GetCurrentUser()?.Level >= season.unlockLevel;
    public bool IsLuckyDropActiveAndUnlocked() => TokkaraPassData?.luckyDrop is { isUnlocked: true };

    public void OnUserExtendedLoginResponse(JSONNode node)
    {
        if (!node.Exists) return;
        var season = new TokkaraPassData();
        season.Deserialize(node);
        if (season.eventId.Length == 0) return;
        if (node["config"] is { Exists: true } configuration)
        {
            tokkaraPassConfig_ = new(configuration);
            ConfigurationController.Instance.SaveConfigurationFile(DuzuCache.TokkaraPassConfigVersion, configuration["version"].Text, configuration, ConfigName,
                version => DuzuCache.TokkaraPassConfigVersion = version);
        }
        SetTokkaraPassData(season);
    }

    public void SetTokkaraPassData(TokkaraPassData season)
    {
        TokkaraPassData = season;
        if (tokkaraPassConfig_ == null && DuzuCache.TokkaraPassConfigVersion.Length > 0)
            ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, DuzuCache.TokkaraPassConfigVersion, node => tokkaraPassConfig_ = new(node));
        Complete(season);
        Log.Tell(OnTokkaraPassDataRefreshed, season);
        Log.Tell(OnProgressPointsUpdate);
    }

    /// <summary>The player's data only say where they stand; the season itself is in the configuration.</summary>
    private void Complete(TokkaraPassData season)
    {
        if (tokkaraPassConfig_?.data.GetValueOrDefault(season.eventId) is { } known && known.variants.GetValueOrDefault(GetTokkaraPassVariant().ToString(CultureInfo.InvariantCulture)) is { } variant)
        {
            (season.promotionTime, season.startTime, season.endTime) = (known.promotionTime, known.startTime, known.endTime);
            (season.Rewards, season.unlockLevel, season.ShowInfoButton) = (known.Rewards, known.unlockLevel, known.ShowInfoButton);
            (season.tiers, season.tasks, season.milestones, season.dayProgressLimit) = (variant.tiers, variant.tasks, variant.milestone, variant.dayProgressLimit);
            (season.theme, season.diamondTheme) = (variant.theme, variant.diamondTheme);
            (season.tokkaraPassPriceInfo, season.diamondPassPriceInfo) = (variant.PriceInfo, variant.DPriceInfo);
            if (season.luckyDrop != null) season.luckyDrop.config = variant.luckyDropConfig;
        }
        TotalProgressPoints = season.tiers.Sum(tier => tier?.tasksPointsRequired ?? 0);
        SetMilestoneProgress(season.MilestoneProgress);
        FetchPrices(season);
    }

    private static void FetchPrices(TokkaraPassData season)
    {
        var diamond = season.diamondPassPriceInfo;
        TokkaraPassPriceInfo[] packages = [season.tokkaraPassPriceInfo, diamond.diamondInfo, diamond.diamondWithGoldPurchasedInfo, diamond.goldInfo];
        ConfigurationController.Instance.AddProductsToFetch(new() { packs = [.. packages.Where(p => p.pkgId.Length > 0).Select(p => new ConfigItem { pkg_id = p.pkgId, price = [.. p.amount] })] });
        ConfigurationController.Instance.FetchProducts();
    }

    /// <summary>The season's points, and with them the tier that they reach.</summary>
    public void SetMilestoneProgress(int milestoneProgress)
    {
        if (TokkaraPassData is not { } season) return;
        (season.MilestoneProgress, season.CurrentMilestone) = (milestoneProgress, 0);
        var needed = 0;
        foreach (var tier in season.tiers.OfType<TokkaraPassTierData>())
        {
            needed += tier.tasksPointsRequired;
            if (needed > milestoneProgress) break;
            season.CurrentMilestone = tier.id;
        }
    }

    /// <summary>Only so many points count on one day.</summary>
    public void AddDayProgress(int points)
    {
        if (TokkaraPassData is { state: TokkaraPassState.Started } season && !IsLuckyDropActiveAndUnlocked() && season.dayProgress < season.dayProgressLimit)
            season.dayProgress = Math.Min(season.dayProgress + points, season.dayProgressLimit);
    }

    /// <summary>Points first fill the track; the lucky drop gets those that come after.</summary>
    internal void OnTaskProgress(TokkaraPassProgression progress)
    {
        if (!IsFeatureEligible() || TokkaraPassData is not { } season) return;
        if (season.MilestoneProgress < progress.milestone && season.MilestoneProgress < TotalProgressPoints)
        {
            if (!IsTokkaraPassRunning()) return;
            SetMilestoneProgress(progress.milestone);
        }
        else if (season.luckyDrop is { isUnlocked: true } drop && progress.luckyDropMilestone >= 0 && progress.luckyDropMilestone <= drop.config.MaxProgressPoints)
            drop.AddProgressPoints(progress.luckyDropMilestone);
        else return;
        Log.Tell(OnProgressPointsUpdate);
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForPass = ExtendedParams.Add(form => form["tokkarapass_version"] = DuzuCache.TokkaraPassConfigVersion);
    public static readonly bool Pass = Extended.Add(answer => TokkaraPassController.Instance.OnUserExtendedLoginResponse(answer.dataNode["tokkaraPassData"]));
}
