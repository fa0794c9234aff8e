/*
 * Names the experiments on subscriptions and daily cash in one place.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_SUBSCRIPTIONS_V1 = "duzu_subscriptions_v1";
    public const string DUZU_GEM_DAILY_DRIP_PACK = "duzu_gem_daily_drip_pack";
}
