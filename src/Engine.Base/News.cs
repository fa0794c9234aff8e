namespace Engine;

/// <summary>
/// Something that changes, and that others want to hear of. A component follows it (<c>Follow</c>), and needn't let go; all others add and
/// remove themselves.
/// </summary>
public abstract class NewsOf<T> where T : Delegate
{
    protected T? Listeners { get; private set; }
    public bool IsHeard => Listeners != null;

    /// <summary>Once, however often it's asked for.</summary>
    public void Add(T heard) => Listeners = (T)Delegate.Combine(Delegate.Remove(Listeners, heard), heard);
    public void Remove(T heard) => Listeners = (T?)Delegate.Remove(Listeners, heard);
}

public sealed class News : NewsOf<Action>
{
    /// <summary>All hear of it, also when one of them fails.</summary>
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

public sealed class News<T1, T2, T3> : NewsOf<Action<T1, T2, T3>>
{
    public void Tell(T1 told, T2 too, T3 more) => Log.Tell(Listeners, heard => heard(told, too, more));
}
