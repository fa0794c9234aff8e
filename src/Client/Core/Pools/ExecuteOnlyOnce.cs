namespace Duzu;

/// <summary>Runs a callback at most once, whichever of several triggers comes first.</summary>
public sealed class ExecuteOnlyOnce(Action? callback)
{
    private bool isOver_;

    public void Execute()
    {
        if (isOver_) return;
        callback?.Invoke();
        isOver_ = true;
    }

    public void Cancel() => isOver_ = true;
}
