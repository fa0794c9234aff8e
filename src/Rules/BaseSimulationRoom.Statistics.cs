/*
 * Sends counts of joins, rolls, moves, captures and progress to host_.Statistics, and sends
 * nothing when the host has none. The turn code calls the counters as things happen, and those
 * that read TurnMetaData must run before Settle clears it. Several of them end in LogGameEnd,
 * which adds a snapshot of all four seats built by CalculatePawnCompletion from the pawns'
 * positions.
 */
namespace Duzu;

// What people do is counted where somebody counts; the rules don't depend on any of it.
public abstract partial class BaseSimulationRoom
{
    /// <summary>
    /// Raised by postDiceRoll, so the first roll of a turn is 1, and set to 0 by MoveTurnToUser.
    /// </summary>
    private int rollsInTurn_;

    private string GetTrackingKingdom() => AIManager.TotalBotsCreated > 0 ? "bot" : "offline";
    /// <summary>
    /// Without computer players the group is named by the number of people in the room, seated or
    /// not: three give custom_3.
    /// </summary>
    private string GetTrackingPhylum() => AIManager.TotalBotsCreated > 0 ? GameType.ToString().Replace("TYPE_", "") : $"custom_{State.Players.Count}";

    private void CountJoin(LocalGamePlayer player)
    {
        if (host_.Statistics is not { } statistics) return;
        // AddUser has already added the player, so a count of 1 means that nobody else is in the
        // room.
        if (State.Players.Count == 1) statistics.CountV2("local_game", 1, "rooms_hosted_player_join", statistics.DeviceId, player.Pid, InstanceId, player.Pid);
        statistics.CountV2("user_room_join", 1, GetTrackingKingdom(), GetTrackingPhylum(), RuleType.ToString(), "", InstanceId);
    }

    private void CountGameStart() =>
        host_.Statistics?.CountV2("game_start", 1, GetTrackingKingdom(), GetTrackingPhylum(), RuleType.ToString(),
            initialCaptureCheatY_.ToString(), InstanceId);

    private void CountGameEnd(LocalGamePlayer player, int rank)
    {
        if (player.IsABot || host_.Statistics is not { } statistics) return;
        statistics.CountV2("game_end", rank, GetTrackingKingdom(), GetTrackingPhylum(), RuleType.ToString(), player.Pid, InstanceId);
        LogGameEnd(player, "gameEnd", 1);
    }

    /// <summary>
    /// The caller passes the roll's number because Settle may have handed the turn over by now and
    /// set rollsInTurn_ to 0.
    /// </summary>
    private void CountRoll(LocalGamePlayer player, int value, int rollOfTurn)
    {
        if (!player.IsABot) host_.Statistics?.CountV2("game_dice_roll", value, "tap", $"{rollOfTurn}", TurnCount.ToString(), "local", InstanceId);
    }

    private void CountPawnHome(LocalGamePlayer player)
    {
        if (!player.IsABot && host_.Statistics != null) LogGameEnd(player, "home", player.NumberOfCompletedPawns);
    }

    /// <summary>
    /// Reads the captures from TurnMetaData, so it has to run before the turn's details are reset.
    /// </summary>
    private void LogPawnMovementTracking(LocalGamePlayer player, in PawnStep step, bool isAuto)
    {
        if (host_.Statistics is not { } statistics) return;
        var (how, where) = isAuto ? ("auto", "") : ("manual", "local");
        var captures = TurnMetaData.CapturedPieces;
        if (!player.IsABot)
        {
            // A capture outranks the other kinds: a pawn that leaves the base and captures counts
            // as capture, not from_base.
            var kind = captures.Count > 0 ? "capture" : step.From == BoardPosition.InBase ? "from_base" : GetPawnTrackingVal(step.To);
            // The array holds both ends, so one is taken off to get steps: a way over cells 5, 6,
            // 7, 8 counts 3.
            statistics.CountV2("game_pawn_move", GenerateMovementArray(step).Count - 1, kind, $"{how}_{step.PawnId}", $"{TurnCount}", where, InstanceId);
            if (captures.Count > 0) LogGameEnd(player, "capturing", player.NumberOfPawnsKilled);
        }
        // Runs for moves of computer players as well, since the captured pawn may belong to a
        // person.
        foreach (var captured in captures)
        {
            if (State.SeatedPlayers[captured.UserIndex] is not { IsABot: false } owner) continue;
            // The steps lost are counted as a negative number: a way back of 4 cells gives 1 - 4 =
            // -3.
            statistics.CountV2("game_pawn_move", 1 - GenerateMovementArray(captured).Count, "capture", $"{how}_{captured.PawnId}", $"{TurnCount}",
                where, InstanceId);
            LogGameEnd(owner, "captured", 1);
        }
    }

    /// <summary>
    /// Home is tested first, then positions above the track's length, which lie in a home lane, and
    /// only then the safe cells of the track. An ordinary cell gives an empty text.
    /// </summary>
    private string GetPawnTrackingVal(int position) =>
        position == BoardPosition.Home ? "home" : position > circumference_ ? "home_safe" : IsLocationASafeZone(position) ? "safe" : "";

    /// <summary>Counts what the room decides once all of a player's pawns are home: games have got stuck at that point.</summary>
    private void CountLastMove(LocalGamePlayer player, string question, bool isRoll, int value, bool answer)
    {
        if (player.NumberOfCompletedPawns >= PawnPositions.Pawns)
            host_.Statistics?.CountV2("debug", isRoll ? value : 1, question, isRoll ? "dice" : "pawn", $"{answer}", "", InstanceId);
    }

    /// <summary>
    /// Sent only when the statistics ask for teams, unlike the general counters.
    /// </summary>
    private void CountTeam(int count, string change, string teamId, string who, string how)
    {
        if (host_.Statistics is { CountsTeams: true } statistics) statistics.CountV2("debug", count, change, teamId, who, how);
    }

    /// <summary>Counts players whose pawns weren't marked for a roll, as they are in no team with the player.</summary>
    private void CountHighlights(LocalGamePlayer player, int value)
    {
        if (host_.Statistics is not { CountsHighlights: true } statistics) return;
        // The last three characters of an id stand for the player. Min keeps shorter ids from
        // throwing: "ab" gives "ab_".
        static string End(LocalGamePlayer some) => $"{some.Pid[^Math.Min(3, some.Pid.Length)..]}_";
        var (step, teams, team, others) = ("4", "", End(player), "");
        foreach (var other in State.SeatedPlayers)
        {
            if (PlaysFor(player, other)) step = "5";
            // Names are gathered only if the player can move a teammate's pawns; otherwise both
            // lists keep their first values.
            if (other == player || !CanMoveTeammatePawns(player)) continue;
            if (AreTeammates(player, other)) team += End(other);
            else (teams, others) = ($"{teams}{player.TeamId}_", others + End(other));
        }
        // The player's own team is named only when somebody outside it was found.
        statistics.CountV2("debug", value, "ph1", teams, others.Length > 0 ? team : "", step, others);
        if (RuleType != RuleType.DASH_DEATH) statistics.CountV2("debug", 1, "ph2", teams, IsTeamGame() ? team : "", $"{value}_", others);
    }

    /// <summary>Counts how far all players' pawns are: the player's first, then those of the opposite, the next and the third seat.</summary>
    private void LogGameEnd(LocalGamePlayer player, string classs, int count)
    {
        var seat = player.Index;
        // For seat 1 the order is 1, 3, 2, 0, each as three digits, such as 007. An empty seat is
        // written as 000 here, because CalculatePawnCompletion answers 100 for it.
        var progress = string.Join('-', new[] { seat, seat + 2, seat + 1, seat + 3 }.Select(other => other % SeatMap.Seats)
            .Select(other => (State.SeatedPlayers[other] == null ? 0 : CalculatePawnCompletion(other)).ToString("000")));
        host_.Statistics?.CountV2("game_pawn_move", count, "progression", progress, classs, "", InstanceId);
    }

    /// <summary>How far a player's pawns are: from 0, all in the base, to 100, all at home.</summary>
    public int CalculatePawnCompletion(int seat)
    {
        if (State.SeatedPlayers[seat] is not { } player) return 100;
        var whole = player.PawnPos.Count * LengthOfWay;
        // Each pawn at home earns 3 points, each one out of the base or at home 2, and the way
        // gone up to 80. With four pawns at home that is 12 + 8 + 80 = 100; with one at home and
        // three in the base 3 + 2 + 20 = 25. The division rounds down, and a player without pawns
        // skips it.
        return 3 * player.NumberOfCompletedPawns + 2 * (player.NumberOfActivePawns + player.NumberOfCompletedPawns)
            + (whole == 0 ? 0 : 80 * GetWay(player) / whole);
    }

    /// <summary>
    /// Serves both as the way of a pawn at home and as the divisor, so that pawns all at home reach
    /// the full 80 points.
    /// </summary>
    private int LengthOfWay => GetTotalLengthForPawn() - 1;

    /// <summary>How many steps the player's pawns have gone, all together.</summary>
    private int GetWay(LocalGamePlayer player)
    {
        var way = 0;
        // Base and home are marks rather than cells on the way, so they get their values before
        // local progress is asked for.
        foreach (var (_, position) in player.PawnPos)
            way += position == BoardPosition.InBase ? 0 : position == BoardPosition.Home ? LengthOfWay : GetLocalProgressForPawn(player.Index, position);
        return way;
    }
}
