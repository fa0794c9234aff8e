/*
 * Checks how long the singletons live: they are made on first use, replaced after a reset, and
 * dropped with the session unless they belong to the device. Small private classes stand for the
 * kinds, and NullableInstance looks for a controller without making one.
 */
namespace Duzu.Tests;

public sealed class ControllerTests : ClientWorld
{
    private sealed class Counter : AbstractController<Counter>
    {
        public int Initialised;
        protected override void Initialize()
        {
            Initialised++;
            // Instance must already lead to this object while it initialises, or code called from
            // here would make another.
            Assert.Same(this, Instance);
        }
    }

    private sealed class Stubborn : AbstractController<Stubborn>
    {
        public override void Reset()
        {
            // Asks for another controller while the session is being taken down, and then throws.
            // The reload must still leave neither of the two behind.
            _ = Counter.Instance;
            throw new InvalidOperationException("stubborn");
        }
    }

    private sealed class OfDevice : AbstractController<OfDevice>
    {
        protected override bool BelongsToDevice => true;
    }

    private sealed class Service : WeakSingleTon<Service>;

    [Fact]
    public void A_session_takes_along_all_that_is_the_players()
    {
        var (device, service, session, before) = (OfDevice.Instance, Service.Instance, PlayerSession.Current, Counter.Instance);
        _ = Stubborn.Instance;
        ApplicationController.Instance.OnReload();
        Assert.Equal((null, null, true), (Counter.NullableInstance, Stubborn.NullableInstance, session.HasEnded));
        Assert.Same(device, OfDevice.Instance);
        Assert.NotSame(service, Service.Instance);
        Assert.NotSame(before, Counter.Instance);
    }

    private sealed class Lonely : Vantor.Singleton<Lonely>
    {
        private Lonely() { }
    }

    [Fact]
    public void A_controller_is_made_once_and_on_first_use_only()
    {
        Assert.Null(Counter.NullableInstance);
        var first = Counter.Instance;
        Assert.Equal((1, "Counter"), (first.Initialised, first.Object.Name));
        Assert.Same(stage.Scenes.Permanent, first.Object.Scene);

        // A second copy added by hand is destroyed without being initialised, and the first stays
        // the instance.
        var copy = new SceneObject("Copy").AddComponent<Counter>();
        Assert.True(copy.Object.IsDestroyed);
        Assert.Equal(0, copy.Initialised);
        Assert.Same(first, Counter.Instance);
    }

    [Fact]
    public void After_a_reset_the_same_frame_has_a_new_controller()
    {
        var first = Counter.Instance;
        // Due at once, this would run in the Step below if the reset didn't cancel it.
        first.Schedule(() => Assert.Fail("cancelled"), 0);
        first.Reset();
        Assert.Null(Counter.NullableInstance);
        var second = Counter.Instance;
        stage.Step(1);
        Assert.True(first.IsDestroyed);
        Assert.Same(second, Counter.Instance);
        Assert.NotSame(first, second);
    }

    [Fact]
    public void A_lazy_singleton_is_replaced_only_by_a_reset()
    {
        var objects = new Lonely[8];
        // Eight calls compete for the first use, and all must get the same object.
        Parallel.For(0, objects.Length, i => objects[i] = Lonely.Instance);
        Assert.Single(objects.Distinct());
        Lonely.ResetInstance();
        Assert.NotSame(objects[0], Lonely.Instance);
    }
}
