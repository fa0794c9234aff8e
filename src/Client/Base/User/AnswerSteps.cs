using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>The features that take their part of an answer. What one of them throws is logged and costs only that feature.</summary>
public sealed class AnswerSteps<T>
{
    private readonly List<(int Order, string Name, Action<T> Take)> steps_ = [];

    /// <param name="take">What is done with the answer.</param>
    /// <param name="order">The smaller comes first. Most features need none: they don't rely on each other.</param>
    /// <param name="name">What the log calls it.</param>
    public bool Add(Action<T> take, int order = 0, [CallerMemberName] string name = "")
    {
        var next = steps_.FindIndex(step => step.Order > order);
        steps_.Insert(next < 0 ? steps_.Count : next, (order, name, take));
        return true;
    }

    public void Remove(Action<T> take) => steps_.RemoveAll(step => step.Take == take);

    public void Run(T answer)
    {
        foreach (var (_, name, take) in steps_.ToArray())
        {
            try { take(answer); }
            catch (Exception exception) { TWLogger.LogException(new InvalidOperationException($"{name} failed at a {typeof(T).Name}", exception)); }
        }
    }
}
