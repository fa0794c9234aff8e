namespace Duzu.EndToEnd;

/// <summary>Plays by mouse, and looks at nothing but the window: rolls when the hand points at the die, moves a pawn that is marked.</summary>
public sealed class Hand(WindowDriver window)
{
    public int Rolls { get; private set; }

    public void PlayToTheEnd(double seconds = 300) => Play(ShowsResult, "the result", seconds);
    /// <summary>Plays until the window shows something. What an event says of the game comes before the result.</summary>
    public void PlayUntil(Func<IReadOnlyList<Sight>, bool> sees, string what, double seconds = 100) => Play(sees, what, seconds);

    /// <summary>Presses a button of the result. An offer may lie over it.</summary>
    public void LeaveBy(string button) => window.Until(seen =>
    {
        if (!ShowsResult(seen)) return true;
        if (seen.LastOrDefault(s => s.TakesTaps && (s.Is(button) || s.Is("CloseButton"))) is { } way) window.Tap(way.Place);
        Thread.Sleep(500);
        return false;
    }, "what follows the result");

    public static bool ShowsResult(IReadOnlyList<Sight> seen) => seen.Any(s => s.Is("LobbyBtn"));

    public void Roll(int times, double seconds = WindowDriver.Patience)
    {
        var last = Rolls + times;
        Play(_ => Rolls >= last, $"{times} rolls", seconds);
    }

    /// <summary>Plays until the next roll is due.</summary>
    public void WaitForDie() => Play(IsDieDue, "the die");

    /// <summary>The hand steps back while power-ups are shown.</summary>
    private static bool IsDieDue(IReadOnlyList<Sight> seen) => seen.Any(s => s.Art == "Art/hand-pointer" || s.Is("Hint") && s.Text == "Tap the die");

    private void Play(Func<IReadOnlyList<Sight>, bool> isDone, string what, double seconds = WindowDriver.Patience) => window.Until(seen =>
    {
        if (isDone(seen)) return true;
        if (seen.FirstOrDefault(s => s.TakesTaps && s.Text == "I'm back") is { } back) window.Tap(back.Place);
        else if (seen.FirstOrDefault(s => s.Art == "Art/pawn-ring") is { } pawn) window.Tap(pawn.Place);
        // The lower left seat is always one's own.
        else if (IsDieDue(seen) && seen.FirstOrDefault(s => s is { TakesTaps: true, X: < 0, Y: < 0 } && s.Is("DiceRef")) is { } die)
        {
            window.Tap(die.Place);
            Rolls++;
        }
        // A broken streak asks what becomes of it before the result is shown.
        else if (seen.LastOrDefault(s => s.TakesTaps && s.Is("LoseButton")) is { } lose) window.Tap(lose.Place);
        // Between two games an offer may come, which waits for an answer.
        else if (seen.LastOrDefault(s => s.TakesTaps && s.Is("CloseButton")) is { } close) window.Tap(close.Place);
        return false;
    }, what, seconds);
}
