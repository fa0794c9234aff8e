/*
 * Handles the packets that drive a running match: rolls, pawn moves, autoplay, profiles, level
 * changes and the end. Handlers first check that a packet belongs to the current table, then pass
 * it to the rule handler or the game model, and only afterwards update statistics, the summary and
 * the player's profile. Roll and move answers both finish in AfterTurn. A player's result can
 * arrive with a turn or with the game's end, so both paths call CountResult, which remembers the
 * last match it counted.
 */
namespace Duzu;

public sealed partial class GameController
{
    public List<CellIdentifier> HighlightingCells { get; set; } = [];

    private void RegisterTurnHandlers()
    {
        Handle<DiceRollAckPacket>(processDiceRollAck);
        Handle<PawnMoveAckPacket>(processPawnMoveAck);
        Handle<SelfRollAckPacket>(processSelfDiceRoll);
        Handle<AutoplayPacket>(ProcessAutoplayUpdate);
        Handle<MoveQueryResponsePacket>(ProcessMoveQueryResponsePacket);
        Handle<ProfileGetPacket>(ProcessProfileGetPacket);
        Handle<GameResultSocialUpdatePacket>(packet =>
        {
            if (IsFor(packet.RoomId)) ResultScreenSocialViewController.Instance.ProcessLikeUpdatePacket(packet);
        });
        Handle<SocialInPacket>(ProcessSocialPacket);
        Handle<LevelUpdatePacket>(ProcessLevelUpPacket);
        Handle<GameEndPacket>(ProcessGameEnd);
    }

    private void ProcessLevelUpPacket(LevelUpdatePacket packet)
    {
        currentRule?.onLevelUpdate(packet.Level, packet.LevelUpCoins);
        // The experience that GainXp foresaw has to go before the packet's own total is taken, or
        // the two could overlap.
        UserController.Instance.Purse.EndForesight();
        // Servers that keep a ledger say what the player owns by themselves.
        if (UserController.Instance.Purse is { IsNumbered: false } purse) purse.Take(purse.Owned.Coins + packet.LevelUpCoins, null, packet.XP);
        Run(ActionUpdateInGameHud.Create());
        TW.StatsController.CountV2("gameplay", (int)Utils.MillisecondsNow(), $"{packet.Level}", "level_update",
            UserController.GetCurrentUser()?.CurrentLiveServerAddress ?? "");
        LevelReached.Tell(packet.Level);
    }

    /// <summary>
    /// A match that the player has left can stand for up to ten seconds while the table's answer is
    /// awaited, so its turns may still arrive and are dropped here. Callers use currentRule without
    /// a null check afterwards, so IsFor must be false when no match is held.
    /// </summary>
    private bool IsWatched(TurnAckPacket packet) => !quittingGame && IsFor(packet.RoomId);

    private void processDiceRollAck(DiceRollAckPacket packet)
    {
        if (!IsWatched(packet)) return;
        DiceProcessCounter++;
        if (packet.Index == MyIndex) LogFirstDay("game_dice_roll", $"{packet.DiceRoll}", DZeroStatEvent.FirstDiceRoll);
        LogFirstMoves(packet);
        currentRule!.ProcessDiceRollAck(packet);
        // Matches only if there is at least one entry and the first has no movements; a null or
        // empty array isn't counted.
        if (packet.PawnProgressArray is [{ MovementArray.Count: 0 }, ..]) CountDebug("game_controller", "proces_dice_roll_ack", "movement_array", count: 0);
        AfterTurn(packet);
    }

    /// <summary>
    /// A self roll goes to the rule handler alone: it raises no counter and skips AfterTurn.
    /// </summary>
    private void processSelfDiceRoll(SelfRollAckPacket packet)
    {
        if (!quittingGame && IsFor(packet.RoomId)) currentRule!.ProcessSelfRollAck(packet);
    }

    private void ProcessMoveQueryResponsePacket(MoveQueryResponsePacket packet)
    {
        if (IsFor(packet.RoomId)) Game!.ProcessMoveQueryResponsePacket(packet);
    }

    /// <summary>
    /// Shared end of a roll and a move, called once the rule handler has processed the packet.
    /// </summary>
    private void AfterTurn(TurnAckPacket packet)
    {
        BoardIntroItemController.Instance.OnPawnProgress(packet.PawnProgressArray);
        CountDelay(packet);
        UpdateGameSummary(false);
        // Whoever comes home first needn't stay until the others have.
        if (packet.HasPlayerWinInfo) CountResult(Game!.InstanceId, packet.WinMeta);
        WatchBots();
    }

    private void processPawnMoveAck(PawnMoveAckPacket packet)
    {
        if (!IsWatched(packet)) return;
        PawnProcessCounter++;
        LogFirstMoves(packet);
        currentRule!.ProcessPawnMoveAck(packet);
        AfterTurn(packet);
    }

    /// <summary>Notes that a player's time is up on the board: the server has to say what comes next.</summary>
    public void OnPlayerUITimerEnd(int index)
    {
        // An offline game has no server to wait for.
        if (!IsOffline()) serverConnHandler_.gameReconnectionHandler.OnPlayerTimerUIEnd(index);
    }

    public void SendViewProfilePacket(int index) => SendPacket(new ViewProfileActionPacket(index), -1);

    private void ProcessAutoplayUpdate(AutoplayPacket packet)
    {
        if (!IsFor(packet.RoomId)) return;
        Game!.ProcessAutoplayUpdate(packet);
        if (packet.Index == MyIndex) Run(ActionAutoBot.Create(packet.Index, packet.Autoplay));
    }

    private void ProcessProfileGetPacket(ProfileGetPacket packet)
    {
        if (!IsFor(packet.RoomId)) return;
        Game!.ProcessProfileGetPacket(packet);
        // Another player's profile is shown too, but only the player's own may overwrite the local
        // record.
        if (packet.Pid == Pid && UserController.GetCurrentUser() is { } user) UpdateRecord(user, packet);
        TW.StatsController.CountV2("gamescene", 1, "profile", packet.Index == MyIndex ? "self" : "opponent");
        Run(ActionShowPlayerProfile.Create(packet.Index));
    }

    /// <summary>
    /// Sets totals instead of adding to them, so whatever CountResult added locally gives way to
    /// the server's figures.
    /// </summary>
    private static void UpdateRecord(UserModel user, ProfileGetPacket packet)
    {
        user.GamesPLayed = packet.GamesPlayed;
        user.GamesPlayedParcheesi = packet.GamesPlayedParcheesi;
        user.GamesWon = packet.GamesWon;
        user.GameWonPerMode[GameType.TYPE_1v1] = packet.OneV1Win;
        user.GameWonPerMode[GameType.TYPE_2v2] = packet.TwoV2Win;
        user.GameWonPerMode[GameType.TYPE_4p] = packet.FourPWin;
        user.PawnCaptured = packet.PawnsCaptured;
        user.TotalEarning = packet.TotalEarning;
        UserController.Instance.Purse.Take(null, null, packet.Xp);
    }

    private void ProcessGameEnd(GameEndPacket packet)
    {
        // A further end packet for a game that is already over changes nothing, which keeps the
        // counters below from rising twice.
        if (!IsFor(packet.RoomId) || Game!.IsGameOver) return;
        Exit.OnGameEnd();
        RematchPlugin.OnGameEnd(packet);
        // Once true, this stays true; an end reached while quitting doesn't set it.
        DuzuCache.FirstGameLoadDone |= !quittingGame;
        currentRule!.ProcessGameEnd(packet, isWatched: IsPresent);
        // The rank is read only after the rule handler has processed the end.
        LogFirstDay("visit", $"ftue_game_end_{Game!.GetMyRank()}", DZeroStatEvent.FtueGameEnd);
        CountDelays();
        StopWatchingBots();
        UserController.Instance.Purse.EndForesight();
        // A computer game counts even if the player is quitting, unlike the offline counter below.
        if (IsComputerMode()) RememberComputerGame();
        if (Game.IsOfflineGame && !quittingGame) DuzuCache.GamesOnDevice++;
        OnGameOver(packet);
    }

    /// <summary>Ends the game, also when the player's line was away, and they hear of it only now.</summary>
    private void OnGameOver(GameEndPacket end)
    {
        ShouldJoinOldRoom = false;
        UpdateGameSummary(false);
        // AfterTurn may have counted this match already; the matching instance id then stops a
        // second count.
        CountResult(end.InstanceId, end.WinMeta);
        GameEnded.Tell(end);
    }

    /// <summary>
    /// Instance id of the last match counted; the next match's id replaces it.
    /// </summary>
    private string countedResult_ = "";

    /// <summary>Counts the result in the player's own profile, so that it's right at once; the next login brings the server's count.</summary>
    private void CountResult(string instanceId, WinMeta win)
    {
        // Without a line that ranks the player, this returns before the id is stored, so a later
        // packet can still count the match.
        if (Game is not { IsOfflineGame: false } game || UserController.GetCurrentUser() is not { } user || countedResult_ == instanceId
            || win.RewardsMeta.Find(line => line.Index == game.MyIndex) is not { Rank: > 0 } own)
            return;
        countedResult_ = instanceId;
        user.TotalEarning += own.Reward;
        // Any ranked finish earns its reward, but only first place adds a win.
        if (own.Rank != 1) return;
        user.GamesWon++;
        // Adds the seated players who have no reward line yet. If one of four has finished, that
        // is 1 line + 3 others = 4; somebody who has a line but no seat still counts.
        var players = win.RewardsMeta.Count + game.SeatedPlayers.Count(player => !win.RewardsMeta.Exists(line => line.UserId == player.Pid));
        var type = (game.IsPrivate() ? (GameType)game.PrivateGameType : game.GameType).ForPlayers(players);
        user.GameWonPerMode[type] = user.GameWonPerMode.GetValueOrDefault(type) + 1;
    }

    /// <summary>Remembers a game against the computer: who often loses gets a little help from the dice.</summary>
    private void RememberComputerGame()
    {
        DuzuCache.BotGamesPlayed++;
        // A running balance, not a streak that resets: from 0, two losses and a win give -1.
        DuzuCache.BotGamesWinStreak += Game!.GetMyRank() == 1 ? 1 : -1;
    }
}
