// The stage is one world per process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Duzu.Tests;

internal static class Surroundings
{
    /// <summary>A game that runs on this machine has a server, which tests must neither need nor disturb.</summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Leave() => Environment.SetEnvironmentVariable("DUZU_SERVER", "http://127.0.0.1:9");

    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void CheckPayments() => Backend.Api.Routes.ChecksPayments = true;

    /// <summary>In the game the engine is there before any record is read; a test can be the first to read one.</summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void StartEngine()
    {
        foreach (var part in new[] { typeof(Engine.Stage), typeof(Feature) })
            System.Runtime.CompilerServices.RuntimeHelpers.RunModuleConstructor(part.Module.ModuleHandle);
    }
}
