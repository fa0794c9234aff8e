/*
 * Extends two end times in a player's saved chest state, slotUntil and queueUntil, which the chest
 * code compares with the clock to allow one more place or one more waiting chest.
 */
namespace Duzu.Backend.Chests;

/// <summary>Gives one more place for chests, and lets one more wait to unlock.</summary>
[Service]
public sealed class ChestPerks(PlayerStates states, ChestKinds kinds) : IPerks
{
    public IEnumerable<int> Numbers => [PerksToGive.ChestQueue, PerksToGive.ChestSlot];

    /// <summary>
    /// The queue perk yields 0 here; its remaining time reaches clients as lentLeft instead.
    /// </summary>
    public long LeftOf(string pid, int perk) =>
        perk == PerksToGive.ChestSlot ? Math.Max(0, states.Read<ChestsState>(pid).slotUntil - ServerTime.Now.ToUnixTimeMilliseconds()) : 0;

    public bool Give(Grant grant, PerksToGive perk)
    {
        var state = states.Read<ChestsState>(grant.Pid);
        var now = ServerTime.Now.ToUnixTimeMilliseconds();
        // Time left is kept: with 2 days left, a 3-day perk ends 5 days from now. An end that has
        // passed counts from now.
        long Longer(long until) => Math.Max(now, until) + perk.Days * ServerTime.Day;
        if (perk.Perk == PerksToGive.ChestSlot) state.slotUntil = Longer(state.slotUntil);
        else
        {
            state.queueUntil = Longer(state.queueUntil);
            // LentTo reads queueUntil, so this must come after the extension above.
            grant.Set("chestQueueData", Records.ToNode(new UnlockChestQueueClientData
            {
                enabled = true, maxLength = kinds.Queue + 1, lentLeft = ChestQueue.LentTo(state),
            }));
        }
        states.Save(state);
        return true;
    }
}
