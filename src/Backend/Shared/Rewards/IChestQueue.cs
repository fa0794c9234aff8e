namespace Duzu.Backend.Rewards;

/// <summary>The player's chests that wait to unlock. Features that lengthen the queue tell clients of it.</summary>
public interface IChestQueue
{
    ChestQueueData QueueOf(string pid);
}
