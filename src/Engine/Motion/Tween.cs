using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A motion over time. It starts by itself, reads its start value when its delay is over, and ends when it has played, is killed, or its target is
/// destroyed. Hiding the target doesn't stop it.
/// </summary>
public abstract partial class Tween : IWaitable
{
    /// <summary>A frame of this many seconds or more was a pause: an endless motion makes up for it even while decoration rests.</summary>
    private const double LongestFrame = 1;

    private readonly long born_ = Clock.Frame;
    private double time_;
    private float delay_;
    private int loops_ = 1, cycle_;
    private bool yoyo_, begun_, atEnd_, realTime_, driven_, completes_;
    private Ease? ease_;
    private object? target_, id_;
    private IScenePart? owner_, tiedTo_;
    private Action? started_, updated_, completed_, killed_;
    private TaskCompletionSource? ended_;

    protected Tween() => Stage.Current.Tweens.Add(this);

    /// <summary>Seconds of one run, without the delay.</summary>
    public float Length { get; protected set; }
    /// <summary>Whether the motion is over for good: it has played to its end or was killed.</summary>
    public bool IsDone { get; private set; }
    public bool IsEndless => loops_ < 0;
    internal bool CompletesWhenStopped { get; private set; }
    internal float FullLength => delay_ + Length * loops_;
    protected virtual Ease NaturalEase => Engine.Ease.Default;

    public Tween Delay(float seconds) { delay_ = seconds; return this; }
    public Tween Ease(Ease ease) { ease_ = ease; return this; }
    public Tween Ease(Func<float, float> curve) => Ease(new Ease(curve));
    /// <summary>Runs that often, each time from the start; -1 is for ever.</summary>
    public Tween Loop(int times = -1) { (loops_, yoyo_) = (times, false); return this; }
    /// <summary>Runs that often, there and back in turn (two are one way there and one back); -1 is for ever.</summary>
    public Tween Yoyo(int times = -1) { (loops_, yoyo_) = (times, true); return this; }
    /// <summary>Runs in real time: <see cref="Clock.Scale"/> neither slows it nor speeds it up.</summary>
    public Tween RealTime(bool real = true) { realTime_ = real; return this; }
    /// <summary>Gives the motion a name to find it by; any number of motions can share one.</summary>
    public Tween Id(object id) { id_ = id; return this; }
    public Tween Target(object target) { target_ = target; owner_ = PartOf(target); return this; }
    /// <summary>Ends, without completing, when that part is destroyed.</summary>
    public Tween TiedTo(IScenePart part) { tiedTo_ = part; return this; }
    /// <summary>Has <see cref="Tweens.StopAll"/> put this motion at its end, and run its completion callback.</summary>
    public Tween CompleteWhenStopped() { CompletesWhenStopped = true; return this; }

    /// <summary>Calls back when the delay is over.</summary>
    public Tween OnStart(Action call) { started_ += call; return this; }
    public Tween OnUpdate(Action call) { updated_ += call; return this; }
    /// <summary>Calls back when the motion has reached its end, played or completed.</summary>
    public Tween OnComplete(Action call) { completed_ += call; return this; }
    /// <summary>Calls back when the motion is over, whichever way; after completion.</summary>
    public Tween OnKill(Action call) { killed_ += call; return this; }

    /// <param name="complete">Whether the motion is put at its end first. An endless motion has no end.</param>
    public void Kill(bool complete = false)
    {
        // Its own listeners may ask for the same.
        if (IsDone || complete && completes_) return;
        completes_ = complete;
        if (complete && !IsEndless) Guard(FullLength);
        End();
    }

    public TaskAwaiter GetAwaiter()
    {
        if (IsDone) return Task.CompletedTask.GetAwaiter();
        return (ended_ ??= new()).Task.GetAwaiter();
    }

    internal bool IsRunning => !IsDone && !driven_;

    internal bool Matches(object key) => ReferenceEquals(target_, key) || key.Equals(id_)
        || key is SceneObject && (ReferenceEquals(owner_, key) || owner_ is Component part && part.Object == key);

    /// <summary>Takes the tween out of the running ones: a sequence plays it.</summary>
    internal void Drive()
    {
        if (IsEndless) throw new InvalidOperationException("An endless motion can't be part of a sequence");
        if (driven_ || begun_) throw new InvalidOperationException("This motion runs already");
        driven_ = true;
    }

    internal bool IsDriven => driven_;

    internal void Advance()
    {
        if (driven_) return;
        if (owner_ is { IsDestroyed: true } || tiedTo_ is { IsDestroyed: true }) { End(); return; }
        if (!IsRunning) return;
        // Made in this very frame, it hasn't lived through any of its time.
        var delta = born_ == Clock.Frame ? 0 : realTime_ ? Clock.RealDelta : Clock.Delta;
        if (IsEndless)
            // It comes to rest with all decoration; a pause is made up for at once.
            using (Stage.Current.Decorate()) Guard(time_ + (delta < LongestFrame ? delta * Stage.Current.PaceOf(large: false) : delta));
        else Guard(time_ + delta);
        if (atEnd_) End();
    }

    private void Guard(double time)
    {
        try { Seek(time); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            End();
        }
    }

    /// <summary>Shows the state at that time from the start, the delay included.</summary>
    internal void Seek(double time)
    {
        if (IsDone || owner_ is { IsDestroyed: true }) return;
        time_ = time;
        if (!begun_)
        {
            if (time < delay_ - 1e-6) return;
            begun_ = true;
            Begin();
            Log.Tell(started_);
        }
        var local = Math.Max(0, time - delay_);
        var over = !IsEndless && local >= Length * loops_ - 1e-5;
        var cycle = over ? Math.Max(0, loops_ - 1) : Length > 0 ? (int)(local / Length) : 0;
        // After a long pause nobody misses the rounds in between; there and back are a pair.
        if (IsEndless && cycle - cycle_ > 2) cycle_ += (cycle - cycle_ - 1) & ~1;
        for (; cycle_ < cycle; cycle_++) Turn(yoyo_, cycle_ % 2 == 1);
        cycle_ = cycle;
        var part = over || Length <= 0 ? 1 : (float)(local - cycle * (double)Length) / Length;
        if (yoyo_ && cycle % 2 == 1) part = 1 - part;
        Show((ease_ ?? NaturalEase).At(part));
        Log.Tell(updated_);
        // A listener may have sent it elsewhere.
        if (atEnd_ == over || time_ != time) return;
        atEnd_ = over;
        if (over) Log.Tell(completed_);
    }

    internal void Reset()
    {
        (time_, cycle_, atEnd_) = (0, 0, false);
        if (begun_) Back();
    }

    internal bool IsAtEnd => atEnd_;

    /// <summary>Ends the motion without completing it.</summary>
    internal virtual void End()
    {
        if (IsDone) return;
        IsDone = true;
        Log.Tell(killed_);
        ended_?.TrySetResult();
    }

    /// <summary>Reads the start values.</summary>
    protected abstract void Begin();
    /// <summary>Shows the state after that part of the way.</summary>
    protected abstract void Show(float way);
    /// <summary>Told when one run is over and the next begins.</summary>
    protected virtual void Turn(bool yoyo, bool backwards) { }
    protected virtual void Back() => Show((ease_ ?? NaturalEase).At(0));

    private static IScenePart? PartOf(object target) => target as IScenePart ?? (target as Frame)?.Object;
}
