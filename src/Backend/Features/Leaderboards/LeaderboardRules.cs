using System.Text.Json;
using System.Text.Json.Serialization;
using static Duzu.LeaderboardEventType;

namespace Duzu.Backend.Leaderboards;

/// <summary>The rules of the leaderboards: Content/leaderboards.json.</summary>
/// <param name="Players">The least number of players on a country's board; the computer plays for those who are missing.</param>
/// <param name="GamesADay">The games of the keenest computer player.</param>
/// <param name="ComputerNames">At least as many names as there are players.</param>
public sealed record LeaderboardRules(BoardPlan Country, BoardPlan Friends, int Players, double GamesADay, string[] ComputerNames) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (ComputerNames.Distinct().Count() < Players) throw new JsonException("Everybody on a board has a name of their own");
    }

    public BoardPlan PlanOf(string board) => board == LeaderboardType.COUNTRY ? Country : Friends;

    /// <summary>The kinds of tables that count, as they do for leagues: not friends' tables, which lead onto no board.</summary>
    public static readonly GameType[] Tables = [GameType.TYPE_1v1, GameType.TYPE_2v2, GameType.TYPE_4p];
}

/// <param name="Begins">The start of the first season. A new one begins every <paramref name="Days"/> days, and runs for <paramref name="Hours"/>
/// hours. Then the places are final.</param>
/// <param name="Counts">What the seasons count, one after the other.</param>
/// <param name="Prizes">The best first; whoever comes in behind all of them gets nothing.</param>
public sealed record BoardPlan(DateTimeOffset Begins, double Days, double Hours, int Level, string[] Counts, BoardPrize[] Prizes) : IJsonOnDeserialized
{
    /// <summary>What the back end can count, and how much of it a game brings to a computer player.</summary>
    internal static readonly Dictionary<string, int> Known = new()
    {
        [SIXROLLED] = 9, [FIVEROLLED] = 7, [ONEROLLED] = 7, [ODDROLLS] = 21, [EVENROLLS] = 22, [ROLLTWOXSIX] = 2, [ROLLTHREEXSIX] = 1, [TILESMOVED] = 140,
        [PAWNKILL] = 3, [FIRSTKILL] = 1,
        [MATCHESWON] = 1, [COINSWON] = 900, [WINSTREAK] = 1, [CHESTOPENS] = 1, [GIFTSENT] = 1,
    };

    public void OnDeserialized()
    {
        if (Hours <= 0 || Days * 24 <= Hours) throw new JsonException("A season ends before the next one begins");
        if (Counts.Length == 0 || !Array.TrueForAll(Counts, Known.ContainsKey)) throw new JsonException("Nobody can count that");
    }

    internal Schedule Seasons => new(Begins, Hours, Days, Counts);
    internal BoardPrize? PrizeFor(long rank) => Array.Find(Prizes, prize => rank <= prize.UpTo);
}

/// <param name="UpTo">The last rank that gets this prize.</param>
public sealed record BoardPrize(int UpTo, long Cash, long Coins);
