/*
 * Turns what happens in the client into analytics events for TWLogger. Initialize follows signals
 * from games, popups, powerups, scenes and recorded statistics, while EngagementFeature passes on
 * game starts, login answers, purchases and the server's document of statistic patterns. Game
 * state is held from OnGameStarted until the lobby loads, where a game left early is reported; the
 * payer state is set at login and read by later purchases and sessions. The experiment variant
 * decides whether patterns apply and when a session is reported.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace Duzu;

/// <summary>
/// Reports who plays, and what they do that tells how the game is liked; the server names the statistics that count for it. No outside service is connected:
/// the reports go to the server and into the device's log, and only for players who have agreed.
/// </summary>
public sealed class EngagementController : AbstractController<EngagementController>
{
    private const int PatternLength = 6;

    /// <summary>Which statistics count: counter, kingdom, phylum, class, family, genus; what is missing or empty fits all.</summary>
    private volatile string[][] statPatterns_ = [];
    /// <summary>
    /// eventCount_ runs on when a new document changes mostEvents_, so statistics logged under the
    /// old document count against the new limit too.
    /// </summary>
    private int mostEvents_, eventCount_;
    /// <summary>
    /// hasPaid_ is taken from each login answer and turns true after a purchase; hasStarted_ lets a
    /// single session_start through.
    /// </summary>
    private bool hasPaid_, hasStarted_;
    /// <summary>The game that has begun, and neither ended nor been left.</summary>
    private Game? running_;
    /// <summary>
    /// Stays true after the game has ended, when running_ is already null, so the lobby still knows
    /// that a game was played.
    /// </summary>
    private bool hasPlayed_;

    /// <summary>The event that is reported when a popup closes, by the popup's name.</summary>
    private static readonly Dictionary<string, string> closings_ = new()
    {
        ["BuyPopup_New"] = "store_close", ["EventHubPopup"] = "event_hub_close", ["reward_hub"] = "reward_hub_close", ["lucky_chest"] = "lucky_chest_close",
    };

    /// <summary>
    /// Both must hold: consent accepted and no age popup enabled. It is read anew at each use, so a
    /// change counts from the next check on.
    /// </summary>
    private static bool MayLearn =>
        DuzuCache.CmpConsentAcceptStatusCode == ConsentGrantStatus.Accepted && !AgeSignalsController.Instance.IsAgeSignalPopupEnabled();

    protected override void Initialize()
    {
        Follow(TW.StatsController.OnCountV2, OnStatRecorded);
        var games = GameController.Instance;
        Follow(games.GameEnded, OnGameEnded);
        Follow(games.LevelReached, OnLevelReached);
        Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, OnPopup);
        Follow(GamePlayer.PowerupUsed, OnPowerupUsed);
        Follow(Stage.Scenes.SceneLoaded, OnSceneLoaded);
    }

    public void OnGameStarted(BootCollectPacket packet)
    {
        if (GameController.Instance.Game is not { } game) return;
        (running_, hasPlayed_) = (game, true);
        LogGame("nth_game_start", game, [.. packet.uxCamProperties?.Select(pair => new TWLogger.Parameter(pair.Key, pair.Value)) ?? []]);
    }

    private void OnGameEnded(GameEndPacket packet)
    {
        // Cleared even when there is no current game to log, so the lobby does not take the ended
        // game for one that was left.
        running_ = null;
        if (GameController.Instance.Game is { } game) LogGame("game_completion", game);
        if (packet.GamesCompleted is 1 or 3 or 5 or 7 or 10) TWLogger.LogAnalyticsEvent($"af_game_completed_{packet.GamesCompleted}");
    }

    private static void LogGame(string name, Game game, params TWLogger.Parameter[] more) =>
        TWLogger.LogAnalyticsEvent(name,
            [new("games_played", UserController.GetCurrentUser()?.GamesPLayed ?? 0), new("rule_type", game.RuleType),
                new("game_type", game.GameType), .. more]);

    private void OnSceneLoaded(Scene scene)
    {
        // Other scenes leave both fields alone, so a game begun earlier is still known when the
        // lobby loads.
        if (scene.Name != SceneController.LOBBY_SCENE_NAME) return;
        // A player who has finished may leave while the others play on.
        if (running_ is { } left && Match.Last.FinalRank < 1) LogGame("game_mid_drop", left);
        // With a clip to show, this is counted once the clip has been tried.
        if (hasPlayed_ && !AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL))
            AdsController.LogLoginAfterGame(false);
        (running_, hasPlayed_) = (null, false);
    }

    private static void OnPowerupUsed(GamePlayer player, string id)
    {
        // Powerups of the others at the table are passed over. An empty id is reported as reroll.
        if (player == GameController.Instance.Game?.GetMyPlayer()) TWLogger.LogAnalyticsEvent("power_up_used", "id", id.Length > 0 ? id : "reroll");
    }

    private static void OnPopup(string name, bool shown, int hash)
    {
        if (!shown && closings_.TryGetValue(name, out var closing)) TWLogger.LogAnalyticsEvent(closing);
    }

    private static void OnLevelReached(int level)
    {
        TWLogger.LogAnalyticsEvent("level_achieved", "level", level);
        // Level 5 sends both level_achieved and level_completed_5, level 4 only the first.
        if (level is 2 or 5 or 10) TWLogger.LogAnalyticsEvent($"level_completed_{level}", "level", level);
    }

    public void OnPurchase(PurchaseResult bought)
    {
        // In variant 3 a purchase starts the session; hasStarted_ keeps later purchases from
        // starting it again.
        if (RecorderVariant == 3) StartSession();
        var pack = bought.packId!;
        // An unknown pack, or one with an empty price list, is reported with the amount 0.
        var price = PaymentController.Instance.Products.GetValueOrDefault(pack)?.price.FirstOrDefault() ?? 0;
        TWLogger.LogAnalyticsEvent(hasPaid_ ? "purchase" : "first_purchase", new("package_id", pack),
            new("payment_type", bought.paymentType ?? ""), new("amount", price),
            new("bundle_id", bought.rewardType == "bundle" ? BundleController.Instance.GetBundleId(pack) : ""),
            new("last_payment_date", Clock.UtcNow.ToString("O", CultureInfo.InvariantCulture)), new("last_payment_amount", price));
        // Set last, because the event's name depends on the state before: the first purchase is
        // sent as first_purchase, the next as purchase.
        hasPaid_ = true;
    }

    public void OnUserGetResponse(UserGetResponse answer)
    {
        // Set before the checks below, so OnPurchase knows the payer state even when no profile
        // may be sent.
        hasPaid_ = answer.user.isAPayer;
        if (answer.OfflineUser || !MayLearn || UserController.GetCurrentUser() is not { } player) return;
        SendProfile(answer, player);
        if (player.GetLoginCount() == 2) TWLogger.LogAnalyticsEvent("login_second_session");
        TWLogger.Parameter[] properties =
        [
            new("pid", player.Pid), new("country", player.Country), new("Account_Type", AccountType(player)),
            new("installos", Utils.GetInstallOs()), new("AppVersion", DuzuCache.ClientVersion), new("OS", RuntimeInformation.OSDescription),
            new("Device", RuntimeInformation.OSArchitecture),
        ];
        if (answer.user.Node["isNew"].Bool) TWLogger.LogAnalyticsEvent("Install", properties);
        TWLogger.LogAnalyticsEvent("user_load", properties);
        if (RecorderVariant == 2) StartSession();
    }

    private static string AccountType(UserModel player) => player.Snid != 0 ? "Facebook" : "Guest";

    /// <summary>Reports what is known of the player. The server gets it without the player's id.</summary>
    private void SendProfile(UserGetResponse answer, UserModel player)
    {
        var created = answer.user.Node["created_at"].Text;
        // Stays empty unless GetTimeBucket can make something of the creation date; an empty age
        // is counted as noPlayerAge.
        var age = "";
        Log.Guard(() => age = Utils.GetTimeBucket(created));
        if (age.Length == 0) TW.StatsController.CountV2("debug", 1, "engagement_error", "noPlayerAge", created, $"{answer.OfflineUser}");
        TWLogger.LogAnalyticsEvent("profile",
            new("pid", player.Pid), new("country", player.Country), new("OS", RuntimeInformation.OSDescription),
            new("Device", RuntimeInformation.OSArchitecture), new("AppVersion", DuzuCache.ClientVersion),
            new("AppLanguage", $"{LanguageManager.Instance.CurrentLanguage}"), new("Account_Type", AccountType(player)),
            new("Last_Login", Clock.UtcNow.ToString("O", CultureInfo.InvariantCulture)),
            new("Coin_Wallet", player.Coins), new("Cash_Wallet", player.Cash), new("Level", player.Level), new("Payer", $"{hasPaid_}"),
            new("Install_date", created), new("DuzuPlayerAge", age),
            new("interpret_survey", Utils.GetUserSegmentLabel(created, hasPaid_)), new("ua_type", DuzuCache.UaType));
    }

    /// <summary>Whose session is reported: everybody's from the login on (2), or only that of players who pay (3).</summary>
    private static int RecorderVariant => ExperimentController.Variant(ExperimentNames.DUZU_UX_CAM);

    private void StartSession()
    {
        if (hasStarted_ || UserController.GetCurrentUser() is not { } player) return;
        // Set only once a player is there, so a call that comes too early does not use up the one
        // report.
        hasStarted_ = true;
        var source = JSONNode.ParseOrNone(DuzuCache.AttributionConversionData);
        // The experiments are sorted by name in ordinal order, so the same set gives the same
        // text, such as a:1 b:2.
        TWLogger.LogAnalyticsEvent("session_start",
            new("experiments", string.Join(' ',
                ExperimentController.Instance.Experiments.OrderBy(pair => pair.Key, StringComparer.Ordinal).Select(pair => $"{pair.Key}:{pair.Value}"))),
            new("retention_day", player.DaysSinceAccountCreated),
            new("is_payer", $"{hasPaid_}"), new("media_source", source["media_source"].Text), new("campaign_id", source["campaign_id"].Text),
            new("user_level", $"L{player.Level}"));
    }

    /// <summary>
    /// The old patterns go first, so with a variant of 1 or less nothing fits and OnStatRecorded
    /// stops at its first check. The variant is read here, so the experiments must be known before
    /// the document is applied.
    /// </summary>
    public void ApplyConfig(JSONNode document)
    {
        (statPatterns_, mostEvents_) = ([], 0);
        if (RecorderVariant <= 1) return;
        var record = document["data"];
        var patterns = record["statPatterns"].Select(pattern => pattern.Texts().ToArray()).ToArray();
        // Only reports faults, by the pattern's index in the server's list; the filter below drops
        // the same patterns. Seven texts make a bad_pattern. Texts that are all empty make an
        // empty_pattern, which would otherwise fit every statistic.
        for (var i = 0; i < patterns.Length; i++)
        {
            var fault = patterns[i].Length is 0 or > PatternLength ? "bad_pattern"
                : Array.TrueForAll(patterns[i], text => text.Length == 0) ? "empty_pattern"
                : "";
            if (fault.Length > 0) TW.StatsController.CountV2("debug", 1, "uxcam_stat_map", fault, $"{i}");
        }
        (statPatterns_, mostEvents_) = ([.. patterns.Where(pattern => pattern.Length is > 0 and <= PatternLength
            && Array.Exists(pattern, text => text.Length > 0))], record["maxEventsPerSession"].Int);
    }

    // Called on whichever thread counts the statistic.
    private void OnStatRecorded(string[] statistic)
    {
        // The count comes last, so statistics that do not fit, or come without consent, use up
        // nothing of the limit. With a limit of 50 the 50th is logged and the 51st dropped.
        // Interlocked keeps the count right when several threads get here at once.
        if (!Array.Exists(statPatterns_, pattern => Fits(pattern, statistic)) || !MayLearn || Interlocked.Increment(ref eventCount_) > mostEvents_) return;
        // Empty parts at the end are cut: popup, show and two empty texts become popup/show.
        TWLogger.LogAnalyticsEvent("client_stats", "stat", string.Join('/', statistic).TrimEnd('/'));
    }

    /// <summary>
    /// Compares by place and skips empty texts: the pattern popup, empty, match_n_win fits a popup
    /// statistic of any kingdom with that phylum. A statistic must reach at least as far as the
    /// pattern's last text that is not empty.
    /// </summary>
    private static bool Fits(string[] pattern, string[] statistic)
    {
        for (var i = 0; i < pattern.Length; i++)
            if (pattern[i].Length > 0 && pattern[i] != statistic[i]) return false;
        return true;
    }
}

public sealed class EngagementFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new AtTable<BootCollectPacket>(packet => EngagementController.Instance.OnGameStarted(packet)),
        new ServerDocument("UXCamStatMapConfiguration", "uxCamStatMap", "tw:t:UXCamStatMapConfigVersion")
        {
            IsExtended = true, Document = "uxCamStatMap", Version = "uxCamStatMap.version",
            Take = document => EngagementController.Instance.ApplyConfig(document),
        },
    ];

    public override void OnSettled(UserGetResponse answer) => EngagementController.Instance.OnUserGetResponse(answer);
    public override void OnPurchase(PurchaseResult result) => EngagementController.Instance.OnPurchase(result);
}

public static partial class ExperimentNames
{
    /// <summary>
    /// Read through RecorderVariant: 1 or less takes no patterns, 2 starts the session at login, 3
    /// at a purchase.
    /// </summary>
    public const string DUZU_UX_CAM = "duzu_ux_cam_switch";
}
