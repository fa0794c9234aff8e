/*
 * Shows the win streak event, once running and once after a lost game. The Event property builds
 * the configuration and the player's progress, starts the event through SampleEvents and returns
 * what StreakEventController then holds. Both samples sign the player in before they read it, and
 * open their popup last.
 */
namespace Gallery;

/// <summary>The win streak event after some wins.</summary>
internal class WinStreakSample : ISample
{
    /// <summary>
    /// Targets rise from step to step. The position of a step becomes the id of its reward.
    /// </summary>
    private static readonly (int Target, string Reward)[] steps_ =
    [
        (1, """{ "coins": 100 }"""), (3, """{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }"""), (6, """{ "cash": 5 }"""),
        (10, """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }"""),
        (15, """{ "cash": 10, "assets": { "reward": { "frame": { "id": ["13"] } } } }"""),
    ];

    public virtual string View => "Popups/Lobby/streak/StreakEventPopup";

    /// <summary>The event as the router tells it.</summary>
    protected static StreakEventViewData Event
    {
        // Each read builds and begins the event anew, so this getter changes shared state.
        get
        {
            var config = new EventConfig
            {
                FeatureMeta = new() { Milestones = [] }, AllRewards = JSONNode.Object(),
                GameConfigs = JSONNode.Parse("""{ "streakPointsConfig": { "1": { "1": { "100": 1 } }, "8": {}, "3": {}, "21": {} } }"""),
            };
            foreach (var (i, step) in steps_.Index())
            {
                // The key and RewardId must stay equal, as they tie a milestone to its reward.
                config.AllRewards[$"{i}"] = JSONNode.Parse(step.Reward);
                config.FeatureMeta.Milestones.Add(new() { Target = step.Target, RewardId = i, MilestoneMeta = new() { Cost = new() { ["cash"] = 4 } } });
            }
            // With 5 points the targets 1 and 3 are reached and 6 is not.
            var player = new PlayerSpecificData { State = FeatureUserState.USER_ACTIVE, Points = 5, Recovery = new() { Lives = new() { TotalLives = 2 } } };
            SampleEvents.Begin(FEATURE_URI.Streak, config, player, new() { RewardsJson = JSONNode.Parse("[{}]"), ClaimedRewardIndices = 2 });
            return StreakEventController.Instance.Event;
        }
    }

    public virtual void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // Read only for its effect: it starts the event that the popup shows.
        _ = Event;
        view.GetComponent<StreakEventPopup>()!.OnPopupEnable();
    }
}

/// <summary>A game was lost without a shield.</summary>
internal sealed class BrokenStreakSample : WinStreakSample
{
    public override string View => "Popups/Lobby/streak/StreakEventGSPopup";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // The paused state is given to this popup alone; the event itself was begun with an active
        // player.
        view.GetComponent<StreakGsPopup>()!.Init(new() { Streak = Event, State = FeatureUserState.USER_PAUSED, CurrentPoints = 5 }, _ => { });
        view.GetComponent<StreakGsPopup>()!.OnPopupEnable();
    }
}
