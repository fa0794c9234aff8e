using Duzu.Backend.Vantor;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Race;

public sealed class RaceState : LiveEventState
{
    /// <summary>The level that the player is in, or goes into next.</summary>
    public int level = 1;
    /// <summary>The id of the player's race; 0 between two races.</summary>
    public long race;
    /// <summary>Results of races that are over, the oldest first. Each waits until it's collected.</summary>
    [Lasts] public List<RaceResult> results = [];
}

/// <summary>How a race has ended for the player.</summary>
public sealed class RaceResult
{
    public string raceId = "";
    /// <summary>The season in which the race was run.</summary>
    public int season = 1;
    public int level, target, rank;
    /// <summary>The percentage of the prizes' coins that the player got.</summary>
    public int worth = 100;
    /// <summary>The reward for the place; empty for places without one.</summary>
    public JSONNode reward = JSONNode.None;
    /// <summary>The racers at the end of the race, in the order of their places.</summary>
    public Racer[] racers = [];
}

public sealed class Racer
{
    public string Pid = "", Name = "";
    public int Avatar, CurrentPoints, Rank, seat;
}

internal sealed record RaceGroup(long Id, int Season, int Level, DateTimeOffset Opened);

/// <summary>
/// Some players and the computer race for the finish by what their games bring. A race is over for a player who has come in, or who can't win a prize
/// any more because others have; the end of the event ends it for all. Then their prize is written down, and never changes.
/// </summary>
[Service]
public sealed class Races(LiveOps ops, Friendships friends) : LiveEvent<RaceRules, RaceCourse, RaceState>(ops, "race")
{
    /// <summary>The type under which clients fetch the races' bundles.</summary>
    public const string Bundles = "race_event_asset";

    private const string ComputerPid = "BOT_", Levels = FEATURE_NAME.MINIRACE;
    /// <summary>The part of the way that the first racer may have covered while others can still join.</summary>
    private const double HeadStart = .4;
    /// <summary>How long after the event a race without a prize still opens by itself.</summary>
    private static readonly TimeSpan News = TimeSpan.FromDays(2);

    private readonly record struct Stand(int Seat, string Pid, int Points, long At, ComputerRacer? Computer);

    public override string Uri => FEATURE_URI.MINIRACE;
    public override string Name => FEATURE_NAME.MINIRACE;

    private static DateTimeOffset Time => ServerTime.Now;

    /// <summary>The level with a number; the last one when there aren't as many any more.</summary>
    private static RaceLevel LevelOf(RaceCourse plan, int level) => plan.Levels[Math.Min(level, plan.Levels.Length) - 1];
    private RaceLevel LevelOf(RaceGroup race) => LevelOf(PlanOf(race.Season), race.Level);

    protected override RaceCourse Worth(RaceCourse plan, int percent) => plan with
    {
        Levels = [.. plan.Levels.Select(level => level with { Prizes = [.. level.Prizes.Select(prize => prize.Worth(percent))] })],
    };

    protected override bool IsToldToNewcomers => true;

    protected override EventConfig ConfigOf(RaceCourse plan)
    {
        var config = new EventConfig { GameConfigs = JSONNode.Object() };
        config.GameConfigs[RaceEventGameConfig.Key] = Records.ToNode(new RaceEventGameConfig
        {
            OpenPopupAfterDeltaProgress = Rules.OpenPopupAfterDeltaProgress, OpenPromoPopupAfterGames = Rules.OpenPromoPopupAfterGames,
            home = Rules.Points.Home, win = Rules.Points.Win, levels = plan.Levels.Length,
        });
        return config;
    }

    protected override PlayerSpecificData DataOf(RaceState state, RaceCourse plan) => state.level > plan.Levels.Length
        ? new() { State = FeatureUserState.USER_COMPLETED }
        : new() { State = FeatureUserState.USER_ACTIVE, ActiveEmbeddedFeatures = new() { [Levels] = new() { Set = [$"level{state.level}"] } } };

    // What races have brought waits with their results.
    protected override IEnumerable<Earned> Earned(RaceState state, RaceCourse plan) => [];
    protected override void MarkPaid(RaceState state, string part) { }

    private string KeyOf(RaceResult result) => SeasonOf(result.season).KeyOf($"level{result.level}");

    /// <summary>What the client is told: the oldest race whose result the player hasn't collected or, without one, the present level.</summary>
    public override FeaturePayload PayloadFor(string pid, IReadOnlyDictionary<string, int> known) => Ops.Database.Change(() =>
    {
        var (payload, state) = (base.PayloadFor(pid, known), Enter(pid));
        if (state.results.FirstOrDefault() is { } over)
        {
            payload.RE[KeyOf(over)] = new() { RewardsJson = JSONNode.Array(over.reward.Exists ? [over.reward] : []), Rank = over.rank };
            Embed(payload, known, over.season, over.level, over.worth, over.raceId, FeatureUserState.USER_COMPLETED, over.racers, null);
        }
        else if (state.season > 0 && state.level <= PlanOf(state.season).Levels.Length)
        {
            var race = Find(state.race);
            var stand = race == null ? [] : StandOf(race);
            Embed(payload, known, state.season, state.level, state.worth, $"{state.race}",
                race == null ? FeatureUserState.USER_PAUSED : FeatureUserState.USER_ACTIVE,
                    Describe(stand), stand.Select(racer => racer.Computer?.MovesAfter(Time)).Min());
        }
        return payload;
    });

    private void Embed(FeaturePayload payload, IReadOnlyDictionary<string, int> known, int number, int level, int worth, string raceId,
        FeatureUserState state, Racer[] racers, DateTimeOffset? moves)
    {
        var (season, rules) = (SeasonOf(number), LevelOf(PlanOf(number, worth), level));
        var id = $"{season.Id}-level{level}";
        var config = new EventConfig
        {
            FeatureId = id, FeatureMeta = new() { Milestones = [new() { Target = rules.Target, RewardId = 1 }], RangeRewards = [] },
            AllRewards = JSONNode.Object(),
        };
        foreach (var (i, prize) in rules.Prizes.Index())
        {
            (config.AllRewards[$"{i + 1}"] = JSONNode.Object())["own"] = prize.ToNode();
            config.FeatureMeta.RangeRewards.Add(new() { Rewards = [new() { Range = JSONNode.Parse($"{i + 1}"), RewardId = i + 1 }] });
        }
        var plan = PlanOf(number);
        config.ClientMeta = new()
        {
            RaceLevel = $"{level}",
            Bundles = new() { AssetBundleDetailMap = { ["race"] = new() { name = plan.Bundle, type = Bundles, version = plan.Version } } },
        };
        DocumentVersion.Set(config);
        var info = new EventFeatureInfo
        {
            Season = number, SeasonState = season.IsRunning ? FeatureState.STARTED : FeatureState.END, State = state, UniqueId = raceId,
            Start = season.From.ToUnixTimeSeconds(), Expiry = season.Until.ToUnixTimeSeconds(),
            PlayerFeatureInfoMap = racers.OrderBy(racer => racer.seat).ToDictionary(racer => racer.Pid, racer => new PlayerSpecificData
            {
                State = FeatureUserState.USER_ACTIVE, Points = racer.CurrentPoints, Rank = racer.Rank,
            }),
        };
        var field = new RaceFieldInfo
        {
            bots = racers.ToDictionary(racer => racer.Pid, racer => new RacerDetails { Name = racer.Name, Avatar = racer.Avatar }),
            movesAt = moves?.ToUnixTimeSeconds() + 1 ?? 0,
        };
        var parent = payload.EVI.GetValueOrDefault(season.Id) is { } told && told != FeatureNode.Deleted ? told : payload.EVI[season.Id] = new();
        parent.embedded = new()
        {
            [Levels] = new()
            {
                [id] = new()
                {
                    EC = known.GetValueOrDefault(id) == config.MinorVersion ? null : config, PE = Records.ToNode(info), FCI = Records.ToNode(field),
                }
            }
        };
    }

    private RaceGroup? Find(long id) => id == 0 ? null : Ops.Database.Query("SELECT * FROM races WHERE id = $id", ReadRace, ("$id", id)).FirstOrDefault();

    private static RaceGroup ReadRace(SqliteDataReader row) =>
        new(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(3)));

    /// <summary>The racers by their points. Among racers with equal points, whoever reached them first is ahead.</summary>
    private Stand[] StandOf(RaceGroup race)
    {
        var (level, end) = (LevelOf(race), SeasonOf(race.Season).Until);
        var people = Ops.Database.Query("SELECT seat, pid, points, at FROM racers WHERE race = $race",
            row => new Stand(row.GetInt32(0), row.GetString(1), row.GetInt32(2), row.GetInt64(3), null), ("$race", race.Id));
        var computers = Enumerable.Range(0, Rules.Racers).Except(people.Select(person => person.Seat)).Select(seat =>
        {
            var racer = new ComputerRacer(Rules, level, race, end, seat);
            var (points, at) = racer.StandAt(Time < end ? Time : end);
            return new Stand(seat, $"{ComputerPid}{seat}", points, at, racer);
        });
        return [.. people.Concat(computers).OrderByDescending(racer => racer.Points).ThenBy(racer => racer.At).ThenBy(racer => racer.Seat)];
    }

    protected override void Settle(RaceState state)
    {
        state.results.RemoveAll(result => !result.reward.Exists && Time >= SeasonOf(result.season).Until + News);
        if (state.race == 0) return;
        if (Find(state.race) is not { } race)
        {
            state.race = 0;
            return;
        }
        // Another beginning may have cut the event short.
        var (level, stand, isTimeOver) = (LevelOf(race), StandOf(race), Now?.Number > race.Season || Time >= SeasonOf(race.Season).Until);
        var place = Array.FindIndex(stand, racer => racer.Pid == state.Pid);
        var me = stand[place];
        var (hasComeIn, arePrizesGone) = (me.Points >= level.Target, stand.Count(racer => racer.Points >= level.Target) >= level.Prizes.Length);
        if (!hasComeIn && !arePrizesGone && !isTimeOver) return;
        var prize = me.Points > 0 ? LevelOf(PlanOf(state), race.Level).Prizes.ElementAtOrDefault(place) : null;
        state.results.Add(new()
        {
            raceId = $"{race.Id}", season = race.Season, level = race.Level, target = level.Target, rank = place + 1, worth = state.worth,
            racers = Describe(stand), reward = prize?.ToNode() ?? JSONNode.None,
        });
        if (prize != null) state.level++;
        state.race = 0;
        Ops.States.Save(state);
        Ops.Database.Execute("UPDATE racers SET isRacing = 0 WHERE race = $race AND pid = $pid", ("$race", race.Id), ("$pid", state.Pid));
        Ops.Database.Execute("DELETE FROM races WHERE id = $race AND NOT EXISTS (SELECT 1 FROM racers WHERE race = $race AND isRacing)", ("$race", race.Id));
    }

    /// <summary>Counts the points of a game for the player's race.</summary>
    public void Count(GameResult game)
    {
        var points = Rules.Points.Of(game);
        if (points == 0 || Ops.Players.Find(game.Pid) == null || Enter(game.Pid) is not { race: > 0 } state || Find(state.race) is not { } race) return;
        Ops.Database.Execute("UPDATE racers SET points = min(points + $points, $target), at = $now WHERE race = $race AND pid = $pid",
            ("$points", points), ("$target", LevelOf(race).Target), ("$now", Time.ToUnixTimeMilliseconds()), ("$race", race.Id), ("$pid", game.Pid));
        TellOthers(race, game.Pid);
        Settle(state);
    }

    /// <summary>Tells the others who are still in a race how it stands.</summary>
    private void TellOthers(RaceGroup race, string pid)
    {
        foreach (var other in Ops.Database.Query("SELECT pid FROM racers WHERE race = $race AND isRacing AND pid <> $pid", row => row.GetString(0),
            ("$race", race.Id), ("$pid", pid)))
            Ops.Tell(other, this);
    }

    /// <summary>Takes the player into a race that has just begun, rather one with friends, or into a new one.</summary>
    public override void Join(string pid)
    {
        var state = Enter(pid);
        if (state.race > 0 || state.season == 0 || state.level > PlanOf(state.season).Levels.Length) return;
        var (race, seat) = FindOpen(state) ?? (Ops.Database.Query("INSERT INTO races (season, level, opened) VALUES ($season, $level, $now) RETURNING *",
            ReadRace,
            ("$season", state.season), ("$level", state.level), ("$now", Time.ToUnixTimeMilliseconds()))[0], 0);
        Ops.Database.Execute("INSERT INTO racers (race, seat, pid, points, at, isRacing) VALUES ($race, $seat, $pid, 0, $now, 1)",
            ("$race", race.Id), ("$seat", seat), ("$pid", pid), ("$now", Time.ToUnixTimeMilliseconds()));
        state.race = race.Id;
        Ops.States.Save(state);
        TellOthers(race, pid);
    }

    /// <summary>A race with room, and a seat in it: a computer player that hasn't moved yet makes room.</summary>
    private (RaceGroup Race, int Seat)? FindOpen(RaceState state)
    {
        var (apart, known) = (friends.ApartFrom(state.Pid), friends.FriendsOf(state.Pid));
        var open = from race in Ops.Database.Query(
            "SELECT * FROM races WHERE season = $season AND level = $level AND opened > $since ORDER BY opened DESC LIMIT 20", ReadRace,
                       ("$season", state.season), ("$level", state.level), ("$since", Time.AddMinutes(-Rules.JoinMinutes).ToUnixTimeMilliseconds()))
                   let stand = StandOf(race)
                   let free = stand.Where(racer => racer is { Computer: not null, Points: 0 }).ToArray()
                   where free.Length > 0 && stand[0].Points <= LevelOf(race).Target * HeadStart
                       && !stand.Any(racer => racer.Pid == state.Pid || apart.Contains(racer.Pid))
                   orderby stand.Count(racer => known.Contains(racer.Pid)) descending, race.Opened
                   select ((RaceGroup, int)?)(race, free[0].Seat);
        return open.FirstOrDefault();
    }

    public override void Collect(ApiCall call, string key)
    {
        var state = Enter(call.Pid);
        if (state.results.Find(result => KeyOf(result) == key) is not { } result) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.results.Remove(result);
        Ops.States.Save(state);
        if (result.reward.Exists) Ops.Grants.Give(call, $"{Name} {key}", Reward.Parse(result.reward.ToString()));
    }

    private Racer[] Describe(Stand[] stand) => [.. stand.Select((racer, place) =>
    {
        var player = racer.Computer == null ? Ops.Players.Find(racer.Pid) : null;
        return new Racer
        {
            Pid = racer.Pid, Name = racer.Computer?.Player.Name ?? player!.Name, Avatar = racer.Computer?.Player.Avatar ?? player!.Avatar,
            CurrentPoints = racer.Points, Rank = place + 1, seat = racer.Seat,
        };
    })];
}
