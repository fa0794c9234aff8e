/*
 * Holds the experiment key with which TokkaraPassController looks up the player's variant.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_TOKKARA_PASS = "duzu_tokkara_pass";
}
