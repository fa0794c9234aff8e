/*
 * Plays the part of the server for the referral event: Begin builds its milestones, tasks, orb
 * store and friends, and sends them as router messages to VantorController through Hear. The three
 * tab samples share ReferralSample.Fill, which then opens the base popup at their tab. The intro,
 * rules, creator and missing-orbs samples call the static Begin themselves, since they show other
 * popups. The arrivals and welcome samples need none of it and give their popup its data directly.
 */
using Vantor;

namespace Gallery;

/// <summary>Somebody who has brought five friends, and was brought by one.</summary>
internal abstract class ReferralSample(PopupTabType tab) : ISample
{
    private static readonly string[] names_ = ["Clover", "Pepper", "Bramble", "Mochi", "Saffron"];

    public virtual string View => $"Gallery/More/Referral{tab}";

    /// <summary>
    /// The tab is set before the popup is enabled, so that it is already known when the popup
    /// opens.
    /// </summary>
    public virtual void Fill(SceneObject scene)
    {
        UserController.GetCurrentUser()!.userData_.promo_code = "FOX4827";
        Begin();
        var popup = scene.GetComponentInChildren<ReferralBasePopup>()!;
        popup.FirstTab = tab;
        popup.OnPopupEnable();
    }

    /// <summary>
    /// Relies on EventConfig.Of having made the reward "1" from own; the friend's or inviter's
    /// share is added to that entry as "other". The count is both the goal and, as text, the number
    /// in the client meta.
    /// </summary>
    private static EventConfig Task(string token, int count, string cta, string own, string other)
    {
        var config = EventConfig.Of(count, JSONNode.Parse(own));
        config.AllRewards["1"]["other"] = JSONNode.Parse(other);
        config.ClientMeta = new() { TITLE_TOKEN = token, CTA = cta, Count = $"{count}" };
        return config;
    }

    private static string Orbs(string kind, int count) => $$"""{ "type": "{{kind}}Orbs", "rewardId": "{{kind}}Orbs", "quantity": {{count}} }""";

    /// <summary>
    /// Static, so that samples outside this hierarchy can use it. The session is set up first,
    /// since the user's Pid is read straight after it.
    /// </summary>
    internal static void Begin()
    {
        TWLDeps.InitSession();
        var me = UserController.GetCurrentUser()!.Pid;
        // Makes the progress of one task, both for the player's own tasks and for those of each
        // friend.
        static EventFeatureInfo Done(int points, bool isDone) => new()
        {
            State = isDone ? FeatureUserState.USER_COMPLETED : FeatureUserState.USER_ACTIVE,
            PlayerFeatureInfoMap = { [""] = new() { Points = points } },
        };
        // One reward for each milestone, in order. The milestones and the reward ids are made from
        // this array, so they stay in step.
        var rewards = new[]
        {
            """{ "blueOrbs": 50 }""", """{ "goldOrbs": 40 }""", """{ "blueOrbs": 250 }""",
            """{ "goldOrbs": 80, "chests": { "reward": { "SILVER": { "count": 1 } } } }""", """{ "blueOrbs": 500 }""",
            """{ "goldOrbs": 120, "chests": { "reward": { "GOLD": { "count": 1 } } } }""", """{ "cash": 100 }""",
        };
        // The targets are 1 to 6 friends and then 10 for the seventh. RewardId i + 1 is the key
        // under which the loop below stores the reward.
        var config = new EventConfig
        {
            FeatureMeta = new() { Milestones = [.. rewards.Select((_, i) => new MileStoneDef { Target = i == 6 ? 10 : i + 1, RewardId = i + 1 })] },
            AllRewards = JSONNode.Object(), ClientMeta = new() { HelpVideoUrl = "https://example" },
        };
        // The assignment yields the new object, so "own" is set on the entry just added.
        foreach (var (i, reward) in rewards.Index()) (config.AllRewards[$"{i + 1}"] = JSONNode.Object())["own"] = JSONNode.Parse(reward);
        config.Version = new() { MinorVersion = 1 };
        var tasks = new Dictionary<string, EventConfig>
        {
            ["win3"] = Task("REFERRAL_TASK_WIN", 3, "play", Orbs("blue", 20), Orbs("blue", 100)),
            ["capture10"] = Task("REFERRAL_TASK_CAPTURE", 10, "play", Orbs("blue", 20), Orbs("gold", 20)),
            ["home12"] = Task("REFERRAL_TASK_HOME", 12, "play", Orbs("blue", 20), Orbs("blue", 150)),
            ["invite1"] = Task("REFERRAL_TASK_INVITE", 1, "invite", Orbs("blue", 20), Orbs("gold", 30)),
        };
        // Without instead, the item grants reward 1 and has no offer. With it, the item grants
        // reward 2, which is instead, and offers reward 1. So "coins" normally gives 2500, and
        // 4000 as the offer. The text of instead must be JSON, as it is pasted into the rewards;
        // an absent one becomes an empty object.
        StoreItemConfig Good(string reward, int blue, int gold, string? instead = null) => new()
        {
            Meta =
            {
                Grant = { RewardId = instead == null ? 1 : 2, Offer = instead == null ? null : new() { RewardId = 1 } },
                Cost = { BlueOrbs = blue, GoldOrbs = gold },
            },
            AllRewards = JSONNode.Parse($$"""{ "1": {{reward}}, "2": {{instead ?? "{}"}} }"""),
        };
        // Each item costs either blue or gold orbs, with the other price at 0. The order matters,
        // as the winners below are picked by position.
        var store = new StoreConfig
        {
            Items =
            {
                ["royal"] = Good("""{ "type": "asset", "rewardId": "dice", "assetId": "22" }""", 0, 1000),
                ["cash"] = Good("""{ "type": "cash", "quantity": 380 }""", 300, 0),
                ["coins"] = Good("""{ "type": "coins", "quantity": 4000 }""", 450, 0, """{ "type": "coins", "quantity": 2500 }"""),
                ["chest"] = Good("""{ "type": "chests", "rewardId": "RUBY" }""", 0, 120),
                ["rockets"] = Good("""{ "type": "asset", "rewardId": "pawn", "assetId": "13" }""", 0, 200),
                ["blossom"] = Good("""{ "type": "asset", "rewardId": "frame", "assetId": "6" }""", 0, 160),
                ["present"] = Good("""{ "type": "asset", "rewardId": "dice", "assetId": "9" }""", 240, 0),
                ["carpet"] = Good("""{ "type": "asset", "rewardId": "board", "assetId": "5" }""", 0, 220),
            },
        };
        store.Items["royal"].Look = new() { IsPremium = true, PremiumRewardToken = "die-royal-corner", RewardTextName = "REFERRAL_ROYAL_DIE" };
        store.Order = [.. store.Items.Keys];
        // Leaves out the first three items, "royal", "cash" and "coins", and makes one winner for
        // each of the remaining five, with avatars 5, 8, 11, 14 and 17.
        store.Winners = [.. store.Items.Keys.Skip(3).Select((pack, i) => new ReferralWinner { SnAvatarId = 3 * i + 5, Purchased = pack })];
        // With 3 points the player is level with the target of the third milestone, and the next
        // one asks for 4.
        var info = new EventFeatureInfo
        {
            Season = 1, State = FeatureUserState.USER_ACTIVE, Start = 1, Expiry = Utils.SecondsNow() + 9999999,
            PlayerFeatureInfoMap = { [me] = new() { State = FeatureUserState.USER_ACTIVE, Points = 3, PointsSinceLastClaim = 0 } },
        };
        // The key "friends" names the event, and the details sent last use it again. Tasks and
        // store are nested inside that event. Of the tasks, "win3" is completed and "invite1" has
        // no points yet.
        var told = new FeaturePayload
        {
            EVI =
            {
                ["friends"] = new()
                {
                    EC = config, PE = Records.ToNode(info), embedded = new()
                    {
                        [REFERRAL.Tasks] = tasks.ToDictionary(task => task.Key, task => new FeatureNode
                        {
                            EC = task.Value, PE = Records.ToNode(Done(task.Key == "invite1" ? 0 : 1, task.Key == "win3")),
                        }),
                        [REFERRAL.Store] = new() { ["orbstore"] = new() { EC = store } },
                    },
                },
            },
        };
        // Friends have the ids "1" to "5", and the same id must be used for name, join order and
        // progress. The first two are listed as completed.
        var details = new FeatureDetails { CompletedOrder = ["1", "2"] };
        foreach (var (i, name) in names_.Index())
        {
            details.ClientMeta[$"{i + 1}"] = new() { Name = name, Avatar = $"{i * 2 + 3}" };
            details.FriendJoinOrder.Add($"{i + 1}");
            // The progress differs by friend. Those at an even index have four tasks and the
            // others three. The first friend has two of them completed, the second has one, and
            // the rest have none.
            details.FriendProgress[$"{i + 1}"] = new()
            {
                Tasks = new()
                {
                    Completed = i, InProgressTasks = tasks.Keys.Take(4 - i % 2).Select((id, n) => (id, Done(2, n < 2 - i))).ToDictionary(),
                }
            };
        }
        // Three messages: the balance of 1240 blue and 320 gold orbs, then the event with its
        // tasks and store, then the friends' details for that event.
        Hear("VTR", "SCA", new VANTORServiceConnectAckPacketParams { CI = new() { Economy = { blueOrbs = { free = 1240 }, goldOrbs = { free = 320 } } } });
        Hear(FEATURE_URI.Referral, "SCA", told);
        Hear(FEATURE_URI.Referral, "FA", new ReferralDetailsPayload { PE = { ["friends"] = details } });
    }

    /// <summary>
    /// Wraps the payload in a message and passes it to the controller's own receiving method, so
    /// the data takes the route of a router message instead of being set on the controllers.
    /// </summary>
    private static void Hear(string feature, string uri, object payload)
    {
        var message = JSONNode.Object();
        (message["UR"], message["FUR"], message["PY"]) = (uri, feature, Records.ToNode(payload));
        VantorController.Instance.OnRouterMessageReceived(message);
    }
}

internal sealed class ReferralTasks() : ReferralSample(PopupTabType.TASK);
internal sealed class ReferralStore() : ReferralSample(PopupTabType.STORE);

/// <summary>
/// Shows the popup directly, unlike the other two tabs, which have gallery scenes named after their
/// tab.
/// </summary>
internal sealed class ReferralLadder() : ReferralSample(PopupTabType.INVITE)
{
    public override string View => "Popups/Lobby/Referral/ReferralBasePopup";
}

internal sealed class ReferralIntro : ISample
{
    public string View => "Popups/Lobby/Referral/ReferralIntroPopup";
    public void Fill(SceneObject scene)
    {
        ReferralSample.Begin();
        // The event data has to be there before the premium reward is shown, hence Begin first.
        scene.GetComponentInChildren<PremiumReward>()!.Show();
    }
}

internal sealed class ReferralRules : ISample
{
    public string View => "Popups/Lobby/Referral/ReferralInfoPopup";
    public void Fill(SceneObject scene)
    {
        ReferralSample.Begin();
        scene.GetComponentInChildren<PremiumReward>()!.Show();
    }
}

internal sealed class ReferralCreator : ISample
{
    public string View => "Popups/Lobby/Referral/BecomeCreatorPopup";
    public void Fill(SceneObject scene)
    {
        ReferralSample.Begin();
        scene.GetComponentInChildren<PremiumReward>()!.Show();
        scene.GetComponentInChildren<BecomeCreatorPopup>()!.OnPopupEnable();
    }
}

internal sealed class ReferralArrivals : ISample
{
    public string View => "Popups/Lobby/Referral/FriendsJoinedPopup";
    public void Fill(SceneObject scene)
    {
        string[] names = ["Clover", "Maximiliane-Sophie", "Bramble", "Mochi", "Saffron", "Pepper", "Juniper"];
        var popup = scene.GetComponent<FriendsJoinedPopup>()!;
        // Seven made-up friends, not those of Begin, and one has a long name. Ids run from "1",
        // avatars over the odd numbers 1 to 13. The callback does nothing.
        popup.Init([.. names.Select((name, i) => new Vantor.PlayerInfo { Pid = $"{i + 1}", Avatar = $"{i * 2 + 1}", Name = name })], () => { });
        popup.OnPopupEnable();
    }
}

internal sealed class ReferralFewOrbs : ISample
{
    public string View => "Popups/Lobby/Referral/InsufficientOrbsPopup";
    public void Fill(SceneObject scene)
    {
        ReferralSample.Begin();
        scene.GetComponentInChildren<PremiumReward>()!.Show();
        // The cost is given here and not taken from the store items that Begin sends.
        scene.GetComponentInChildren<InsufficientOrbsPopup>()!.Init(new() { BlueOrbs = 90 }, 40);
    }
}

internal sealed class ReferralWelcome : ISample
{
    public string View => "Popups/Lobby/Referral/CongratulationPopup";
    public void Fill(SceneObject view) =>
        view.GetComponent<CongratulationPopup>()!.SetFriendNameAndReward(new() { refDataPid = "7", refDataName = "Bartholomew Clover" }, 1000);
}
