using System.Reflection;

namespace Duzu;

/// <summary>The controllers of all features by their class names, so that the core needn't know each of them.</summary>
internal static class Controllers
{
    private static readonly Dictionary<string, MethodInfo> resets_ = Find();

    private static Dictionary<string, MethodInfo> Find()
    {
        var reset = typeof(Controllers).GetMethod(nameof(ResetOne), BindingFlags.Static | BindingFlags.NonPublic)!;
        return typeof(Controllers).Assembly.GetTypes()
            .Where(type => !type.ContainsGenericParameters && type.BaseType is { IsGenericType: true } parent && parent.GetGenericTypeDefinition() == typeof(AbstractController<>))
            .ToDictionary(type => type.Name, type => reset.MakeGenericMethod(type));
    }

    /// <summary>Resets the controller of that name if it was ever used; one that fails doesn't keep the others from it.</summary>
    public static void Reset(string name)
    {
        if (!resets_.TryGetValue(name, out var reset)) return;
        try { reset.Invoke(null, null); }
        catch (TargetInvocationException exception) { TWLogger.LogException(exception.InnerException!); }
    }

    private static void ResetOne<T>() where T : AbstractController<T>, new() => AbstractController<T>.NullableInstance?.Reset();
}
