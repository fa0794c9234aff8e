namespace Duzu.Backend.CollectionEvent;

/// <summary>How an event has ended for a player, as it's kept until they have seen it.</summary>
public sealed class CollectionLeaderboardResult
{
    /// <summary>The number of the season.</summary>
    public string eventId = "";
    public long rank, points;
    /// <summary>The winners of the first three places.</summary>
    public Winner[] players = [];
    public JSONNode reward = JSONNode.None;

    public sealed class Winner
    {
        public string Pid = "", Name = "";
        public int Avatar;
        public long Points;
    }
}

// Who shares out the places with whom, which clients ask the leaderboards' service. When an event is over, everybody's prize is written down at once.
public sealed partial class CollectionEvents
{
    private const string ComputerPid = "BOT_", Prize = "prize", Division = "division";
    private const int OnPodium = 3;
    /// <summary>How many of the last groups are looked at for room, before a new one opens.</summary>
    private const int Latest = 20;
    private const long GroupsOfASeason = 1_000_000;
    /// <summary>For how long players are told of a place that has won nothing.</summary>
    private static readonly TimeSpan News = TimeSpan.FromDays(2);

    /// <summary>A group of players who compete for places.</summary>
    /// <param name="Pids">The players; whoever came first is the first.</param>
    private sealed record Group(int Season, int Team, string[] Pids)
    {
        public string Id => $"{IdOf(Season)}-d{Team}";
    }

    private Group? GroupOf(string pid) => database.Query("SELECT season, team FROM collectors WHERE pid = $pid",
        row => (Season: row.GetInt32(0), Team: row.GetInt32(1)), ("$pid", pid)) is [var (season, team)]
        ? new(season, team, [.. database.Query("SELECT pid FROM collectors WHERE season = $season AND team = $team ORDER BY joined, pid",
            row => row.GetString(0), ("$season", season), ("$team", team))])
        : null;

    /// <summary>Adds a player who has come far enough to a group, whose players compete for places.</summary>
    /// <returns>Whether the player wasn't in a group before.</returns>
    private bool Join(CollectionState state)
    {
        var (pid, season) = (state.Pid, state.season);
        if (season == 0 || state.hasPlace || TiersOf(state) < PlacesOf(season).FromTier || GroupOf(pid) != null) return false;
        var (apart, rules) = (friends.ApartFrom(pid), PlacesOf(season));
        var teams = database.Query("""
            SELECT team, group_concat(pid), min(joined) FROM collectors
            WHERE season = $season AND team > (SELECT max(team) FROM collectors WHERE season = $season) - $latest GROUP BY team ORDER BY team
            """, row => (Team: row.GetInt32(0), Pids: row.GetString(1).Split(','), Opened: row.GetInt64(2)), ("$season", season), ("$latest", Latest));
        var open = teams.FindIndex(team => team.Pids.Length < rules.Players && team.Opened > Time.AddHours(-rules.JoinHours).ToUnixTimeMilliseconds()
            && !apart.Overlaps(team.Pids));
        database.Execute("INSERT INTO collectors (pid, season, team, joined) VALUES ($pid, $season, $team, $now)",
            ("$pid", pid), ("$season", season), ("$team", open >= 0 ? teams[open].Team : teams.Count == 0 ? 1 : teams[^1].Team + 1),
            ("$now", Time.ToUnixTimeMilliseconds()));
        var group = GroupOf(pid)!;
        foreach (var other in group.Pids.Where(other => other != pid && routers.IsPresent(other))) routers.Tell(other, PlayersOf(group));
        return true;
    }

    /// <summary>Brings a player into a group when their client has noticed that they may join one.</summary>
    public void Unlock(ApiCall call) => Join(Enter(call.Pid));

    /// <summary>The players of a group, in the order in which they are told.</summary>
    private List<LeaguePlayerInfo> RowsOf(Group group) =>
    [
        .. group.Pids.Select(pid => (Player: players.Find(pid)!, State: Read(pid, group.Season)))
            .Select(one => new LeaguePlayerInfo
            {
                Pid = one.Player.Pid, Name = one.Player.Name, Avatar = one.Player.Avatar, Flag = one.Player.Country,
                Points = one.State.points, nameLook = features.FindNameLook(one.Player.Pid) is { Length: > 0 } look ? look : null,
            }),
        .. Enumerable.Range(group.Pids.Length, Math.Max(0, PlacesOf(group.Season).Players - group.Pids.Length)).Select(seat =>
        {
            var computer = new ComputerCollector(PlacesOf(group.Season), group.Season * GroupsOfASeason + group.Team, seat,
                EventOf(group.Season).From, EndOf(group.Season));
            return new LeaguePlayerInfo
            {
                Pid = $"{ComputerPid}{seat}", Name = computer.Player.Name, Avatar = computer.Player.Avatar, Points = computer.PointsAt(Time),
            };
        }),
    ];

    // Of two who are level the smaller id is first, as clients see them all the while.
    private LeaguePlayerInfo[] Stand(Group group) =>
        LeaguePlayerInfo.Ranked(RowsOf(group).OrderByDescending(row => row.Points).ThenBy(row => row.Pid, StringComparer.Ordinal));

    /// <summary>Ends an event for the player, and for everybody in their group.</summary>
    private void End(string pid, int season)
    {
        var group = GroupOf(pid) is { } found && found.Season == season ? found : null;
        var standing = group == null ? [] : Stand(group);
        foreach (var one in group?.Pids ?? [pid])
        {
            var state = Read(one, season);
            state.hasPlace |= group != null;
            if (Array.Find(standing, player => player.Pid == one) is { } me)
                state.results.Add(new()
                {
                    eventId = $"{season}", rank = me.Rank, points = me.Points,
                    reward = PlacesOf(season).PrizeFor(me.Rank)?.ToNode() ?? JSONNode.None,
                    players = [.. standing.Take(OnPodium).Select(player => new CollectionLeaderboardResult.Winner
                    {
                        Pid = player.Pid, Name = player.Name, Avatar = player.Avatar, Points = player.Points,
                    })],
                });
            Leave(state);
        }
        if (group != null) database.Execute("DELETE FROM collectors WHERE season = $season AND team = $team", ("$season", group.Season), ("$team", group.Team));
    }

    public GlobalRewardGrantResponse CollectResult(ApiCall call)
    {
        var (state, asked) = (Enter(call.Pid), call.Read<ClaimGlobalReward>());
        if (state.results.Find(result => IdOf(int.Parse(result.eventId)) == asked.lbDivId) is not { } result)
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.results.Remove(result);
        states.Save(state);
        if (result.reward.IsObject) grants.Give(call, $"collection event {result.eventId}", Reward.Parse(result.reward.ToString()));
        return new() { GrantStatus = true, data = new() { isSuccess = true } };
    }

    // What the service says

    /// <summary>Tells of the event's board, and how earlier ones have ended.</summary>
    public void Connect(string pid, GlobalLeaderboardServiceConnectPacketParams asked) => database.Change(() =>
    {
        var (state, told) = (Enter(pid), new GlobalLeaderboardServiceConnectAck());
        if (state.season > 0)
        {
            var group = GroupOf(pid);
            var config = Configure(state.season, group?.Id ?? IdOf(state.season));
            told.LBI[config.LeaderboardId] = new()
            {
                LC = asked.LI?.GetValueOrDefault(config.LeaderboardId)?.VI == config.version!.MinorVersion ? JSONNode.None : Records.ToNode(config),
                PL = Records.ToNode(new GlobalLeaderboardDuration
                {
                    state = group == null ? TournamentState.ELIGIBLE : TournamentState.ACTIVE, LbSeason = state.season, TournamentId = IdOf(state.season),
                    StartTime = EventOf(state.season).From.ToUnixTimeSeconds(), EndTime = EndOf(state.season).ToUnixTimeSeconds(),
                    CooldownDuration = ResultsOf(state.season).ToUnixTimeSeconds(),
                }),
            };
        }
        // Who was away doesn't come back to hear that they haven't won.
        if (state.results.RemoveAll(result => !result.reward.IsObject && Time > ResultsOf(int.Parse(result.eventId)) + News) > 0) states.Save(state);
        foreach (var result in state.results) told.ResultData[IdOf(int.Parse(result.eventId))] = ResultOf(result);
        routers.Tell(pid, told);
    });

    private GlobalLeaderboardConfig Configure(int season, string id)
    {
        var config = new GlobalLeaderboardConfig { LeaderboardId = id, SizeApprox = PlacesOf(season).Players, ClientMeta = LookOf(season) };
        AddPrizes(config, season);
        config.version = new() { MinorVersion = DocumentVersion.Number(config) };
        return config;
    }

    private GlobalLeaderboardClientMeta LookOf(int season) =>
        new()
        {
            LeaderboardType = LeaderboardType.COLLECTIONEVENT, ProgressData = "points", Theme = EventOf(season).Value.Look,
            LeaderboardMsUnlock = PlacesOf(season).FromTier,
        };

    private void AddPrizes(GlobalLeaderboardRewards told, int season)
    {
        var (prizes, from) = (PlacesOf(season).Prizes, 1);
        told.allRewards = JSONNode.Object();
        var ranks = new List<RankRewardMap>();
        foreach (var prize in prizes)
        {
            var id = $"upTo{prize.UpTo}";
            told.allRewards[id] = prize.Reward.ToNode();
            ranks.Add(new() { rewardId = id, rankRange = from == prize.UpTo ? [from] : [from, prize.UpTo] });
            from = prize.UpTo + 1;
        }
        told.RewardsMeta = [new() { RewardMap = [.. ranks] }];
    }

    private GlobalLbResult ResultOf(CollectionLeaderboardResult result)
    {
        var season = int.Parse(result.eventId);
        var told = new GlobalLbResult
        {
            myRank = result.rank, myPoints = result.points, TournamentId = IdOf(season), Config = new() { ClientMeta = LookOf(season), mode = Division },
            winningPlayerInfoList = [.. result.players.Select(player => new GlobalLbWinner
            {
                PID = player.Pid, PI = new() { Pid = player.Pid, Name = player.Name, Avatar = player.Avatar }, PO = player.Points,
            })],
        };
        AddPrizes(told.Config, season);
        if (!result.reward.IsObject) return told;
        (told.RewardId, told.Config.allRewards[Prize]) = (Prize, result.reward);
        return told;
    }

    private GlobalLeaderboardInfoPacket PlayersOf(Group group) =>
        new() { PL = { [group.Id] = RowsOf(group).ToDictionary(row => row.Pid, row => Records.ToNode(row)) } };

    /// <summary>Tells who is on the player's board.</summary>
    public void TellPlayers(string pid) => database.Change(() =>
    {
        if (GroupOf(pid) is { } group) routers.Tell(pid, PlayersOf(group));
    });

    /// <summary>Tells the points of a player's group to everybody in it, after the player has won some.</summary>
    private void TellPoints(string pid)
    {
        if (GroupOf(pid) is not { } group || group.Pids.Where(routers.IsPresent).ToArray() is not { Length: > 0 } present) return;
        var news = new GlobalLeaderboardUpdatePacket { PointList = { [group.Id] = [.. RowsOf(group).Select(row => row.Points)] } };
        foreach (var one in present) routers.Tell(one, news);
    }
}
