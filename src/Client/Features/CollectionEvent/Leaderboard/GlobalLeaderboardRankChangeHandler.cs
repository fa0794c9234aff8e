namespace Duzu;

/// <summary>Counts on a board what the player wins during a game, before the server has said so.</summary>
/// <param name="playerList">The players of the board, the first one first.</param>
public sealed class GlobalLeaderboardRankChangeHandler(List<LeaguePlayerInfo> playerList)
{
    private const int Nearest = 3;

    /// <summary>A copy of the players: the server's news change the board's own list, mostly before the same points are counted here.</summary>
    private List<LeaguePlayerInfo> leaderboardPlayers = playerList.ConvertAll(static player => Records.Read<LeaguePlayerInfo>(Records.ToNode(player)));

    /// <summary>This player; null when they aren't on the board.</summary>
    public LeaguePlayerInfo? myPlayer => leaderboardPlayers.Find(player => player.Pid == UserController.GetCurrentUser()?.Pid);

    /// <summary>Adds to the player's points, and sorts the board anew.</summary>
    /// <returns>The player's place before and now; 0 without one.</returns>
    public (long Old, long New) UpdateMyPoints(int points)
    {
        if (myPlayer is not { } me) return default;
        var before = me.Rank;
        me.Points += points;
        leaderboardPlayers = [.. LeaguePlayerInfo.Ranked(leaderboardPlayers.OrderByDescending(player => player.Points))];
        return (before, me.Rank);
    }

    /// <summary>The player with the one before and the one behind, as far as there are any.</summary>
    public List<LeaguePlayerInfo> GetPlayersNearestToMyRank()
    {
        if (myPlayer is not { Rank: > 0 } me) return [];
        var first = Math.Clamp((int)Math.Min(me.Rank, leaderboardPlayers.Count) - 2, 0, Math.Max(0, leaderboardPlayers.Count - Nearest));
        return [.. leaderboardPlayers.Skip(first).Take(Nearest)];
    }
}
