namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    /// <param name="isMoveOver">Whether no move is under way: a game whose time is up ends only then.</param>
    public bool HasGameEnded(bool isMoveOver = false)
    {
        if (!State.AnyNonBotPlayerAvailable()) return true;
        if (IsScoreBased() && isMoveOver && State.GetRemainingTimeForGame() < 0) return true;
        return GetHighestRank() >= MaxWinners || State.GetNoOfActivePlayers() < 2;
    }

    /// <summary>Whether the player leaves play as a winner. Against the clock all are ranked together at the end.</summary>
    protected bool CanEndGame(LocalGamePlayer player) =>
        !IsScoreBased() && (IsTeamGame() ? CanEndGameForTeam(player.TeamId) : CanEndGameForSelf(player));

    private bool CanEndGameForSelf(LocalGamePlayer player) =>
        player.NumberOfCompletedPawns >= rule_.PawnsCompleteForWin || State.GetNoOfActivePlayers() == 1;

    /// <summary>Whether a team has finished. A member who has left doesn't hold the others up.</summary>
    private bool CanEndGameForTeam(string teamId)
    {
        if (!State.TeamMap.TryGetValue(teamId, out var team)) return false;
        foreach (var pid in team.TeamMembers)
            if (GetPlayerById(pid) is not { } member || member.Index >= 0 && !CanEndGameForSelf(member)) return false;
        return true;
    }

    /// <summary>Ranks a player who has finished, and takes it out of play.</summary>
    private int AddWinnerAndGetRank(LocalGamePlayer player)
    {
        var rank = GetRankForNonScoreMode(player);
        ProcessGameOverInternal(player, rank);
        return rank;
    }

    private void ProcessGameOverInternal(LocalGamePlayer player, int rank)
    {
        GenerateAndAddPlayerEndMeta(player, rank);
        State.RemovePlayer(player.Pid);
        player.Rank = rank;
        player.ProcessGameOver();
    }

    /// <summary>Ranks the players who still play when the game ends, the furthest ahead first. Those who gave up come last in the result.</summary>
    internal void RetireRemainingPlayers()
    {
        var ranks = GetRankMapFromScore(NeedsWinner);
        var remaining = new List<LocalGamePlayer>(SeatMap.Seats);
        foreach (var player in State.SeatedPlayers)
            if (player.IsActive()) remaining.Add(player);
        foreach (var player in remaining.OrderByDescending(player => CalculatePawnCompletion(player.Index)))
        {
            if (ranks.TryGetValue(player.Pid, out var rank)) ProcessGameOverInternal(player, rank);
            else AddWinnerAndGetRank(player);
        }
        var result = RankVector.OrderBy(record => record.Rank < 1).ThenBy(record => record.Rank).ToList();
        RankVector.Clear();
        RankVector.AddRange(result);
    }

    /// <summary>Appends the player's line of the result. Who gives up has rank -1.</summary>
    private void GenerateAndAddPlayerEndMeta(LocalGamePlayer player, int rank)
    {
        RankVector.Add(new() { Rank = rank, Name = player.Name, UserId = player.Pid, Index = player.Index, GameScore = GetScore(player) });
        CountGameEnd(player, rank);
    }

    public int GetPlayerRank(string pid)
    {
        foreach (var record in RankVector)
            if (record.UserId == pid) return record.Rank;
        return -1;
    }

    /// <summary>The next free rank, or that of a teammate who has finished already.</summary>
    private int GetRankForNonScoreMode(LocalGamePlayer player)
    {
        if (IsTeamGame() && State.TeamMap.TryGetValue(player.TeamId, out var team))
            foreach (var pid in team.TeamMembers)
                if (pid != player.Pid && GetPlayerRank(pid) is var rank and > 0) return rank;
        return GetHighestRank() + 1;
    }

    private int GetHighestRank()
    {
        var highest = 0;
        foreach (var record in RankVector) highest = Math.Max(highest, record.Rank);
        return highest;
    }

    /// <summary>The score of a player, or of its team; -1 in games without scores.</summary>
    public int GetScore(LocalGamePlayer player) => IsScoreBased() ? GetSide(player).Sum(member => member.Score) : -1;

    /// <summary>Who shares the player's score: its team, or nobody else.</summary>
    private IEnumerable<LocalGamePlayer> GetSide(LocalGamePlayer player) =>
        IsTeamGame() && State.TeamMap.TryGetValue(player.TeamId, out var team) ? team.TeamMembers.Select(GetPlayerById).OfType<LocalGamePlayer>() : [player];

    /// <summary>Whether nobody may share a rank at the end, as in a tournament, where one of two players goes on.</summary>
    public bool NeedsWinner { get; set; }

    /// <summary>
    /// The ranks by player id: the higher score first, and of equal scores the one reached earlier. Players who are level in both share a rank.
    /// </summary>
    /// <param name="decides">Whether nobody shares a rank: a player whose pawns are further then ranks higher, and at last one in a lower seat.</param>
    private Dictionary<string, int> GetRankMapFromScore(bool decides = false)
    {
        var ranks = new Dictionary<string, int>();
        if (!IsScoreBased()) return ranks;
        var players = new List<LocalGamePlayer>(SeatMap.Seats);
        foreach (var player in State.SeatedPlayers) players.Add(player);
        var levels = players.GroupBy(player => (Score: GetScore(player), Time: GetSide(player).Max(member => member.LastScoreUpdatedTime),
            Way: decides ? GetWay(player) : 0, Seat: decides ? player.Index : 0));
        var rank = 0;
        foreach (var level in levels.OrderByDescending(level => level.Key.Score).ThenBy(level => level.Key.Time)
            .ThenByDescending(level => level.Key.Way).ThenBy(level => level.Key.Seat))
        {
            rank++;
            foreach (var player in level) ranks[player.Pid] = rank;
        }
        return ranks;
    }

    /// <summary>Scores and ranks by player id; empty in games without scores.</summary>
    public Dictionary<string, PlayerScoreInfo> GetPlayerScoreInformation(bool decides = false)
    {
        var information = new Dictionary<string, PlayerScoreInfo>();
        foreach (var (pid, rank) in GetRankMapFromScore(decides))
        {
            var player = GetPlayerById(pid)!;
            information[pid] = new() { Rank = rank, Score = GetScore(player), OwnScore = player.Score, LastScoreUpdatedTime = player.LastScoreUpdatedTime };
        }
        return information;
    }
}
