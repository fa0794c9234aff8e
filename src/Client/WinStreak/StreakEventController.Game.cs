using System.Collections;

namespace Duzu;

// At the table: who is on a streak, what the game has done to the own one, and what leaving would do.
public sealed partial class StreakEventController : IGameFeatureDataHandler, IEventMultiplierHandler
{
    /// <summary>The last move is seen first.</summary>
    private const float ResultDelay = 3;

    private readonly StreakEventGameUI gameUI_ = new();
    private StreaksAtTable atTable_ = new();
    private Routine? result_;

    public string FeatureKey => StreaksAtTable.Key;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    /// <summary>The result of the game waits.</summary>
    public bool IsGsBlocked { get; private set; }

    /// <summary>Before the first game, and again with every login.</summary>
    internal void TakePart()
    {
        GameController.Instance.FeatureData.Register(this);
        GameController.Instance.HoldResultWhile(() => IsGsBlocked);
        GameController.Instance.WarnWhoLeaves = OnUserGameLeave;
    }

    /// <summary>Whoever chooses a bet sees what a win would count.</summary>
    private void ShowAtBets()
    {
        if (IsStreakEventActive) EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.STREAK, this);
        else EventsMultiplierController.Instance.UnRegisterHandlers(EventMultiplierEvents.STREAK);
    }

    public bool CheckEventIsActive(int ruleType, int gameType) => Event.gameConfigs.IsGameRuleEligible((RuleType)ruleType, (GameType)gameType);

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = 1;
        return false;
    }

    protected override void OnEnabled()
    {
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameStart, ShowBadges);
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameReset, LeaveTable);
    }

    protected override void OnDisabled()
    {
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameStart, ShowBadges);
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameReset, LeaveTable);
    }

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        foreach (var told in featureData.IsObject ? [featureData] : featureData.ToArray())
        {
            atTable_ = Records.Read<StreaksAtTable>(told);
            if (atTable_.result is not { } result)
            {
                // Whoever plays on has let a broken streak go.
                if (Event.state == FeatureUserState.USER_PAUSED && sourcePacketType == typeof(BootCollectPacket)) Take(new StreakResult { EP = Event.Kept, State = FeatureUserState.USER_ACTIVE });
                continue;
            }
            var before = StreakGameEndPopupContext.Of(Event, result);
            Take(result);
            if (sourcePacketType == typeof(GameEndPacket))
            {
                IsGsBlocked = true;
                result_ = StartRoutine(ShowResult(before));
            }
            // The others play on: nothing may cover their game.
            else if (before.DP > 0) SliderNotificationController.Instance.Show(new BaseProgressionInfo
            {
                title_token = LanguageManager.Instance.GetText("STREAK_EVENT_TOKEN"), featureSprite = "Art/torch", milestonText = $"+{before.DP}", from = before.CurrentPoints, to = Event.points, max = Event.Next?.Target ?? Event.points,
            });
        }
    }

    private void ShowBadges()
    {
        if (GameController.Instance.Game is { IsOfflineGame: false } game && PointsHere(game) > 0) gameUI_.Show(game, atTable_.points, Event.points);
        else gameUI_.Hide();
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
        if (GameController.Instance.Game is not { } game || !game.IsActive() || game.MyIndex < 0 || game.HasPlayerWon(game.MyIndex) || PointsHere(game) == 0 || Event.points == Event.Kept) return false;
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
