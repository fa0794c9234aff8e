/*
 * Names the experiments that DailyBonusController checks for the progressive bonus.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_PROGRESSIVE_DAILY_BONUS = "duzu_progressive_daily_bonus";
    public const string DUZU_PDB_V2 = "duzu_pdb_v2";
}
