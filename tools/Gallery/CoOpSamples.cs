/*
 * Sets up a team event and shows it in the co-op views. CoOpSample.Fill first calls Take, which
 * signs in, stores the bundles and sends the team's data through VantorController as router
 * messages; then it enables the popups on the view. The subclasses below change only View, so they
 * show the same event. Take writes to shared controllers and caches, and its order counts: the
 * player's Pid, known after signing in, is a key in the team's data.
 */
using Vantor;

namespace Gallery;

/// <summary>A team on its way to the fourth milestone, with the look that ships in the back end.</summary>
internal class CoOpSample : ISample
{
    public virtual string View => "Popups/Lobby/CoOpEvents/CoOpEventPopup";

    /// <summary>In how many hours the event begins; below 0 when it has begun.</summary>
    protected virtual int Begins => -60;
    /// <summary>
    /// The sum of the three players' Progress in Take: 1420 + 1310 + 1120. An override doesn't
    /// change those.
    /// </summary>
    protected virtual int Progress => 3850;

    private void Take()
    {
        SamplePlayer.SignIn();
        VantorController.Instance.Init(new TKVantorBridge());
        TWLDeps.InitSession();
        // The last parts of both paths are the asset names in look below, and have to stay the
        // same as those.
        SampleBundle.Store("CoOp/Themes/coop-treetop");
        SampleBundle.Store("CoOp/Base/coop-base");
        var me = UserController.GetCurrentUser()!.Pid;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_COOP_CONTROL, 2);
        // In the order of the milestones: the position becomes the key in AllRewards and the
        // RewardId. The target 5000 has index 3 and so gives 15 cash.
        var rewards = new[]
        {
            """{ "coins": 1000 }""", """{ "coins": 2000, "cash": 5 }""", """{ "chests": { "reward": { "SILVER": { "count": 1 } } } }""",
            """{ "cash": 15 }""", """{ "coins": 12000, "cash": 30, "chests": { "reward": { "GOLD": { "count": 1 } } } }""",
        };
        var look = new EventClientMeta
        {
            EventType = "CoOp", EventName = "Treetop home",
            ThemeAssetDetails = new() { name = "coop-treetop", type = "co_op_event_theme", version = 1 },
            BaseAssetDetails = new() { name = "coop-base", type = "co_op_event_base", version = 1 },
        };
        var config = new GlobalEventConfig
        {
            EventId = "sample", FeatureSubType = "CoOp", ClientMeta = look, AllRewards = JSONNode.Object(),
            FeatureMeta = new()
            {
                Milestones = [.. new[] { 500, 1500, 3000, 5000, 8000 }.Index()
                    .Select(target => new MileStoneDef { Target = target.Item, RewardId = target.Index })],
                Embedded = new() { mg = { ["spinwheel"] = ["wheel"] } },
            },
        };
        foreach (var (i, reward) in rewards.Index()) config.AllRewards[$"{i}"] = JSONNode.Parse(reward);
        // In seconds. With Begins at -60 the start is 216,000 s ago, which leaves 108,000 s or 30
        // hours of the season. Season and cooldown together reach EndTime: 324,000 + 16,000 =
        // 340,000.
        var start = Utils.SecondsNow() + Begins * 3600;
        var state = Records.ToNode(new EventDuration
        {
            PublishTime = start - 100_000, StartTime = start, EndTime = start + 340_000, SeasonDuration = 324_000,
            CooldownDuration = 16_000, EventUniqueId = "sample",
        });
        var players = new Dictionary<string, EventPlayerData>
        {
            [me] = new() { Progress = 1420, BalanceCurrency = 64 }, ["47700158"] = new() { Progress = 1310 },
            ["50988431"] = new() { Progress = 1120 },
        };
        // Joins the progress to the times in one node, as PE carries both.
        foreach (var (key, value) in Records.ToNode(new GlobalEventData { Told = Begins > 0 ? 0 : Progress, playersData = players, Season = 1 }).Entries)
            state[key] = value;
        var people = new TeamParticipantInfo
        {
            Participants =
            {
                [me] = new() { Name = "Meera", Avatar = 1 }, ["47700158"] = new() { Name = "Clover", Avatar = 2 },
                ["50988431"] = new() { Name = "Pepper", Avatar = 3 },
            },
            PendingInvitations = { ["60317752"] = new() { Name = "Saffron", Avatar = 5 } },
        };
        people.InviteSuggestions = new() { ["39966121"] = new() { Name = "Maple", Avatar = 8 }, ["39966122"] = new() { Name = "Hazel", Avatar = 11 } };
        // Before the event the player is alone in the team. The old entry is read before the new
        // dictionary replaces the one it is in.
        if (Begins > 0) people.Participants = new() { [me] = people.Participants[me] };
        Say("SCA", new GlobalTeamServiceConnectAck { Teams = { ["team-1"] = new() { maxTeamSize = 4 } } });
        // "team-1" is the id from the message before, and "sample" is the config's EventId; each
        // has to match.
        Say("FA", new GlobalTeamInfoPacket
        {
            TeamId = "team-1", TeamParticipantInfo = people,
            Features = { ["CoOp"] = new() { ["sample"] = new() { EC = Records.ToNode(config), PE = state } } },
        });
        // The same number as Told once the event has begun, so no progress is left unseen.
        DuzuCache.SetLastProgressSeen(Progress);
        DuzuCache.SetCoOpEventAnimationSeen();
        // Every second slot has the same pale colour, also where the last one meets the first, so
        // an even number is needed.
        SpinWheelController.Instance.Take(Records.ToNode(new SpinWheelConfig
        {
            cost = new() { Base = 10 }, multipliers = [1, 2, 5],
            slots = [.. new[]
            {
                ("#D63A63", 500), ("#FFF3DC", 50), ("#1E8A86", 200), ("#FFF3DC", 100), ("#5B46A6", 250), ("#FFF3DC", 50), ("#FF9C3C", 300),
                ("#FFF3DC", 100),
            }.Select(field => new SpinWheelSlot
            {
                client = new() { color = field.Item1 }, reward = new() { progression = new() { Event = new() { value = field.Item2 } } },
            })],
        }));
    }

    /// <summary>
    /// Wraps the payload like a message from the router and gives it to the method that receives
    /// those. The uri has to fit the payload's type.
    /// </summary>
    private static void Say<T>(string uri, T payload)
    {
        var message = JSONNode.Object();
        (message["UR"], message["FUR"], message["PY"]) = (uri, FEATURE_URI.GlobalTeam, Records.ToNode(payload));
        VantorController.Instance.OnRouterMessageReceived(message);
    }

    public void Fill(SceneObject view)
    {
        Take();
        // Looks for popups on the view itself, not below it. Take has to be done by now, as it
        // supplies their data.
        foreach (var popup in view.GetComponents<PopupBase>().OfType<IPopupEnable>()) popup.OnPopupEnable();
        if (view.GetComponent<ShareView>() is { } picture) SampleEvents.Fill(view, CoOpController.Instance.Changed, () => picture.Init());
        if (view.GetComponent<CoOpEventIntroPopup>() is { } intro) SampleEvents.Fill(view, CoOpController.Instance.Changed, intro.OnPopupEnable);
    }
}

internal sealed class CoOpIntroSample : CoOpSample { public override string View => "Popups/Lobby/CoOpEvents/CoOpEventIntroPopup"; }
internal sealed class CoOpInfoSample : CoOpSample { public override string View => "Popups/Lobby/CoOpEvents/CoOpInfoPopup"; }
internal sealed class CoOpInsufficientSample : CoOpSample { public override string View => "Popups/Lobby/CoOpEvents/CoOpEventInsufficientCurrencyPopup"; }
internal sealed class CoOpInviteSample : CoOpSample { public override string View => "Popups/Lobby/CoOpEvents/InviteTeammatePopup"; }
internal sealed class CoOpShareSample : CoOpSample { public override string View => "Widgets/ShareView"; }
