namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>Above 1: there is a pass. The number is that of the season's variant.</summary>
    public const string DUZU_TOKKARA_PASS = "duzu_tokkara_pass";
    /// <summary>2: a new season shows itself.</summary>
    public const string DUZU_GOLDPASS_NEW_SEASON = "duzu_tokkara_pass_new_season_popup";
    /// <summary>What a pass would have brought by now is told from tier 10 on (3), or from tier 30 (2).</summary>
    public const string DUZU_GOLDPASS_VALUE_POPUP = "duzu_tokkara_pass_show_value";
}
