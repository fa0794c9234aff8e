/*
 * Checks motions, delayed calls and sequences by moving a single object and reading where it is
 * after a given time. The stage drives the clock: Advance lets a stretch of time pass, Step makes
 * one step of the given length. Callbacks write words into a shared log, which shows what ran, how
 * often and in which order. Tests that compare places midway use a linear ease, so that the
 * expected numbers can be worked out in the head.
 */
using System.Collections;
using System.Numerics;

namespace Engine.Tests;

public sealed class TweenTests : IDisposable
{
    private readonly Stage stage_ = new();
    private readonly List<string> log_ = [];
    private readonly Frame frame_ = new SceneObject("o").Frame;
    /// <summary>
    /// Rounded to two places, so that small errors of adding up steps don't spoil exact
    /// comparisons.
    /// </summary>
    private float X => MathF.Round(frame_.AnchoredPosition.X, 2);

    public void Dispose() => stage_.Dispose();

    [Fact]
    public void Two_legs_on_one_object_read_their_start_when_their_delay_is_over()
    {
        frame_.MoveAnchoredX(100, 1).Ease(Ease.Linear);
        frame_.MoveAnchoredX(0, 1).Delay(1).Ease(Ease.Linear);
        stage_.Advance(.5);
        Assert.Equal(50, X);
        stage_.Advance(.5);
        Assert.Equal(100, X);
        stage_.Advance(.25);
        // The second leg starts at 1 s from the 100 reached by then, and is a quarter of the way
        // to 0. Had it read its start when it was made, it would have run from 0 to 0.
        Assert.Equal(75, X);
        stage_.Advance(1);
        Assert.Equal((0, 0), (X, Tweens.Running));
    }

    [Theory]
    [InlineData("played", "complete kill")]
    [InlineData("killed", "kill")]
    [InlineData("killed by object", "kill")]
    [InlineData("killed by id", "complete kill")]
    [InlineData("stopped", "kill")]
    [InlineData("destroyed", "kill")]
    public void Completion_and_the_end_are_told_apart(string how, string told)
    {
        // Completion is told only when the motion reaches its end or is killed with completion
        // asked for; the end is told in each case, after it. The last Advance would bring to light
        // a callback that comes twice.
        var tween = frame_.MoveAnchoredX(100, 1).Id("leg").OnComplete(() => log_.Add("complete")).OnKill(() => log_.Add("kill"));
        stage_.Advance(how == "played" ? 1 : .5);
        if (how == "killed") tween.Kill();
        if (how == "killed by object") Tweens.Kill(frame_.Object);
        if (how == "killed by id") Tweens.Kill("leg", true);
        if (how == "stopped") Tweens.StopAll();
        if (how == "destroyed") frame_.Object.DestroyNow();
        stage_.Advance(1);
        Assert.Equal(told, string.Join(' ', log_));
        Assert.True(tween.IsDone);
    }

    [Fact]
    public void What_was_put_off_comes_though_all_motion_is_stopped()
    {
        Tween.Call(1, () => log_.Add("call"));
        new Sequence().Wait(1).Append(() => log_.Add("shown"));
        stage_.Advance(.5);
        // A plain delayed call survives this, but a sequence does not, even one that holds no more
        // than a wait and a call. So "shown" never appears.
        Tweens.StopAll();
        Assert.Empty(log_);
        stage_.Advance(1);
        Assert.Equal(["call"], log_);
    }

    [Fact]
    public void A_sequence_keeps_its_order_and_plays_again()
    {
        // One round lasts 2 s: the first move from 0 to 1 with the scale beside it until .5, the
        // call at 1, the wait until 1.5 and the second move until 2. Insert puts "early" at .25
        // without shifting anything.
        var sequence = new Sequence()
            .Append(frame_.MoveAnchoredX(100, 1).Ease(Ease.Linear))
            .Join(frame_.Scale(2, .5f))
            .Append(() => log_.Add("call"))
            .Wait(.5f)
            .Append(frame_.MoveAnchoredX(300, .5f).Ease(Ease.Linear))
            .Insert(.25f, () => log_.Add("early"));
        sequence.Loop(2).OnComplete(() => log_.Add("end"));
        stage_.Advance(1.25);
        Assert.Equal((100, 2), (X, frame_.Scale.X));
        Assert.Equal(["early", "call"], log_);
        stage_.Advance(1.25);
        // After 2.5 s the second round is at .5. It starts again from 0, giving 50; starting from
        // the 300 where the first round ended would give 200.
        Assert.Equal((50, 2), (X, frame_.Scale.X));
        stage_.Advance(2);
        Assert.Equal(300, X);
        Assert.Equal(["early", "call", "early", "call", "end"], log_);
    }

    [Fact]
    public void A_sequence_goes_back_the_way_it_came()
    {
        new Sequence().Append(frame_.MoveAnchoredX(100, 1).Ease(Ease.Linear)).Append(frame_.MoveAnchoredX(300, 1).Ease(Ease.Linear)).Yoyo();
        // A way out takes 2 s, and so does the way back. The sums are 1.5, 2.5, 3.5, 4.5 and 5.5
        // s, which stand at 1.5, 1.5, .5, .5 and 1.5 of the way: 200, 200, 50, 50, 200.
        foreach (var (time, x) in new[] { (1.5, 200), (1, 200), (1, 50), (1, 50), (1, 200) })
        {
            stage_.Advance(time);
            Assert.Equal(x, X, .1);
        }
    }

    [Theory]
    [InlineData(1000, 50)]
    [InlineData(1001, 150)]
    [InlineData(1002, 50)]
    public void An_endless_motion_is_where_it_should_be_after_a_long_pause_without_living_through_it(int rounds, float x)
    {
        new Sequence().Append(frame_.MoveAnchoredX(200, 1).Ease(Ease.Linear)).Append(() => log_.Add("round")).Yoyo();
        stage_.Step(.01);
        // One huge step. After an even number of rounds the motion is on its way out, a quarter of
        // 200 being 50; after an odd number it is coming back, at 150. The step of .01 before it
        // adds 2, hence the tolerance of 3.
        stage_.Step(rounds + .25);
        Assert.Equal(x, X, 3f);
        // The calls of the rounds skipped must not all be made up for; at most a few may come.
        Assert.InRange(log_.Count, 0, 3);
    }

    [Fact]
    public void A_hidden_object_moves_on_and_real_time_ignores_the_games()
    {
        frame_.MoveAnchoredX(100, 1);
        var real = Tween.Call(1, () => log_.Add("real")).RealTime();
        Tween.Call(1, () => log_.Add("game"));
        frame_.Object.SetActive(false);
        Clock.Scale = .5f;
        // At half speed only about .5 s of game time has passed, so the game's call is still
        // waiting while the real one is through. The next second brings the game to 1.005 and the
        // move to its end, though the object is hidden.
        stage_.Advance(1.01);
        Assert.Equal(["real"], log_);
        stage_.Advance(1);
        Assert.Equal(100, X);
    }

    [Fact]
    public void Relative_moves_add_up_and_punches_come_home()
    {
        frame_.MoveBy(new(10, 0), 1);
        frame_.MoveBy(new(5, 0), .5f);
        frame_.PunchScale(new(.3f), 1);
        frame_.ShakeRotation(20, 1);
        var most = 0f;
        // 59 steps of a sixtieth stop just short of the end, to catch the peak of the punch, about
        // 1 + .3.
        for (var i = 0; i < 59; i++)
        {
            stage_.Step(1 / 60.0);
            most = Math.Max(most, frame_.Scale.X);
        }
        Assert.InRange(most, 1.2f, 1.31f);
        stage_.Advance(.1);
        // 10 + 5 add up although the moves overlap, and punch and shake must end exactly where
        // they began, not merely near.
        Assert.Equal((15, Vector2.One, 0), (X, frame_.Scale, frame_.Rotation));
    }

    [Fact]
    public void Routines_and_awaits_wait_for_motions()
    {
        IEnumerator Steps() { yield return frame_.MoveAnchoredX(100, 1); log_.Add("routine"); }
        async Task Work() { await frame_.MoveAnchoredY(100, 1); log_.Add("task"); }
        frame_.Object.AddComponent<Host>().StartRoutine(Steps());
        var work = Work();
        stage_.Advance(.9);
        Assert.Empty(log_);
        stage_.Advance(.2);
        // Sorted, because the order in which the two are woken is not part of the rule.
        Assert.Equal(["routine", "task"], log_.Order());
    }

    private sealed class Host : Component;

    [Fact]
    public void A_big_count_ends_exactly()
    {
        var seen = 0L;
        // This is 2 to the 53rd plus 1, the first whole number a double can't hold. The last value
        // must therefore be the given end itself, not one calculated by way of a double.
        Tween.Number(0L, 9_007_199_254_740_993, 1, v => seen = v);
        stage_.Advance(1);
        Assert.Equal(9_007_199_254_740_993, seen);
    }

    [Fact]
    public void Running_makes_no_garbage()
    {
        for (var i = 0; i < 50; i++) new Sequence().Append(frame_.MoveAnchored(new(100, 20), 1)).Join(frame_.Rotate(90, 1)).Yoyo();
        // Warming up for more than three rounds, so that first-time work and growing lists are
        // over before counting starts. The 100 steps counted last 1.67 s and include a turn.
        for (var i = 0; i < 200; i++) stage_.Step(1 / 60.0);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) stage_.Step(1 / 60.0);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Every_easing_starts_and_arrives()
    {
        // A curve may leave the range between 0 and 1 on its way, as the overshooting ones below
        // do, but its two ends are fixed.
        foreach (var (name, ease) in Ease.Named) Assert.True(MathF.Abs(ease.At(0)) < .001 && MathF.Abs(ease.At(1) - 1) < .001, name);
        Assert.Equal(1.085, Ease.Parse("cubic-bezier(.34, 1.56, .64, 1)").At(.4925f), .001);
        Assert.True(Ease.Parse("out-back").At(.6f) > 1);
        Assert.Throws<FormatException>(() => Ease.Parse("out-of-this-world"));
    }

    [Fact]
    public void A_listener_may_cut_its_own_motion_short()
    {
        Tween motion = frame_.MoveAnchoredX(100, 1).OnComplete(() => log_.Add("complete"));
        // Killing from within an update happens while the motion is being worked on. It must jump
        // to 100 and tell its completion once, not again when the running step is finished.
        motion.OnUpdate(() => motion.Kill(complete: true));
        stage_.Advance(2);
        Assert.Equal(100, X);
        Assert.Equal(["complete"], log_);
    }
}
