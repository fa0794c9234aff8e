namespace Duzu;

/// <summary>Does what the player presses one after the other, however fast they press. What still waits when the player's session ends is dropped.</summary>
public sealed class OneAtATime
{
    private readonly PlayerSession session_ = PlayerSession.Current;
    private Task last_ = Task.CompletedTask;

    /// <param name="control">The pressed control, which shows a spinner until its turn comes.</param>
    public async Task Do(SceneObject control, Func<Task> work)
    {
        var (before, done) = (last_, new TaskCompletionSource());
        last_ = done.Task;
        await Utils.SpinUntil(control, before);
        try
        {
            if (!session_.HasEnded) await work();
        }
        finally { done.SetResult(); }
    }
}
