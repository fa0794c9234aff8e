/*
 * Builds quest data as a server would tell it and gives it to QuestController, from which the
 * quest popups then read. QuestSample.Take makes a quest of seven stages whose third is open, and
 * its arguments set the progress and the pass; FirstQuestSample makes a shorter one of three
 * stages, varied through its virtual properties. A Fill signs the player in, stores the data and
 * only then opens its popup. The controller is shared, so each call of setQuestData hands it a new
 * state for whichever popup is opened next.
 */
namespace Gallery;

/// <summary>A quest at its third milestone, with something to collect.</summary>
internal class QuestSample : ISample
{
    private const long Hour = 3_600_000;

    public virtual string View => "Popups/Lobby/QuestPopup";

    /// <summary>
    /// One entry for each stage, in order: the length of this array sets the number of milestones,
    /// and the premium rewards below are made from it too.
    /// </summary>
    private static readonly string[] prizes_ =
    [
        """{ "coins": 100 }""", """{ "gems": 4 }""",
        """{ "coins": 250, "gems": 8 }""",
        """{ "coins": 150, "chest": "SILVER" }""",
        """{ "fragments": { "reward": { "skuByRarityNumber": { "EPIC": 1 }, "grantedFragmentsByRarity": { "EPIC": 2 } } } }""", """{ "gems": 8 }""",
        """{ "chest": "GOLD", "dice": "9" }""",
    ];

    /// <summary>
    /// Count is what a task asks for and Done what the player has in the third stage. All stages
    /// use the same three tasks. The first is complete at 12 of 12, so there is something to
    /// collect. As a property it makes the texts anew at each read.
    /// </summary>
    private static (string Icon, string Text, int Count, int Done)[] tasks_ =>
    [
        ("six", SampleTask.Text(QuestDeed.Six, 12, table: GameType.TYPE_1v1), 12, 12), ("home", SampleTask.Text(QuestDeed.Home, 7), 7, 5),
        ("win", SampleTask.Text(QuestDeed.Win, 3, RuleType.BOLT, bet: 250), 3, 1),
    ];

    /// <summary>Plays a game that brings two tasks further.</summary>
    internal static void Play()
    {
        // First tells a state one step back: "home" at 4 and "win" at 0. After the game has
        // started, the usual state of 5 and 1 is told, so the controller sees both tasks move on
        // by one.
        Take(-1);
        QuestController.Instance.OnGameStarted(null);
        Take();
    }

    /// <param name="more">How much further the last two tasks are.</param>
    /// <param name="pass">The track that the player owns.</param>
    protected static void Take(int more = 0, string pass = QuestPart.FreeTier)
    {
        // Stage 3, task 1 gives "131". The ids stay distinct while a stage has at most ten tasks.
        // Config, progress, rewards and skips all find a task by this id, so they must all use
        // this method.
        static string Id(int milestone, int task) => $"{100 + 10 * milestone + task}";
        // Parses the reward anew each time, so setting the collected flag on one node does not
        // touch another.
        static JSONNode Reward(string json, bool isCollected = false)
        {
            var reward = JSONNode.Parse(json);
            reward["collected"] = isCollected;
            return reward;
        }
        // One clock reading serves all dates and the server time, so that they agree with each
        // other.
        var now = Utils.MillisecondsNow();
        var config = new EventsConfiguration();
        // The key "1" is the event's id; the unlocked event, progress, rewards and skips below
        // refer to it. The event began 47 hours ago and a stage starts every 20 hours: the third
        // at 40 and the fourth at 60, so the third is the current one, with 13 hours to go until
        // the next. All milestones name the pack "clip", which is defined below.
        config.events["1"] = new()
        {
            Name = "Falling sixes", Description = "Tonight the sky is full of dice. Whoever rolls a six may make a wish.", PromotionStartDate = now - 90 * Hour,
            StartDate = now - 47 * Hour, EndDate = now + 62 * Hour, RedeemDate = now + 62 * Hour, UseStaticAsset = true, ShowInResultPopup = true,
            Milestones = Enumerable.Range(1, prizes_.Length).ToDictionary(milestone => milestone, milestone => new DuzuMilestoneConfig
            {
                StartTime = (milestone - 1) * 20 * Hour, UnlockValue = 12, earlyUnlockPackId = "clip",
                TaskIds = [.. tasks_.Select((_, i) => Id(milestone, i))],
            }),
        };
        // Every stage needs its own copy of the three tasks, as TaskIds names them by stage: seven
        // stages give 21 entries.
        foreach (var milestone in Enumerable.Range(1, prizes_.Length))
            foreach (var (i, task) in tasks_.Index())
                config.tasks[Id(milestone, i)] = new()
                {
                    Description = task.Text, Quantity = task.Count, TaskIconKey = task.Icon, Type = task.Icon, ShowInGameHud = true,
                    CTAType = "PLAY",
                };
        config.earlyUnlockPacks["clip"] = new() { [1] = new() { ReduceDuration = 14_400, CoolDownDuration = 7200 } };
        // The key "2" is the tier of the pass; premiumRewards below uses the same key, and
        // QuestCollectSample passes it as the owned one.
        config.premium.priceInfo["2"] = new() { pkgId = "quest_pass_1", amount = [240, 2.99] };
        // The first two stages get full counts, and the third gets Done plus more, except for its
        // first task, which is already complete. With more = 2, "home" reaches 7 of 7 and "win" 3
        // of 3, which completes the stage. Task rewards are worth 30, 35 and 40 coins and count as
        // collected in stages 1 and 2. The entry "rewardValue" holds the prize of the stage
        // itself; it is also collected in stage 3 if the player owns the pass. Premium prizes are
        // all uncollected, and skip prices exist only for stage 3.
        QuestController.Instance.setQuestData(new()
        {
            questConfig = new() { tolviVersion = "gallery", config = Records.ToNode(config) }, serverTimeForQuest = now, unlockedForEventId = "1",
            questUnlockLevel = 1, questEventMeta = new() { ["1"] = new() { InGameSurfacingAllowed = true } }, eventPass = new() { currentOwnedTier = pass },
            eventData = new()
            {
                ["1"] = Enumerable.Range(1, 3)
                    .ToDictionary(milestone => milestone,
                        milestone => tasks_.Index()
                            .ToDictionary(task => Id(milestone, task.Index),
                                task => (JSONNode)(milestone < 3 ? task.Item.Count : task.Item.Done + (task.Index > 0 ? more : 0)))),
            },
            newQuestRewards = new()
            {
                ["1"] = prizes_.Index().ToDictionary(prize => prize.Index + 1,
                    prize => tasks_.Index().Select(task => (Key: Id(prize.Index + 1, task.Index), Value: Reward($$"""{ "coins": {{30 + 5 * task.Index}} }""",
                        prize.Index < 2))).Append((Key: "rewardValue", Value: Reward(prize.Item, prize.Index < (pass == QuestPart.PassTier ? 3 : 2))))
                        .ToDictionary(reward => reward.Key, reward => reward.Value)),
            },
            premiumRewards = new()
            {
                ["2"] = new()
                {
                    ["1"] = prizes_.Index().ToDictionary(prize => prize.Index + 1,
                        prize => new Dictionary<string, JSONNode>
                        {
                            ["rewardValue"] = Reward(prize.Index switch
                            {
                                2 => """{ "coins": 1200, "fragments": { "reward": { "skuByRarityNumber": { "EPIC": 1 }, "grantedFragmentsByRarity": { "EPIC": 4 } } } }""",
                                0 or 4 or 6 => """{ "gems": 15 }""",
                                _ => """{ "chest": "GOLD" }""",
                            }),
                        }),
                },
            },
            questSkipObj = new()
            {
                ["1"] = new()
                {
                    [3] = tasks_.Index().Select(task => (Key: Id(3, task.Index), Value: JSONNode.Parse("""{ "skipArr": [5, 8, 11, 14], "type": "cash" }""")))
                        .Append((Key: "skipRemaining", Value: (JSONNode)1)).ToDictionary(skip => skip.Key, skip => skip.Value),
                },
            },
        });
    }

    /// <summary>
    /// The base version expects the popup on the view itself. Subclasses whose view is a gallery
    /// scene look for it among the children instead.
    /// </summary>
    public virtual void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        view.GetComponent<QuestPopup>()!.OnPopupEnable();
    }
}

/// <summary>A stage is done, and the player has the pass: they have collected what everybody gets, and not yet what the pass adds.</summary>
internal sealed class QuestCollectSample : QuestSample
{
    public override string View => "Gallery/More/QuestCollect";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // Brings the last two tasks to their full counts and gives the player tier "2", so the
        // third stage is done while its premium prize is still open.
        Take(2, "2");
        view.GetComponentInChildren<QuestPopup>(true)!.OnPopupEnable();
    }
}

/// <summary>An offer to have a whole stage done for a price.</summary>
internal sealed class QuestOfferSample : QuestSample
{
    public override string View => "Gallery/More/QuestOffer";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        ConfigurationController.Instance.PreloadConfigurations();
        // The bundle comes first, then the offer's conditions, then the quest. The name
        // "weeklyEvents" links the bundle to the offer.
        BundleSamples.Take("weeklyEvents", [BundleSamples.Pack("BUNDLE_SEASON", 1, 60,
            $$"""{ "type": "{{MetaOffersController.WeeklyEventDayCompletionType}}", "quantity": 1 }""", BundleSamples.Amount("coins", 2500))]);
        // The state "on" in metaOfferState names the branch of the same name in the features. The
        // condition allows up to 999999 seconds before the end; this quest has 62 hours left,
        // which is 223200 seconds, so it is met.
        MetaOffersController.Instance.OnLogin(new() { metaOfferState = new() { ["weeklyEvents"] = "on" } }, JSONNode.Parse("""
            { "version": "1", "features": { "weeklyEvents": { "on": { "offer_trigger_conditions": [{ "type": "event_time_remaining", "maxEventTimeRemainingSec": 999999 }],
              "CTA": { "price": { "mode": "final_with_strike" } } } } } }
            """));
        Take();
        view.GetComponentInChildren<QuestPopup>(true)!.OnPopupEnable();
    }
}

/// <summary>Every newcomer's first quest: three stages, and no pass.</summary>
internal class FirstQuestSample : ISample
{
    public virtual string View => "Gallery/More/FirstQuest";
    /// <summary>
    /// False leaves the event without an unlocked id and without progress.
    /// </summary>
    protected virtual bool HasBegun => true;
    /// <summary>
    /// Multiplies the counts of the first stage's two tasks: 0 gives no progress, 1 gives 2 of 2
    /// and 3 of 3.
    /// </summary>
    protected virtual int Done => 0;
    private const long Length = 119 * 3_600_000;

    /// <summary>
    /// Two tasks for each stage, in stage order: entries 0 and 1 belong to stage 1, 2 and 3 to
    /// stage 2, 4 and 5 to stage 3. Rewards and Fill both rely on this pairing.
    /// </summary>
    private static (string Icon, string Text, int Count, int Coins)[] tasks_ =>
    [
        ("play", SampleTask.Text(QuestDeed.Play, 2), 2, 50), ("six", SampleTask.Text(QuestDeed.Six, 3), 3, 40), ("home", SampleTask.Text(QuestDeed.Home, 3), 3, 60),
        ("capture", SampleTask.Text(QuestDeed.Capture, 2), 2, 60), ("play", SampleTask.Text(QuestDeed.Play, 3), 3, 80), ("home", SampleTask.Text(QuestDeed.Home, 5), 5, 80),
    ];

    private static readonly string[] prizes_ = ["""{ "coins": 150 }""", """{ "gems": 5 }""", """{ "coins": 250, "chest": "SILVER" }"""];

    /// <summary>
    /// Stage 2, task 1 gives "21". Stages count from 1 and tasks from 0.
    /// </summary>
    private static string Id(int stage, int task) => $"{10 * stage + task}";

    /// <summary>
    /// Finds the coins through the pairing in tasks_: stage 2, task 1 is entry 2 * 1 + 1 = 3, worth
    /// 60 coins. The prize of the stage goes under "rewardValue", beside the task ids. The stage
    /// must be from 1 to 3.
    /// </summary>
    private static Dictionary<string, JSONNode> Rewards(int stage)
    {
        JSONNode Coins(int task) => JSONNode.Parse($$"""{ "coins": {{tasks_[2 * (stage - 1) + task].Coins}} }""");
        return new() { [Id(stage, 0)] = Coins(0), [Id(stage, 1)] = Coins(1), ["rewardValue"] = JSONNode.Parse(prizes_[stage - 1]) };
    }

    /// <summary>
    /// Not virtual: the variants differ only in View, HasBegun and Done, which are read here.
    /// </summary>
    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        var now = Utils.MillisecondsNow();
        var config = new EventsConfiguration();
        config.events["1"] = new()
        {
            Name = "First steps", Description = "Play, roll, and come home: three short stages, and a chest at the end.",
            PromotionStartDate = now - 1000, StartDate = now - 1000, EndDate = now + Length, RedeemDate = now + Length, UseStaticAsset = true,
            Milestones = Enumerable.Range(1, 3).ToDictionary(stage => stage, stage => new DuzuMilestoneConfig { TaskIds = [Id(stage, 0), Id(stage, 1)] }),
        };
        // Turns the flat index back into stage and task, the reverse of the sum in Rewards: entry
        // 3 becomes stage 1 + 3 / 2 = 2 and task 3 % 2 = 1.
        foreach (var (i, (icon, text, count, _)) in tasks_.Index())
            config.tasks[Id(1 + i / 2, i % 2)] = new() { Description = text, Quantity = count, TaskIconKey = icon, Type = icon, CTAType = "PLAY" };
        // Only the first stage has progress, because the quest began a second ago.
        var progress = new Dictionary<string, JSONNode> { [Id(1, 0)] = Done * tasks_[0].Count, [Id(1, 1)] = Done * tasks_[1].Count };
        QuestController.Instance.setQuestData(new()
        {
            questConfig = new() { tolviVersion = "first", config = Records.ToNode(config) }, serverTimeForQuest = now, questUnlockLevel = 1,
            unlockedForEventId = HasBegun ? "1" : "", eventData = new() { ["1"] = HasBegun ? new() { [1] = progress } : [] },
            newQuestRewards = new() { ["1"] = Enumerable.Range(1, 3).ToDictionary(stage => stage, Rewards) },
        });
        view.GetComponentInChildren<QuestPopup>(true)!.OnPopupEnable();
    }
}

/// <summary>
/// The same quest before the player has started it.
/// </summary>
internal sealed class NewQuestSample : FirstQuestSample
{
    public override string View => "Gallery/More/QuestBefore";
    protected override bool HasBegun => false;
}

/// <summary>
/// The first stage has all its tasks done, with the reward still to be taken.
/// </summary>
internal sealed class ReadyQuestSample : FirstQuestSample
{
    public override string View => "Gallery/More/QuestReady";
    protected override int Done => 1;
}

internal sealed class QuestRulesSample : QuestSample
{
    public override string View => "Popups/Lobby/QuestRulesPopUp";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        view.GetComponent<QuestRulesPopup>()!.OnPopupEnable();
    }
}

internal sealed class QuestPassSample : QuestSample
{
    public override string View => "Popups/Lobby/QuestEventPassPromoPopup";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        view.GetComponent<QuestEventPassPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class QuestPassCardSample : QuestSample
{
    public override string View => "Widgets/EventPassStoreCard";

    /// <summary>
    /// Only the data is set; no component of the card is called here.
    /// </summary>
    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
    }
}

internal sealed class QuestSkipSample : QuestSample
{
    public override string View => "Popups/Lobby/QuestSkipTask";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        // Can be read only after Take, which puts the third stage in play; that is also the stage
        // with skip prices.
        var milestone = QuestController.Instance.GetEventData().GetCurrentMilestone()!;
        view.GetComponent<SkipPopup>()!.InitChildren(SkipPopupType.SKIP, milestone, milestone.TasksData[1]);
    }
}

internal sealed class QuestEarlyUnlockSample : QuestSample
{
    public override string View => "Popups/Lobby/QuestEarlyUnlockSkip";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        // Next is there because the current stage is the third of seven. The callback does
        // nothing, so the outcome of the popup has no effect here.
        view.GetComponent<EarlyEventSkip>()!.Init(QuestController.Instance.GetEventData().Next!, new() { Cost = 6, ReduceDuration = 28_800 }, (_, _) => { });
    }
}

internal sealed class QuestPassInfoSample : ISample
{
    public string View => "Popups/Lobby/Quests/EventPassInfoPopup";

    public void Fill(SceneObject view) => view.GetComponent<EventPassInfoPopup>()!.OnPopupEnable();
}
