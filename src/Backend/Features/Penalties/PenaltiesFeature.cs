namespace Duzu.Backend.Penalties;

public sealed class PenaltyState : PlayerState
{
    /// <summary>The last offence for which the player was punished, and the last one that they have paid for.</summary>
    public string offence = "", settled = "";
    public long seized;
    /// <summary>The payments that the player was asked for, by the pack as which each was sold.</summary>
    public Dictionary<string, Bail> asked = [];

    public sealed class Bail
    {
        public string offence = "";
        /// <summary>The price in dollars.</summary>
        public double price;
    }
}

/// <summary>Takes back coins that weren't won fairly, and keeps those who cheat from playing: for good, or until they pay.</summary>
public sealed class PenaltiesFeature(PlayerStates states, Purses purses, IMoneyPrices prices, Database database, ContentFiles content) : Feature
{
    private sealed record Penalty(string Offence, long Coins = 0, bool Bail = false, bool Blocked = false);
    private sealed record BailPack(string Pack, double Price);
    private sealed record Penalties(BailPack Bail, Dictionary<string, Penalty> Players);

    private readonly Content<Penalties> penalties_ = content.Open<Penalties>("penalties");

    /// <summary>The player's penalty; null for whoever plays fairly, and for whoever has paid.</summary>
    private Penalty? Find(string pid, PenaltyState state) =>
        penalties_.Always.Players.GetValueOrDefault(pid) is { } penalty && penalty.Offence != state.settled ? penalty : null;

    public override bool MayPlay(string pid) => Find(pid, states.Read<PenaltyState>(pid)) is not ({ Bail: true } or { Blocked: true });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var state = states.Read<PenaltyState>(call.Pid);
        if (Find(call.Pid, state) is { } penalty && penalty.Offence != state.offence)
        {
            (state.offence, state.seized) = (penalty.Offence, Math.Min(penalty.Coins, call.Player.Coins));
            purses.Spend(call.Pid, "penalty", coins: state.seized);
            states.Save(state);
        }
        user["jailingData"] = Describe(call.Pid);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["jailingData"] = Describe(call.Pid);

    private JSONNode Describe(string pid)
    {
        var state = states.Read<PenaltyState>(pid);
        if (Find(pid, state) is not { } penalty) return Records.ToNode(new JailingData());
        var bail = penalties_.Always.Bail;
        if (penalty.Bail && database.CanWrite
            && !(state.asked.TryGetValue(bail.Pack, out var known) && (known.offence, known.price) == (penalty.Offence, bail.Price)))
        {
            state.asked[bail.Pack] = new() { offence = penalty.Offence, price = bail.Price };
            states.Save(state);
        }
        return Records.ToNode(new JailingData
        {
            coinsSeized = penalty.Offence == state.offence ? state.seized : 0, isBlocked = penalty.Blocked,
            coinPackId = penalty.Bail ? bail.Pack : "", bailAmount = penalty.Bail ? (float)bail.Price : 0,
        });
    }

    private bool IsBail(PenaltyState state, string pack) => pack == penalties_.Always.Bail.Pack || state.asked.ContainsKey(pack);

    /// <summary>Whether a payment lets the player play on, as they have read.</summary>
    private static bool Unlocks(PenaltyState state, string pack, Penalty? penalty) =>
        penalty is { Bail: true } || penalty is { Blocked: true } && state.asked.GetValueOrDefault(pack)?.offence == penalty.Offence;

    /// <summary>
    /// What a payment brings: the coins that were seized for the same offence. A player who could play on anyhow by then gets cash for as much money.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        var state = states.Read<PenaltyState>(order.Pid);
        if (!IsBail(state, order.Pack)) return null;
        var (penalty, contents) = (Find(order.Pid, state), new List<Reward>());
        if (state.seized > 0 && state.offence != state.settled && (penalty == null || penalty.Offence == state.offence))
            contents.Add(Reward.Of(coins: state.seized));
        if (!Unlocks(state, order.Pack, penalty))
            contents.Add(Reward.Of(cash: (long)Math.Ceiling((state.asked.GetValueOrDefault(order.Pack)?.price ?? penalties_.Always.Bail.Price)
                / prices.Dollars(0, 1))));
        return contents;
    }

    public override void OnOrderGiven(ApiCall call, string pack)
    {
        var state = states.Read<PenaltyState>(call.Pid);
        if (!IsBail(state, pack)) return;
        if (Find(call.Pid, state) is { } penalty && Unlocks(state, pack, penalty)) state.settled = penalty.Offence;
        state.seized = 0;
        states.Save(state);
    }

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        if (IsBail(states.Read<PenaltyState>(call.Pid), pack)) result["jailingData"] = Describe(call.Pid);
    }
}
