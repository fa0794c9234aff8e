namespace Duzu;

public static class Polling
{
    /// <summary>
    /// Asks again and again, as long as the component's calls go on: never before the last question has its answer, which would come after a newer one.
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
