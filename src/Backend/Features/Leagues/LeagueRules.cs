using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Leagues;

/// <summary>What leagues there are, and what holds for all of them: Content/leagues.json.</summary>
/// <param name="Begins">The start of the first week. A new one begins every <paramref name="Days"/> days, and runs for <paramref name="Hours"/>
/// hours. Then the places are final.</param>
/// <param name="Players">The players in a group. The computer plays for those who are missing.</param>
/// <param name="JoinHours">How long a group takes people: whoever came later couldn't catch up.</param>
/// <param name="HeadStart">Hours that computer players have played when the first people come.</param>
/// <param name="ComputerNames">At least as many names as there are players.</param>
/// <param name="Leagues">The lowest first.</param>
public sealed record LeagueRules(DateTimeOffset Begins, double Days, double Hours, int UnlockLevel, int Players, double JoinHours, double HeadStart,
    LeaguePoints Points, string[] ComputerNames, League[] Leagues) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Hours <= 0 || Days * 24 <= Hours) throw new JsonException("A week ends before the next one begins");
        if (ComputerNames.Distinct().Count() < Players) throw new JsonException("Everybody in a group has a name of their own");
        if (Leagues.Length < 2 || Leagues[0].DownFrom != 0 || Leagues[^1].UpTo != 0)
            throw new JsonException("Nobody goes down from the lowest league, or up from the highest");
        if (Leagues.Any(league => league.DownFrom != 0 && league.DownFrom <= league.UpTo)) throw new JsonException("Nobody goes up and down at once");
    }

    internal Schedule Weeks => new(Begins, Hours, Days, [""]);
}

/// <param name="Win">The points for a win, by the type of table.</param>
/// <param name="Home">The points for each pawn that comes home, also in a game that is lost.</param>
public sealed record LeaguePoints(Dictionary<GameType, int> Win, int Home)
{
    /// <summary>The points that a game brings. Only the types of tables in <see cref="Win"/> bring any: friends' tables don't lead into a league.</summary>
    public int Of(GameResult game) => Win.TryGetValue(game.Type, out var win) ? ((game.Won ? win : 0) + Home * game.Homes) * game.LeagueFactor : 0;
}

/// <param name="Name">The league's name, such as "Gold".</param>
/// <param name="Icon">The league's badge.</param>
/// <param name="UpTo">The last rank that goes up.</param>
/// <param name="DownFrom">The first rank that goes down.</param>
/// <param name="GamesADay">The games of the keenest computer player.</param>
/// <param name="Prizes">The best first; whoever comes in behind all of them gets nothing.</param>
/// <param name="Promotion">The reward, on top of the prize, for whoever goes up from this league.</param>
/// <param name="Stay">The reward for whoever stays.</param>
/// <param name="Demotion">The reward for whoever goes down.</param>
public sealed record League(string Name, string Icon, int UpTo, int DownFrom, double GamesADay, LeagueShare[] Prizes, Reward? Promotion = null,
    Reward? Stay = null, Reward? Demotion = null)
{
    public long PrizeFor(long rank) => Array.Find(Prizes, prize => rank <= prize.UpTo)?.Coins ?? 0;
    public int ChangeFor(long rank) => rank <= UpTo ? 1 : DownFrom > 0 && rank >= DownFrom ? -1 : 0;
    public Reward? RewardFor(int change) => change switch { > 0 => Promotion, < 0 => Demotion, _ => Stay };

    /// <summary>The league as clients are told of it.</summary>
    /// <param name="players">The number of players in a group.</param>
    internal LeagueDef Describe(int players)
    {
        var def = new LeagueDef
        {
            Name = Name, Icon = Icon, PromotionIndex = UpTo, DemotionIndex = DownFrom > 0 ? DownFrom : players + 1,
            TopRewards = [.. Enumerable.Range(1, players).Select(rank => PrizeFor(rank)).TakeWhile(coins => coins > 0)],
        };
        def.RewardsV2Map = JSONNode.Object();
        foreach (var change in new[] { -1, 0, 1 })
            if (RewardFor(change) is { } reward) (def.RewardsV2Map[LeagueRewardGroup.Of(change)] = JSONNode.Object())["season"] = reward.ToNode();
        return def;
    }
}

/// <param name="UpTo">The last rank that gets this prize.</param>
public sealed record LeagueShare(int UpTo, long Coins);
