/*
 * Adds up cash from the store's packs while a trail runs, and grants the prizes whose thresholds
 * the sum reaches. Find comes first on these paths: it picks the current turn and the player's
 * state, emptied if it belongs to another trail. OnOrderGiven filters by pack and passes the cash
 * to OnStoreCash, which saves the points and grants prizes, while OnPurchase only reports the
 * points. The trail's description goes out at login, or with a receipt.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.TreasureTrail;

public sealed class TrailState : PlayerState
{
    /// <summary>The trail to which the points belong.</summary>
    public string trail = "";
    public long points;
    /// <summary>How many points the client has heard of.</summary>
    public long told;
}

/// <summary>Counts the store's cash while a trail lasts. Prizes on the way come together with the cash that reaches them: Content/treasureTrail.json.</summary>
public sealed class TreasureTrailFeature(PlayerStates states, Grants grants, ContentFiles content, Database database) : Feature
{
    private sealed record Tier(long Points, Reward Reward);

    /// <param name="Packs">The beginning of the ids of all packs that count.</param>
    private sealed record Trail(Recurring When, string Packs, Tier[] Tiers) : IJsonOnDeserialized
    {
        /// <summary>
        /// Pairs each tier with the one before it, and the first with 0, so thresholds must start
        /// above zero and rise strictly: 50, 200 passes, but 50, 50 and 0, 50 throw. With points
        /// starting at 0, a tier at 0 could never be crossed in OnStoreCash.
        /// </summary>
        public void OnDeserialized()
        {
            if (Tiers.Length == 0 || Tiers.Select(tier => tier.Points).Prepend(0).Zip(Tiers).Any(two => two.Second.Points <= two.First))
                throw new JsonException("A trail leads on from prize to prize");
        }
    }

    private readonly Content<Trail> trail_ = content.Open<Trail>("treasureTrail");
    private readonly Rotation<Trail> turns_ = new(content, database, "treasure trail", "treasureTrail");

    public override void Map(Routes routes) => routes.Change("/user/cashTreasureTrail/GrantPointsOnPurchase", call =>
    {
        if (Find(call.Pid) is not var (_, state)) return new();
        // Compared before told catches up, so a second call without new points in between answers
        // false.
        var isNew = state.points > state.told;
        state.told = state.points;
        states.Save(state);
        return new CashTreasureTrailRewardResponse { pointsAdded = isNew, totalPoints = state.points };
    });

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        if (Find(call.Pid) is { } running) answer.AddPart(Describe(running, call["cashTreasureTrailVersion"]));
    }

    /// <summary>Tells the trail also to players who have signed in before it began.</summary>
    public override void OnReceipt(ApiCall call, JSONNode receipt)
    {
        // LastLogin is multiplied by 1000 to compare with CreatedAt and the turn's start in
        // milliseconds. The later of the two decides, so a new account counts from its creation.
        if (Find(call.Pid) is { } running
            && Math.Max(call.Player.LastLogin * 1000, call.Player.CreatedAt) < running.Turn.From.ToUnixTimeMilliseconds())
            receipt.AddPart(Describe(running));
    }

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        if (Find(call.Pid) is not var (turn, state) || !pack.StartsWith(turn.Value.Packs, StringComparison.Ordinal)) return;
        result.AddPart(new TrailPurchase { cashTreasureTrailObj = new() { pointsAdded = true, totalPoints = state.points } });
    }

    private static TrailLogin Describe((Turn<Trail> Turn, TrailState State) running, string version = "")
    {
        var (turn, state) = running;
        var config = new TkCashTreasureTrailConfig();
        foreach (var (i, tier) in turn.Value.Tiers.Index())
        {
            config.Rewards_[$"{i + 1}"] = tier.Reward.ToNode();
            // Keys count from 1, and each tier names the reward stored under its own number.
            config.tiers[$"{i + 1}"] = new() { tasksPointsRequired = $"{tier.Points}", rewards = [i + 1] };
        }
        // Worked out from the filled configuration, so rewards and tiers must be complete by here.
        // A client that sends this same version gets no configuration, only points and times.
        config.version = DocumentVersion.Of(config);
        return new()
        {
            cashTreasureTrailConfig = new()
            {
                isCurrentCycleActive = true, totalPointsCollected = state.points, eventID = state.trail,
                endTime = (long)(turn.Until - ServerTime.Now).TotalMilliseconds,
                Config = version == config.version ? JSONNode.None : Records.ToNode(config),
            }
        };
    }

    /// <summary>
    /// Null when no turn is found or the one found hasn't begun. Only the ending of the stored
    /// trail is compared, so a changed start time alone keeps the points. Turn 3 ends in "-2", and
    /// the hyphen keeps that apart from "-12". The reset for a new trail is made in memory and
    /// lasts only if the caller saves.
    /// </summary>
    private (Turn<Trail> Turn, TrailState State)? Find(string pid)
    {
        var now = ServerTime.Now;
        if (turns_.At(new(trail_.Always.When, [""]), now) is not { } turn || turn.From > now) return null;
        var (state, name) = (states.Read<TrailState>(pid), $"-{turn.Number - 1}");
        if (!state.trail.EndsWith(name, StringComparison.Ordinal))
            (state.trail, state.points, state.told) = ($"{turn.From.ToUnixTimeSeconds()}{name}", 0, 0);
        return (turns_.Open(turn), state);
    }

    public override void OnOrderGiven(ApiCall call, string pack)
    {
        // The cash is read from what this call has granted, so the pack's contents must be entered
        // there beforehand.
        if (Find(call.Pid) is var (turn, _) && pack.StartsWith(turn.Value.Packs, StringComparison.Ordinal)) OnStoreCash(call, call.Granted["cash"].Long);
    }

    public override void OnStoreCash(ApiCall call, long cash)
    {
        if (Find(call.Pid) is not var (turn, state)) return;
        var before = state.points;
        state.points += cash;
        states.Save(state);
        // The old sum is excluded and the new one included, so a threshold is crossed once: from
        // 80 to 330, tiers at 100 and 300 are reached, and the next cash starts beyond both.
        Reward[] reached = [.. turn.Value.Tiers.Where(tier => before < tier.Points && tier.Points <= state.points).Select(tier => tier.Reward)];
        // Clients show these prizes after the way to them, so they stand apart from what led there.
        if (reached.Length > 0) call.Granted[TrailGrant.Key] = grants.Give(call.Pid, "treasure trail", reached);
    }
}
