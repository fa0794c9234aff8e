namespace Duzu;

/// <summary>Says what each power-up does, and what all of them cost.</summary>
public sealed class PowerupInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Kinds = null!;
    [Bound] private Row Kind = null!;
    [Bound] private SceneObject Rerolls = null!;

    protected override void OnCreated()
    {
        foreach (var power in ConfigurationController.Instance.PowerupsConfiguration.PowerupList.OrderBy(power => power.Order))
        {
            var row = Views.Copy(Kind, Kinds);
            row.Object.GetComponentInChildren<Picture>(true)!.Art = "Art/" + power.Icon;
            row.Object.GetComponentInChildren<Label>(true)!.UpdateTokenAndRefresh(power.toolTipToken);
        }
        Rerolls.MoveToFront();
    }

    public void OnPopupEnable() => Rerolls.SetActive(RerollToggleController.Instance.GetReRollOptinVal());
}
