/*
 * Shows the popup of the ads milestones to the signed-in sample player. Ten milestones and the
 * player's standing go from JSON into the AdsMilestoneController as if they had come with a login.
 * The player, the experiment and this data come before the popup is enabled, as it is given
 * nothing itself.
 */
namespace Gallery;

internal sealed class AdsMilestoneSample : ISample
{
    public string View => "Popups/Lobby/AdsMilestonePopup";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_ADS_REWARD_LADDER, 2);
        AdsMilestoneController.Instance.OnLogin(Records.Read<AdsMilestoneLogin>("""
            { "adsMilestoneInfo": { "NOAW": 3, "TR": 33120000 }, "adsMilestoneConfig": { "freeReward": { "coins": 250 }, "goldenMilestone": [5], "milestones": {
              "1": { "cash": 5 }, "2": { "coins": 300 }, "3": { "xp": 50 }, "4": { "cash": 10 }, "5": { "chests": { "reward": { "SILVER": { "count": 1 } } } }, "6": { "xp": 150 },
              "7": { "coins": 800 },
              "8": { "cash": 15 }, "9": { "coins": 1000 }, "10": { "chests": { "reward": { "DIAMOND": { "count": 1 } } } } } } }
            """));
        view.GetComponent<AdsMilestonePopup>()!.OnPopupEnable();
    }
}
