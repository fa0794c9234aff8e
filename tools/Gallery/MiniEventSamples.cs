/*
 * Puts a started mini event into the controllers and shows its popups against it. Fill signs the
 * sample player in, sets the experiment, the Vantor bridge and the theme bundle, and only then
 * hands the event data to MiniEventController. SampleEvents.Fill then gets the controller's
 * Changed and the action that enables the popup. The derived classes only choose the view, the
 * theme and whether the event is unlocked.
 */
namespace Gallery;

/// <summary>Half way to the chest, with a reward that is ready and the look of an event that ships in the back end.</summary>
internal abstract class MiniEventSample(string view, string theme = "mini-fireflies", bool isUnlocked = true) : ISample
{
    private const long Hour = 3_600_000;

    /// <summary>
    /// Steps in rising order; the last one becomes the final reward and the others the milestones.
    /// Keys also serves as the reward id, so two steps with the same number would make ToDictionary
    /// throw.
    /// </summary>
    private static readonly (int Keys, string Reward)[] rewards_ =
    [
        (10, """{ "coins": 80 }"""), (30, """{ "cash": 3 }"""), (60, """{ "coins": 100, "vantor": [{ "album": { "cardPack": { "id": "BRONZE" } } }] }"""),
        (100, """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 3 } } } }"""),
        (150, """{ "chests": { "reward": { "SILVER": { "count": 1 } } }, "cash": 5 }"""),
    ];

    public string View => view;

    public void Fill(SceneObject scene)
    {
        SamplePlayer.SignIn();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_MINI_EVENTS, 1);
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        SampleBundle.Store("MiniEvent/Themes/" + theme);
        // The times are offsets: the event started one hour ago and ends in 31. The 71 points lie
        // past the step at 60, which has index 2, and short of the one at 100.
        MiniEventController.Instance.SetMiniEventData(new()
        {
            state = MiniEventsState.Started, eventId = "1", theme = new() { assetBundleName = theme, version = 1 },
            time = new() { promotion_time = -20 * Hour, start_time = -Hour, end_time = 31 * Hour }, isUnlocked = isUnlocked,
            MilestoneProgression = 71, CurrentMilestone = 2,
            Rewards = [.. rewards_[..^1].Select(step => new MiniEventReward { point = step.Keys, rewardId = $"{step.Keys}" })],
            FinalReward = new() { point = rewards_[^1].Keys, rewardId = $"{rewards_[^1].Keys}" },
            rewardDefinitions = rewards_.ToDictionary(step => $"{step.Keys}",
                step => new DailyChallengeData.RewardDefinition { reward = JSONNode.Parse(step.Reward) }),
            boostData = new() { adBoostMultiplier = 2, boosterTimerInSec = 1800, adsBoosterThreshold = 2 }, bonusAdTaskLimit = 3,
            bonusTaskData = new() { bonusPoints = 5, bonusAdsPerDay = [3] },
            taskData =
            [
                new() { id = "capture_0", taskName = [SampleTask.Text(QuestDeed.Capture, 1)], point = 3 }, new() { id = "home_1", taskName = [SampleTask.Text(QuestDeed.Home, 2)], point = 3 },
                new() { id = "six_2", taskName = [SampleTask.Text(QuestDeed.Six, 4)], point = 2 }, new() { id = "win_3", taskName = [SampleTask.Text(QuestDeed.Win, 1, RuleType.RUSH)], point = 6 },
            ],
        });
        SampleEvents.Fill(scene, MiniEventController.Instance.Changed, () =>
        {
            // A change can come before the theme's bundle has loaded; the popup is then left alone
            // until a later call finds it loaded.
            if (MiniEventController.Instance.Theme.AssetBundleLoaded) scene.GetComponent<IPopupEnable>()!.OnPopupEnable();
        });
    }
}

internal sealed class MiniEventTasksSample() : MiniEventSample("Popups/Lobby/MiniEvents/MinieventPopup");
/// <summary>
/// Shows the event still locked and in another theme; points, rewards and tasks stay the same.
/// </summary>
internal sealed class MiniEventPromoSample() : MiniEventSample("Popups/Lobby/MiniEvents/MiniEventPromoPopup", "mini-bakery", isUnlocked: false);
internal sealed class MiniEventRulesSample() : MiniEventSample("Popups/Lobby/MiniEventRulesInfo");
