/*
 * Holds an experiment's key, so that callers share one spelling.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_DOTNET_CONNECT = "duzu_dotnet_connect";
}
