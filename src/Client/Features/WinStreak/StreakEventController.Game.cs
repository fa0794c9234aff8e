using System.Collections;
using Vantor;

namespace Duzu;

// At the table: what the game has done to the streak, and what leaving would do.
public sealed partial class StreakEventController
{
    /// <summary>Seconds until the result: the last move is seen first.</summary>
    private const float ResultDelay = 3;

    private readonly StreakEventGameUI _gameUI = new();
    private Routine? result_;

    public bool IsGsBlocked { get; private set; }

    protected override void OnEnabled()
    {
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameStart], HandleGameSceneUI);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameReset], LeaveTable);
        // Whoever still wonders whether to leave has nothing to decide any more.
        Follow(GameController.Instance.GameEnded, _ => PopupController.Instance.HidePopup(POPUPS.STREAK_EVENT_GS));
    }

    public override ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver)
    {
        // There is one event at a time.
        if (!data[GetLiveEventId()].IsObject) return null;
        var details = Records.Read<EventDetail>(data[GetLiveEventId()]);
        var context = BuildGameEndPopupContext(details);
        if (details.Result is { } waiting) twFeatureDataWrapper.FeatureResultInfos[GetIdWithSeason()] = new()
        {
            RewardsJson = waiting.Rewards, ClaimedRewardIndices = waiting.ClaimedRewardIndex,
        };
        Update(player =>
        {
            player.State = context.State;
            // A broken streak keeps its points until the player has decided.
            if (details.EP is { } points && context.State != FeatureUserState.USER_PAUSED) player.Points = (int)points;
            if (details.Lives != null) (player.Recovery ??= new()).Lives = details.Lives;
        });
        // A lost game may cost nothing: then there is nothing to see.
        if (isOver && (context.DP > 0 || context.LostLife || context.State == FeatureUserState.USER_PAUSED))
        {
            IsGsBlocked = true;
            result_ = StartRoutine(ShowGameEndPopup(context));
        }
        // The others play on: nothing may cover their game.
        else if (!isOver && context.DP > 0) SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo
        {
            title_token = LanguageManager.Instance.GetText("STREAK_EVENT_TOKEN"), featureSprite = "Art/torch", milestonText = $"+{context.DP}",
            from = context.CurrentPoints, to = Event.currPoint, max = GetCurrentMilestoneMeta().Next,
        });
        return null;
    }

    /// <summary>What the popup shows after a game, taken before the streak itself is brought up to date.</summary>
    private StreakGameEndPopupContext BuildGameEndPopupContext(EventDetail details) => new()
    {
        Streak = Event, State = details.State ?? FeatureUserState.USER_ACTIVE, CurrentLife = Event.currLife,
        NewLife = details.Lives?.TotalLives ?? Event.currLife, CurrentPoints = Event.currPoint, DP = (int)(details.DP ?? 0),
    };

    private void HandleGameSceneUI()
    {
        if (GameController.Instance.Game is not { IsOfflineGame: false } game || GetGrantablePointsForCurrentGame(game) == 0)
        {
            _gameUI.Hide();
            return;
        }
        // Whoever plays on has let a broken streak go.
        if (Event.state == FeatureUserState.USER_PAUSED)
            Update(player => (player.Points, player.State) = (player.Points - Event.normalizedPoints, FeatureUserState.USER_ACTIVE));
        _gameUI.Show(game, Event.currPoint);
    }

    private int GetGrantablePointsForCurrentGame(Game game) => GetStreakPointsForRuleGameAndBet(game.RuleType, game.GameType, game.BetAmount);

    private IEnumerator ShowGameEndPopup(StreakGameEndPopupContext context)
    {
        yield return Wait.Seconds(ResultDelay);
        yield return _gameUI.AnimateSelfStreak();
        _gameUI.Hide();
        StreakGsPopup.Show(context, _ => IsGsBlocked = false);
    }

    public bool OnUserGameLeave(Action onLoseStreak)
    {
        if (GameController.Instance.Game is not { } game || !CanShowUserLeaveScreen(game)) return false;
        IsGsBlocked = true;
        StreakGsPopup.Show(StreakGameEndPopupContext.OfLeaving(Event, game.BetAmount, onLoseStreak), _ => IsGsBlocked = false);
        return true;
    }

    /// <summary>Whether leaving would cost something: a win counts, and there are points since the last milestone.</summary>
    private bool CanShowUserLeaveScreen(Game game) =>
        game.IsActive() && game.MyIndex >= 0 && !game.HasPlayerWon(game.MyIndex) && GetGrantablePointsForCurrentGame(game) > 0 && !Event.IsAtMileStone;

    private void LeaveTable()
    {
        result_?.Stop();
        IsGsBlocked = false;
        _gameUI.Hide();
    }
}
