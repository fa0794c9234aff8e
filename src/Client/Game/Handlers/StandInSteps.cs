namespace Duzu;

/// <summary>
/// Steps of a match that nothing shows yet. Each takes its place in the queue and ends at once, so that matches run.
/// Whoever builds a step deletes it here; what calls it stays as it is.
/// </summary>
public abstract class StandInStep : AbstractAction
{
    public override bool IsQueueable() => true;
    public override void Start() => OnComplete();
    public override void ForceStop() { }
}

public sealed class ActionShowPlayerProfile : StandInStep { public static ActionShowPlayerProfile Create(int index) => new(); }
