namespace Duzu.Backend.Chests;

/// <summary>Lets chests unlock one after the other; only a limited number may wait.</summary>
[Service]
public sealed class ChestQueue(PlayerStates states, ChestKinds kinds) : IChestQueue
{
    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    internal int MostOf(ChestsState state) => kinds.Queue + (LentTo(state) == null ? 0 : 1);
    /// <summary>Milliseconds for which one more chest may wait; null when none may.</summary>
    internal static long? LentTo(ChestsState state) => state.queueUntil > Now ? state.queueUntil - Now : null;

    /// <summary>The chests that unlock or wait to, in that order.</summary>
    internal static ChestsState.Slot[] Line(ChestsState state) => [.. state.slots.Where(slot => slot.opensAt > Now).OrderBy(slot => slot.opensAt)];

    internal static string SlotOf(ChestsState state, ChestsState.Slot chest) => $"{Array.IndexOf(state.slots, chest) + 1}";
    internal static ChestQueueItem Wait(ChestsState state, ChestsState.Slot chest) => new()
    {
        chestType = chest.type, slotId = SlotOf(state, chest), startTime = chest.startsAt,
    };

    public ChestQueueData QueueOf(string pid) => QueueOf(states.Read<ChestsState>(pid));
    internal ChestQueueData QueueOf(ChestsState state) => new()
    {
        enabled = true, maxChestQueueLen = MostOf(state), lentLeft = LentTo(state),
        UnlockChestQueue = [.. Line(state).Where(chest => chest.startsAt > Now).Select(chest => Wait(state, chest))],
    };
}
