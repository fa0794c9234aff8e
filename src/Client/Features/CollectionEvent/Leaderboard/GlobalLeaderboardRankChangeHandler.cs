namespace Duzu;

/// <summary>During a game: what the player wins counts on a board before the server has said so.</summary>
/// <param name="playerList">The first first.</param>
public sealed class GlobalLeaderboardRankChangeHandler(List<LeaguePlayerInfo> playerList)
{
    private const int Nearest = 3;

    private List<LeaguePlayerInfo> leaderboardPlayers = playerList;

    /// <summary>Null when the player isn't on it.</summary>
    public LeaguePlayerInfo? myPlayer { get; } = playerList.Find(player => player.Pid == UserController.GetCurrentUser()?.Pid);

    /// <returns>The player's place before and now; 0 without one.</returns>
    public (long Old, long New) UpdateMyPoints(int points)
    {
        if (myPlayer == null) return default;
        var before = myPlayer.Rank;
        myPlayer.Points += points;
        leaderboardPlayers = [.. LeaguePlayerInfo.Ranked(leaderboardPlayers.OrderByDescending(player => player.Points))];
        return (before, myPlayer.Rank);
    }

    /// <summary>The player between the one before and the one behind, as far as there are any.</summary>
    public List<LeaguePlayerInfo> GetPlayersNearestToMyRank()
    {
        if (myPlayer is not { Rank: > 0 }) return [];
        var first = Math.Clamp((int)Math.Min(myPlayer.Rank, leaderboardPlayers.Count) - 2, 0, Math.Max(0, leaderboardPlayers.Count - Nearest));
        return [.. leaderboardPlayers.Skip(first).Take(Nearest)];
    }
}
