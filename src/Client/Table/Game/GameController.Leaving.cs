namespace Duzu;

/// <summary>What somebody would rather do than play on.</summary>
public enum ExitFromGameType { LEAVE_GAME = 0, PLAY_OFFLINE = 1, PLAY_ONLINE = 2, PLAY_WITH_FRIENDS = 3 }

public sealed partial class GameController
{
    private const int InvalidBetsForgiven = 4;
    /// <summary>Games won one after the other that are a pity to lose.</summary>
    private const int FewestWins = 2;
    /// <summary>The line may have died unnoticed.</summary>
    private const float LongestFarewell = 10;

    private long playerLeaveTimestamp_ = -1;
    private long gameEndTimestamp_ = -1;
    private int invalidbetRetryCount_;

    private void RegisterLeavingHandlers()
    {
        Handle<CloseConnectionAckPacket>(ProcessCloseConnectionAck);
        Handle<ForceKickPacket>(ProcessForceKickPacket);
    }

    /// <summary>Who leaves with the end still has a place on the board.</summary>
    public bool GameJustEndedWithLeave() => playerLeaveTimestamp_ >= 0 && gameEndTimestamp_ >= 0 && playerLeaveTimestamp_ - gameEndTimestamp_ < 2;

    /// <summary>Asks whether to leave the game, and says what that costs.</summary>
    public ActionShowGenericPopup QuestionToLeave(string title, Action leave, string leaveText, string stayText, bool showClose = false,
        PopupButtonColor leaveColour = PopupButtonColor.Green)
    {
        var isStakeLost = Game is { IsOfflineGame: false, BetAmount: > 0 } game && game.IsActive() && game.MyIndex >= 0 && !game.HasPlayerWon(game.MyIndex);
        var wins = GetMyPlayer()?.profileMeta.winStreak ?? 0;
        var args = new Dictionary<string, string> { ["COINS"] = Utils.GetLocaleNumber(GetBetAmount()), ["COUNT"] = $"{wins}" };
        return ActionShowGenericPopup.Create(title, !isStakeLost ? "LEAVE_GAME_CONFIRM_TEXT" : wins >= FewestWins ? "LEAVE_STREAK_LOST" : "LEAVE_STAKE_LOST",
            leave, null, leaveText, stayText, twoButtons: true, showClose: showClose,
            bodyArgs: isStakeLost ? args : null, primaryButtonColor: leaveColour);
    }

    /// <summary>The player sees how the match goes on.</summary>
    public bool IsPresent => !quittingGame && SceneController.Instance.IsInGame();

    /// <summary>Asks whether to leave a game in which somebody learns to play, and takes what for. Null in others.</summary>
    public Action<ExitFromGameType>? LeaveLesson { get; set; }
    /// <summary>The lesson still says what to tap.</summary>
    public Func<bool> IsLessonLeading { get; set; } = () => false;

    /// <summary>The leave button of the game scene.</summary>
    public void ManualUserLeaveGame(string surveyOptionId = "")
    {
        // On a line that is cut nobody answers; and a newcomer may be led back to the first choice at once.
        var isSentBack = UserController.goToFtueStartScreen
            && ExperimentController.Variant(ExperimentNames.DUZU_FTUE_START_SCREEN_BACK_BTN) == 2;
        var stays = !isSentBack && serverConnHandler_.IsSocketOpen() && FeatureList.Any(feature => feature.StaysAfterLeaving());
        LeaveTable(!stays, surveyOptionId);
    }

    public void LeaveTable(bool goToLobby, string surveyOptionId = "")
    {
        // The lobby would otherwise bring the player back to this table.
        ShouldJoinOldRoom = false;
        Disconnect(goToLobby, GameExitType.USER_SELECTION, surveyOptionId);
        QuittingGame(true);
        ActionController.Instance.StopAllActions(true);
    }

    public void QuittingGame(bool quitting)
    {
        quittingGame = quitting;
        StopWatchingBots();
    }

    public void Disconnect(bool goToLobby, GameExitType exitType = GameExitType.GAME_INTERNAL, string surveyOptionId = "") =>
        DisconnectInternal(false, goToLobby, exitType, surveyOptionId);

    /// <param name="forced">Without a word to the server, which knows already.</param>
    private void DisconnectInternal(bool forced, bool goToLobby, GameExitType exitType, string surveyOptionId)
    {
        TWLogger.Log($"GameController::DisconnectInternal::forced:{forced}-goToLobby:{goToLobby}-exitType:{exitType}");
        TW.StatsController.CountV2("events", 1, "gameExit", $"{exitType}", "False", "", getCurrentGameInstanceId());
        Start.End();
        StopWatchingBots();
        var connected = serverConnHandler_.IsSocketOpen();
        if (!forced) CloseWSConnection(exitType, surveyOptionId);
        serverConnHandler_.Disconnect();
        currentRule?.ResetActions(false);
        // An answer that doesn't come would leave the match standing.
        if (forced || Game == null || !IsOffline() && !connected) CloseGame();
        else Schedule(CloseGame, LongestFarewell);
        if (goToLobby) GoBack();
    }

    /// <summary>To where the player chooses what to play.</summary>
    private void GoBack()
    {
        if (!StartScreen.IsShown && !TryShowFtueStartScreenAfterDisconnect()) GotoLobbyInternal();
    }

    private static bool TryShowFtueStartScreenAfterDisconnect()
    {
        if (!UserController.goToFtueStartScreen || StartScreen.Current == null || SceneController.Instance.IsInLobby()) return false;
        ActionReturnToStartScreen.Create(withFriends: false).RunAction();
        return true;
    }

    private void CloseWSConnection(GameExitType exitType, string surveyOptionId)
    {
        if (Game is not { } game) return;
        // On the device the line of whoever still sits is the one that is heard.
        var speaker = game.IsOfflineGame ? game.SeatedPlayers.FirstOrDefault(player => player.Pid == Pid) ?? game.SeatedPlayers.FirstOrDefault() : null;
        SendPacket(new ClosePacket(speaker?.Pid ?? Pid, "", game.RoomId, (int)exitType, surveyOptionId), speaker?.Index ?? -1);
    }

    public void GotoLobbyInternal()
    {
        NextGamePlayedCount = 0;
        StopAllRoutines();
        if (!SceneController.Instance.IsInLobby()) ApplicationController.Instance.GoToLobby();
        else Run(ActionResetBetSelectPopup.Create());
    }

    /// <summary>The server has let the player go: what the match was worth is settled.</summary>
    private void ProcessCloseConnectionAck(CloseConnectionAckPacket packet)
    {
        TWLogger.Log($"GameController::ProcessCloseConnectionAck game becoming null:{Game?.InstanceId}");
        CountDebug("closeConnectionAck");
        GameController.Instance.ShouldJoinOldRoom = false;
        ActionController.Instance.StopAllActions(false);
        if (Game is { IsOfflineGame: false } game && UserController.GetCurrentUser() is { } user)
        {
            if (packet.Coins >= 0)
            {
                CountDebug("cb_coins", $"{user.Coins}", "closeAck", "", game.RoomId, packet.Coins);
                UserController.Instance.UpdatePlayerEconomy(packet.Coins, packet.Cash);
            }
        }
        KeepCaptures();
        CloseGame();
        if (packet.Coins >= 0) Run(ActionUpdateLobbyHud.Create(packet.Coins, packet.Cash, -1));
    }

    /// <summary>Puts those of the match into the player's profile, once.</summary>
    internal void KeepCaptures()
    {
        if (Game is not { IsOfflineGame: false } game || game.GetMyPlayer() is not { } me || UserController.GetCurrentUser() is not { } user) return;
        user.PawnCaptured += me.Captures;
        me.Captures = 0;
    }

    private void CloseGame()
    {
        var online = Game is { IsOfflineGame: false };
        currentRule?.Clean();
        DropGame();
        serverConnHandler_.Close();
        local_.CloseOfflinePlayers();
        if (!online) return;
        UserController.Instance.UpdatePersistantUserInfo();
        if (Network.Reachability == Reachability.NotReachable) return;
        UserController.Instance.FetchPlayerReceipt(true);
        FeatureList.Tell(feature => feature.OnGameLeft());
    }

    /// <summary>The server puts the player out of a table, or doesn't let them in.</summary>
    private void ProcessForceKickPacket(ForceKickPacket packet)
    {
        if (packet.RetryReceipt) CountDebug("user_null_kick", UserController.GetCurrentUser() == null ? "no_user_model" : "receipt_invalid");
        if (packet.InvalidBet) CountDebug("invalid_room", UserController.GetCurrentUser() == null ? "no_user_model" : "");
        var hasNoRematch = packet.flowId == ForceKickFlows.REMATCH_NOT_AVAILABLE;
        var isMatchLost = (ForceKickReason)packet.Reason is ForceKickReason.TOURNAMENT_MATCH_REJECTED or ForceKickReason.INVALID_TOURNAMENT_ROOM;
        var isPutOut = !isMatchLost && packet is { Disconnect: false, InvalidBet: false } && IsFor(packet.RoomId);
        if (hasNoRematch) RematchPlugin.ShowRematchFailurePopup(inLobby: isPutOut);

        if (isMatchLost) LoseTournamentMatch((ForceKickReason)packet.Reason);
        else if (packet.Disconnect) OnNoTable();
        else if (packet.InvalidBet) OnInvalidBet(packet.InstantFetchReceipt);
        else if (isPutOut) LeaveSeat(packet, isExplained: hasNoRematch);
        else OnOtherKick(packet);
    }

    private void LoseTournamentMatch(ForceKickReason reason)
    {
        // Before it's forgotten which match that was.
        if (reason == ForceKickReason.INVALID_TOURNAMENT_ROOM) TournamentMatchRefused.Tell();
        serverConnHandler_.StopTryReconnect();
        serverConnHandler_.Disconnect();
        serverConnHandler_.Close();
        Start.ClearLastTryRoomJoin();
    }

    private void OnNoTable()
    {
        CountDebug("kick_disonnect");
        FailJoin("GAME_UNAVAILABLE");
        ((IRoomSwitcher)this).OnPrivateTableError(false);
        Run(ActionHidePopup.Create(POPUPS.PRIVATE_CODE_ENTRY));
    }

    /// <summary>The server tries other tables by itself; only when that goes on for long the player must know.</summary>
    /// <param name="isClosed">Nobody can play for that bet any more.</param>
    private void OnInvalidBet(bool isClosed)
    {
        if (!isClosed && ++invalidbetRetryCount_ <= InvalidBetsForgiven) return;
        OnlineGameStartPopupResolver.Hide();
        FailJoin(isClosed ? "BET_CLOSED" : "JOIN_FAILED");
    }

    private void LeaveSeat(ForceKickPacket packet, bool isExplained)
    {
        if (!isExplained) InLobby(() => Toast.Show("SEAT_LOST"));
        if (packet.Coins > 0)
        {
            CountDebug("cb_coins", $"{UserController.GetCurrentUser()?.Coins}", "forceKick", "", packet.RoomId, packet.Coins);
            UserController.Instance.UpdatePlayerEconomy(packet.Coins, -1);
        }
        RouterForceKick();
    }

    /// <summary>From a table that the player has left, or before there was any.</summary>
    private void OnOtherKick(ForceKickPacket packet)
    {
        CountDebug("kick_diffRoom", getCurrentGameInstanceId(), packet.RoomId, "False");
        serverConnHandler_.LogConnectionState();
        if (Game != null) UserController.Instance.FetchPlayerReceipt(false);
        // A receipt holds for some hours: after a night in the lobby the first join needs another one.
        else if (packet.RetryReceipt && Start.IsJoining)
        {
            if (UserController.GetCurrentUser() is { } user) user.Receipt = "";
            Start.FetchReceiptAndRetry();
        }
    }

    /// <summary>Ends the game here without a word to its table. Who has signed in on another device can go on with it there.</summary>
    public void RouterForceKick()
    {
        if (Game == null) return;
        ShouldJoinOldRoom = false;
        currentRule!.ResetActions(true);
        ActionController.Instance.StopAllActions(true);
        DisconnectInternal(true, true, GameExitType.FORCE_KICK, "");
    }

    private void FailJoin(string message)
    {
        Start.End();
        serverConnHandler_.Disconnect();
        serverConnHandler_.Close();
        UserController.Instance.FetchPlayerReceipt(false);
        Tell("ERROR_POPUP_TITLE", message);
    }
}
