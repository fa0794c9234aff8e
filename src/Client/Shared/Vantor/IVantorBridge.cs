namespace Vantor.ExposedInterface;

/// <summary>All that the live-ops library takes from the game. It never reaches for the game's own controllers.</summary>
public interface IVantorBridge
{
    INetworkController NetworkController { get; }
    IRouterController RouterController { get; }
    ICacheHelper CacheHelper { get; }
    IPopupController PopupController { get; }
    IStatsController StatsController { get; }
    IAssetBundleRequestController AssetBundleRequestController { get; }
    ILanguageManager LanguageManager { get; }
    ICleverTapController CleverTapController { get; }
    IInGameCurrencyPurchaseHandler InGameCurrencyPurchaseHandler { get; }
}

/// <summary>Sells what events have for coins or cash.</summary>
public interface IInGameCurrencyPurchaseHandler
{
    /// <summary>Asks the player whether to pay. False when they don't want to, or have too little and have been told so.</summary>
    /// <param name="purchaseType">The currency, as the event's configuration names it.</param>
    Task<bool> OnPurchaseClicked(string purchaseType, long amount);
}

/// <summary>Sends news to friends, and reminders to the player, for the live-ops library.</summary>
public interface ICleverTapController
{
    /// <summary>Tells all of the player's friends.</summary>
    void SendServerClevertapEventToFriends(string eventName, Dictionary<string, string> meta);
    /// <summary>Reminds the player, on this device.</summary>
    void QueueLN(EventLNPayload payload);
}
