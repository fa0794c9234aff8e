/*
 * Keeps the seats in step with the match: who sits there, whose turn it is, who has left and
 * whether the server plays for them. Player and seat are looked up when a step starts, and a seat
 * that isn't found is left out. A queueable step calls OnComplete on each way out, because the
 * queue waits for that. ActionAddPlayerToGame is the shared way to fill a seat: ActionPlayerJoin
 * and ActionReplaceUserinBoard both run it. ActionPlayerLeave goes the other way and arranges the
 * pawns that remain.
 */
namespace Duzu;

/// <summary>Seats a player: the seat, the base and the pawns.</summary>
public sealed class ActionAddPlayerToGame : BoardAction
{
    private int Index;
    private bool hasPawns_;

    /// <param name="index">The seat.</param>
    /// <param name="hasPawns">Whether the player has taken over somebody's pawns.</param>
    public static ActionAddPlayerToGame Create(int index, bool hasPawns = false) => new() { Index = index, hasPawns_ = hasPawns };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        // Nothing is touched until game, player and seat have all been found, so an unknown index
        // leaves the board as it was.
        if (Game is not { } game || game.GetPlayerByIndex(Index) is not { } player || Seat(Index) is not { } seat) return;
        seat.ShowPlayerUi();
        seat.InitializePlayer(Index, game.IsOfflineGame);
        seat.SetDiceId(player);
        seat.ProfilePicComponent.SetProfilePicture(player.Pid, player.SnAvt, player.PicUrlID);
        seat.ProfilePicComponent.SetInventoryFrameId(player);
        seat.ProfilePicComponent.SetLeageData(player);
        seat.SetName(player, IsMe(Index));
        seat.SetCountry(game.IsOfflineGame ? "" : player.CountryCode);
        if (Board!.GetPlayerBaseByIndex(Index) is { } home)
        {
            // Reset comes before the new player's details, so that it can't wipe them.
            home.Reset();
            home.ShowPlayerInfo();
            if (home is BoltBase bolt) bolt.UpdateHomeLaneStatus(player.CanEnterHouse);
            // A team that isn't in TeamMap leaves the base without a new team name; in a team game
            // that is counted for debugging.
            if (game.TeamMap.TryGetValue(player.TeamId, out var team)) home.SetTeamName(game.LetterOf(team));
            else if (game.IsTeamGame()) TW.StatsController.CountV2("debug", 1, "teamid_not_found", $"{Index}", "", "", game.InstanceId);
        }
        else if (!GameController.Instance.IsDashModeGame()) TWLogger.Log("ActionAddPlayerToGame duzubase null");
        // In a game of teams the pawns stay at home for as long as the partner plays.
        if (player.SelfGameCompleted && (!game.IsTeamGame() || game.RuleType == RuleType.BOLT)) return;
        // Pawns that were taken over have been set up for this player already, by
        // ActionReplaceUserinBoard.
        if (!hasPawns_) Pawns!.IntializePawns(player);
        // Several pawns may share a cell, so the occupied cells of this seat are arranged once the
        // pawns are there.
        Run(ActionStackAllPawn.Create(Index));
    }
}

/// <summary>Shows the die, the frame and the pawns that a player has chosen during the game.</summary>
public sealed class ActionUpdateLooks : BoardAction
{
    private int Index;

    public static ActionUpdateLooks Create(int index) => new() { Index = index };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        if (Game?.GetPlayerByIndex(Index) is not { } player || Seat(Index) is not { } seat) return;
        seat.SetDiceId(player);
        seat.ProfilePicComponent.SetInventoryFrameId(player);
        // The pawns are found by their seat, not by the player's id. A player without an entry for
        // "pawn" gets the theme "default".
        foreach (var pawn in Pawns!.GetAllPawns().Where(pawn => pawn.userIdx_ == Index))
            pawn.SetTheme(player.QuestAssetUsed.GetValueOrDefault("pawn", "default"));
    }
}

/// <summary>Lets a seat play: its die is there and can be tapped, or shows what was rolled already.</summary>
public sealed class ActionActivatePlayer : BoardAction
{
    private int Index;

    public static ActionActivatePlayer Create(int index) => new() { Index = index };
    public override bool IsQueueable() => true;

    /// <summary>Says whose turn it is, and what to do.</summary>
    private void Hint(GamePlayer player)
    {
        if (IsMe(Index)) PersistentComponent!.InGameHudComponent.ShowHint(player.AutoPlay ? "AUTO_PLAY_TOKEN" : "TAP_TO_ROLL_TOKEN");
        else ShowTurn(Index);
    }

    public override void Start()
    {
        var (player, seat) = (Game?.GetPlayerByIndex(Index), Seat(Index));
        // The step is queueable, so it has to end even when there is nobody to activate.
        if (player == null || seat == null)
        {
            TW.StatsController.CountV2("debug", 0, "action_activate_player", player == null ? "game_player" : "player_component", "null");
            OnComplete();
            return;
        }
        seat.Activate();
        // Rolling is allowed first and taken back below if the die has been rolled already.
        seat.DiceRef.EnableRoll();
        SelfQueue = true;
        // A value above 0 is a roll already made: with 5 the die shows 5 and can't be rolled, and
        // the pawns listed under 5 are highlighted if this player is played here.
        if (player.DiceDealt > 0)
        {
            seat.DiceRef.ShowDiceLogo(false);
            seat.DiceRef.ShowDiceValue(player.DiceDealt);
            seat.HideHand();
            seat.DiceRef.DisableRoll();
            if (GameController.Instance.IsPlayedHere(Index) && player.PawnHighlightMap.TryGetValue(player.DiceDealt, out var pawns))
                Run(ActionPawnHighlight.Create(Index, pawns));
        }
        else
        {
            // Nobody is asked to do what the computer does for them.
            if (Index != MyIndex || !player.AutoPlay) seat.ShowHand();
            if (GameController.Instance.CanShowPowerupHighlight() && Game!.RerollConf.Variant != (int)PowerupVariant.REROLL_ONLY)
                PersistentComponent!.PawnNudge.Show(Game.PowerupHighlight!.PawnNudge);
            // The hint belongs to this branch only: it may ask for a roll, which would be wrong
            // once the die has a value.
            Hint(player);
        }
        OnComplete();
    }
}

/// <summary>
/// Takes the turn from all four seats: marks and nudges go first, then the pawns, the seat, the
/// base and the timer of each. Seat and base are checked apart, since one may be missing without
/// the other.
/// </summary>
public sealed class ActionDisableAllPlayers : BoardAction
{
    public static ActionDisableAllPlayers Create() => new();
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        Board!.LandingMarks.Clear();
        PersistentComponent!.PawnNudge.Stop();
        for (var index = 0; index < 4; index++)
        {
            Pawns!.DisablePawns(index);
            var (seat, home) = (Seat(index), Board!.GetPlayerBaseByIndex(index));
            seat?.Deactivate();
            home?.DisablePlayerBase();
            seat?.ProfilePicComponent.HideTimer();
        }
    }
}

/// <summary>
/// Shows that a player has joined the table and refreshes what depends on who is there: the answers
/// to a rematch, the start of a team game, the seat and the invitations.
/// </summary>
public sealed class ActionPlayerJoin : BoardAction
{
    private string UserId = "", HostId = "";

    public static ActionPlayerJoin Create(string userId, string hostPid) => new() { UserId = userId, HostId = hostPid };
    /// <summary>
    /// Waits in the queue only when the one who joins is the host and this device has no seat, that
    /// is, MyIndex is -1.
    /// </summary>
    public override bool IsQueueable() => UserId == HostId && MyIndex == -1;

    public override void Start()
    {
        TWLogger.Log($"ActionPlayerJoin user join pid: {UserId}");
        if (Game is { } game)
        {
            // Joining during a rematch counts as accepting it.
            if (game.IsInRematch()) Run(ActionUpdateRematchStatus.Create(UserId, RematchStatus.ACCEPT));
            if (game.IsTeamGame()) Run(ActionShow2v2PreGameStart.Create(true));
            PopupController.Instance.HidePopup(POPUPS.PRIVATE_ONLINE_NUDGE);
            // An id that the match doesn't know becomes -1; ActionAddPlayerToGame then goes on
            // only if it finds a player and a seat for that.
            Run(ActionAddPlayerToGame.Create(game.GetPlayerById(UserId)?.Index ?? -1));
            BaseJoinPrivateTablePopup.Refresh();
            PersistentComponent?.UpdateInviteButtons();
        }
        // Also reached without a game, since the step may be one that the queue waits for.
        OnComplete();
    }
}

/// <summary>Shows that a player leaves: a running game keeps an empty yard, a table that waits keeps nothing.</summary>
public sealed class ActionPlayerLeave : BoardAction
{
    private string UserId = "";
    private int Index;

    public static ActionPlayerLeave Create(string pid, int index) => new() { UserId = pid, Index = index };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        // The popup and the invitations are refreshed even when there is no game any more; the
        // rest needs one.
        BaseJoinPrivateTablePopup.Refresh();
        PersistentComponent!.UpdateInviteButtons();
        if (Game is not { } game) return;
        // Between two games nobody has a seat, and the computer asks nobody to play again.
        if (game.IsPrivate()) ResultPopups.OnOtherLeft(game.PeopleHere - 1, game.AmIHost());
        if (Seat(Index) is not { } seat) return;
        var home = Board!.GetPlayerBaseByIndex(Index);
        home?.HidePlayerInfo();
        seat.SetCountry("");
        // An online game that runs, or has just ended because somebody left, keeps the seat and
        // marks its picture; in other cases the seat's display is hidden.
        if (!game.IsOfflineGame && (game.IsActive() || GameController.Instance.GameJustEndedWithLeave())) seat.ProfilePicComponent.PlayerLeftOn();
        else seat.HidePlayerUi();
        home?.OnPlayerLeft();
        Run(ActionUpdateInGameHud.Create());
        // The cells are noted before the pawns are removed, and ToArray makes the query run now:
        // later there would be no pawns to ask. Pawns on -1, 12, 12 and 30 give the cells 12 and
        // 30.
        var cells = (Pawns!.GetAllPawnsByPid(UserId) ?? []).Select(pawn => pawn.cellIndex_).Where(cell => cell >= 0).Distinct().ToArray();
        Pawns.RemoveAllPawns(UserId);
        // Pawns that remain on these cells may still stand in the places of a larger group, so
        // each cell is arranged again.
        foreach (var cell in cells) Run(ActionStackPawn.Create(cell, true));
    }
}

/// <summary>Hides the invitations: the table is about to play, and it's too late for them.</summary>
public sealed class ActionDisableInviteButtons : BoardAction
{
    public static ActionDisableInviteButtons Create() => new();
    public override void Start() => PersistentComponent?.UpdateInviteButtons(forceDisable: true);
}

/// <summary>
/// Clears what a seat shows of its player, at the base and at the seat itself. The pawns are not
/// touched here.
/// </summary>
public sealed class ActionPlayerCleanUp : BoardAction
{
    private int Index;
    public static ActionPlayerCleanUp Create(int index) => new() { Index = index };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        Board!.GetPlayerBaseByIndex(Index)?.HidePlayerInfo();
        Seat(Index)?.HidePlayerUi();
    }
}

/// <summary>
/// Takes off only the crown and the auto-play marker; unlike ActionPlayerCleanUp it leaves the
/// player's details on show.
/// </summary>
public sealed class ActionPlayerCleanUpPartial : BoardAction
{
    private int Index;
    public static ActionPlayerCleanUpPartial Create(int index) => new() { Index = index };

    public override void Start()
    {
        if (Seat(Index) is not { } seat) return;
        seat.ProfilePicComponent.DisableCrown();
        seat.GetAutoBot().AutoBotOff();
    }
}

/// <summary>Removes the pawns of a player who has finished.</summary>
public sealed class ActionHidePlayer : BoardAction
{
    private int index_;
    public static ActionHidePlayer Create(int index) => new() { index_ = index };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        // Without pawns or player there is nothing to remove, but the step still ends below, since
        // the queue waits for it.
        if (Pawns is { } pawns && Game?.GetPlayerByIndex(index_) is { } player)
        {
            Run(ActionUpdateInGameHud.Create());
            pawns.RemoveAllPawns(player.Pid);
        }
        OnComplete();
    }
}

/// <summary>
/// Gives a seat to another player together with the pawns of the one before. The order matters: the
/// pawns are handed over first, because the seating step is told whether the new player has any,
/// and sets up new ones only if not.
/// </summary>
public sealed class ActionReplaceUserinBoard : BoardAction
{
    private string newPid_ = "", oldPid_ = "";
    public static ActionReplaceUserinBoard Create(string newPid, string prevPid) => new() { newPid_ = newPid, oldPid_ = prevPid };

    public override void Start()
    {
        if (Game?.GetPlayerById(newPid_) is not { } player) return;
        Pawns?.ReinitPawnsOnBotReplace(player, oldPid_);
        // The seat shows who plays there now.
        Run(ActionAddPlayerToGame.Create(player.Index, hasPawns: Pawns?.HasPawns(player.Pid) == true));
        Run(ActionUpdateAllScores.Create(false));
        // Scores shown without animation don't start the ranks by themselves, so they are asked
        // for here.
        Run(ActionUpdateAllRanks.Create());
    }
}

/// <summary>
/// Lets a player stand up and passes the turn on, as a chain of steps: the seat is deactivated, a
/// short pause follows, the seat is emptied and the next one is activated.
/// </summary>
public sealed class ActionStandup : BoardAction
{
    private const float Pause = .15f;
    private int UserIndex, NextIndex;
    private string UserId = "";

    public static ActionStandup Create(int index, int nextIndex, string pid) => new() { UserIndex = index, NextIndex = nextIndex, UserId = pid };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        if (Game is not { } game || Seat(UserIndex) is not { } seat) return;
        Run(ActionGeneric.Create(() => seat.Deactivate()));
        Run(ActionDelay.Create(Pause));
        // In an offline game the seat is not emptied: its player and pawns stay on show.
        if (!game.IsOfflineGame) Run(ActionGeneric.Create(() => Empty(seat)));
        // -1 means that no seat is to be activated afterwards.
        if (NextIndex != -1) Run(ActionActivatePlayer.Create(NextIndex));
    }

    /// <summary>
    /// Runs as a step of its own after the pause, so board and pawns are checked again: they may
    /// have gone in the meantime.
    /// </summary>
    private void Empty(PlayerComponent seat)
    {
        var home = Board?.GetPlayerBaseByIndex(UserIndex);
        home?.HidePlayerInfo();
        home?.Reset();
        seat.Deactivate();
        seat.ResetPlayer();
        Pawns?.RemoveAllPawns(UserId);
        seat.HidePlayerUi();
    }
}

/// <summary>Shows that the server plays for the player on this device, or no longer does.</summary>
public sealed class ActionAutoBot : BoardAction
{
    private int userIndex_;
    private bool autoBotOn_;

    public static ActionAutoBot Create(int index, bool autoplay) => new() { userIndex_ = index, autoBotOn_ = autoplay };

    public override void Start()
    {
        // Seats are numbered 0 to 3; an index outside that range, such as -1, is turned away
        // before Seat is asked.
        if (userIndex_ is < 0 or > 3 || Seat(userIndex_) is not { } seat) return;
        var marker = seat.GetAutoBot();
        marker.SetUserIndex(userIndex_);
        if (autoBotOn_) marker.AutoBotOnn();
        else marker.AutoBotOff();
        // The die is told as well as the marker, so that both agree on who plays.
        seat.DiceRef.autoBotOn_ = autoBotOn_;
        // The turn is shown anew only if this seat has it; a change at another seat leaves the
        // text alone.
        if (seat.IsActivated) ShowTurn(userIndex_);
        TW.StatsController.CountV2("debug", 1, autoBotOn_ ? "bot_add" : "bot_remove", "success", "", "", Game?.InstanceId ?? "");
    }
}

/// <summary>Shows whether the link is lost. In either case nobody can play until the board is set up anew.</summary>
public sealed class ActionSetReconnectingState : BoardAction
{
    private ReconnectionUIState stateToShow;

    public static ActionSetReconnectingState Create(ReconnectionUIState currentUIState) => new() { stateToShow = currentUIState };

    public override void Start()
    {
        if (!PersistentComponent.Exists()) return;
        var isLost = stateToShow != ReconnectionUIState.NONE;
        // NONE clears the message with an empty text; any other state counts as a lost link.
        Board!.changeGameMessageAndReconnectionState(isLost ? "RECONNECTING" : "", stateToShow);
        // A popup for joining and an introduction are of no use while the link is lost. Neither is
        // brought back here when it returns.
        if (isLost)
        {
            PopupController.Instance.HidePopup(POPUPS.JOIN_PRIVATE_TABLE);
            BoardIntroItemController.Instance.RemoveItem(BoardIntroItemType.SafeTileIntro);
        }
        if (PersistentComponent.HasPreGameStartLayer2v2)
            PersistentComponent.PreGameStartLayer2v2.GetWaitingLayer().UpdateConnectionState(isLost ? "RECONNECTING" : "");
        // Done in both cases. When the link is back, it takes an ActionActivatePlayer to turn a
        // seat on again.
        for (var seat = 0; seat < 4; seat++)
        {
            Pawns!.DisablePawns(seat);
            Seat(seat)?.Deactivate();
        }
    }
}
