/*
 * Names the experiment whose variant decides in GenerateUrl which server bundles come from.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_ASSET_CDN_SWITCH = "duzu_asset_cdn_switch";
}
