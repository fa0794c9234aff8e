namespace Duzu.Backend.Events;

/// <summary>A reward on the way of an event, as it's kept.</summary>
public sealed record WayStep
{
    /// <summary>How far it is from the beginning.</summary>
    public int at;
    public string reward = "";
}

/// <summary>The rewards on the way of an event. They are collected one after the other, and each is paid once, whatever becomes of the list.</summary>
/// <param name="list">As the player was told it, the nearest first.</param>
/// <param name="reached">How far the player has come.</param>
/// <param name="claimed">So many of the first they have had.</param>
/// <param name="had">Others that they have had: by now these stand farther on, or nowhere.</param>
public sealed class Way(IEnumerable<(int At, Reward Reward)> list, int reached, int claimed, List<WayStep> had)
{
    private readonly WayStep[] steps_ = StepsOf(list);

    private static WayStep[] StepsOf(IEnumerable<(int At, Reward Reward)> list) =>
        [.. list.Select(step => new WayStep { at = step.At, reward = $"{step.Reward.ToNode()}" })];

    /// <summary>What the player can collect.</summary>
    public Reward[] Ready =>
        [.. steps_.Skip(claimed).Where(step => step.at <= reached && !had.Contains(step)).Select(step => Reward.Parse(step.reward))];

    /// <summary>The next ones are paid.</summary>
    /// <returns>How many of the first the player has had now.</returns>
    public int Collect(int rewards)
    {
        var count = claimed;
        for (; rewards > 0; rewards--) count = Pass(steps_, count + 1);
        return count;
    }

    private int Pass(WayStep[] steps, int count)
    {
        while (count < steps.Length && had.Remove(steps[count])) count++;
        return count;
    }

    /// <summary>All that is ready waits with what earlier events have left.</summary>
    /// <returns>The same.</returns>
    public int PutAside(List<JSONNode> left)
    {
        var ready = Ready;
        left.AddRange(ready.Select(reward => reward.ToNode()));
        return Collect(ready.Length);
    }

    /// <summary>
    /// The player is told of another list. What they have had isn't paid again, wherever it stands now. What was ready and has no place any more waits
    /// with what earlier events have left, and so does what has come to lie behind others that they have had: clients only know how many those are.
    /// </summary>
    /// <returns>The same.</returns>
    public int Rewrite(IEnumerable<(int At, Reward Reward)> list, List<JSONNode> left)
    {
        var (before, now) = (steps_.Union(had).OrderBy(step => step.at).ToArray(), StepsOf(list));
        var (from, isPaid) = (Trace(before, now), before.Select(step => had.Contains(step) || steps_.Take(claimed).Contains(step)).ToArray());
        foreach (var (i, step) in before.Index())
        {
            var stays = Array.IndexOf(from, i) is >= 0 and var place && now[place].at <= reached && now[place].reward == step.reward;
            if (isPaid[i] || step.at > reached || stays) continue;
            left.Add(JSONNode.Parse(step.reward));
            isPaid[i] = true;
        }
        var paid = now.Where((_, i) => from[i] >= 0 && isPaid[from[i]]).ToList();
        var behind = now.Where(step => step.at <= reached && paid.Exists(other => step.at < other.at && other.at <= reached)).Except(paid).ToArray();
        left.AddRange(behind.Select(step => JSONNode.Parse(step.reward)));
        had.Clear();
        had.AddRange([.. paid, .. behind, .. before.Where((_, i) => isPaid[i] && !from.Contains(i))]);
        return Pass(now, 0);
    }

    /// <summary>Which step each of another list was before; -1 for a new one.</summary>
    private int[] Trace(WayStep[] before, WayStep[] now)
    {
        var from = Enumerable.Repeat(-1, now.Length).ToArray();
        // On the same way other rewards are no old ones that have come nearer, also when some are as high as the next ones were.
        var areOthers = steps_.Select(step => step.at).SequenceEqual(now.Select(step => step.at))
            && !steps_.Select(step => step.reward).Order().SequenceEqual(now.Select(step => step.reward).Order());
        bool IsSame(int i, int j) => before[i] == now[j];
        bool HasMoved(int i, int j) => before[i].reward == now[j].reward && (!areOthers || before[i].at < now[j].at);
        bool IsThere(int i, int j) => steps_.Contains(before[i]) && before[i].at == now[j].at;
        // It still has its neighbours. What lies ahead is worth going on for.
        bool HasChanged(int i, int j) => now[j].at <= reached && steps_.Contains(before[i])
            && from.Index().All(other => other.Item < 0 || other.Item < i == other.Index < j);
        foreach (var fits in new Func<int, int, bool>[] { IsSame, HasMoved, areOthers ? IsThere : HasChanged })
            for (var j = 0; j < now.Length; j++)
                if (from[j] < 0) from[j] = Enumerable.Range(0, before.Length).Except(from).FirstOrDefault(i => fits(i, j), -1);
        return from;
    }
}
