/*
 * Joins the season pass to the lobby, the table, the login and the end of a game. Rows declares
 * the entries and handlers, whose lambdas ask TokkaraPassController anew at each call, so they
 * follow a season that changes. The season's data comes with the extended login and goes to that
 * controller, as do later progress and granted passes. After a game, Show compares the points from
 * before it with the new total. The class keeps no state of its own.
 */
using System.Collections;

namespace Duzu;

public sealed class PassFeature : Feature
{
    private const string Picture = "Art/season-pass", Title = "SEASON_PASS";

    private static TokkaraPassController Pass => TokkaraPassController.Instance;
    /// <summary>
    /// The mark silences only the compiler: without season data this is still null, and reading a
    /// member of it throws.
    /// </summary>
    private static TokkaraPassData Season => Pass.TokkaraPassData!;

    /// <summary>
    /// On the lobby card, a step that needs points shows them against that need and names the tier
    /// after it: tier 3 with 20 of 50 points gives 20, 50 and Next 4. When nothing more is needed,
    /// the maximum is -1 and Next stays at the last tier. The sale mark is 0 for an owner of either
    /// pass.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new AtTable<TaskProgressNotificationPacket>(news =>
        {
            // Progress counts only if its pid is the current user's; a packet without progress
            // adds 0.
            if (news.pid == UserController.GetCurrentUser()?.Pid) Pass.AddTokkaraPassProg(news.tokkaraPassProgress ?? 0);
        }),
        // Season points that come between two games don't belong to the next one.
        new AtTable<BootCollectPacket>(_ => Pass.OnGameStarted()),
        new LobbyEntry
        {
            Name = "season_pass", Place = LobbyPlace.Season, View = "Widgets/TokkaraPassLobbyButton", FeatureSprite = Picture, TitleText = Title,
            Title = () => Pass.SeasonTitle, IsThere = () => Pass.IsOpen, Badge = () => Pass.ReadyCount, Feature = DuzuFeature.TOKKARA_PASS,
            SecondsLeft = () => (long)(Season.endTime - Clock.UtcNow).TotalSeconds,
            Sale = () => Season.isPaidUser || Season.isDiamondUser ? 0 : Season.OfferPercent, OnCardClick = onEventButtonClicked,
            GetCardProgress = () => Season.StepAt(Season.MilestoneProgress) is var (tier, points, needed) && needed > 0
                ? new(points, needed) { Next = tier + 1 }
                : new(points, -1) { Next = Season.LastTier },
        },
        new EventHubUI
        {
            Name = "season_pass_promo", Place = LobbyPlace.Season, FeatureSprite = Picture, TitleText = Title, Title = () => Pass.SeasonTitle,
            IsThere = () => Pass.IsTokkaraPassInPromo(), Lock = TellStart,
            OnCardClick = () => Toast.Show("SEASON_BEGINS_IN", ("TIME", TellStart())),
        },
        new PromoScreen("goldpass", () => Pass.IsOpen, () => ActionShowTokkaraPassPurchasePopup.Create("promo_popup", false).RunAction()),
        LobbyEntries.Locked("season_pass", Picture, Title, () => Season.unlockLevel, () => Pass.IsTokkaraPassRunning() && !Pass.IsTokkaraPassUnlocked()),
        .. PassPreview.Perks,
        new CountedReward("seasonPoints", "Art/season-pass", "") { Event = "tokkaraPass", Note = ("SEASON_PASS", "SEASON_POINTS_TEXT") },
        new BoosterPass(() => Pass.IsTokkaraPassRunning() && Pass.IsDiamondFeatureActive(), PassPreview.ShowBooster),
        // Items can be won with the tiers of this season.
        new GivesRewards(DuzuFeature.TOKKARA_PASS, (type, id) =>
        {
            var pass = TokkaraPassController.Instance;
            // A tier of 0 or less means that this season doesn't bring the item, so there is no
            // source to name. Otherwise the rewards of all tracks at that tier are compared,
            // leaving out tracks that have none there.
            return pass.IsOpen && pass.FindTier(type, id) is > 0 and var tier
                ? RewardSources.Among(Enum.GetValues<SEASONREWARDS>().Select(track => pass.RewardOf(track, tier)).OfType<TokkaraPassReward>(), type, id,
                    new("Art/season-pass", pass.SeasonTitle, () => PassPreview.ShowSource(type, id, tier)))
                : null;
        })
        {
            // Answers only for the fifth chest slot, and only to an eligible player. While the
            // season is open, it also needs a pass that is still on offer; otherwise there is
            // nothing to lead the player to.
            FindClosed = type => type == TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT && Pass.IsFeatureEligible() && (!Pass.IsOpen || Season.Offered.Count > 0)
                ? new(Picture, Title, PassPreview.ShowFifthPlace)
                : null,
        },
    ];

    public override void AddLoginParams(Dictionary<string, string> form) => form["tokkaraPassConfigVersion"] = DuzuCache.TokkaraPassConfigVersion.Value;
    /// <summary>
    /// Once the start has passed, the time left stays at 0 instead of turning negative.
    /// </summary>
    private static string TellStart() => LobbyCard.TimeText(Math.Max(0, (long)(Season.startTime - Clock.UtcNow).TotalSeconds));

    private static void onEventButtonClicked()
    {
        // The last value tells what the player saw: "claim" if a reward was waiting, otherwise the
        // number of the current milestone.
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "lobby", Season.eventId,
            Pass.IsClaimRewardAvailable() ? "claim" : $"{Season.CurrentMilestone}");
        ActionShowTokkaraPassUI.Create("").RunAction();
    }

    public override void AddExtendedParams(Dictionary<string, string> form) => form["tokkarapass_version"] = DuzuCache.TokkaraPassConfigVersion.Value;

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        Pass.LogPackageId("extendedLoginStart");
        // The data must be set before CountButtonState, which reads from it whether a season runs
        // and what its id is.
        Pass.SetTokkaraPassData(answer.Part<PassLogin>().tokkaraPassData);
        Pass.LogPackageId("extendedLoginProcessed");
        CountButtonState();
        if (Pass.IsTokkaraPassRunning()) TW.StatsController.CountV2("debug", 1, "tokkarapass_debug", "Button_instantiate", "Try_animate");
    }

    /// <summary>Counts how the lobby's entry looks, as soon as both the lobby and the season are there.</summary>
    private static void CountButtonState()
    {
        // Both the login and the lobby call this, as either may come last. The call that comes too
        // early fails this test and counts nothing.
        if (SceneController.Instance.IsInLobby() && Pass.IsTokkaraPassRunning())
            TW.StatsController.CountV2("button_state", 1, "tokkara_pass", "True", Season.eventId, Pass.IsTokkaraPassUnlocked() ? "unlocked" : "level_lock");
    }

    public override void OnTaskProgress(TaskProgress progress)
    {
        if (progress.tokkaraPass is { } earned) Pass.OnTaskProgress(earned);
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Pass.LogPackageId("recieptGet");

    /// <summary>
    /// Applies a pass, or the shining name that a tier has brought. The name itself shows its shine, so there is no card for it among the rewards.
    /// </summary>
    public override void OnGranted(DuzuRewards rewards)
    {
        // RemoveAll takes the name perks out of the rewards themselves, so later readers of the
        // same object don't see them, and its count tells whether there were any.
        var shines = rewards.perks.RemoveAll(perk =>
            perk.type is TokkaraPassReward.RewardType.name_in_gold or TokkaraPassReward.RewardType.name_in_diamond) > 0;
        // A granted pass goes to OnActivated, and the glow is then not started here, even if a
        // name perk came with it. Without a pass, the glow waits until the lobby is free.
        if (rewards.tokkaraPassData.Exists) Pass.OnActivated(Records.Read<TokkaraPassData>(rewards.tokkaraPassData));
        else if (shines) ActionController.Instance.RunActionOnCondition(ActionFlyTokkaraPassGlowAnimation.Create(), LobbyAction.IsLobbyFree);
        // Points or a discount call for the season's data again. OnGranted doesn't wait for it.
        if (rewards.Count("seasonPoints") > 0 || rewards.perks.Exists(perk => perk.type == TokkaraPassReward.RewardType.GOLDPASS_DISCOUNT))
            Log.Watch(Pass.RefreshTokkaraPassData());
    }

    public override void OnLobby(LobbyComponent lobby)
    {
        ActionFlyTokkaraPassGlowAnimation.ShowName();
        CountButtonState();
    }

    /// <summary>Shows how far this game has brought the player in the season.</summary>
    public override IEnumerator? Show(FinishedGame game) => TokkaraPassController.Instance.IsOpen ? ShowSeasonPoints(game) : null;

    private static IEnumerator ShowSeasonPoints(FinishedGame game)
    {
        var pass = TokkaraPassController.Instance;
        var before = pass.PointsBeforeGame;
        // Points already told at the table don't end the wait. With 100 before the game and 20 at
        // the table, it looks for a total above 120; a total of 150 then shows as +50.
        yield return game.Until(() => pass.TokkaraPassData!.PointsOfAll > before + pass.PointsAtTable);
        // Read again only now, as the data may have been replaced during the wait.
        var season = pass.TokkaraPassData!;
        if (season.PointsOfAll <= before) yield break;
        var (_, points, needed) = season.StepAt(season.MilestoneProgress);
        // Behind the last step needed is 0, so the bar is shown full, as 1 of 1. Otherwise, 30 of
        // 50 points after a gain of 10 run from 20 to 30; after a gain of 40 they start at 0,
        // because the gain began in an earlier tier.
        var (gained, reached, all) = (season.PointsOfAll - before, needed == 0 ? 1 : points, Math.Max(1, needed));
        game.Bring(new(40, "Art/season-pass", $"+{gained}", Title)
        {
            Event = EventMultiplierEvents.GOLDPASS,
            // Whoever has left the result hears of it all the same.
            Missed = () => SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo
            {
                title_token = LanguageManager.Instance.GetText(pass.SeasonTitle), featureSprite = "Art/season-pass", milestonText = $"+{gained}",
                from = Math.Max(0, points - gained), to = reached, max = all,
            }),
        });
    }

    /// <summary>Shows how a new pass opens its track.</summary>
    public override IEnumerator? Show(DuzuRewards rewards) => TokkaraPassEventPopup.ShowOpening(rewards);
    public override int GrantOrder => 1;
}
