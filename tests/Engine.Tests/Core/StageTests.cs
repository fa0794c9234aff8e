/*
 * Tests the life of scene objects and components by driving a Stage by hand: hooks, routines,
 * timers, scenes, copies and frame geometry. Step runs one frame of the given length, while
 * Advance spreads its time over several, so a test picks the one that makes its count or order
 * plain. Noisy writes its hooks into the static log_ under the name of its object, and tests
 * compare that list with an expected order. Acting runs a delegate inside a hook instead, for
 * tests that change the tree while hooks are running. Loading a scene and Destroy wait for the
 * next frame, which is why assertions stand on both sides of a Step.
 */
using System.Collections;
using System.Numerics;

namespace Engine.Tests;

public sealed class StageTests : IDisposable
{
    /// <summary>
    /// Static because AddComponent&lt;T&gt;() makes the components and can't hand them the test's
    /// instance. The test class is created anew for each test, so its constructor empties what the
    /// one before left here.
    /// </summary>
    private static readonly List<string> log_ = [];
    private readonly Stage stage_ = new();

    public StageTests() => log_.Clear();
    public void Dispose() => stage_.Dispose();

    private class Noisy : Component
    {
        public SceneObject? Friend;
        public List<Noisy> Friends = [];
        public int Number;
        /// <summary>
        /// Made by the initializer for each component, so a copy that took over the reference would
        /// show a name changed in its source.
        /// </summary>
        public readonly SceneObject Mesh = SceneObject.Detached("");
        public event Action? Happened;
        private void Say(string what) => log_.Add($"{Object.Name}.{what}");
        protected override void OnCreated() => Say("created");
        protected override void OnEnabled() => Say("enabled");
        protected override void OnStarted() => Say("started");
        /// <summary>
        /// Frames are logged for Number 1 alone, which keeps them out of the exact lists other
        /// tests compare.
        /// </summary>
        protected override void OnFrame() { if (Number == 1) Say("frame"); }
        protected override void OnDisabled() => Say("disabled");
        protected override void OnDestroyed() => Say("destroyed");
        public void Raise() => Happened?.Invoke();
    }

    /// <summary>
    /// The parent is detached, so adding components runs no hooks yet. They begin when the tree
    /// comes into a scene, through a Builder or MoveTo.
    /// </summary>
    private static (SceneObject, SceneObject) Family()
    {
        var parent = SceneObject.Detached("p");
        parent.AddComponent<Noisy>();
        var child = new SceneObject("c", parent);
        child.AddComponent<Noisy>();
        return (parent, child);
    }

    /// <summary>
    /// Being hidden goes from parent to child, being destroyed from child to parent. SceneLoaded is
    /// told between the enabling and the starting of what the scene brought along.
    /// </summary>
    [Fact]
    public void Hooks_run_in_their_fixed_order()
    {
        var (parent, child) = Family();
        // Hidden before it comes into the scene, the child gets no hooks in the first Step. Its
        // created, enabled and started follow once it is shown.
        child.SetActive(false);
        stage_.Scenes.Builder = _ => [parent];
        stage_.Scenes.SceneLoaded.Add(s => log_.Add("loaded " + s.Name));
        var load = stage_.Scenes.LoadAsync("s");
        Assert.False(load.IsDone);
        stage_.Step(.01);
        child.SetActive(true);
        stage_.Step(.01);
        // Destroy leaves the object in being until the next frame, so it still exists on the next
        // line. The Step after that takes the child along with it.
        parent.Destroy();
        Assert.True(parent.Exists());
        stage_.Step(.01);
        Assert.False(child.Exists());
        Assert.Equal(["p.created", "p.enabled", "loaded s", "p.started", "c.created", "c.enabled", "c.started",
            "p.disabled", "c.disabled", "c.destroyed", "p.destroyed"], log_);
    }

    /// <summary>
    /// Two failures are expected, one from OnCreated and one from OnFrame: a component whose
    /// creation threw still gets its frames, and the Noisy behind it gets its own in the same Step.
    /// </summary>
    [Fact]
    public void A_throwing_hook_ends_only_itself()
    {
        var seen = new List<Exception>();
        void Note(Exception e) => seen.Add(e);
        Log.Failure += Note;
        var o = new SceneObject("o");
        o.AddComponent<Thrower>();
        o.AddComponent<Noisy>().Number = 1;
        stage_.Step(.01);
        // The event belongs to the type and outlives the test, so the handler comes off before the
        // assertions, where a failing one would leave it attached. Removing works because two
        // delegates made from the same local function compare equal.
        Log.Failure -= Note;
        Assert.Equal(2, seen.Count);
        Assert.Contains("o.frame", log_);
    }

    private class Thrower : Component
    {
        protected override void OnCreated() => throw new InvalidOperationException("created");
        protected override void OnFrame() => throw new InvalidOperationException("frame");
    }

    /// <summary>
    /// StartRoutine runs the routine up to its first yield at once, so "first" is there before any
    /// frame. A yielded enumerator or task holds the outer routine until it has ended.
    /// </summary>
    [Fact]
    public void Routines_wait_nest_and_end_with_their_owner()
    {
        var host = new SceneObject("h").AddComponent<Noisy>();
        // Drops what the host logged when it was made, so the lists below begin with the routine.
        log_.Clear();
        IEnumerator Inner() { log_.Add("inner"); yield return Wait.Seconds(.5f); log_.Add("half"); }
        IEnumerator Outer()
        {
            log_.Add("first");
            yield return null;
            yield return Inner();
            yield return Task.CompletedTask;
            log_.Add("last");
            yield return Wait.Until(() => false);
        }
        var routine = host.StartRoutine(Outer());
        Assert.Equal(["first"], log_);
        stage_.Advance(.3);
        Assert.Equal(["first", "h.started", "inner"], log_);
        // .6 seconds have now passed, more than the .5 Inner waits for. Outer then goes on through
        // the finished task to "last" and stays at a condition that is never true, so nothing but
        // hiding the owner can end it.
        stage_.Advance(.3);
        Assert.Equal("last", log_[^1]);
        Assert.False(routine.IsDone);
        host.Object.SetActive(false);
        Assert.True(routine.IsDone);
    }

    /// <summary>
    /// A repeating call comes at most once in a frame and missed turns are dropped. One frame of
    /// eight hours counts 1 rather than 28800; the 3.01 seconds in short frames then add 3, which
    /// makes 4.
    /// </summary>
    [Fact]
    public void A_call_that_repeats_comes_once_after_a_night()
    {
        var (host, count) = (new SceneObject("host").AddComponent<Noisy>(), 0);
        host.Schedule(() => count++, 1, 1);
        stage_.Step(8 * 3600);
        Assert.Equal(1, count);
        stage_.Advance(3.01);
        Assert.Equal(4, count);
    }

    /// <summary>
    /// Calls set for a point in time or a TimeSpan follow real time, sleep included. Before the
    /// slowdown 1 + 590 + 1 = 592 seconds are gone, too few for 600. The next 20 make 612, though
    /// at a scale of .1 the game itself moves on by just 2, which would give 594.
    /// </summary>
    [Fact]
    public void A_moment_comes_while_the_machine_sleeps_and_however_slowly_the_game_runs()
    {
        var (host, count) = (new SceneObject("host").AddComponent<Noisy>(), 0);
        void Count() => count++;
        host.Schedule(Count, Clock.UtcNow.AddSeconds(600));
        host.Schedule(Count, TimeSpan.FromSeconds(600));
        stage_.Advance(1);
        stage_.WakeUp(590);
        stage_.Advance(1);
        Assert.Equal(0, count);
        Clock.Scale = .1f;
        stage_.Advance(20);
        Assert.Equal(2, count);
    }

    /// <summary>
    /// The first call is due at .5 and then one each .1, so .49 seconds bring none and .64 bring
    /// those of .5 and .6. The third cancels its own timer from within.
    /// </summary>
    [Fact]
    public void Timers_repeat_until_cancelled()
    {
        var host = new SceneObject("h").AddComponent<Noisy>();
        var count = 0;
        host.Schedule("tick", () => { if (++count == 3) host.Cancel("tick"); }, .5f, .1f);
        stage_.Advance(.49);
        Assert.Equal(0, count);
        stage_.Advance(.15);
        Assert.Equal(2, count);
        Assert.True(host.IsScheduled("tick"));
        stage_.Advance(5);
        Assert.Equal(3, count);

        void Count() => count++;
        host.Schedule("again", Count, 1, 1);
        // Cancelling must take the first timer away entirely. At 2.5 seconds the remaining one has
        // come at 1 and 2, so 3 becomes 5; two timers under one name would make it 7.
        host.Cancel("again");
        host.Schedule("again", Count, 1, 1);
        stage_.Advance(2.5);
        Assert.Equal(5, count);
    }

    /// <summary>
    /// The answer is set on another thread, but what follows the await must run on the stage's
    /// thread, within Step. Join makes sure that SetResult has returned, so a continuation run
    /// directly on the other thread would already have changed the 0.
    /// </summary>
    [Fact]
    public void Awaits_resume_in_the_next_frame()
    {
        var thread = 0;
        var answer = new TaskCompletionSource();
        async Task Work() { await answer.Task; thread = Environment.CurrentManagedThreadId; }
        var work = Work();
        var other = new Thread(answer.SetResult);
        other.Start();
        other.Join();
        Assert.Equal(0, thread);
        stage_.Step(.01);
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
        Assert.True(work.IsCompletedSuccessfully);
    }

    /// <summary>
    /// A copy is made from what the view was read from, not from the present state: the number is 2
    /// again although the source has 5, and cleared lists and added listeners aren't taken over. An
    /// object built in code has no such source, so its Copy throws.
    /// </summary>
    [Fact]
    public void Copies_share_nothing_with_what_they_were_copied_from()
    {
        var parent = Views.Read("<object component='Noisy' number='2'><object id='Friend'/><object id='Friends' component='Noisy'/></object>");
        parent.MoveTo(stage_.Scenes.Active);
        var noisy = parent.GetComponent<Noisy>()!;
        (noisy.Number, noisy.Mesh.Name) = (5, "changed");
        noisy.Friends.Clear();
        noisy.Happened += () => log_.Add("heard");
        var copy = parent.Copy().GetComponent<Noisy>()!;
        Assert.Equal((2, ""), (copy.Number, copy.Mesh.Name));
        // References by id must lead to the children of the copy and not to those of the source.
        Assert.Same(copy.Object.Children[0], copy.Friend);
        Assert.Same(copy.Object.Children[1].GetComponent<Noisy>(), copy.Friends.Single());
        copy.Raise();
        Assert.DoesNotContain("heard", log_);
        Assert.Throws<InvalidOperationException>(() => new SceneObject("code").Copy());
    }

    /// <summary>
    /// The child spans the parent's width along its top edge: 200 * 1 - 20 = 180 wide, 200 * 0 + 30
    /// = 30 high if the anchors are as far apart as here. Its pivot sits at the top middle, 50
    /// above the parent's centre, hence (50, 70).
    /// </summary>
    [Fact]
    public void Frames_follow_anchors_and_keep_their_place()
    {
        var parent = new SceneObject("p");
        parent.Frame.Size = new(200, 100);
        parent.Frame.AnchoredPosition = new(50, 20);
        var child = new SceneObject("c", parent);
        child.Frame.AnchorMin = new(0, 1);
        child.Frame.AnchorMax = new(1, 1);
        child.Frame.Pivot = new(.5f, 1);
        child.Frame.SizeDelta = new(-20, 30);
        Assert.Equal(new Vector2(180, 30), child.Frame.Size);
        Assert.Equal(new Vector2(50, 70), child.Frame.Position);
        parent.Frame.Size = new(400, 200);
        Assert.Equal(new Vector2(380, 30), child.Frame.Size);
        parent.Frame.Rotation = 90;
        parent.Frame.Scale = new(2);
        var place = child.Frame.Position;
        // The top edge is now 100 above the centre; doubled that is 200, and a quarter turn
        // counterclockwise points it to the left, hence (50 - 200, 20). Taking the child out of
        // its parent must keep this place, the turn and the scale.
        Assert.True(Vector2.Distance(new(50 - 200, 20), place) < .01);
        child.SetParent(null);
        Assert.True(Vector2.Distance(place, child.Frame.Position) < .01);
        Assert.Equal((90, 2), (MathF.Round(child.Frame.Rotation), MathF.Round(child.Frame.Scale.X)));
        Assert.True(child.Frame.Contains(place));
    }

    /// <summary>
    /// The counter names the objects in the order they are built: o1 for the first "a", o2 for the
    /// second, o3 for "b". That o2 is left proves that o1's scene went. An unknown name gives null
    /// instead of an operation to wait for.
    /// </summary>
    [Fact]
    public void Of_two_scenes_with_one_name_the_older_is_unloaded()
    {
        var number = 0;
        stage_.Scenes.Builder = _ => [SceneObject.Detached("o" + ++number)];
        stage_.Scenes.LoadAsync("a");
        stage_.Step(.01);
        stage_.Scenes.LoadAsync("a");
        stage_.Scenes.LoadAsync("b");
        stage_.Step(.01);
        Assert.NotNull(stage_.Scenes.UnloadAsync("a"));
        stage_.Step(.01);
        Assert.Equal("o2", stage_.Scenes.Find("a")!.Roots.Single().Name);
        Assert.Null(stage_.Scenes.UnloadAsync("c"));
    }

    /// <summary>
    /// The finally block of a suspended iterator runs when the iterator is disposed, so "closed"
    /// shows that the outer routine was ended properly and not just forgotten.
    /// </summary>
    [Fact]
    public void Routines_tidy_up_when_they_hide_their_owner_or_fail()
    {
        IEnumerator Outer(IEnumerator inner)
        {
            try { yield return inner; }
            finally { log_.Add("closed"); }
        }
        static IEnumerator Unreached(IEnumerator inner)
        {
            yield return inner;
            log_.Add("went on");
        }
        IEnumerator Hides(SceneObject item)
        {
            item.SetActive(false);
            yield return null;
        }
        static IEnumerator Fails()
        {
            yield return null;
            throw new InvalidOperationException("on purpose");
        }
        var host = new SceneObject("h").AddComponent<Noisy>();
        log_.Clear();
        static IEnumerator WaitsForFailure() { yield return Task.FromException(new InvalidOperationException("on purpose")); }
        host.StartRoutine(Outer(Fails()));
        stage_.Advance(.1);
        Assert.Single(log_, "closed");
        var waiting = host.StartRoutine(Outer(Unreached(WaitsForFailure())));
        stage_.Advance(.1);
        Assert.True(waiting.IsDone);
        Assert.DoesNotContain("went on", log_);
        // Two routines have logged "closed" by now. Taking one away leaves one, and the routine
        // below must add exactly one more. It hides its own host while it is running, still within
        // StartRoutine, so no frame is needed.
        log_.Remove("closed");
        host.StartRoutine(Outer(Hides(host.Object)));
        Assert.Equal(2, log_.Count(l => l == "closed"));
    }

    /// <summary>
    /// SurviveSceneChanges would otherwise bring the object into the permanent scene, so it must do
    /// nothing for one that is already destroyed.
    /// </summary>
    [Fact]
    public void What_is_destroyed_comes_into_no_scene_again()
    {
        var item = new SceneObject("gone");
        item.DestroyNow();
        item.SurviveSceneChanges();
        Assert.Empty(stage_.Scenes.Permanent.Roots);
    }

    private class Acting : Component
    {
        public Action? WhenDisabled, WhenDestroyed, WhenResized;
        protected override void OnDisabled() => WhenDisabled?.Invoke();
        protected override void OnDestroyed() => WhenDestroyed?.Invoke();
        protected override void OnRectChanged() => WhenResized?.Invoke();
    }

    /// <summary>
    /// The parent's hook reads the size of its child, so the new sizes must be in place throughout
    /// the tree before anyone is told.
    /// </summary>
    [Fact]
    public void Whoever_hears_of_another_size_sees_all_in_it()
    {
        var parent = new SceneObject("parent");
        parent.MoveTo(stage_.Scenes.Active);
        var child = new SceneObject("child", parent);
        // The parent comes first, and the anchors are assigned before the size. Each Size is thus
        // turned into a difference of zero to what surrounds it, and both parts follow later
        // changes exactly.
        foreach (var part in new[] { parent, child })
            (part.Frame.AnchorMin, part.Frame.AnchorMax, part.Frame.Size) = (Vector2.Zero, Vector2.One, stage_.ScreenSize);
        var seen = default(Vector2);
        parent.AddComponent<Acting>().WhenResized = () => seen = child.Frame.Size;
        Assert.Equal(stage_.ScreenSize, child.Frame.Size);
        stage_.Resize(new(1900, 1100));
        Assert.Equal((new Vector2(1900, 1100), new Vector2(1900, 1100)), (seen, child.Frame.Size));
        parent.Frame.Size = new(800, 600);
        Assert.Equal(new Vector2(800, 600), seen);
    }

    [Fact]
    public void Hooks_may_show_move_and_destroy_objects_of_their_own_tree()
    {
        var (parent, child) = Family();
        parent.MoveTo(stage_.Scenes.Active);
        var first = new SceneObject("first", parent).AddComponent<Acting>();
        first.Object.MoveToBack();

        // Moved away while its parent is being hidden, the child goes on.
        first.WhenDisabled = () => child.SetParent(null);
        parent.SetActive(false);
        Assert.True(child.IsActive && child.GetComponent<Noisy>()!.IsRunning);

        // Shown again from within, all of it is.
        parent.SetActive(true);
        child.SetParent(parent);
        // Added before last, this component shows the parent again while the hiding is still under
        // way. The rest of the hiding must then be given up, or last and the child would stay
        // switched off.
        parent.AddComponent<Acting>().WhenDisabled = () => parent.SetActive(true);
        var last = parent.AddComponent<Acting>();
        parent.SetActive(false);
        Assert.True(parent.IsActive && last.IsRunning && child.GetComponent<Noisy>()!.IsRunning);

        // Gone while sizes are handed on, it keeps nobody from the others.
        (first.Frame.AnchorMin, first.Frame.AnchorMax) = (Vector2.Zero, Vector2.One);
        (first.WhenDisabled, first.WhenResized) = (null, first.Object.DestroyNow);
        // The hook that moved the child away has been cleared, since destroying first would run it
        // too and leave the parent without the child expected below.
        parent.Frame.Size = new(300, 200);
        Assert.Equal([child], parent.Children);
    }

    /// <summary>
    /// Loading and unloading are both asked for before any frame has run. The hook makes "late"
    /// while its scene is going, and as that scene has been made the active one, the new object
    /// lands in it and must go too.
    /// </summary>
    [Fact]
    public void A_scene_unloaded_while_it_loads_goes_with_all_that_its_hooks_make()
    {
        Acting? late = null;
        stage_.Scenes.Builder = _ =>
        {
            var item = SceneObject.Detached("o");
            item.AddComponent<Acting>().WhenDestroyed = () => late = new SceneObject("late").AddComponent<Acting>();
            return [item];
        };
        stage_.Scenes.SceneLoaded.Add(s => stage_.Scenes.Active = s);
        var load = stage_.Scenes.LoadAsync("a");
        var unload = stage_.Scenes.UnloadAsync(load.Scene);
        stage_.Advance(.1);
        Assert.True(load.IsDone && unload.IsDone);
        Assert.Empty(stage_.Scenes.Loaded);
        Assert.False(late.Exists());
    }
}
