using Duzu.Backend.Inbox;
using Duzu.Backend.Vantor;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.CoOp;

/// <summary>Somebody in a team, in one season.</summary>
/// <param name="Claimed">How many of the first milestones are paid.</param>
/// <param name="Worth">The percentage of the rewards' coins that the player gets, by their level when they heard of the event.</param>
/// <param name="Besides">Has the rewards that an earlier version has kept, as "left".</param>
internal sealed record CoOpMember(string Pid, int Season, long Team, int Points, int Currency, int Claimed, int Worth, JSONNode Besides);

/// <param name="Points">The points of people who are or were in the team.</param>
/// <param name="Helped">The points of computer players who have made room for people.</param>
internal sealed record CoOpTeam(long Id, int Season, int Points, int Helped, CoOpMember[] People)
{
    public string Key => $"team-{Id}";
}

/// <summary>
/// The team event: turns of a wheel bring a team from milestone to milestone, and games bring the currency for turns. Everybody is in a team from the
/// first moment, alone at first. Whoever accepts an invitation merges both teams.
/// </summary>
[Service]
public sealed partial class CoOps(LiveOps ops, Friendships friends, Routers routers, Letters letters) : ILiveService
{
    /// <summary>The types under which clients fetch an event's bundles: what all events share, and how this one looks.</summary>
    public const string BaseBundles = "co_op_event_base", ThemeBundles = "co_op_event_theme";

    private readonly Content<CoOpRules> rules_ = ops.Content.Open<CoOpRules>("coOp");
    private readonly LiveSeasons<CoOpPlan> seasons_ = new(ops, "coOp");

    public string Uri => FEATURE_URI.GlobalTeam;
    public string Name => "CoOp";

    private CoOpRules Rules => rules_.Always;
    private LiveSeason SeasonOf(int number) => seasons_.Find(Rules, number);
    private CoOpPlan PlanOf(int season) => seasons_.PlanOf(SeasonOf(season));
    private static DateTimeOffset Time => ServerTime.Now;

    /// <summary>The event that players see: announced, running, or just over.</summary>
    private LiveSeason? Now => seasons_.At(Rules, Time) is { } season && Time >= season.From.AddHours(-Rules.AnnouncedHours) ? season : null;
    private DateTimeOffset EndOf(LiveSeason season) => season.Until.AddHours(-Rules.CooldownHours);
    private bool IsRunning(LiveSeason season) => season.From <= Time && Time < EndOf(season);

    public string Stamp => Now is { } now ? $"{now.KeyOf()} {IsRunning(now)} {Configure(now).EventVersion!.MinorVersion}" : "";

    // Who is where

    private static CoOpMember ReadMember(SqliteDataReader row) =>
        new(row.GetString(0), row.GetInt32(1), row.GetInt64(2), row.GetInt32(3), row.GetInt32(4), row.GetInt32(5), row.GetInt32(6),
            JSONNode.Parse(row.GetString(7)));

    private List<CoOpMember> Members(string where, params (string, object?)[] values) =>
        ops.Database.Query($"SELECT pid, season, team, points, currency, claimed, worth, besides FROM coOpMembers WHERE {where} ORDER BY joined, pid",
            ReadMember, values);

    private CoOpMember? Find(string pid, int season) => Members("pid = $pid AND season = $season", ("$pid", pid), ("$season", season)).FirstOrDefault();

    private CoOpTeam TeamOf(CoOpMember member) => ops.Database.Query("SELECT id, season, points, helped FROM coOpTeams WHERE id = $id", row =>
        new CoOpTeam(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), row.GetInt32(3), []), ("$id", member.Team))[0] with
    {
        People = [.. Members("team = $team", ("$team", member.Team))],
    };

    /// <summary>Whether a player may take part. Newcomers play first, unless somebody wants them in their team.</summary>
    private bool IsFor(Player player, int season) => player.GamesPlayed >= Rules.Games
        || ops.Database.Query("SELECT 1 FROM coOpInvitations WHERE pid = $pid AND season = $season LIMIT 1", row => row.GetInt32(0), ("$pid", player.Pid),
            ("$season", season)).Count > 0;

    /// <summary>Lets the player take part as soon as an event is announced; null while there is none for them.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="isWanted">Whether they follow somebody's link.</param>
    private CoOpMember? Enter(string pid, bool isWanted = false)
    {
        if (Now is not { } now) return null;
        if (Find(pid, now.Number) is { } member) return member;
        if (Time >= EndOf(now) || ops.Players.Find(pid) is not { } player || !isWanted && !IsFor(player, now.Number)) return null;
        var team = ops.Database.Query("INSERT INTO coOpTeams (season) VALUES ($season) RETURNING id", row => row.GetInt64(0), ("$season", now.Number))[0];
        ops.Database.Execute("INSERT INTO coOpMembers (pid, season, team, currency, joined, worth) VALUES ($pid, $season, $team, $currency, $now, $worth)",
            ("$pid", pid), ("$season", now.Number), ("$team", team), ("$currency", Rules.FreeCurrency), ("$now", Time.ToUnixTimeMilliseconds()),
            ("$worth", Reward.WorthFor(player)));
        return Find(pid, now.Number);
    }

    /// <summary>
    /// The computer players of a team: whoever plays alone has some, until somebody joins them. None does more than the player whom they help.
    /// </summary>
    private (ComputerTeammate Player, int Points)[] ComputersOf(CoOpTeam team)
    {
        var season = SeasonOf(team.Season);
        if (team.People.Length != 1 || team.Helped > 0 || Time < season.From) return [];
        var played = (Time < EndOf(season) ? Time : EndOf(season)) - season.From;
        return [.. Enumerable.Range(1, Rules.Computers.Count).Select(seat => new ComputerTeammate(Rules, team.Id, seat))
            .Select(player => (player, Math.Min(team.Points, player.PointsAfter(PlanOf(team.Season).Wheel, played))))];
    }

    private int HelpFor(CoOpTeam team) => Math.Max(team.Helped, ComputersOf(team).Sum(computer => computer.Points));
    private int ProgressOf(CoOpTeam team) => team.Points + HelpFor(team);
    private int ReachedBy(CoOpTeam team) =>
        ProgressOf(team) is var progress ? PlanOf(team.Season).Milestones.Count(milestone => milestone.Target <= progress) : 0;

    public IEnumerable<string> CompanyOf(string pid) =>
        Now is { } now && Find(pid, now.Number) is { } member ? TeamOf(member).People.Select(one => one.Pid).Except(friends.ApartFrom(pid)) : [];

    /// <summary>Tells teammates of something: those who are there see a banner, the others find a letter.</summary>
    public void Hear(string pid, SendClevertapEvent said)
    {
        if (said.eventName is not (CoOpNews.Nudge or CoOpNews.Milestone) || Now is not { } now || Find(pid, now.Number) is not { } member
            || ops.Players.Find(pid) is not { } player)
            return;
        // Once a day is enough to be reminded, and once for each milestone.
        var (name, text) = said.eventName == CoOpNews.Nudge
            ? ($"co-op nudge of {pid} {Time:yyyy-MM-dd}", "COOP_NUDGE_LETTER")
            : ($"co-op {now.KeyOf()} milestone {ReachedBy(TeamOf(member))}", "COOP_TEAM_MILESTONE");
        foreach (var mate in said.triggerPids.Split(',').Intersect(CompanyOf(pid)).Where(mate => mate != pid && !routers.IsPresent(mate)))
            letters.Send(mate, name, new("mascot-wave", "COOP_EVENT_TITLE_NOTIF", text)
            {
                From = pid, Args = { ["NAME"] = player.Name, ["NUM"] = $"{ReachedBy(TeamOf(member))}" },
            });
    }

    // The way

    /// <summary>Gives the player the currency that a game has brought.</summary>
    public void Earn(GameResult game)
    {
        if (Now is not { } now || !IsRunning(now) || Enter(game.Pid) is not { } member) return;
        ops.Database.Execute("UPDATE coOpMembers SET currency = currency + $won WHERE pid = $pid AND season = $season",
            ("$won", game.Won ? Rules.Currency.Win : Rules.Currency.Finish), ("$pid", member.Pid), ("$season", member.Season));
    }

    /// <summary>The id of the running event, and how much of its currency the player has.</summary>
    public (string Event, int Currency) BalanceOf(string pid) => Now is { } now && Find(pid, now.Number) is { } member ? (now.Id, member.Currency) : ("", 0);

    /// <summary>
    /// Turns the wheel. When the player can't, or their team has come to the end, the answer has no field, and only tells how the team stands.
    /// </summary>
    /// <param name="game">The event and its wheel, as its configuration names it.</param>
    public SpinWheelTapData Turn(string pid, string game, SpinWheelPlayerTap asked)
    {
        if (Now is not { } now || !IsRunning(now) || game != WheelOf(now) || Enter(pid) is not { } member) return new();
        var (plan, team) = (PlanOf(now.Number), TeamOf(member));
        var cost = plan.Wheel.Cost * asked.multiplier;
        if (!plan.Wheel.Multipliers.Contains(asked.multiplier) || member.Currency < cost || ProgressOf(team) >= plan.Last)
            return new() { HU = StandFor(pid, now, team) };
        var field = Random.Shared.Next(plan.Wheel.Fields.Length);
        var points = plan.Wheel.Fields[field].Points * asked.multiplier;
        ops.Database.Execute("UPDATE coOpMembers SET currency = currency - $cost, points = points + $points WHERE pid = $pid AND season = $season",
            ("$cost", cost), ("$points", points), ("$pid", pid), ("$season", now.Number));
        ops.Database.Execute("UPDATE coOpTeams SET points = points + $points WHERE id = $id", ("$points", points), ("$id", team.Id));
        team = TeamOf(member);
        TellOthers(team, pid);
        return new() { SI = field, HU = StandFor(pid, now, team) };
    }

    private JSONNode StandFor(string pid, LiveSeason now, CoOpTeam team)
    {
        var told = JSONNode.Object();
        var node = (told[Name] = JSONNode.Object())[now.Id] = Records.ToNode(StandOf(team));
        var reached = ReachedBy(team);
        node["result"] = Records.ToNode(new GlobalEventRewardData { MergedRewards = LeftFor(Find(pid, now.Number)!, reached), CRI = reached });
        return told;
    }

    /// <summary>What a season has left for a player; null when they have everything, or haven't done anything for the team yet.</summary>
    /// <param name="member">The player, in that season.</param>
    /// <param name="reached">How many milestones the team has reached, looked up once: computer players go on meanwhile, and what is noted as paid must be what
    /// is paid.</param>
    private JSONNode[]? LeftFor(CoOpMember member, int reached)
    {
        // Others in the team may have come to the end before the player could turn the wheel: a game is enough.
        if (member.Points == 0 && member.Currency <= Rules.FreeCurrency) return null;
        JSONNode[] left = [.. member.Besides["left"], .. PlanOf(member.Season).Milestones[..reached].Skip(member.Claimed)
            .Select(milestone => milestone.Reward.Worth(member.Worth).ToNode())];
        return left.Length > 0 ? left : null;
    }

    /// <summary>Gives the player all that a season has brought so far.</summary>
    public object Collect(ApiCall call)
    {
        var asked = call.Read<CollectTeamReward>();
        var member = Members("pid = $pid", ("$pid", call.Pid)).Find(one => SeasonOf(one.Season).KeyOf() == asked.fid);
        var reached = member == null ? 0 : ReachedBy(TeamOf(member));
        if (member == null || LeftFor(member, reached) is not { } left)
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        ops.Database.Execute("UPDATE coOpMembers SET claimed = max(claimed, $reached), besides = '{}' WHERE pid = $pid AND season = $season",
            ("$reached", reached), ("$pid", member.Pid), ("$season", member.Season));
        ops.Grants.Give(call, $"co-op {asked.fid}", left.Select(reward => Reward.Parse(reward.ToString())));
        return new TeamRewardAnswer { success = true, data = new() { isSuccess = true, rewardsResponse = JSONNode.Object() } };
    }
}
