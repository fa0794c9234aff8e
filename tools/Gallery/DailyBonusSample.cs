/*
 * Shows the two daily bonus popups, one with a week of rising rewards and one with a single
 * reward. Both sign the player in and pass a response to the controller before they open the
 * popup.
 */
namespace Gallery;

/// <summary>The bonus of the fourth day waits to be collected.</summary>
internal sealed class DailyBonusSample : ISample
{
    public string View => "Popups/Lobby/dailyProgressiveBonusNew";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_PDB_V2, 2);
        // The reward repeats the config's entry for currentDay, 1500 coins on day 4, so change the
        // two together.
        DailyBonusController.Instance.OnUserGetResponse(Records.Read<PDBData>("""
            { "daily_bonus_granted": true, "time_remaining_in_next_collect": 76440, "progressiveDbData": { "currentDay": 4, "reward": { "coins": 1500 }, "config": {
              "1": { "coins": 500 }, "2": { "gems": 5 }, "3": { "xp": 100 }, "4": { "coins": 1500 }, "5": { "chest": "SILVER" }, "6": { "booster": { "type": 0, "id": "xp" } },
              "7": { "assets": { "type": "dice", "assetId": "16" } } } } }
            """), false);
        view.GetComponent<DailyBonusProgressive>()!.OnPopupEnable();
    }
}

internal sealed class PlainBonusSample : ISample
{
    public string View => "Popups/Lobby/LoginBonus";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // Carries bMeta instead of progressiveDbData: one reward, with no days to choose from.
        DailyBonusController.Instance.OnUserGetResponse(Records.Read<PDBData>("""
            { "daily_bonus_granted": true, "time_remaining_in_next_collect": 76440, "bMeta": { "coins": 500 } }
            """), false);
        view.GetComponent<DailybonusPopup>()!.OnPopupEnable();
    }
}
