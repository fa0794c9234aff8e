using System.Numerics;

namespace Engine;

/// <summary>Leads an animator from one state to another: by a trigger, while a flag is set ("open") or not ("!open"), or at the clip's end (empty).</summary>
/// <param name="From">Empty for every state.</param>
public sealed record Change(string From, string To, string When = "");

/// <summary>
/// Plays clips on its object, one at a time; the present clip's name is its state. When the object is shown again, it begins with the first clip.
/// </summary>
public sealed class Animator : Component
{
    private readonly Dictionary<string, ClipPose> poses_ = [];
    private readonly Dictionary<(SceneObject, Track.Property), Vector4> rest_ = [];
    private readonly HashSet<string> triggers_ = [];
    private readonly HashSet<string> flags_ = [];
    private Clip? current_;
    private bool asked_, ended_;

    public List<Clip> Clips { get; private set; } = [];
    public List<Change> Changes { get; private set; } = [];
    public float Speed { get; set; } = 1;
    public bool RealTime { get; set; }
    /// <summary>Whether the animator only decorates; clips that loop always do.</summary>
    public bool IsDecoration { get; set; }

    /// <summary>The name of the clip that is playing or, after its end, has played last.</summary>
    public string State => current_?.Name ?? "";
    /// <summary>How often the clip has run: .5 is half-way, 2.5 half-way through the third time.</summary>
    public float Time { get; private set; }
    /// <summary>Seconds of the present clip; 1 when there is none.</summary>
    public float Length => (current_ ?? Clips.FirstOrDefault())?.Length ?? 1;
    public bool IsPlaying => IsRunning && current_ != null && !ended_;
    public static bool AnyPlaying => Stage.Current.Animators.Exists(static a => a.IsPlaying);

    /// <summary>The clip came to one of its events.</summary>
    public event Action<string>? Happened;
    /// <summary>A clip that doesn't loop came to its end.</summary>
    public event Action<string>? Finished;

    public bool Has(string state) => Clips.Exists(c => c.Name == state);

    /// <summary>Shows a state at once, from that part of its time on. An unknown one changes nothing.</summary>
    public bool Play(string state, float from = 0)
    {
        if (Clips.Find(c => c.Name == state) is not { } clip) return false;
        (current_, Time, ended_, asked_) = (clip, from, false, true);
        if (IsRunning) Pose(clip).Show(Place(clip));
        return true;
    }

    public void SetTrigger(string name) => triggers_.Add(name);
    public void ResetTrigger(string name) => triggers_.Remove(name);
    public bool GetFlag(string name) => flags_.Contains(name);

    public void SetFlag(string name, bool value)
    {
        if (value) flags_.Add(name);
        else flags_.Remove(name);
    }

    /// <summary>Puts everything that the animator has moved back in its place, and begins anew.</summary>
    public void Rebind()
    {
        foreach (var ((item, property), value) in rest_)
            if (!item.IsDestroyed) property.Write(item, value);
        triggers_.Clear();
        flags_.Clear();
        poses_.Clear();
        rest_.Clear();
        if (Clips.Count > 0) Play(Clips[0].Name);
    }

    protected internal override void OnEnabled()
    {
        Stage.Animators.Add(this);
        if (!asked_ && Clips.Count > 0) Play(Clips[0].Name);
        else if (current_ != null) Pose(current_).Show(Place(current_));
    }

    protected internal override void OnDisabled()
    {
        Stage.Animators.Remove(this);
        asked_ = false;
    }

    private ClipPose Pose(Clip clip)
    {
        if (poses_.TryGetValue(clip.Name, out var pose)) return pose;
        pose = poses_[clip.Name] = new(clip, Object);
        foreach (var (item, property, value) in pose.Read()) rest_.TryAdd((item, property), value);
        return pose;
    }

    private float Place(Clip clip) => (clip.Loop ? Time % 1 : Math.Min(Time, 1)) * clip.Length;

    internal void Step()
    {
        if (current_ is not { } clip) return;
        try
        {
            if (!ended_) Run(clip);
            if (current_ == clip) Follow(clip);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            current_ = null;
        }
    }

    private void Run(Clip clip)
    {
        var before = Time;
        var pace = clip.Loop ? Speed * Stage.PaceOf(Pose(clip).MovesLarge(Stage)) : Speed;
        Time += (RealTime ? Clock.RealDelta : Clock.Delta) * pace / clip.Length;
        if (clip.Loop || IsDecoration)
            using (Stage.Decorate()) Pose(clip).Show(Place(clip));
        else Pose(clip).Show(Place(clip));
        foreach (var (at, name) in clip.Events)
        {
            var when = at / clip.Length;
            var passed = clip.Loop ? MathF.Floor(Time - when) > MathF.Floor(before - when) : before <= when && when < Time || when >= 1 && Time >= 1;
            if (passed) Log.Tell(Happened, name);
            if (current_ != clip) return;
        }
        if (clip.Loop || Time < 1) return;
        ended_ = true;
        Log.Tell(Finished, clip.Name);
    }

    private void Follow(Clip clip)
    {
        foreach (var change in Changes)
        {
            if (change.From.Length > 0 && change.From != clip.Name || !Applies(change)) continue;
            triggers_.Remove(change.When);
            Play(change.To);
            return;
        }
    }

    private bool Applies(Change change) => change.When.Length == 0 ? ended_ && change.To != State
        : change.When[0] == '!' ? !flags_.Contains(change.When[1..]) && change.To != State
        : triggers_.Contains(change.When) || flags_.Contains(change.When) && change.To != State;
}
