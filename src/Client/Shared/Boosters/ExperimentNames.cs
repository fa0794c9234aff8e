/*
 * Adds the boosters' key to the partial class of experiment names.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_BOOSTERS = "duzu_boosters";
}
