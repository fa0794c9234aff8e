/*
 * Clears the table, builds it for a match and sets play going. ActionInitializeBoard works from
 * the current game: it places the board, adds the seated players and, if the game is already
 * active, queues ActionStartGame for the next frame. ActionStartGame brings seats, pawns, turn and
 * timer into line with the game; its flag tells a fresh start, with greeting and flying bets, from
 * a table built anew. Most steps here do their work by running smaller steps in a fixed order.
 */
namespace Duzu;

/// <summary>Takes everything of the last match off the table.</summary>
public sealed class ActionResetGameScene : BoardAction
{
    public static ActionResetGameScene Create() => new();
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        Run(ActionDisableAllPlayers.Create());
        Pawns!.RemoveAllPawns();
        PersistentComponent!.RushTimer.DisableTimer();
        PersistentComponent.InGameHudComponent.ClearHint();
        // The lit cells are listed on GameController and not on the board, so removing the pawns
        // does not put them out.
        Run(ActionStopTileHighlight.Create());
    }
}

/// <summary>Builds the board and seats everybody, from the match as it is now.</summary>
public sealed class ActionInitializeBoard : BoardAction
{
    private bool forceResetBoard;

    public static ActionInitializeBoard Create(bool reset) => new() { forceResetBoard = reset };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        // Completes even though nothing was built, so that the step does not stay open.
        if (!PersistentComponent.Exists() || Game is not { } game)
        {
            TWLogger.Log("ActionInitializeBoard persistantComp null");
            OnComplete();
            return;
        }
        PersistentComponent.InitGameSceneComponents(GameController.Instance.InputDispatcher);
        GameController.Instance.ShouldJoinOldRoom = true;
        Match.Last.RoomId = game.RoomId;
        // Popups stay open in a rematch, or while the private table popup keeps its list.
        if (!game.IsInRematch() && !BaseJoinPrivateTablePopup.KeepsList) ActionController.Instance.RunActionInNextFrame(ActionClosePopups.Create());
        // Of two set-ups at once the second finds the pawns of the first, on cells that go now.
        if (Pawns!.GetAllPawns().Count > 0) Pawns.RemoveAllPawns();
        Board!.InitializeBoard(forceResetBoard);
        BoardIntroItemController.Instance.RefreshBoardItemUI();
        Run(ActionDisableAllPlayers.Create());
        PersistentComponent.PlayerController.InitializePlayers();
        // True just for a public game that has neither begun nor ended. ActionStopCountDown later
        // runs the same step with false.
        Run(ActionShow2v2PreGameStart.Create(!game.IsPrivate() && !game.IsActive() && !game.IsGameOver));
        // Two parallel strings for the statistics, with one entry per listed player. If the second
        // of two players has no seat, seated becomes "1_0_", and that player is not added to the
        // table.
        var (players, seated) = ("", "");
        foreach (var player in game.PlayersList)
        {
            var hasSeat = game.GetPlayerByIndex(player.Index) != null;
            players += Utils.EndSubstring(player.Pid, 3) + "_";
            seated += hasSeat ? "1_" : "0_";
            if (hasSeat) Run(ActionAddPlayerToGame.Create(player.Index));
        }
        TW.StatsController.CountV2("debug", 1, "pawn_miss", "AIB", players, seated, game.InstanceId);
        // Waits a frame so that the rest of this method, with the seats and the display, is done
        // first. False means that the match is only picked up again: no greeting, and no bets in
        // flight.
        if (game.IsActive()) ActionController.Instance.RunActionInNextFrame(ActionStartGame.Create(false));
        if (game.GetMyPlayer() is { } me) Run(ActionAutoBot.Create(me.Index, me.AutoPlay));
        else TWLogger.Log("ActionInitializeBoard player null");
        Run(ActionUpdateInGameHud.Create());
        OnComplete();
    }
}

/// <summary>Closes all popups for the game, unless a player who is home before the others is still reading the result.</summary>
public sealed class ActionClosePopups : BoardAction
{
    public static ActionClosePopups Create() => new();

    public override void Start()
    {
        if (Game is not { IsFinishShown: true } || !ResultPopups.IsShown) PopupController.Instance.HideAllActivePopups();
    }
}

/// <summary>Lets play begin, or go on after the table was built anew.</summary>
public sealed class ActionStartGame : BoardAction
{
    private const float CoinFlight = 1.5f, GreetingStep = .035f;
    private const int CoinsOfASeat = 10;
    /// <summary>
    /// True when the match begins now, false when a running one is shown again.
    /// </summary>
    private bool gameStart_;

    public static ActionStartGame Create(bool gameStart) => new() { gameStart_ = gameStart };

    public override void Start()
    {
        if (!PersistentComponent.Exists() || Game is not { } game) return;
        var index = game.CurrentIndex;
        if (index == -1)
        {
            TWLogger.Log("ActionStartGame: current index -1");
            TW.StatsController.CountV2("debug", 0, "start_invalid_index");
        }
        for (var seat = 0; seat < 4; seat++)
        {
            // An empty seat is cleaned in both cases, a taken one only in part and only at a fresh
            // start.
            if (game.GetPlayerByIndex(seat) == null) Run(ActionPlayerCleanUp.Create(seat));
            else if (gameStart_) Run(ActionPlayerCleanUpPartial.Create(seat));
            // Where the pawns stand may have come only now.
            if (game.GetPlayerByIndex(seat) is { PawnPos.Count: > 0 } player && Pawns!.GetAllPawnsByPid(player.Pid) is { Count: 0 })
            {
                // Reached when the player's positions are known but none of their pawns is on the
                // table. A second start therefore does not double the pawns.
                Pawns.RemoveAllPawns(player.Pid);
                Pawns.IntializePawns(player);
            }
        }
        Run(ActionEnablePowerup.Create(MyIndex));
        Run(ActionSetPlayerTurn.Create(index));
        // Also takes away the 2v2 display and the message that ActionInitializeBoard or the
        // countdown may have left.
        Run(ActionStopCountDown.Create());
        Run(ActionStackAllPawn.Create());
        Run(ActionStartPlayerTimer.Create(index, game.TurnTimer, "game_start"));
        Run(ActionUpdateInGameHud.Create());
        if (gameStart_)
        {
            Play(SOUNDS.BASE);
            Greet();
            if (!game.IsOfflineGame) Utils.VibrateDevice();
        }
        if (GameController.Instance.IsComputerMode()) Utils.VibrateDevice();
        if (SceneController.Instance.isGameScene()) ActionController.Instance.RunActionInNextFrame(ActionClosePopups.Create());
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        // There is time for it now, and none when the last pawn is home.
        Engine.Art.Prepare("Art/backdrop-result");
        Run(ActionDisableInviteButtons.Create());
        // In the first case the Rush clock is left to AnimateCoins, which updates it once bets are
        // collected; otherwise it is updated at once.
        if (GameController.Instance.IsEligibleForNewPrivateGameFlow() && !GameController.Instance.IsDashModeGame()) AnimateCoins(game);
        else Run(ActionUpdateRushTimer.Create(gameStart_));
    }

    /// <summary>Lets the pawns hop once, one after the other round the table.</summary>
    private void Greet()
    {
        var pawns = Pawns!.GetAllPawns().ToArray();
        for (var i = 0; i < pawns.Length; i++)
        {
            var pawn = pawns[i];
            // Delays grow with the place in the list: with 16 pawns the last hops after 15 * .035
            // = .525 seconds. Target ties each call to its pawn.
            Tween.Call(i * GreetingStep, pawn.Jolt).Target(pawn);
        }
    }

    /// <summary>Lets everybody's bet fly into the pot; the clock of a Rush game waits for it.</summary>
    private void AnimateCoins(Game game)
    {
        var (holder, amount) = (PersistentComponent!, game.RoomInfo.WinAmount);
        // The pot is hidden when nothing is at stake.
        holder.GetTrophyContainer().SetActive(amount > 0);
        holder.SetWinAmtTxt(Utils.GetShortNumber(amount));
        foreach (var player in game.SeatedPlayers)
        {
            if (Seat(player.Index) is not { } seat) continue;
            // Without a bet, or when the table is only built anew, nothing flies and the seat
            // counts as collected right away.
            if (amount < 1 || !gameStart_)
            {
                Collected(seat);
                continue;
            }
            // The number of coins is the same whatever the bet. Each seat has its own flight and
            // its own callback, which comes after about 2.4 seconds.
            Run(ActionCoinFlyAnimation.Create(seat.getBetContainer().Frame.Position, holder.GetTrophyContainer().Frame.Position,
                holder.InGameHudComponent.Object, FLY_ANIMATION_TYPE.UP, CoinFlight, "coins",
                CoinsOfASeat, () => Collected(seat)));
        }
    }

    /// <summary>
    /// Runs once per seat, so the timer step runs as often as there are seats to collect from.
    /// </summary>
    private void Collected(PlayerComponent seat)
    {
        // The seat may have gone while its coins were in the air.
        if (!seat.Exists()) return;
        seat.getBetContainer().SetActive(false);
        Run(ActionUpdateRushTimer.Create(gameStart_));
    }
}

public sealed class ActionStartCountDown : BoardAction
{
    public static ActionStartCountDown Create() => new();
    public override void Start() => Board?.OnCountDownStart();
}

/// <summary>
/// Takes down what was shown before play: the 2v2 display, the message and the reconnection state.
/// ActionStartGame runs it whether or not a countdown was on; without a board only the first part
/// happens.
/// </summary>
public sealed class ActionStopCountDown : BoardAction
{
    public static ActionStopCountDown Create() => new();

    public override void Start()
    {
        Run(ActionShow2v2PreGameStart.Create(false));
        Board?.changeGameMessageAndReconnectionState("", ReconnectionUIState.NONE);
    }
}
