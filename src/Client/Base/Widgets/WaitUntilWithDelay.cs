namespace Duzu;

/// <summary>For routines: waits until something holds that is too dear, or too unhurried, to be asked for in every frame.</summary>
public sealed class WaitUntilWithDelay(Func<bool> predicate, float checkInterval) : IWaitable
{
    private readonly float _checkInterval = checkInterval;
    // Asked for at once, then in steps.
    private float _elapsedTime = checkInterval;

    public bool IsDone
    {
        get
        {
            _elapsedTime += Clock.Delta;
            if (_elapsedTime < _checkInterval) return false;
            _elapsedTime = 0;
            return predicate();
        }
    }
}
