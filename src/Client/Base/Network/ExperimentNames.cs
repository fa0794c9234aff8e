/*
 * Keys for looking up experiment variants.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>
    /// Variant 2 sorts checksum fields ordinally, others by current culture.
    /// </summary>
    public const string DUZU_CHECKSUM_NEW_LOGIC_TEMP = "duzu_new_checksum_logic";
    public const string DUZU_POPUP_FLOW_CHANGE = "duzu_popup_flow_change";
}
