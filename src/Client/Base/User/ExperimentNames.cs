/*
 * Names experiments by constant strings, which the compiler copies into the code that uses them.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>
    /// Unlike the others, its text isn't its name in lower case.
    /// </summary>
    public const string MAX_BET_PRIVATE_TABLE = "duzu_private_table_30d";
    public const string DUZU_CONTEXTUAL_POWERUP_FTUE = "duzu_contextual_powerup_ftue";
    public const string DUZU_POWERUP_ADOPTION_V1 = "duzu_powerup_adoption_v1";
    public const string DUZU_POWERUP_INTRODUCTION_V1 = "duzu_powerup_introduction_v1";
    public const string DUZU_FTUE_V3_START_SCREEN = "duzu_ftue_v3_start_screen";
}
