namespace Engine;

/// <summary>
/// Tells listeners of a change. A component listens by <c>Follow</c>, which also removes it in the end; all others add and remove themselves. Where
/// a change comes with several values, a delegate type names them.
/// </summary>
public class NewsOf<T> where T : Delegate
{
    protected T? Listeners { get; private set; }
    public bool IsHeard => Listeners != null;

    /// <summary>Adds a listener; one that is there already isn't added again.</summary>
    public void Add(T heard) => Listeners = (T)Delegate.Combine(Delegate.Remove(Listeners, heard), heard);
    public void Remove(T heard) => Listeners = (T?)Delegate.Remove(Listeners, heard);

    /// <summary>Tells all listeners, also when one of them fails: Tell(heard => heard(from, to)).</summary>
    public void Tell(Action<T> call) => Log.Tell(Listeners, call);
}

public sealed class News : NewsOf<Action>
{
    public void Tell() => Log.Tell(Listeners);
}

public sealed class News<T> : NewsOf<Action<T>>
{
    public void Tell(T told) => Log.Tell(Listeners, told);
}

public sealed class News<T1, T2> : NewsOf<Action<T1, T2>>
{
    public void Tell(T1 told, T2 too) => Log.Tell(Listeners, heard => heard(told, too));
}
