using System.Collections.Concurrent;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Tournaments;

public sealed class TournamentPrizes : PlayerState
{
    public sealed class Prize
    {
        public int rank;
        public JSONNode reward = JSONNode.None;
    }

    /// <summary>By cup; each waits until it's collected.</summary>
    public Dictionary<string, Prize> prizes = [];
    /// <summary>The last that the player was in: its tree can still be looked at.</summary>
    public string last = "";
}

/// <summary>
/// Stands in for the outside platform that runs tournaments: players enter, check in, and play round after round. What it has to say
/// reaches the game as the platform's word would.
/// </summary>
[Service]
public sealed class Tournaments(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Routers routers,
    ContentFiles content, Database database)
{
    private readonly Content<TournamentPlan> plan_ = content.Open<TournamentPlan>("tournaments");
    /// <summary>Matches whose table stands.</summary>
    private readonly ConcurrentDictionary<string, bool> played_ = [];
    /// <summary>As they are written down.</summary>
    private readonly ConcurrentDictionary<string, TournamentPlan> plans_ = [];
    private long followedAt_;

    /// <summary>Milliseconds after the final.</summary>
    private const long LooksBack = 30 * 60_000;
    /// <summary>Milliseconds between two looks at the cups, which come each second.</summary>
    private const long LongestPause = 20_000;

    private static DateTimeOffset Time => ServerTime.Now;
    private static long Now => Time.ToUnixTimeMilliseconds();
    private TournamentPlan Plan => plan_.Always;
    /// <summary>What those who are in it have paid for. Its one cup is this one.</summary>
    private TournamentPlan PlanOf(Cup cup) =>
        plans_.GetOrAdd(cup.plan, static plan => JsonSerializer.Deserialize<TournamentPlan>(plan, JsonSerializerOptions.Web)!);
    private CupPlan RowOf(Cup cup) => PlanOf(cup).Cups[0];
    private static string Write(TournamentPlan plan, CupPlan row) => JsonSerializer.Serialize(plan with { Cups = [row] }, JsonSerializerOptions.Web);

    private Cup? Find(string id) => Read(" WHERE id = $id", ("$id", id)).Find(cup => cup.IsKnown);
    private List<Cup> All => Read().FindAll(cup => cup.IsKnown);
    private List<Cup> Read(string which = "", params (string, object?)[] values) =>
        database.Query("SELECT state FROM cups" + which, row => Records.Read<Cup>(row.GetString(0)), values).ConvertAll(Complete);
    private void Save(Cup cup) =>
        database.Execute("INSERT OR REPLACE INTO cups (id, state) VALUES ($id, $state)", ("$id", cup.id), ("$state", Records.Write(cup)));

    /// <summary>Earlier versions haven't written down what was paid for.</summary>
    private Cup Complete(Cup cup)
    {
        if (cup.IsKnown || Array.Find(Plan.Cups, row => row.Id == cup.kind) is not { } row) return cup;
        cup.plan = Write(Plan, row);
        foreach (var player in cup.players.Where(player => player.paid < 0)) player.paid = row.Price;
        return cup;
    }

    // As time goes by

    /// <summary>The back end has just come back, its machine has slept, or its clock was set: nobody knows how long a match still waits.</summary>
    private bool WasAway => Math.Abs(Now - followedAt_) > LongestPause;

    /// <summary>Brings every cup to where it is by now, and tells its players.</summary>
    public void Follow()
    {
        var wasAway = WasAway;
        // One that fails stops only itself.
        foreach (var id in Read().Where(cup => !cup.isOver || IsOld(cup)).Select(cup => cup.id)) Log.Guard(() => Follow(id));
        followedAt_ = Now;
        if (wasAway) foreach (var pid in routers.Present) Call(pid);
    }

    /// <summary>Its day is over, or nobody knows any more what it was.</summary>
    private static bool IsOld(Cup cup) => cup.startsAt < Now - ServerTime.Day || !cup.IsKnown;

    private void Follow(string id)
    {
        try
        {
            Change(id, cup =>
            {
                if (IsOld(cup)) End(cup);
                else Follow(cup);
            });
        }
        // Nobody could play it to its end. For a full disk it waits.
        catch (Exception exception) when (exception is not SqliteException)
        {
            Change(id, End);
            throw;
        }
    }

    private void Change(string id, Action<Cup> change) => database.Change(() => Read(" WHERE id = $id", ("$id", id)).ForEach(change));

    /// <summary>Forgets a cup. Whoever could still have won it has the price back.</summary>
    private void End(Cup cup)
    {
        foreach (var player in cup.players.Where(player => !player.IsComputer && cup.RankOf(player.pid) == 0))
        {
            Return(cup, player);
            Tell(player.pid, ZederuUpdateType.MATCH_FINISHED, cup.id, NextOf(cup));
        }
        database.Execute("DELETE FROM cups WHERE id = $id", ("$id", cup.id));
    }

    private static string ReasonOf(Cup cup) => "tournament " + cup.id;

    private void Return(Cup cup, CupPlayer player)
    {
        // The account may have gone.
        if (players.Find(player.pid) == null) return;
        purses.Add(player.pid, ReasonOf(cup), Math.Max(0, player.paid));
        routers.Tell(player.pid, new GrantNews());
    }

    private void Follow(Cup cup)
    {
        if (cup.isOver) return;
        var (before, plan) = (Records.Write(cup), PlanOf(cup));
        var standings = cup.players.Where(player => !player.IsComputer).ToDictionary(player => player.pid, player => StandingOf(cup, player.pid));
        if (WasAway) cup.Resume(plan, Now, played_.ContainsKey);
        if (!cup.isCalled && IsCheckInOpen(cup))
        {
            cup.isCalled = true;
            foreach (var player in cup.players.Where(player => !player.isCheckedIn)) Tell(player.pid, ZederuUpdateType.EVENT_CHECK_IN_OPENED, cup.id);
        }
        if (!cup.hasBegun && Now >= cup.startsAt)
            // Whoever doesn't come has their price back.
            foreach (var missing in cup.Begin(plan, Now)) Return(cup, missing);
        cup.Follow(plan, Now, played_.ContainsKey);
        foreach (var player in cup.players.Where(player => !player.IsComputer)) TellChange(cup, player.pid, standings[player.pid]);
        if (cup.isOver) Award(cup);
        if (Records.Write(cup) != before) Save(cup);
    }

    /// <summary>Stands for the match that is still to be drawn: whoever waits for it is checked in for it, and warned of other games.</summary>
    private static string NextOf(Cup cup) => cup.id + "-next";

    private static (string Bracket, ZederuUserMatchState State) StandingOf(Cup cup, string pid)
    {
        var match = cup.MatchOf(pid);
        var isWaiting = !cup.isOver
            && (match == null ? cup.players[cup.Find(pid)].isCheckedIn : match.stage == CupMatchStage.Over && cup.RankOf(pid) == 0);
        return isWaiting ? (NextOf(cup), ZederuUserMatchState.MATCH_CHECKED_IN) : (match?.id ?? "", StateOf(cup, pid, match));
    }

    private void TellChange(Cup cup, string pid, (string Bracket, ZederuUserMatchState State) before)
    {
        var now = StandingOf(cup, pid);
        if (now == before) return;
        if (before.Bracket.Length > 0 && (now.Bracket != before.Bracket || now.State == ZederuUserMatchState.MATCH_FINISHED))
            Tell(pid, ZederuUpdateType.MATCH_FINISHED, cup.id, before.Bracket);
        TellStanding(cup, pid);
    }

    /// <summary>What the player has to know of the match to come.</summary>
    private void TellStanding(Cup cup, string pid)
    {
        var (bracket, state) = StandingOf(cup, pid);
        if (state == ZederuUserMatchState.MATCH_CHECK_IN_OPEN) Tell(pid, ZederuUpdateType.MATCH_CHECK_IN_OPENED, cup.id, bracket);
        else if (state == ZederuUserMatchState.MATCH_CHECKED_IN) Tell(pid, ZederuUpdateType.PLAYER_CHECKED_IN_FOR_MATCH, cup.id, bracket);
        else if (state == ZederuUserMatchState.MATCH_LIVE)
            Tell(pid, ZederuUpdateType.MATCH_LIVE, cup.id, bracket, cup.MatchOf(pid)!.until - Now, (int)RowOf(cup).Rule, (int)GameType.TYPE_1v1, 0);
    }

    /// <summary>Says to a player who is there again how it stands: what was said over a line that was cut, nobody has heard.</summary>
    public void Call(string pid)
    {
        // The next look tells all who are there.
        if (WasAway) return;
        var state = states.Read<TournamentPrizes>(pid);
        if (Find(state.last) is { } cup && cup.Find(pid) is >= 0 and var number)
        {
            var over = cup.matches.Where(match => match.stage == CupMatchStage.Over && match.sides.Contains(number)).Select(match => match.id);
            foreach (var bracket in StandingOf(cup, pid).Bracket == NextOf(cup) ? over : over.Append(NextOf(cup)))
                Tell(pid, ZederuUpdateType.MATCH_FINISHED, cup.id, bracket);
            if (IsCheckInOpen(cup) && !cup.players[number].isCheckedIn) Tell(pid, ZederuUpdateType.EVENT_CHECK_IN_OPENED, cup.id);
            TellStanding(cup, pid);
        }
        foreach (var (id, prize) in state.prizes) Tell(pid, ZederuUpdateType.REWARD_PENDING, id, prize.rank, prize.reward);
    }

    private bool IsCheckInOpen(Cup cup) => !cup.hasBegun && Now >= cup.startsAt - (long)(PlanOf(cup).FirstCheckIn * 1000);

    private void Tell(string pid, ZederuUpdateType type, params object[] fields) =>
        routers.Tell(pid, new StatusUpdatePacket { TournamentUpdates = { ZederuUpdatePacket.Write(type, fields) } });

    private void Award(Cup cup)
    {
        foreach (var player in cup.players.Where(player => !player.IsComputer))
        {
            // The first, the second, and both who lost before the final.
            var (rank, prizes) = (cup.RankOf(player.pid), RowOf(cup).Prizes);
            if (rank > prizes.Length || players.Find(player.pid) == null) continue;
            var (state, reward, id) = (states.Read<TournamentPrizes>(player.pid), prizes[rank - 1].ToNode(), cup.id);
            // Where the calendar was changed, an earlier one may have had the same name, and its prize still waits.
            while (!state.prizes.TryAdd(id, new() { rank = rank, reward = reward })) id += "+";
            states.Save(state);
            Tell(player.pid, ZederuUpdateType.REWARD_PENDING, id, rank, reward);
        }
    }

    // At the table

    /// <summary>The table for a match to which the player is called; null for any other.</summary>
    public TableKind? FindMatch(string pid, string bracket)
    {
        if (All.Find(cup => cup.MatchOf(pid)?.id == bracket) is not { } cup || cup.MatchOf(pid) is not { stage: CupMatchStage.Live } match) return null;
        var rival = cup.players[match.sides[0] == cup.Find(pid) ? match.sides[1] : match.sides[0]];
        return new(RowOf(cup).Rule, GameType.TYPE_1v1, GameType.TYPE_1v1, 0,
            Match: new(bracket, rival.IsComputer ? rival.name : "", rival.IsComputer ? rival.avatar : 0, match.until));
    }

    internal void Come(string bracket, string pid) => Change(bracket, pid, (match, side) =>
    {
        played_[bracket] = true;
        match.came[side] = true;
    });

    internal void Go(string bracket, string pid) => Change(bracket, pid, (match, side) => match.came[side] = false);

    internal void Finish(string bracket, string pid, bool hasWon) =>
        Change(bracket, pid, (match, side) => Cup.Decide(match, match.sides[hasWon ? side : 1 - side]));

    internal void Leave(string bracket) => played_.TryRemove(bracket, out _);

    /// <summary>Changes a live match by the word of one of its two; others' words change nothing.</summary>
    private void Change(string bracket, string pid, Action<CupMatch, int> change) => database.Change(() =>
    {
        foreach (var cup in All)
        {
            if (cup.matches.Find(match => match.id == bracket && match.stage == CupMatchStage.Live) is not { } match) continue;
            if (cup.Find(pid) is not (>= 0 and var number) || Array.IndexOf(match.sides, number) is not (>= 0 and var side)) continue;
            var players = match.sides.Select(number => cup.players[number]).Where(player => !player.IsComputer)
                .Select(player => (player.pid, Before: StandingOf(cup, player.pid))).ToArray();
            change(match, side);
            Save(cup);
            // Who has left the table doesn't hear it there.
            if (match.stage == CupMatchStage.Over) foreach (var (player, before) in players) TellChange(cup, player, before);
        }
    });

    /// <summary>The player doesn't want to come.</summary>
    public void Reject(string pid, string bracket) => Finish(bracket, pid, hasWon: false);

    // On the platform's page

    /// <summary>
    /// The next one in which the player is, or can be: beside a full one there is always another, and beside one that others have paid for otherwise.
    /// </summary>
    private Cup FindNext(CupPlan row, string pid, List<Cup> all)
    {
        var (number, startsAt, plan) = (row.NextAt(Time), row.StartOf(row.NextAt(Time)).ToUnixTimeMilliseconds(), Write(Plan, row));
        var cups = all.FindAll(cup => FirstOf(cup.id) == row.IdOf(number));
        var next = cups.FindAll(cup => cup.startsAt == startsAt);
        return next.Find(cup => cup.Find(pid) >= 0) ?? next.Find(cup => cup.plan == plan && cup.players.Count < PlanOf(cup).Players) ?? new()
        {
            // One that failed has left its name.
            id = Enumerable.Range(1, cups.Count + 1).Select(i => i == 1 ? row.IdOf(number) : $"{row.IdOf(number)}.{i}")
                .First(id => !cups.Exists(cup => cup.id == id)),
            kind = row.Id, plan = plan, startsAt = startsAt,
        };
    }

    private static string FirstOf(string id) => id.Split('.')[0];
    /// <summary>Can still win it.</summary>
    private static bool IsIn(Cup cup, string pid) => !cup.isOver && cup.Find(pid) >= 0 && cup.RankOf(pid) == 0;

    /// <param name="check">Hears what it costs, and what the winner has, before the price is taken.</param>
    public void Enter(string pid, string id, Action<long, long>? check = null)
    {
        var row = Array.Find(Plan.Cups, row => row.IdOf(row.NextAt(Time)) == FirstOf(id));
        if (row == null || Time < row.StartOf(row.NextAt(Time)).AddMinutes(-row.OpenMinutes)) throw new ApiException(ReturnCode.Error, "CUP_CLOSED");
        var (player, all) = (players.Find(pid)!, All);
        if (all.Exists(other => IsIn(other, pid))) throw new ApiException(ReturnCode.Error, "CUP_OTHER");
        var cup = FindNext(row, pid, all);
        var price = RowOf(cup).Price;
        check?.Invoke(price, RowOf(cup).Prizes[0].Coins);
        purses.Spend(pid, ReasonOf(cup), price);
        // Who comes so late is there.
        cup.players.Add(new() { pid = pid, name = player.Name, avatar = player.Avatar, paid = price, isCheckedIn = IsCheckInOpen(cup) });
        Save(cup);
        var state = states.Read<TournamentPrizes>(pid);
        state.last = cup.id;
        states.Save(state);
        Tell(pid, ZederuUpdateType.EVENT_REGISTERED, cup.id, cup.startsAt);
        if (IsCheckInOpen(cup)) TellCheckedIn(cup, pid);
    }

    public void CheckIn(string pid, string id)
    {
        if (Find(id) is not { } cup || cup.Find(pid) is not (>= 0 and var number)) throw new ApiException(ReturnCode.Error, "CUP_CLOSED");
        var match = cup.MatchOf(pid);
        if (match == null ? !IsCheckInOpen(cup) : match.stage != CupMatchStage.CheckIn) throw new ApiException(ReturnCode.Error, "CUP_CLOSED");
        cup.players[number].isCheckedIn = true;
        Save(cup);
        TellCheckedIn(cup, pid);
        Follow(cup);
    }

    private void TellCheckedIn(Cup cup, string pid)
    {
        if (!cup.hasBegun) Tell(pid, ZederuUpdateType.EVENT_CHECKED_IN, cup.id);
        TellStanding(cup, pid);
    }

    private TournamentCup CupOf(Cup cup, string pid)
    {
        var (plan, row, start) = (PlanOf(cup), RowOf(cup), DateTimeOffset.FromUnixTimeMilliseconds(cup.startsAt));
        long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
        return new()
        {
            id = cup.id, name = row.Name, picture = row.Picture, price = row.Price, prize = row.Prizes[0].Coins,
            opensIn = Until(start.AddMinutes(-row.OpenMinutes)), startsIn = Until(start),
            checkInIn = Until(start.AddSeconds(-plan.FirstCheckIn)), players = cup.players.Count, places = plan.Players, isEntered = cup.Find(pid) >= 0,
            isCheckedIn = cup.players.Find(player => player.pid == pid)?.isCheckedIn == true,
        };
    }

    public TournamentPage PageOf(string pid)
    {
        var (mine, all) = (Find(states.Read<TournamentPrizes>(pid).last), All);
        return new()
        {
            cups = [.. Plan.Cups.Select(row => FindNext(row, pid, all)).OrderBy(cup => cup.startsAt).Select(cup => CupOf(cup, pid))],
            mine = mine == null || mine.Find(pid) < 0 || IsPast(mine, pid) ? null : TreeOf(mine, pid),
        };
    }

    /// <summary>Nobody looks at it any more: the next one takes its place.</summary>
    private bool IsPast(Cup cup, string pid) =>
        cup.isOver && cup.matches.Count > 0 && cup.matches[^1].until + LooksBack < Now && !states.Read<TournamentPrizes>(pid).prizes.ContainsKey(cup.id);

    private TournamentTree TreeOf(Cup cup, string pid)
    {
        var match = cup.MatchOf(pid);
        return new()
        {
            cup = CupOf(cup, pid),
            players = [.. cup.players.Select(player => new TournamentPlayer { pid = player.pid, name = player.name, avatar = player.avatar })],
            matches = [.. cup.matches.Select(one => new TournamentMatch { round = one.round, one = one.sides[0], other = one.sides[1], winner = one.winner })],
            bracketId = match?.id ?? "", state = StateOf(cup, pid, match), left = Math.Max(0, (match?.until ?? cup.startsAt) - Now),
            rank = cup.hasBegun ? cup.RankOf(pid) : 0,
            reward = states.Read<TournamentPrizes>(pid).prizes.GetValueOrDefault(cup.id)?.reward ?? JSONNode.None,
        };
    }

    private static ZederuUserMatchState StateOf(Cup cup, string pid, CupMatch? match) => match?.stage switch
    {
        CupMatchStage.CheckIn => cup.players[cup.Find(pid)].isCheckedIn ? ZederuUserMatchState.MATCH_CHECKED_IN : ZederuUserMatchState.MATCH_CHECK_IN_OPEN,
        CupMatchStage.Live => match.came[Array.IndexOf(match.sides, cup.Find(pid))]
            ? ZederuUserMatchState.MATCH_IN_GAME_TOASTER_ACCEPTED
            : ZederuUserMatchState.MATCH_LIVE,
        CupMatchStage.Over => ZederuUserMatchState.MATCH_FINISHED,
        _ => ZederuUserMatchState.NONE,
    };

    // In the game

    public ZederuDTO EventsOf(string pid, int known)
    {
        var all = All;
        var events = all.Where(cup => !cup.isOver && cup.Find(pid) >= 0).ToDictionary(cup => cup.id, cup => new EventInfo
        {
            UserState = cup.players[cup.Find(pid)].isCheckedIn ? ZederuUserEventState.CHECKED_IN_FOR_EVENT : ZederuUserEventState.REGISTERED_FOR_EVENT,
            EventState = cup.hasBegun ? ZederuEventState.LIVE : IsCheckInOpen(cup) ? ZederuEventState.CHECK_IN_OPEN : ZederuEventState.REGISTRATION_OPEN,
            Matches = StandingOf(cup, pid) is { Bracket.Length: > 0 } standing ? new()
            {
                [standing.Bracket] = new()
                {
                    UserState = standing.State, remainingTime = Math.Max(0, (cup.MatchOf(pid)?.until ?? 0) - Now),
                    MatchMetadata = new() { RuleType = (int)RowOf(cup).Rule, BetAmount = 0 },
                },
            } : [],
        });
        foreach (var (id, prize) in states.Read<TournamentPrizes>(pid).prizes)
            events[id] = new()
            {
                UserState = ZederuUserEventState.CHECKED_IN_FOR_EVENT, EventState = ZederuEventState.FINISHED, Rank = prize.rank,
                Rewards = prize.reward,
            };
        return new()
        {
            jwt = "", eventInfos = events, scheduledTournaments = Scheduled(known),
            ownCup = all.Find(cup => IsIn(cup, pid)) is { } own ? RowOf(own).Name : "",
        };
    }

    /// <summary>The cups that nobody can enter yet.</summary>
    private ScheduledTournaments Scheduled(int known)
    {
        var coming = JSONNode.Object();
        var version = 0;
        foreach (var plan in Plan.Cups)
        {
            var number = plan.NextAt(Time);
            if (plan.StartOf(number).AddMinutes(-plan.OpenMinutes) <= Time) number++;
            var (cup, date) = (coming[plan.IdOf(number)] = JSONNode.Object(), JSONNode.Object());
            (date["from"], date["to"]) = (plan.StartOf(number).AddMinutes(-plan.OpenMinutes).ToUnixTimeMilliseconds(), plan.StartOf(number)
                .ToUnixTimeMilliseconds());
            (cup["name"], cup["date"]) = (plan.Name, date);
            version = unchecked(version * 31 + number) & 0xFFFFFF;
        }
        return new() { version = version, upcomingTournaments = version == known ? JSONNode.None : coming };
    }

    public GlobalRewardGrantResponse Collect(ApiCall call, string id)
    {
        var state = states.Read<TournamentPrizes>(call.Pid);
        if (!state.prizes.Remove(id, out var prize)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        grants.Give(call, $"tournament {id}", Reward.Parse(prize.reward.ToString()));
        return new() { GrantStatus = true, data = new() { isSuccess = true } };
    }

    /// <summary>Nobody plays on for who has gone for good.</summary>
    public void Forget(string pid) => database.Change(() =>
    {
        foreach (var cup in All.Where(cup => cup.Find(pid) >= 0))
        {
            if (cup.hasBegun) cup.players[cup.Find(pid)].pid = $"BOT-{cup.Find(pid)}";
            else cup.players.RemoveAt(cup.Find(pid));
            Save(cup);
        }
    });
}
