/*
 * Clears, builds and starts the table. ActionInitializeBoard sets up the scene, the board and the
 * players in that order, and if the match is already running it has ActionStartGame follow in the
 * next frame. ActionStartGame tidies the seats, stops the countdown and sets turn and timer. The
 * reset steps only clear, and need a board that is initialised.
 */
namespace Duzu;

/// <summary>Takes everything of the last match off the table.</summary>
public class ActionResetGameScene : BoardAction
{
    public static ActionResetGameScene Create() => new();
    public override bool IsQueueable() => false;
    /// <summary>
    /// Start uses the board's parts without null checks and relies on this.
    /// </summary>
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        Run(ActionDisableAllPlayers.Create(false, false));
        Pawns!.RemoveAllPawns();
        PersistentComponent!.RushTimer.DisableTimer();
        PersistentComponent.InGameHudComponent.ClearHint();
        Run(ActionStopTileHighlight.Create());
    }
}

public sealed class ActionResetRushGameScene : ActionResetGameScene
{
    public static new ActionResetRushGameScene Create() => new();
}

/// <summary>Builds the board and seats everybody, from the match as it is now.</summary>
public sealed class ActionInitializeBoard : BoardAction
{
    /// <summary>
    /// Handed on to InitializeBoard, which decides what it means for a board that is already set.
    /// </summary>
    private bool forceResetBoard;

    public static ActionInitializeBoard Create(bool reset) => new() { forceResetBoard = reset };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (!PersistentComponent.Exists() || Game is not { } game)
        {
            TWLogger.Log("ActionInitializeBoard persistantComp null");
            // This step is queueable, so it reports its end even when there is nothing to build.
            OnComplete();
            return;
        }
        // Has to come first: the board and the player controller are used right after it.
        PersistentComponent.InitGameSceneComponents(GameController.Instance.InputDispatcher);
        DuzuCache.shouldJoinOldRoom = true;
        // In a rematch the popups stay up.
        if (!game.IsInRematch()) ActionController.Instance.RunActionInNextFrame(ActionHideAllPopup.Create());
        Board!.InitializeBoard(forceResetBoard);
        // All seats are switched off first and the players of the match added after it, so a seat
        // that has become empty stays off.
        Run(ActionDisableAllPlayers.Create(false, false));
        PersistentComponent.PlayerController.InitializePlayers(GameController.Instance.RuleType);
        foreach (var player in game.PlayersList)
            if (game.GetPlayerByIndex(player.Index) != null) Run(ActionAddPlayerToGame.Create(player.Index));
        // Waits a frame so that the rest of this method, with auto play and the display, is done
        // first. False because play goes on here and doesn't begin: no start sound and no partial
        // clean-up.
        if (game.IsActive()) ActionController.Instance.RunActionInNextFrame(ActionStartGame.Create(false));
        if (game.GetMyPlayer() is { } me) Run(ActionAutoBot.Create(me.Index, me.AutoPlay));
        Run(ActionUpdateInGameHud.Create());
        OnComplete();
    }
}

/// <summary>Play begins, or goes on after the table was built anew.</summary>
public sealed class ActionStartGame : BoardAction
{
    /// <summary>
    /// True when play really begins. It brings the partial clean-up of taken seats and the start
    /// sound, and is passed on to the rush timer.
    /// </summary>
    private bool gameStart_;

    public static ActionStartGame Create(bool gameStart) => new() { gameStart_ = gameStart };
    public override bool IsQueueable() => false;

    public override void Start()
    {
        if (!PersistentComponent.Exists() || Game is not { } game) return;
        var index = game.CurrentIndex;
        if (index == -1)
        {
            TWLogger.Log("ActionStartGame: current index -1");
            TW.StatsController.CountV2("debug", 0, "start_invalid_index");
        }
        // Empty seats are always cleaned up, taken ones only in part and only at a real start.
        // With players at 0 and 2, seats 1 and 3 are cleared, and 0 and 2 keep their state when
        // the table was merely rebuilt.
        for (var seat = 0; seat < 4; seat++)
        {
            if (game.GetPlayerByIndex(seat) == null) Run(ActionPlayerCleanUp.Create(seat));
            else if (gameStart_) Run(ActionPlayerCleanUpPartial.Create(seat));
        }
        Run(ActionSetPlayerTurn.Create(index, false, true));
        // Clears the waiting message and the 2v2 display before the turn timer starts.
        Run(ActionStopCountDown.Create());
        Run(ActionStackAllPawn.Create());
        Run(ActionStartPlayerTimer.Create(index, game.TurnTimer, false, false, "game_start"));
        Run(ActionUpdateInGameHud.Create());
        if (gameStart_) Play(SOUNDS.BASE);
        if (SceneController.Instance.isGameScene()) ActionController.Instance.RunActionInNextFrame(ActionHideAllPopup.Create());
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        Run(ActionUpdateRushTimer.Create(gameStart_));
    }
}

public sealed class ActionStartCountDown : BoardAction
{
    public static ActionStartCountDown Create() => new();
    public override bool IsQueueable() => false;
    public override void Start() => Board?.OnCountDownStart();
}

public sealed class ActionStopCountDown : BoardAction
{
    public static ActionStopCountDown Create() => new();
    public override bool IsQueueable() => false;

    /// <summary>
    /// Also runs when no countdown was shown, as ActionStartGame calls it each time; the empty text
    /// and NONE then simply leave the message blank.
    /// </summary>
    public override void Start()
    {
        Run(ActionShow2v2PreGameStart.Create(false));
        Board?.changeGameMessageAndReconnectionState("", ReconnectionUIState.NONE);
    }
}
