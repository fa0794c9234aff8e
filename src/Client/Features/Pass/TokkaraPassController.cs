using System.Globalization;

namespace Duzu;

/// <summary>The season pass: which season it is, how far the player has come in it, and what they own of it.</summary>
public sealed partial class TokkaraPassController : AbstractController<TokkaraPassController>, IEventMultiplierHandler
{
    private const int MostFlying = 10;
    private static readonly TimeSpan RemindsAfter = TimeSpan.FromDays(2);

    private TokkaraPassConfig? tokkaraPassConfig_;
    private bool isLoadingData_;
    private LobbyTurn? prize_;
    /// <summary>The rewards that earlier seasons have left. Not every answer tells them again.</summary>
    private List<TokkaraPassReward> left_ = [];
    /// <summary>Whether listeners have been told that the season has ended.</summary>
    private bool hasToldEnd_;

    public TokkaraPassData? TokkaraPassData { get; private set; }
    /// <summary>The rewards by the numbers under which the tiers name them.</summary>
    private Dictionary<int, TokkaraPassReward> rewards_ = [];
    /// <summary>The points that the player has last seen in the popup, which shows the way from there.</summary>
    public int oldProgressPoints { get; set; } = -1;

    /// <summary>Whether the server has told of the points since the last game, and whether those of the game before are still to be told.</summary>
    private bool isTold_ = true, isEarlierUntold_;
    /// <summary>The season points that the player had before the present game, or the last one.</summary>
    public int PointsBeforeGame { get; set; }
    /// <summary>The part of the season's points that only the game's table has told of so far.</summary>
    public int PointsAtTable { get; private set; }

    public News OnProgressPointsUpdate { get; } = new();
    public News OnTokkaraPassSeasonEnded { get; } = new();
    /// <summary>Told when the player has got a pass, wherever they have bought it.</summary>
    public News<TokkaraPassData> OnTokkaraPassActivated { get; } = new();

    public int GetTokkaraPassVariant() => ExperimentController.Variant(ExperimentNames.DUZU_TOKKARA_PASS);
    public bool IsFeatureEligible() => GetTokkaraPassVariant() > 1 && UserController.GetCurrentUser() != null;
    public bool HasSeasonEnded() => TokkaraPassData is not { } season || season.endTime <= Clock.UtcNow;
    /// <summary>Whether the next season is announced, and hasn't begun.</summary>
    public bool IsTokkaraPassInPromo() =>
        IsFeatureEligible() && TokkaraPassData is { state: TokkaraPassState.Promotion } season && season.startTime > Clock.UtcNow;
    public bool IsTokkaraPassRunning() => IsFeatureEligible() && TokkaraPassData is { state: TokkaraPassState.Started } && !HasSeasonEnded();
    public bool IsTokkaraPassUnlocked() => TokkaraPassData is { } season && UserController.GetCurrentUser()?.Level >= season.unlockLevel;
    /// <summary>Whether a season is running, and the player has the level for it.</summary>
    public bool IsOpen => IsTokkaraPassRunning() && IsTokkaraPassUnlocked();
    public bool IsTokkaraPassBought() => IsFeatureEligible() && TokkaraPassData is { isPaidUser: true };
    public bool IsDiamondPassBought() => IsFeatureEligible() && TokkaraPassData is { isDiamondUser: true };
    public bool IsLuckyDropActiveAndUnlocked() => TokkaraPassData is { luckyDrop.isUnlocked: true };
    public bool HasClaimedLastTierReward =>
        TokkaraPassData is { } season && season.Offered.Count == 0
            && Enum.GetValues<SEASONREWARDS>().Where(season.Owns).All(track => season.IsCollected(track, season.LastTier));
    /// <summary>How the player's name shines: "gold", "diamond", or not at all.</summary>
    public string NameInGoldEnabled => TokkaraPassData switch { { nameInDiamond: true } => "diamond", { nameInGold: true } => "gold", _ => "" };
    /// <summary>The picture of the season's ticket, golden for whoever has a pass.</summary>
    internal string TicketIcon => IsTokkaraPassBought() || IsDiamondPassBought() ? "Art/season-pass" : "Art/season-pass-silver";
    public bool IsDiamondFeatureActive() => IsFeatureEligible() && TokkaraPassData is { isDiamondFeatureActive: true };
    private TokkaraPassVariant? Variant => VariantOf(TokkaraPassData?.eventId ?? "");
    private TokkaraPassVariant? VariantOf(string season) =>
        tokkaraPassConfig_?.data.GetValueOrDefault(season)?.variants.GetValueOrDefault(GetTokkaraPassVariant().ToString(CultureInfo.InvariantCulture));
    public TokkaraPassRewardMeta GetFriendRewardInfo() => Variant?.friendRewardInfo ?? new();

    // What servers say that a pass is worth; null when they leave that to the tiers.
    public TokkaraPassRewardMeta? GetRewardMeta() => IsDiamondFeatureActive() ? Variant?.diamondRewardMeta?.DiamondGold : Variant?.rewardMeta;
    public TokkaraPassRewardMeta? GetDiamondRewardMeta() => Variant?.diamondRewardMeta?.DiamondReward;

    /// <summary>Stores the season, and how far the player is in it. A season that this game doesn't know yet comes with its configuration.</summary>
    public void SetTokkaraPassData(TokkaraPassData? season)
    {
        if (season is not { eventId.Length: > 0 }) return;
        if (season.config.Exists || tokkaraPassConfig_ == null)
            ConfigurationController.Instance.TakeConfiguration("TokkaraPassConfiguration", season.config, season.config["version"].Text,
                DuzuCache.TokkaraPassConfigVersion, document => tokkaraPassConfig_ = Records.Read<TokkaraPassConfig>(document));
        ProcessTokkaraPassData(season);
        if (season.state == TokkaraPassState.Started && season.tiers.Count == 0)
        {
            // The file with the seasons is gone, or is an older one.
            if (!isLoadingData_) Log.Watch(RefreshTokkaraPassData());
            return;
        }
        if (oldProgressPoints < 0 || TokkaraPassData?.eventId != season.eventId) oldProgressPoints = TokkaraPassData == null ? season.MilestoneProgress : 0;
        (PointsBeforeGame, PointsAtTable) = (season.PointsOfAll, 0);
        var isBought = false;
        if (TokkaraPassData is { } known && known.eventId == season.eventId)
        {
            isBought = season.isPaidUser && !known.isPaidUser || season.isDiamondUser && !known.isDiamondUser;
            // The answer may be older than the purchase.
            AddPasses(season, known);
        }
        (TokkaraPassData, DuzuCache.GoldPassEventId) = (season, season.eventId);
        NameInGoldController.Instance.Season = (season.eventId, season.startTime, season.endTime);
        NameInGoldController.Instance.HasDiamonds = IsDiamondFeatureActive();
        ColourName(season);
        if (UserController.GetCurrentUser() is { } user) user.FifthChestSlotUntil = season.fifthChestSlotUntil;
        if (!HasSeasonEnded()) hasToldEnd_ = false;
        rewards_ = season.rewards.Index().ToDictionary(reward => reward.Index + 1, reward => TokkaraPassReward.Read(reward.Item));
        foreach (var reward in rewards_.Values) reward.chestFeature = ConstantsDuzu.CHEST_FEATURE_ID_PASS;
        SetMilestoneProgress(season.MilestoneProgress);
        // Some bundles aren't sold while the season brings the same things.
        BundleController.Instance.InvalidateMergedBundleCaches();
        AddProducts(season);
        LoadAssetBundleAssets();
        RemindOfSeason(season);
        if (TokkaraPassReward.DeserializeBulk(season.uncollectedRewards?.rewards ?? JSONNode.None) is { Count: > 0 } left) left_ = left;
        (prize_ ??= new(() => left_.Count > 0, ShowUncollctedRewardPopUp) { Weight = LobbyWeight.Bought }).Offer();
        ActionFlyTokkaraPassGlowAnimation.ShowName();
        OnProgressPointsUpdate.Tell();
        if (isBought) OnTokkaraPassActivated.Tell(season);
        foreach (var early in uncounted_) LogPackageId(early);
        uncounted_.Clear();
        LogPackageId($"PCD_{season.eventId}_{GetTokkaraPassVariant()}");
    }

    private static void ColourName(TokkaraPassData season) =>
        NameInGoldController.Instance.Own = season.isDiamondUser ? NameLooks.Diamond : season.isPaidUser ? NameLooks.Gold : "";

    /// <summary>Offers the rewards that earlier seasons have left, until they are collected.</summary>
    private void ShowUncollctedRewardPopUp() =>
        ActionShowUncollectedRewardPopup.Create(left_,
            new()
            {
                titleToken = "SEASON_LEFT_FOR_YOU", descriptionToken = "UNCLAIMED_COLLECT_TOKEN",
                GratificationUIType = GratificationUIType.SEASON, showTPIcon = true,
            },
            GrantTokkaraPassUncollectdReward).RunAction();

    private async Task GrantTokkaraPassUncollectdReward(Button button)
    {
        if (await Claim.Take<TokkaraPassWithRewardGrant>(button, RewardCollect,
            new CollectPassReward { type = TokkaraPassRewardType.UNCOLLECTED }, more: new() { IsLeft = true, Gone = () => left_ = [] }) is not { } answer)
            return;
        left_ = [];
        SetTokkaraPassData(answer.tokkaraPassData);
        LogPackageId("onUncollectedReward");
    }

    /// <summary>Plans the reminder for when the next season begins.</summary>
    private void RemindOfSeason(TokkaraPassData season)
    {
        if (season.endTime <= Clock.UtcNow) return;
        var next = FindNext();
        _TWSDK.NotificationHelper.QueueTokkaraPassStartNotification(
            next == null ? 0 : (long)(Utils.ConvertMsTimestampToDate(next.Value.Value.start_time) - Clock.UtcNow).TotalMilliseconds,
            NameOf(ThemeOf(VariantOf(next?.Key ?? ""))), "tokkara_pass");
    }

    /// <summary>Plans the reminder after two days without a game, as long as there is something to play for.</summary>
    private void RemindOfProgress(TokkaraPassData season) =>
        _TWSDK.NotificationHelper.QueueTokkaraPassProgressNotification(
            season.endTime - Clock.UtcNow > RemindsAfter ? (long)RemindsAfter.TotalMilliseconds : 0, GetNotifText());

    private string GetNotifText() => IsDiamondFeatureActive() ? "SP_PLAY_TODAY_TP" : "PLAY_TODAY_TP";

    /// <summary>Adds to the player's data what the configuration says of the season: servers mostly tell only how far the player is.</summary>
    private void ProcessTokkaraPassData(TokkaraPassData season)
    {
        if (VariantOf(season.eventId) is not { } variant) return;
        var known = tokkaraPassConfig_!.data[season.eventId];
        // Times that came with the player's data go by the server's clock, and stay.
        static DateTime At(long time) => Utils.ConvertMsTimestampToDate(time);
        if (season.endTime == default) (season.startTime, season.endTime) = (At(known.start_time), At(known.end_time));
        (season.rewards, season.unlockLevel, season.ShowInfoButton) = (known.rewards, known.unlockLevel, known.ShowInfoButton);
        (season.tiers, season.tasks, season.dayProgressLimit, season.milestones) = (variant.tiers, variant.tasks, variant.dayProgressLimit, variant.milestone);
        (season.theme, season.diamondTheme, season.tokkaraPassPriceInfo, season.diamondPassPriceInfo) =
            (variant.theme, variant.diamondTheme, variant.PriceInfo, variant.DPriceInfo);
        if (season.luckyDrop != null) season.luckyDrop.config = variant.luckyDropConfig;
    }

    public async Task RefreshTokkaraPassData()
    {
        isLoadingData_ = true;
        try
        {
            if (await Server.Learn<TokkaraPassWithReceipt>("/user/tokkarapass/data") is not { Success: true, Payload: { } answer }) return;
            SetTokkaraPassData(answer.tokkaraPassData);
            LogPackageId("onRefreshData");
            UserController.GetCurrentUser()?.UpdateChestQueueData(answer.chesQueueData);
        }
        finally { isLoadingData_ = false; }
    }

    /// <summary>Marks a pass as the player's. What they have collected stays as it is, as the answer may be an old one that was given again.</summary>
    public void OnActivated(TokkaraPassData bought)
    {
        if (TokkaraPassData is not { } season || season.eventId != bought.eventId) return;
        ActionController.Instance.RunActionOnCondition(ActionFlyTokkaraPassGlowAnimation.Create(), LobbyAction.IsLobbyFree);
        AddPasses(season, bought);
        ColourName(season);
        LogPackageId("onActivateCB");
        OnProgressPointsUpdate.Tell();
        OnTokkaraPassActivated.Tell(season);
        StoreController.Instance.Tell();
    }

    private static void AddPasses(TokkaraPassData season, TokkaraPassData owned)
    {
        season.isPaidUser |= owned.isPaidUser;
        season.isDiamondUser |= owned.isDiamondUser;
        season.nameInGold |= owned.nameInGold;
        season.nameInDiamond |= owned.nameInDiamond;
    }

    protected override void Initialize()
    {
        TW.StatsController.CountV2("debug", 1, "gp_disc", "cntr_init");
        Schedule(CheckForSeasonEnd, 1, 1);
        _ = new Renewal(this, () => IsNextDue, handleScheduledCallForLobby);
        Follow(GameController.Instance.GameStartMissed, _ => OnGameStarted());
        EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.GOLDPASS, this);
    }

    public bool CheckEventIsActive(int ruleType, int gameType) => IsTokkaraPassRunning() && IsTokkaraPassUnlocked();

    public override void Reset()
    {
        TW.StatsController.CountV2("debug", 1, "gp_disc", "cntr_rst");
        base.Reset();
    }

    /// <summary>False: no booster multiplies the season's points.</summary>
    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = 1;
        return false;
    }

    /// <summary>Tells listeners, once, that the season has ended, wherever in the game the player is.</summary>
    private void CheckForSeasonEnd()
    {
        if (TokkaraPassData != null && HasSeasonEnded() && !hasToldEnd_) OnSeasonEnded();
    }

    /// <summary>Whether the lobby has to ask for the next season: the last one has ended, or the start of the announced one has come.</summary>
    private bool IsNextDue =>
        !isLoadingData_ && SceneController.Instance.IsInLobby() && TokkaraPassData is { } season
            && (HasSeasonEnded() || season.state == TokkaraPassState.Promotion && season.startTime <= Clock.UtcNow);

    private void OnSeasonEnded()
    {
        hasToldEnd_ = true;
        OnTokkaraPassSeasonEnded.Tell();
    }

    private async Task handleScheduledCallForLobby()
    {
        await RefreshTokkaraPassData();
        StoreController.Instance.Tell();
    }

    /// <summary>Sets the season's points, and with them the tier that they reach.</summary>
    private void SetMilestoneProgress(int milestoneProgress)
    {
        if (TokkaraPassData is not { } season) return;
        season.MilestoneProgress = milestoneProgress;
        season.CurrentMilestone = season.StepAt(milestoneProgress).Tier;
        // Behind the last tier points go on, where there is a diamond track.
        if (season is { isDiamondFeatureActive: true, luckyDrop: { } drop, tiers.Count: > 0 } && season.CurrentMilestone == season.LastTier)
            drop.isUnlocked = true;
        RemindOfProgress(season);
    }

    internal void OnGameStarted()
    {
        (PointsBeforeGame, PointsAtTable) = (TokkaraPassData?.PointsOfAll ?? 0, 0);
        // The server tells nothing of an offline game.
        (isEarlierUntold_, isTold_) = (!isTold_, isTold_ && Match.Current is { IsOfflineGame: true });
    }

    /// <summary>Adds what a move at the table has earned. Not every server says after the game what has come of it.</summary>
    internal void AddTokkaraPassProg(int points)
    {
        if (points <= 0 || !IsOpen) return;
        var season = TokkaraPassData!;
        SetDayProgress(Math.Min(season.dayProgress + points, season.dayProgressLimit));
        var counted = Math.Clamp(season.TotalProgressPoints - season.MilestoneProgress, 0, points);
        PointsAtTable += counted;
        SetMilestoneProgress(season.MilestoneProgress + counted);
        ActionController.Instance.RunActionInNextFrame(ActionShowPassTrail.Create(points));
    }

    /// <summary>Updates the season's progress. A server that names no season means the present one.</summary>
    internal void OnTaskProgress(TokkaraPassProgression progress)
    {
        if (TokkaraPassData is not { state: TokkaraPassState.Started } season || progress.season.Length > 0 && season.eventId != progress.season) return;
        var (before, known) = (season.PointsOfAll - PointsAtTable, season.MilestoneProgress - PointsAtTable);
        SetDayProgress(progress.dayProgress ?? season.dayProgress);
        if (known <= progress.milestone)
        {
            PointsAtTable = 0;
            SetMilestoneProgress(progress.milestone);
        }
        UpdateLuckyDropMilestoneProgressData(progress.luckyDropMilestone, progress.luckyDropsLeft);
        if (GameController.NullableInstance?.Game is not { IsGameOver: false } game || game.HasPlayerWon(game.MyIndex)) isTold_ = true;
        else if (isEarlierUntold_) (PointsBeforeGame, isEarlierUntold_, isTold_) = (season.PointsOfAll - PointsAtTable, false, game.IsOfflineGame);
        if (season.PointsOfAll - before is > 0 and var points)
            ActionInitiateFlyIconToTarget.Create(new("season_pass", "Art/season-pass", Math.Min(points, MostFlying))).RunAction();
        OnProgressPointsUpdate.Tell();
    }

    private void SetDayProgress(int dayProgress) => TokkaraPassData!.dayProgress = dayProgress;

    /// <summary>Updates how far the player is with the lucky drop, behind the last tier.</summary>
    /// <param name="milestone">The points; below 0 when there is no news.</param>
    /// <param name="left">How many drops are still to come; null when nobody says.</param>
    private void UpdateLuckyDropMilestoneProgressData(int milestone, int? left)
    {
        if (TokkaraPassData!.luckyDrop is { } drop && milestone >= 0 && milestone <= drop.config.MaxProgressPoints)
            (drop.progressPoints, drop.left) = (milestone, left ?? drop.left);
    }
}
