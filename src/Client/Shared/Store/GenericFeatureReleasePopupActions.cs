namespace Duzu;

/// <summary>What the buttons of an announcement do.</summary>
public interface IGenericFeatureReleasePopupAction
{
    void ButtonAction();
    void CloseAction();
}

/// <summary>Leads to what was announced.</summary>
/// <param name="forget">Called when the popup closes: the player has been told, whether or not they go there.</param>
public abstract class OnStoreButtonAction(string section, string statistic, Action forget) : IGenericFeatureReleasePopupAction
{
    public void ButtonAction()
    {
        Count("click");
        ActionShowStore.Create(section, source: "feature_release").RunAction();
    }

    public void CloseAction()
    {
        Count("close");
        forget();
    }

    private void Count(string how) => TW.StatsController.CountV2("button", 1, statistic, how);
}

public sealed class ChestOnStoreButtonAction(Action forget) : OnStoreButtonAction("chests", "popup_chest", forget);

public sealed class FragmentOnStoreButtonAction()
    : OnStoreButtonAction("fragments", "fragments_pop_up", static () => InventoryController.Instance.disableFragmentOnStoreToolTip());
