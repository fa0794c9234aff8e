using System.Globalization;
using TW;

namespace Duzu;

/// <summary>The season pass: which season it is, how far the player has come in it, and what they own of it.</summary>
public sealed partial class TokkaraPassController : AbstractController<TokkaraPassController>
{
    private const string ConfigName = "TokkaraPassConfiguration";

    /// <summary>Seconds between two looks at the calendar.</summary>
    private const float Beat = 5;
    private static readonly TimeSpan RemindsAfter = TimeSpan.FromDays(2);

    private TokkaraPassConfig? tokkaraPassConfig_;
    private bool isAsking_, isOfferingLeft_;

    public TokkaraPassData? TokkaraPassData { get; private set; }
    /// <summary>What the season's whole track takes.</summary>
    public int TotalProgressPoints { get; private set; }
    /// <summary>The points that the player has last seen in the popup; the way from there is shown.</summary>
    public int OldProgressPoints { get; set; } = -1;

    /// <summary>Those that the player knows of from the last game.</summary>
    public int PointsBeforeGame { get; set; }

    public event Action? OnProgressPointsUpdate;
    public event Action? OnTokkaraPassSeasonEnded;

    public int GetTokkaraPassVariant() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_TOKKARA_PASS);
    public bool IsFeatureEligible() => GetTokkaraPassVariant() > 1 && UserController.GetCurrentUser() != null;
    public bool IsTokkaraPassRunning() => IsFeatureEligible() && TokkaraPassData is { state: TokkaraPassState.Started } season && season.endTime > Clock.UtcNow;
    public bool IsTokkaraPassUnlocked() => TokkaraPassData is { } season && UserController.GetCurrentUser()?.Level >= season.unlockLevel;

    /// <summary>What the server says of the season and the player's way through it. A season that this game doesn't know yet comes with it.</summary>
    public void SetTokkaraPassData(JSONNode node)
    {
        var season = new TokkaraPassData();
        season.Deserialize(node);
        if (season.eventId.Length == 0) return;
        if (node["config"] is { Exists: true } configuration)
        {
            tokkaraPassConfig_ = new(configuration);
            ConfigurationController.Instance.SaveConfigurationFile(DuzuCache.TokkaraPassConfigVersion, configuration["version"].Text, configuration, ConfigName,
                version => DuzuCache.TokkaraPassConfigVersion = version);
        }
        else if (tokkaraPassConfig_ == null) ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, DuzuCache.TokkaraPassConfigVersion, kept => tokkaraPassConfig_ = new(kept));
        if (!Complete(season))
        {
            // The file with the seasons is gone, or is an older one.
            if (!node["config"].Exists) Log.Watch(RefreshTokkaraPassData(""));
            return;
        }
        if (OldProgressPoints < 0 || TokkaraPassData?.eventId != season.eventId) OldProgressPoints = TokkaraPassData == null ? season.MilestoneProgress : 0;
        PointsBeforeGame = season.MilestoneProgress;
        TokkaraPassData = season;
        SetMilestoneProgress(season.MilestoneProgress);
        AddProducts(season.diamondPassPriceInfo);
        LoadAssetBundleAssets();
        RemindOfSeason(season);
        ShowUncollectedRewards(season.uncollectedRewards);
        ActionFlyTokkaraPassGlowAnimation.ShowName();
        Log.Tell(OnProgressPointsUpdate);
    }

    /// <summary>What earlier seasons have left is offered once a visit, until it's collected.</summary>
    private void ShowUncollectedRewards(List<TokkaraPassReward> left)
    {
        if (left.Count == 0 || isOfferingLeft_) return;
        isOfferingLeft_ = true;
        ActionController.Instance.RunActionOnCondition(
            ActionShowUncollectedRewardPopup.Create(left, new() { titleToken = "SEASON_LEFT_FOR_YOU", descriptionToken = "UNCLAIMED_COLLECT_TOKEN", GratificationUIType = GratificationUIType.SEASON }, async button =>
            {
                if (await Claim.Take<PassAnswer>(button, "/user/tokkarapass/rewardCollect", new CollectPass { type = TokkaraPassRewardType.UNCOLLECTED }) is not { } answer) return;
                isOfferingLeft_ = false;
                SetTokkaraPassData(answer.tokkaraPassData);
            }), LobbyAction.IsLobbyFree);
    }

    /// <summary>When the next one begins, and after two days without a game as long as there is something to play for.</summary>
    private static void RemindOfSeason(TokkaraPassData season)
    {
        static void Remind(string name, string text, TimeSpan after) => _TWSDK.NotificationHelper.Remind(name, "SEASON_PASS", text, (long)after.TotalMilliseconds, "season_pass");

        var left = season.endTime - Clock.UtcNow;
        if (left <= TimeSpan.Zero) return;
        Remind("tokkara_pass", "NEW_SEASON_TEXT", left);
        Remind("tokkara_pass_progress", "PLAY_TODAY_TP", left > RemindsAfter ? RemindsAfter : TimeSpan.Zero);
    }

    /// <summary>The player's data only say where they stand; the season itself is in the configuration. False when it isn't.</summary>
    private bool Complete(TokkaraPassData season)
    {
        if (tokkaraPassConfig_?.data.GetValueOrDefault(season.eventId) is not { } known || known.variants.GetValueOrDefault(GetTokkaraPassVariant().ToString(CultureInfo.InvariantCulture)) is not { } variant) return false;
        (season.Rewards, season.unlockLevel) = (known.Rewards, known.unlockLevel);
        (season.tiers, season.tasks, season.dayProgressLimit, season.milestones) = (variant.tiers, variant.tasks, variant.dayProgressLimit, variant.milestone);
        (season.theme, season.diamondPassPriceInfo) = (variant.theme, variant.DPriceInfo);
        if (season.luckyDrop != null) season.luckyDrop.config = variant.luckyDropConfig;
        TotalProgressPoints = season.tiers.Sum(tier => tier?.tasksPointsRequired ?? 0);
        return true;
    }

    /// <summary>For the till.</summary>
    private static void AddProducts(DiamondPassPriceInfo prices) => PaymentController.Instance.AddNewProduct(new()
    {
        packs = [.. from pass in new[] { (prices.goldInfo, "PASS_GOLD_NAME"), (prices.diamondInfo, "PASS_DIAMOND_NAME"), (prices.diamondWithGoldPurchasedInfo, "PASS_DIAMOND_NAME") }
                    from price in pass.Item1.discounts.Values.Append(pass.Item1)
                    where price.amount.Length > 0
                    select new ConfigItem { pkg_id = price.pkgId, price = [price.amount[^1]], image = "Art/season-pass", description_text = LanguageManager.Instance.GetText(pass.Item2) }],
    });

    public Task RefreshTokkaraPassData() => RefreshTokkaraPassData(DuzuCache.TokkaraPassConfigVersion);

    private async Task RefreshTokkaraPassData(string known)
    {
        if (await Server.Call<PassAnswer>("/user/tokkarapass/data", new AskForPass { tokkarapass_version = known }) is { Success: true } answer) SetTokkaraPassData(answer.Payload!.tokkaraPassData);
    }

    /// <summary>A pass is the player's. The answer may be an old one that was given again: what was collected since then doesn't change.</summary>
    public void OnActivated(JSONNode node)
    {
        if (TokkaraPassData is not { } season || season.eventId != node["EID"].Text) return;
        ActionController.Instance.RunActionOnCondition(ActionFlyTokkaraPassGlowAnimation.Create(), LobbyAction.IsLobbyFree);
        season.isPaidUser |= node["IPU"].Bool;
        season.isDiamondUser |= node["IDU"].Bool;
        Log.Tell(OnProgressPointsUpdate);
        StoreController.Instance.Tell();
    }

    protected override void Initialize() => Schedule(CheckForSeasonEnd, 1, Beat);

    /// <summary>The next season begins.</summary>
    private void CheckForSeasonEnd()
    {
        if (!isAsking_ && TokkaraPassData is { } season && season.endTime <= Clock.UtcNow && SceneController.Instance.IsInLobby()) Log.Watch(BeginNext());
    }

    private async Task BeginNext()
    {
        isAsking_ = true;
        try
        {
            Log.Tell(OnTokkaraPassSeasonEnded);
            await RefreshTokkaraPassData();
            StoreController.Instance.Tell();
        }
        finally { isAsking_ = false; }
    }

    /// <summary>The season's points, and with them the tier that they reach.</summary>
    private void SetMilestoneProgress(int milestoneProgress)
    {
        if (TokkaraPassData is not { } season) return;
        season.MilestoneProgress = milestoneProgress;
        season.CurrentMilestone = season.StepAt(milestoneProgress).Tier;
    }

    /// <summary>What a move at the table has earned; it counts when the game ends.</summary>
    internal void OnTableProgress(int points)
    {
        if (points <= 0 || !IsTokkaraPassRunning() || !IsTokkaraPassUnlocked()) return;
        TokkaraPassData!.dayProgress = Math.Min(TokkaraPassData.dayProgress + points, TokkaraPassData.dayProgressLimit);
        ActionController.Instance.RunActionInNextFrame(ActionShowPassTrail.Create(points));
    }

    /// <summary>Points first fill the track; the lucky drop gets those that come after.</summary>
    internal void OnTaskProgress(TokkaraPassProgression progress)
    {
        if (TokkaraPassData is not { } season || season.eventId != progress.season) return;
        if (season.MilestoneProgress < progress.milestone)
        {
            ActionController.Instance.RunActionOnCondition(ActionInitiateFlyIconToTarget.Create("season_pass", "Art/season-pass"), LobbyAction.IsLobbyFree);
            SetMilestoneProgress(progress.milestone);
        }
        season.dayProgress = progress.dayProgress;
        if (season.luckyDrop is { } drop && progress.luckyDropMilestone >= 0 )
        {
            drop.isUnlocked |= season.MilestoneProgress >= TotalProgressPoints;
            (drop.progressPoints, drop.left) = (progress.luckyDropMilestone, progress.luckyDropsLeft);
        }
        Log.Tell(OnProgressPointsUpdate);
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForPass = ExtendedParams.Add(form => form["tokkarapass_version"] = DuzuCache.TokkaraPassConfigVersion);
    public static readonly bool Pass = Extended.Add(answer => TokkaraPassController.Instance.SetTokkaraPassData(answer.dataNode["tokkaraPassData"]));
}

public static partial class RewardSteps
{
    /// <summary>The player has bought it.</summary>
    public static readonly bool Pass = Granted.Add(rewards =>
    {
        if (rewards.tokkaraPassData.Exists) TokkaraPassController.Instance.OnActivated(rewards.tokkaraPassData);
        if (rewards.seasonPoints > 0) Log.Watch(TokkaraPassController.Instance.RefreshTokkaraPassData());
    });
}
