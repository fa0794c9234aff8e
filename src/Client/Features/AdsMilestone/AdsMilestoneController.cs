/*
 * Keeps the player's place on a ladder of rewards for watched clips and collects what it brings.
 * Login data, pushed news and the answers to claims all end in updateUserData, which stores the
 * state, sets the deadline, renews the reminders and tells the views. Rewards come from Config,
 * which has a version number of its own and is fetched anew when the state is newer. A watched
 * clip doesn't raise the count here; that waits for the server. The feature class below links all
 * this to login, news and lobby, and another lets the ladder open by itself.
 */
namespace Duzu;

/// <summary>The ladder of rewards for watching clips. The server counts the clips, and tells how far the player has come.</summary>
public sealed class AdsMilestoneController : AbstractController<AdsMilestoneController>
{
    /// <summary>
    /// Seconds that the server's news gets after a clip before the user data is asked for.
    /// </summary>
    private const float UntilAsked = 3;

    /// <summary>
    /// Starts empty, so before the first answer there are no clips watched and the free reward
    /// counts as open. Views have to check isEligibleForFeature as well.
    /// </summary>
    private AdsMilestoneRewardInfoDto adsMilestoneInfoData = new();
    /// <summary>
    /// A moment in milliseconds on the clock, not a duration; setFeatureTimeRemaining adds the
    /// current time.
    /// </summary>
    private long featureTimeRemaining;

    /// <summary>
    /// Null until a login or a fetch has brought one. Until then Count is 0 and the player isn't
    /// eligible.
    /// </summary>
    public AdsMilestoneConfig? Config { get; private set; }
    /// <summary>Told when views have something new to show.</summary>
    public News updateText { get; } = new();

    public bool isEligibleForFeature => Config is { totalRewardCount: > 0 } && ExperimentController.Variant(ExperimentNames.DUZU_ADS_REWARD_LADDER) > 1;
    /// <summary>Whether the ladder of clips has a button in the lobby in place of a line among the gifts.</summary>
    public static bool isChildExpOn => ExperimentController.Variant(ExperimentNames.DUZU_ADS_REWARD_LADDER_V3) > 2;

    public int Count => Config?.totalRewardCount ?? 0;
    /// <summary>
    /// Capped at the length of the ladder: 23 clips on a ladder of 20 count as 20. HasChest
    /// compares for equality and relies on this.
    /// </summary>
    public int Watched => Math.Min(adsMilestoneInfoData.numberOfAdsWatched, Count);
    public bool HasFreeReward => !adsMilestoneInfoData.isFreeRewardCollected;
    /// <summary>
    /// Without the check for a positive count, a missing config would give 0 == 0 and offer a
    /// chest.
    /// </summary>
    public bool HasChest => Watched == Count && Count > 0 && !adsMilestoneInfoData.isChestRewardCollected;
    public bool AdsAvailable() => Watched < Count;
    /// <summary>Milliseconds until the ladder ends.</summary>
    public long TimeLeftForFreePlay() => Math.Max(0, Utils.GetTimeRemaining(featureTimeRemaining));

    public TokkaraPassReward? RewardOf(int number) => Read(Config?.getMilestoneReward(number));
    public TokkaraPassReward? FreeReward => Read(Config?.freeReward);
    /// <summary>
    /// Anything but a JSON object, a missing reward included, gives null. If the node holds several
    /// rewards, only the first is used.
    /// </summary>
    private static TokkaraPassReward? Read(JSONNode? reward) =>
        reward is { IsObject: true } ? TokkaraPassReward.DeserializeBulk(reward).FirstOrDefault() : null;

    /// <summary>
    /// The condition is that an eligible player's ladder has run out; checkAndUpdateConfig then has
    /// to move the deadline ahead, or it would stay true.
    /// </summary>
    protected override void Initialize() => _ = new Renewal(this, () => isEligibleForFeature && TimeLeftForFreePlay() <= 0, checkAndUpdateConfig);

    public void OnLogin(AdsMilestoneLogin told)
    {
        // An answer without a config keeps the one already here. It is stored before the state,
        // because the reminders set in updateUserData depend on Count.
        Config = told.adsMilestoneConfig ?? Config;
        if (told.adsMilestoneInfo != null) updateUserData(told.adsMilestoneInfo);
    }

    public void updateUserData(AdsMilestoneRewardInfoDto state)
    {
        // The order matters: the reminders are worked out from the new state and deadline, and the
        // views are told last, when everything fits together.
        adsMilestoneInfoData = state;
        setFeatureTimeRemaining(state.timeRemainingForNextFreeReward);
        addLocalNotification();
        updateText.Tell();
    }

    private void setFeatureTimeRemaining(long milliseconds) => featureTimeRemaining = Utils.MillisecondsNow() + milliseconds;

    /// <summary>Stores the number of clips that the server has counted. When the ladder's rewards have changed, they are fetched first.</summary>
    public async Task onAdsCallback(AdsMilestoneRewardInfoDto state)
    {
        // The state is dropped when there is no config, or when it belongs to a newer one that
        // can't be fetched; otherwise the new count would be shown on the old ladder. State
        // version 5 against config version 4 fetches first, equal versions don't.
        if (Config == null || (Config.configVersionNumber < state.configVersionNumber && !await FetchConfig())) return;
        TW.StatsController.CountV2("button", state.numberOfAdsWatched, "ads_reward", "ads_milestones", $"{Count}");
        updateUserData(state);
    }

    private async Task<bool> FetchConfig()
    {
        var answer = await Server.Learn<AdsMilestoneConfig>("/user/adsMilestone/getConfig", new { client_version = DuzuCache.ClientVersion });
        // A failed fetch leaves the old config in place, and the caller learns of it from the
        // result.
        if (answer.Success) Config = answer.Payload!;
        return answer.Success;
    }

    public async Task checkAndUpdateConfig()
    {
        // After a failure the deadline moves a minute ahead, which spaces out the attempts. After
        // a success a new ladder begins with an empty state: no clips, free reward and chest open
        // again. It lasts at least a minute, so that a duration of 0 doesn't renew it without
        // pause.
        if (!await FetchConfig()) setFeatureTimeRemaining(TIME_IN_MILLISECONDS.MINUTE);
        else updateUserData(new()
        {
            configVersionNumber = Config!.configVersionNumber,
            timeRemainingForNextFreeReward = Math.Max(TIME_IN_MILLISECONDS.MINUTE, Config.durationOfSeason),
        });
    }

    internal static bool isAdsMileStoneAdPlacementAvailable() =>
        AdsController.Instance.AdsMileStoneRewardPlacement is { Length: > 0 } placement && AdsController.IsRewardedVideoAvailable(placement);

    /// <summary>Shows the next clip, and what it brings.</summary>
    public void ShowAdsMileStoneAds(Button button, Frame from)
    {
        // The placement may be missing or have no clip ready; the player is then told so instead.
        if (isAdsMileStoneAdPlacementAvailable())
        {
            if (EarlyPayerIapController.Instance.LeadsToClips)
            {
                TW.StatsController.CountV2("button", 0, "epp_ads_ladder", "watch", $"{Watched}", EarlyPayerIapController.GetSourceInfo());
                TW.StatsController.CountV2("ads", 1, "epp_ads_ladder", "", $"{Watched}");
            }
            // Climb runs only as the reward callback, so a clip broken off claims nothing.
            // Log.Watch takes the task, as nobody awaits it here.
            AdsController.Instance.ShowRewardedVideo(AdsController.Instance.AdsMileStoneRewardPlacement,
                () => Log.Watch(Climb(button, from)));
        }
        else AdsController.TellVideoOver(nameof(AdsMilestonePopup), AdsController.Instance.AdsMileStoneRewardPlacement);
    }

    private async Task Climb(Button button, Frame from)
    {
        // Read before the claim, since the server's news may raise the count while the claim is
        // under way.
        var before = Watched;
        // Null means that nothing was collected, so no step is to be expected either.
        if (await AdsController.Instance.Collect(button, from, closes: false) == null) return;
        // The server tells of the step over a line that may just be down.
        Schedule(nameof(Climb), () =>
        {
            // If the count has risen from, say, 4 to 5 by now, the news has come. If it is still
            // 4, the user data is fetched to catch up.
            if (Watched == before) UserController.Instance.StartExtendedUserDataGet();
        }, UntilAsked);
    }

    public async Task SendPostCollectFreeRewardRequest(Button button, Frame from)
    {
        TW.StatsController.CountV2("button", FreeReward?.point ?? 0, "free_reward", "ads_milestones");
        if (await Claim.Take<AdsMilestoneRewardInfoDto>(button, "/user/adsMilestone/collectrewards", new { client_version = DuzuCache.ClientVersion }, from,
            closes: false) is not { } state)
            return;
        // The state is stored at once and the views told, even if the config turns out to be
        // older. Once a newer config has arrived, they are told again, as the rewards on the steps
        // may differ.
        updateUserData(state);
        if (Config!.configVersionNumber < state.configVersionNumber && await FetchConfig()) updateText.Tell();
        // Not every server's answer says what the player owns now.
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>Collects the chest at the top of the ladder.</summary>
    public async Task collectChestReward(Button button, Frame from)
    {
        if (await Claim.Take<AdsMileStoneRewardResponse>(button, "/user/adsMilestone/collectChest", new { client_version = DuzuCache.ClientVersion },
            from, closes: false) == null)
            return;
        // Marked here, since the answer isn't used as a new state. HasChest turns false, so the
        // reminders have to be worked out again before the views are told.
        adsMilestoneInfoData.isChestRewardCollected = true;
        addLocalNotification();
        updateText.Tell();
    }

    /// <summary>Schedules reminders for a player who has begun the ladder: when the next one comes, and before this one ends.</summary>
    private void addLocalNotification()
    {
        // Both are in seconds: three hours and half an hour before the end.
        const long Hours = 10_800, Minutes = 1800;
        static void Remind(string name, string token, long seconds) =>
            _TWSDK.NotificationHelper.QueueAdsMilestoneUnlockNotification(1000 * seconds, "ADS_MILESTONE_LN_TITLE" + token,
                "ADS_MILESTONE_LN_DESCRIPTION" + token, name);
        // Turned from milliseconds into seconds, the unit of the two constants; Remind multiplies
        // by 1000 again.
        var left = TimeLeftForFreePlay() / 1000;
        // Begun means at least one clip watched or the free reward collected. For others nothing
        // is queued.
        if (!isEligibleForFeature || (Watched == 0 && HasFreeReward)) return;
        Remind("ads_milestone_live", "", left);
        // Only while there is still something to gain, a clip or the chest. With 14,400 seconds
        // left the delay is 3600; with nothing to gain, 0 is passed.
        Remind("ads_milestone_hours_left", "_HOURS_LEFT", AdsAvailable() || HasChest ? left - Hours : 0);
        // Only for who is exactly one clip short of the top, such as 19 of 20.
        Remind("ads_milestone_final_left", "_FINAL_LEFT", Watched == Count - 1 ? left - Minutes : 0);
    }

    /// <summary>Whether enough days have passed to tell the player of the ladder again.</summary>
    internal bool CheckWhetherEligibleForShow(DateTime last) => (Clock.UtcNow - last).TotalDays >= (Config?.freeToolTipFrequency ?? 0);
    /// <summary>
    /// Counts full days of 24 hours since the last showing, not dates: with a frequency of 1, a
    /// hint shown at 18:00 may return at 18:00 the next day.
    /// </summary>
    private bool CheckLastFreeRewardCollectedtime() => CheckWhetherEligibleForShow(DuzuCache.LastFreeToolTipShownForAdsLadder);
    internal bool CanShowFreeToolTip() => HasFreeReward && Config is { canShowFreeToolTip: true } && CheckLastFreeRewardCollectedtime();

    public void onAdsMilestoneButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, isChildExpOn ? "lobby_ad" : "ads_milestones_btn");
        // Offline, the player gets the offline popup and the ladder stays closed. Init comes
        // before ShowPopup, so the popup knows how it was opened when it appears.
        if (Utils.CheckAndShowOfflinePopup() || PopupController.Instance.CreateAndGetPopup(POPUPS.ADS_MILESTONE_POPUP) is not { } popup) return;
        popup.GetComponent<AdsMilestonePopup>()!.Init(isLobbyButtonClicked: true);
        PopupController.Instance.ShowPopup(popup);
    }
}

/// <summary>
/// Links the ladder to the rest of the client: extended login data goes to OnLogin, pushed news to
/// onAdsCallback, and the lobby gets its entries.
/// </summary>
public sealed class AdsMilestoneFeature : Feature
{
    private static AdsMilestoneController Ladder => AdsMilestoneController.Instance;

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Ladder.OnLogin(answer.Part<AdsMilestoneLogin>());

    /// <summary>
    /// Builds the same entry for either place. Its values are functions, so eligibility, badge and
    /// time are current whenever asked. The badge adds the free reward and the chest, from 0 to 2.
    /// Showing the hint stores the time, which holds back the next one for the configured days.
    /// </summary>
    private static LobbyEntry Entry(LobbyPlace place, Func<bool> isHere) => new()
    {
        Name = "clip_ladder", Place = place, FeatureSprite = "Art/projector", TitleText = "ADS_MILESTONE_TITLE",
        IsThere = () => Ladder.isEligibleForFeature && isHere(),
        Badge = () => (Ladder.HasFreeReward ? 1 : 0) + (Ladder.HasChest ? 1 : 0),
        SecondsLeft = () => Ladder.TimeLeftForFreePlay() / 1000,
        News = () => Ladder.CanShowFreeToolTip()
            ? new($"clip_ladder_{Clock.UtcNow:yyyyMMdd}", "ADS_MILESTONE_FREE")
            {
                OnShowAction = () => DuzuCache.LastFreeToolTipShownForAdsLadder = Clock.UtcNow,
            }
            : null,
        OnCardClick = () => Ladder.onAdsMilestoneButtonClicked(),
    };

    /// <summary>
    /// News of other kinds is passed over by IsOfLadder. The two entries have opposite conditions,
    /// so the ladder never stands in both places at once.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new Hears<AdsMilestoneNews>(news => { if (news.IsOfLadder) Log.Watch(Ladder.onAdsCallback(news.param9)); }),
        Entry(LobbyPlace.RewardHub, () => !AdsMilestoneController.isChildExpOn),
        Entry(LobbyPlace.Top, () => AdsMilestoneController.isChildExpOn),
    ];
}

/// <summary>Shows the ladder by itself after a lost game, not every day.</summary>
public sealed class AdsMileStoneAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ADS_MILESTONE_POPUP;
    public int GetPriority() => 400;
    /// <summary>
    /// A final rank above 1 means the last match was finished but not won. The configured number of
    /// days is the same one that spaces out the free reward hint, measured here from its own stored
    /// time.
    /// </summary>
    public bool CanShow() => AdsMilestoneController.Instance is { isEligibleForFeature: true, Config.canShowPopup: true } ladder
        && Match.Last is { Initialized: true, FinalRank: > 1 } && ladder.CheckWhetherEligibleForShow(DuzuCache.LastAdsMileStoneAutoShowTime);
}

public static partial class ExperimentNames
{
    public const string DUZU_ADS_REWARD_LADDER = "duzu_ads_reward_ladder";
    public const string DUZU_ADS_REWARD_LADDER_V3 = "duzu_ads_reward_ladder_v3";
}

public static partial class POPUPS
{
    public static readonly int ADS_MILESTONE_POPUP = Add("Popups/Lobby/AdsMilestonePopup");
}

public static partial class DuzuCache
{
    /// <summary>
    /// Both times are stored per player, so accounts on one device don't hold back each other's
    /// popup or hint.
    /// </summary>
    public static DateTime LastAdsMileStoneAutoShowTime { get => lastAdsMileStoneAutoShowTime_.Value; set => lastAdsMileStoneAutoShowTime_.Value = value; }
    private static readonly CacheValue<DateTime> lastAdsMileStoneAutoShowTime_ = Moment(PerPlayer("tw:t:last_ads_milestone_auto_popup"));

    public static DateTime LastFreeToolTipShownForAdsLadder
    {
        get => lastFreeToolTipShownForAdsLadder_.Value;
        set => lastFreeToolTipShownForAdsLadder_.Value = value;
    }
    private static readonly CacheValue<DateTime> lastFreeToolTipShownForAdsLadder_ = Moment(PerPlayer("tw:t:last_free_tool_tip_shown_ads_milestone"));
}
