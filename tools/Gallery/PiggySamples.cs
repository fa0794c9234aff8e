/*
 * Shows the piggy bank's popups for a signed-in player with a given number of coins. Experiment,
 * configuration and login data are all set before the popup is enabled. The limit is 2000, so the
 * default 1640 leaves room for 360, and FullPigSample passes exactly the limit.
 */
namespace Gallery;

/// <summary>A pig with time left, and some room.</summary>
internal abstract class PiggySample(string view, long coins = 1640) : ISample
{
    public string View => "Popups/Lobby/" + view;

    public void Fill(SceneObject view)
    {
        var user = SamplePlayer.SignIn();
        user.SetPiggyWallet(coins);
        user.TkPiggyContriMultipliers = new() { NormalTkPiggyContri = 1, MandatedTkPiggyContri = 3 };
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_MANDATORY_RAKE, 2);
        PiggyController.Instance.LoadPiggyConfiguration([new() { minLevel = 1, maxLevel = 99, maxVal = 2000, pkgId = "piggy", price = ["80", "1"] }]);
        PiggyController.Instance.OnLogin(new() { piggy_reset_timer = 83_400_000, piggy_timer_level = 1 });
        view.GetComponent<IPopupEnable>()!.OnPopupEnable();
    }
}

internal sealed class PigSample() : PiggySample("PiggyBank/PiggyBankPopup");
internal sealed class PigRulesSample() : PiggySample("PiggyBank/PiggyBankRulesInfoPopup");
internal sealed class FullPigSample() : PiggySample("NewPiggyBankPopup", 2000);
