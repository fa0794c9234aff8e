/*
 * Adds the name of the achievements experiment to this shared partial class.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string ACHIEVEMENT = "duzu_achievements_v1";
}
