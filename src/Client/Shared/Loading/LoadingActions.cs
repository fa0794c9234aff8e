/*
 * Lets login code change the loading scene without holding a reference to it. Start looks for the
 * persistent loading component and hands it to Show, where a subclass calls the part it needs: the
 * no-internet dialog, the login buttons or the progress. Values given to Create are kept in the
 * action until then.
 */
namespace Duzu;

/// <summary>A step of the login that the loading scene shows at once. Without that scene it does nothing.</summary>
public abstract class LoadingAction : AbstractAction
{
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        // Without the scene the step is dropped, not kept for later, so a progress share sent then
        // is not added.
        if (PersistentLoadingComponent.Exists()) Show(PersistentLoadingComponent);
    }

    protected abstract void Show(LoadingComponentHolder holder);
}

public sealed class ActionNoInternetOnLoading : LoadingAction
{
    private bool show_;
    public static ActionNoInternetOnLoading Create(bool show) => new() { show_ = show };

    protected override void Show(LoadingComponentHolder holder)
    {
        if (show_) holder.LoadingComp.ShowNoInternet();
        else holder.LoadingComp.HideNoInternet();
    }
}

public sealed class HideLoginButtonAction : LoadingAction
{
    private bool showSpinner_;
    public static HideLoginButtonAction Create(bool showSpinner) => new() { showSpinner_ = showSpinner };

    protected override void Show(LoadingComponentHolder holder)
    {
        var buttons = holder.GetLoginButtonHolderComponent();
        buttons.HideLoginButtons();
        if (!showSpinner_)
        {
            buttons.HideLoading();
            return;
        }
        // LoadingComponentHolder switches this object off when it is created, so it must be on for
        // the spinner to be seen.
        buttons.Object.SetActive(true);
        buttons.ShowLoading();
    }
}

public sealed class ShowLoginButtonAction : LoadingAction
{
    public static ShowLoginButtonAction Create() => new();
    protected override void Show(LoadingComponentHolder holder) => holder.GetLoginButtonHolderComponent().Show();
}

/// <summary>Moves the loading bar's goal on.</summary>
public sealed class UpdateLoginProgressAction : LoadingAction
{
    /// <summary>
    /// A share of the whole bar and not a percentage: .1 adds a tenth.
    /// </summary>
    private float percentageToAdd_;
    public static UpdateLoginProgressAction Create(float percentageToAdd) => new() { percentageToAdd_ = percentageToAdd };
    protected override void Show(LoadingComponentHolder holder) => holder.GetLoginButtonHolderComponent().UpdateLoadingPercentage(percentageToAdd_);
}
