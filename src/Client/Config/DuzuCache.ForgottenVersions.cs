/*
 * Clears the remembered version of one configuration, chosen by the name under which it is loaded.
 * Each case touches a single stored value, and the configurations themselves are left alone.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The document is lost: the server is to be told that this device has none.</summary>
    internal static void ForgetConfigurationVersion(string configName)
    {
        // The comparison is exact, including case, and an unlisted name changes nothing, without
        // an error. The names follow no single pattern: "LuckySpinnerConfigVersion" and
        // "SLPackConfig" stand beside others that end in "Configuration". A new case therefore
        // needs the very string its loader passes.
        switch (configName)
        {
            case "UXCamStatMapConfiguration": sessionRecorderStatMapConfigVersion_.Clear(); break;
            // This version is stored per player, under a key that ends in Pid, so an empty text is
            // written to that key. Versions stored for other players on the device stay.
            case "EventsConfiguration": Store.SaveStringToCache(QuestVersionKey + Pid, ""); break;
            case "StoreTagConfiguration": storeTagConfigVersion_.Clear(); break;
            case "PlayPointsConfiguration": playPointConfigVersion_.Clear(); break;
            case "BundlesConfiguration": bundleConfigVersion_.Clear(); break;
            case "LeaderboardConfiguration": leaderboardConfigVersion_.Clear(); break;
            case "RecoverCoinConfiguration": recoverCoinConfigVersion_.Clear(); break;
            case "TokkaraPassConfiguration": tokkaraPassConfigVersion_.Clear(); break;
            case "LoginAccountConfiguration": loginAccountConfigVersion_.Clear(); break;
            case "NoAdsConfiguration": noAdsConfigVersion_.Clear(); break;
            // The same name that StoreChestModule passes when it loads its document together with
            // ChestConfigVersion; changing one without the other would leave the old version
            // remembered.
            case "ChestConfiguration": chestConfigVersion_.Clear(); break;
            case "PiggyConfiguration": piggyConfigVersion_.Clear(); break;
            case "BetSelectionUIConfiguration": betSelectionUIConfigVersion_.Clear(); break;
            case "LadderSaleConfiguration": ladderSaleConfigVersion_.Clear(); break;
            case "LuckySpinnerConfigVersion": luckySpinnerConfigVersion_.Clear(); break;
            case "LinkConfiguration": linkConfigVersion_.Clear(); break;
            case "InteractableConfiguration": interactableThemeVersion_.Clear(); break;
            case "NewStoreConfiguration": newStoreConfigVersion_.Clear(); break;
            case "GameExitSurveyConfiguration": gameExitSurveyConfigVersion_.Clear(); break;
            case "AchievementConfiguration": achievementConfigVersion_.Clear(); break;
            case "CommunityConfiguration": communityConfigVersion_.Clear(); break;
            case "StarterLadderConfiguration": starterLadderConfigVersion_.Clear(); break;
            case "OfferRoundingLogicConfiguration": offerRoundingLogicConfigVersion_.Clear(); break;
            case "LuckyCharmConfiguration": luckyCharmConfigVersion_.Clear(); break;
            case "RentalConfiguration": rentItemConfigVersion_.Clear(); break;
            // The field can't always be told from the name, as here and with
            // "RentalConfiguration", which clears rentItemConfigVersion_. Check which version the
            // loader sends before pairing the two.
            case "DynamicLocalisationConfiguration": globalLqConfigVersion_.Clear(); break;
            case "PromoPopupConfiguration": promoPopupVersion_.Clear(); break;
            case "GlobalEventConfiguration": globalEventConfigVersion_.Clear(); break;
            case "FreePowerupConfiguration": freePowerUpConfigVersion_.Clear(); break;
            case "SLPackConfig": sLPackConfigVersion_.Clear(); break;
        }
    }
}
