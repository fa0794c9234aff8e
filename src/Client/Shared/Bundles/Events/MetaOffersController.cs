namespace Duzu;

/// <summary>How far the player is in an event.</summary>
public readonly record struct MetaOfferProgressState(int CurrentProgress, DateTime EndTimeUtc, IReadOnlyList<int> MilestoneTargets);

/// <summary>How far the player is in an event whose milestones are days with tasks.</summary>
public readonly record struct WeeklyEventTriggerContext(int CurrentDay, int CompletedTasks, int TotalTasks, DateTime EndTimeUtc);

/// <summary>The token of a text, and the values in it.</summary>
public readonly record struct MetaOfferPurchaseDescription(string Token, Dictionary<string, string>? Arguments = null);

/// <summary>An event in whose popup bundles are offered.</summary>
public interface IMetaOfferFeatureStateProvider
{
    /// <summary>The season of the event that runs.</summary>
    string GetMetaOfferSeasonId();
}

public interface IMetaOfferProgressStateProvider : IMetaOfferFeatureStateProvider
{
    /// <summary>Finds how far the player is in the event; false while they can't take part.</summary>
    bool TryGetMetaOfferProgressState(out MetaOfferProgressState state);
}

public interface IMetaOfferDayStateProvider : IMetaOfferFeatureStateProvider
{
    bool TryBuildWeeklyEventTriggerContext(out WeeklyEventTriggerContext context);
    /// <summary>Whether the player has finished all days, so that no bundle could help.</summary>
    bool HasCompletedAllDays { get; }
    /// <summary>Describes what a bundle does that finishes this many days.</summary>
    MetaOfferPurchaseDescription GetMetaOfferPurchaseDescription(int amount);
}

/// <summary>An event in whose popup bundles are offered: one of the rows of its feature.</summary>
/// <param name="Key">The event, as servers call it: "tokkaraPass".</param>
/// <param name="Find">The event.</param>
public sealed record MetaOfferFeature(string Key, Func<IMetaOfferFeatureStateProvider> Find);

/// <summary>Bundles that help with an event, offered in its popup when the player is near a goal of it.</summary>
public sealed class MetaOffersController : AbstractController<MetaOffersController>
{
    public const string EventProgressType = "eventProgress", WeeklyEventDayCompletionType = "weeklyEventDayCompletion", Kingdom = "meta_offer";

    private sealed class Parser : IConfigParser<MetaOffersDocument>
    {
        public MetaOffersDocument ParseConfig(JSONNode node) => Records.Read<MetaOffersDocument>(node);
    }

    private static readonly Dictionary<string, Func<IMetaOfferFeatureStateProvider>> FeatureStateProviders = FeatureList.Rows<MetaOfferFeature>()
        .ToDictionary(row => row.Key, row => row.Find);

    private Dictionary<string, string>? ActiveMetaOfferState;

    public JsonConfigHandler<MetaOffersDocument> ConfigHandler { get; } = JsonConfigHandler<MetaOffersDocument>.CreateSingleton(
        new("meta_offers_config"), new Parser());

    public void OnLogin(MetaOfferData? told, JSONNode document)
    {
        if (told == null) return;
        ActiveMetaOfferState = told.metaOfferState;
        if (ActiveMetaOfferState is not { Count: > 0 }) return;
        ConfigHandler.Take(document);
    }

    public bool IsFeatureActive(string feature) => ActiveMetaOfferState?.GetValueOrDefault(feature) is { Length: > 0 };
    public MetaOffersDocument.FeatureConfig? GetActiveFeatureConfig(string feature) =>
        IsFeatureActive(feature) ? ConfigHandler.Config?.features.GetValueOrDefault(feature)?.GetValueOrDefault(ActiveMetaOfferState![feature]) : null;

    /// <summary>A feature's bundles that the player can buy now.</summary>
    public List<BundlePackData> GetActiveFeaturePacks(string feature) =>
        IsFeatureActive(feature) ? [.. BundleController.Instance.At(feature).Where(pack => IsPackActive(pack) && BundleController.Instance.CanBuy(pack))] : [];

    /// <summary>The bundle with the most in it; of several the one that brings most for the event.</summary>
    public BundlePackData? GetPrimaryActiveFeaturePack(string feature) =>
        GetActiveFeaturePacks(feature).OrderByDescending(GetItemCount).ThenByDescending(GetEventProgressAmount).FirstOrDefault();

    private static bool IsPackActive(BundlePackData pack) => pack is { Begins: not null, Ends: not null } && BundleController.IsOn(pack);
    private static int GetItemCount(BundlePackData pack) => pack.Items.Count;
    internal static bool IsProgress(BundleItem item) => item.Type is EventProgressType or WeeklyEventDayCompletionType;
    public static int GetEventProgressAmount(BundlePackData pack) => pack.Items.Where(IsProgress).Sum(item => item.Quantity);

    /// <summary>Whether there is something to offer, and this is the moment for it.</summary>
    public bool ShouldShowFeatureOffer(string feature) =>
        GetPrimaryActiveFeaturePack(feature) != null && MetaOfferTriggerEvaluator.ShouldShow(feature, GetActiveFeatureConfig(feature));

    internal static IMetaOfferFeatureStateProvider? ProviderOf(string feature) => FeatureStateProviders.GetValueOrDefault(feature)?.Invoke();

    public static bool TryGetFeatureProgressState(string feature, out MetaOfferProgressState state)
    {
        state = default;
        return ProviderOf(feature) is IMetaOfferProgressStateProvider provider && provider.TryGetMetaOfferProgressState(out state);
    }

    /// <summary>The number of the next milestone, from 1. When all are reached, it's the number after the last one.</summary>
    public static int GetCurrentMilestone(MetaOfferProgressState state) =>
        state.MilestoneTargets.TakeWhile(target => target <= state.CurrentProgress).Count() + 1;
    public static string GetSeasonId(string feature) => ProviderOf(feature)?.GetMetaOfferSeasonId() ?? "";

    public static void TrackOfferStat(string counter, string phylum, string feature, string packageId) =>
        TW.StatsController.CountV2(counter, 1, Kingdom, phylum, packageId.Length == 0 ? feature : $"{feature}_{packageId}",
            GetProgressStat(feature), GetSeasonId(feature));

    public static TrackingData GetPopupTrackingData(string feature) => new()
    {
        kingdom = Kingdom, class_ = feature, family = GetProgressStat(feature), genus = GetSeasonId(feature),
    };

    private static string GetProgressStat(string feature) =>
        TryGetFeatureProgressState(feature, out var state) ? $"{GetCurrentMilestone(state)}_{state.CurrentProgress}" : "0_0";

    public static void TrackPurchaseStat(string status, string feature, string packageId) =>
        TW.StatsController.CountV2("purchase", 1, "startPurchaseFlow", status, "MetaOfferPopup", $"{feature}_{packageId}");
}

public sealed class MetaOffersFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) =>
        form["meta_offer_version"] = MetaOffersController.Instance.ConfigHandler.LastLoadedVersion();
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        MetaOffersController.Instance.OnLogin(answer.Part<OffersExtended>().metaOfferData, answer.Node["metaOfferData"]["metaOfferData"]);
}
