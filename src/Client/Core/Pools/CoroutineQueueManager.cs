using System.Collections;

namespace Duzu;

/// <summary>Plays routines one at a time on a component, the lowest priority value first.</summary>
public sealed class CoroutineQueueManager<T>(Component host) where T : IComparable<T>
{
    private readonly PriorityQueue<Func<IEnumerator>, (T, int)> m_pendingQueue = new();
    private Routine? m_queueProcessorRoutine;
    private int count_;

    public void Enqueue(T priority, Func<IEnumerator> playRoutine)
    {
        m_pendingQueue.Enqueue(playRoutine, (priority, count_++));
        if (m_queueProcessorRoutine is null or { IsDone: true }) m_queueProcessorRoutine = host.StartRoutine(Process());
    }

    private IEnumerator Process()
    {
        while (m_pendingQueue.TryDequeue(out var playRoutine, out _)) yield return host.StartRoutine(playRoutine());
    }

    /// <summary>Stops the one that plays, too.</summary>
    public void ClearQueue()
    {
        m_pendingQueue.Clear();
        m_queueProcessorRoutine?.Stop();
    }
}
