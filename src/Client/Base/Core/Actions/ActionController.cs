using System.Collections;

namespace Duzu;

/// <summary>A step that may rightly take longer than others.</summary>
public interface ITimedAction : IAction
{
    /// <summary>Seconds that the step may take.</summary>
    float Duration { get; }
}

/// <summary>
/// Runs visible steps one after another, so that animations and popups never overlap. A step that runs with
/// <see cref="AbstractAction.SelfQueue"/> puts its follow-ups before everything that waits already.
/// </summary>
public sealed class ActionController : AbstractController<ActionController>
{
    protected override bool BelongsToDevice => true;

    private const float WatchInterval = .5f;

    private readonly List<IAction> serialActionQueue = new(64);
    private readonly List<IAction> wrappedSerialActionQueue = new(32);
    private LobbyComponentHolder? lobbyComponentHolder_;
    private LoadingComponentHolder? loadingComponentHolder_;
    private IAction? currentAction;
    private double currentActionTime_;
    private bool queuePaused_, isProcessing_;

    /// <summary>Whether a queued step has been started and has not completed.</summary>
    public bool HasRunningQueuedAction { get; private set; }
    /// <summary>The game scene's holder.</summary>
    public ComponentHolder? componentHolder_ { get; private set; }

    /// <summary>The step that holds the queue, for debug views.</summary>
    public string CurrentActionName => currentAction?.GetName() ?? "";
    public int WaitingActions => serialActionQueue.Count + wrappedSerialActionQueue.Count;

    public LobbyComponentHolder? GetLobbyComponentHolder() => lobbyComponentHolder_;
    /// <summary>Whether a step of that kind runs, or waits for its turn.</summary>
    public bool IsShowing<T>() where T : IAction =>
        currentAction is T || wrappedSerialActionQueue.Exists(action => action is T) || serialActionQueue.Exists(action => action is T);
    public bool IsLoadingCompInitialized() => loadingComponentHolder_.Exists();

    protected override void Initialize()
    {
        Follow(Stage.Scenes.SceneLoaded, OnSceneLoaded);
        Follow(Stage.Scenes.SceneUnloaded, OnSceneUnloaded);
        TWLogger.Log("Halvik initialize ActionController::OnSceneLoaded");
        Bind(SceneController.LOADING_SCENE_NAME);
    }

    protected override void OnStarted() => Schedule(CheckActionStuck, WatchInterval, WatchInterval);

    public void RunAction(IAction action)
    {
        if (action.IsQueueable())
        {
            var nested = HasRunningQueuedAction && currentAction is AbstractAction { SelfQueue: true };
            (nested ? wrappedSerialActionQueue : serialActionQueue).Add(action);
            ProcessQueue();
            return;
        }
        action.Initialize(null, componentHolder_, lobbyComponentHolder_, loadingComponentHolder_);
        if (!action.IsExecutable())
        {
            TWLogger.Log($"currentAction not executable {action.GetName()}");
            return;
        }
        try { action.Start(); }
        catch (Exception exception) { TWLogger.LogException(exception); }
    }

    public void RunActions(IEnumerable<IAction> actions)
    {
        foreach (var action in actions) RunAction(action);
    }

    /// <param name="action">The step.</param>
    /// <param name="delay">Seconds of game time.</param>
    public void RunActionAfterDelay(IAction action, float delay) => StartRoutine(RunAfter(Wait.Seconds(delay), action));
    public void RunActionInNextFrame(IAction action) => StartRoutine(RunAfter(null, action));
    public void RunActionOnCondition(IAction action, Func<bool> predicate, float delay = 0) => StartRoutine(RunAfter(Wait.Until(predicate), action, delay));

    private IEnumerator RunAfter(object? wait, IAction action, float delay = 0)
    {
        yield return wait;
        if (delay > 0) yield return Wait.Seconds(delay);
        RunAction(action);
    }

    /// <summary>
    /// Starts the waiting steps until one takes time. It's a loop, as steps that end at once would otherwise nest, and a long queue overflow the stack.
    /// </summary>
    private void ProcessQueue()
    {
        if (isProcessing_) return;
        isProcessing_ = true;
        try
        {
            while (!queuePaused_ && !HasRunningQueuedAction && WaitingActions > 0) StartNext();
        }
        finally { isProcessing_ = false; }
    }

    private void StartNext()
    {
        var queue = wrappedSerialActionQueue.Count > 0 ? wrappedSerialActionQueue : serialActionQueue;
        var action = currentAction = queue[0];
        queue.RemoveAt(0);
        try
        {
            action.Initialize(OnComplete, componentHolder_, lobbyComponentHolder_, loadingComponentHolder_);
            if (action.IsExecutable())
            {
                HasRunningQueuedAction = true;
                action.StartTime = Utils.MillisecondsNow();
                currentActionTime_ = 0;
                action.Start();
                return;
            }
            TWLogger.Log($"currentAction not executable {action.GetName()}");
        }
        catch (Exception exception)
        {
            TWLogger.Log($"failed to process the action {action.GetName()}excp msg {exception.Message} stack {exception.StackTrace}");
            TWLogger.LogException(exception);
        }
        RemoveActionFromQueue(action);
    }

    /// <summary>Only the current step's report counts: late and repeated ones come from steps already gone.</summary>
    public void OnComplete(IAction action)
    {
        if (action != currentAction) return;
        currentAction = null;
        HasRunningQueuedAction = false;
        ProcessQueue();
    }

    public void RemoveActionFromQueue(IAction? action)
    {
        if (action == null) return;
        if (!wrappedSerialActionQueue.Remove(action)) serialActionQueue.Remove(action);
        if (action != currentAction) return;
        Stop(action);
        HasRunningQueuedAction = false;
        currentAction = null;
        ProcessQueue();
    }

    /// <summary>Forces a step to end. No other step starts meanwhile, even when this one reports its end or fails.</summary>
    private void Stop(IAction action)
    {
        var wasPaused = queuePaused_;
        queuePaused_ = true;
        try { action.ForceStop(); }
        catch (Exception exception) { TWLogger.LogException(exception); }
        finally { queuePaused_ = wasPaused; }
    }

    /// <summary>
    /// Calls back after some seconds of game time; for steps. When <see cref="StopAllActions"/> drops the delayed steps, this call is dropped, too.
    /// </summary>
    public void After(float seconds, Action call)
    {
        StartRoutine(Later());

        IEnumerator Later()
        {
            yield return Wait.Seconds(seconds);
            call();
        }
    }

    /// <summary>Drops every step. Does nothing while the game is in the background.</summary>
    /// <param name="cancelTween">Whether delayed steps and calls are dropped, too, and all tweens stopped.</param>
    public void StopAllActions(bool cancelTween)
    {
        if (ApplicationController.NullableInstance is { } application && !application.IsAppInForeground()) return;
        queuePaused_ = true;
        try
        {
            if (currentAction != null) Stop(currentAction);
            currentAction = null;
            serialActionQueue.Clear();
            wrappedSerialActionQueue.Clear();
            HasRunningQueuedAction = false;
            if (cancelTween)
            {
                StopAllRoutines();
                Tweens.StopAll();
            }
        }
        finally { queuePaused_ = false; }
        TWLogger.Log("ActionController::StopAllActions ");
    }

    /// <summary>Stops the steps but keeps the controller.</summary>
    public override void Reset() => StopAllActions(true);

    public void OnStateChangeEvent(EventArgs args)
    {
        // Steps may leave the queue while they are told.
        foreach (var action in wrappedSerialActionQueue.ToArray()) action.OnStateChangeEvent(args);
        foreach (var action in serialActionQueue.ToArray()) action.OnStateChangeEvent(args);
        currentAction?.OnStateChangeEvent(args);
    }

    private void CheckActionStuck()
    {
        if (currentAction is not { } action) return;
        if (action.StartTime == 0) TW.StatsController.CountV2("debug", 1, "action_stuck_no_info", action.GetName());
        currentActionTime_ += WatchInterval * 1000;
        var limit = action.GetName() switch
        {
            "ActionDiceRoll" => 4500,
            "ActionTakePawnToBase" when action is ITimedAction timed => Math.Max(3000, (int)((timed.Duration + 1) * 1000)),
            _ => 3000,
        };
        if (currentActionTime_ <= limit) return;
        TWLogger.Log($"ActionController::OnActionStuck {action.GetName()}");
        TW.StatsController.CountV2("debug", 1, "action_stuck", action.GetName());
    }

    private void OnSceneLoaded(Scene scene)
    {
        TWLogger.Log("Halvik actual ActionController::OnSceneLoaded");
        if (scene.Name != SceneController.Instance.PopUpScene) Bind(scene.Name);
    }

    private void OnSceneUnloaded(Scene scene)
    {
        if (scene.Name == SceneController.GAME_SCENE_NAME) componentHolder_ = null;
    }

    private void Bind(string scene)
    {
        TWLogger.Log($"ActionController::OnSceneLoaded {SceneController.Instance.CurrentSceneName}");
        componentHolder_ = scene == SceneController.GAME_SCENE_NAME ? FindHolder<ComponentHolder>(GAME_OBJECT_TAGS.ComponentHolder) : null;
        lobbyComponentHolder_ = scene == SceneController.LOBBY_SCENE_NAME ? FindHolder<LobbyComponentHolder>(GAME_OBJECT_TAGS.LobbyComponentHolder) : null;
        loadingComponentHolder_ = scene == SceneController.LOADING_SCENE_NAME
            ? FindHolder<LoadingComponentHolder>(GAME_OBJECT_TAGS.LoadingComponentHolder)
            : null;
    }

    private T? FindHolder<T>(string tag) where T : Component
    {
        // The last one: a scene of the same name that is being left may still be there.
        if (Stage.Scenes.FindComponents<T>().LastOrDefault(holder => holder.Object.Tag == tag) is { } found) return found;
        TWLogger.Log($"OnSceneLoaded:null {typeof(T).Name} gameObject: old method would return {Stage.Scenes.FindComponent<T>()?.Object.Name}");
        return null;
    }
}
