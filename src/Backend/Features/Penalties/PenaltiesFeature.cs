namespace Duzu.Backend.Penalties;

public sealed class PenaltyState : PlayerState
{
    /// <summary>What they have been punished for, and what they have paid for.</summary>
    public string offence = "", settled = "";
    public long seized;
}

/// <summary>Takes back coins that weren't won fairly, and keeps those who cheat from playing: for good, or until they pay.</summary>
public sealed class PenaltiesFeature(PlayerStates states, Purses purses, ContentFiles content) : Feature
{
    private sealed record Penalty(string Offence, long Coins = 0, bool Bail = false, bool Blocked = false);
    private sealed record BailPack(string Pack, float Price);
    private sealed record Penalties(BailPack Bail, Dictionary<string, Penalty> Players);

    private readonly Content<Penalties> penalties_ = content.Open<Penalties>("penalties");

    /// <summary>Null for whoever plays fairly, and for whoever has paid.</summary>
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
        return Records.ToNode(new JailingData
        {
            coinsSeized = penalty.Offence == state.offence ? state.seized : 0, isBlocked = penalty.Blocked,
            coinPackId = penalty.Bail ? bail.Pack : "", bailAmount = penalty.Bail ? bail.Price : 0,
        });
    }

    /// <summary>What was taken for it comes back with it; for what was done before nobody has paid.</summary>
    public override IReadOnlyList<Reward>? Sell(Order order) =>
        order.Pack != penalties_.Always.Bail.Pack ? null
            : states.Read<PenaltyState>(order.Pid) is { seized: > 0 } state && state.offence != state.settled
                && (Find(order.Pid, state) is not { } penalty || penalty.Offence == state.offence) ? [Reward.Of(coins: state.seized)]
            : [];

    public override void OnOrderGiven(ApiCall call, string pack)
    {
        if (pack != penalties_.Always.Bail.Pack) return;
        var state = states.Read<PenaltyState>(call.Pid);
        (state.settled, state.seized) = (Find(call.Pid, state)?.Offence ?? state.settled, 0);
        states.Save(state);
    }
}
