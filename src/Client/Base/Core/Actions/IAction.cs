using Duzu;

namespace Actions;

/// <summary>One visible step of the game.</summary>
public interface IAction
{
    /// <summary>Epoch milliseconds at which the queue started it; 0 until then.</summary>
    long StartTime { get; set; }
    /// <summary>Ends the step at once: it was removed, or the queue was stopped.</summary>
    void ForceStop();
    void Start();
    /// <summary>Whether it waits its turn; otherwise it runs at once.</summary>
    bool IsQueueable();
    string GetName();
    /// <summary>Whether it still makes sense: asked right before starting.</summary>
    bool IsExecutable();
    void Initialize(ActionOnComplete? onComplete, ComponentHolder? componentHolder, LobbyComponentHolder? lobbyComponentHolder,
        LoadingComponentHolder? loadingComponentHolder);
    void OnStateChangeEvent(EventArgs args);
}
