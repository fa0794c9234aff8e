/*
 * Shows the boosters: the preview of one, the thanks for a bought one, and the list.
 * SampleBoosters.Take loads the configurations and then gives the BoosterController four boosters
 * with their limits, rewards and prices. The samples call it before they touch their views, which
 * name a booster by its type at most.
 */
namespace Gallery;

internal static class SampleBoosters
{
    /// <summary>
    /// The time is in seconds, like Utils.SecondsNow(). With 0 the XP booster isn't running; a
    /// later time shows it at work.
    /// </summary>
    public static void Take(long moreXpUntil = 0)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // The league booster is the one that runs in any case, for another 2500 seconds, just
        // under 42 minutes. Of the XP booster two of five are bought, so more can be had.
        BoosterController.Instance.OnBoosterConfigReceived(new()
        {
            [BoosterType.XpBooster] = new()
            {
                MaxAllowed = 5, Bought = 2, activationEndTime = moreXpUntil, RewardConfig = new XpBoosterReward { Factor = 2 },
                PurchaseOption = new() { ["0"] = new() { PurchaseType = 3, Cost = 15, DurationInSeconds = 7_200_000 } },
            },
            [BoosterType.LeagueBooster] = new()
            {
                MaxAllowed = 5, Bought = 1, activationEndTime = Utils.SecondsNow() + 2500,
                RewardConfig = new LeagueBoosterReward { Factor = 2 },
                PurchaseOption = new() { ["0"] = new() { PurchaseType = 3, Cost = 20, DurationInSeconds = 3_600_000 } },
            },
            [BoosterType.RecoverCoinBooster] = new()
            {
                MaxAllowed = 5, RewardConfig = new RecoinBoosterReward { Factor = 25, Most = 500 },
                PurchaseOption = new() { ["0"] = new() { PurchaseType = 3, Cost = 10, DurationInSeconds = 7_200_000 } },
            },
            [BoosterType.PowerUpBooster] = new()
            {
                MaxAllowed = 5, PurchaseOption = new() { ["0"] = new() { PurchaseType = 3, Cost = 8, DurationInSeconds = 3_600_000 } },
            },
        });
    }
}

internal sealed class BoosterSample : ISample
{
    public string View => "Popups/Lobby/BoosterPreviewPopUp_v2";

    public void Fill(SceneObject view)
    {
        SampleBoosters.Take();
        var popup = view.GetComponent<BoosterPreviewPopUp>()!;
        // This booster has the most to say.
        popup.Init(BoosterType.RecoverCoinBooster, BoosterPreviewTriggerSource.BoosterQuickAccess);
        popup.OnPopupEnable();
    }
}

internal sealed class BoughtBoosterSample : ISample
{
    public string View => "Popups/Lobby/BoosterCongratsPopup_v2";

    public void Fill(SceneObject view)
    {
        SampleBoosters.Take();
        view.GetComponent<BoosterCongratsPopUp>()!.Init(BoosterType.XpBooster, BoosterPurchaseType.Cash);
    }
}

internal sealed class BoosterListSample : ISample
{
    public string View => "Popups/Lobby/BoosterQuickAccessPopUp";
    /// <summary>
    /// The view itself gets nothing here: the boosters are in the controller.
    /// </summary>
    public void Fill(SceneObject view) => SampleBoosters.Take();
}
