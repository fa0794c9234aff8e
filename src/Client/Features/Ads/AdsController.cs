using System.Globalization;
using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>What a clip brings at one place.</summary>
/// <param name="PlacementId">The place.</param>
/// <param name="RewardType">"coins", "cash" or "minutes"; empty where the feature there knows.</param>
/// <param name="RewardAmount">Of that.</param>
public readonly record struct AdsInfo(string PlacementId, string RewardType = "", long RewardAmount = 0)
{
    public const string Minutes = "minutes";
}

/// <summary>Clips for rewards. No advertiser is connected: a clip of the house takes their place.</summary>
public sealed partial class AdsController : AbstractController<AdsController>
{
    /// <summary>Where a claim of what a clip brings goes to.</summary>
    internal const string Reward = "/payment/ClientOfferWallReward";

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
    /// <summary>The day on which those were shown.</summary>
    private long day_;
    /// <summary>Of the last clip.</summary>
    internal WatchedClip Report { get; private set; } = new();

    /// <summary>A popup was shown on this visit: the summary after a game then stays away.</summary>
    public bool SummaryPopupShown { get => PopupController.Instance.SummaryPopupShown; set => PopupController.Instance.SummaryPopupShown = value; }

    public void OnUserGetResponse(AdsLogin told)
    {
        (told_, adsShownCountMap_, day_) = (told, told.adsShownCount, Utils.Today());
        (DuzuCache.blockRewarded, DuzuCache.blockInterstitial, DuzuCache.blockBannerAds) = (told.blockRewarded, told.blockInterstitial, told.blockBanner);
        SetMaxAdsShowCountLimit(told.maxAdsShowLimit);
        if (FreeCoins is not { cool_time: > 0 }) DuzuCache.FreeRewardedAdsShownCount = 0;
    }

    public void OnReceiptGetResponse(ReceiptGetResponse data)
    {
        if (data.Node["maxAdsShowLimit"] is { IsObject: true } limits) SetMaxAdsShowCountLimit(Records.Read<Dictionary<string, int>>(limits));
    }

    private void SetMaxAdsShowCountLimit(Dictionary<string, int>? maxCounts) => maxAdsShowCountMap_ = maxCounts ?? maxAdsShowCountMap_;

    private RewardedVideoData RewardedVideoConfig => told_.offerwallData;
    private RewardedAdsConfig? FreeCoins => RewardedVideoConfig.rwdAdsConfig;

    /// <summary>All places for free coins share one count.</summary>
    private bool IsFreeCoins(string placement) => placement == RewardedPlacements.LOBBY_FREE_ADS || (placement.Length > 0 && placement == FreeCoinRewardedVideoAdsPlacement);
    private string FreeCoinRewardedVideoAdsPlacement => RewardedVideoConfig.placementName;
    private int MaxAdsShownCount => FreeCoins?.viewCount ?? RewardedVideoConfig.viewCount;

    public string AdsMileStoneRewardPlacement => RewardedVideoConfig.AdsMileStonePlacement;

    /// <summary>Seconds after which whoever is offered a clip for cash can close that; 0 for at once.</summary>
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
        if (FreeCoins is { cool_time: > 0 and var pause } && DuzuCache.FreeRewardedAdsShownCount >= GetAdsMaxCount(placement) && Clock.UtcNow >= DuzuCache.FreeRewardedAdsLastMaxTime.AddSeconds(pause))
            DuzuCache.FreeRewardedAdsShownCount = 0;
        return DuzuCache.FreeRewardedAdsShownCount;
    }

    public int GetAdsMaxCount(string placement) =>
        IsFreeCoins(placement) ? MaxAdsShownCount : maxAdsShowCountMap_.GetValueOrDefault(placement, 1);

    /// <summary>-1 where there is no limit.</summary>
    public int GetAdsCountLeft(string placement) =>
        IsFreeCoins(placement) || maxAdsShowCountMap_.ContainsKey(placement) ? Math.Max(0, GetAdsMaxCount(placement) - GetAdsShownCount(placement)) : -1;

    /// <summary>However many there were today.</summary>
    internal static bool IsRewardedVideoAvailable() => !DuzuCache.blockRewarded;
    public bool IsVideoAvailable(string placement) => IsRewardedVideoAvailable() && GetAdsCountLeft(placement) != 0;

    /// <param name="placement">Where it is shown.</param>
    /// <param name="watched">What the player gets for it, when that isn't the placement's own reward.</param>
    /// <param name="closed">However it ends; last of all.</param>
    /// <param name="customParams">What the server has to know of it.</param>
    /// <param name="isQuiz">A question takes the place of the clip.</param>
    /// <param name="caller">Known by itself.</param>
    public void ShowRewardedVideo(string placement, Action? watched = null, Action? closed = null, Dictionary<string, string>? customParams = null, bool isQuiz = false, [CallerMemberName] string caller = "")
    {
        placement = GetRewardedPlacementOrDefault(placement, caller);
        TW.StatsController.CountV2("button", 1, placement);
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.HOUSE_AD_POPUP) is not { } popup) return;
        Count(placement);
        Remember(placement, customParams ?? []);
        MaxAdsController.Instance.OnShowRequested(placement, isInterstitial: false);
        var clip = popup.GetComponent<HouseAdPopup>()!;
        (clip.currentPlacement, clip.OnVideoReward, clip.OnVideoAdClosed, clip.IsQuiz) = (placement, watched, closed, isQuiz);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <param name="source">Who offers it, for statistics.</param>
    public void ShowLobbyFreeCoinsAd(string source)
    {
        if (IsVideoAvailable(RewardedPlacements.LOBBY_FREE_ADS)) ShowRewardedVideo(RewardedPlacements.LOBBY_FREE_ADS);
        else TellVideoOver(source);
    }

    /// <summary>The last one may have been shown since it was offered.</summary>
    internal static void TellVideoOver(string source)
    {
        TW.StatsController.CountV2("ads", 1, "ads_unavailable", source + "-OWAC");
        ActionShowGenericPopup.Create("VIDEO_OVER", "VIDEO_OVER_TEXT", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    /// <summary>The player has seen it to its end.</summary>
    internal void OnRewardedVideoAdReward(string placement, string mediationName) => TW.StatsController.CountV2("ads", 1, "grant", Report.rewardSessionId, mediationName, "rewarded", placement);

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

    private void Remember(string placement, Dictionary<string, string> customParams)
    {
        var about = new Dictionary<string, string>(customParams) { ["placementId"] = placement, ["sessionId"] = TW.StatsController.GetInstance()?.GetSessoinId() ?? "", ["guid"] = $"{Guid.NewGuid()}", ["mediation"] = MaxAdsController.MediationName };
        Report = UserController.GetCurrentUser() is { } user ? WatchedClip.Of(user.Pid, user.AccessToken, DuzuCache.ClientVersion.ToString(CultureInfo.InvariantCulture), Utils.SecondsNow(), about) : new();
    }

    /// <summary>The server has to know what the clip was for, and gives it.</summary>
    /// <param name="placement">Where it is shown.</param>
    /// <param name="customParams">"bucketId".</param>
    /// <param name="rewarded">It was given.</param>
    public void ShowRewardedVideo(string placement, Dictionary<string, string> customParams, Action rewarded) => ShowRewardedVideo(placement, () => Log.Watch(Ask(rewarded)), customParams: customParams);

    private async Task Ask(Action rewarded)
    {
        var answer = await Server.Call<DummyPayload>(Reward, Report);
        if (answer.Success) rewarded();
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }

    /// <summary>Asks for what the last clip brings.</summary>
    public Task<DummyPayload?> Collect(Button button, Frame? from = null, bool closes = true) => Claim.Take<DummyPayload>(button, Reward, Report, from, closes);
}

public sealed class AdsFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        AdsController.Instance.OnUserGetResponse(answer.user.Part<AdsLogin>());
    }

    public override void OnSettled(UserGetResponse answer) => MaxAdsController.Instance.onUserLogin();
    public override void OnReceipt(ReceiptGetResponse receipt) => AdsController.Instance.OnReceiptGetResponse(receipt);
}
