/*
 * Walks a returning player from the pressed push to the opened chest; the experiment and the
 * answer that names the chest have to be in place before the press.
 */
namespace Duzu.Tests;

public sealed class LapserDocumentTests() : DocumentedLobby("Notifications")
{
    [Fact]
    public void Whoever_comes_back_opens_the_chest_that_was_promised()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_NOTIFICATION_REWARDED_LAPSERS, 2);
        LapserNotifRewardController.Instance.OnUserGetResponse(new() { ChestType = "GOLD" });
        LapserNotifRewardController.Instance.OnLapserPushNotifInteract("day5_lapser");
        Await(() => PopupController.Instance.IsActive(POPUPS.USER_REWARD_POPUP));
        play.Advance(1);
        Tap("CollectButton");
        Await(() => PopupController.Instance.IsActive(POPUPS.CHEST_REWARD_POPUP));
        // The type set above has to arrive in the counted row, not just some chest.
        Assert.Contains(counted, row => row.StartsWith("popup/chest_reward/", StringComparison.Ordinal) && row.EndsWith("/GOLD/", StringComparison.Ordinal));
    }
}
