/*
 * Drives the object pool and the coroutine queue on a simulated stage, where time passes only
 * through Step and Advance. The first test follows two objects from one template through spawning,
 * return, destruction and clearing. The second compares the order in which routines start with the
 * order in which they end.
 */
using System.Collections;

namespace Duzu.Tests;

public sealed class PoolTests : ClientWorld
{
    [Fact]
    public void Returned_objects_are_used_again_and_lost_ones_forgotten()
    {
        var template = Views.Read("<object name='Coin'/>");
        var pool = ObjectPool.Instance;
        var first = pool.SpawnFromPool(template, new(10, 20));
        var second = pool.SpawnFromPool(template, default);
        Assert.NotSame(first, second);
        Assert.True(first.IsActive && second.IsActive);
        Assert.Equal(new(10, 20), first.Frame.Position);
        pool.ReturnToPool(first);
        Assert.Same(first, pool.SpawnFromPool(template, default));

        // Its scene was unloaded while it lay there.
        second.DestroyNow();
        pool.ReturnToPool(first);
        Assert.Same(first, pool.SpawnFromPool(template, default));
        pool.ClearPools();
        stage.Step(0);
        Assert.True(first.IsDestroyed);
    }

    [Fact]
    public void Routines_play_one_at_a_time_by_priority()
    {
        var log = new List<int>();
        var queue = new CoroutineQueueManager<int>(new SceneObject("Host").AddComponent<SceneMonitor>());
        var ended = new List<int>();
        IEnumerator Play(int number)
        {
            log.Add(number);
            // Enqueues from inside a running routine: 8 has to wait until 7 is through.
            if (number == 7) queue.Enqueue(8, () => Play(8));
            yield return Wait.Seconds(1);
            ended.Add(number);
        }
        foreach (var number in new[] { 2, 0, 1, 0 }) queue.Enqueue(number, () => Play(number));
        // The first routine starts inside Enqueue, so 2 leads although 0 ranks before it. The
        // others wait and then go lowest number first, 0, 0, 1.
        Assert.Equal([2], log);
        stage.Advance(5);
        Assert.Equal([2, 0, 0, 1], log);

        queue.Enqueue(5, () => Play(5));
        queue.Enqueue(6, () => Play(6));
        // At this point 5 is running and 6 waits. Clearing stops the one and drops the other, so 5
        // is logged but never ends, and 7 can start at once.
        queue.ClearQueue();
        queue.Enqueue(7, () => Play(7));
        Assert.Equal([2, 0, 0, 1, 5, 7], log);
        stage.Advance(3);
        Assert.Equal([2, 0, 0, 1, 7, 8], ended);
    }
}
