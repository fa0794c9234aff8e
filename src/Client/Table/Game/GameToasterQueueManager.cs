using System.Collections;

namespace Duzu;

/// <summary>The order in which toasters play: the smaller comes first.</summary>
public enum ToasterPriority
{
    CO_OP_CURRENCY = 10,
    PUZZLE_TOKEN = 20,
    CE_MOST_COLLECTED = 30,
    CE_TOKEN_LEFT = 40,
    DEFAULT = int.MaxValue,
}

/// <summary>Plays the toasters of a match one after another.</summary>
public sealed class GameToasterQueueManager : AbstractController<GameToasterQueueManager>
{
    private CoroutineQueueManager<int> m_queue = null!;

    protected override void Initialize() => m_queue = new(this);

    /// <param name="routine">Ends when the toaster has gone.</param>
    public void Enqueue(ToasterPriority priority, Func<IEnumerator> routine) => m_queue.Enqueue((int)priority, routine);

    public void ClearQueue()
    {
        TWLogger.Log("GameToasterQueueManager ClearQueue called");
        m_queue.ClearQueue();
    }

    public override void Reset()
    {
        ClearQueue();
        base.Reset();
    }
}
