/*
 * Registers what happens with the server's answer to a login. Each bool field exists for its
 * initialiser, which adds a step to a list when the class is initialised; other parts of this
 * partial class add theirs the same way. The steps themselves run later, when a login uses the
 * lists.
 */
namespace Duzu;

public static partial class LoginSteps
{
    /// <summary>
    /// Keep these without initialisers. The order of static initialisers between the files of a
    /// partial class isn't fixed, so the getters create a list at its first use, and an initialiser
    /// here could replace one that already holds steps.
    /// </summary>
    private static AnswerSteps<ServerHandOverStep, UserGetResponse>? serverHandOver_;
    private static AnswerSteps<HandOverStep, UserGetResponse>? handOver_;

    /// <summary>After the player's record is known: who needs the server's own word.</summary>
    public static AnswerSteps<ServerHandOverStep, UserGetResponse> ServerHandOver => serverHandOver_ ??= new();
    /// <summary>Then those who also take the remembered record.</summary>
    public static AnswerSteps<HandOverStep, UserGetResponse> HandOver => handOver_ ??= new();

    /// <summary>
    /// Puts the server's identity in place of the remembered one that LoginFromCache gave the
    /// session.
    /// </summary>
    public static readonly bool Session = UserGet.Add(UserGetStep.SessionController, answer =>
        SessionController.Instance.UpdateInfo(answer.user.pid, answer.user.snid, answer.user.snuid));
    /// <summary>
    /// Instance is read inside the lambda, so the integration is looked up at login and not while
    /// this class is initialised.
    /// </summary>
    public static readonly bool HookedFeatures = HandOver.Add(HandOverStep.DuzuFeatureIntegration, answer => DuzuFeatureIntegration.Instance.OnLogin(answer));
    public static readonly bool HookedParams = ExtendedParams.Add(ExtendedLoginParamsStep.DuzuFeatureIntegration, form => DuzuFeatureIntegration.Instance.AddExtendedLoginParams(form));
    public static readonly bool HookedExtended = Extended.Add(ExtendedLoginStep.DuzuFeatureIntegration, answer => DuzuFeatureIntegration.Instance.OnExtendedLogin(answer));
}

public enum ServerHandOverStep
{
    DailyBonusHud, InventoryController, ConfigurationDownloads, EventsConfiguration, PiggyConfiguration, CommunityConfiguration, StoreConfiguration,
    LeaderboardConfiguration, BundleController, ThemeConfiguration, DynamicLqController, AchievementConfiguration, CrashLogs, BannerStatistic, DiceDownloads,
    RerollToggleController, EventTracker, TWLDeps,
}

public enum HandOverStep
{
    DuzuFeatureIntegration, Reminders, InventoryAssets, GiftAssets, ChestConfiguration, DailyChallengeController, MiniEventController, ClevertapController, NoAdsController,
    PlayPointsController, RentItemController, VoiceRoomController, LobbyVariants, GuestNameChange, LobbyButtons, UXCamController,
}
