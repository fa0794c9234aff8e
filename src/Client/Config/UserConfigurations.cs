/*
 * Hands the configuration documents of a login response to ConfigurationController, which gets
 * each with its name, the version cached on this device, the version received and a callback. The
 * public Save is the way in and holds one line per document. Most documents have their version
 * beside them in the response and go straight to the first private overload. The others carry it
 * inside as a number, and the second overload turns it into text before it calls the first.
 * DuzuCache changes only through the callbacks.
 */
using System.Globalization;

namespace Duzu;

/// <summary>The documents that come with the player's record. Each is kept under its version; the server only sends what this device lacks.</summary>
public static class UserConfigurations
{
    /// <summary>
    /// The number of arguments picks the overload: five when the response holds the version, four
    /// when the document does. In a line, the cached version that is read and the one that the
    /// callback sets must be the same DuzuCache property; otherwise one document's version would be
    /// compared with another's. The cached value is read before the call, the new one written only
    /// when the callback runs.
    /// </summary>
    public static void Save(UserGetResponseData u)
    {
        Save("EventsConfiguration", u.QuestConfigVersion, u.QuestConfig, DuzuCache.QuestConfigVersion, v => DuzuCache.QuestConfigVersion = v);
        Save("AchievementConfiguration", u.AchievementConfigVersion, u.AchievementConfig, DuzuCache.AchievementConfigVersion, v => DuzuCache.AchievementConfigVersion = v);
        Save("LeaderboardConfiguration", u.LeaderboardConfigVersion, u.LeaderboardConfigs, DuzuCache.LeaderboardConfigVersion, v => DuzuCache.LeaderboardConfigVersion = v);
        Save("NewStoreConfiguration", u.NewStoreConfigVersion, u.NewStoreConfig, DuzuCache.NewStoreConfigVersion, v => DuzuCache.NewStoreConfigVersion = v);
        // The document sits one level down in BundleData, while its version is a member of the
        // response itself.
        Save("BundlesConfiguration", u.BundleConfigVersion, u.BundleData["bundleConfig"], DuzuCache.BundleConfigVersion, v => DuzuCache.BundleConfigVersion = v);
        Save("StoreTagConfiguration", u.storeTagConfigVersion, u.storeTagConfig, DuzuCache.StoreTagConfigVersion, v => DuzuCache.StoreTagConfigVersion = v);
        Save("PromoPopupConfiguration", u.promoPopupVersion, u.promoPopupConfig, DuzuCache.PromoPopupVersion, v => DuzuCache.PromoPopupVersion = v);
        Save("DynamicLocalisationConfiguration", u.DynamicLqPageConfigJson, DuzuCache.GlobalLqConfigVersion, v => DuzuCache.GlobalLqConfigVersion = v);
        Save("LinkConfiguration", u.LinkConfigJson, DuzuCache.LinkConfigVersion, v => DuzuCache.LinkConfigVersion = v);
        // This configuration arrives as a typed record, so it is written out as JSON and parsed
        // again to get the JSONNode that the overload reads. A missing record becomes
        // JSONNode.None, so that there is still a node to ask for its version.
        Save("LoginAccountConfiguration", u.LoginAccountConfig == null ? JSONNode.None : JSONNode.Parse(Records.WriteTyped(u.LoginAccountConfig)), DuzuCache.LoginAccountConfigVersion, v => DuzuCache.LoginAccountConfigVersion = v);
        Save("LuckySpinnerConfigVersion", u.LuckySpinnerConfigVersion, u.LuckySpinnerConfig, DuzuCache.LuckySpinnerConfigVersion, v => DuzuCache.LuckySpinnerConfigVersion = v);
        Save("PiggyConfiguration", u.PiggyConfigVersion, u.PiggyConfig, DuzuCache.PiggyConfigVersion, v => DuzuCache.PiggyConfigVersion = v);
        Save("VCRPacksConfig", u.VCRPacksConfigVersion, u.VCRPacksConfig, DuzuCache.VCRPacksConfigVersion, v => DuzuCache.VCRPacksConfigVersion = v);
        Save("ChestConfiguration", u.ChestConfigVersion, u.ChestConfig, DuzuCache.ChestConfigVersion, v => DuzuCache.ChestConfigVersion = v);
        Save("CommunityConfiguration", u.CommunityConfigVersion, u.CommunityConfig, DuzuCache.CommunityConfigVersion, v => DuzuCache.CommunityConfigVersion = v);
        Save("NoAdsConfiguration", u.NoAdsConfigVersion, u.NoAdsConfig, DuzuCache.NoAdsConfigVersion, v => DuzuCache.NoAdsConfigVersion = v);
        Save("PlayPointsConfiguration", u.PlayPointConfigVersion, u.playPointsData, DuzuCache.PlayPointConfigVersion, v => DuzuCache.PlayPointConfigVersion = v);
        Save("RentalConfiguration", u.RentItemConfigVersion, u.RentItemConfig, DuzuCache.RentItemConfigVersion, v => DuzuCache.RentItemConfigVersion = v);
    }

    /// <summary>
    /// Only reorders the arguments; comparing and storing are left to the controller, which also
    /// gets the callback instead of having it run here.
    /// </summary>
    private static void Save(string name, string? version, JSONNode document, string cached, Action<string> saved) =>
        ConfigurationController.Instance.SaveConfigurationFile(cached, version, document, name, saved);

    /// <summary>A document that holds its version itself, as a number above 0.</summary>
    private static void Save(string name, JSONNode document, int cached, Action<int> saved)
    {
        // With 7 in the document and 5 in the cache, this passes "7" and "5", and a callback given
        // "7" stores the number 7. With 0 nothing is called, so the file and the cached version
        // stay as they are.
        if (document["version"].Int > 0)
            Save(name, $"{document["version"].Int}", document, $"{cached}", version => saved(int.Parse(version, CultureInfo.InvariantCulture)));
    }
}
