using System.Collections.Concurrent;

namespace Duzu.Backend.Quests;

public sealed class QuestState : SeasonState
{
    /// <summary>The number of the quest's week; 0 before the first, and <see cref="Starter"/> for a newcomer's own.</summary>
    public int quest;
    public bool hasBegun, hasPass;
    /// <summary>Milliseconds by which milestones open earlier.</summary>
    public long hurried;
    /// <summary>When a clip, and when cash, can let milestones open earlier again, in milliseconds since 1970.</summary>
    public long clipAt, paidAt;
    /// <summary>How each milestone that is open stands.</summary>
    public List<QuestStepState> steps = [];
    /// <summary>The rewards that earlier weeks had ready for the player.</summary>
    [Lasts] public List<JSONNode> left = [];
    [Lasts] public StarterQuestLifecycleState starter;
    /// <summary>When the newcomer's quest began, in milliseconds since 1970.</summary>
    [Lasts] public long starterSince, revision;
    /// <summary>The name of the newcomer's quest, and how long it lasts: newcomers may get another one by now.</summary>
    [Lasts] public string starterVersion = "";
    [Lasts] public double starterDays;
    /// <summary>The percentage of the quest's coins that the player gets, by their level when it came; 0 for the coins as they are written.</summary>
    public int worth;
    /// <summary>The version of the configuration that the player's client has been sent.</summary>
    [Lasts] public string told = "";

    public const int Starter = -1;
}

public sealed class QuestStepState
{
    public int[] counts = [];
    public bool[] paid = [];
    public bool isPaid, isPassPaid;
    public int skips;
}

/// <summary>Keeps how far players have come in the quest of the week. Milestones open one after the other, each in its time.</summary>
[Service]
public sealed partial class WeeklyQuests(PlayerStates states, PlayerStore players, Purses purses, Grants grants, QuestDocuments documents,
    ContentFiles content, Database database)
{
    private readonly Content<QuestRules> rules_ = content.Open<QuestRules>("quests");
    private readonly Rotation<QuestPlan> plans_ = new(content, database, "quest");
    /// <summary>The quests, with their coins raised to a percentage.</summary>
    private readonly ConcurrentDictionary<(QuestPlan, int), QuestPlan> richer_ = [];

    private static DateTimeOffset Time => ServerTime.Now;
    private static long Now => Time.ToUnixTimeMilliseconds();
    private QuestRules Rules => rules_.Always;

    /// <summary>The number of the quest that runs or comes next.</summary>
    private int ThisWeek => plans_.At(Schedule, Time)!.Value.Number;
    /// <summary>The hours for which a quest is announced: since the one before has ended.</summary>
    private double AnnouncedHours => 24 * Rules.Days - Rules.Hours;
    private Schedule Schedule => new(Rules.Begins, Rules.Hours, Rules.Days, Rules.Order, AnnouncedHours);

    /// <summary>The quest that a player's state belongs to.</summary>
    private RunningQuest Of(QuestState state)
    {
        if (state.quest != QuestState.Starter)
        {
            var turn = plans_.Open(plans_.Find(Schedule, state.quest, Time));
            var plan = state.worth == 0 ? turn.Value : richer_.GetOrAdd((turn.Value, state.worth), static of => of.Item1.Worth(of.Item2));
            return new(turn.Number, plan, turn.From.AddHours(-AnnouncedHours), turn.From, turn.Until, Rules.HoursBetween);
        }
        // One that begins in days to come was begun by a wrong clock.
        var since = state.starterSince <= Now ? state.starterSince : ServerTime.Today * ServerTime.Day;
        var from = DateTimeOffset.FromUnixTimeMilliseconds(since);
        return new(0, plans_.Recall(state.starterVersion)!, from, from, from.AddDays(state.starterDays), 0);
    }

    private StarterRules? StarterOf(QuestState state) =>
        plans_.Recall(state.starterVersion) != null ? new("", 0, state.starterDays)
            : Rules.Starter is { } starter && plans_.Has(starter.Quest) ? starter
            : null;

    private bool HasLevel(Player player) => player.Level >= Rules.UnlockLevel;

    /// <summary>The percentage of coins for a player, which stays as it was promised until the next quest.</summary>
    private int WorthFor(string pid) =>
        players.Find(pid) is { } player && Reward.LevelOf(player) - Rules.UnlockLevel is > 0 and var more
            && Rules.PercentPerLevel > 0
            ? 100 + more * Rules.PercentPerLevel
            : 0;

    /// <summary>Returns how the player stands in the quest of the week, or in a newcomer's own. What earlier weeks had ready waits for them.</summary>
    public QuestState Enter(string pid)
    {
        var (state, isNew) = (states.Read<QuestState>(pid), false);
        var next = FollowStarter(pid, state);
        if (state.quest != next)
        {
            if (state.quest > 0 || plans_.Recall(state.starterVersion) != null && state.quest == QuestState.Starter)
            {
                var last = Of(state).Plan;
                Fit(state, last);
                state.left.AddRange(Ready(state, last).Select(reward => reward.ToNode()));
            }
            // A newcomer's quest begins by itself: they don't know the button for that yet.
            if (!state.Turn(state.quest, next)) (state.quest, state.hasBegun, state.worth) = (next, next == QuestState.Starter, WorthFor(pid));
            isNew = true;
        }
        // Also when they have been here before, by a clock that was wrong.
        if (!state.hasPass && state.Had(nameof(state.hasPass), plans_.CutFor(next))) state.hasPass = isNew = true;
        state.clipAt = Clock.Until(state.clipAt, 60_000 * Rules.Clip.PauseMinutes, Now);
        state.paidAt = Clock.Until(state.paidAt, 60_000 * (Rules.Paid?.PauseMinutes ?? 0), Now);
        var quest = Of(state);
        Fit(state, quest.Plan);
        while (MayOpen(state, quest.Plan) && OpensAt(quest, state, state.steps.Count) <= Time)
        {
            Open(state, quest.Plan);
            isNew = true;
        }
        if (isNew) states.Save(state);
        return state;
    }

    /// <summary>Begins or ends a newcomer's first quest, for which they wait until they have played. Returns the quest that is the player's now.</summary>
    private int FollowStarter(string pid, QuestState state)
    {
        var week = ThisWeek;
        if (StarterOf(state) is { } rules && players.Find(pid) is { } player)
        {
            // Whoever is on the week's quest by then, or has paid for it, ends that first.
            int[] paid = [week, .. plans_.CutFor(week)];
            var isBusy = state.quest == week && state.hasBegun || state.Had(nameof(state.hasBegun), [week])
                || paid.Contains(state.quest) && state.hasPass || state.Had(nameof(state.hasPass), paid);
            while (NextOf(state, player.GamesPlayed >= rules.Games && !isBusy, isBusy, rules.Days) is var next && next != state.starter)
            {
                if (state.starter == StarterQuestLifecycleState.PENDING) state.starterSince = Now;
                (state.starter, state.revision) = (next, state.revision + 1);
            }
            if ((state.starter == StarterQuestLifecycleState.ACTIVE || state.quest == QuestState.Starter) && plans_.Recall(state.starterVersion) == null)
                (state.starterVersion, state.starterDays) = (plans_.Keep(rules.Quest), rules.Days);
        }
        return state.starter == StarterQuestLifecycleState.ACTIVE && StarterOf(state) != null ? QuestState.Starter : week;
    }

    private static StarterQuestLifecycleState NextOf(QuestState state, bool isReady, bool isBusy, double days)
    {
        var (hasBegun, isOver) = (Now >= state.starterSince, Now >= state.starterSince + TimeSpan.FromDays(days).TotalMilliseconds);
        return state.starter switch
        {
            StarterQuestLifecycleState.NONE when state.quest == 0 => StarterQuestLifecycleState.PENDING,
            StarterQuestLifecycleState.PENDING when isReady => StarterQuestLifecycleState.ACTIVE,
            StarterQuestLifecycleState.ACTIVE when isOver => StarterQuestLifecycleState.EXPIRED,
            // The clock was ahead: it hadn't begun yet, or isn't over.
            StarterQuestLifecycleState.ACTIVE when !hasBegun && isBusy => StarterQuestLifecycleState.PENDING,
            StarterQuestLifecycleState.EXPIRED when hasBegun && !isOver => StarterQuestLifecycleState.ACTIVE,
            var stays => stays,
        };
    }

    /// <summary>Fits a state to its quest: one that an earlier version, or a wrong clock, has stored may belong to another quest.</summary>
    private static void Fit(QuestState state, QuestPlan plan)
    {
        state.steps = [.. state.steps.Take(plan.Milestones.Length)];
        foreach (var (step, milestone) in state.steps.Zip(plan.Milestones))
        {
            Array.Resize(ref step.counts, milestone.Tasks.Length);
            Array.Resize(ref step.paid, milestone.Tasks.Length);
        }
    }

    /// <summary>Whether the next milestone may open: all tasks so far are done.</summary>
    private static bool MayOpen(QuestState state, QuestPlan plan) =>
        state.hasBegun && state.steps.Count < plan.Milestones.Length && (state.steps.Count == 0 || IsComplete(plan, state, state.steps.Count - 1));

    private static void Open(QuestState state, QuestPlan plan)
    {
        var tasks = plan.Milestones[state.steps.Count].Tasks.Length;
        state.steps.Add(new() { counts = new int[tasks], paid = new bool[tasks] });
    }

    private static DateTimeOffset OpensAt(RunningQuest quest, QuestState state, int step) =>
        quest.From.AddHours(quest.HoursBetween * step).AddMilliseconds(step == 0 ? 0 : -state.hurried);

    private static bool IsComplete(QuestPlan plan, QuestState state, int step) =>
        plan.Milestones[step].Tasks.Index().All(task => state.steps[step].counts[task.Index] >= task.Item.Count);

    /// <summary>Returns all rewards that the player has earned and not collected, and marks them as paid.</summary>
    private static IEnumerable<Reward> Ready(QuestState state, QuestPlan plan) =>
        from step in Enumerable.Range(0, state.steps.Count)
        from reward in plan.Milestones[step].Tasks.Select((_, task) => Take(state, plan, step, task)).Append(TakeMilestone(state, plan, step, false))
            .Append(TakeMilestone(state, plan, step, true))
        where reward != null
        select reward;

    /// <summary>Returns a task's reward, and marks it as paid; null when there is nothing to collect.</summary>
    private static Reward? Take(QuestState state, QuestPlan plan, int step, int task)
    {
        if (state.steps[step].paid[task] || state.steps[step].counts[task] < plan.Milestones[step].Tasks[task].Count) return null;
        state.steps[step].paid[task] = true;
        return plan.Milestones[step].Tasks[task].Reward;
    }

    private static Reward? TakeMilestone(QuestState state, QuestPlan plan, int step, bool ofPass)
    {
        var reached = state.steps[step];
        if (!IsComplete(plan, state, step) || (ofPass ? !state.hasPass || reached.isPassPaid : reached.isPaid)) return null;
        if (ofPass) reached.isPassPaid = true;
        else reached.isPaid = true;
        return ofPass ? plan.Milestones[step].PassReward : plan.Milestones[step].Reward;
    }

    public void Begin(string pid)
    {
        var state = Enter(pid);
        if (state.hasBegun) return;
        if (Time < Of(state).From || players.Find(pid) is not { } player || state.quest != QuestState.Starter && !HasLevel(player))
            throw new ApiException(ReturnCode.Error, "QUEST_NOT_YET");
        state.hasBegun = true;
        states.Save(state);
    }

    /// <summary>Finds what a client means by "214_3_331". Anything that isn't part of the player's present quest is refused as over.</summary>
    private (QuestState State, RunningQuest Quest, int Step, string Task) Find(string pid, string asked)
    {
        var (state, parts) = (Enter(pid), asked.Split('_'));
        var quest = Of(state);
        if (parts.Length != 3 || parts[0] != quest.Id || !int.TryParse(parts[1], out var milestone) || milestone < 1 || milestone > state.steps.Count)
            throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");
        return (state, quest, milestone - 1, parts[2]);
    }

    private static int TaskOf(RunningQuest quest, int step, string id) =>
        Enumerable.Range(0, quest.Plan.Milestones[step].Tasks.Length).FirstOrDefault(task => id == $"{quest.IdOf(step + 1, task + 1)}", -1) is >= 0 and var task
            ? task
            : throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");

    /// <summary>
    /// Returns what waits at a milestone, and marks it as paid. The track of the pass brings all of it. The free track brings the milestone's reward
    /// and, without a pass, also those of its tasks.
    /// </summary>
    private static Reward[] TakeAll(QuestState state, QuestPlan plan, int step, bool ofPass)
    {
        if (!IsComplete(plan, state, step) || ofPass && !state.hasPass) return [];
        var rewards = new List<Reward?> { TakeMilestone(state, plan, step, ofPass: false) };
        if (ofPass) rewards.Add(TakeMilestone(state, plan, step, ofPass));
        if (ofPass || !state.hasPass) rewards.AddRange(plan.Milestones[step].Tasks.Select((_, task) => Take(state, plan, step, task)));
        return [.. rewards.OfType<Reward>()];
    }

    public void Collect(ApiCall call, CollectQuestReward asked)
    {
        var (state, quest, step, id) = Find(call.Pid, asked.task_id);
        Reward[] rewards = id == QuestPart.MilestoneReward ? TakeAll(state, quest.Plan, step, asked.tier == QuestPart.PassTier)
            : Take(state, quest.Plan, step, TaskOf(quest, step, id)) is { } reward ? [reward]
            : [];
        if (rewards.Length == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // The next one begins; what is left of this one waits.
        if (quest.IsStarter && state.steps.ElementAtOrDefault(quest.Plan.Milestones.Length - 1)?.isPaid == true)
            (state.starter, state.revision) = (StarterQuestLifecycleState.COMPLETED, state.revision + 1);
        states.Save(state);
        grants.Give(call, $"quest {quest.Id}", rewards);
    }

    /// <summary>Gives the player the pass. False when they have it already, or that quest is over.</summary>
    /// <param name="pid">The player who has paid.</param>
    /// <param name="eventId">The quest that they saw; empty for the one that runs.</param>
    public bool OwnPass(string pid, string eventId)
    {
        var state = Enter(pid);
        var quest = Of(state);
        if (state.hasPass || !quest.Plan.HasPass || eventId.Length > 0 && eventId != quest.Id) return false;
        // Buying the pass begins the quest, too.
        (state.hasPass, state.hasBegun) = (true, state.hasBegun || quest.From <= Time);
        states.Save(state);
        return true;
    }

    public void SkipTask(ApiCall call)
    {
        var (pid, asked) = (call.Pid, call.Read<SkipQuestTask>());
        var (state, quest, step, id) = Find(pid, asked.task_id);
        var (reached, task) = (state.steps[step], TaskOf(quest, step, id));
        var count = quest.Plan.Milestones[step].Tasks[task].Count;
        if (reached.skips >= Rules.Skips.Tasks || reached.counts[task] >= count) throw new ApiException(ReturnCode.Error, "QUEST_SKIP_REFUSED");
        var price = Skips(Rules).PriceOf(reached.counts[task], count);
        call.MustHaveSeen(asked.price, price);
        purses.Spend(pid, $"quest {quest.Id}, task skipped", cash: price);
        (reached.counts[task], reached.skips) = (count, reached.skips + 1);
        states.Save(state);
    }

    public void OpenMilestone(ApiCall call)
    {
        var (pid, asked) = (call.Pid, call.Read<SkipEventMilestone>());
        var state = Enter(pid);
        var quest = Of(state);
        // Its time has come meanwhile, by itself or by a clip.
        if (asked.event_id != quest.Id || asked.mile_id <= state.steps.Count || asked.currency is PurchaseType.NONE or PurchaseType.ADS) return;
        if (asked.currency is not (null or PurchaseType.CASH) || asked.mile_id != state.steps.Count + 1 || state.steps.Count == 0
            || !MayOpen(state, quest.Plan))
            throw new ApiException(ReturnCode.Error, "QUEST_SKIP_REFUSED");
        if (asked.currency == PurchaseType.CASH)
        {
            if (Rules.Paid is not { } sooner || state.paidAt > Now) throw new ApiException(ReturnCode.Error, "QUEST_SKIP_REFUSED");
            call.MustHaveSeen(asked.price, sooner.Cash);
            purses.Spend(pid, $"quest {quest.Id}, milestone opens earlier", cash: sooner.Cash);
            (state.hurried, state.paidAt) = (state.hurried + 60_000 * sooner.Minutes, Now + 60_000 * sooner.PauseMinutes);
            states.Save(state);
            return;
        }
        var price = Rules.Skips.Milestone;
        call.MustHaveSeen(asked.price, price);
        purses.Spend(pid, $"quest {quest.Id}, milestone opened", cash: price);
        Open(state, quest.Plan);
        states.Save(state);
    }

    /// <summary>Lets all milestones that aren't open yet open earlier, after a clip.</summary>
    public void Hurry(string pid)
    {
        var (state, clip) = (Enter(pid), Rules.Clip);
        if (state.clipAt > Now || !MayOpen(state, Of(state).Plan)) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        (state.hurried, state.clipAt) = (state.hurried + 60_000 * clip.Minutes, Now + 60_000 * clip.PauseMinutes);
        states.Save(state);
    }

    /// <summary>The number of tasks that are left at the player's milestone; null when none is open.</summary>
    public int? TasksLeft(string pid) =>
        Enter(pid) is { steps: [.., var step] } state
            && Of(state).Plan.Milestones[state.steps.Count - 1].Tasks.Index().Count(task => step.counts[task.Index] < task.Item.Count) is > 0 and var left
            ? left
            : null;

    /// <summary>Finishes the tasks of the player's milestone. False when none is open.</summary>
    public bool FinishMilestone(string pid)
    {
        if (TasksLeft(pid) == null) return false;
        var state = Enter(pid);
        state.steps[^1].counts = [.. Of(state).Plan.Milestones[state.steps.Count - 1].Tasks.Select(task => task.Count)];
        states.Save(state);
        return true;
    }

    public void CollectLeft(ApiCall call)
    {
        var state = Enter(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a quest", left);
    }

    /// <summary>Counts what a player has done, and returns the tasks that have come further.</summary>
    public IReadOnlyList<QuestTaskNews> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) =>
        deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<QuestTaskNews>>(() =>
        {
            // An account can be deleted while its game goes on.
            if (players.Find(pid) == null || Enter(pid) is not { steps: [.., var step] } state) return [];
            var (quest, news) = (Of(state), new List<QuestTaskNews>());
            foreach (var (i, task) in quest.Plan.Milestones[state.steps.Count - 1].Tasks.Index())
            {
                var times = Math.Min(deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times), task.Count - step.counts[i]);
                if (times <= 0 || !task.Takes(game)) continue;
                step.counts[i] += times;
                news.Add(new() { event_id = quest.Id, task_id = $"{quest.IdOf(state.steps.Count, i + 1)}", progress = step.counts[i] });
            }
            if (news.Count > 0) states.Save(state);
            return news;
        });
}
