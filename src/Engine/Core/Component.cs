using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Engine;

[Flags]
internal enum Hooks { None = 0, Frame = 1, AfterFrame = 2, FixedTick = 4, RectChanged = 8, Application = 16 }

/// <summary>
/// Behaviour on a scene object. Hooks run in this order: created (once, on first activation),
/// enabled, started (once, before its first frame), every frame, after frame, disabled, destroyed.
/// </summary>
public abstract class Component : IScenePart
{
    private static readonly ConcurrentDictionary<Type, Hooks> hooks_ = new();
    private readonly List<Routine> routines_ = [];
    private readonly List<Timer> timers_ = [];
    private bool enabled_ = true, isGoing_;
    internal bool created_, started_, running_;
    private bool hasMissedRect_;

    public SceneObject Object { get; internal set; } = null!;
    public Frame Frame => Object.Frame;
    public Stage Stage => Stage.Current;
    public bool IsDestroyed { get; private set; }
    internal Hooks Uses { get; }

    protected Component() => Uses = hooks_.GetOrAdd(GetType(), static type =>
    {
        bool Has(string name) => type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);
        return (Has(nameof(OnFrame)) ? Hooks.Frame : 0) | (Has(nameof(OnAfterFrame)) ? Hooks.AfterFrame : 0)
            | (Has(nameof(OnFixedTick)) ? Hooks.FixedTick : 0) | (Has(nameof(OnRectChanged)) ? Hooks.RectChanged : 0)
            | (Has(nameof(OnPaused)) || Has(nameof(OnFocused)) || Has(nameof(OnQuit)) ? Hooks.Application : 0);
    });

    public bool Enabled
    {
        get => enabled_;
        set
        {
            if (enabled_ == value) return;
            enabled_ = value;
            SetRunning(value && Object.IsActive);
            if (this is IMeasured or IArranger or LayoutItem) Object.LayoutChanged();
        }
    }

    /// <summary>Whether the component is enabled, and its object shown with all its parents.</summary>
    public bool IsRunning => running_;

    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }
    protected internal virtual void OnAfterFrame() { }
    /// <summary>Runs 50 times a game second, whatever the frame rate.</summary>
    protected internal virtual void OnFixedTick() { }
    protected internal virtual void OnRectChanged() { }
    protected internal virtual void OnPaused(bool paused) { }
    protected internal virtual void OnFocused(bool focused) { }
    protected internal virtual void OnQuit() { }
    protected internal virtual void OnDisabled() { }
    protected internal virtual void OnDestroyed() { }

    public T? GetComponent<T>() where T : class => Object.GetComponent<T>();
    public T AddComponent<T>() where T : Component, new() => Object.AddComponent<T>();

    internal void Create()
    {
        if (created_ || IsDestroyed) return;
        created_ = true;
        Guard(OnCreated);
    }

    internal void SetRunning(bool running)
    {
        if (running_ == running || IsDestroyed || !created_ || running && isGoing_) return;
        running_ = running;
        Stage.Components.Changed(this);
        // Masks, groups, effects and the like change the picture too.
        Stage.Redraw();
        var outer = isEnabling_;
        isEnabling_ = running;
        Guard(running ? OnEnabled : OnDisabled);
        isEnabling_ = outer;
        if (running_ && hasMissedRect_) HearRect();
        // Either hook may have hidden it.
        if (!running_) LetGo(followedWhileEnabled_);
    }

    /// <summary>Tells the component that its frame has changed. A hidden one is told when it's shown again.</summary>
    internal void HearRect()
    {
        hasMissedRect_ = created_ && !running_;
        if (running_) Guard(OnRectChanged);
    }

    internal void StartOnce()
    {
        if (started_ || !running_) return;
        started_ = true;
        Guard(OnStarted);
    }

    internal void Guard(Action hook) => Log.Guard(hook);

    /// <summary>Removes this component at the end of the frame.</summary>
    public void Destroy() => Stage.DestroyLater(this);

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        isGoing_ = true;
        SetRunning(false);
        // That hook may have destroyed it, too.
        if (IsDestroyed) return;
        IsDestroyed = true;
        StopAllRoutines();
        timers_.Clear();
        if (created_) Guard(OnDestroyed);
        LetGo(followed_);
        Object.Forget(this);
    }

    private List<Action>? followed_, followedWhileEnabled_, scope_;
    private bool isEnabling_;

    /// <summary>Adds a listener that is removed by itself: with OnDisabled when it was added in OnEnabled, else with this component.</summary>
    protected void Follow<T>(NewsOf<T> news, T heard) where T : Delegate
    {
        if (IsDestroyed) return;
        news.Add(heard);
        (scope_ ?? (isEnabling_ ? followedWhileEnabled_ ??= [] : followed_ ??= [])).Add(() => news.Remove(heard));
    }

    /// <summary>
    /// Runs a hook that a derived class has added. What is followed in it is kept in
    /// <paramref name="scope"/>, and ends when that is passed to <see cref="LetGo"/>.
    /// </summary>
    protected void Within(List<Action> scope, Action hook)
    {
        var outer = scope_;
        scope_ = scope;
        try { hook(); }
        finally { scope_ = outer; }
    }

    protected static void LetGo(List<Action>? scope)
    {
        if (scope == null) return;
        foreach (var end in scope) end();
        scope.Clear();
    }

    /// <summary>
    /// Starts a routine; its steps up to the first wait run inside this call.
    /// It ends with this component, or when its object is hidden.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        var routine = new Routine(this, steps);
        if (IsDestroyed) { routine.Stop(); return routine; }
        routines_.Add(routine);
        Stage.Routines.Start(routine);
        return routine;
    }

    public void StopAllRoutines()
    {
        foreach (var routine in routines_.ToArray()) routine.Stop();
    }

    internal void Ended(Routine routine) => routines_.Remove(routine);

    /// <summary>Calls back after a delay of game time, and then at an interval when one is given.</summary>
    public void Schedule(string name, Action call, float delay, float interval = 0) => Add(new(this, name, call, Clock.Time + delay, interval));
    public void Schedule(Action call, float delay, float interval = 0) => Schedule(call.Method.Name, call, delay, interval);

    /// <summary>Calls back at a moment by the wall clock, whether the machine sleeps until then or its clock is moved.</summary>
    public void Schedule(Action call, DateTime moment) => Add(new(this, call.Method.Name, call) { Comes = () => Clock.UtcNow >= moment });

    /// <summary>Calls back after so much time, the machine's sleep included, whatever becomes of its clock.</summary>
    public void Schedule(Action call, TimeSpan wait)
    {
        var end = Clock.RealTime + wait.TotalSeconds;
        Add(new(this, call.Method.Name, call) { Comes = () => Clock.RealTime >= end - 1e-6 });
    }

    private void Add(Timer timer)
    {
        if (IsDestroyed) return;
        timers_.Add(timer);
        Stage.Timers.Add(timer);
    }

    public bool IsScheduled(string name) => timers_.Exists(t => t.Name == name);
    public void Cancel(string name) => timers_.RemoveAll(t => t.Name == name);
    public void CancelAll() => timers_.Clear();
    internal bool Holds(Timer timer) => !IsDestroyed && timers_.Contains(timer);
    internal void Drop(Timer timer) => timers_.Remove(timer);
}

internal sealed class Timer(Component owner, string name, Action call, double first = 0, float interval = 0)
{
    public Component Owner => owner;
    public string Name => name;
    public Action Call => call;
    public float Interval => interval;
    public double Due { get; set; } = first;
    /// <summary>Says whether the timer is due, when that doesn't depend on game time.</summary>
    public Func<bool>? Comes { private get; init; }
    public bool IsDue => Comes?.Invoke() ?? Due <= Clock.Time + 1e-6;
}

public interface IScenePart
{
    /// <summary>The object itself, or the one that a component belongs to.</summary>
    SceneObject Object { get; }
    bool IsDestroyed { get; }
}

public static class SceneParts
{
    /// <summary>False for null and for what has been destroyed.</summary>
    public static bool Exists([NotNullWhen(true)] this IScenePart? part) => part is { IsDestroyed: false };

    /// <summary>The part itself, or null when it has been destroyed.</summary>
    public static T? OrNull<T>(this T? part) where T : class, IScenePart => part is { IsDestroyed: false } ? part : null;
}
