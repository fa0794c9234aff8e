namespace Duzu.Backend.Players;

/// <param name="DeletionAt">When the account is deleted, in milliseconds since 1970; 0 when it stays.</param>
public sealed record Player(string Pid, string Name, int Avatar, string Country, int Locale, long Coins, long Cash, long Xp, long GamesPlayed, long GamesWon,
    long Earnings, long Captures, long LoginCount, long CreatedAt, long LastLogin, long DeletionAt, GameRecord Games)
{
    public int Level => PlayerLevelsConfig.Shipped.GetLevelForXp(Xp);

    /// <summary>The player's profile, as others see it.</summary>
    public JSONNode Profile
    {
        get
        {
            var profile = JSONNode.Object();
            profile["gamesPlayed"] = GamesPlayed;
            profile["gamesWon"] = GamesWon;
            profile["winStreak"] = Games.streak;
            profile["maxWinStreak"] = Games.bestStreak;
            return profile;
        }
    }
}
