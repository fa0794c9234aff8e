using System.Collections;
using Vantor;

namespace Duzu;

// At the table: what the game has done to the streak, and what leaving would do.
public sealed partial class StreakEventController
{
    /// <summary>The last move is seen first.</summary>
    private const float ResultDelay = 3;

    private readonly StreakEventGameUI gameUI_ = new();
    private Routine? result_;

    /// <summary>The result of the game waits.</summary>
    public bool IsGsBlocked { get; private set; }

    internal void TakePart()
    {
        GameController.Instance.HoldResultWhile(() => IsGsBlocked);
        GameController.Instance.WarnWhoLeaves = OnUserGameLeave;
    }

    protected override void OnEnabled()
    {
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameStart, OnGameStarts);
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameReset, LeaveTable);
    }

    protected override void OnDisabled()
    {
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameStart, OnGameStarts);
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameReset, LeaveTable);
    }

    public override ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver)
    {
        // There is one event at a time.
        if (!data[GetLiveEventId()].IsObject) return null;
        var result = Records.Read<EventDetail>(data[GetLiveEventId()]);
        var before = StreakGameEndPopupContext.Of(Event, result);
        if (result.Result is { } waiting) HandleResultInfo(Of(waiting), isAll: false);
        Update(player =>
        {
            player.State = before.State;
            // A broken streak keeps its points until the player has decided.
            if (result.EP is { } points && before.State != FeatureUserState.USER_PAUSED) player.Points = (int)points;
            if (result.Lives != null) (player.Recovery ??= new()).Lives = result.Lives;
        });
        if (isOver)
        {
            IsGsBlocked = true;
            result_ = StartRoutine(ShowResult(before));
        }
        // The others play on: nothing may cover their game.
        else if (before.DP > 0) SliderNotificationController.Instance.Show(new BaseProgressionInfo
        {
            title_token = LanguageManager.Instance.GetText("STREAK_EVENT_TOKEN"), featureSprite = "Art/torch", milestonText = $"+{before.DP}", from = before.CurrentPoints, to = Event.currPoint, max = Event.Next?.Target ?? Event.currPoint,
        });
        return null;
    }

    private JSONNode Of(EventResult waiting)
    {
        var results = JSONNode.Object();
        results[GetIdWithSeason()] = Records.ToNode(waiting);
        return results;
    }

    private void OnGameStarts()
    {
        if (GameController.Instance.Game is not { IsOfflineGame: false } game || PointsHere(game) == 0)
        {
            gameUI_.Hide();
            return;
        }
        // Whoever plays on has let a broken streak go.
        if (Event.state == FeatureUserState.USER_PAUSED) Update(player => (player.Points, player.State) = (Event.Kept, FeatureUserState.USER_ACTIVE));
        gameUI_.Show(game, Event.currPoint);
    }

    private int PointsHere(Game game) => GetStreakPointsForRuleGameAndBet(game.RuleType, game.GameType, game.BetAmount);

    private IEnumerator ShowResult(StreakGameEndPopupContext context)
    {
        yield return Wait.Seconds(ResultDelay);
        yield return gameUI_.AnimateSelfStreak();
        gameUI_.Hide();
        StreakGsPopup.Show(context, () => IsGsBlocked = false);
    }

    /// <summary>The player wants to leave a game in which the streak is at stake.</summary>
    /// <returns>False when there is nothing to lose.</returns>
    private bool OnUserGameLeave(Action leave)
    {
        if (GameController.Instance.Game is not { } game || !game.IsActive() || game.MyIndex < 0 || game.HasPlayerWon(game.MyIndex) || PointsHere(game) == 0 || Event.currPoint == Event.Kept) return false;
        StreakGsPopup.Show(StreakGameEndPopupContext.OfLeaving(Event, game.BetAmount, leave), () => { });
        return true;
    }

    private void LeaveTable()
    {
        result_?.Stop();
        IsGsBlocked = false;
        gameUI_.Hide();
    }
}
