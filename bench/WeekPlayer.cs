/*
 * Plays one simulated person against the back end, mostly through the same HTTP calls that a game
 * would make. The constructor makes the account and gives it its past. After that a visit goes in
 * order: Come collects and fetches the receipt, then ChooseGame, Sit and StandUp serve each table,
 * and Leave collects again and buys. What the back end last told about the user stays in user_,
 * which many steps read, while purse and level are looked up afresh. Most collecting simply asks
 * until Call returns null, which means refused.
 */
using Duzu.Backend;
using Duzu.Backend.CoOp;
using Duzu.Backend.Tests;
using Duzu.Backend.Vantor;
using Duzu.Tests;
using Microsoft.Extensions.DependencyInjection;

/// <param name="Hours">When they come.</param>
/// <param name="Games">How many they play each time.</param>
/// <param name="Level">Where they are as the week begins.</param>
/// <param name="Coins">What they have saved until then, beside what newcomers get.</param>
public sealed record Habit(string Name, int[] Hours, int Games, int Level = 1, long Coins = 0);

/// <summary>An account of somebody who takes what is free, plays for a twentieth of their coins, and buys what they can well afford.</summary>
public sealed class WeekPlayer
{
    /// <summary>
    /// The reason under which the starting purse is booked. WeekWorld.Ledger leaves it out, so that
    /// it doesn't count as income of the week.
    /// </summary>
    public const string Before = "before";
    /// <summary>
    /// A thing may cost a third of the purse at most: with 3000 coins, up to 1000.
    /// </summary>
    private const int Spare = 3;
    /// <summary>
    /// Must rise, because Bet takes the last that fits and CanPlay takes the first as the lowest.
    /// </summary>
    private static readonly long[] bets_ = [100, 250, 500, 1000, 2500, 5000, 10_000, 25_000];

    private readonly BackendHost backend_;
    private readonly HttpClient http_ = new();
    /// <summary>
    /// The constructor's first Call goes out before these are known, and its answer sets them.
    /// </summary>
    private readonly string pid_ = "", token_ = "";
    /// <summary>
    /// Games that tasks ask for, first come first served. ChooseGame takes one out for each game,
    /// and falls back to a classic 1v1 when there are none.
    /// </summary>
    private readonly Queue<(RuleType Rule, GameType Type)> wanted_ = [];
    /// <summary>
    /// A snapshot, which rewards and purchases don't change. Come, Leave and CollectYears fetch it
    /// anew.
    /// </summary>
    private JSONNode user_ = JSONNode.None;
    private string receipt_ = "";
    private GameLine? line_;

    public Habit Habit { get; }
    public string Pid => pid_;
    /// <summary>Times that they wanted to play and couldn't.</summary>
    public int Stuck { get; private set; }
    public int Chests { get; private set; }

    public WeekPlayer(BackendHost backend, Habit habit)
    {
        (backend_, Habit) = (backend, habit);
        user_ = Call("/user/new_v2")!["user"];
        (pid_, token_) = (user_["pid"].Text, user_["access_token"].Text);
        // Comes before the purse is filled, as it empties the ledger and sets the purse back to
        // what it found.
        if (habit.Level > 1) CollectYears();
        backend_.Database.Change(() => backend_.Services.GetRequiredService<Purses>()
            .Add(pid_, Before, habit.Coins, xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(habit.Level)));
    }

    /// <summary>Collects the medals of the years before this week, and takes away what they brought: that is spent by now.</summary>
    private void CollectYears()
    {
        // Has to be read before the medals pay out, since these are the values that go back at the
        // end.
        var before = Account;
        backend_.Database.Change(() => backend_.Players.SetGames(pid_, new() { played = new() { [(int)GameType.TYPE_1v1] = 1000 } }));
        // Fetched after the games are set, because CollectMedals goes by the medals in user_.
        user_ = Call($"/user/{pid_}/get_v2")!["user"];
        CollectMedals();
        backend_.Database.Change(() =>
        {
            backend_.Database.Execute("DELETE FROM ledger WHERE pid = $pid", ("$pid", pid_));
            // Names just the purse and the experience, so the games played remain.
            backend_.Database.Execute("UPDATE players SET coins = $coins, cash = $cash, xp = $xp WHERE pid = $pid",
                ("$coins", before.Coins), ("$cash", before.Cash), ("$xp", before.Xp), ("$pid", pid_));
        });
    }

    /// <summary>
    /// Looked up at each use, so Coins and Cash are right in the middle of a visit, when user_ may
    /// be behind.
    /// </summary>
    private Player Account => backend_.Players.Find(pid_)!;
    public long Coins => Account.Coins;
    public long Cash => Account.Cash;
    public int Level => PlayerLevelsConfig.Shipped.GetLevelForXp(Account.Xp);
    public long GamesPlayed => Account.GamesPlayed;
    /// <summary>
    /// Counts from the snapshot, so what Leave buys shows after the next visit has begun.
    /// </summary>
    public int Things => user_["questInventory"].Entries.Where(kind => kind.Key != "emoji").Sum(kind => kind.Value.Count);
    /// <summary>
    /// The highest bet of which the purse holds twenty. With 12,000 coins that is 500, as 1000
    /// would need 20,000. Below 2000 coins it is the lowest bet, though that is more than a
    /// twentieth.
    /// </summary>
    public long Bet => bets_.LastOrDefault(bet => bet * 20 <= Coins, bets_[0]);
    public bool CanPlay => Coins >= bets_[0];

    /// <summary>The next game that the quest asks for, at the lowest bet, or one as always.</summary>
    public (RuleType Rule, GameType Type, long Bet) ChooseGame() =>
        wanted_.TryDequeue(out var wanted) ? (wanted.Rule, wanted.Type, bets_[0]) : (RuleType.CLASSIC, GameType.TYPE_1v1, Bet);

    /// <returns>Null when it was refused.</returns>
    private JSONNode? Call(string path, params (string Key, object Value)[] form)
    {
        var fields = form.Select(field => KeyValuePair.Create(field.Key, $"{field.Value}")).Append(new("pid", pid_)).Append(new("access_token", token_));
        // The id is made once and kept for all tries, as that is how a repeated request can be
        // known. After three failures that are caught, the fourth goes to the caller.
        for (var (id, tries) = ($"{Guid.NewGuid():N}", 0); ; tries++)
        {
            try
            {
                var answer = JSONNode.Parse(http_.Send(RequestId.Post(backend_.Address + path, id, fields)).Content.ReadAsStringAsync().Result);
                // The payload is JSON written as text inside the JSON, so it is parsed a second
                // time. Any code but zero becomes null, which ends the loops that collect.
                return answer["returnCode"].Int == 0 ? JSONNode.Parse(answer["payload"].Text) : null;
            }
            // A busy machine has let the line lie for too long. What is asked again happens once.
            catch (HttpRequestException) when (tries < 3) { }
        }
    }

    public void Come()
    {
        user_ = Call($"/user/{pid_}/get_v2")!["user"];
        // Sit hands this to the client, so nobody can sit down before they have come.
        receipt_ = user_["rcpt"].Text;
        var more = Call("/user/getUserExtendedInfo")!;
        if (more["pdbGrantEligible"].Bool) Call("/user/grantDailyBonus");
        foreach (var currency in new[] { "coins", "cash" }) Call("/user/claimDailyStoreRewards", ("assetType", currency));
        Call("/user/eventHubChest");
        Collect();
        var ladders = Records.Read<LadderLogin>(more);
        // Each ladder goes on from where its pointer stands, one step at a time until a step is
        // refused. A ladder that is missing or has no timer is passed over.
        foreach (var (sale, ladder) in new[] { ("ladderSale", ladders.ladderSaleClientPayload), ("starterLadderSale", ladders.starterLadderPayload) })
            if (ladder?.eventTimerData is { } times)
                for (var step = ladder.progressPointer; Call($"/user/{sale}/rewardCollect", ("eventId", times.eventId), ("tierId", step)) != null;) step++;
    }

    /// <summary>Collects what letters, medals, the season, the quest and chests have for the player.</summary>
    private void Collect()
    {
        if (user_["letters"].Any(letter => letter["gift"].Exists)) Call("/inbox/take", ("id", 0));
        CollectMedals();
        var season = Records.Read<TokkaraPassData>(Call("/user/tokkarapass/data")!["tokkaraPassData"]);
        // Begins one tier after the last collected on each track: with 4 collected it asks for 5,
        // then 6, until one is refused.
        foreach (var (type, collected) in new[]
        {
            (TokkaraPassRewardType.FREE, season.FreeRewardCollected), (TokkaraPassRewardType.GOLD_PASS, season.TokkaraPassRewardCollected),
            (TokkaraPassRewardType.DIAMOND_PASS, season.DiamondPassRewardCollected),
        })
            for (var tier = collected + 1; Call("/user/tokkarapass/rewardCollect", ("type", (int)type), ("tier", tier)) != null; tier++) { }
        while (Call("/user/tokkarapass/rewardCollect", ("type", (int)TokkaraPassRewardType.LUCKY_DROP)) != null) { }
        if (user_["leagues"]["result"]["leagueId"].Text is { Length: > 0 } week) Call("/league/reward", ("leagueId", week));
        // Newcomers have none yet.
        var quest = Call("/user/updateUnlockForEvent") is { } told ? Records.Read<QuestPart>(told) : new();
        foreach (var (id, milestones) in quest.eventData ?? [])
            foreach (var (milestone, tasks) in milestones)
                foreach (var task in tasks.Keys.Append(QuestPart.MilestoneReward))
                {
                    // The answer doesn't matter here: tasks that aren't done are refused, and the
                    // loop goes on. The milestone's own reward is asked for after its tasks.
                    Call("/user/collectQuestReward", ("task_id", $"{id}_{milestone}_{task}"), ("tier", QuestPart.FreeTier));
                    var asked = Records.Read<DuzuTaskConfig>(user_["questConfig"]["config"]["tasks"][task]);
                    // Games are wanted for the last milestone alone, and for tasks that name a
                    // rule or a number of players.
                    if (milestone == milestones.Keys.Max() && (asked.Mode > RuleType.NONE || asked.PlayerNum != GameType.NONE))
                        Want(asked.Mode, asked.PlayerNum);
                }
        CollectDay();
        foreach (var wheel in Enum.GetValues<SpinnerType>())
            while (Call("/user/onLuckySpinner", ("spinnerType", wheel)) != null) Call("/user/onCollectLuckySpinnerReward", ("spinnerType", wheel));
        CollectLiveEvents();
        Call("/user/unlockMiniEvents");
        while (Call("/user/collectMiniEventsMilestoneReward") != null) { }
        while (Call("/user/collectMiniEventsUncollectedReward") != null) { }
        Call("/user/collectible/claimfree");
        Call("/user/collectible/claim");
        Call("/user/collectible/claimuncollected");
        // Read once, after the steps above. A chest without the time hasn't been queued, one with
        // zero can be opened, and one with more is still waiting.
        var slots = Call("/receipt/get")!["chestSlots"].Entries.ToArray();
        foreach (var (slot, chest) in slots)
            if (chest.Has("opensAfterMilliseconds") && chest["opensAfterMilliseconds"].Long == 0
                && Call("/user/openChest", ("slot_id", slot), ("chest_type", chest["chestType"].Text)) != null)
                Chests++;
        // Works on the list from before the opening. Chests just opened have a time there, so they
        // aren't queued again.
        foreach (var (slot, chest) in slots)
            if (!chest.Has("opensAfterMilliseconds")) Call("/user/addToChestUnlockQueue", ("slotId", slot), ("chestType", chest["chestType"].Text));
    }

    /// <summary>
    /// Collects what live events have for the player. A broken win streak goes on from its
    /// last milestone, and tokens buy puzzle pieces in their order.
    /// </summary>
    private void CollectLiveEvents()
    {
        foreach (var feature in backend_.Services.GetServices<ILiveFeature>())
        {
            // Asks anew each time, as each reward or piece changes what is left.
            FeaturePayload Now() => feature.PayloadFor(pid_, new Dictionary<string, int>());
            if (feature.Uri == FEATURE_URI.Streak)
                Call(FeatureApiRoutes.Action(feature.Name), ("fid", Now().EVI.First().Key), ("Uri", VANTOR_GAME_ACTION.RESET));
            foreach (var (id, node) in Now().EVI.Where(one => feature.Uri == FEATURE_URI.PUZZLE && one.Value.EC != null))
                foreach (var page in node.EC!.FeatureMeta!.Collection!.Pages!)
                    for (var piece = 1; Call(FeatureApiRoutes.PuzzleManiaUnlockCard(id), ("cardId", $"{page.Key}-{piece}")) != null;) piece++;
            // Any stops at the first reward that is granted, and the keys are then read again. It
            // ends when a whole round is refused.
            while (Now().RE.Keys.Any(key => Call(FeatureApiRoutes.CollectReward, ("fid", key), ("featureUri", feature.Uri)) != null)) { }
            backend_.Database.Change(() => feature.Join(pid_));
        }
        var teams = backend_.Services.GetRequiredService<CoOps>();
        // Goes on only while the balance falls: from 5 to 3 it taps again, but from 3 to 3 it
        // stops. Without that, a refused tap would repeat forever.
        for (var (id, left) = teams.BalanceOf(pid_); left > 0; left = teams.BalanceOf(pid_).Currency is var now && now < left ? now : 0)
            Call($"/user/mg/{SpinWheelRoutes.Game}/{id}-wheel/{SpinWheelRoutes.PlayerTap}", ("multiplier", 1));
        Call(FeatureApiRoutes.CollectReward, ("fname", teams.Name), ("fid", teams.Stamp.Split(' ')[0]));
    }

    private void CollectMedals()
    {
        // A medal can pay several times, so each is asked for until it is refused. Needs a fresh
        // user_, which gives the names.
        foreach (var medal in user_["achievementData"].Entries.Select(medal => medal.Key))
            while (Call("/user/collectAchievementReward", ("task_id", medal)) != null) { }
    }

    private void CollectDay()
    {
        DailyChallengeData Day() => Records.Read<DailyChallengeData>(Call("/user/getDailyChallengeData")!["dailyChallengeData"]);
        foreach (var (bucket, task) in Day().tasks.Index())
        {
            // The bucket is the task's place in the list. A task that is neither ready nor short
            // of its goal needs nothing.
            if (task.IsReady) Call("/user/collectDailyChallengeTaskReward", ("bucket_id", bucket), ("task_id", task.taskID));
            else if (!task.IsReached) Want(task.cta.Split('.'));
        }
        while (Day().milestone.collect) Call("/user/collectDailyChallengeMilestone");
    }

    /// <summary>
    /// Queues the game that a task asks for by its route, such as "onlineGameStartPopUp.2v2" or
    /// "onlineGameStartPopUp.generic.rush".
    /// </summary>
    private void Want(string[] route)
    {
        // A route that is too short gives null at these places, which matches nothing, so no game
        // is queued.
        if (route.ElementAtOrDefault(1) == "2v2") Want(RuleType.CLASSIC, GameType.TYPE_2v2);
        else if (Enum.TryParse<RuleType>(route.ElementAtOrDefault(2), ignoreCase: true, out var rule)) Want(rule, GameType.NONE);
    }

    /// <summary>
    /// Fills in what a task leaves open: 2v2 without a rule becomes classic 2v2, and a rule without
    /// a number of players is played 1v1.
    /// </summary>
    private void Want(RuleType rule, GameType type) =>
        wanted_.Enqueue((rule > RuleType.NONE ? rule : RuleType.CLASSIC, type == GameType.NONE ? GameType.TYPE_1v1 : type));

    public ScriptedClient Sit(GameServer server, RoomTime time)
    {
        ScriptedClient client = null!;
        // Client and line need each other. The client's sender looks up line_ when it is used, so
        // the line can be made afterwards, but nothing may be sent before that. Turns wait on the
        // room's clock, which WeekWorld moves on by hand.
        client = new(pid_, receipt_, text => line_!.Receive(text), turn => time.After(700, turn));
        line_ = new(server, client.Hear);
        return client;
    }

    /// <summary>
    /// Closes the line of the latest Sit, so it must come before the next one replaces it.
    /// </summary>
    public void StandUp() => line_!.Close();

    public void Leave()
    {
        // Looked at before Collect, which may bring the coins that were missing. It counts once a
        // visit at most.
        if (!CanPlay) Stuck++;
        user_ = Call($"/user/{pid_}/get_v2")!["user"];
        Collect();
        // Something new from time to time, of what they can well afford.
        foreach (var (with, have) in new[] { (PurchaseType.COINS, Coins), (PurchaseType.CASH, Cash) })
            if (FindThing(with, have) is { } thing) Call("/inventory/purchase", ("assetType", thing.Kind), ("assetId", thing.Id));
    }

    /// <summary>
    /// The dearest thing for that currency that fits the purse and isn't owned yet. Each currency
    /// has its own things, so Leave can search twice with one snapshot and not find the same thing.
    /// </summary>
    private Duzu.Backend.Inventory.Item? FindThing(PurchaseType with, long have) => Duzu.Backend.Inventory.Catalogue.Shipped.All
        .Where(item => item.Price.purchaseWithNew == with && item.Price.amount * Spare <= have && !user_["questInventory"][item.Kind].Has(item.Id))
        .MaxBy(item => item.Price.amount);
}
