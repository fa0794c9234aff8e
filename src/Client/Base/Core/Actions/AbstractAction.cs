namespace Duzu;

public delegate void ActionOnComplete(IAction action);

/// <summary>
/// Base of every step. A queued step reports its end with <see cref="OnComplete"/>, or the queue waits for ever.
/// </summary>
public abstract class AbstractAction : IAction
{
    protected ActionOnComplete? OnTaskCompletion;
    /// <summary>What the game scene offers to steps; null in the other scenes.</summary>
    protected ComponentHolder? PersistentComponent;
    protected LobbyComponentHolder? PersistentLobbyComponent;
    protected LoadingComponentHolder? PersistentLoadingComponent;

    protected AbstractAction() { }

    public virtual long StartTime { get; set; }

    /// <summary>While this step runs, new ones go before those already waiting.</summary>
    public bool SelfQueue { get; protected set; }

    public virtual string GetName() => GetType().Name;

    public virtual void Initialize(ActionOnComplete? onComplete, ComponentHolder? componentHolder, LobbyComponentHolder? lobbyComponentHolder,
        LoadingComponentHolder? loadingComponentHolder) =>
        (OnTaskCompletion, PersistentComponent, PersistentLobbyComponent, PersistentLoadingComponent) =
            (onComplete, componentHolder, lobbyComponentHolder, loadingComponentHolder);

    public abstract void ForceStop();
    public abstract bool IsQueueable();
    public virtual void OnStateChangeEvent(EventArgs args) { }
    public abstract void Start();
    public virtual bool IsExecutable() => true;

    public void OnComplete()
    {
        if (IsQueueable()) OnTaskCompletion?.Invoke(this);
    }

    public void RunAction() => ActionController.Instance.RunAction(this);
}
