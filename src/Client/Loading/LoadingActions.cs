namespace Duzu;

/// <summary>A step of the login that the loading scene shows. Without that scene it does nothing.</summary>
public abstract class LoadingAction : AbstractAction
{
    public override bool IsQueueable() => false;
    public override void ForceStop() { }
    public override void Start()
    {
        if (PersistentLoadingComponent.Exists()) Show(PersistentLoadingComponent);
    }

    protected abstract void Show(LoadingComponentHolder holder);
}

/// <summary>Moves the loading bar's goal on.</summary>
public sealed class UpdateLoginProgressAction : LoadingAction
{
    private float percentageToAdd_;
    public static UpdateLoginProgressAction Create(float percentageToAdd) => new() { percentageToAdd_ = percentageToAdd };
    protected override void Show(LoadingComponentHolder holder) => holder.LoginProgress += percentageToAdd_;
}
