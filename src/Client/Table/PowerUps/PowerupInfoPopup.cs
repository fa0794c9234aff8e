namespace Duzu;

/// <summary>Says what each power-up does, and what all of them cost. Where there are re-rolls, it explains them, too.</summary>
public sealed class PowerupInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Rules = null!;
    [Bound] private Row Kind = null!;
    [Bound(Optional = true)] private SceneObject? ReRollRule = null;

    protected override void OnCreated()
    {
        foreach (var power in ConfigurationController.Instance.PowerupsConfiguration.PowerupList.OrderBy(power => power.Order))
        {
            var row = Views.Copy(Kind, Rules);
            row.Object.GetComponentInChildren<Picture>(true)!.Art = "Art/" + power.Icon;
            row.Object.GetComponentInChildren<Label>(true)!.UpdateTokenAndRefresh(power.toolTipToken);
        }
        ReRollRule?.MoveToFront();
    }

    public void OnPopupEnable() => ReRollRule?.SetActive(RerollToggleController.Instance.HasSwitch);
}
