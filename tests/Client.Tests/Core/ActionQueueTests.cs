/*
 * Runs scripted steps through the shared ActionController and compares one log with the expected
 * order of starts and stops. A Step writes its name when it starts and "stop " plus its name when
 * it is stopped, and it ends when the test calls OnComplete or when EndsAtOnce makes Start do so.
 * Delays and time limits are measured on the stage of ClientWorld, which the tests move on by
 * hand.
 */
namespace Duzu.Tests;

public sealed class ActionQueueTests : ClientWorld
{
    private readonly List<string> log_ = [];
    private readonly ActionController queue_;

    public ActionQueueTests() => queue_ = ActionController.Instance;

    /// <summary>An action that ends when the test says so, or at once.</summary>
    private sealed class Step(List<string> log, string name) : AbstractAction
    {
        /// <summary>
        /// Set these through Make, before the step reaches the queue. Without Queued a step starts
        /// at once although another runs; without Executable it is stopped and not started.
        /// </summary>
        public bool Queued = true, Executable = true, EndsAtOnce, FailsToStop;
        public Action? Started, Stopped;
        public bool Nests { set => SelfQueue = value; }

        public override string GetName() => name;
        public override bool IsQueueable() => Queued;
        public override bool IsExecutable() => Executable;
        public override void Start()
        {
            // The name is logged before the hook runs, so a step whose hook throws still shows
            // that it was started.
            log.Add(name);
            Started?.Invoke();
            // This ends the step inside its own Start, so the queue is entered again before
            // RunAction has returned.
            if (EndsAtOnce) OnComplete();
        }
        public override void ForceStop()
        {
            log.Add("stop " + name);
            Stopped?.Invoke();
            if (FailsToStop) throw new InvalidOperationException(name);
        }
    }

    private Step Make(string name, Action<Step>? set = null)
    {
        var step = new Step(log_, name);
        set?.Invoke(step);
        return step;
    }

    [Fact]
    public void Follow_ups_of_a_running_step_go_before_those_that_wait()
    {
        var parent = Make("P", s => s.Nests = true);
        parent.Started = () =>
        {
            // R1 waits because P is running, while "now" may not be queued and so starts inside
            // P's Start. The log therefore holds P and now before P has ended.
            queue_.RunAction(Make("R1", s => s.EndsAtOnce = true));
            queue_.RunAction(Make("now", s => s.Queued = false));
        };
        queue_.RunAction(parent);
        queue_.RunAction(Make("R2", s => s.EndsAtOnce = true));
        parent.Nests = false;
        queue_.RunAction(Make("Q"));
        Assert.Equal(["P", "now"], log_);
        parent.OnComplete();
        // A second end of P must not take Q off the queue: Q has started, has not ended, and is
        // still the current step.
        parent.OnComplete();
        Assert.Equal(["P", "now", "R1", "R2", "Q"], log_);
        Assert.Equal("Q", queue_.CurrentActionName);
    }

    [Fact]
    public void Steps_that_fail_or_may_not_run_never_block_the_queue()
    {
        // The first step is stopped without a start. The second throws in Start and again in
        // ForceStop, and neither exception may keep "next" from starting.
        queue_.RunActions(
        [
            Make("skipped", s => s.Executable = false),
            Make("fails", s => { s.Started = () => throw new InvalidOperationException(); s.FailsToStop = true; }),
            Make("next"),
        ]);
        Assert.Equal(["stop skipped", "fails", "stop fails", "next"], log_);
        Assert.Equal("next", queue_.CurrentActionName);
    }

    [Fact]
    public void A_long_queue_of_steps_that_end_at_once_runs_through()
    {
        var first = Make("first");
        queue_.RunAction(first);
        // Each of these ends within its own Start. A queue that started the next step from inside
        // the end of the last would nest 30,000 calls deep. The count is first + 30,000 + last =
        // 30,002.
        for (var i = 0; i < 30_000; i++) queue_.RunAction(Make("short", s => s.EndsAtOnce = true));
        queue_.RunAction(Make("last"));
        first.OnComplete();
        Assert.Equal((30_002, "last"), (log_.Count, queue_.CurrentActionName));
    }

    [Fact]
    public void Removing_stops_only_the_step_that_runs()
    {
        Step first = Make("1"), second = Make("2"), third = Make("3");
        queue_.RunActions([first, second, third]);
        // The second step is still waiting, so it leaves without a "stop 2" entry. Removing the
        // first, which runs, stops it and lets 3 move up, as 2 is gone.
        queue_.RemoveActionFromQueue(second);
        queue_.RemoveActionFromQueue(first);
        Assert.Equal(["1", "stop 1", "3"], log_);
    }

    [Fact]
    public void A_step_may_end_itself_when_it_is_stopped()
    {
        var first = Make("1");
        // The step now reports its end from within ForceStop, while it is being removed. The queue
        // may move up by one step only: 2 starts, 3 must not.
        first.Stopped = first.OnComplete;
        queue_.RunActions([first, Make("2"), Make("3")]);
        queue_.RemoveActionFromQueue(first);
        Assert.Equal(["1", "stop 1", "2"], log_);
    }

    [Theory]
    [InlineData(false, new[] { "stop 1", "later" })]
    [InlineData(true, new[] { "stop 1" })]
    public void Stopping_drops_the_queue_and_if_asked_what_is_put_off(bool cancelTween, string[] expected)
    {
        // The running step throws when it is stopped, and still "2" must be dropped. "later" is
        // due after 1 second, so advancing by 1.1 shows whether it was cancelled.
        queue_.RunActions([Make("1", s => s.FailsToStop = true), Make("2")]);
        queue_.RunActionAfterDelay(Make("later"), 1);
        log_.Clear();
        queue_.StopAllActions(cancelTween);
        stage.Advance(1.1);
        Assert.Equal(expected, log_);
    }

    [Fact]
    public void A_board_reset_ends_every_delay()
    {
        // No time passes in this test, so "after" can start only if the reset ends both the
        // running delay and the waiting one. An event of another type leaves them alone.
        queue_.RunActions([ActionDelay.Create(100), ActionDelay.Create(100), Make("after")]);
        queue_.OnStateChangeEvent(EventArgs.Empty);
        Assert.Empty(log_);
        queue_.OnStateChangeEvent(new ResetBoardEventArgs());
        Assert.Equal(["after"], log_);
    }

    [Fact]
    public void A_step_can_wait_for_a_condition_and_then_a_while()
    {
        var ready = false;
        queue_.RunActionOnCondition(Make("when ready"), () => ready, 1);
        // The two seconds before the condition holds don't count towards the delay. Once it holds,
        // .9 seconds are too few and 1.1 are enough.
        stage.Advance(2);
        ready = true;
        stage.Advance(.9);
        Assert.Empty(log_);
        stage.Advance(.2);
        Assert.Equal(["when ready"], log_);
    }

    /// <summary>
    /// The limit depends on the name of the step: it lies between 3.4 and 3.6 seconds for an
    /// ordinary one, and between 4.9 and 5.1 for a dice roll. A step that stays stuck is reported a
    /// second time within the next half second.
    /// </summary>
    [Theory]
    [InlineData("Anything", 3.4, 3.6)]
    [InlineData("ActionDiceRoll", 4.9, 5.1)]
    public void A_step_that_takes_too_long_is_reported(string name, double before, double after)
    {
        stage.Step(0);
        queue_.RunAction(Make(name));
        stage.Advance(before);
        Assert.DoesNotContain(counted, c => c.Contains("action_stuck"));
        stage.Advance(after - before);
        Assert.Single(counted, $"debug/action_stuck/{name}///");
        stage.Advance(.5);
        Assert.Equal(2, counted.Count(c => c.Contains("action_stuck")));
    }

    [Fact]
    public void Steps_get_the_holder_of_the_present_scene()
    {
        // Only the scene "Game" gets a ComponentHolder. Without one the generic action doesn't
        // call its delegate, so the count rises while that scene is loaded and stays at 1 after it
        // is unloaded.
        stage.Scenes.Builder = name =>
        {
            var root = SceneObject.Detached(name);
            root.Tag = GAME_OBJECT_TAGS.ComponentHolder;
            root.AddComponent<ComponentHolder>();
            return name == "Game" ? [root] : [];
        };
        var calls = 0;
        void Run() => queue_.RunAction(ActionGeneric.Create(() => calls++));
        Run();
        Assert.Equal(0, calls);
        stage.Scenes.LoadAsync("Game");
        stage.Step(0);
        Run();
        Assert.Equal(1, calls);
        stage.Scenes.UnloadAsync("Game");
        stage.Step(0);
        Run();
        Assert.Equal(1, calls);
    }
}
