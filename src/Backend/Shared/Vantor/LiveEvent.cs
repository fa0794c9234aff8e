using System.Collections.Concurrent;

namespace Duzu.Backend.Vantor;

/// <summary>What is kept of a player in a kind of events.</summary>
public abstract class LiveEventState : SeasonState
{
    /// <summary>The number of the event; 0 for none. Albums have stored it under another name.</summary>
    [Key("season", "album")] public int season;
    /// <summary>What earlier events had ready for the player.</summary>
    [Lasts] public List<JSONNode> left = [];
    /// <summary>The percentage of an event's coins that the player gets, by their level when they first heard of it, and the number of that event.</summary>
    public int worth = 100, worthOf;
}

/// <summary>A reward that the player has earned and not collected.</summary>
/// <param name="Part">The part of the event; empty for the whole.</param>
public readonly record struct Earned(string Part, Reward Reward);

/// <summary>
/// Events of one kind that follow each other by the calendar. A class says what they are, what a player has reached, and what that brings;
/// who takes part, what is told to clients, what is collected, and what waits when an event has ended is the same for all.
/// </summary>
/// <typeparam name="TRules">What holds for every event: a file in Content.</typeparam>
/// <typeparam name="TPlan">One event: a file that the rules name.</typeparam>
/// <typeparam name="TState">What is kept of a player.</typeparam>
public abstract class LiveEvent<TRules, TPlan, TState>(LiveOps ops, string rules) : ILiveFeature where TRules : LiveRules where TPlan : class
    where TState : LiveEventState, new()
{
    private readonly Content<TRules> rules_ = ops.Content.Open<TRules>(rules);
    private readonly LiveSeasons<TPlan> seasons_ = new(ops, rules);
    /// <summary>The plans, with their coins raised to a percentage.</summary>
    private readonly ConcurrentDictionary<(TPlan, int), TPlan> richer_ = [];
    /// <summary>The events that clients may have heard of, also when new content does without them.</summary>
    private readonly ConcurrentDictionary<string, bool> told_ = new();

    public abstract string Uri { get; }
    public abstract string Name { get; }

    protected LiveOps Ops => ops;
    protected TRules Rules => rules_.Always;
    /// <summary>The event that runs or comes next.</summary>
    protected LiveSeason? Now => seasons_.At(Rules, ServerTime.Now);
    protected LiveSeason SeasonOf(int number) => seasons_.Find(Rules, number);
    protected TPlan PlanOf(int season) => seasons_.PlanOf(SeasonOf(season));
    /// <summary>The plan as the player was promised it.</summary>
    protected TPlan PlanOf(TState state) => PlanOf(state.season, state.worth);
    protected TPlan PlanOf(int season, int worth) => richer_.GetOrAdd((PlanOf(season), worth), of => Worth(of.Item1, of.Item2));

    /// <summary>Gives a player what they have from an event's beginning, beside what a new state has.</summary>
    protected virtual void Begin(TState state) { }
    /// <summary>What clients are told of an event, whoever plays it.</summary>
    protected abstract EventConfig ConfigOf(TPlan plan);
    /// <summary>What clients are told of how the player stands in the event.</summary>
    protected abstract PlayerSpecificData DataOf(TState state, TPlan plan);
    /// <summary>What the player can collect, in that order.</summary>
    protected abstract IEnumerable<Earned> Earned(TState state, TPlan plan);
    /// <summary>Notes that the first reward of a part is being collected: it must not wait any more.</summary>
    protected abstract void MarkPaid(TState state, string part);

    /// <summary>A plan with the given percentage of its coins, or unchanged for events whose rewards are the same for everybody.</summary>
    protected virtual TPlan Worth(TPlan plan, int percent) => plan;

    protected virtual bool IsFor(Player player) => player.GamesPlayed >= Rules.Games;

    /// <summary>Whether players who can't take part yet see that it runs, and what they need for it.</summary>
    protected virtual bool IsToldToNewcomers => false;

    /// <summary>The rewards that wait in the running event, by its parts. An event may also tell here how many rewards were collected.</summary>
    protected virtual IEnumerable<(string Part, FeatureResultsInfo Result)> Results(TState state, TPlan plan) =>
        Earned(state, plan).Select(earned => (earned.Part, new FeatureResultsInfo { RewardsJson = JSONNode.Array([earned.Reward.ToNode()]) }));

    /// <summary>Settles what has ended for the player meanwhile.</summary>
    protected virtual void Settle(TState state) { }

    /// <summary>Returns how the player stands. They take part as soon as an event runs, if they may, and what the last one had ready waits for them.</summary>
    protected TState Enter(string pid)
    {
        var (state, season) = (ops.States.Read<TState>(pid), Now is { IsRunning: true } now ? now.Number : 0);
        Settle(state);
        var enters = season > 0 && ops.Players.Find(pid) is { } player && IsFor(player);
        if (state.season == season || state.season == 0 && !enters) return state;
        foreach (var earned in state.season > 0 ? Earned(state, PlanOf(state)).ToArray() : [])
        {
            state.left.Add(earned.Reward.ToNode());
            MarkPaid(state, earned.Part);
        }
        var (next, promised) = (enters ? season : 0, (state.worthOf, state.worth));
        if (!state.Turn(state.season, next))
        {
            (state.season, (state.worthOf, state.worth)) = (next, promised);
            Begin(state);
        }
        if (enters) Promise(state, season);
        ops.States.Save(state);
        return state;
    }

    /// <summary>Keeps the worth of an event's coins for the player: what they have been shown is what they get, whatever level they reach meanwhile.</summary>
    private void Promise(TState state, int season)
    {
        if (state.worthOf == season || ops.Players.Find(state.Pid) is not { } player) return;
        (state.worthOf, state.worth) = (season, Reward.WorthFor(player));
    }

    /// <summary>Changes how the player stands in the running event; nothing happens when they don't take part in it.</summary>
    protected void Change(string pid, Action<TState, TPlan> change) => ops.Database.Change(() =>
    {
        if (ops.States.Read<TState>(pid) is not { season: > 0 } state || Now is not { IsRunning: true } now || state.season != now.Number) return;
        change(state, PlanOf(state));
        ops.States.Save(state);
    });

    /// <summary>How the player stands, for a call that names the event it means.</summary>
    protected TState Find(string pid, string eventId) =>
        Enter(pid) is { season: > 0 } state && SeasonOf(state.season).Id == eventId ? state : throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");

    private EventConfig Configure(LiveSeason season, int worth = 100)
    {
        var config = ConfigOf(PlanOf(season.Number, worth));
        config.FeatureId = season.Id;
        if (Rules.Games > 0) (config.Eligibility ??= [])["games"] = new() { targetVal = Rules.Games };
        DocumentVersion.Set(config);
        return config;
    }

    public string Stamp => Now is { } now ? $"{now.KeyOf()} {now.IsRunning} {Configure(now).MinorVersion}" : "";

    public virtual FeaturePayload PayloadFor(string pid, IReadOnlyDictionary<string, int> known) => ops.Database.Change(() =>
    {
        var (now, payload, state) = (Now, new FeaturePayload(), Enter(pid));
        var pages = new HashSet<string>();
        // Most are a surprise for whoever hasn't played enough.
        if (now != null && (state.season > 0 || (now.IsRunning ? IsToldToNewcomers : ops.Players.Find(pid) is { } player && IsFor(player))))
        {
            if (state.season == 0 && state.worthOf != now.Number)
            {
                Promise(state, now.Number);
                ops.States.Save(state);
            }
            var config = Configure(now, state.worth);
            told_[now.Id] = true;
            pages.UnionWith((config.FeatureMeta?.Collection?.Pages ?? []).Keys);
            payload.EVI[now.Id] = new()
            {
                EC = known.GetValueOrDefault(now.Id) == config.MinorVersion ? null : config, PE = Records.ToNode(InfoOf(state, now)),
            };
            if (state.season > 0)
                foreach (var (part, result) in Results(state, PlanOf(state))) payload.RE[now.KeyOf(part)] = result;
        }
        foreach (var id in Rules.Order.Union(known.Keys).Union(told_.Keys).Except(pages))
            if (!payload.EVI.ContainsKey(id)) payload.EVI[id] = FeatureNode.Deleted;
        if (state.left.Count > 0) payload.RE[LeftKey] = new() { RewardsJson = JSONNode.Array(state.left) };
        return payload;
    });

    /// <summary>How the player stands now and what waits, for an answer: by feature and event.</summary>
    protected JSONNode ChangeOf(TState state)
    {
        var (season, plan, told) = (SeasonOf(state.season), PlanOf(state), JSONNode.Object());
        var node = (told[Uri] = JSONNode.Object())[season.Id] = JSONNode.Object();
        ((node["PE"] = JSONNode.Object())["DT"] = JSONNode.Object())[state.Pid] = Records.ToNode(DataOf(state, plan));
        node["RE"] = Records.ToNode(Results(state, plan).ToDictionary(waiting => season.KeyOf(waiting.Part), waiting => waiting.Result));
        return told;
    }

    private EventFeatureInfo InfoOf(TState state, LiveSeason now)
    {
        var player = state.season > 0 ? DataOf(state, PlanOf(state)) : new();
        return new()
        {
            Season = now.Number, SeasonState = now.IsRunning ? FeatureState.STARTED : FeatureState.PUBLISHED, State = player.State, UniqueId = now.KeyOf(),
            Start = now.From.ToUnixTimeSeconds(), Expiry = now.Until.ToUnixTimeSeconds(), PlayerFeatureInfoMap = { [state.Pid] = player },
        };
    }

    /// <summary>The key under which the rewards of all earlier events wait: that of the last one.</summary>
    private string LeftKey => Now is { Number: > 1 } now ? SeasonOf(now.Number - 1).KeyOf() : $"{Rules.Order[0]}_0";

    public virtual void Collect(ApiCall call, string key)
    {
        var (state, now) = (Enter(call.Pid), Now);
        var part = key.Split('_')[0] is var name && name.IndexOf('-') is > 0 and var dash ? name[(dash + 1)..] : "";
        if (state.season > 0 && now!.KeyOf(part) == key)
        {
            if (Earned(state, PlanOf(state)).Where(earned => earned.Part == part).Take(1).ToArray() is not [var earned])
                throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
            MarkPaid(state, part);
            ops.States.Save(state);
            ops.Grants.Give(call, $"{Name} {key}", earned.Reward);
            return;
        }
        var left = Reward.TakeAll(state.left);
        ops.States.Save(state);
        ops.Grants.Give(call, $"left of {Name}", left);
    }

    public object? Remember(string pid, TableKind table) => !Counts(table) ? null : ops.Database.Change(() =>
    {
        // An account can be deleted while its table fills.
        if (ops.Players.Find(pid) == null || Enter(pid) is not { season: > 0 }) return null;
        Change(pid, OnGameStarts);
        return ops.States.Read<TState>(pid);
    });

    public JSONNode Compare(string pid, object before)
    {
        var (old, now) = ((TState)before, ops.States.Read<TState>(pid));
        if (old.season != now.season || Compare(old, now, PlanOf(now)) is not { } change) return JSONNode.None;
        var told = JSONNode.Object();
        told[SeasonOf(now.season).Id] = Records.ToNode(change);
        return told;
    }

    /// <summary>Whether games at a kind of table can change something in the event.</summary>
    protected virtual bool Counts(TableKind table) => false;
    /// <summary>Called when a game begins that counts for the event.</summary>
    protected virtual void OnGameStarts(TState state, TPlan plan) { }
    /// <summary>What a game has changed, for the end of it: an <see cref="EventDetail"/>, or a record of the feature's own. Null for nothing.</summary>
    protected virtual object? Compare(TState before, TState now, TPlan plan) => null;
    public virtual void Leave(string pid) { }
    public virtual void Join(string pid) { }
}
