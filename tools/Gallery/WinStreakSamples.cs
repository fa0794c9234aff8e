using Duzu;
using Engine;

namespace Gallery;

/// <summary>Some wins into the event.</summary>
internal class WinStreakSample : ISample
{
    private static readonly (int Target, string Reward)[] steps_ =
    [
        (1, """{ "coins": 100 }"""), (3, """{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }"""), (6, """{ "cash": 5 }"""),
        (10, """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }"""), (15, """{ "cash": 10, "assets": { "reward": { "frame": { "id": ["13"] } } } }"""),
    ];

    public virtual string View => "Popups/Lobby/StreakEventPopup";

    protected static StreakEventInfo Event => new()
    {
        id = "1", state = FeatureUserState.USER_ACTIVE, points = 5, lives = 2, claimed = 2, games = 5, changesIn = 200_000_000,
        milestones = [.. steps_.Select(step => new MileStoneDef { Target = step.Target, reward = JSONNode.Parse(step.Reward), recovery = new() { purchaseWith = "cash", amount = 4 } })],
        gameConfigs = new() { StreakPointsConfig = new() { [1] = new() { [1] = new() { [100] = 1 } }, [8] = [], [3] = [], [21] = [] } },
    };

    public virtual void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        StreakEventController.Instance.Take(Event);
        view.GetComponent<StreakEventPopup>()!.OnPopupEnable();
    }
}

/// <summary>A game was lost without a shield.</summary>
internal sealed class BrokenStreakSample : WinStreakSample
{
    public override string View => "Popups/Game/StreakGsPopup";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        view.GetComponent<StreakGsPopup>()!.Init(new() { Streak = Event, State = FeatureUserState.USER_PAUSED, CurrentPoints = 5 }, () => { });
        view.GetComponent<StreakGsPopup>()!.OnPopupEnable();
    }
}
