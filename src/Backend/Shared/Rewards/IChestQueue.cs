namespace Duzu.Backend.Rewards;

/// <summary>The chests that wait to unlock. What lengthens the queue tells of it.</summary>
public interface IChestQueue
{
    ChestQueueData QueueOf(string pid);
}
