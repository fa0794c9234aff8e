using System.Collections;

namespace Duzu;

// What arrives, and who handles it. Features add their own messages with Handle.
public sealed partial class GameController
{
    private readonly Dictionary<Type, Action<InGamePacket>> handlers_ = [];
    private Routine? GameSceneInitialization;
    /// <summary>The step with which the lobby opens next.</summary>
    private IAction? nextStart_;

    /// <summary>Sets the handler for the messages of a class. Messages without a handler are ignored.</summary>
    public void Handle<T>(Action<T> handler) where T : InGamePacket => handlers_[typeof(T)] = packet => handler((T)packet);

    /// <summary>Told when the match has handled a message, and has queued what there is to see of it.</summary>
    public News<InGamePacket> Processed { get; } = new();

    public void ProcessMessage(InGamePacket packet)
    {
        handlers_.GetValueOrDefault(packet.GetType())?.Invoke(packet);
        Processed.Tell(packet);
    }

    private void RegisterHandlers()
    {
        Handle<RoomJoinAckPacket>(ProcessRoomJoin);
        Handle<ReconnectAckPacket>(ProcessReconnectAck);
        Handle<ReinitializeAckPacket>(ProcessReinitializeAck);
        Handle<RoomJoinUpdatePacket>(ProcessRoomJoinUpdate);
        Handle<RoomUpdatePacket>(update => { if (update.HackyPacket is { } inner) ProcessMessage(inner); });
        Handle<JoinTablePacket>(ProcessSitOnTablePacket);
        Handle<CountdownStartPacket>(ProcessCountDownPacket);
        Handle<UserLeavePacket>(ProcessUserLeave);
        Handle<CloseConnectionAckPacket>(ProcessCloseConnectionAck);
        Handle<ForceKickPacket>(ProcessForceKickPacket);
        Handle<UserStartPacket>(_ => TWLogger.Log("GameController::ProcessMessage Process UserStartPacket MATCH NOT STARTING"));
        Handle<StandupPacket>(packet => currentRule?.ProcessStandUp(packet));
        Handle<BootCollectPacket>(ProcessGameStartPacket);
        Handle<CommonPopupPacket>(ProcessCommonPopup);
        Handle<HeartBeatPacket>(_ => ProcessHeartbeatPacket());
        Handle<InGameFeatureAckPacket>(packet =>
        {
            if (packet.Purse is { } owned) UserController.Instance.Purse.Take(owned);
            FeatureData.DispatchInGameFeatureAck(packet.FeatureKey, packet.FeatureData ?? JSONNode.None);
        });
        RegisterTurnHandlers();
        RegisterRematchHandlers();
        RematchPlugin.Register();
        RegisterBelongings();
    }

    private void ProcessCountDownPacket(CountdownStartPacket packet)
    {
        if (IsFor(packet.RoomId)) currentRule!.ProcessCountDownStart(packet);
    }

    private static void ProcessCommonPopup(CommonPopupPacket packet)
    {
        // Without a word there is nothing to say.
        if (packet.Popup is not { IsObject: true } popup || popup["Title"].Text.Length + popup["Message"].Text.Length == 0) return;
        // The popup reads its content when it starts.
        DuzuCache.CommonPopupData = popup;
        ActionShowCommonPopup.Create().RunAction();
    }

    /// <summary>Whether a message is for the present room. One for another room has come too late, and is ignored.</summary>
    internal bool IsFor(string roomId) => Game is { } game && game.RoomId == roomId;

    private void ProcessRoomJoin(RoomJoinAckPacket packet)
    {
        TimeLogger.Instance.LogNonUserAction(TimeLogger.NewUserJourney.ROOM_JOIN_ACK_RECEIVED);
        if (!Start.Values.OfflineGame) CountJoin();
        resetOnRoomJoin();
        // The table names its next game as soon as somebody asks for it: until that runs, the last one counts.
        var isStartMissed = packet is ReconnectAckPacket && Game is { } known && (RoomState)packet.State is RoomState.ACTIVE or RoomState.WAITING_FOR_REMATCH
            && (known.InstanceId != packet.InstanceId || !known.IsActive() && !known.IsWaitingForRematch());
        if (packet is not ReconnectAckPacket || isStartMissed) RememberXp();
        serverConnHandler_.StopTryReconnect();

        var missed = Game is { IsOfflineGame: false } before && before.IsActive() && before.RoomId == packet.RoomId ? before.InstanceId : "";
        // The others have asked for another game meanwhile: the captures of the last one are kept now.
        if (Game?.InstanceId != packet.InstanceId) KeepCaptures();
        var game = new Game(packet, Start.Values.OfflineGame, Pid);
        // While the player was away, a pawn may have taken the signs that lay on the board.
        if (packet is not ReconnectAckPacket || game.SeatedPlayers.Any(player => player.PawnPos.Any(pawn => pawn.Value != BoardPosition.InBase)))
            BoardIntroItemController.Instance.Reset(true);
        game.IsFinishShown = packet is ReconnectAckPacket && Game is { IsFinishShown: true };
        currentRule = GameRuleFactory.createGameRulehandler(game, this, InputDispatcher);
        if (packet.PlayerCurrency is { } cash && game.GetMyPlayer() is { } me) me.Cash = cash;
        CalculateShiftIndex();
        Start.TakeColorOf(game.MyIndex);
        ActionController.Instance.StopAllActions(true);
        // A result that is on show may be asking the player.
        if (game.IsGameOver && !(game.IsInRematch() && ResultPopups.IsShown))
            currentRule.ShowResult(new(packet.WinMeta, packet.IsRematchAvailable, packet.RematchTimer));
        else currentRule.Initialize(false);

        if (Start.Values.OfflineGame) local_.AddNextPlayerOrStartForOfflineGame();
        else
        {
            Servers.RememberServer();
            DuzuCache.LastTableColor = $"{game.RoomId} {PawnSelectionController.ToName(Start.Color)}";
            // A lesson counts when it's over: until then the player is new to the game.
            if (packet.FtueGameMeta != null) countedGame_ = packet.InstanceId;
            // The line may have been away as the game began.
            else if (game.IsActive() || packet is not ReconnectAckPacket && !game.IsPrivate()) CountGame();
        }
        // Only now: a player whom no table has let in still has their first game before them. A lesson says by itself when it's over.
        if (packet.FtueGameMeta == null) DuzuCache.FirstGameLoadDone |= !GameStart.IsFirstGameToBeFinished;
        if (isStartMissed) GameStartMissed.Tell(game);
        if (!SceneController.Instance.IsInGame()) SceneController.Instance.loadGameScene();
        // The player was invited to a higher bet, and may be the reason why it's lower now.
        if (packet is not ReconnectAckPacket && game.IsPrivate() && game.BetAmount < Start.Values.BetAmount) TellOfNewBet();
        serverConnHandler_.RefreshHeartBeatChecks();
        lastGameGenusValue = packet.InstanceId;
        if (missed.Length > 0 && game.IsGameOver) OnGameOver(new()
        {
            RoomId = packet.RoomId, InstanceId = missed, WinMeta = packet.WinMeta, IsRematchAvailable = packet.IsRematchAvailable,
        });
        TWLogger.Log($"GameController::ProcessRoomJoin gameModel initialized: {packet.InstanceId}");
    }

    private string countedGame_ = "";

    /// <summary>Counts the game once among those that the player has played.</summary>
    private void CountGame()
    {
        if (countedGame_ == Game!.InstanceId) return;
        countedGame_ = Game.InstanceId;
        UserController.GetCurrentUser()?.IncrementGamesPlayed(Game.RuleType, Game.GameType);
    }

    /// <summary>The game as features and statistics refer to it, also after its end.</summary>
    public string lastGameGenusValue { get; private set; } = "NOT_AVAILABLE";

    /// <summary>Begins the game in its scene, whose components are there only at the end of its first frame.</summary>
    private void OnGameSceneLoaded(Scene scene)
    {
        ActionController.Instance.StopAllActions(true);
        GameSceneInitialization?.Stop();
        GameSceneInitialization = StartRoutine(InitializeAtEndOfFrame());
        if (Game != null) LogFirstDay("visit", "game_scene_load", DZeroStatEvent.GameSceneLoad);

        IEnumerator InitializeAtEndOfFrame()
        {
            yield return Wait.EndOfFrame;
            if (currentRule == null) yield break;
            ActionController.Instance.StopAllActions(true);
            currentRule.Initialize(false);
            // The game may have begun, or ended, while the scene was loading.
            if (currentRule.Model.IsGameOver && currentRule.Model.WinMeta is { } win) currentRule.ShowResult(new(win, false, 0));
        }
    }

    private void OnLobbySceneLoaded(Scene scene)
    {
        GameSceneInitialization?.Stop();
        if (nextStart_ is not { } start) return;
        nextStart_ = null;
        ActionController.Instance.RunActionInNextFrame(start);
    }

    /// <summary>Lets the lobby, when it opens next, show the choice of a bet for this kind of table.</summary>
    public void ShowOnlineBetSelectionPopup()
    {
        if (Game is { } game) nextStart_ = ActionShowOnlineGamePopup.Create(game.RuleType, game.GameType, game.TeamPartnerType, Start.NextColor);
    }

    private void ProcessReconnectAck(ReconnectAckPacket packet)
    {
        // The player has left since the table was asked.
        if (IsScheduled(nameof(CloseGame))) return;
        if (packet.Success)
        {
            serverConnHandler_.gameReconnectionHandler.OnReconnectSuccess();
            ProcessRoomJoin(packet);
            currentRule!.ProcessReconnectAck();
            RematchPlugin.AskAgain();
            CountReconnect("succeeded", "same_game", packet.InstanceId);
            LogFirstDay("visit", "ftue_reconnected", null);
            return;
        }
        if (!ShouldReconnect()) return;
        CountReconnect("not_allowed");
        // Who has agreed to play again has paid for it, and the last result has gone.
        var playsAgain = Game is { } next && next.IsInCountDown() && (next.IsGameOver || next.MatchCount > 1);
        var isWaiting = !playsAgain && Game is { IsGameOver: false } waited && !waited.IsActive();
        if (isWaiting && !isTournamentRoom() && !IsPrivate() && Game!.TeamPartnerType != TeamPartnerType.FRIENDS)
        {
            // The table has begun without the player, who has paid nothing. Any other will do.
            startNextGame();
            return;
        }
        // Friends who play again no longer see the result, also when the table hasn't heard their yes.
        var waits = isWaiting && MyIndex >= 0 || IsPrivate() && Game!.IsInRematch() && !ResultPopups.IsShown;
        if (!waits && !playsAgain && Game is { IsGameOver: true })
        {
            serverConnHandler_.Disconnect();
            serverConnHandler_.Close();
            RematchPlugin.Fail();
            return;
        }
        if (waits) InLobby(() => Toast.Show("SEAT_LOST"));
        else
        {
            // A cup's match has no bet: it was entered once, for all rounds.
            var text = isTournamentRoom() ? "CUP_MATCH_ENDED_MEANWHILE" : "GAME_ENDED_MEANWHILE";
            InLobby(() => Tell("ERROR_POPUP_TITLE", text));
            // The player wanted emojis for that game.
            InventoryController.Instance.CanAutoPopupEmoji = false;
        }
        Disconnect(true, GameExitType.RECONNECT);
    }

    private static void CountReconnect(string kingdom, string phylum = "", string classs = "") =>
        TW.StatsController.CountV2("reconnect", 1, kingdom, phylum, classs);

    private void ProcessReinitializeAck(ReinitializeAckPacket packet)
    {
        if (!IsFor(packet.RoomId))
        {
            CountReconnect("reinit", "notInSameRoom", packet.RoomId);
            return;
        }
        CountReconnect("reinit", packet.RoomId, packet.ReplaceInfo?.NewPid ?? "noreplace");
        CountReplaced(packet);
        reinitializeRequests_ = 0;
        // The game's end couldn't be followed: only a reconnection brings its result.
        if (!Game!.IsGameOver && (RoomState)packet.State is RoomState.WAITING_FOR_REMATCH or RoomState.REMATCH)
            serverConnHandler_.ReconnectWithStats("lost_result");
        // Asked for just before the end: the result stays, also when another game has been asked for by now.
        else if (!Game.IsGameOver || Game.IsInCountDown()) currentRule!.ProcessReinitializeAck(packet);
    }

    /// <summary>Answers the server's heartbeat, unless an experiment says that the server does without.</summary>
    private void ProcessHeartbeatPacket()
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_STOP_HEARTBEAT_RESPONSE) <= 1)
            SendPacket(new HeartbeatClientAckPacket(), -1);
    }

    private void ProcessRoomJoinUpdate(RoomJoinUpdatePacket packet)
    {
        CountDebug("game_model_null", Game == null ? "package_state_null" : "ps_notnul", packet.Pid);
        if (currentRule?.ProcessRoomJoinUpdate(packet) == true)
        {
            OnBetAmtUpdated.Tell();
            TellOfNewBet();
        }
        if (currentRule != null && Start.Values.OfflineGame) local_.AddNextPlayerOrStartForOfflineGame();
    }

    private const string NewBet = "new bet";

    /// <summary>Tells of the table's new bet, after the newcomer has been seen.</summary>
    private void TellOfNewBet() => Schedule(NewBet, () => Run(
        ActionShowInGameGenericMsg.Create("PRIVATE_LOW_COIN_JOIN_INFO", 2, new() { ["COINS"] = Utils.GetLocaleNumber(GetBetAmount()) })), 1);

    /// <summary>Drops the message about the new bet: the question whether to play again names the bet, too.</summary>
    internal void KeepNewBet() => Cancel(NewBet);

    /// <summary>Told when the bet of a private table has changed.</summary>
    public static News OnBetAmtUpdated { get; } = new();

    private void ProcessSitOnTablePacket(JoinTablePacket packet)
    {
        if (!IsFor(packet.RoomId)) return;
        // The board is set up for the player's own seat, which must be known by then.
        if (packet.UserId == Pid)
        {
            indexShift_ = Math.Max(0, packet.Index);
            Start.TakeColorOf(packet.Index);
        }
        currentRule!.ProcessSitOnTablePacket(packet);
    }

    private void ProcessUserLeave(UserLeavePacket packet)
    {
        if (Game?.GetPlayerById(packet.Pid) is not { } player || player.IsPlayerLeave())
        {
            // The computer has their seat by now, or they had gone before: all that is new may be the host.
            if (packet.NewHostPid.Length > 0) Game?.ProcessUserLeave(packet);
            return;
        }
        TWLogger.Log("GameController::OnMessage ProcessUserLeave");
        Exit.OnOtherLeft();
        currentRule!.ProcessUserLeave(packet);
        if (IsLocalModeGame()) local_.OfflineLeaveTable(player.Pid);
    }

    private void ProcessGameStartPacket(BootCollectPacket packet)
    {
        if (!IsFor(packet.RoomId)) return;
        BoardIntroItemController.Instance.ProcessGameStartPacket(packet);
        currentRule!.ProcessGameStartPacket(packet);
        // The bet is gone from the purse.
        if (!IsOffline() && packet.PlayerInfoMap != null && GetMyPlayer() is { } me)
            UserController.Instance.UpdatePlayerEconomy(me.Coins, UserController.Unchanged);
        // At a private table friends may have met without playing, and who plays again hasn't joined anew.
        if (!IsOffline() && (Game!.IsPrivate() || packet.MatchCount > 1)) CountGame();
        RememberXp();
        UpdateGameSummary(false);
        DuzuCache.nPlusBucketCooldown++;
        LogFirstDay("visit", "ftue_game_start", DZeroStatEvent.FtueGameStart);
        EventTracker.Instance.OnNewGame();
        if (IsOffline()) TW.StatsController.CountV2("local_game", 1, "games_played", DuzuCache.Duid, Pid, packet.RoomId, Game!.InstanceId);
        WatchBots();
        lastGameGenusValue = packet.InstanceId.SanitizeOrFallback(lastGameGenusValue);
        if (!IsOffline()) BoardShowOffController.Instance.OnGameStart();
        GameStarted.Tell(Game!);
    }
}
