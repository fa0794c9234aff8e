namespace Duzu;

/// <summary>Shows how the game ended, or that one player has finished, when that is worth an interruption.</summary>
public sealed class ActionShowGameResultPopup : AbstractAction
{
    private WinMeta result_ = new();
    private bool isRushMode_, isGameOver_, showRematchOption_, justToRefresh_, rematchAvailable_;
    private long timer_;

    public static ActionShowGameResultPopup Create(WinMeta winMeta, bool isRushMode, bool isGameOver, bool showRematchOption, int timer, bool justToRefresh,
        bool rematchAvailable) => new()
        {
            result_ = winMeta, isRushMode_ = isRushMode, isGameOver_ = isGameOver, showRematchOption_ = showRematchOption, timer_ = Math.Max(0, timer),
            justToRefresh_ = justToRefresh, rematchAvailable_ = rematchAvailable,
        };

    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    private static GameController Games => GameController.Instance;
    /// <summary>The id with which the player has played: a newcomer who began without the server gets another one once it answers.</summary>
    private static string Pid => Games.Game?.GetMyPlayer()?.Pid ?? UserController.GetCurrentUser()?.Pid ?? "";

    public override void Start()
    {
        var game = PersistentComponent.Exists() ? Games.Game : null;
        // The game may have ended while this step waited for its turn.
        if (game is { IsGameOver: true, WinMeta: { } final }) (result_, isGameOver_) = (final, true);
        // Whoever has left meanwhile is in the lobby, where nothing leads out of a result.
        if (game == null || !Games.IsPresent || !isGameOver_ && !game.IsGameOver && !IsWorthShowing(game))
        {
            OnComplete();
            return;
        }
        ActionShowCrown.Create(result_).RunAction();
        PopupController.Instance.CreateAndGetPopupAsync(Games.IsTeamGame() ? ResultPopupTwoVTwo.GetResultPopupName() : ResultPopup.GetResultPopupName(), Show);
    }

    /// <summary>Whether a finish is worth an interruption. While others play on only the player's own one matters, and at one device everybody's.</summary>
    private bool IsWorthShowing(Game game) =>
        Games.IsLocalModeGame() || !game.IsFinishShown && result_.RewardsMeta.Find(line => line.UserId == Pid) is { Rank: > 0 } mine
            && (mine.Rank == 1 || game.IsPrivate() || Games.IsComputerMode());

    /// <summary>Whether the end of the game is on show: a line that is opened anew tells it again.</summary>
    private static readonly PerSession<bool> isEndShown_ = new(static () => false);

    private void Show(SceneObject? popup)
    {
        justToRefresh_ |= isGameOver_ && isEndShown_.Value && ResultPopups.IsShown;
        isEndShown_.Value = isGameOver_;
        if (!isGameOver_ && Games.Game is { } game) game.IsFinishShown = true;
        popup?.GetComponent<ResultPopupTwoVTwo>()?.SetResults(result_, justToRefresh_, isGameOver_ && showRematchOption_,
            isGameOver_ && rematchAvailable_, timer_);
        popup?.GetComponent<ResultPopup>()?.SetResults(result_, Pid, isRushMode_, isGameOver_, Games.IsOffline(), Games.IsComputerMode(), Games.IsPrivate(),
            showRematchOption_, timer_, justToRefresh_, rematchAvailable_);
        PopupController.Instance.ShowPopup(popup);
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameEndResultScreen);
        OnComplete();
    }
}
