namespace Duzu;

/// <summary>Rewards for watching advertisements. No advertiser is connected: a clip of the house takes their place.</summary>
public sealed class AdsController : AbstractController<AdsController>
{
    public static class RewardedPlacements
    {
        public const string CASH_ON_ADS = "cash_on_ads";
        public const string CHEST_TIMER = "Chest_Timer_Reduction";
        public const string BONUS_ITEM = "bonus_items_chest";
        public const string AVATAR = "duzu_profile_ads";
        public const string LOBBY_FREE_ADS = "lobby_free_1000_coins";
        public const string VOICE_CHAT_REWARD = "voice_ads_reward";
        public const string DAILY_BONUS = "daily_bonus_double";
        public const string COLLECTION_EVENT_PROGRESS = "collection_event_progress";
        public const string REGAIN_COINS = "duzu_recover_coins";
        public const string LUCKY_SPINNER = "lucky_spinner";
    }

    private readonly Dictionary<string, AdPlacement> placements_ = [];

    /// <summary>A popup was shown on this visit: the summary after a game then stays away.</summary>
    public bool SummaryPopupShown { get; set; }

    public void OnLogin(Dictionary<string, AdPlacement> placements)
    {
        foreach (var (name, placement) in placements) Update(name, placement);
    }

    public void Update(string name, AdPlacement placement) => placements_[name] = placement;

    public AdPlacement GetPlacement(string name) => placements_.GetValueOrDefault(name) ?? new();
    public int GetAdsCountLeft(string name) => GetPlacement(name) is var place ? Math.Max(0, place.limit - place.shown) : 0;

    /// <param name="name">Where it is shown.</param>
    /// <param name="watched">What the player gets for it, when that isn't the placement's own reward.</param>
    public void ShowRewardedVideo(string name, Action? watched = null)
    {
        TW.StatsController.CountV2("button", 1, name);
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.HOUSE_AD_POPUP) is not { } popup) return;
        var clip = popup.GetComponent<HouseAdPopup>()!;
        (clip.Placement, clip.Watched) = (name, watched);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>The server has to know what the clip was for, and gives it.</summary>
    /// <param name="name">Where it is shown.</param>
    /// <param name="parameters">"bucketId".</param>
    /// <param name="rewarded">It was given.</param>
    public void ShowRewardedVideo(string name, Dictionary<string, string> parameters, Action rewarded) => ShowRewardedVideo(name, () => Log.Watch(Report(new() { placement = name, parameters = parameters }, rewarded)));

    private static async Task Report(WatchedAd watched, Action rewarded)
    {
        var answer = await Server.Call<AdPlacement>("/ads/reward", watched);
        if (answer.Success) rewarded();
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }
}

public static partial class LoginSteps
{
    public static readonly bool Ads = Login.Add(answer =>
    {
        AdsController.Instance.OnLogin(Records.Read<Dictionary<string, AdPlacement>>(answer.user.Node["ads"]));
        InventoryController.Instance.ShowClip = watched => AdsController.Instance.ShowRewardedVideo("duzu_collectable_ads", watched);
    });
}
