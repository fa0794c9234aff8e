namespace Vantor.ExposedInterface;

/// <summary>All that the live-ops library takes from the game. It never reaches for the game's own controllers.</summary>
public interface IVantorBridge
{
    INetworkController NetworkController { get; }
    IPopupController PopupController { get; }
    IStatsController StatsController { get; }
    IAssetBundleRequestController AssetBundleRequestController { get; }
    ILanguageManager LanguageManager { get; }
}
