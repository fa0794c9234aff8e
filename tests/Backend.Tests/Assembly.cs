/*
 * Turns on the check of payments when this assembly is loaded, before its tests run.
 */
namespace Duzu.Backend.Tests;

internal static class Surroundings
{
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void CheckPayments() => Api.Routes.ChecksPayments = true;
}
