/*
 * Lets the player collect the prize while it is uncollected. The controller's info is replaced
 * only if the claim brings one back.
 */
namespace Duzu;

public sealed class ExamplePopup : PopupBase, IPopupEnable
{
    [Bound] private Frame Present = null!;
    [Bound] private Button CollectButton = null!;

    public void OnPopupEnable() => CollectButton.Interactable = !ExampleController.Instance.Info.isCollected;

    private async Task OnCollect(Button button)
    {
        if (await Claim.Take<ExampleInfo>(button, "/example/collect", from: Present) is { } info) ExampleController.Instance.Info = info;
    }
}
