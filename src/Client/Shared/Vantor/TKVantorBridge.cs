/*
 * Hands the game's controllers to the live-ops library, whose classes reach them through
 * VantorController.Instance.VantorBridge.
 */
using Vantor;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>What the game gives to the live-ops library.</summary>
public sealed class TKVantorBridge : IVantorBridge
{
    /// <summary>
    /// Looked up at each access, not kept. "Duzu." is needed, as the bare name would mean this
    /// property.
    /// </summary>
    public INetworkController NetworkController => Duzu.NetworkController.Instance;
    public IRouterController RouterController => Duzu.RouterController.Instance;
    public ICacheHelper CacheHelper => DuzuCacheReaderWriter.Instance;
    public IPopupController PopupController => Duzu.PopupController.Instance;
    /// <summary>
    /// Made once for each bridge; TWLDeps makes a new bridge when a session starts or is reset, so
    /// state kept in here would not carry over.
    /// </summary>
    public IStatsController StatsController { get; } = new TW.StatsControllerWrapper();
    public IAssetBundleRequestController AssetBundleRequestController => Duzu.AssetBundleRequestController.Instance;
    public ILanguageManager LanguageManager => Duzu.LanguageManager.Instance;
    public ICleverTapController CleverTapController { get; } = new TkClevertapController();
    public IInGameCurrencyPurchaseHandler InGameCurrencyPurchaseHandler { get; } = new InGameCurrencyPurchaseHandler();
}
