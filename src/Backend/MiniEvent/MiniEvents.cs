/*
 * Runs a recurring event in which tasks bring keys and keys reach rewards. Nearly everything
 * starts with Read, which moves a player's state to the current event and puts rewards that were
 * reached but not collected into left. Requests that name an event go through ReadAsked, so one
 * meant for an earlier event is refused. Count turns deeds into keys, Collect pays the rewards in
 * order, and boosts multiply the keys from tasks for some minutes. Keys stop at the number that
 * the last reward needs.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Events;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.MiniEvent;

public sealed class MiniEventState : PlayerState
{
    /// <summary>Which one; 0 before the player's first.</summary>
    public int number;
    public bool isUnlocked;
    /// <summary>What is done of each task since it last brought keys.</summary>
    public int[] counts = [];
    /// <summary>
    /// The total of this event; collecting a reward doesn't use keys up.
    /// </summary>
    public int keys;
    /// <summary>Rewards that are paid.</summary>
    public int claimed;
    /// <summary>In milliseconds since 1970.</summary>
    public long boostedUntil;
    /// <summary>
    /// How often each was used in this event, to hold against the limits in the rules. Read sets
    /// them to 0 for the next one.
    /// </summary>
    public int boostsBought, boostsWatched, bonusesWatched;
    /// <summary>What earlier events had ready for the player.</summary>
    public List<JSONNode> left = [];
}

/// <summary>How far players have come in the mini event. Its tasks begin anew each time that they are done.</summary>
[Service]
public sealed class MiniEvents(PlayerStates states, PlayerStore players, Purses purses, Grants grants, ContentFiles content, BetFactors factors, Database database)
{
    /// <summary>The kind of their bundles.</summary>
    public const string Bundles = "minievent";

    private const string FactorName = "miniEvent";

    private readonly Content<MiniEventRules> rules_ = content.Open<MiniEventRules>("miniEvents");
    private readonly Rotation<MiniEventPlan> plans_ = new(content);

    private static DateTimeOffset Time => ServerTime.Now;
    private MiniEventRules Rules => rules_.Always;

    /// <summary>The one that runs or comes next.</summary>
    private Turn<MiniEventPlan> Now
    {
        get
        {
            // Numbers begin at 1. With EveryDays at 7, day 9 after Begins gives floor(9 / 7) + 1 =
            // 2; once the Until of turn 2 has passed, turn 3 is given although it hasn't started.
            var turn = Find((int)Math.Floor((Time - Rules.Begins).TotalDays / Rules.EveryDays) + 1);
            return Time < turn.Until ? turn : Find(turn.Number + 1);
        }
    }

    private Turn<MiniEventPlan> Find(int number)
    {
        var turn = plans_.Find(Rules.Begins, Rules.EveryDays, Rules.Order, number);
        // An event lasts Hours and not the whole period of the rotation, which leaves a pause
        // before the next.
        return turn with { Until = turn.From.AddHours(Rules.Hours) };
    }

    private MiniEventState Read(string pid)
    {
        var (state, now) = (states.Read<MiniEventState>(pid), Now);
        // Resizing keeps the counts of the tasks that remain and gives new ones 0. It's stored
        // with the next save.
        if (state.number == now.Number)
        {
            // The plan may have been changed meanwhile.
            if (state.counts.Length != now.Value.Tasks.Length) Array.Resize(ref state.counts, now.Value.Tasks.Length);
            return state;
        }
        // Must run before the reset below, which clears keys and claimed. With rewards at 10, 20
        // and 30 keys, 25 keys and 1 claimed, only the one at 20 is moved to left. Number 0 has no
        // event to look up.
        if (state.number > 0) state.left.AddRange(Find(state.number).Value.Rewards.Skip(state.claimed).Where(step => step.Keys <= state.keys).Select(step => step.Reward.ToNode()));
        (state.number, state.isUnlocked, state.counts, state.keys, state.claimed, state.boostedUntil, state.boostsBought, state.boostsWatched, state.bonusesWatched) = (now.Number, false, new int[now.Value.Tasks.Length], 0, 0, 0, 0, 0, 0);
        states.Save(state);
        return state;
    }

    private static bool IsBoosted(MiniEventState state) => state.boostedUntil > Time.ToUnixTimeMilliseconds();
    /// <summary>
    /// Rewards must rise in keys and can't be empty, as the last one sets the limit.
    /// </summary>
    private static bool MayEarn(MiniEventState state, MiniEventPlan plan) => state.isUnlocked && state.keys < plan.Rewards[^1].Keys;

    /// <summary>
    /// The client names the event it shows. If that has ended meanwhile, Read has already moved on
    /// and the numbers differ.
    /// </summary>
    private MiniEventState ReadAsked(string pid, string asked) => Read(pid) is var state && asked == $"{state.number}" ? state : throw new ApiException(ReturnCode.Error, "MINI_EVENT_OVER");

    public void Unlock(string pid, MiniEventRequest asked)
    {
        var state = ReadAsked(pid, asked.eventId);
        // Asking twice is no error.
        if (state.isUnlocked) return;
        // The state may already belong to an event that is only announced, so the start has to be
        // checked here.
        if (Time < Now.From || players.Find(pid) is not { } player || PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) < Rules.UnlockLevel) throw new ApiException(ReturnCode.Error, "MINI_EVENT_NOT_YET");
        state.isUnlocked = true;
        states.Save(state);
    }

    public void Collect(ApiCall call, MiniEventRequest asked)
    {
        var (state, steps) = (ReadAsked(call.Pid, asked.eventId), Now.Value.Rewards);
        // The client must name exactly the next reward. A repeated request still names the old one
        // and fails, since claimed has moved on; past the last reward there is no step.
        if (asked.milestone != state.claimed || steps.ElementAtOrDefault(state.claimed) is not { } step || step.Keys > state.keys) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.claimed++;
        states.Save(state);
        grants.Give(call, $"mini event {state.number}", step.Reward);
    }

    public void CollectLeft(ApiCall call)
    {
        // Read comes first so that rewards of an event that has just ended are among those given.
        var state = Read(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a mini event", left);
    }

    public void BuyBoost(string pid, MiniEventBonus asked)
    {
        var state = ReadAsked(pid, asked.eventId);
        var price = CashFor(state);
        // A price of 0 means that no further boost is for sale. A price above what the client sent
        // is refused, so the player never pays more than the request agreed to.
        if (price == 0 || price > asked.cash || !MayBoost(state)) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        purses.Spend(pid, $"mini event {state.number}, more keys", cash: price);
        state.boostsBought++;
        Boost(state);
    }

    /// <summary>
    /// Each boost has its own price: with 5 and 10 in the list, the third purchase gets 0.
    /// </summary>
    private int CashFor(MiniEventState state) => Rules.Boost.Cash.ElementAtOrDefault(state.boostsBought);
    /// <summary>
    /// Boosts can't overlap, and there is none for a player who can't earn keys.
    /// </summary>
    private bool MayBoost(MiniEventState state) => MayEarn(state, Now.Value) && !IsBoosted(state);

    private void Boost(MiniEventState state)
    {
        // The save also stores the counter that the caller has just raised.
        state.boostedUntil = Time.AddMinutes(Rules.Boost.Minutes).ToUnixTimeMilliseconds();
        states.Save(state);
    }

    /// <summary>A clip was watched to its end.</summary>
    public void Watch(string pid, MiniEventBonus asked)
    {
        var state = ReadAsked(pid, asked.eventId);
        // Clips for keys and clips for a boost have separate limits; keys may be earned during a
        // boost, but another boost may not start.
        if (asked.forKeys ? state.bonusesWatched >= Rules.Bonus.Clips || !MayEarn(state, Now.Value) : state.boostsWatched >= Rules.Boost.Clips || !MayBoost(state)) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        if (asked.forKeys)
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

    /// <summary>False when the player has no use for keys now.</summary>
    public bool GiveKeys(string pid, int keys)
    {
        // These keys are added as they are; only Count applies the boost.
        if (Read(pid) is var state && !MayEarn(state, Now.Value)) return false;
        GiveKeys(state, keys);
        return true;
    }

    private void GiveKeys(MiniEventState state, int keys)
    {
        // What goes over the limit is lost: 95 + 10 with the last reward at 100 gives 100. The
        // save also covers counters and counts changed before the call.
        state.keys = Math.Min(state.keys + keys, Now.Value.Rewards[^1].Keys);
        states.Save(state);
    }

    /// <summary>Keys until the next reward that isn't reached; null when there is none.</summary>
    public int? KeysLeft(string pid) => Read(pid) is { isUnlocked: true } state && Array.Find(Now.Value.Rewards, step => step.Keys > state.keys) is { } next ? next.Keys - state.keys : null;

    /// <summary>Counts what a player has done. Gives what that has changed, if anything.</summary>
    public IReadOnlyList<MiniEventProgression> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) => deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<MiniEventProgression>>(() =>
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null || Read(pid) is var state && !MayEarn(state, Now.Value)) return [];
        var (isCounted, keys) = (false, 0);
        foreach (var (i, task) in Now.Value.Tasks.Index())
        {
            // Adds up the deeds of the task's kind, provided that the task accepts this game.
            var times = task.Takes(game) ? deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times) : 0;
            if (times == 0) continue;
            isCounted = true;
            state.counts[i] += times;
            // The division gives the finished rounds and the remainder below starts the next. With
            // Count 3, Keys 10 and 2 already done, 5 more make 7: that is 2 rounds, 20 keys and 1
            // left over.
            keys += state.counts[i] / task.Count * task.Keys;
            state.counts[i] %= task.Count;
        }
        // Nothing matched, so nothing is saved or reported.
        if (!isCounted) return [];
        // The sum is multiplied first and rounded once: 20 keys at a bet factor of 1.5 and a boost
        // of 2 give 60. It's called with 0 keys too, because that saves the counts.
        GiveKeys(state, (int)Math.Round(keys * factors.Of(FactorName, game.Bet) * (IsBoosted(state) ? Rules.Boost.Factor : 1)));
        // milestone carries the total of keys, not the number of a reward.
        return [new() { eventId = $"{state.number}", milestone = state.keys, progress = state.counts }];
    });

    public MiniEventsData Tell(string pid)
    {
        // Read makes counts as long as the list of tasks, which the lookup by index below needs.
        var (state, now) = (Read(pid), Now);
        return new()
        {
            eventId = $"{now.Number}", unlockLevel = Rules.UnlockLevel, isUnlocked = state.isUnlocked, left = [.. state.left],
            theme = new() { assetBundleName = now.Value.Theme, version = now.Value.Version, crc = ShippedBundles.ChecksumOf(Bundles, now.Value.Theme) },
            promotionTime = Until(now.From.AddHours(-Rules.AnnouncedHours)), startTime = Until(now.From), endTime = Until(now.Until),
            taskData = [.. now.Value.Tasks.Select((task, i) => new MiniEventTaskData { deed = task.Deed, quantity = task.Count, progress = state.counts[i], mode = task.Rule, playerNum = task.Type, minBet = task.Bet, point = task.Keys })],
            MilestoneProgression = state.keys, CurrentMilestone = state.claimed, Rewards = [.. now.Value.Rewards.Select(step => new MiniEventReward { point = step.Keys, reward = step.Reward.ToNode() })],
            bonusAdsLeft = Math.Max(0, Rules.Bonus.Clips - state.bonusesWatched), bonusPoints = Rules.Bonus.Keys,
            boostData = new() { adBoostMultiplier = Rules.Boost.Factor, minutes = Rules.Boost.Minutes, cashCost = CashFor(state), adsLeft = Math.Max(0, Rules.Boost.Clips - state.boostsWatched), boostEndTime = Math.Max(0, state.boostedUntil - Time.ToUnixTimeMilliseconds()) },
        };
    }

    /// <summary>
    /// Negative for times that have passed, such as startTime while the event runs.
    /// </summary>
    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
}
