using System.Collections;

namespace Duzu;

/// <summary>Plays routines one at a time on a component, the lowest priority value first.</summary>
public sealed class CoroutineQueueManager<T>(Component host) where T : IComparable<T>
{
    private readonly PriorityQueue<Func<IEnumerator>, (T, int)> m_pendingQueue = new();
    private Routine? m_queueProcessorRoutine, m_activeItemRoutine;
    private bool m_isProcessing;
    private int count_;

    public void Enqueue(T priority, Func<IEnumerator> playRoutine)
    {
        m_pendingQueue.Enqueue(playRoutine, (priority, count_++));
        if (!m_isProcessing) m_queueProcessorRoutine = host.StartRoutine(Process());
    }

    private IEnumerator Process()
    {
        m_isProcessing = true;
        // Also when the host is hidden or goes.
        try
        {
            while (m_pendingQueue.TryDequeue(out var playRoutine, out _)) yield return m_activeItemRoutine = host.StartRoutine(playRoutine());
        }
        finally { m_isProcessing = false; }
    }

    /// <summary>Drops all routines, also the one that plays.</summary>
    public void ClearQueue()
    {
        m_pendingQueue.Clear();
        m_activeItemRoutine?.Stop();
        m_queueProcessorRoutine?.Stop();
        m_isProcessing = false;
    }
}
