using System.Text.Json;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Quests;

public sealed class QuestState : PlayerState
{
    /// <summary>Which week's.</summary>
    public int quest;
    public bool hasBegun;
    /// <summary>Of each milestone that is open.</summary>
    public List<QuestStepState> steps = [];
    /// <summary>What earlier weeks had ready for the player.</summary>
    public List<JSONNode> left = [];
}

public sealed class QuestStepState
{
    public int[] counts = [];
    public bool[] paid = [];
    public bool isPaid;
}

/// <summary>How far players have come in the quest of the week. Milestones open one after the other, each in its time.</summary>
[Service]
public sealed class WeeklyQuests(PlayerStates states, PlayerStore players, Grants grants, ContentFiles content, Database database)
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
            var turn = Find((int)Math.Floor((Time - Rules.Begins).TotalDays / Rules.Days) + 1);
            return Time < turn.Until ? turn : Find(turn.Number + 1);
        }
    }

    private Turn<QuestPlan> Find(int number)
    {
        var turn = plans_.Find(Rules.Begins, Rules.Days, Rules.Order, number);
        return turn with { Until = turn.From.AddHours(Rules.Hours) };
    }

    private bool HasLevel(string pid) => players.Find(pid) is { } player && PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) >= Rules.UnlockLevel;

    /// <summary>When there are several weeks' rewards, they wait together.</summary>
    public QuestState Read(string pid)
    {
        var (state, now, isNew) = (states.Read<QuestState>(pid), Now, false);
        if (state.quest != now.Number)
        {
            if (state.quest > 0) state.left.AddRange(Ready(state, Find(state.quest).Value).Select(reward => reward.ToNode()));
            (state.quest, state.hasBegun, state.steps, isNew) = (now.Number, false, [], true);
        }
        while (state.hasBegun && state.steps.Count < now.Value.Milestones.Length && OpensAt(now, state.steps.Count) <= Time && (state.steps.Count == 0 || IsComplete(now.Value, state, state.steps.Count - 1)))
        {
            var tasks = now.Value.Milestones[state.steps.Count].Tasks.Length;
            state.steps.Add(new() { counts = new int[tasks], paid = new bool[tasks] });
            isNew = true;
        }
        if (isNew) states.Save(state);
        return state;
    }

    private DateTimeOffset OpensAt(Turn<QuestPlan> turn, int step) => turn.From.AddHours(Rules.HoursBetween * step);

    private static bool IsComplete(QuestPlan plan, QuestState state, int step) => plan.Milestones[step].Tasks.Index().All(task => state.steps[step].counts[task.Index] >= task.Item.Count);

    private static IEnumerable<Reward> Ready(QuestState state, QuestPlan plan) => Enumerable.Range(0, state.steps.Count).SelectMany(step => Take(state, plan, step));

    /// <summary>What a milestone has ready; from now on it's paid.</summary>
    private static IEnumerable<Reward> Take(QuestState state, QuestPlan plan, int step, int? only = null)
    {
        var (reached, tasks) = (state.steps[step], plan.Milestones[step].Tasks);
        for (var i = 0; i < tasks.Length; i++)
        {
            if (reached.paid[i] || reached.counts[i] < tasks[i].Count || only is { } one && one != i) continue;
            reached.paid[i] = true;
            yield return tasks[i].Reward;
        }
        if (reached.isPaid || only != null || !IsComplete(plan, state, step)) yield break;
        reached.isPaid = true;
        yield return plan.Milestones[step].Reward;
    }

    private QuestState ReadAsked(string pid, string asked) => Read(pid) is var state && asked == $"{state.quest}" ? state : throw new ApiException(ReturnCode.Error, "QUEST_IS_OVER");

    public void Begin(string pid, string asked)
    {
        var state = ReadAsked(pid, asked);
        if (state.hasBegun) return;
        if (Time < Now.From || !HasLevel(pid)) throw new ApiException(ReturnCode.Error, "QUEST_NOT_YET");
        state.hasBegun = true;
        states.Save(state);
    }

    public void Collect(ApiCall call, CollectQuestReward asked)
    {
        var state = ReadAsked(call.Pid, asked.event_id);
        var step = asked.mile_id - 1;
        var rewards = step < 0 || step >= state.steps.Count ? [] : Take(state, Now.Value, step, asked.task_id == 0 ? null : asked.task_id - 1).ToArray();
        if (rewards.Length == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        grants.Give(call, $"quest {state.quest}", rewards);
    }

    public void CollectLeft(ApiCall call)
    {
        var state = Read(call.Pid);
        if (state.left.Count == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        var left = state.left.Select(reward => JsonSerializer.Deserialize<Reward>(reward.ToString(), JsonSerializerOptions.Web)!).ToArray();
        state.left = [];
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
        return new()
        {
            id = $"{now.Number}", name = now.Value.Name, story = now.Value.Story, theme = now.Value.Theme, levelToUnlock = Rules.UnlockLevel,
            startsIn = Until(now.From), endsIn = Until(now.Until), hasUnlocked = state.hasBegun, left = [.. state.left],
            milestones = [.. now.Value.Milestones.Select((step, i) => Tell(step, state.steps.ElementAtOrDefault(i), Until(OpensAt(now, i))))],
        };
    }

    private static long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;

    private static EventMilestone Tell(QuestStep step, QuestStepState? reached, long opensIn) => new()
    {
        isAvailable = reached != null, hasCollected = reached?.isPaid == true, opensIn = opensIn, reward = step.Reward.ToNode(),
        tasks = [.. step.Tasks.Select((task, i) => new EventTask
        {
            deed = task.Deed, quantity = task.Count, mode = task.Rule, playerNum = task.Type, minBet = task.Bet, reward = task.Reward.ToNode(),
            progress = reached?.counts[i] ?? 0, hasCollected = reached?.paid[i] == true,
        })],
    };
}
