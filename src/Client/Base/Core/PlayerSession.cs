namespace Duzu;

/// <summary>
/// The time from one start of the loading scene to the next, in which one player is signed in. What belongs to that player
/// ends with it, without being told to: every controller that isn't the device's, every <see cref="PerSession{T}"/>,
/// and the callbacks of all that was asked of the server.
/// </summary>
public sealed class PlayerSession
{
    internal interface IPart
    {
        void Reset();
        void End();
    }

    private static readonly List<IPart> parts_ = [];

    private PlayerSession() { }

    /// <summary>The running session. Whoever waits for something keeps it, and asks afterwards whether it <see cref="HasEnded"/>.</summary>
    public static PlayerSession Current { get; private set; } = new();

    public bool HasEnded => this != Current;

    /// <summary>Told when a session has ended and its controllers have gone: for what belongs to the device and yet knows something of the player.</summary>
    public static News Ended { get; } = new();

    internal static void Add(IPart part) => parts_.Add(part);
    internal static void Remove(IPart part) => parts_.Remove(part);

    /// <summary>Ends the session and what belongs to it. The newest go first: they were made by older ones, and may still ask them.</summary>
    internal static void End()
    {
        foreach (var part in NewestFirst()) Log.Guard(part.Reset);
        // Parts whose reset failed, and parts that the end of others has made.
        foreach (var part in NewestFirst()) part.End();
        Ended.Tell();
        Current = new();
    }

    private static IPart[] NewestFirst() => [.. Enumerable.Reverse(parts_)];
}

/// <summary>Something of the player's that lies in a static field: each session begins with a new one.</summary>
public sealed class PerSession<T>
{
    private readonly Func<T> make_;
    private T value_ = default!;
    private bool isMade_;

    public PerSession(Func<T> make)
    {
        make_ = make;
        PlayerSession.Ended.Add(() => (value_, isMade_) = (default!, false));
    }

    public T Value
    {
        get
        {
            if (!isMade_) Value = make_();
            return value_;
        }
        set => (value_, isMade_) = (value, true);
    }
}
