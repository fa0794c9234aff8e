using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>
/// The running world: its scenes, and the order of work in a frame. A window drives it in the game;
/// tests and tools drive it themselves with <see cref="Advance"/>.
/// </summary>
public sealed partial class Stage : IDisposable
{
    /// <summary>How wide the canvas of an upright phone is; its height follows the window.</summary>
    public const float CanvasWidth = 1280;
    /// <summary>The least height of the canvas: wider windows keep it in their middle, higher ones make it higher.</summary>
    private const float LeastHeight = 2276;
    private const double TickLength = .02;
    /// <summary>How many fixed ticks one frame makes at most, however long it was.</summary>
    private const int MostTicks = 50;

    private static Stage? current_;
    private readonly ConcurrentQueue<Action> posted_ = new();
    private readonly List<IScenePart> doomed_ = [];
    private readonly SynchronizationContext? before_;
    private readonly SynchronizationContext main_;
    private readonly Action[] frame_;
    private double ticks_;
    private bool isStepping_;

    internal readonly ComponentList Components = new();
    internal readonly Routines Routines = new();
    internal readonly List<Timer> Timers = [];

    public Stage(float height = 2276, DateTime? start = null)
    {
        current_?.Dispose();
        current_ = this;
        Log.ForgetFailures();
        Clock.Reset(start);
        before_ = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(main_ = new MainThread(this));
        ScreenSize = new(CanvasWidth, height);
        ScreenRatio = height / CanvasWidth;
        Scenes = new Scenes();
        Layout = new Layout();
        Setup();
        frame_ = Order();
    }

    /// <summary>Set-up of the parts that live in their own files.</summary>
    partial void Setup();

    public static Stage Current => current_ ??= new Stage();

    public Scenes Scenes { get; }
    public Layout Layout { get; }
    public InputQueue Inputs { get; } = new();

    /// <summary>The size of the canvas, in its units.</summary>
    public Vector2 ScreenSize { get; private set; }
    /// <summary>What a wide window shows on either side of the canvas, in canvas units.</summary>
    public float SideWidth => Math.Max(0, (ScreenSize.Y / ScreenRatio - ScreenSize.X) / 2);
    internal Box ScreenBox => new(-ScreenSize.X / 2, -ScreenSize.Y / 2, ScreenSize.X, ScreenSize.Y);
    /// <summary>Whether a point of the world lies in the window.</summary>
    internal bool Shows(Vector2 place) => Math.Abs(place.X) <= ScreenSize.X / 2 + SideWidth && Math.Abs(place.Y) <= ScreenSize.Y / 2;

    /// <summary>Height over width of the window; the canvas may be more upright.</summary>
    public float ScreenRatio { get; private set; }

    /// <summary>Whether a room is so broad that things stand side by side in it, rather than one below the other.</summary>
    public static bool IsBroad(Vector2 room) => room.X > 1.2f * room.Y;

    /// <summary>Returns the width of the canvas for a <see cref="ScreenRatio"/>: broader screens can show more.</summary>
    public Func<float, float> WidthFor
    {
        get;
        set
        {
            field = value;
            if (pixels_.X > 0) Fit(pixels_);
        }
    } = _ => CanvasWidth;
    private Vector2 pixels_;

    /// <summary>Makes the canvas fit a window of that many pixels.</summary>
    public void Fit(Vector2 pixels)
    {
        pixels_ = pixels;
        var ratio = pixels.Y / pixels.X;
        var width = WidthFor(ratio);
        Resize(new(width, Math.Max(LeastHeight, width * ratio)), ratio);
    }

    public void Resize(Vector2 canvasUnits) => Resize(canvasUnits, canvasUnits.Y / canvasUnits.X);

    /// <summary>
    /// Tells that the window has another shape: at once, before any frame hears of its new size, and again at the end of the next two frames, for
    /// whoever follows the place of something that may still move.
    /// </summary>
    public News Reshaped { get; } = new();
    private int unsettled_;

    private void TellShape()
    {
        if (unsettled_ == 0) return;
        unsettled_--;
        Reshaped.Tell();
    }

    private void Resize(Vector2 canvasUnits, float ratio)
    {
        if ((ScreenSize, ScreenRatio) == (canvasUnits, ratio)) return;
        (ScreenSize, ScreenRatio, unsettled_) = (canvasUnits, ratio, 2);
        Reshaped.Tell();
        foreach (var root in Scenes.All.SelectMany(s => s.Roots_).ToArray()) root.Frame.ScreenResized();
        Redraw();
    }

    /// <summary>Whether something visible has changed since the last picture.</summary>
    public bool NeedsDraw { get; set; } = true;
    public void Redraw()
    {
        NeedsDraw = true;
        Follow();
    }

    /// <summary>Work for the main thread's next frame, from any thread.</summary>
    public void Post(Action work)
    {
        posted_.Enqueue(work);
        Posted?.Invoke();
    }

    /// <summary>Called on the thread that posts: wakes a window that rests.</summary>
    internal Action? Posted { get; set; }

    public void DestroyLater(IScenePart part) => doomed_.Add(part);

    /// <summary>Steps the world by that many seconds, in frames of at most 1/60 s.</summary>
    public void Advance(double seconds)
    {
        do
        {
            var frame = Math.Min(seconds, 1 / 60.0);
            seconds -= frame;
            Step(frame);
        }
        while (seconds > 1e-6);
    }

    /// <summary>Steps the world by one frame.</summary>
    public void Step(double seconds)
    {
        if (isStepping_)
        {
            Log.Exception(new InvalidOperationException("A frame can't step the stage: the next one begins when this one has ended"));
            return;
        }
        // A test framework puts its own context around ours, and then waits for what only a step would run.
        if (SynchronizationContext.Current != main_) SynchronizationContext.SetSynchronizationContext(main_);
        isStepping_ = true;
        Clock.Advance(seconds);
        foreach (var part in frame_) Log.Guard(part);
        isStepping_ = false;
    }

    /// <summary>
    /// All the work of a frame, in its order. A part that fails doesn't keep the others from theirs. Layout comes once more at the end: the room of
    /// what was destroyed is taken before anybody sees it empty.
    /// </summary>
    private Action[] Order() =>
    [
        RunPosted, Scenes.Step, Input, Components.Start, RunTicks, () => Components.Run(Hooks.Frame), RunTimers, () => Routines.Step(false),
        Motion, () => Components.Run(Hooks.AfterFrame), Layout.Rebuild, TellShape, () => Routines.Step(true), DestroyDoomed, Layout.Rebuild,
    ];

    private void RunPosted()
    {
        for (var i = posted_.Count; i > 0 && posted_.TryDequeue(out var work); i--) Log.Guard(work);
    }

    private void RunTicks()
    {
        for (ticks_ = Math.Min(ticks_ + Clock.Delta, MostTicks * TickLength); ticks_ >= TickLength; ticks_ -= TickLength) Components.Run(Hooks.FixedTick);
    }

    private void DestroyDoomed()
    {
        for (var i = 0; i < doomed_.Count; i++)
        {
            try
            {
                if (doomed_[i] is SceneObject o) o.DestroyNow();
                else ((Component)doomed_[i]).DestroyNow();
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        doomed_.Clear();
    }

    partial void Input();
    partial void Motion();

    private void RunTimers()
    {
        for (var i = 0; i < Timers.Count; i++)
        {
            var timer = Timers[i];
            if (!timer.IsDue || !timer.Owner.Holds(timer)) continue;
            // What a long pause has missed isn't made up for.
            if (timer.Interval > 0) timer.Due = (timer.Due + timer.Interval > Clock.Time ? timer.Due : Clock.Time) + timer.Interval;
            else timer.Owner.Drop(timer);
            Log.Guard(timer.Call);
        }
        Timers.RemoveAll(static t => !t.Owner.Holds(t));
    }

    private bool isPaused_, isBehind_;

    /// <summary>Whether the player has the game before them: it's neither minimised nor behind other windows, and nobody has left it to sleep.</summary>
    public bool IsInUse => !isPaused_ && !isBehind_ && !IsAlone;

    /// <summary>The application went to the background, or came back.</summary>
    public void Pause(bool paused)
    {
        isPaused_ = paused;
        Sound.Pause(paused);
        Components.Tell(c => c.OnPaused(paused));
    }

    /// <summary>After so many seconds of sleep, nobody is thought to sit before the machine when it wakes.</summary>
    private const double Nap = 60;

    /// <summary>Whether the machine has slept, and nobody has touched the game since: laptops wake by themselves, too.</summary>
    public bool IsAlone { get; private set; }

    /// <summary>Notes that the machine has slept: an absence like any other.</summary>
    public void WakeUp(double slept, bool isHidden = false)
    {
        Clock.Slept(slept);
        IsAlone |= slept > Nap;
        if (isHidden) return;
        Pause(true);
        Pause(false);
    }

    /// <summary>Notes that somebody is there.</summary>
    internal void Greet() => IsAlone = false;

    /// <summary>The player has turned to the window, or to another one.</summary>
    public void Focus(bool focused)
    {
        isBehind_ = !focused;
        Components.Tell(c => c.OnFocused(focused));
    }

    public void Quit() => Components.Tell(c => c.OnQuit());

    public void Dispose()
    {
        if (current_ != this) return;
        try
        {
            foreach (var scene in Scenes.All.ToArray())
                foreach (var root in scene.Roots_.ToArray()) root.DestroyNow();
            renderer_?.Dispose();
            Sound.Dispose();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(before_);
            current_ = null;
        }
    }

    private sealed class MainThread(Stage stage) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback call, object? state) => stage.Post(() => call(state));
        public override void Send(SendOrPostCallback call, object? state) => call(state);
        public override SynchronizationContext CreateCopy() => this;
    }
}

/// <summary>The running components, by the hooks they use, so that a frame touches only those.</summary>
internal sealed class ComponentList
{
    private readonly List<Component> frame_ = [], afterFrame_ = [], ticks_ = [], application_ = [], fresh_ = [], pass_ = [];

    public void Changed(Component component)
    {
        if (component.running_ && !component.started_) fresh_.Add(component);
        Keep(frame_, Hooks.Frame, component);
        Keep(afterFrame_, Hooks.AfterFrame, component);
        Keep(ticks_, Hooks.FixedTick, component);
        Keep(application_, Hooks.Application, component);
    }

    private static void Keep(List<Component> list, Hooks hook, Component component)
    {
        if ((component.Uses & hook) == 0) return;
        if (component.running_) list.Add(component);
        else list.Remove(component);
    }

    /// <summary>Starts components. What appears meanwhile is started too, before anyone's frame.</summary>
    public void Start()
    {
        for (var i = 0; i < fresh_.Count; i++) fresh_[i].StartOnce();
        fresh_.Clear();
    }

    public void Run(Hooks hook)
    {
        var list = hook switch { Hooks.Frame => frame_, Hooks.AfterFrame => afterFrame_, _ => ticks_ };
        if (list.Count == 0) return;
        var first = pass_.Count;
        pass_.AddRange(list);
        for (var i = first; i < pass_.Count; i++)
        {
            var component = pass_[i];
            if (!component.running_ || !component.started_) continue;
            try
            {
                if (hook == Hooks.Frame) component.OnFrame();
                else if (hook == Hooks.AfterFrame) component.OnAfterFrame();
                else component.OnFixedTick();
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        pass_.RemoveRange(first, pass_.Count - first);
    }

    public void Tell(Action<Component> hook)
    {
        foreach (var component in application_.ToArray()) Log.Guard(() => hook(component));
    }
}
