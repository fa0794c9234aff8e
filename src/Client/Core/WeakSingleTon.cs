namespace Duzu;

/// <summary>A plain service, made on first use and kept for the process.</summary>
public abstract class WeakSingleTon<T> where T : class, new()
{
    private static T? instance_;
    public static T Instance => instance_ ??= new T();
}
