using Duzu;

namespace Actions;

/// <summary>One visible step of the game.</summary>
public interface IAction
{
    /// <summary>Epoch milliseconds at which the queue started it; 0 until then.</summary>
    long StartTime { get; set; }
    /// <summary>Ends it at once: it was removed, or the queue was stopped.</summary>
    void ForceStop();
    void Start();
    /// <summary>Waits its turn; otherwise it runs at once.</summary>
    bool IsQueueable();
    string GetName();
    /// <summary>Asked right before starting; false skips it.</summary>
    bool IsExecutable();
    void Initialize(ActionOnComplete? onComplete, ComponentHolder? componentHolder, LobbyComponentHolder? lobbyComponentHolder,
        LoadingComponentHolder? loadingComponentHolder);
    void OnStateChangeEvent(EventArgs args);
}
