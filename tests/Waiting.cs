namespace Duzu;

/// <summary>Waits for what another thread does. Where there is a stage, LoopbackServer.Await lets it go on meanwhile.</summary>
public static class Waiting
{
    public static void Until(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        if (!SpinWait.SpinUntil(happened, TimeSpan.FromMinutes(1))) throw new TimeoutException("It didn't happen within a minute: " + what);
    }
}
