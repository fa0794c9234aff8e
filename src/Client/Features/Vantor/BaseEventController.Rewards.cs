using Duzu;
using Engine;

namespace Vantor;

// What waits for the player: under the present season's key, under those of its parts, and under those of events that are over.
public abstract partial class BaseEventController
{
    private readonly Dictionary<string, FeatureResultsInfo> results_ = [];
    private bool isOffering_;

    /// <param name="part">Of the event; empty for the whole.</param>
    public string SeasonKey(string part = "") => part.Length == 0 ? $"{LiveEventId}_{Info.Season}" : $"{LiveEventId}-{part}_{Info.Season}";

    /// <summary>All there is, by season.</summary>
    protected IReadOnlyDictionary<string, FeatureResultsInfo> Waiting => results_;

    /// <summary>Null when nothing is left to collect there.</summary>
    public FeatureResultsInfo? GetResult(string part = "") => results_.GetValueOrDefault(SeasonKey(part));

    protected override void HandleResultInfo(JSONNode results, bool isAll)
    {
        if (isAll && results.IsObject) results_.Clear();
        foreach (var (key, result) in results.Entries)
            if (result.IsObject) results_[key] = Records.Read<FeatureResultsInfo>(result);
    }

    /// <summary>"torchValley-page_4" is of torchValley's fourth season.</summary>
    private bool IsLive(string key) => key.Split('_', 2) is [var id, var season] && infos_.GetValueOrDefault(id.Split('-')[0]) is { } info && season == $"{info.Season}";

    /// <summary>Collects what waits under a season's key. What is in it flies from the button, or is shown.</summary>
    /// <param name="button">Waits meanwhile.</param>
    /// <param name="key">As <see cref="SeasonKey"/> has it.</param>
    /// <param name="from">The picture of the reward; without it, it's the button.</param>
    /// <param name="closes">Its popup goes with it.</param>
    /// <returns>False when the player doesn't get it, and has been told why.</returns>
    public async Task<bool> CollectReward(Button button, string key, Frame? from = null, bool closes = false)
    {
        var asked = new CollectReward { fid = key, fname = FeatureName, featureUri = FeatureUri };
        if (await Claim.Take<VantorResponse>(button, FeatureApiRoutes.CollectReward, asked, from, closes) is not { } answer) return false;
        if (answer.data?.RE.IsObject == true) HandleResultInfo(answer.data.RE, isAll: true);
        else MarkCollected(key);
        foreach (var (pid, player) in answer.data?.PE["DT"].Entries ?? []) ApplyIncrementalUpdate(pid, player);
        RefreshView();
        return true;
    }

    /// <summary>An answer has changed how the player stands.</summary>
    public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data)
    {
        if (featureId != LiveEventId) return null;
        if (data["RE"].IsObject) HandleResultInfo(data["RE"], isAll: false);
        foreach (var (pid, player) in data["PE"]["DT"].Entries) ApplyIncrementalUpdate(pid, player);
        RefreshView();
        return null;
    }

    private void ApplyIncrementalUpdate(string pid, JSONNode player)
    {
        if (Info.PlayerFeatureInfoMap.TryGetValue(pid, out var known)) known.ApplyIncrementalUpdate(player);
        else Info.PlayerFeatureInfoMap[pid] = Records.Read<PlayerSpecificData>(player);
    }

    /// <summary>The server hasn't said what is left.</summary>
    protected virtual void MarkCollected(string key) => results_.Remove(key);

    /// <summary>What events that are over have left is offered in the lobby, until it's collected.</summary>
    private void OfferUncollectedRewards()
    {
        if (isOffering_ || !Uncollected.Any()) return;
        isOffering_ = true;
        VantorController.Instance.RegisterDynamicEvent($"{FeatureName}Uncollected", [GameEventState.LobbyLoaded, .. VantorController.Instance.GetVantorFeatureDependenciesForRewards()], ShowUncollectedRewards);
    }

    /// <summary>The seasons that are over and have something for the player.</summary>
    public virtual IEnumerable<string> Uncollected => results_.Where(result => result.Value is { ClaimedRewardIndices: <= 0, RewardsJson.Count: > 0 } && !IsLive(result.Key)).Select(result => result.Key);

    private void ShowUncollectedRewards()
    {
        if (Uncollected.FirstOrDefault() is not { } key)
        {
            isOffering_ = false;
            return;
        }
        ActionController.Instance.RunActionOnCondition(ActionShowUncollectedRewardPopup.Create(results_[key].RewardsJson.SelectMany(TokkaraPassReward.DeserializeBulk), new() { titleToken = Entry.UITitle, descriptionToken = "UNCLAIMED_COLLECT_TOKEN" }, async button =>
        {
            TW.StatsController.CountV2("button", 1, FeatureName, "uncollected_collect");
            isOffering_ = !await CollectReward(button, ClaimIdOf(key), closes: true);
            // There may be more.
            OfferUncollectedRewards();
        }), LobbyAction.IsLobbyFree);
    }

    /// <summary>What an ended season's rewards are asked for by: its key or, for all seasons of an event, its id.</summary>
    protected virtual string ClaimIdOf(string key) => key;
}
