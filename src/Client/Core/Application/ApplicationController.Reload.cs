namespace Duzu;

public delegate void ReloadDelegate();

public sealed partial class ApplicationController
{
    /// <summary>In the middle of every reload, for what isn't a controller.</summary>
    public static event ReloadDelegate? ReloadEvent;

    /// <summary>
    /// Controllers in the order in which their sessions end; some read what a later one still holds. A name takes effect
    /// as soon as there is a controller of that name.
    /// </summary>
    internal static readonly string[] beforeEvent_ =
    [
        "GlobalLeaderboardController", "FriendController", "SliderNotificationController", "DailyBonusController", "ActionController",
        "UserController", "GameController", "LoginController", "LoginAccountController", "RouterController", "QuestController",
        "InventoryController", "InventoryAdsController", "AdsController", "PiggyController", "StoreController", "AchievementController",
        "DailyChallengeController", "ChestController", "CommunityController", "LuckySpinnerController", "MiniEventController",
        "LeaderboardController", "TokkaraPassController", "StarterPackController",
    ];

    internal static readonly string[] afterEvent_ =
    [
        "CollectionEventController", "LobbyInteractibleController", "LadderSaleFeatureController", "AdsMilestoneController",
        "EventHubController", "EventHubChestController", "PowerPlayController", "CoOpController", "CoOpEventAbController", "GlobalTeamController",
        "GlobalEventsController", "CashTreasureTrailController", "EventsMultiplierController", "NewPlayerEarlyRewardGrantController",
        "Ftuev2Controller", "GemsDropController", "EcpmPotentialPayer", "TournamentController", "FeatureBundleController", "LuckyCharmController",
    ];

    /// <summary>Ends the session of every feature. The caller loads the loading scene, where login begins anew.</summary>
    public void OnReload()
    {
        ReloadCount++;
        TWLogger.Log("ApplicationController OnReload start ");
        TW.StatsController.CountV2("debug", 1, "app_reload");
        DuzuFeatureIntegration.Instance.ResetSession();
        TWLDeps.SessionReset();
        Array.ForEach(beforeEvent_, Controllers.Reset);
        Log.Tell(ReloadEvent, call => call());
        StopAllDelayedExecutions();
        Array.ForEach(afterEvent_, Controllers.Reset);
        TWLogger.Log("ApplicationController OnReload end ");
    }
}
