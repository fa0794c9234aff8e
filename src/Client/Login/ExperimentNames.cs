/*
 * Holds an experiment's key as a constant that callers can share.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string TK_AUTH_LINK_SETUP = "tk_auth_link_setup";
}
