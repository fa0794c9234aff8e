/*
 * Keeps each player's way through the quest of the week: its milestones, their tasks, the rewards
 * and the pass. Nearly everything starts with Read, which moves the state to the current quest,
 * saves the old one's unpaid rewards in left, and opens the next milestone when its time has come.
 * Count moves the tasks of the newest open milestone, and skips do so for cash. Take is the one
 * place that marks rewards as paid, for Collect as well as for the changeover. Tell turns plan and
 * state into what the client shows.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Quests;

/// <summary>
/// The quest number says whose progress this is; Read resets the rest with it, except left.
/// </summary>
public sealed class QuestState : PlayerState
{
    /// <summary>Which week's.</summary>
    public int quest;
    /// <summary>
    /// Without hasBegun no milestone opens by itself, whatever the time.
    /// </summary>
    public bool hasBegun, hasPass;
    /// <summary>Milliseconds by which milestones open earlier.</summary>
    public long hurried;
    /// <summary>Of each milestone that is open.</summary>
    public List<QuestStepState> steps = [];
    /// <summary>What earlier weeks had ready for the player.</summary>
    public List<JSONNode> left = [];
}

/// <summary>
/// Its position in steps is that of the milestone in the plan, and the entries of counts and paid
/// follow the order of that milestone's tasks.
/// </summary>
public sealed class QuestStepState
{
    public int[] counts = [];
    public bool[] paid = [];
    /// <summary>
    /// Two marks, because the pass may be bought after the milestone's own reward was collected.
    /// </summary>
    public bool isPaid, isPassPaid;
    /// <summary>
    /// Tasks skipped for cash in this milestone; SkipCash stops selling at the limit in the rules.
    /// </summary>
    public int skips;
}

/// <summary>How far players have come in the quest of the week. Milestones open one after the other, each in its time.</summary>
[Service]
public sealed class WeeklyQuests(PlayerStates states, PlayerStore players, Purses purses, Grants grants, ContentFiles content, Database database)
{
    private readonly Content<QuestRules> rules_ = content.Open<QuestRules>("quests");
    private readonly Rotation<QuestPlan> plans_ = new(content);

    private static DateTimeOffset Time => ServerTime.Now;
    private QuestRules Rules => rules_.Always;

    /// <summary>The one that runs or comes next.</summary>
    private Turn<QuestPlan> Now
    {
        get
        {
            // With 7 days to a quest, 10.5 days after the first began give floor(1.5) + 1 = 2.
            var turn = Find((int)Math.Floor((Time - Rules.Begins).TotalDays / Rules.Days) + 1);
            // In the pause after a quest the next one is given already, so its From can lie in the
            // future. Begin and OwnPass check for that.
            return Time < turn.Until ? turn : Find(turn.Number + 1);
        }
    }

    private Turn<QuestPlan> Find(int number)
    {
        var turn = plans_.Find(Rules.Begins, Rules.Days, Rules.Order, number);
        // A quest runs for its hours, which may be fewer than its days hold, and QuestRules makes
        // sure that they aren't more.
        return turn with { Until = turn.From.AddHours(Rules.Hours) };
    }

    private bool HasLevel(string pid) => players.Find(pid) is { } player && PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) >= Rules.UnlockLevel;

    /// <summary>When there are several weeks' rewards, they wait together.</summary>
    public QuestState Read(string pid)
    {
        var (state, now, isNew) = (states.Read<QuestState>(pid), Now, false);
        if (state.quest != now.Number)
        {
            // This must be done before the reset, since Take needs the old steps and hasPass, and
            // with the old quest's plan.
            if (state.quest > 0) state.left.AddRange(Ready(state, Find(state.quest).Value).Select(reward => reward.ToNode()));
            (state.quest, state.hasBegun, state.hasPass, state.hurried, state.steps, isNew) = (now.Number, false, false, 0, [], true);
        }
        // A milestone that has just opened has tasks at 0, and QuestPlan demands tasks of at least
        // 2 deeds, so the next one can't open in the same pass.
        while (MayOpen(state, now.Value) && OpensAt(now, state, state.steps.Count) <= Time)
        {
            Open(state, now.Value);
            isNew = true;
        }
        if (isNew) states.Save(state);
        return state;
    }

    /// <summary>All tasks so far are done.</summary>
    private static bool MayOpen(QuestState state, QuestPlan plan) => state.hasBegun && state.steps.Count < plan.Milestones.Length && (state.steps.Count == 0 || IsComplete(plan, state, state.steps.Count - 1));

    /// <summary>
    /// Checks nothing itself: Read asks MayOpen and the clock first, and OpenMilestone has been
    /// paid by then.
    /// </summary>
    private static void Open(QuestState state, QuestPlan plan)
    {
        // Before the Add, the number of open steps is also the index of the one to open.
        var tasks = plan.Milestones[state.steps.Count].Tasks.Length;
        state.steps.Add(new() { counts = new int[tasks], paid = new bool[tasks] });
    }

    /// <summary>
    /// With 24 hours between milestones, step 2 opens 48 hours after the start, or 47 when an hour
    /// has been hurried. The first one isn't moved.
    /// </summary>
    private DateTimeOffset OpensAt(Turn<QuestPlan> turn, QuestState state, int step) => turn.From.AddHours(Rules.HoursBetween * step).AddMilliseconds(step == 0 ? 0 : -state.hurried);

    /// <summary>
    /// The step has to be open already, or there is nothing at that index in steps.
    /// </summary>
    private static bool IsComplete(QuestPlan plan, QuestState state, int step) => plan.Milestones[step].Tasks.Index().All(task => state.steps[step].counts[task.Index] >= task.Item.Count);

    /// <summary>
    /// Runs only while it's enumerated, and that marks rewards as paid, so go through it once and
    /// keep the result.
    /// </summary>
    private static IEnumerable<Reward> Ready(QuestState state, QuestPlan plan) => Enumerable.Range(0, state.steps.Count).SelectMany(step => Take(state, plan, step));

    /// <summary>What a milestone has ready; from now on it's paid.</summary>
    private static IEnumerable<Reward> Take(QuestState state, QuestPlan plan, int step, int? only = null)
    {
        var (reached, tasks) = (state.steps[step], plan.Milestones[step].Tasks);
        for (var i = 0; i < tasks.Length; i++)
        {
            // Passed over are tasks that are paid, unfinished, or not the one that was asked for.
            if (reached.paid[i] || reached.counts[i] < tasks[i].Count || only is { } one && one != i) continue;
            reached.paid[i] = true;
            yield return tasks[i].Reward;
        }
        // Asking for a single task never brings the milestone's reward, even if that task was the
        // last one.
        if (only != null || !IsComplete(plan, state, step)) yield break;
        if (!reached.isPaid) yield return plan.Milestones[step].Reward;
        reached.isPaid = true;
        // Whoever buys the pass later can collect once more, and then gets just the pass reward
        // here.
        if (!state.hasPass || reached.isPassPaid) yield break;
        reached.isPassPaid = true;
        yield return plan.Milestones[step].PassReward;
    }

    /// <summary>
    /// The pattern with var matches whatever Read gives and just names it; the comparison decides.
    /// A request for last week's quest fails after the changeover.
    /// </summary>
    private QuestState ReadAsked(string pid, string asked) => Read(pid) is var state && asked == $"{state.quest}" ? state : throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");

    public void Begin(string pid, string asked)
    {
        var state = ReadAsked(pid, asked);
        // Setting out twice is no error.
        if (state.hasBegun) return;
        if (Time < Now.From || !HasLevel(pid)) throw new ApiException(ReturnCode.Error, "QUEST_NOT_YET");
        // The first milestone isn't opened here but by the next Read, such as the one in Tell.
        state.hasBegun = true;
        states.Save(state);
    }

    public void Collect(ApiCall call, CollectQuestReward asked)
    {
        var state = ReadAsked(call.Pid, asked.event_id);
        var step = asked.mile_id - 1;
        // Milestones and tasks count from 1 in requests, and task 0 asks for all that is ready.
        // ToArray runs Take to its end, so the marks are in the state before it's saved.
        var rewards = step < 0 || step >= state.steps.Count ? [] : Take(state, Now.Value, step, asked.task_id == 0 ? null : asked.task_id - 1).ToArray();
        if (rewards.Length == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        grants.Give(call, $"quest {state.quest}", rewards);
    }

    /// <summary>False when the player has it already.</summary>
    public bool OwnPass(string pid)
    {
        var state = Read(pid);
        // QuestPassReward then gives cash instead.
        if (state.hasPass) return false;
        // Who has paid needn't set out first.
        (state.hasPass, state.hasBegun) = (true, state.hasBegun || Now.From <= Time);
        states.Save(state);
        return true;
    }

    public void SkipTask(string pid, SkipInQuest asked)
    {
        var (state, step, task) = (ReadAsked(pid, asked.event_id), asked.mile_id - 1, asked.task_id - 1);
        // Numbers out of range lead to a price of 0, which Pay refuses with an exception, so the
        // lines after it never use them as an index.
        var price = step < 0 || step >= state.steps.Count || task < 0 || task >= state.steps[step].counts.Length ? 0 : SkipCash(state.steps[step], Now.Value.Milestones[step], task);
        Pay(pid, $"quest {state.quest}, task skipped", price, asked.cash);
        (state.steps[step].counts[task], state.steps[step].skips) = (Now.Value.Milestones[step].Tasks[task].Count, state.steps[step].skips + 1);
        states.Save(state);
    }

    public void OpenMilestone(string pid, SkipInQuest asked)
    {
        var state = ReadAsked(pid, asked.event_id);
        // Just the next milestone has a price: with two open, that is number 3. Once paid it opens
        // without regard to the time.
        Pay(pid, $"quest {state.quest}, milestone opened", asked.mile_id == state.steps.Count + 1 ? UnlockCash(state) : 0, asked.cash);
        Open(state, Now.Value);
        states.Save(state);
    }

    /// <summary>A price of 0 says that it isn't for sale.</summary>
    private void Pay(string pid, string reason, int price, int agreed)
    {
        // The player agreed to a highest price. If it has fallen meanwhile, the lower one is
        // charged.
        if (price == 0 || price > agreed) throw new ApiException(ReturnCode.Error, "QUEST_SKIP_REFUSED");
        purses.Spend(pid, reason, cash: price);
    }

    /// <summary>
    /// The price falls with progress: at 4 of 10 with three prices, 4 * 3 / 10 gives index 1, the
    /// second. Tell shows the same price that SkipTask charges.
    /// </summary>
    private int SkipCash(QuestStepState reached, QuestStep step, int task) =>
        reached.skips >= Rules.Skips.Tasks || reached.counts[task] >= step.Tasks[task].Count ? 0 : Rules.Skips.PriceOf(reached.counts[task], step.Tasks[task].Count);

    /// <summary>
    /// The first milestone isn't for sale, and a later one is only once the tasks before it are
    /// done.
    /// </summary>
    private int UnlockCash(QuestState state) => state.steps.Count > 0 && MayOpen(state, Now.Value) ? Rules.Skips.Milestone : 0;

    /// <summary>Tasks of the milestone that the player is at; null when none is open.</summary>
    public int? TasksLeft(string pid) => Read(pid) is { steps: [.., var step] } state && Now.Value.Milestones[state.steps.Count - 1].Tasks.Index().Count(task => step.counts[task.Index] < task.Item.Count) is > 0 and var left ? left : null;

    /// <summary>Does them all. False when none is open.</summary>
    public bool FinishMilestone(string pid)
    {
        // Also false when the open milestone's tasks are done already.
        if (TasksLeft(pid) == null) return false;
        var state = Read(pid);
        // Paid marks stay as they are, so the rewards still wait to be collected.
        state.steps[^1].counts = [.. Now.Value.Milestones[state.steps.Count - 1].Tasks.Select(task => task.Count)];
        states.Save(state);
        return true;
    }

    /// <summary>All milestones that aren't open yet open so much earlier.</summary>
    public void Hurry(string pid, TimeSpan time)
    {
        var state = Read(pid);
        // Adds up over several rewards and lasts until Read changes to another quest.
        state.hurried += (long)time.TotalMilliseconds;
        states.Save(state);
    }

    public void CollectLeft(ApiCall call)
    {
        // Read may just now have put the last quest's rewards into left.
        var state = Read(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a quest", left);
    }

    /// <summary>Counts what a player has done. Gives the tasks that have come further.</summary>
    public IReadOnlyList<QuestTaskNews> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) => deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<QuestTaskNews>>(() =>
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null || Read(pid) is not { steps: [.., var step] } state) return [];
        var news = new List<QuestTaskNews>();
        foreach (var (i, task) in Now.Value.Milestones[state.steps.Count - 1].Tasks.Index())
        {
            // Never more than the task still needs: at 9 of 10, three captures count as one. The
            // rest isn't carried over, and a finished task gives 0 and is passed over.
            var times = Math.Min(deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times), task.Count - step.counts[i]);
            if (times <= 0 || !task.Takes(game)) continue;
            step.counts[i] += times;
            news.Add(new() { event_id = $"{state.quest}", mile_id = state.steps.Count, task_id = i + 1, progress = step.counts[i] });
        }
        if (news.Count > 0) states.Save(state);
        return news;
    });

    public DuzuEvent Tell(string pid)
    {
        var (state, now) = (Read(pid), Now);
        // Milestones that aren't open yet are told too; for them ElementAtOrDefault gives null.
        return new()
        {
            id = $"{now.Number}", name = now.Value.Name, story = now.Value.Story, theme = now.Value.Theme, levelToUnlock = Rules.UnlockLevel,
            startsIn = Until(now.From), endsIn = Until(now.Until), hasUnlocked = state.hasBegun, hasPass = state.hasPass, passPrice = Rules.PassPrice, left = [.. state.left],
            milestones = [.. now.Value.Milestones.Select((step, i) => Tell(step, state.steps.ElementAtOrDefault(i), Until(OpensAt(now, state, i)), i == state.steps.Count ? UnlockCash(state) : 0, state.hasPass && i < state.steps.Count && IsComplete(now.Value, state, i)))],
        };
    }

    /// <summary>
    /// Negative once the time has passed.
    /// </summary>
    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;

    /// <summary>
    /// Without a reached step, progress and skip prices are 0 and nothing counts as collected.
    /// </summary>
    private EventMilestone Tell(QuestStep step, QuestStepState? reached, long opensIn, int unlockCash, bool hasEarnedPass) => new()
    {
        isAvailable = reached != null, hasCollected = reached?.isPaid == true, opensIn = opensIn, unlockCash = unlockCash, reward = step.Reward.ToNode(),
        passReward = step.PassReward.ToNode(), hasCollectedPass = reached?.isPassPaid == true, isPassReady = hasEarnedPass && reached?.isPassPaid == false,
        tasks = [.. step.Tasks.Select((task, i) => new EventTask
        {
            deed = task.Deed, quantity = task.Count, mode = task.Rule, playerNum = task.Type, minBet = task.Bet, reward = task.Reward.ToNode(),
            progress = reached?.counts[i] ?? 0, hasCollected = reached?.paid[i] == true, skipCash = reached == null ? 0 : SkipCash(reached, step, i),
        })],
    };
}
