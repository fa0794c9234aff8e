using Duzu;

namespace Actions;

/// <summary>One visible step of the game.</summary>
public interface IAction
{
    /// <summary>Epoch milliseconds at which the queue started the step; 0 until then.</summary>
    long StartTime { get; set; }
    /// <summary>Ends the step at once: it was removed, or the queue was stopped.</summary>
    void ForceStop();
    void Start();
    /// <summary>Whether the step waits for its turn in the queue; otherwise it runs at once.</summary>
    bool IsQueueable();
    string GetName();
    /// <summary>Whether the step still makes sense: asked right before it starts.</summary>
    bool IsExecutable();
    void Initialize(ActionOnComplete? onComplete, ComponentHolder? componentHolder, LobbyComponentHolder? lobbyComponentHolder,
        LoadingComponentHolder? loadingComponentHolder);
    void OnStateChangeEvent(EventArgs args);
}
