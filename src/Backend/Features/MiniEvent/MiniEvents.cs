using Duzu.Backend.Events;
using Duzu.Backend.Tasks;

namespace Duzu.Backend.MiniEvent;

public sealed class MiniEventState : SeasonState
{
    /// <summary>The number of the event; 0 before the player's first.</summary>
    public int number;
    public bool isUnlocked;
    /// <summary>How much is done of each task since it last brought keys.</summary>
    public int[] counts = [];
    public int keys;
    /// <summary>The keys that the present game has brought.</summary>
    [Lasts] public int keysInGame;
    /// <summary>How many of the first rewards are paid.</summary>
    public int claimed;
    /// <summary>The percentage of the rewards' coins that the player gets, by their level when the event came.</summary>
    public int worth = 100;
    /// <summary>When the boost ends, in milliseconds since 1970.</summary>
    public long boostedUntil;
    public int boostsBought, boostsWatched, bonusesWatched;
    /// <summary>What earlier events had ready for the player.</summary>
    [Lasts] public List<JSONNode> left = [];
}

/// <summary>How far players have come in the mini event. Its tasks begin anew each time that they are done.</summary>
[Service]
public sealed class MiniEvents(PlayerStates states, PlayerStore players, Purses purses, Grants grants, ContentFiles content, BetFactors factors,
    TaskTexts texts, Database database)
{
    /// <summary>The type under which clients fetch the events' bundles.</summary>
    public const string Bundles = "minievent";

    private const string FactorName = "miniEvent", Leftovers = "what was left of a mini event";

    private readonly Content<MiniEventRules> rules_ = content.Open<MiniEventRules>("miniEvents");
    private readonly Rotation<MiniEventPlan> plans_ = new(content, database, "mini event");

    private static DateTimeOffset Time => ServerTime.Now;
    private MiniEventRules Rules => rules_.Always;

    /// <summary>The event that runs or comes next.</summary>
    private Turn<MiniEventPlan> Now => plans_.Open(plans_.At(Schedule, Time)!.Value);
    private Schedule Schedule => new(Rules.Begins, Rules.Hours, Rules.EveryDays, Rules.Order, Rules.AnnouncedHours);
    private MiniEventPlan PlanOf(MiniEventState state) => plans_.Open(plans_.Find(Schedule, state.number, Time)).Value;

    /// <summary>Returns how the player stands in the event that runs or comes next. What the last one had ready waits for them.</summary>
    private MiniEventState Enter(string pid)
    {
        var (state, now) = (states.Read<MiniEventState>(pid), Now);
        var isNew = state.number != now.Number;
        if (isNew)
        {
            if (state.number > 0)
            {
                state.left.AddRange(ReadyFor(state).Select(reward => reward.ToNode()));
                state.claimed += ReadyFor(state).Length;
            }
            if (!state.Turn(state.number, now.Number)) (state.number, state.worth) = (now.Number, Reward.WorthFor(players.Find(pid)));
        }
        state.boostedUntil = Clock.Until(state.boostedUntil, 60_000 * Rules.Boost.Minutes, Time.ToUnixTimeMilliseconds());
        Array.Resize(ref state.counts, PlanOf(state).Tasks.Length);
        if (isNew) states.Save(state);
        return state;
    }

    private MiniEventStep[] StepsFor(MiniEventState state) =>
        [.. PlanOf(state).Rewards.Select(step => step with { Reward = step.Reward.Worth(state.worth) })];

    private Reward[] ReadyFor(MiniEventState state) =>
        [.. StepsFor(state).Skip(state.claimed).TakeWhile(step => step.Keys <= state.keys).Select(step => step.Reward)];

    private static bool IsBoosted(MiniEventState state) => state.boostedUntil > Time.ToUnixTimeMilliseconds();
    private bool MayEarn(MiniEventState state) => state.isUnlocked && state.keys < PlanOf(state).Rewards[^1].Keys;

    public void Unlock(string pid)
    {
        var state = Enter(pid);
        if (state.isUnlocked) return;
        if (Time < Now.From || players.Find(pid) is not { } player || player.Level < Rules.UnlockLevel)
            throw new ApiException(ReturnCode.Error, "MINI_EVENT_NOT_YET");
        state.isUnlocked = true;
        states.Save(state);
    }

    public void Collect(ApiCall call)
    {
        var (state, asked) = (Enter(call.Pid), call.Read<CollectMiniEventReward>());
        if (asked.eventId == $"{state.number}") call.MustHaveSeen(asked.step, state.claimed, "COLLECTED_ALREADY");
        if (ReadyFor(state) is not [var reward, ..])
        {
            // The event may have ended as they pressed: then it's among what that has left.
            GiveAllLeft(call, state);
            return;
        }
        state.claimed++;
        states.Save(state);
        grants.Give(call, $"mini event {state.number}", reward);
    }

    /// <summary>What earlier events have left for the player; none when there is nothing.</summary>
    public MiniEventsUncollectedRewards? LeftOf(string pid) => Enter(pid).left is { Count: > 0 } left ? new()
    {
        coins = left.Sum(reward => reward["coins"].Int), cash = left.Sum(reward => reward["cash"].Int),
        vantor = JSONNode.Array(left.SelectMany(reward => reward["vantor"])),
        chest = left.Count(HasThings), things = JSONNode.Array(left.Where(HasThings).Select(ThingsOf)),
    } : null;

    private static bool HasThings(JSONNode reward) => ThingsOf(reward).Count > 0;

    private static JSONNode ThingsOf(JSONNode reward)
    {
        var things = reward.Copy();
        foreach (var told in new[] { "coins", "cash", "vantor" }) things.Remove(told);
        return things;
    }

    public UncollectedRewardWithReceipt CollectLeft(ApiCall call)
    {
        var state = Enter(call.Pid);
        var (coins, cash) = (state.left.Sum(reward => reward["coins"].Int), state.left.Sum(reward => reward["cash"].Int));
        if (coins + cash == 0)
        {
            GiveAllLeft(call, state);
            return new();
        }
        foreach (var reward in state.left)
        {
            reward.Remove("coins");
            reward.Remove("cash");
        }
        state.left.RemoveAll(reward => reward.Count == 0);
        states.Save(state);
        grants.Give(call, Leftovers, Reward.Of(coins, cash));
        return new() { rewardedCoins = coins, rewardedCash = cash };
    }

    private void GiveAllLeft(ApiCall call, MiniEventState state)
    {
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, Leftovers, left);
    }

    public MiniEventBoostData BuyBoost(ApiCall call)
    {
        var (state, asked) = (Enter(call.Pid), call.Read<BuyMiniEventBoost>());
        var price = CashFor(state);
        if (price == 0 || !MayBoost(state)) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        call.MustHaveSeen(asked.bought, state.boostsBought);
        call.MustHaveSeen(asked.price, price);
        purses.Spend(call.Pid, $"mini event {state.number}, more keys", cash: price);
        state.boostsBought++;
        Boost(state);
        return BoostOf(state);
    }

    private int CashFor(MiniEventState state) => Rules.Boost.Cash.ElementAtOrDefault(state.boostsBought);
    private bool MayBoost(MiniEventState state) => MayEarn(state) && !IsBoosted(state);

    private void Boost(MiniEventState state)
    {
        state.boostedUntil = Time.AddMinutes(Rules.Boost.Minutes).ToUnixTimeMilliseconds();
        states.Save(state);
    }

    /// <summary>Gives the keys, or the boost, for a clip that was watched to its end.</summary>
    public void Watch(string pid, bool forKeys)
    {
        var state = Enter(pid);
        if (forKeys ? state.bonusesWatched >= Rules.Bonus.Clips || !MayEarn(state) : state.boostsWatched >= Rules.Boost.Clips || !MayBoost(state))
            throw new ApiException(ReturnCode.Error, MayEarn(state) ? "VIDEO_OVER_TEXT" : "OFFER_IS_OVER");
        if (forKeys)
        {
            state.bonusesWatched++;
            GiveKeys(state, Rules.Bonus.Keys);
        }
        else
        {
            state.boostsWatched++;
            Boost(state);
        }
    }

    /// <summary>Gives keys, and says how many of them the player has a use for.</summary>
    public int GiveKeys(string pid, int keys) => Enter(pid) is var state && MayEarn(state) ? GiveKeys(state, keys) : 0;

    private int GiveKeys(MiniEventState state, int keys)
    {
        var used = Math.Min(keys, PlanOf(state).Rewards[^1].Keys - state.keys);
        state.keys += used;
        states.Save(state);
        return used;
    }

    /// <summary>Counts what a player has done, and returns the news of what that has brought, if anything.</summary>
    public IReadOnlyList<TaskProgressNotificationPacket> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) =>
        deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<TaskProgressNotificationPacket>>(() =>
        {
            // An account can be deleted while its game goes on.
            if (players.Find(pid) == null || Enter(pid) is var state && !MayEarn(state)) return [];
            var (isCounted, earned) = (false, new Dictionary<string, int>());
            var factor = factors.Of(FactorName, game) * (IsBoosted(state) ? Rules.Boost.Factor : 1);
            foreach (var (i, task) in PlanOf(state).Tasks.Index())
            {
                var times = task.Takes(game) ? deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times) : 0;
                if (times == 0) continue;
                isCounted = true;
                state.counts[i] += times;
                if (state.counts[i] >= task.Count)
                    earned[IdOf(task, i)] = (int)Math.Round(state.counts[i] / task.Count * task.Keys * factor, MidpointRounding.AwayFromZero);
                state.counts[i] %= task.Count;
            }
            if (game != default) state.keysInGame += earned.Values.Sum();
            if (isCounted) GiveKeys(state, earned.Values.Sum());
            return earned.Count > 0 ? [new() { pid = pid, Progress = new() { miniEvents = earned } }] : [];
        });

    /// <summary>Forgets what an earlier game has brought: the player may have left it, or it broke off.</summary>
    public void BeginGame(string pid)
    {
        if (Enter(pid) is not { keysInGame: > 0 } state) return;
        state.keysInGame = 0;
        states.Save(state);
    }

    /// <summary>Shows in the result how the bet, and a boost, have multiplied the game's keys.</summary>
    public void End(GameResult game)
    {
        if (players.Find(game.Pid) == null || Enter(game.Pid) is not { keysInGame: > 0 and var keys } state) return;
        var (factor, boost) = (factors.Of(FactorName, PlayedAt.Of(game)), IsBoosted(state) ? Rules.Boost.Factor : 1);
        BetFactors.Stamp(FactorName, game.Win, keys / factor / boost, factor, boost);
        state.keysInGame = 0;
        states.Save(state);
    }

    /// <summary>The id of a task, which begins with what players do: clients find its picture by that.</summary>
    private static string IdOf(MiniEventTask task, int place) => $"{task.Deed}_{place}".ToLowerInvariant();

    public MiniEventsData EventOf(string pid)
    {
        var (now, player, state) = (Now, players.Find(pid)!, Enter(pid));
        var (announced, steps) = (now.From.AddHours(-Rules.AnnouncedHours), StepsFor(state));
        var (claimed, last) = (Math.Min(state.claimed, steps.Length), steps.Length - 1);
        string Id(int step) => $"{now.Number}_{step}";
        return new()
        {
            state = Time < announced ? MiniEventsState.Buffer : Time < now.From ? MiniEventsState.Promotion : MiniEventsState.Started,
            eventId = $"{now.Number}", unlockLevel = Rules.UnlockLevel, isUnlocked = state.isUnlocked,
            theme = new()
            {
                themeName = now.Value.Theme, assetBundleName = now.Value.Theme, version = now.Value.Version,
                crc = ShippedBundles.ChecksumOf(Bundles, now.Value.Theme),
            },
            time = new() { promotion_time = Until(announced), start_time = Until(now.From), end_time = Until(now.Until) },
            taskData = [.. now.Value.Tasks.Select((task, i) => new MiniEventTaskData
            {
                id = IdOf(task, i), point = task.Keys,
                taskName = texts.TextsFor(player, task.Deed, task.Count, new(task.Rule, task.Type, task.Bet)),
            })],
            MilestoneProgression = state.keys, CollectedMilestone = claimed == 0 ? 0 : steps[claimed - 1].Keys, CurrentMilestone = Math.Min(claimed, last),
            isChestCollected = claimed > last,
            Rewards = [.. steps[..last].Select((step, i) => new MiniEventReward
            {
                type = step.Reward.Coins > 0 ? "coins" : step.Reward.Cash > 0 ? "cash" : "none",
                quantity = (int)Math.Max(step.Reward.Coins, step.Reward.Cash), point = step.Keys, rewardId = Id(i),
            })],
            FinalReward = new() { type = "chest", point = steps[last].Keys, rewardId = Id(last) },
            rewardDefinitions = steps.Index()
                .ToDictionary(step => Id(step.Index), step => new DailyChallengeData.RewardDefinition { reward = step.Item.Reward.ToNode() }),
            bonusTaskData = new() { bonusPoints = Rules.Bonus.Keys, bonusAdsPerDay = [Rules.Bonus.Clips] }, bonusAdTaskLimit = Rules.Bonus.Clips,
            bonusAdTaskCompleted = state.bonusesWatched, boostData = BoostOf(state),
        };
    }

    private MiniEventBoostData BoostOf(MiniEventState state) => new()
    {
        isBoosted = IsBoosted(state), boostEndTime = BoostLeft(state), adBoostMultiplier = Rules.Boost.Factor, boosterTimerInSec = 60 * Rules.Boost.Minutes,
        cashCost = CashFor(state),
        adsBoosterThreshold = Rules.Boost.Clips, adBoosterUseCount = state.boostsWatched, cashBoosterThreshold = Rules.Boost.Cash.Length,
        cashBoosterUseCount = state.boostsBought,
    };

    /// <summary>How far the player is; none while nothing can be earned.</summary>
    public MiniEventProgression? ProgressOf(string pid) => Enter(pid) is { isUnlocked: true } state
        ? new() { milestone = state.keys, isBoosted = IsBoosted(state), boostStartTimestamp = BoostLeft(state) }
        : null;

    private static long BoostLeft(MiniEventState state) => Math.Max(0, state.boostedUntil - Time.ToUnixTimeMilliseconds());
    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
}
