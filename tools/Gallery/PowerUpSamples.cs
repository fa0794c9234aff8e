/*
 * Shows the power play promotion with both of its experiments on. Configurations are loaded first,
 * then the controller gets its action and the login data with timer and cost, and the popup is
 * enabled last.
 */
namespace Gallery;

internal sealed class PowerPlaySample : ISample
{
    public string View => "Popups/Lobby/PowerPlayPromoPopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        foreach (var experiment in new[] { ExperimentNames.DUZU_POWER_PLAY, ExperimentNames.DUZU_FREEPOWERUP })
            ExperimentController.Instance.AddExperiment(experiment, 2);
        PowerPlayController.Instance.LoadAction(new FreePowerUpConfigData());
        PowerPlayController.Instance.OnUserLogin(new() { freePowerUp = new() { featureData = new() { timer = 40_000_000, cost = 6 } } });
        view.GetComponent<PowerPlayPromoPopup>()!.OnPopupEnable();
    }
}
