namespace Duzu;

/// <summary>
/// The features that take their part of an answer, in the order of <typeparamref name="TStep"/>, because later ones rely on
/// earlier ones. What one of them throws is logged and costs only that feature.
/// </summary>
public sealed class AnswerSteps<TStep, TAnswer> where TStep : struct, Enum
{
    private readonly SortedList<TStep, Action<TAnswer>> steps_ = [];

    /// <summary>Gives a feature its place.</summary>
    public bool Add(TStep step, Action<TAnswer> take)
    {
        steps_.Add(step, take);
        return true;
    }

    public void Remove(TStep step) => steps_.Remove(step);

    public void Run(TAnswer answer)
    {
        foreach (var step in steps_.Keys.ToArray()) Run(step, answer);
    }

    /// <summary>One of them alone, if there is such a feature.</summary>
    public void Run(TStep step, TAnswer answer)
    {
        if (!steps_.TryGetValue(step, out var take)) return;
        try { take(answer); }
        catch (Exception exception) { TWLogger.LogException(new InvalidOperationException($"{typeof(TStep).Name}.{step} failed", exception)); }
    }
}
