/*
 * Keeps one registry of steps for each kind of answer about the player, and the enums that rank
 * the steps. Features register through static field initialisers in other parts of this class, and
 * whoever receives an answer calls Run on the matching registry. C# sets no order for initialisers
 * that stand in different files, so a registry is made when it is first asked for.
 */
namespace Duzu;

/// <summary>
/// Who takes a part of the server's answers about the player. A feature adds itself in its own folder, below its controller or in a file "LoginSteps.*.cs":
/// <code>public static readonly bool Friends = UserGet.Add(UserGetStep.FriendController, answer => FriendController.Instance.OnUserGetResponse(answer));</code>
/// </summary>
public static partial class LoginSteps
{
    // Made by the first Add, whichever file it stands in.
    private static AnswerSteps<UserGetStep, UserGetResponse>? userGet_;
    /// <summary>
    /// These fields must stay without an initialiser: a "= new()" could run after some features
    /// have added themselves and replace their list with an empty one.
    /// </summary>
    private static AnswerSteps<OnlineLoginStep, UserModel>? onlineLogin_;
    private static AnswerSteps<ExtendedLoginParamsStep, Dictionary<string, string>>? extendedParams_;
    private static AnswerSteps<ExtendedLoginStep, UserGetExtendedResponse>? extended_;
    private static AnswerSteps<RefreshRewardsStep, RefreshRewardsResponse>? refreshRewards_;
    private static AnswerSteps<ReceiptStep, ReceiptGetResponse>? receipt_;

    /// <summary>Every login, also the one made offline.</summary>
    public static AnswerSteps<UserGetStep, UserGetResponse> UserGet => userGet_ ??= new();
    /// <summary>The player is known and signed in.</summary>
    public static AnswerSteps<OnlineLoginStep, UserModel> OnlineLogin => onlineLogin_ ??= new();
    /// <summary>What features ask for with the request of the extended data.</summary>
    public static AnswerSteps<ExtendedLoginParamsStep, Dictionary<string, string>> ExtendedParams => extendedParams_ ??= new();
    /// <summary>
    /// The steps share one raw answer in dataNode, from which each picks its own keys.
    /// </summary>
    public static AnswerSteps<ExtendedLoginStep, UserGetExtendedResponse> Extended => extended_ ??= new();
    public static AnswerSteps<RefreshRewardsStep, RefreshRewardsResponse> RefreshRewards => refreshRewards_ ??= new();
    /// <summary>
    /// UserController runs these after it has copied the receipt's own fields into the player's
    /// record, and before it flushes that record and raises its event, so a step already sees the
    /// new values there.
    /// </summary>
    public static AnswerSteps<ReceiptStep, ReceiptGetResponse> Receipt => receipt_ ??= new();
}

/// <summary>
/// The order of the names is the order of the steps, since the registry sorts by enum value: moving
/// a name moves its step. A name holds one step only; a second Add under it throws while the class
/// initialises. A name without a step is passed over.
/// </summary>
public enum UserGetStep
{
    AdsProviderSlots, AgeSignalsController, SessionController, RouterController, OnlineLogin, CachedExperiments, AdRevenue, MultiRollController, AdsProviderLogin, FriendController,
    LeagueController, AdsController, LapserNotifRewardController, PromoController, RewardGrantController, ConfigurationController, AVController,
    InventoryController, QuestController, LeaderboardServerTime, AchievementController, OfferRoundingLogicController, ChestController, FragmentOnStore,
    SnapUserMigrationController, Rooms, DiceJackpotController, PiggyController, LuckySpinnerController, ChatController, SocialPermissions,
    LeaderboardController, StoreController, ViralController, VoiceChatInfo,
}

public enum OnlineLoginStep { StatsController, LanguageManager, VoiceChatSessions, ApplicationController, DayStatistic, RouterReady }

/// <summary>
/// Every step gets the same dictionary, so what one puts in is there for those after it.
/// </summary>
public enum ExtendedLoginParamsStep
{
    CollectionEventController, CashTreasureTrailController, EventsMultiplierController, LadderSaleFeatureController, NewPlayerEarlyRewardGrantController,
    EcpmPotentialPayer, MetaOffersController, VantorController, DNPopupLimiterController, ProfileServiceController, MaxPlusNBetController, FriendsSyncController,
    DuzuFeatureIntegration,
}

/// <summary>
/// Ranks answers only, independently of the request's enum: CollectionEventController comes first
/// there, but here it follows FirstTimeOfferController.
/// </summary>
public enum ExtendedLoginStep
{
    AdsMilestoneController, BrightSDKController, AssetPreDownloadController, WalletTriggerController, DNPopupLimiterController, ProfileServiceController,
    StarterLadderPackController, MaxPlusNBetController, FriendsSyncController, DuzuFeatureIntegration, AdSignalsController, AdsProvider, EventHubChestController,
    PowerPlayController, TokkaraPassController, BoosterController, LeaderboardController, AdsController, ReferralGrantPopup, StoreController, RateUsController,
    DailyBonusController, NewPlayerEarlyRewardGrantController, FirstTimeOfferController, CollectionEventController, RecoverCoinController,
    CashTreasureTrailController, QuickSuggestionController, LadderSaleFeatureController, EventHubController, LobbySaleButtonController, EventsMultiplierController,
    TWLDeps, BustRecoveryController, TournamentController, GemsDropController, LuckyCharmController, EcpmPotentialPayer, ChestController,
    FeatureBundleController, MetaOffersController,
}

/// <summary>
/// A step that throws is logged and the next one still runs, so being later is no proof that an
/// earlier step succeeded.
/// </summary>
public enum RefreshRewardsStep { DailyChallengeController, MiniEventController, LuckySpinnerController, BundleController, QuestController, VantorController }

/// <summary>
/// Balances stands between DailyBonusRewards and DailyBonusPopup: the first runs before the purse
/// is updated from the receipt, the second after.
/// </summary>
public enum ReceiptStep
{
    QuestConfiguration, QuestController, AdsController, AchievementController, DailyChallengeController, AVController, MiniEventController, DiceJackpotController,
    PiggyController, LuckySpinnerController, PowerPlayController, JailingPopup, DailyBonusRewards, Balances, PromoController, DailyBonusPopup, TaskProgressionController,
    WalletTriggerController, LuckyButtonBadge, BustRecoveryController, NewPlayerEarlyRewardGrantController,
}
