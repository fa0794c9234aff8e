using static Duzu.GameController;

namespace Duzu;

/// <summary>What somebody would rather do than play on.</summary>
public enum ExitFromGameType { LEAVE_GAME = 0, PLAY_OFFLINE = 1, PLAY_ONLINE = 2, PLAY_WITH_FRIENDS = 3 }

/// <summary>The ways out of a match: what they cost, how the table hears of it, and how it puts somebody out.</summary>
public sealed class GameExit(GameController match, GameConnectionHandler link)
{
    private const int InvalidBetsForgiven = 4;
    /// <summary>From this many wins in a row, the question whether to leave warns that the streak is lost.</summary>
    private const int FewestWins = 2;
    /// <summary>Seconds after which a match that the player leaves is closed without the table's answer: the line may have died unnoticed.</summary>
    private const float LongestFarewell = 10;
    private const long TogetherWithEnd = 2;

    private long playerLeaveTimestamp_ = -1;
    private long gameEndTimestamp_ = -1;
    private int invalidbetRetryCount_;

    /// <summary>
    /// Whether the last player who left did so before the game's end, or less than two seconds after it: their seat then shows that they have left, and isn't
    /// cleared.
    /// </summary>
    public bool GameJustEndedWithLeave() =>
        playerLeaveTimestamp_ >= 0 && gameEndTimestamp_ >= 0 && playerLeaveTimestamp_ - gameEndTimestamp_ < TogetherWithEnd;

    /// <summary>The table whose running game the player has left, and which may not have heard it; empty once an online table has let them in.</summary>
    internal string LeftTable { get; private set; } = "";

    internal void OnOtherLeft() => playerLeaveTimestamp_ = Utils.SecondsNow();
    internal void OnGameEnd() => gameEndTimestamp_ = Utils.SecondsNow();

    /// <summary>Forgets failed attempts: a table has let the player in. Only an online one passes by the table that they have left.</summary>
    internal void OnJoin()
    {
        invalidbetRetryCount_ = 0;
        if (!match.Start.Values.OfflineGame) LeftTable = "";
    }

    internal void Ask(Action leave, bool forTable, Action confirm)
    {
        if (!forTable && match.LeaveLesson is { } lesson)
        {
            lesson(ExitFromGameType.LEAVE_GAME);
            return;
        }
        if (FeatureList.Any(feature => feature.WarnWhoLeaves(leave))) return;
        ActionShowGenericPopup.Create(forTable ? "SWITCH_TABLE_POPUP_TABLE" : "EXIT_TO_LOBBY", Cost, confirm, null,
            forTable ? "SWITCH_TABLE" : "LEAVE_GAME_TOKEN", forTable ? "BACK_TO_GAME" : "CANCEL_TOKEN", twoButtons: true, showClose: true,
            bodyArgs: new() { ["COINS"] = Utils.GetLocaleNumber(match.GetBetAmount()), ["COUNT"] = $"{Wins}" }, primaryButtonColor: PopupButtonColor.Red)
            .RunAction();
    }

    private int Wins => match.GetMyPlayer()?.profileMeta.winStreak ?? 0;

    /// <summary>The text that says what leaving costs.</summary>
    private string Cost
    {
        get
        {
            const string nothing = "LEAVE_GAME_CONFIRM_TEXT";
            if (match.Game is not { IsOfflineGame: false, MyIndex: >= 0 } game || game.HasPlayerWon(game.MyIndex)) return nothing;
            // Once the rival has come, whoever leaves loses the cup's match.
            if (match.isTournamentRoom()) return game.IsActive() || game.IsInCountDown() ? "LEAVE_CUP_LOST" : nothing;
            // What friends have put in is for the last to go.
            if (game.IsPrivate() && game.PeopleHere < 2) return nothing;
            return !game.IsActive() || game.BetAmount <= 0 ? nothing : Wins >= FewestWins ? "LEAVE_STREAK_LOST" : "LEAVE_STAKE_LOST";
        }
    }

    /// <summary>Leaves the game by the game scene's button.</summary>
    public void ManualUserLeaveGame(string surveyOptionId)
    {
        // On a line that is cut nobody answers; and a newcomer may be led back to the first choice at once.
        var isSentBack = UserController.goToFtueStartScreen
            && ExperimentController.Variant(ExperimentNames.DUZU_FTUE_START_SCREEN_BACK_BTN) == 2;
        var stays = !isSentBack && link.IsSocketOpen() && FeatureList.Any(feature => feature.StaysAfterLeaving());
        LeaveTable(!stays, surveyOptionId);
    }

    public void LeaveTable(bool goToLobby, string surveyOptionId)
    {
        // The lobby would otherwise bring the player back to this table.
        match.ShouldJoinOldRoom = false;
        if (match.Game is { IsOfflineGame: false } game && game.IsActive() && !match.isTournamentRoom()) LeftTable = game.RoomId;
        DisconnectInternal(false, goToLobby, GameExitType.USER_SELECTION, surveyOptionId);
        match.QuittingGame(true);
        ActionController.Instance.StopAllActions(true);
    }

    /// <param name="forced">Whether the server isn't told, because it knows already.</param>
    /// <param name="goToLobby">Whether the player goes to the lobby, or to where newcomers choose what to play.</param>
    /// <param name="exitType">The reason.</param>
    /// <param name="surveyOptionId">What the player has answered when asked why.</param>
    internal void DisconnectInternal(bool forced, bool goToLobby, GameExitType exitType, string surveyOptionId)
    {
        TWLogger.Log($"GameController::DisconnectInternal::forced:{forced}-goToLobby:{goToLobby}-exitType:{exitType}");
        TW.StatsController.CountV2("events", 1, "gameExit", $"{exitType}", "False", "", match.getCurrentGameInstanceId());
        match.Start.End();
        match.StopWatchingBots();
        var connected = link.IsSocketOpen();
        // A game that broke off isn't one to be asked about as after a victory.
        if (match.Game is { IsOfflineGame: false, IsGameOver: false } && (!connected || exitType == GameExitType.RECONNECT)) Match.Last.FinalRank = -1;
        if (!forced) match.CloseWSConnection(exitType, surveyOptionId);
        link.Disconnect();
        match.CurrentGameHandler?.ResetActions(false);
        // An answer that doesn't come would leave the match standing.
        if (forced || match.Game == null || !match.IsOffline() && !connected) match.CloseGame();
        else match.Schedule(match.CloseGame, LongestFarewell);
        if (goToLobby) match.GoBack();
    }

    /// <summary>
    /// Gives up the seat when the window closes, so that it's free at once and nobody pays for it. The player keeps a seat in a cup's match, or in a running
    /// game in which they aren't home yet, as they can come back to it.
    /// </summary>
    internal void OnQuit()
    {
        if (match.Game is not { IsOfflineGame: false } game || game.IsActive() && !game.HasPlayerWon(game.MyIndex) || match.isTournamentRoom()) return;
        match.CloseWSConnection(GameExitType.USER_SELECTION, "");
        link.Close();
    }

    /// <summary>Ends the match once the server has let the player go, and has settled what it was worth.</summary>
    internal void ProcessCloseConnectionAck(CloseConnectionAckPacket packet)
    {
        TWLogger.Log($"GameController::ProcessCloseConnectionAck game becoming null:{match.Game?.InstanceId}");
        CountDebug("closeConnectionAck");
        match.ShouldJoinOldRoom = false;
        ActionController.Instance.StopAllActions(false);
        if (match.Game is { IsOfflineGame: false } game && UserController.GetCurrentUser() is { } user && packet.Coins >= 0)
        {
            CountDebug("cb_coins", $"{user.Coins}", "closeAck", "", game.RoomId, packet.Coins);
            UserController.Instance.UpdatePlayerEconomy(packet.Coins, packet.Cash);
        }
        match.KeepCaptures();
        match.CloseGame();
        if (packet.Coins >= 0) ActionUpdateLobbyHud.Create().RunAction();
    }

    /// <summary>Takes the player out of a table, or tells why the server doesn't let them in.</summary>
    internal void ProcessForceKickPacket(ForceKickPacket packet)
    {
        if (packet.RetryReceipt) CountDebug("user_null_kick", UserController.GetCurrentUser() == null ? "no_user_model" : "receipt_invalid");
        if (packet.InvalidBet) CountDebug("invalid_room", UserController.GetCurrentUser() == null ? "no_user_model" : "");
        var hasNoRematch = packet.flowId == ForceKickFlows.REMATCH_NOT_AVAILABLE;
        var isMatchLost = (ForceKickReason)packet.Reason is ForceKickReason.TOURNAMENT_MATCH_REJECTED or ForceKickReason.INVALID_TOURNAMENT_ROOM;
        var isPutOut = !isMatchLost && packet is { Disconnect: false, InvalidBet: false } && match.IsFor(packet.RoomId);
        if (hasNoRematch) match.RematchPlugin.ShowRematchFailurePopup(inLobby: isPutOut);

        if (isMatchLost) LoseTournamentMatch((ForceKickReason)packet.Reason);
        else if (packet.Disconnect) OnNoTable();
        else if (packet.InvalidBet) OnInvalidBet(packet);
        else if (isPutOut) LeaveSeat(packet, isExplained: hasNoRematch || match.RematchPlugin.HasDeclined);
        else OnOtherKick(packet);
    }

    private void LoseTournamentMatch(ForceKickReason reason)
    {
        // Before it's forgotten which match that was.
        if (reason == ForceKickReason.INVALID_TOURNAMENT_ROOM) match.TournamentMatchRefused.Tell();
        link.StopTryReconnect();
        link.Disconnect();
        link.Close();
        match.Start.ClearLastTryRoomJoin();
    }

    private void OnNoTable()
    {
        CountDebug("kick_disonnect");
        FailJoin("GAME_UNAVAILABLE");
        ((IRoomSwitcher)match).OnPrivateTableError(false);
        ActionHidePopup.Create(POPUPS.PRIVATE_CODE_ENTRY).RunAction();
    }

    /// <summary>Tells the player that no table takes their bet. The first refusals are ignored, since the server then tries other tables by itself.</summary>
    private void OnInvalidBet(ForceKickPacket packet)
    {
        if (!packet.InstantFetchReceipt && ++invalidbetRetryCount_ <= InvalidBetsForgiven) return;
        var bet = match.Start.Values.BetAmount;
        // The player may have spent coins on another device: the bet is open, but they can't pay it.
        if (packet.AreCoinsTold && packet.Coins < bet)
        {
            UserController.Instance.UpdatePlayerEconomy(packet.Coins, -1);
            StopJoin();
            ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, bet, true, "bet_screen").RunAction();
            return;
        }
        OnlineGameStartPopupResolver.Hide();
        FailJoin(packet.flowId == ForceKickFlows.PrizeChanged ? "PRIZE_CHANGED" : packet.InstantFetchReceipt ? "BET_CLOSED" : "JOIN_FAILED");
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

    /// <summary>Handles a refusal by a table that the player has left already, or one that comes before any table has let them in.</summary>
    private void OnOtherKick(ForceKickPacket packet)
    {
        CountDebug("kick_diffRoom", match.getCurrentGameInstanceId(), packet.RoomId, "False");
        link.LogConnectionState();
        if (match.Game != null) UserController.Instance.FetchPlayerReceipt(false);
        // A receipt holds for some hours: after a night in the lobby the first join needs another one.
        else if (packet.RetryReceipt && match.Start.IsJoining)
        {
            if (UserController.GetCurrentUser() is { } user) user.Receipt = "";
            match.Start.FetchReceiptAndRetry();
        }
    }

    internal void RouterForceKick()
    {
        // A table that is found now would end the player's game on the other device.
        if (match.Game == null && !match.IsJoiningRoom()) return;
        match.ShouldJoinOldRoom = false;
        match.CurrentGameHandler?.ResetActions(true);
        ActionController.Instance.StopAllActions(true);
        DisconnectInternal(true, true, GameExitType.FORCE_KICK, "");
    }

    private void FailJoin(string message)
    {
        StopJoin();
        Tell("ERROR_POPUP_TITLE", message);
    }

    private void StopJoin()
    {
        match.Start.End();
        link.Disconnect();
        link.Close();
        UserController.Instance.FetchPlayerReceipt(false);
    }
}
