using Duzu.Backend.Events;

namespace Duzu.Backend.Leagues;

public sealed class LeagueState : PlayerState
{
    public int league = 1, best = 1;
    /// <summary>How often the player has come up into each league.</summary>
    public Dictionary<int, int> promoted = [];
    /// <summary>The last week in which a game has counted; whoever played is in a group of the next one from its start.</summary>
    public int played;
    /// <summary>The last group; empty before the first one.</summary>
    public string group = "";
    /// <summary>Whether the player played no game in the week of their last group.</summary>
    public bool wasInactive;
    /// <summary>The week of the last group, and its league.</summary>
    public int ended, endedIn;
    /// <summary>Results of weeks that are over, the oldest first. Each waits until it's collected.</summary>
    public List<KeptResult> results = [];
}

/// <summary>A result that waits; those of earlier versions have all that they bring in a list.</summary>
public sealed class KeptResult : LeagueResults, ISerializationCallbacks
{
    public JSONNode[]? rewards;

    public void OnBeforeSerialize() { }

    public void OnAfterDeserialize()
    {
        if (rewards == null) return;
        rewardsV2 = JSONNode.Object();
        foreach (var (key, value) in rewards.SelectMany(reward => reward.Entries))
            if (key == "coins") chips += value.Long;
            else rewardsV2[key] = value.Kind == JSONKind.Number ? rewardsV2[key].Long + value.Long : value;
        rewards = null;
    }
}

/// <param name="Opened">When the first person came into the group.</param>
/// <param name="People">Seats that people have taken.</param>
internal sealed record LeagueGroup(long Id, int Season, int League, DateTimeOffset Opened, int People);

/// <summary>Where players stand in their leagues. Whoever plays is in a group for the week; at its end everybody's prize is written down at once.</summary>
[Service]
public sealed class WeeklyLeagues(PlayerStates states, PlayerStore players, PlayerPictures pictures, Items items, Grants grants, Purses purses,
    Features features, Friendships friends, BetFactors factors, Routers routers, ContentFiles content, Database database)
{
    private const string ComputerPid = "BOT_";
    private const int OnPodium = 3;
    /// <summary>How many of the last groups are looked at for room, before a new one opens.</summary>
    private const int Latest = 20;
    /// <summary>For how long players are told of a place that has won nothing.</summary>
    private static readonly TimeSpan News = TimeSpan.FromDays(2);
    /// <summary>The number of leagues that there were at first.</summary>
    private const int OldLeagues = 6;
    /// <summary>The name under which higher bets multiply league points.</summary>
    private const string Name = "rankingPoints";

    private readonly Content<LeagueRules> rules_ = content.Open<LeagueRules>("leagues");
    private readonly Rotation<LeagueRules> weeks_ = new(content, database, "league", "leagues");
    private (LeagueRules? Of, LeagueConfig Told) config_ = (null, new());

    private static DateTimeOffset Time => ServerTime.Now;
    private Schedule Weeks => rules_.Always.Weeks;
    /// <summary>The number of the week that runs or has run last.</summary>
    private int Season => weeks_.Last(Weeks, Time).Number;
    private LeagueRules Rules => RulesOf(Season);
    private LeagueRules RulesOf(int season) => weeks_.Open(weeks_.Find(Weeks, season, Time)).Value;
    private DateTimeOffset NextStart => weeks_.Next(Weeks, Time)!.Value.From;
    private DateTimeOffset EndOf(int season) => weeks_.Find(Weeks, season, Time).Until;

    /// <summary>The league of a group; the highest league when there are fewer by now.</summary>
    private League LeagueOf(LeagueGroup group) => RulesOf(group.Season).Leagues.Take(group.League).Last();

    private List<LeagueGroup> GroupsOf(string pid) =>
        database.Query("SELECT leagueGroups.* FROM leagueMembers JOIN leagueGroups ON id = groupId WHERE pid = $pid", Read, ("$pid", pid));

    private static LeagueGroup Read(Microsoft.Data.Sqlite.SqliteDataReader row) =>
        new(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(3)), row.GetInt32(4));

    private bool HasLevel(Player player) => player.Level >= Rules.UnlockLevel;

    public int LeagueOf(string pid) => players.Find(pid) is { } player && HasLevel(player) ? states.Read<LeagueState>(pid).league : 0;

    /// <summary>Counts the points of a game. A player's first game of a week brings them into a group.</summary>
    public void Count(GameResult game)
    {
        if (!Rules.Points.Win.ContainsKey(game.Type) || Time >= EndOf(Season) || players.Find(game.Pid) is not { } player || !HasLevel(player)) return;
        if (FindRunning(game.Pid) is not { } group) group = Join(game.Pid);
        if (states.Read<LeagueState>(game.Pid) is var state && state.played != group.Season)
        {
            state.played = group.Season;
            states.Save(state);
        }
        var points = (long)Math.Round(factors.Multiply(Name, game, (double)Rules.Points.Of(game) / game.LeagueFactor, game.LeagueFactor));
        if (points != 0)
            database.Execute("UPDATE leagueMembers SET points = points + $points, at = $now WHERE pid = $pid AND groupId = $id", ("$pid", game.Pid),
                ("$id", group.Id), ("$points", points), ("$now", Time.ToUnixTimeMilliseconds()));
        TellPoints(group);
    }

    // What the service says

    /// <summary>Tells a client that has asked how its player stands. A player who has no group in this week gets one.</summary>
    public void Connect(string pid, LeagueServiceConnectPacketParams known) => database.Change(() =>
    {
        if (players.Find(pid) is not { } player || !HasLevel(player)) return;
        routers.Tell(pid, new LeagueServiceConnectAck { Config = known.CLU == Config.LastUpdated ? null : Config });
        var group = FindRunning(pid);
        var isOver = Time >= EndOf(Season);
        if (group == null && !isOver) group = Join(pid);
        else if (group != null && known.LI != $"{group.Id}") TellPlace(pid, group);
        // A league of 0 only brings a result.
        foreach (var result in states.Read<LeagueState>(pid).results)
            routers.Tell(pid, new LeagueChangePacket { LeagueId = result.leagueId, Timeout = -1, RS = result });
        if (group != null) TellPoints(group, pid);
        if (isOver) routers.Tell(pid, new LeagueCooldownPacket { TM = Until(NextStart) });
    });

    private void TellPlace(string pid, LeagueGroup group) =>
        routers.Tell(pid, new LeagueChangePacket
        {
            LeagueId = $"{group.Id}", League = group.League, LeagueExpiry = Until(EndOf(group.Season)), Timeout = -1,
        });

    /// <summary>Tells the points of a group to all of its players whose game is open, or only to some.</summary>
    private void TellPoints(LeagueGroup group, params string[] only)
    {
        string[] present = [.. (only.Length > 0 ? only : Members(group).Select(member => member.Pid)).Where(routers.IsPresent)];
        if (present.Length == 0) return;
        var all = Stand(group).ToDictionary(player => player.Pid);
        var points = new LeagueUpdatePacket
        {
            LeagueId = $"{group.Id}",
            PointList = [.. all.OrderBy(player => player.Key, StringComparer.Ordinal).Select(player => player.Value.Points)],
        };
        foreach (var pid in present)
        {
            routers.Tell(pid, new LeagueInfoPacket { InfoLastUpdated = Time.ToUnixTimeSeconds(), InfoMap = all });
            routers.Tell(pid, points);
        }
    }

    /// <summary>Tells how computer players have come on meanwhile.</summary>
    internal void TellPoints(IEnumerable<string> present)
    {
        if (Time >= EndOf(Season)) return;
        foreach (var group in present.SelectMany(GroupsOf).Where(group => group.Season == Season).DistinctBy(group => group.Id))
            TellPoints(group);
    }

    /// <summary>The player's group of this week; one of an earlier week ends here. One of a week to come waits: the clock is wrong, or was.</summary>
    private LeagueGroup? FindRunning(string pid)
    {
        var groups = GroupsOf(pid);
        foreach (var group in groups.Where(group => group.Season < Season)) End(group);
        return groups.Find(group => group.Season == Season);
    }

    private LeagueGroup Join(string pid)
    {
        var (season, state, apart) = (Season, states.Read<LeagueState>(pid), friends.ApartFrom(pid));
        // The week has seemed to be over, by a clock that was ahead: nobody goes down for that.
        if (season <= state.ended && state.league < state.endedIn)
        {
            state.league = state.endedIn;
            states.Save(state);
            features.Tell(feature => feature.OnLeague(pid, state.league));
        }
        var group = database.Query("""
            SELECT * FROM (SELECT * FROM leagueGroups WHERE season = $season AND league = $league ORDER BY id DESC LIMIT $latest)
            WHERE people < $most AND opened > $since ORDER BY id
            """, Read, ("$season", season), ("$league", state.league), ("$latest", Latest), ("$most", Rules.Players),
            ("$since", Time.AddHours(-Rules.JoinHours).ToUnixTimeMilliseconds()))
            .Find(open => apart.Count == 0 || !Members(open).Exists(member => apart.Contains(member.Pid)));
        group ??= database.Query("INSERT INTO leagueGroups (season, league, opened, people) VALUES ($season, $league, $now, 0) RETURNING *", Read,
            ("$season", season), ("$league", state.league), ("$now", Time.ToUnixTimeMilliseconds()))[0];
        database.Execute("UPDATE leagueGroups SET people = people + 1 WHERE id = $id", ("$id", group.Id));
        database.Execute("INSERT INTO leagueMembers (pid, groupId, points, at) VALUES ($pid, $id, 0, $now)", ("$pid", pid), ("$id", group.Id),
            ("$now", Time.ToUnixTimeMilliseconds()));
        group = group with { People = group.People + 1 };
        TellPlace(pid, group);
        return group;
    }

    private List<(string Pid, long Points, long At)> Members(LeagueGroup group) =>
        database.Query("SELECT pid, points, at FROM leagueMembers WHERE groupId = $id",
            row => (row.GetString(0), row.GetInt64(1), row.GetInt64(2)), ("$id", group.Id));

    private LeaguePlayerInfo[] Stand(LeagueGroup group)
    {
        var people = Members(group).Select(member => (Row: RowOf(member.Pid, member.Points), member.At));
        var (rules, league) = (RulesOf(group.Season), LeagueOf(group));
        var computers = Enumerable.Range(group.People, Math.Max(0, rules.Players - group.People)).Select(seat =>
        {
            var rival = new ComputerRival(rules, league, group, EndOf(group.Season), seat);
            var (points, at) = rival.StandAt(Time);
            return (Row: new LeaguePlayerInfo
            {
                Pid = $"{ComputerPid}{seat}", Name = rival.Player.Name, Avatar = rival.Player.Avatar,
                Points = points
            }, At: at);
        });
        return Rank(people.Concat(computers));
    }

    /// <summary>The players in the order of their places. Among players with equal points, whoever reached them first is ahead.</summary>
    private LeaguePlayerInfo[] Rank(IEnumerable<(LeaguePlayerInfo Row, long At)> players)
    {
        var all = LeaguePlayerInfo.Ranked(players.OrderByDescending(one => one.Row.Points).ThenBy(one => one.At).Select(one => one.Row));
        foreach (var winner in all.Take(OnPodium).Where(one => !one.isComputer))
            if (items.LooksOf(winner.Pid) is var looks && looks.Used.GetValueOrDefault("frame") is { } frame)
                (winner.frame, winner.frameLevel) = (frame, looks.Levels.GetValueOrDefault("frame"));
        return all;
    }

    private LeaguePlayerInfo RowOf(string pid, long points)
    {
        var player = players.Find(pid)!;
        return new()
        {
            Pid = pid, Name = player.Name, Avatar = player.Avatar, Flag = player.Country, Points = points,
            nameLook = features.FindNameLook(pid) is { Length: > 0 } look ? look : null,
            CustomPicUrl = player.Avatar == ChangeProfile.OwnPicture ? pictures.NameOf(pid) : null,
        };
    }

    /// <summary>Ends a group: writes down what each of its players gets, whoever of them has asked.</summary>
    private void End(LeagueGroup group)
    {
        var standing = Stand(group);
        foreach (var player in standing.Where(player => !player.isComputer))
        {
            var (league, state) = (LeagueOf(group), states.Read<LeagueState>(player.Pid));
            // Who is in a group but hasn't played wins nothing in it, and keeps their league.
            var wasInactive = player.Points == 0 && state.played != group.Season;
            var change = wasInactive ? 0 : league.ChangeFor(player.Rank);
            // A clock that was wrong for a moment has brought the player into this group.
            if (wasInactive && group.Season <= Math.Max(state.ended, state.played)) continue;
            state.league = Math.Clamp(group.League + change, 1, Rules.Leagues.Length);
            state.best = Math.Max(state.best, state.league);
            (state.group, state.ended, state.endedIn) = ($"{group.Id}", group.Season, group.League);
            if (change > 0) state.promoted[state.league] = state.promoted.GetValueOrDefault(state.league) + 1;
            state.wasInactive = wasInactive;
            state.results.Add(new()
            {
                leagueId = $"{group.Id}", change = change, newLeague = state.league, rank = player.Rank, points = player.Points,
                chips = state.wasInactive ? 0 : league.PrizeFor(player.Rank),
                rewardsV2 = state.wasInactive ? JSONNode.None : league.RewardFor(change)?.ToNode() ?? JSONNode.None,
                players = [.. standing.Take(OnPodium).Select(Sum)],
            });
            states.Save(state);
            features.Tell(feature => feature.OnLeague(player.Pid, state.league));
        }
        database.Execute("DELETE FROM leagueGroups WHERE id = $id", ("$id", group.Id));
    }

    private static LeaguePlayerResult Sum(LeaguePlayerInfo player) =>
        new()
        {
            Pid = player.Pid, Rank = player.Rank, Points = player.Points, Name = player.Name, Avatar = player.Avatar, frame = player.frame,
            frameLevel = player.frameLevel,
        };

    public LeagueResultResponse Collect(ApiCall call)
    {
        _ = FindRunning(call.Pid);
        var state = states.Read<LeagueState>(call.Pid);
        if (state.results.FirstOrDefault() is not { } result) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.results.Remove(result);
        states.Save(state);
        if (result.chips > 0) purses.Add(call.Pid, $"league {result.leagueId}", coins: result.chips);
        if (result.rewardsV2.Count > 0) grants.Give(call, $"league {result.leagueId}", Reward.Parse(result.rewardsV2.ToString()));
        return new() { chips = result.chips, leagueHistoryStats = HistoryOf(state) };
    }

    private static LeagueHistoryStats HistoryOf(LeagueState state) => new() { bestLeague = state.best, promoteCount = state.promoted };

    /// <summary>
    /// Whether a result is worth telling. Whoever was away doesn't come back to hear that they haven't won: clients take such results without a word.
    /// </summary>
    private bool HasNews(LeagueState state) => state.results.Exists(result => result is not { chips: 0, change: <= 0, rewardsV2.Count: 0 })
        || !state.wasInactive && Time < EndOf(state.ended) + News;

    public LeagueLogin StandingOf(string pid)
    {
        var (group, state, isOver) = (FindRunning(pid), states.Read<LeagueState>(pid), Time >= EndOf(Season));
        var hasNews = HasNews(state);
        return new()
        {
            isRankingPointsLeague = true, league_enable_level = Rules.UnlockLevel,
            canJoinLeagues = group != null || state.played >= Season - 1 && state.played > 0, additionalTiersExpOn = Rules.Leagues.Length > OldLeagues,
            wasUserInactive = state.results.Count > 0 && !hasNews, league_in_cooldown = isOver, league_season_timer = Math.Max(0, Until(EndOf(Season))),
            league_cooldown_timer = isOver ? Until(NextStart) : (long)(NextStart - EndOf(Season)).TotalSeconds,
            // Who didn't play hears of the result with the next game.
            leagues = new()
            {
                id = group == null ? state.group : $"{group.Id}", league = group == null && state.Version == 0 ? 0 : state.league,
                expiry = Math.Max(0, Until(EndOf(Season))), result = hasNews ? state.results.FirstOrDefault() : null,
            },
            leagueDefs = Config.Defs, leagueHistoryStats = HistoryOf(state),
        };
    }

    /// <summary>Seconds until a moment.</summary>
    private static long Until(DateTimeOffset time) => (long)Math.Ceiling((time - Time).TotalSeconds);

    private LeagueConfig Config
    {
        get
        {
            var rules = Rules;
            if (config_.Of == rules) return config_.Told;
            var config = new LeagueConfig
            {
                StartTime = rules.Begins.ToUnixTimeSeconds(), Period = (long)(rules.Hours * 3600), LeagueCount = rules.Leagues.Length,
                PlayersPerDiv = rules.Players, PromotionIndex = rules.Leagues[^1].UpTo, DemotionIndex = rules.Players + 1,
                Defs = [.. rules.Leagues.Select(league => league.Describe(rules.Players))],
            };
            config.LastUpdated = (uint)DocumentVersion.Number(config);
            config_ = (rules, config);
            return config;
        }
    }
}
