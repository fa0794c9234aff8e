namespace Duzu;

public static partial class LobbySteps
{
    /// <summary>Presents of a pack that came by themselves while the player was away.</summary>
    public static readonly bool OfferPackPresents = Loaded.Add(_ =>
    {
        var key = $"{CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY}_{DuzuCache.Pid}";
        var presents = DuzuCacheReaderWriter.Instance.GetIntFromCache(key);
        if (presents >= 1) ActionShowGenericPopupAndSaveToCache.Create(key, 0, "CONFIRM_TOKEN", "OFFER_PACK_REWARD_TEXT", true, new() { ["NUM"] = $"{presents}" }).RunAction();
    });
}
