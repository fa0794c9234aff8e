using static Duzu.DuzuCache;

namespace Duzu;

public sealed class AdRevenueFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => Utils.SaveAdWatchRevenueMetaToCache(answer.user.Node["adRevenueMeta"]);
}

/// <summary>The highest revenue of an ad format, kept for the player.</summary>
public static partial class Utils
{
    /// <summary>Stores the highest revenues that the server tells at a login.</summary>
    public static void SaveAdWatchRevenueMetaToCache(JSONNode? adRevenueMeta)
    {
        if (adRevenueMeta is not { Exists: true }) return;
        var data = AdWatchRevenueCache.Get();
        foreach (var format in new[] { "rewarded", "interstitial" })
            if (adRevenueMeta[format].Exists) data = AdWatchRevenueCache.ApplyRevenueValue(data, format, adRevenueMeta[format].Long);
        AdWatchRevenueCache.Set(data);
    }
}
