using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Chests;

/// <summary>The chest that is unlocking is open that much earlier, and those that wait for it begin earlier.</summary>
[RewardKey("chestTime")]
public sealed class ChestTimeReward(PlayerStates states) : RewardKind<TimeToSave>
{
    protected override void Give(Grant grant, TimeToSave value)
    {
        var (state, saved) = (states.Read<ChestsState>(grant.Pid), value.Minutes * 60_000L / Clock.Pace);
        var now = ServerTime.Now.ToUnixTimeMilliseconds();
        foreach (var slot in state.slots.Where(slot => slot.opensAt > now))
        {
            if (slot.startsAt > now) slot.startsAt -= saved;
            slot.opensAt -= saved;
        }
        states.Save(state);
    }
}
