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

    /// <param name="what">What there is to show, which each feature is asked about.</param>
    /// <param name="controller">Runs the routines. It must stay visible: a hidden component's routines end.</param>
    public IEnumerator Run(T what, Component controller)
    {
        // Each by itself: one that fails doesn't keep the others back.
        foreach (var routine in Ask(what)) yield return controller.StartRoutine(routine);
    }

    /// <summary>The routines of the features that have something to show. Each feature is asked only when the caller comes to it.</summary>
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
