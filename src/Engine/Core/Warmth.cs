using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Has code compiled before it's needed. The first roll of a die runs hundreds of methods that never ran before;
/// compiled then, they would hold up the picture.
/// </summary>
public static class Warmth
{
    private const BindingFlags All = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Compiles in the background; it takes about half a second.</summary>
    public static Task Prepare(params Assembly[] assemblies) => Task.Factory.StartNew(() =>
    {
        foreach (var type in assemblies.SelectMany(a => a.GetTypes()))
            if (!type.ContainsGenericParameters)
                foreach (var method in type.GetMethods(All).Concat<MethodBase>(type.GetConstructors(All)))
                    if (method is { IsAbstract: false, ContainsGenericParameters: false }) Compile(method);
    }, TaskCreationOptions.LongRunning);

    private static void Compile(MethodBase method)
    {
        try
        {
            RuntimeHelpers.PrepareMethod(method.MethodHandle);
            // The first call only makes a virtual method's slot.
            if (method.IsVirtual) RuntimeHelpers.PrepareMethod(method.MethodHandle);
        }
        // What can't be compiled says so when it's called.
        catch (Exception) { }
    }
}
