namespace Duzu;

/// <summary>What the buttons of an announcement do.</summary>
public interface IGenericFeatureReleasePopupAction
{
    void ButtonAction();
    void CloseAction();
}

/// <summary>Leads to what was announced.</summary>
public abstract class OnStoreButtonAction(string section, string statistic) : IGenericFeatureReleasePopupAction
{
    public virtual void ButtonAction()
    {
        Count("click");
        ActionShowStore.Create(section, source: "feature_release").RunAction();
    }

    public void CloseAction() => Count("close");

    private void Count(string how) => TW.StatsController.CountV2("button", 1, statistic, how);
}

public sealed class ChestOnStoreButtonAction() : OnStoreButtonAction("chests", "popup_chest");

public sealed class FragmentOnStoreButtonAction() : OnStoreButtonAction("fragments", "fragments_pop_up")
{
    public override void ButtonAction()
    {
        base.ButtonAction();
        InventoryController.Instance.disableFragmentOnStoreToolTip();
    }
}
