/*
 * Names experiments by constants, for lookups such as ExperimentController.Variant.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_LOCAL_CURRENCIES = "duzu_local_currencies";
    public const string DUZU_NEW_IAP_POPUP = "duzu_ltv_iap_no_ads_flow";
}
