using System.Collections;
using Vantor;

namespace Duzu;

// Taking pieces away, and what whole pictures bring. The popup can't be used until each of these has ended.
public sealed partial class PuzzleController
{
    private const string FriendsPuzzle = "friend_puzzle_completed";

    private static PuzzlePopup? Popup => PuzzleViewManager.GetActivePuzzlePopup();
    private static PopupShowing? Showing => Popup?.PopupComponent.Showing;
    /// <summary>Whether the popup has been opened anew since an earlier showing. If so, it offers by itself the rewards that wait.</summary>
    private static bool IsOpenedAnew(PopupShowing? since) => Showing is { } now && now != since;

    /// <summary>Takes a piece off the picture in play.</summary>
    /// <param name="pieceId">"moon-3".</param>
    /// <returns>False when the piece stays.</returns>
    public async Task<bool> PieceRevealAction(string pageId, string pieceId)
    {
        if (!TryBuildRuntimeContext(out var context) || context.CurrentPage.Id != pageId
            || !context.CurrentPage.CollectionItemsById.TryGetValue(pieceId, out var piece))
            return false;
        Count("button", "piece_tap", "puzzle_board", $"{pieceId}_{piece.CostAmount}_{GetUserToken()}");
        if (GetUserToken() < piece.CostAmount)
        {
            Popup?.ShowInsufficientTokenTooltip();
            Count("button", "piece_tap_insufficient", "puzzle_board", $"{pieceId}_{piece.CostAmount}_{GetUserToken()}");
            return false;
        }
        if (Utils.CheckAndShowOfflinePopup()) return false;
        Popup?.SetPopupIntractable(false);
        var showing = Showing;
        try
        {
            var answer = await Server.Call<VantorActionResponse>(FeatureApiRoutes.PuzzleManiaUnlockCard(GetLiveEventId()),
                new UnlockPuzzleCard { cardId = pieceId });
            if (answer is { Success: true, Payload.Success: true })
            {
                await OnPuzzlePieceRevealResponse(answer.Payload, context.CurrentPage, piece, showing);
                return true;
            }
            TWLogger.Log($"PuzzleController unlockCard failed. Error: {answer.ErrorCode}, {answer.ErrorMessage}");
            Claim.Explain(answer);
            // What is shown may be out of date.
            VantorController.Instance.SendFeatureServiceConnectForced(FeatureUri);
            return false;
        }
        finally { Popup?.SetPopupIntractable(true); }
    }

    /// <summary>Lifts the piece of the tutorial, the last of the picture.</summary>
    public async Task<bool> RevealFtuePiece() =>
        TryBuildRuntimeContext(out var context) && context.CurrentPage.GetLastPiece() is { } piece && await PieceRevealAction(context.CurrentPage.Id, piece.Id);

    private async Task OnPuzzlePieceRevealResponse(VantorActionResponse response, PuzzlePage page, PuzzleCollectionItem piece, PopupShowing? showing)
    {
        VantorController.Instance.ProcessRewardsMap(response.Data, []);
        var isPageCompleted = IsCompleted(page);
        Count("button", "piece_unlock", "puzzle_board", $"{piece.Id}_{piece.CostAmount}_{GetUserToken()}");
        if (isPageCompleted) SendServerClevertapEventToFriends(FriendsPuzzle, new() { ["count"] = $"{GetCompletedPuzzle()}" });
        if (Popup is { } popup && !IsOpenedAnew(showing)) await popup.RevealPieceResponse(page.Id, piece.Id, isPageCompleted);
        if (isPageCompleted && !IsOpenedAnew(showing)) await CheckAndShowPageRewardFlow(shouldTransitionAfterReward: true);
    }

    /// <summary>The ids of whole pictures whose reward hasn't been collected yet, in their order.</summary>
    private IEnumerable<string> GetPendingPageRewards() => GetOrderedPageIds().Where(id => IsCompleted(ChildFeatures[id]) && IsRewardAvailable(id));

    /// <summary>Lets the player collect what a whole picture brings.</summary>
    /// <param name="shouldTransitionAfterReward">Whether the picture has just become whole: it's celebrated before, and the next one comes.</param>
    public async Task CheckAndShowPageRewardFlow(bool shouldTransitionAfterReward)
    {
        var showing = Showing;
        if (shouldTransitionAfterReward && Popup is { } celebrating) await celebrating.Board.StartPuzzleCompletionFlow();
        // Nor over a table.
        if (IsOpenedAnew(showing) || !SceneController.Instance.IsInLobby()) return;
        Popup?.SetPopupIntractable(false);
        if (GetPendingPageRewards().FirstOrDefault() is { } page) await ShowPageReward(page);
        await CompletePageRewardFlow(shouldTransitionAfterReward);
    }

    private async Task CompletePageRewardFlow(bool shouldTransition)
    {
        if (shouldTransition && GetTotalPendingPuzzleCount() > 0 && Popup is { } popup) await popup.Board.LoadAndPromoteNextPuzzle();
        Popup?.GoOn();
    }

    /// <summary>Shows what a picture brings; ends when the player has seen all of it, or doesn't want it now.</summary>
    private Task ShowPageReward(string pageId)
    {
        var closed = new TaskCompletionSource();
        Count("popup", "show", "reward_collect_puzzle", pageId);
        var look = new UnCollectedRewardPopupUIOption
        {
            titleToken = Assets.EventNameToken, descriptionToken = "PUZZLE_NUM_TOKEN",
            descriptionArgs = new() { ["num"] = $"{GetCompletedPuzzle()}/{GetTotalChildFeature()}" },
        };
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(GetSubFeatureResultsInfo(pageId)!.RewardsJson), look,
            button => TriggerPuzzlePageReward(button, pageId), () => StartRoutine(End()))
            .RunAction();
        return closed.Task;

        IEnumerator End()
        {
            yield return null;
            yield return Wait.Until(static () => !DuzuRewardController.Instance.IsShowing);
            closed.TrySetResult();
        }
    }

    private Task TriggerPuzzlePageReward(Button button, string pageId)
    {
        Count("button", "reward_collect_puzzle", "", pageId);
        return CollectReward(button, GetIdWithSeason(pageId), closes: true);
    }

    protected override void OnShowUncollectedRewards(string featureId) =>
        TW.StatsController.CountV2("popup", 1, "puzzle", "uncollected_reward", "", "", $"puzzle_{featureId}");
    protected override void OnCollectButtonClicked(string featureId) =>
        TW.StatsController.CountV2("button", 1, "puzzle", "uncollected_reward", "reward_collect", "", $"puzzle_{featureId}");

    /// <summary>Collects the reward for all pictures together.</summary>
    public async Task TriggerFinalRewards(Button button)
    {
        Count("button", "reward_collect_grand");
        // Its cards stay until they have flown.
        Popup?.SetPopupIntractable(false);
        if (!IsRewardAvailable() || !await CollectReward(button, GetIdWithSeason())) Popup?.GoOn();
    }
}
