/*
 * Builds the picture of a quest that a client gets, from the player's state, the quest's plan and
 * the document that QuestDocuments writes. QuestFor does the work and is more than a read: Enter
 * may move the player to another quest or open milestones, and the version sent is stored. Rewards
 * pass through QuestRewardForm, and those left from earlier quests are merged into one.
 */
namespace Duzu.Backend.Quests;

// What clients are told of a player's quest.
public sealed partial class WeeklyQuests
{
    /// <summary>The prices for skipping, as clients read them. They are in cash, and lower the further a task is.</summary>
    private static TaskSkipConfig Skips(QuestRules rules) => new() { SkipValues = [.. rules.Skips.Cash.Reverse()], MoneyType = "cash" };

    /// <summary>The quest as a player's client reads it.</summary>
    /// <param name="pid">Who hears it.</param>
    /// <param name="known">The configuration that the client has; null when it doesn't say.</param>
    public QuestPart QuestFor(string pid, string? known = null)
    {
        // Enter comes first, as it brings the state to the present quest and fits its arrays to
        // the plan. The indexes into counts and paid below depend on that.
        var (state, rules) = (Enter(pid), Rules);
        var quest = Of(state);
        var (config, hasStarted, steps) = (documents.Write(quest, rules), quest.From <= Time, quest.Plan.Milestones);
        // This must be worked out before told is overwritten. Otherwise a client that doesn't name
        // its version would seem to know a configuration it has yet to get.
        var isKnown = (known ?? state.told) == config.tolviVersion;
        if (state.told != config.tolviVersion)
        {
            state.told = config.tolviVersion;
            states.Save(state);
        }
        // Keys start at 1 while the steps behind them start at 0. The count decides how far it
        // goes: with 2 of 5 milestones open, progress and skips have keys 1 and 2, but rewards
        // have 1 to 5.
        Dictionary<int, Dictionary<string, JSONNode>> All(Func<int, IEnumerable<(string Key, JSONNode Value)>> tell, int count) =>
            Enumerable.Range(0, count).ToDictionary(step => step + 1, step => tell(step).ToDictionary(part => part.Key, part => part.Value));
        // Before its start a quest is listed as a future one and has no progress. Milestones that
        // aren't open have no step, so ElementAtOrDefault gives null and their rewards count as
        // not collected.
        return new()
        {
            questConfig = isKnown ? null : config,
            eventData = hasStarted
                ? new()
                {
                    [quest.Id] = All(step => state.steps[step].counts.Select((count, task) => ($"{quest.IdOf(step + 1, task + 1)}", (JSONNode)count)),
                        state.steps.Count),
                }
                : [],
            futureEventIds = hasStarted ? [] : [quest.Id], unlockedForEventId = state.hasBegun ? quest.Id : "",
            questUnlockLevel = quest.IsStarter ? 1 : rules.UnlockLevel,
            questEventMeta = new() { [quest.Id] = new() { InGameSurfacingAllowed = true } },
            questEarlyUnlock = new()
            {
                ReducedDur = state.hurried,
                CoolDuration = new() { [(int)PurchaseType.ADS] = state.clipAt, [(int)PurchaseType.CASH] = state.paidAt },
            },
            questSkipObj = new()
            {
                [quest.Id] = All(step => state.steps[step].counts.Select((_, task) => ($"{quest.IdOf(step + 1, task + 1)}", Records.ToNode(Skips(rules))))
                    .Append(("skipRemaining", (JSONNode)(rules.Skips.Tasks - state.steps[step].skips))), state.steps.Count),
            },
            newQuestRewards = new()
            {
                [quest.Id] = All(step => steps[step].Tasks.Select((task, i) => ($"{quest.IdOf(step + 1, i + 1)}", RewardOf(task.Reward,
                state.steps.ElementAtOrDefault(step)?.paid[i] == true)))
                .Append((QuestPart.MilestoneReward, RewardOf(steps[step].Reward, state.steps.ElementAtOrDefault(step)?.isPaid == true))), steps.Length)
            },
            premiumRewards = quest.Plan.HasPass
                ? new()
                {
                    [QuestPart.PassTier] = new()
                    {
                        [quest.Id] = All(step => [(QuestPart.MilestoneReward, RewardOf(steps[step].PassReward,
                            state.steps.ElementAtOrDefault(step)?.isPassPaid == true))], steps.Length),
                    },
                }
                : [],
            eventPass = new() { currentOwnedTier = state.hasPass ? QuestPart.PassTier : QuestPart.FreeTier }, questEndResult = LeftOf(state),
            serverTimeForQuest = Now, buffertime = 0, starterQuest = new() { State = state.starter, EventId = "starter", Revision = state.revision },
        };
    }

    /// <summary>
    /// Write makes a new object each time, so the mark doesn't end up in the plan that players
    /// share.
    /// </summary>
    private static JSONNode RewardOf(Reward reward, bool isCollected)
    {
        var told = QuestRewardForm.Write(reward);
        told["collected"] = isCollected;
        return told;
    }

    /// <summary>
    /// This only shows what is left; CollectLeft is what takes it out of the state.
    /// </summary>
    private static JSONNode LeftOf(QuestState state)
    {
        var all = JSONNode.Object();
        // Merge changes the nodes it adds to. Going through text gives it nodes of its own, so the
        // rewards stored in the state stay as they are.
        foreach (var reward in state.left) Merge(all, QuestRewardForm.Write(Reward.Parse(reward.ToString())));
        return all;
    }

    /// <summary>Adds a reward to others: amounts are summed up, and of things there are several.</summary>
    private static void Merge(JSONNode all, JSONNode more)
    {
        // The kind of the new value decides: coins 5 and 7 become 12, and dice "7" and "8" become
        // "7;8". Objects are merged key by key, and arrays are put end to end. Equal texts aren't
        // dropped, so two GOLD chests become "GOLD;GOLD".
        foreach (var (key, value) in more.Entries)
            if (!all.Has(key)) all[key] = value;
            else if (value.IsObject) Merge(all[key], value);
            else if (value.IsArray) all[key] = JSONNode.Array(all[key].Concat(value));
            else all[key] = value.Kind == JSONKind.Number ? all[key].Long + value.Long : $"{all[key].Text};{value.Text}";
    }
}
