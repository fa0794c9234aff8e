using System.Collections.Concurrent;
using System.Text.Json;
using Duzu.Backend.Events;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Tournaments;

public sealed class TournamentPrizes : PlayerState
{
    public sealed class Prize
    {
        public int rank;
        public JSONNode reward = JSONNode.None;
    }

    /// <summary>The prizes by cup; each waits until it's collected.</summary>
    public Dictionary<string, Prize> prizes = [];
    /// <summary>The last cup that the player was in: its tree can still be looked at.</summary>
    public string last = "";
}

/// <summary>
/// Stands in for the outside platform that runs tournaments: players enter, check in, and play round after round. Its messages reach the game in the
/// same way as the platform's.
/// </summary>
[Service]
public sealed partial class Tournaments(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Routers routers,
    ContentFiles content, Database database)
{
    private readonly Content<TournamentPlan> plan_ = content.Open<TournamentPlan>("tournaments");
    /// <summary>The ids of the matches whose tables are open.</summary>
    private readonly ConcurrentDictionary<string, bool> played_ = [];
    /// <summary>The plans that were read, by the text in which cups store them.</summary>
    private readonly ConcurrentDictionary<string, TournamentPlan> plans_ = [];
    private long lookedAt_;

    /// <summary>Milliseconds after the final in which a cup is still looked at.</summary>
    private const long LooksBack = 30 * 60_000;
    /// <summary>
    /// The back end counts as having been away when its last look at the cups is longer ago than this, in milliseconds. It looks each second.
    /// </summary>
    private const long LongestPause = 20_000;

    private static DateTimeOffset Time => ServerTime.Now;
    private static long Now => Time.ToUnixTimeMilliseconds();
    private TournamentPlan Plan => plan_.Always;
    /// <summary>The plan that a cup's players have paid for. Of all cups it has only this one.</summary>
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

    /// <summary>Completes a cup of earlier versions, which haven't written down what was paid for.</summary>
    private Cup Complete(Cup cup)
    {
        if (cup.IsKnown || Array.Find(Plan.Cups, row => row.Id == cup.kind) is not { } row) return cup;
        cup.plan = Write(Plan, row);
        foreach (var player in cup.players.Where(player => player.paid < 0)) player.paid = row.Price;
        return cup;
    }

    // As time goes by

    /// <summary>
    /// Whether the time that matches seem to have left may be wrong: the back end has just come back, its machine has slept, or its clock was set.
    /// </summary>
    private bool WasAway => Math.Abs(Now - lookedAt_) > LongestPause;

    /// <summary>Brings every cup to where it is by now, and tells its players.</summary>
    public void Look()
    {
        var (now, wasAway) = (Now, WasAway);
        // One that fails stops only itself.
        foreach (var id in Read().Where(cup => !cup.isOver || IsOld(cup)).Select(cup => cup.id)) Log.Guard(() => LookAt(id));
        // As it began: the machine may have slept since.
        lookedAt_ = now;
        if (wasAway) foreach (var pid in routers.Present) TellAnew(pid);
    }

    /// <summary>Whether a cup began more than a day ago, or its plan isn't known any more.</summary>
    private static bool IsOld(Cup cup) => cup.startsAt < Now - ServerTime.Day || !cup.IsKnown;

    private void LookAt(string id)
    {
        void Do(Action<Cup> act) => database.Change(() => Read(" WHERE id = $id", ("$id", id)).ForEach(act));
        try
        {
            Do(cup =>
            {
                if (IsOld(cup)) End(cup);
                else MoveOn(cup);
            });
        }
        // A cup that fails can't be played to its end, so it's ended. One for which the disk has no room waits.
        catch (Exception exception) when (exception is not SqliteException)
        {
            Do(End);
            throw;
        }
    }

    private void MoveOn(Cup cup)
    {
        if (cup.isOver) return;
        Change(cup, () =>
        {
            var plan = PlanOf(cup);
            if (WasAway) cup.Resume(plan, Now, played_.ContainsKey);
            if (!cup.isCalled && IsCheckInOpen(cup))
            {
                cup.isCalled = true;
                foreach (var player in cup.players.Where(player => !player.isCheckedIn)) Tell(player.pid, ZederuUpdateType.EVENT_CHECK_IN_OPENED, cup.id);
            }
            // Whoever isn't there has their price back.
            if (!cup.hasBegun && Now >= cup.startsAt) foreach (var missing in cup.Begin(plan, Now)) Return(cup, missing);
            cup.PlayOn(plan, Now, played_.ContainsKey);
        });
        if (cup.isOver) Award(cup);
    }

    /// <summary>Changes a cup, writes it down, and tells each player for whom something else comes next.</summary>
    private void Change(Cup cup, Action change)
    {
        var before = Records.Write(cup);
        var standings = cup.players.Where(player => !player.IsComputer).ToDictionary(player => player.pid, player => StandingOf(cup, player.pid));
        change();
        if (Records.Write(cup) == before) return;
        Save(cup);
        foreach (var player in cup.players.Where(player => !player.IsComputer)) TellChange(cup, player.pid, standings[player.pid]);
    }

    private bool IsCheckInOpen(Cup cup) => !cup.hasBegun && Now >= cup.startsAt - (long)(PlanOf(cup).FirstCheckIn * 1000);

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

    // Prices and prizes

    private static string ReasonOf(Cup cup) => "tournament " + cup.id;

    private void Return(Cup cup, CupPlayer player)
    {
        // The account may have gone.
        if (players.Find(player.pid) == null) return;
        purses.Add(player.pid, ReasonOf(cup), Math.Max(0, player.paid));
        routers.Tell(player.pid, new GrantNews());
    }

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

    public GlobalRewardGrantResponse Collect(ApiCall call, string id)
    {
        var state = states.Read<TournamentPrizes>(call.Pid);
        if (!state.prizes.Remove(id, out var prize)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        grants.Give(call, $"tournament {id}", Reward.Parse(prize.reward.ToString()));
        return new() { GrantStatus = true, data = new() { isSuccess = true } };
    }

    // At the table

    /// <summary>A match to which the player is called, or in which they are; null for any other.</summary>
    private (Cup Cup, CupMatch Match, int Side)? FindLive(string pid, string bracket) =>
        All.Find(cup => cup.MatchOf(pid)?.id == bracket) is { } cup && cup.MatchOf(pid) is { stage: CupMatchStage.Live } match
            ? (cup, match, cup.SideOf(match, pid))
            : null;

    /// <summary>The kind of table for a player's match; null when they aren't called to it.</summary>
    public TableKind? FindMatch(string pid, string bracket)
    {
        if (FindLive(pid, bracket) is not var (cup, match, side)) return null;
        var rival = cup.players[match.sides[1 - side]];
        return new(RowOf(cup).Rule, GameType.TYPE_1v1, GameType.TYPE_1v1, 0,
            Match: new(bracket, rival.IsComputer ? rival.name : "", rival.IsComputer ? rival.avatar : 0, match.until));
    }

    internal void Come(string pid, string bracket)
    {
        played_[bracket] = true;
        SetCame(pid, bracket, true);
    }

    internal void Go(string pid, string bracket) => SetCame(pid, bracket, false);

    /// <summary>Notes who has come to a match. Nobody is told: whoever has just left the table isn't called back to it.</summary>
    private void SetCame(string pid, string bracket, bool hasCome) => database.Change(() =>
    {
        if (FindLive(pid, bracket) is not var (cup, match, side)) return;
        match.came[side] = hasCome;
        Save(cup);
    });

    internal void Finish(string pid, string bracket, bool hasWon) => database.Change(() =>
    {
        if (FindLive(pid, bracket) is var (cup, match, side)) Change(cup, () => Cup.Decide(match, match.sides[hasWon ? side : 1 - side]));
    });

    /// <summary>Gives up a match to which the player doesn't want to come.</summary>
    public void Reject(string pid, string bracket) => Finish(pid, bracket, hasWon: false);

    internal void Close(string bracket) => played_.TryRemove(bracket, out _);

    // Who enters

    /// <summary>
    /// The next cup of a kind that the player has entered, or can enter. When others are full, or were paid for by another plan, it's a new one.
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
    /// <summary>Whether the player can still win a cup.</summary>
    private static bool IsIn(Cup cup, string pid) => !cup.isOver && cup.Find(pid) >= 0 && cup.RankOf(pid) == 0;

    /// <param name="check">Called with the price and the winner's prize, before the price is taken.</param>
    public void Enter(string pid, string id, Action<long, long>? check = null)
    {
        var row = Array.Find(Plan.Cups, row => row.IdOf(row.NextAt(Time)) == FirstOf(id));
        if (row == null || Time < row.OpeningOf(row.NextAt(Time))) throw new ApiException(ReturnCode.Error, "CUP_CLOSED");
        var (player, all) = (players.Find(pid)!, All);
        if (all.Exists(other => IsIn(other, pid))) throw new ApiException(ReturnCode.Error, "CUP_OTHER");
        var cup = FindNext(row, pid, all);
        var price = RowOf(cup).Price;
        check?.Invoke(price, RowOf(cup).Prizes[0].Coins);
        purses.Spend(pid, ReasonOf(cup), price);
        // Whoever enters so late is checked in at once.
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
        MoveOn(cup);
    }

    /// <summary>Takes a player whose account is deleted out of all cups. In a cup that has begun a computer player has their place from now on.</summary>
    public void Forget(string pid) => database.Change(() =>
    {
        foreach (var cup in All.Where(cup => cup.Find(pid) >= 0))
        {
            if (cup.hasBegun)
            {
                var (left, seat) = (cup.players[cup.Find(pid)], Enumerable.Range(0, cup.players.Count).First(seat => cup.Find($"BOT-{seat}") < 0));
                (left.pid, left.name) = ($"BOT-{seat}", new ComputerPlayer(PlanOf(cup).ComputerNames, cup.startsAt / 1000, seat).Name);
            }
            else cup.players.RemoveAt(cup.Find(pid));
            Save(cup);
        }
    });
}
