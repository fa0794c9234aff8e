namespace Duzu;

public static class Polling
{
    /// <summary>
    /// Asks at regular intervals, as long as the component's scheduled calls go on. A question is left out while the last one has no answer, so that no old
    /// answer comes after a newer one.
    /// </summary>
    public static void KeepAsking(this Component owner, Func<Task> ask, float delay, float interval)
    {
        var last = Task.CompletedTask;
        owner.Schedule(() =>
        {
            if (last.IsCompleted) Log.Watch(last = ask());
        }, delay, interval);
    }
}
