namespace Duzu.Backend.Rewards;

/// <summary>The player's chests that wait to unlock. What lengthens the queue tells of it.</summary>
public interface IChestQueue
{
    ChestQueueData QueueOf(string pid);
}
