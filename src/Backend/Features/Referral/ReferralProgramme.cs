/*
 * Runs the referral ladder, the tasks of brought friends and the orb store as one live event, with
 * its content in a ReferralPlan. A finished game leads to Welcome, which puts the newcomer on the
 * host's list; deeds then go through Count, which advances the newcomer's tasks and sends their
 * own reward. The host's share waits until it is asked for through Collect, as do the ladder's
 * rewards. PayloadFor and FriendsOf turn the same saved records into what clients see. Who brought
 * whom, and whether a game was finished, is read from ReferralState, which ReferralFeature writes
 * first.
 */
using Duzu.Backend.Inbox;
using Duzu.Backend.Vantor;
using Vantor;
using EventPlayer = Vantor.PlayerInfo;

namespace Duzu.Backend.Referral;

/// <summary>
/// One record serves a player in both roles. As a host they have friends, claimed, steps and
/// collected; as a newcomer they have isCounted and tasks. A friend's progress is therefore read
/// from the friend's record, but what was collected for it from the host's.
/// </summary>
public sealed class ReferralProgrammeState : PlayerState
{
    /// <summary>The friends whom the player has brought, the last one first.</summary>
    public List<string> friends = [];
    /// <summary>The number of friends for whom the player has had rewards.</summary>
    public int claimed;
    /// <summary>The number of steps of the ladder that are paid; null as long as only the friends were counted, as earlier versions did.</summary>
    public int? steps;
    /// <summary>Whether the player is among the <see cref="friends"/> of whoever has brought them.</summary>
    public bool isCounted;
    /// <summary>How far the player's own tasks are, by task.</summary>
    public Dictionary<string, int> tasks = [];
    /// <summary>The tasks of friends for which the player has collected their own reward, by friend.</summary>
    public Dictionary<string, List<string>> collected = [];
}

/// <summary>
/// Runs a ladder that players climb with the friends they bring. Friends have tasks, which pay both, and orbs buy things. It runs for ever, and is told as a
/// live event.
/// </summary>
[Service]
public sealed class ReferralProgramme(LiveOps ops, Orbs orbs, Items items, Letters letters, Friendships friends) : ILiveFeature
{
    private const string Id = "friends", Shop = "orbstore";
    private const int MostWinners = 20;
    /// <summary>When the programme ends, in seconds since 1970. It doesn't, but clients want to know.</summary>
    private static readonly long ends_ = new DateTimeOffset(2100, 1, 1, 0, 0, 0, default).ToUnixTimeSeconds();

    private readonly Content<ReferralPlan> plan_ = ops.Content.Open<ReferralPlan>("referralProgramme");

    public string Uri => FEATURE_URI.Referral;
    public string Name => "referral";
    /// <summary>
    /// Changes when the programme begins, and when the description of the ladder gets another
    /// version.
    /// </summary>
    public string Stamp => $"{HasBegun} {Describe().MinorVersion}";

    private ReferralPlan Plan => plan_.Always;
    private bool HasBegun => ServerTime.Now >= Plan.Begins;

    private string HostOf(string pid) => ops.States.Read<ReferralState>(pid).host;

    // What is told

    private EventConfig Describe()
    {
        var config = new EventConfig { FeatureId = Id, FeatureMeta = new() { Milestones = [] }, AllRewards = JSONNode.Object(), ClientMeta = new() };
        foreach (var (i, step) in Plan.Milestones.Index())
        {
            // Reward ids count from 1 and must match the keys of AllRewards: the first milestone
            // has RewardId 1, and its reward is under "1".
            config.FeatureMeta.Milestones.Add(new() { Target = step.Target, RewardId = i + 1 });
            (config.AllRewards[$"{i + 1}"] = JSONNode.Object())["own"] = step.Reward.ToNode();
        }
        // Set last, when the description is complete, as PayloadFor compares this version with the
        // one that the client knows.
        DocumentVersion.Set(config);
        return config;
    }

    /// <summary>
    /// Runs as a database change although it answers a question, since Welcome and the count of old
    /// steps can save records.
    /// </summary>
    public FeaturePayload PayloadFor(string pid, IReadOnlyDictionary<string, int> known) => ops.Database.Change(() =>
    {
        if (!HasBegun) return new FeaturePayload { EVI = { [Id] = FeatureNode.Deleted } };
        // Catches up players who have finished a game but aren't counted for their host yet. It
        // must come before the state is read below, because it saves the same record.
        Welcome(pid);
        var (state, config, isBrought) = (ops.States.Read<ReferralProgrammeState>(pid), Describe(), HostOf(pid).Length > 0);
        if (state.steps == null && state.claimed > 0)
        {
            // Fixes the paid steps by the ladder as it is now, and saves them, so that a later
            // change of the milestones doesn't alter what counts as paid.
            CountSteps(state);
            ops.States.Save(state);
        }
        // The ladder's description is left out when the client has its version; those of the tasks
        // and the store are sent each time. With 5 friends of whom 3 are claimed,
        // PointsSinceLastClaim is 2. Only players with a host get progress, and only in the plan's
        // own tasks, not in Grandma's. Both sets of tasks go into one dictionary, so a key that is
        // in both would throw.
        return new FeaturePayload
        {
            EVI =
            {
                [Id] = new()
                {
                    EC = known.GetValueOrDefault(Id) == config.MinorVersion ? null : config,
                    PE = Records.ToNode(Season(pid, new()
                    {
                        State = FeatureUserState.USER_ACTIVE, Points = state.friends.Count,
                        PointsSinceLastClaim = state.friends.Count - state.claimed,
                    })),
                    embedded = new()
                    {
                        [REFERRAL.Tasks] = Plan.Tasks.Concat(Plan.Grandma).ToDictionary(task => task.Key, task => new FeatureNode
                        {
                            EC = task.Value.Describe(),
                            PE = isBrought && Plan.Tasks.ContainsKey(task.Key)
                                ? Records.ToNode(Season(pid, HowFar(state, task.Key, task.Value)))
                                : JSONNode.None,
                        }),
                        [REFERRAL.Store] = new() { [Shop] = new()
                        {
                            EC = new StoreConfig
                            {
                                Items = Plan.Store.ToDictionary(good => good.Key, good => good.Value.Describe()),
                                Order = [.. Plan.Store.Keys], Winners = ListWinners(),
                            },
                            PE = OrderFor(pid),
                        } },
                    },
                },
            },
        };
    });

    /// <summary>
    /// Wraps one player's progress in the single season, which lasts from the plan's beginning to
    /// the fixed end.
    /// </summary>
    private EventFeatureInfo Season(string pid, PlayerSpecificData player) =>
        new()
        {
            Season = 1, SeasonState = FeatureState.STARTED, State = player.State, Start = Plan.Begins.ToUnixTimeSeconds(), Expiry = ends_,
            UniqueId = Id, PlayerFeatureInfoMap = { [pid] = player },
        };

    /// <summary>
    /// A task not yet begun counts as 0. Points stop at the task's count: for a count of 3, a
    /// stored 2 gives active with 2, and a stored 5 gives completed with 3.
    /// </summary>
    private static PlayerSpecificData HowFar(ReferralProgrammeState state, string id, ReferralPlan.Task task) => state.tasks.GetValueOrDefault(id) is var done
        && done >= task.Count
        ? new() { State = FeatureUserState.USER_COMPLETED, Points = task.Count } : new() { State = FeatureUserState.USER_ACTIVE, Points = done };

    /// <summary>
    /// Lists the latest purchases first. The join leaves out buyers who have no row in players.
    /// </summary>
    private List<ReferralWinner> ListWinners() => ops.Database.Query(
        "SELECT avatar, pack FROM referralWinners JOIN players USING (pid) ORDER BY id DESC LIMIT $most",
        row => new ReferralWinner { SnAvatarId = row.GetInt32(0), Purchased = row.GetString(1) }, ("$most", MostWinners));

    /// <summary>The order of the goods for a player: what they have already is left out.</summary>
    private JSONNode OrderFor(string pid)
    {
        // Goods without a Thing stay in the order however often they are bought. The others go
        // once the player owns their Thing.
        var (order, owns) = (JSONNode.Object(), items.Having(pid));
        ((order["DT"] = JSONNode.Object())[pid] = JSONNode.Object())["order"] = Records.ToNode(Plan.Store.Where(good => good.Value.Thing is not { } thing
            || !owns(thing))
            .Select(good => good.Key));
        return order;
    }

    JSONNode ILiveFeature.Get(string pid, IReadOnlyDictionary<string, int> known) =>
        Records.ToNode(new ReferralDetailsPayload { PE = { [Id] = FriendsOf(pid) } });

    private FeatureDetails FriendsOf(string pid)
    {
        var (state, details) = (ops.States.Read<ReferralProgrammeState>(pid), new FeatureDetails());
        // Adds one friend with the tasks whose reward the player hasn't collected. A task that is
        // done but not collected stays among those in progress, marked as completed, and puts the
        // friend into CompletedOrder. With 4 tasks of which 1 is collected, 3 are left and
        // Completed is 1.
        void Add(EventPlayer friend, IReadOnlyDictionary<string, ReferralPlan.Task> tasks, Func<string, ReferralPlan.Task, PlayerSpecificData> howFar)
        {
            var collected = state.collected.GetValueOrDefault(friend.Pid, []);
            var left = tasks.Where(task => !collected.Contains(task.Key))
                .ToDictionary(task => task.Key, task => Season(friend.Pid, howFar(task.Key, task.Value)));
            details.ClientMeta[friend.Pid] = friend;
            details.FriendJoinOrder.Add(friend.Pid);
            if (left.Values.Any(task => task.State == FeatureUserState.USER_COMPLETED)) details.CompletedOrder.Add(friend.Pid);
            details.FriendProgress[friend.Pid] = new() { Tasks = new() { InProgressTasks = left, Completed = tasks.Count - left.Count } };
        }

        // Friends whose account is no longer found are dropped from the details, but they stay in
        // the saved list and so still count for the ladder.
        foreach (var friend in state.friends.Select(ops.Players.Find).OfType<Player>())
        {
            var theirs = ops.States.Read<ReferralProgrammeState>(friend.Pid);
            Add(new() { Pid = friend.Pid, Name = friend.Name, Avatar = $"{friend.Avatar}", Flag = friend.Country }, Plan.Tasks,
                (id, task) => HowFar(theirs, id, task));
        }
        // She stays until the player has what she owes.
        if (Plan.Grandma.Keys.Except(state.collected.GetValueOrDefault(REFERRAL.GRANDMA_PID, [])).Any())
            Add(new() { Pid = REFERRAL.GRANDMA_PID, Name = "Grandma" }, Plan.Grandma, (_, task) => new()
            {
                State = FeatureUserState.USER_COMPLETED, Points = task.Count,
            });
        return details;
    }

    void ILiveFeature.AddTo(VantorPlayerMeta player, string pid) => (player.Economy, player.RefereeId) = (orbs.Of(pid), HostOf(pid));

    // Friends

    /// <summary>Counts the player for whoever has brought them, once, when they have finished a game.</summary>
    public void Welcome(string pid)
    {
        var state = ops.States.Read<ReferralProgrammeState>(pid);
        // ReferralFeature saves the finished game before it calls this; without that, or without a
        // host, nothing happens and a later call can try again.
        if (state.isCounted || ops.States.Read<ReferralState>(pid) is not { host: { Length: > 0 } host, games: >= ReferralState.Counted }) return;
        // Marked and saved before anything else, so the player is counted once even if the host is
        // gone or has a full list. It also ends the recursion: Count calls Welcome for the host,
        // which can go on to the host's own host.
        state.isCounted = true;
        ops.States.Save(state);
        if (ops.Players.Find(host) == null) return;
        var theirs = ops.States.Read<ReferralProgrammeState>(host);
        if (theirs.friends.Count < Plan.Most)
        {
            theirs.friends.Insert(0, pid);
            ops.States.Save(theirs);
            TellHow(host);
        }
        // Stands outside the limit above: a host whose list is full still gets on with an Invite
        // task. It has an effect only if somebody has brought the host, too.
        Count(host, deed => deed == ReferralDeed.Invite ? 1 : 0);
    }

    private void TellHow(string pid)
    {
        ops.Tell(pid, this);
        ops.TellMore(pid, this);
    }

    /// <summary>Counts what the player has done, in those of their tasks that ask for it.</summary>
    public void Count(string pid, Func<ReferralDeed, int> done)
    {
        // Comes before the state is read, as it may save the same record.
        Welcome(pid);
        var (host, state) = (HostOf(pid), ops.States.Read<ReferralProgrammeState>(pid));
        // Only unfinished tasks are taken, so each one can pass its count just once. The function
        // is called again below for the amount, so it must give the same answer both times.
        var changed = host.Length == 0
            ? []
            : Plan.Tasks.Where(task => state.tasks.GetValueOrDefault(task.Key) < task.Value.Count && done(task.Value.Deed) > 0).ToArray();
        if (changed.Length == 0) return;
        // Can go past the count: 2 of 3 and a deed that counts 2 make 4. HowFar shows that as 3.
        foreach (var (id, task) in changed) state.tasks[id] = state.tasks.GetValueOrDefault(id) + done(task.Deed);
        ops.States.Save(state);
        // These tasks were all below their count before, so whichever has reached it now has just
        // been finished, and its reward is sent once. The host's share isn't sent here but
        // collected.
        foreach (var (id, task) in changed.Where(task => state.tasks[task.Key] >= task.Value.Count))
            ops.Grants.Send(pid, "referral task " + id, "REFERRAL_TITLE", task.Own);
        ops.Tell(pid, this);
        // The host's record hasn't changed, but their details show this friend's progress.
        ops.TellMore(host, this);
    }

    void ILiveFeature.Hear(string pid, SendClevertapEvent said)
    {
        // The client names the friends in a list with commas. Only those whom the player has
        // really brought get a letter, each once per call, and none from whom the player is apart.
        if (said.eventName != REFERRAL.Nudge || ops.Players.Find(pid) is not { } player) return;
        // Once a day is enough.
        foreach (var friend in ops.States.Read<ReferralProgrammeState>(pid).friends.Intersect(said.triggerPids.Split(','))
            .Except(friends.ApartFrom(pid)))
            letters.Send(friend, $"nudge of {pid} {ServerTime.Now:yyyy-MM-dd}",
                new("mascot-wave", "REFERRAL_NUDGE_TITLE", "REFERRAL_NUDGE_TEXT") { From = pid, Args = { ["NAME"] = player.Name } });
    }

    // Rewards

    void ILiveFeature.Collect(ApiCall call, string key)
    {
        var (state, asked) = (ops.States.Read<ReferralProgrammeState>(call.Pid), call.Read<CollectReward>());
        if (asked.fname == REFERRAL.Tasks)
        {
            // The first reward asked for a friend puts an empty list into the record. When the
            // check below throws, that change isn't saved here.
            var collected = state.collected.TryGetValue(asked.fgui, out var known) ? known : state.collected[asked.fgui] = [];
            if (FindDone(state, asked) is not { } task || collected.Contains(key)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
            collected.Add(key);
            ops.States.Save(state);
            // The answer tells it in a way of its own.
            ops.Grants.Give(call.Pid, $"referral task {key} of {asked.fgui}", task.Other);
            return;
        }
        // A claim needs at least one friend since the last one. It may still reach no step: then
        // only the claimed number moves on.
        if (state.claimed == state.friends.Count) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // Relies on the rising targets that ReferralPlan checks. With targets 1, 3 and 5, one step
        // paid and 4 friends, it skips the first, takes the second and stops at the third.
        // CountSteps also fills in steps, which would otherwise stay null in the sum below.
        var reached = Plan.Milestones.Skip(CountSteps(state)).TakeWhile(step => step.Target <= state.friends.Count).Select(step => step.Reward).ToArray();
        (state.claimed, state.steps) = (state.friends.Count, state.steps + reached.Length);
        ops.States.Save(state);
        ops.Grants.Give(call, "referral ladder", reached);
    }

    /// <summary>
    /// Works the number out only when it's null: targets 1, 3 and 5 with 3 claimed friends give 2.
    /// It changes the record in memory, and the callers save it.
    /// </summary>
    private int CountSteps(ReferralProgrammeState state) =>
        state.steps ??= Plan.Milestones.Count(step => step.Target <= state.claimed);

    /// <summary>The task whose reward is asked for; null when it isn't done, or isn't that of a friend whom the player has brought.</summary>
    private ReferralPlan.Task? FindDone(ReferralProgrammeState state, CollectReward asked)
    {
        // Grandma's tasks have no progress to check; an unknown id gives null.
        if (asked.fgui == REFERRAL.GRANDMA_PID) return Plan.Grandma.GetValueOrDefault(asked.fid);
        return state.friends.Contains(asked.fgui) && Plan.Tasks.TryGetValue(asked.fid, out var task)
            && ops.States.Read<ReferralProgrammeState>(asked.fgui).tasks.GetValueOrDefault(asked.fid) >= task.Count
            ? task
            : null;
    }

    /// <summary>
    /// The reward is told only for tasks; the ladder's answer has none. The lookup throws for an id
    /// that the plan lacks, so the request must be one that FindDone accepts.
    /// </summary>
    object ILiveFeature.Answer(ApiCall call, CollectReward asked) => new GenericRewardGrantResponse
    {
        data = Records.ToNode(new ReferralRewardResponsePayload
        {
            ST = true, featureId = asked.fid, pid = call.Pid,
            rewardsResponse = asked.fname != REFERRAL.Tasks
                ? JSONNode.None
                : ReferralPlan.Flatten((asked.fgui == REFERRAL.GRANDMA_PID ? Plan.Grandma : Plan.Tasks)[asked.fid].Other),
        }),
    };

    public GenericRewardGrantResponse Buy(ApiCall call)
    {
        var asked = call.Read<OnPurchase>();
        // Refuses unknown goods, and those whose Thing the player owns. Goods without a Thing can
        // be bought again.
        if (!Plan.Store.TryGetValue(asked.pkgId, out var good) || good.Thing is { } thing && items.Having(call.Pid)(thing))
            throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        call.MustHaveSeen(asked.price, good.Cost.Amount);
        // Ends the call when the orbs don't suffice, so it must come before the goods are given.
        orbs.Spend(call.Pid, good.Cost);
        ops.Grants.Give(call, "referral store " + asked.pkgId, good.Reward);
        // Only goods that can be owned are recorded, and ListWinners shows these to players.
        if (good.Thing != null)
            ops.Database.Execute("INSERT INTO referralWinners (pid, pack) VALUES ($pid, $pack)", ("$pid", call.Pid), ("$pack", asked.pkgId));
        return new() { data = Records.ToNode(new ReferralRewardResponsePayload { ST = true, featureId = asked.fid, pid = call.Pid }) };
    }
}
