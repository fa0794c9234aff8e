namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_PROGRESSIVE_DAILY_BONUS = "duzu_progressive_daily_bonus";
    public const string DUZU_PDB_V2 = "duzu_pdb_v2";
    public const string DUZU_PDB_NON_PAYER_2X = "duzu_pdb_non_payer_2x";
    /// <summary>The experiment with the daily bonus' clip: 2 asks a question in its place.</summary>
    public const string DUZU_ALTERNATIVE_ADS_DAILY_BONUS_V1 = "duzu_alternative_ads_daily_bonus_v1";
}
