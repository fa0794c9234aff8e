using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>What a clip brings at one place.</summary>
/// <param name="PlacementId">The place.</param>
/// <param name="RewardType">"coins", "cash" or "minutes"; empty where the feature there knows.</param>
/// <param name="RewardAmount">The amount of the reward.</param>
public readonly record struct AdsInfo(string PlacementId, string RewardType = "", long RewardAmount = 0)
{
    public const string Minutes = "minutes";
}

/// <summary>Clips for rewards: what they bring at which place, and how many there are. The clips themselves come from <see cref="AdsManager"/>.</summary>
public sealed partial class AdsController : AbstractController<AdsController>, AdsCallbackReceiver
{
    public static class RewardedPlacements
    {
        public const string DEFAULT_PLACEMENT = "FreeChipsFilteredListRW1";
        public const string BOT = "BotGameAdReward";
        public const string DAILY_BONUS = "duzu_daily_bonus_v1";
        public const string REGAIN_COINS = "duzu_recover_coins";
        public const string CUSTOM_PROFILE = "duzu_profile_ads";
        public const string VOICE_CHAT_REWARD = "voice_ads_reward";
        public const string LOBBY_FREE_ADS = "lobby_free_1000_coins";
        public const string CASH_ON_ADS = "cash_on_ads";
        public const string CHEST_TIMER = "Chest_Timer_Reduction";
        public const string LUCKY_SPINNER = "lucky_spinner";
        public const string BONUS_ITEM = "bonus_items_chest";
        public const string FORCED_ADS_REPLACEMENT = "forced_ads_replacement";
        public const string COLLECTION_EVENT_PROGRESS = "collection_event_progress";
        public const string COLLECTABLE = "duzu_collectable_ads";
        public const string DAILY_CHALLENGE = "duzu_daily_challenges";
        public const string EVENT_EARLY_UNLOCK = "event_early_unlock";
        public const string MINI_EVENT = "mini_event_boost";
        public const string MINI_EVENT_BONUS_ADS = "mini_events_bonus_ads";
        public const string QUEST_WATCH_ADS = "quest_watch_ads_task";
        public const string DICE_RENT = "DiceRent";
        public const string FRAME_RENT = "FrameRent";
        public const string PAWN_RENT = "PawnRent";
        public const string DAILY_STORE_REWARD_CASH = "daily_store_reward_cash";
        public const string DAILY_STORE_REWARD_COIN = "daily_store_reward_coin";
    }

    private AdsLogin told_ = new();
    private Dictionary<string, int> adsShownCountMap_ = [], maxAdsShowCountMap_ = [];
    /// <summary>The day on which the counted clips were shown.</summary>
    private long day_;
    private readonly Dictionary<string, Action<bool>?> OnAdsAvailable = [];
    /// <summary>What the last clip brings, and what happens when it's closed.</summary>
    private Action? OnVideoReward, OnVideoAdClosed;
    private Dictionary<string, string> lastUsedRewardedCustomParams_ = [];

    /// <summary>Told when a clip has gone, with its placement.</summary>
    public News<string> OnRewardedVideoClosed { get; } = new();

    /// <summary>Whether a question takes the place of the clip that was asked for.</summary>
    internal bool IsQuiz { get; private set; }
    /// <summary>The name that questions in place of clips have in statistics.</summary>
    public const string QuizTag = "quiz";

    /// <summary>Whether a popup was shown on this visit: the summary after a game then stays away.</summary>
    public bool SummaryPopupShown { get => PopupController.Instance.SummaryPopupShown; set => PopupController.Instance.SummaryPopupShown = value; }

    public void OnUserGetResponse(AdsLogin told)
    {
        (told_, adsShownCountMap_, day_) = (told, told.adsShownCount, Utils.Today());
        (DuzuCache.blockRewarded, DuzuCache.blockInterstitial, DuzuCache.blockBannerAds) = (told.blockRewarded, told.blockInterstitial, told.blockBanner);
        var provider = AdsManager.Provider;
        (provider.APS_Banner_Slot, provider.APS_Interstitial_Slot, provider.APS_Rewarded_Slot) =
            (told.apsBannerSlot, told.apsInterstitialSlot, told.apsRewardedSlot);
        SetMaxAdsShowCountLimit(told.maxAdsShowLimit);
        if (FreeCoins is not { cool_time: > 0 }) DuzuCache.FreeRewardedAdsShownCount = 0;
        // These were shown on another device: when exactly, nobody says.
        if (told.adsShownCount.GetValueOrDefault(RewardedPlacements.LOBBY_FREE_ADS) is var shown
            && shown > GetAdsShownCount(RewardedPlacements.LOBBY_FREE_ADS))
            (DuzuCache.FreeRewardedAdsShownCount, DuzuCache.FreeRewardedAdsLastMaxTime) = (shown, Clock.UtcNow);
    }

    public void OnReceiptGetResponse(ReceiptGetResponse data)
    {
        if (data.Node["maxAdsShowLimit"] is { IsObject: true } limits) SetMaxAdsShowCountLimit(Records.Read<Dictionary<string, int>>(limits));
    }

    private void SetMaxAdsShowCountLimit(Dictionary<string, int>? maxCounts) => maxAdsShowCountMap_ = maxCounts ?? maxAdsShowCountMap_;

    private RewardedVideoData RewardedVideoConfig => told_.offerwallData;
    private RewardedAdsConfig? FreeCoins => RewardedVideoConfig.rwdAdsConfig;

    /// <summary>Whether a place is one for free coins: all of them share one count.</summary>
    private bool IsFreeCoins(string placement) =>
        placement == RewardedPlacements.LOBBY_FREE_ADS || (placement.Length > 0 && placement == FreeCoinRewardedVideoAdsPlacement);
    private string FreeCoinRewardedVideoAdsPlacement => RewardedVideoConfig.placementName;
    private int MaxAdsShownCount => FreeCoins?.viewCount ?? RewardedVideoConfig.viewCount;

    public string AdsMileStoneRewardPlacement => RewardedVideoConfig.AdsMileStonePlacement;

    /// <summary>Seconds until the player can close the offer of a clip for cash; 0 for at once.</summary>
    public int CashOnAdsCloseDelay => told_.cashOnAdsSurfacing?.delayCloseButton ?? 0;

    public AdsInfo GetRewardForPlacementId(string placementId) =>
        placementId == RewardedPlacements.CASH_ON_ADS ? new(placementId, ItemTypes.Cash, told_.cashOnAdsReward)
        : IsFreeCoins(placementId) ? new(placementId, ItemTypes.Coins, told_.ads_reward)
        : told_.ads.GetValueOrDefault(placementId) switch
        {
            { minutes: > 0 and var minutes } => new(placementId, AdsInfo.Minutes, minutes),
            { coins: > 0 and var coins } => new(placementId, ItemTypes.Coins, coins),
            { cash: > 0 and var cash } => new(placementId, ItemTypes.Cash, cash),
            _ => new(placementId),
        };

    public int GetAdsShownCount(string placement)
    {
        if (!IsFreeCoins(placement)) return day_ == Utils.Today() ? adsShownCountMap_.GetValueOrDefault(placement) : 0;
        if (FreeCoins is { cool_time: > 0 and var pause } && DuzuCache.FreeRewardedAdsShownCount >= GetAdsMaxCount(placement)
            && !Utils.IsPausing(DuzuCache.FreeRewardedAdsLastMaxTime, pause))
            DuzuCache.FreeRewardedAdsShownCount = 0;
        return DuzuCache.FreeRewardedAdsShownCount;
    }

    public int GetAdsMaxCount(string placement) =>
        IsFreeCoins(placement) ? MaxAdsShownCount : maxAdsShowCountMap_.GetValueOrDefault(placement, 1);

    /// <summary>How many clips are left today at a place; -1 where there is no limit.</summary>
    public int GetAdsCountLeft(string placement) =>
        IsFreeCoins(placement) || maxAdsShowCountMap_.ContainsKey(placement) ? Math.Max(0, GetAdsMaxCount(placement) - GetAdsShownCount(placement)) : -1;

    /// <summary>Whether a clip is ready to be shown, however many were shown today.</summary>
    internal static bool IsRewardedVideoAvailable(string placement) => AdsManager.Provider.IsRewardedVideoAvailable(placement);
    public bool IsVideoAvailable(string placement) => IsRewardedVideoAvailable(placement) && GetAdsCountLeft(placement) != 0;

    /// <summary>Registers a callback for when clips become available, or aren't any more. Registering doesn't call it.</summary>
    public void RegisterOnAdsAvailableCallback(string placementName, Action<bool> act) =>
        OnAdsAvailable[placementName] = OnAdsAvailable.GetValueOrDefault(placementName) + act;
    public void UnRegisterOnAdsAvailableCallback(string placementName, Action<bool> act) =>
        OnAdsAvailable[placementName] = OnAdsAvailable.GetValueOrDefault(placementName) - act;

    /// <param name="placement">Where it is shown. It counts as shown, however it ends.</param>
    /// <param name="watched">What the player gets for it, when that isn't the placement's own reward.</param>
    /// <param name="closed">Called however it ends; last of all.</param>
    /// <param name="customParams">What the server has to know of it.</param>
    /// <param name="isQuiz">Whether a question takes the place of the clip.</param>
    /// <param name="caller">The name of what calls, which the compiler fills in.</param>
    public void ShowRewardedVideo(string placement, Action? watched = null, Action? closed = null, Dictionary<string, string>? customParams = null,
        bool isQuiz = false, [CallerMemberName] string caller = "")
    {
        if (AdsManager.Provider.IsRewardedVideoOpen) return;
        placement = GetRewardedPlacementOrDefault(placement, caller);
        TW.StatsController.CountV2("button", 1, placement);
        lastUsedRewardedCustomParams_ = new(customParams ?? [])
        {
            ["placementId"] = placement, ["sessionId"] = TW.StatsController.GetInstance()?.GetSessoinId() ?? "",
            ["guid"] = $"{Guid.NewGuid()}",
        };
        Count(placement);
        // Perhaps the end of the clip before hasn't been told yet.
        OnRewardedVideoAdClosed("", false);
        (OnVideoReward, OnVideoAdClosed, IsQuiz) = (watched, closed, isQuiz);
        AdsManager.Provider.ShowRewardedVideo(placement, lastUsedRewardedCustomParams_);
    }

    /// <param name="source">Who offers it, for statistics.</param>
    public void ShowLobbyFreeCoinsAd(string source)
    {
        if (IsVideoAvailable(RewardedPlacements.LOBBY_FREE_ADS))
            ShowRewardedVideo(RewardedPlacements.LOBBY_FREE_ADS, closed: () =>
            {
                if (WatchAdsPopup.OffersNext(RewardedPlacements.LOBBY_FREE_ADS))
                    ActionShowWatchAdsPopup.Create(RewardedPlacements.LOBBY_FREE_ADS).RunAction();
            });
        else TellVideoOver(source + "-OWAC", RewardedPlacements.LOBBY_FREE_ADS);
    }

    /// <summary>Tells the player that there is no clip. The last one may have been shown since it was offered, or none is loaded yet.</summary>
    /// <param name="source">Who has offered it, for statistics.</param>
    /// <param name="placement">Where it would have been shown.</param>
    internal static void TellVideoOver(string source, string placement)
    {
        TW.StatsController.CountV2("ads", 1, "ads_unavailable", source);
        ActionShowGenericPopup.Create("VIDEO_OVER", Instance.ReasonForNone(placement), primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    /// <summary>The token of the reason why there is no clip. Clips for free coins come back within the day.</summary>
    internal string ReasonForNone(string placement) =>
        GetAdsCountLeft(placement) == 0 && !IsFreeCoins(placement) ? "VIDEO_OVER_TEXT" : "NO_ADS";

    internal void OnRewardedVideoAvailabilityChanged(bool available)
    {
        if (available && UserController.GetCurrentUser() is { } user) TWLogger.LogAnalyticsEvent("rewarded_ad_available", "userid", user.Pid);
        TW.StatsController.CountV2("debug", 1, "ads_problem", "ads_available", $"{available}");
        foreach (var placement in OnAdsAvailable.Values.ToArray()) Log.Tell(placement, call => call(available));
    }

    /// <summary>Told that a clip has gone.</summary>
    /// <param name="placement">Where it was shown.</param>
    /// <param name="error">Whether there was none after all.</param>
    internal void OnRewardedVideoAdClosed(string placement, bool error)
    {
        TWLogger.Log($"OnRewardedVideoAdClosed, placement:{placement} error:{error}");
        (OnVideoAdClosed, var closed) = (null, OnVideoAdClosed);
        Log.Tell(closed);
        if (placement.Length > 0) OnRewardedVideoClosed.Tell(placement);
    }

    /// <summary>Told that the player has seen a clip to its end, and so has earned its reward.</summary>
    internal void OnRewardedVideoAdReward(string placement, string mediationName)
    {
        lastUsedRewardedCustomParams_["mediation"] = mediationName;
        Remember(lastUsedRewardedCustomParams_);
        TW.StatsController.CountV2("ads", 1, "grant", lastUsedRewardedCustomParams_.GetValueOrDefault("guid", ""), mediationName, "rewarded", placement);
    }

    internal static void LogRewardedAd()
    {
        if (UserController.GetCurrentUser() is { } user) TWLogger.LogAnalyticsEvent("rewarded_completed", "userid", user.Pid);
    }

    private static string GetRewardedPlacementOrDefault(string placementId, string caller)
    {
        if (placementId.Length > 0) return placementId;
        TW.StatsController.CountV2("debug", 1, "ads_empty_rewarded_placement", caller, "", "", RewardedPlacements.DEFAULT_PLACEMENT);
        return RewardedPlacements.DEFAULT_PLACEMENT;
    }

    private void Count(string placement)
    {
        if (IsFreeCoins(placement))
        {
            DuzuCache.FreeRewardedAdsShownCount = GetAdsShownCount(placement) + 1;
            if (DuzuCache.FreeRewardedAdsShownCount >= GetAdsMaxCount(placement)) DuzuCache.FreeRewardedAdsLastMaxTime = Clock.UtcNow;
            return;
        }
        var shown = GetAdsShownCount(placement);
        if (day_ != Utils.Today()) (adsShownCountMap_, day_) = ([], Utils.Today());
        adsShownCountMap_[placement] = shown + 1;
    }
}

public sealed class AdsFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        AdsController.Instance.OnUserGetResponse(answer.user.Part<AdsLogin>());
    }

    public override void OnSettled(UserGetResponse answer)
    {
        AdsManager.Provider.onUserLogin();
        TW.StatsController.CountV2("debug", 1, "banner_ads_enable", BannerAdsController.Instance.IsEnabledInGame() ? "enabled" : "disabled",
            ExperimentController.Variant(ExperimentNames.DUZU_BANNER_V1) == 2 ? "enabled" : "disabled");
        if (!answer.OfflineUser) Log.Watch(AdsController.Instance.ClaimEarned());
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => AdsController.Instance.OnReceiptGetResponse(receipt);
}
