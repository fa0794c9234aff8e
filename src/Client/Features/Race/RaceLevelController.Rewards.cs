using System.Collections;
using Vantor;

namespace Duzu;

// What races bring.
public sealed partial class RaceLevelController
{
    /// <summary>Seconds in which the reward is seen before the next race comes.</summary>
    private const float UntilNextRace = 3;

    private bool isClaiming_;

    private JSONNode[] GetAllRankRewardAssets(string levelId) =>
        [.. Enumerable.Range(1, GetFeatureConfigForId(levelId).GetHighestRankWithReward()).Select(rank => GetRankRewardAssets(levelId, rank))];

    /// <summary>The prize of a place: some may bring nothing although later ones do.</summary>
    private JSONNode GetRankRewardAssets(string levelId, int rank) =>
        GetFeatureConfigForId(levelId) is var config && config.GetRangeRewardForRank(rank) is { } range
            ? config.GetRewardJsonById(range.RewardId)
            : JSONNode.None;

    /// <summary>
    /// Deals with a racer who has reached the finish. If the race is over for the player by that, and the server hasn't told the result yet, collects the
    /// prize.
    /// </summary>
    /// <param name="button">The button that waits meanwhile, and whose popup closes afterwards.</param>
    public async Task ClaimReward(Button button, string pid)
    {
        if (isClaiming_ || Event.result != null || NetworkController.Instance.IsUserOffline()
            || Event.state != FeatureUserState.USER_COMPLETED && CheckForPointProgress(pid))
            return;
        if (await Collect(button, $"{liveLevel}_{GetFeatureInfo(liveLevel).Season}")) OnRewardResponse(UntilNextRace);
        else isClaiming_ = false;
    }

    private async Task<bool> Collect(Button button, string key)
    {
        isClaiming_ = true;
        try { return await Parent.CollectReward(button, key, closes: true); }
        catch
        {
            isClaiming_ = false;
            throw;
        }
    }

    /// <summary>Whether the race goes on for the player: the racer hasn't reached the finish, or is somebody else and has left a cup to win.</summary>
    private bool CheckForPointProgress(string pid) => GetPlayerInfoByPid(pid) is not { } racer || !HasCompletedAllMilestones(racer)
        || !IsMe(racer) && (Event.HighestRewardRank < 1 || CountPlayersAtOrAbovePoints(Event.target) < Event.HighestRewardRank);

    /// <summary>Shows how a race has ended for the player; nothing while they collect what it brings.</summary>
    internal void SpawnUncollectedRewardPopup()
    {
        if (isClaiming_ || Event.result is not { } result) return;
        if (BaseEventUiManager.CreateAndGetPopup<VantorEndResultPopup>(POPUPS.VANTOR_END_RESULT_POPUP) is not { } popup) return;
        popup.Init(BuildEndResultParams(result));
        BaseEventUiManager.ShowPopup(popup);
        TW.StatsController.CountV2("button", 1, "race_event", "uncollected_collect");
    }

    public VantorEndResultPopup.InitParams BuildEndResultParams(RaceResult result) => new()
    {
        TitleTextToken = Assets.TitleToken, SubHeaderText1Token = result.isTimeOver ? "THEME_ENDED_TOKENS" : "",
        RewardImageTextToken = "YOU_FINISHED_TOKENS", Rank = result.rank,
        SubHeaderText2Token = result switch
        {
            { hasLevelUp: true } when Event.currentLevel < Parent.GameConfig.levels => "RACE_LEVEL_UP",
            { hasLevelUp: true } => "RACE_ALL_DONE",
            { reward.Length: > 0 } => "CONGRATULATIONS_S_TOKEN",
            { isTimeOver: true } => "DICEJACKPOT_LOSE_TOKEN_01",
            _ => "RACE_TRY_AGAIN",
        },
        ShowCollectBtn = result.reward.Length > 0, Rewards = [.. result.reward.SelectMany(TokkaraPassReward.DeserializeBulk)],
        CollectBtnAction = button => UncollectedClaimReward(button, result),
    };

    /// <summary>Collects the result of a race that the player has seen, and goes on to the next race.</summary>
    private async Task UncollectedClaimReward(Button button, RaceResult result)
    {
        // Whoever has it already, from another device, isn't kept here either.
        if (await Collect(button, result.Key)) OnRewardResponse(result.reward.Length > 0 ? UntilNextRace : 0);
        else ShowNextRace();
    }

    private void OnRewardResponse(float delay)
    {
        var over = Event.seasonId;
        StartRoutine(Next());

        IEnumerator Next()
        {
            yield return Wait.Seconds(delay);
            // Whoever opens a chest takes the time for it.
            yield return Wait.Until(() => !DuzuRewardController.Instance.IsShowing);
            // The server may have told of the next one already.
            if (Event.seasonId == over) ResetLevelControllerData(liveLevel);
            ShowNextRace();
        }
    }

    private void ShowNextRace()
    {
        (isClaiming_, _reopenPopupAfterRefresh) = (false, true);
        ClearAllRaceViewsAndPopups();
        Parent.ForcedServiceConnect();
    }

    private static void ClearAllRaceViewsAndPopups()
    {
        foreach (var popup in new[] { POPUPS.RACE_EVENT_POPUP, POPUPS.RACE_EVENT_PROMO_POPUP, POPUPS.VANTOR_END_RESULT_POPUP })
            PopupController.Instance.HidePopup(popup);
    }

    /// <summary>Forgets a race; the server tells what comes next.</summary>
    private void ResetLevelControllerData(string featureId)
    {
        Event = new();
        ResetCache();
        playerDetailsMap.Clear();
        VantorController.Instance.CleanUpEvent(GameEventState.FeaturePlayerInfoLoaded(featureId));
        ClearFeatureInfo(featureId);
    }
}
