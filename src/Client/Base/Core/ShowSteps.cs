using System.Collections;

namespace Duzu;

/// <summary>
/// What features show one after the other. Each adds a routine that ends when it has been seen, or null when it has nothing to show.
/// </summary>
public sealed class ShowSteps<T>
{
    private readonly List<(int Order, Func<T, IEnumerator?> Show)> steps_ = [];

    public bool Add(Func<T, IEnumerator?> show, int order = 0)
    {
        var next = steps_.FindIndex(step => step.Order > order);
        steps_.Insert(next < 0 ? steps_.Count : next, (order, show));
        return true;
    }

    public void Remove(Func<T, IEnumerator?> show) => steps_.RemoveAll(step => step.Show == show);

    /// <param name="what">To be shown.</param>
    /// <param name="controller">Runs them, one after the other: what is hidden ends its routines.</param>
    public IEnumerator Run(T what, Component controller)
    {
        // Each by itself: one that fails doesn't keep the others back.
        foreach (var routine in Ask(what)) yield return controller.StartRoutine(routine);
    }

    /// <summary>The features' routines: each is asked when it's its turn, or at once by who takes all of them.</summary>
    public IEnumerable<IEnumerator> Ask(T what)
    {
        foreach (var (_, show) in steps_.ToArray())
        {
            IEnumerator? routine = null;
            // One feature that fails doesn't keep the others back.
            Log.Guard(() => routine = show(what));
            if (routine != null) yield return routine;
        }
    }
}
