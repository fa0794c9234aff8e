/*
 * Keeps a player's blue and gold orbs in one saved record, which rewards raise and purchases
 * lower. Both reward kinds and Spend go through Orbs.Add, so the check against a balance below
 * zero covers gifts and prices alike.
 */
using Vantor;

namespace Duzu.Backend.Referral;

public sealed class OrbState : PlayerState
{
    public long blue, gold;
}

/// <summary>Keeps the orbs with which the programme pays.</summary>
[Service]
public sealed class Orbs(PlayerStates states)
{
    public VantorPlayerEconomy Of(string pid) => states.Read<OrbState>(pid) is var orbs
        ? new() { blueOrbs = { free = orbs.blue }, goldOrbs = { free = orbs.gold } }
        : new();

    /// <summary>
    /// Amounts may be negative: Spend passes a price with its sign turned.
    /// </summary>
    public void Add(string pid, long blue = 0, long gold = 0)
    {
        var orbs = states.Read<OrbState>(pid);
        (orbs.blue, orbs.gold) = (orbs.blue + blue, orbs.gold + gold);
        // This comes before the save: 3 blue orbs less a price of 5 make -2, so the call ends and
        // Save isn't reached.
        if (orbs.blue < 0 || orbs.gold < 0) throw new ApiException(ReturnCode.NotEnough, "REFERRAL_FEW_ORBS");
        states.Save(orbs);
    }

    /// <summary>Takes a price; ends the call when the player has too few.</summary>
    public void Spend(string pid, EconomyOrbs price) => Add(pid, -price.BlueOrbs, -price.GoldOrbs);
}

[RewardKey(VANTOR_ECONOMY.BLUE_ORBS)]
public sealed class BlueOrbReward(Orbs orbs) : RewardKind<uint>
{
    protected override void Give(Rewards.Grant grant, uint count)
    {
        orbs.Add(grant.Pid, blue: count);
        grant.Count(count, VANTOR_ECONOMY.BLUE_ORBS);
    }
}

[RewardKey(VANTOR_ECONOMY.GOLD_ORBS)]
public sealed class GoldOrbReward(Orbs orbs) : RewardKind<uint>
{
    protected override void Give(Rewards.Grant grant, uint count)
    {
        orbs.Add(grant.Pid, gold: count);
        grant.Count(count, VANTOR_ECONOMY.GOLD_ORBS);
    }
}
