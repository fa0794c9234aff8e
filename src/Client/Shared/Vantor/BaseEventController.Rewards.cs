using Duzu;

namespace Vantor;

// The rewards that wait for the player, each under the key of a season: of the live event, of one of its parts, or of an event that is over.
public abstract partial class BaseEventController
{
    private LobbyTurn? left_;

    /// <summary>The key under which rewards of the live event wait: its id with its season.</summary>
    /// <param name="subfeatureId">A part of the event; empty for the whole.</param>
    public string GetIdWithSeason(string subfeatureId = "") =>
        subfeatureId.Length == 0 ? $"{GetLiveEventId()}_{Info.Season}" : $"{GetLiveEventId()}-{subfeatureId}_{Info.Season}";

    /// <summary>The rewards that wait in the live event or a part of it; null when nothing is left to collect there.</summary>
    public FeatureResultsInfo? GetSubFeatureResultsInfo(string subfeatureId = "") =>
        twFeatureDataWrapper.FeatureResultInfos.GetValueOrDefault(GetIdWithSeason(subfeatureId));

    protected override void HandleResultInfo(JSONNode results, bool isAll)
    {
        if (isAll && results.IsObject) twFeatureDataWrapper.FeatureResultInfos.Clear();
        foreach (var (key, result) in results.Entries)
            if (result.IsObject) twFeatureDataWrapper.FeatureResultInfos[key] = Records.Read<FeatureResultsInfo>(result);
    }

    /// <summary>The event's id in a season's key: "torchValley-page_4" is of torchValley.</summary>
    protected static string GetFeatureIdFromResultId(string resultId) => resultId.Split('_', '-')[0];

    /// <summary>Whether a season's key is of the season that runs: "torchValley-page_4" is of the fourth one.</summary>
    protected bool IsSeasonLive(string featureSeasonId) =>
        twFeatureDataWrapper.FeatureInfos.TryGetValue(GetFeatureIdFromResultId(featureSeasonId), out var info)
            && featureSeasonId.EndsWith($"_{info.Season}", StringComparison.Ordinal);

    /// <summary>Collects the rewards that wait under a season's key. They fly from the button, or are shown.</summary>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    /// <param name="featureId">A key as <see cref="GetIdWithSeason"/> makes it, or the id of an event that is over.</param>
    /// <param name="from">The picture of the reward; without it, it's the button.</param>
    /// <param name="closes">Whether the button's popup closes with it.</param>
    /// <returns>False when the player doesn't get it, and has been told why.</returns>
    public async Task<bool> CollectReward(Button button, string featureId, Frame? from = null, bool closes = false)
    {
        var asked = new CollectReward
        {
            fid = featureId, fname = GetFeatureName(), featureUri = FeatureUri,
            claimed = twFeatureDataWrapper.FeatureResultInfos.GetValueOrDefault(featureId)?.ClaimedRewardIndices,
        };
        TW.StatsController.CountV2("debug", 1, GetFeatureName(), "collectReward", GetFeatureName(), "", featureId);
        if (await Claim.Take<VantorResponse>(button, FeatureApiRoutes.CollectReward, asked, from, closes,
            new() { Chest = Entry.showCaseValue, IsLeft = !IsSeasonLive(featureId), Gone = () => MarkRewardAsCollected(featureId) }) is not { } answer)
            return false;
        var now = answer.Read<VantorRewardResponsePayload>();
        if (now.RE.IsObject) HandleResultInfo(now.RE, isAll: true);
        else MarkRewardAsCollected(featureId);
        ProcessIncrementalUpdate(now.PE);
        RefreshView();
        return true;
    }

    /// <summary>Stores the changes that an answer has made to the player's state and rewards in the event.</summary>
    public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data)
    {
        if (featureId == GetLiveEventId()) ApplyRewardData(data);
        return null;
    }

    protected void ApplyRewardData(JSONNode dataNode)
    {
        HandleResultInfo(dataNode["RE"], isAll: false);
        ProcessIncrementalUpdate(dataNode["PE"]);
        RefreshView();
    }

    private void ProcessIncrementalUpdate(JSONNode info)
    {
        // It may have ended meanwhile.
        if (GetLiveEventId().Length > 0) Info.ApplyIncrementalUpdate(info);
    }

    /// <summary>Removes the collected rewards from the list, when the server hasn't said what is left.</summary>
    protected virtual void MarkRewardAsCollected(string featureId)
    {
        foreach (var key in twFeatureDataWrapper.FeatureResultInfos.Keys.Where(key => key == featureId
            || GetFeatureIdFromResultId(key) == featureId && !IsSeasonLive(key))
            .ToArray())
            twFeatureDataWrapper.FeatureResultInfos.Remove(key);
    }

    /// <summary>Counts one more of a season's rewards as collected.</summary>
    protected void IncrementClaimedRewardIndex(string featureSeasonId)
    {
        if (!twFeatureDataWrapper.FeatureResultInfos.TryGetValue(featureSeasonId, out var result))
            twFeatureDataWrapper.FeatureResultInfos[featureSeasonId] = result = new();
        result.ClaimedRewardIndices++;
    }

    /// <summary>Offers in the lobby what is left of events that are over, until it's collected.</summary>
    private void HandleUncollectedRewards()
    {
        if (!Uncollected.Any()) return;
        left_ ??= new(() => Uncollected.Any(), ShowUncollectedRewards);
        VantorController.Instance.RegisterDynamicEvent($"{GetFeatureName()}Uncollected",
            [GameEventState.LobbyLoaded, .. VantorController.Instance.GetVantorFeatureDependenciesForRewards()], left_.Offer);
    }

    /// <summary>The seasons that are over and have something for the player.</summary>
    public virtual IEnumerable<string> Uncollected =>
        twFeatureDataWrapper.FeatureResultInfos.Where(result => result.Value is { ClaimedRewardIndices: <= 0, RewardsJson.Count: > 0 }
            && !IsSeasonLive(result.Key))
            .Select(result => result.Key);

    /// <summary>Shows the rewards of an ended event and of its parts together.</summary>
    private void ShowUncollectedRewards()
    {
        var featureId = ClaimIdOf(Uncollected.First());
        OnShowUncollectedRewards(featureId);
        var rewards = Uncollected.Where(key => ClaimIdOf(key) == featureId)
            .SelectMany(key => TokkaraPassReward.DeserializeBulk(twFeatureDataWrapper.FeatureResultInfos[key].RewardsJson));
        ActionShowUncollectedRewardPopup.Create(rewards, new() { titleToken = Entry.UITitle, descriptionToken = "UNCLAIMED_COLLECT_TOKEN" },
            button => ClaimUncollectedRewards(button, featureId)).RunAction();
    }

    /// <summary>Counts that the rewards of an ended event are offered, in each feature's own way.</summary>
    protected virtual void OnShowUncollectedRewards(string featureId) { }
    protected virtual void OnCollectButtonClicked(string featureId) => TW.StatsController.CountV2("button", 1, GetFeatureName(), "uncollected_collect");

    private async Task ClaimUncollectedRewards(Button button, string featureId)
    {
        OnCollectButtonClicked(featureId);
        if (await CollectReward(button, featureId, closes: true)) left_!.GoOn();
    }

    /// <summary>The key by which an ended season's rewards are asked for: the event's id, or the season's key alone.</summary>
    protected virtual string ClaimIdOf(string resultId) => GetFeatureIdFromResultId(resultId);
}
