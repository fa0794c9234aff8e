namespace Duzu;

/// <summary>
/// What features do when the player comes into the lobby. A feature adds itself in its own folder, below its controller or in a file "LobbySteps.*.cs":
/// <code>public static readonly bool Quests = PlayerLoaded.Add(PlayerLoadedStep.QuestEvent, lobby => QuestController.Instance.ShowButton(lobby));</code>
/// </summary>
public static partial class LobbySteps
{
    // Made by the first Add, whichever file it stands in.
    private static AnswerSteps<LobbyStartedStep, LobbyComponent>? started_;
    private static AnswerSteps<LobbyLoadedStep, LobbyComponent>? loaded_;
    private static AnswerSteps<PlayerLoadedStep, LobbyComponent>? playerLoaded_;

    /// <summary>In the lobby's first frame.</summary>
    public static AnswerSteps<LobbyStartedStep, LobbyComponent> Started => started_ ??= new();
    /// <summary>At its end, when the lobby stands.</summary>
    public static AnswerSteps<LobbyLoadedStep, LobbyComponent> Loaded => loaded_ ??= new();
    /// <summary>The player's record is there. It comes again with every record: each step must be able to run twice.</summary>
    public static AnswerSteps<PlayerLoadedStep, LobbyComponent> PlayerLoaded => playerLoaded_ ??= new();

    public static readonly bool Rooms = PlayerLoaded.Add(PlayerLoadedStep.Rooms, _ => LobbyComponent.CheckRooms());
    public static readonly bool DiskFull = PlayerLoaded.Add(PlayerLoadedStep.DiskFull, _ => LobbyComponent.CheckAndShowDiskFullPopup());
}

public enum LobbyStartedStep
{
    VoiceChannel, RateUs, WatchAds, RewardHubButton, AdsCallbacks, LeagueMultiplier, SocialLogin, AchievementTutorial, BannerAds, MiniEvent,
    ReferralPopup, AfterGame, Tutorial, VoiceRoom,
}

public enum LobbyLoadedStep
{
    OfferPack, LeagueButton, PendingPayment, Chat, SeasonPassButton, LadderSale, CustomBundle, Attribution, StoreLink, Consent, Leaderboard, LiveOps, Purchases,
}

public enum PlayerLoadedStep
{
    League, StarterPack, PiggyBank, ChestSlots, DailyChallenge, QuestEvent, MiniEvent, StarterLadder, LeaguePopup, EventEndRewards, RecoveryAds, Referral,
    Rooms, RewardGrants, Promotions, VoiceRooms, CashOnAds, Boosters, NoAds, WatchAds, SocialLoginReward, ReturnRewards, PurchaseGrants, Inventory,
    Leaderboard, SocialExpiry, DiskFull, DailyBonus, FirstTimeOffer, RewardHub, EventHubChest, EventHub, LobbySale, TopRightButtons, PowerPlay, TeamEvent,
    GlobalEvents, LiveOps,
}
