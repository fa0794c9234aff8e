/*
 * Turns what happens in games, purchases, logins and statistics into analytics events, all written
 * through TWLogger. Initialize subscribes to the sources and OnDestroyed undoes it. Games, levels
 * and purchases map directly to named events. Statistics are filtered instead: OnExtendedLogin
 * brings the patterns and the allowance for the session, and OnStatRecorded writes only what fits
 * a pattern, while consent holds and the allowance lasts.
 */
namespace Duzu;

/// <summary>
/// Who plays, and what they do that tells how the game is liked: of the statistics the server names those that count for it.
/// No service for that is connected. A desktop writes it into its log of reports, and only for players who have agreed.
/// </summary>
public sealed class EngagementController : AbstractController<EngagementController>
{
    /// <summary>Counter, kingdom, phylum, class, family, genus; what is missing or empty fits all.</summary>
    private string[][] statPatterns_ = [];
    /// <summary>
    /// Stays 0 until OnExtendedLogin, so no statistic is written before it. It goes below 0 once
    /// used up.
    /// </summary>
    private int eventsLeft_;

    /// <summary>
    /// Worked out at each call, so a change of consent takes effect with the next event.
    /// </summary>
    private static bool MayLearn => ConsentManagementController.Instance.CurrentConsentGrantStatus == ConsentGrantStatus.Accepted && !AgeSignalsController.Instance.IsAgeSignalPopupEnabled();

    protected override void Initialize()
    {
        TW.StatsController.OnCountV2 += OnStatRecorded;
        var games = GameController.Instance;
        games.GameStarted += OnGameStarted;
        games.GameEnded += OnGameEnded;
        games.LevelReached += OnLevelReached;
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
    }

    protected override void OnDestroyed()
    {
        TW.StatsController.OnCountV2 -= OnStatRecorded;
        // Controllers may be torn down in another order, so each is released only if it still
        // exists.
        if (GameController.NullableInstance is { } games)
        {
            games.GameStarted -= OnGameStarted;
            games.GameEnded -= OnGameEnded;
            games.LevelReached -= OnLevelReached;
        }
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private static void OnGameStarted(Game game) => LogGame("nth_game_start", game);

    private static void OnGameEnded(GameEndPacket packet)
    {
        // The packet isn't used for rule and type; they come from the current game, and without
        // one this event is left out.
        if (GameController.Instance.Game is { } game) LogGame("game_completion", game);
        // A fourth game logs only the completion, a fifth also "af_game_completed_5".
        if (packet.GamesCompleted is 1 or 3 or 5 or 7 or 10) TWLogger.LogAnalyticsEvent($"af_game_completed_{packet.GamesCompleted}");
    }

    private static void LogGame(string name, Game game) =>
        TWLogger.LogAnalyticsEvent(name, new("games_played", UserController.GetCurrentUser()?.GamesPLayed ?? 0), new("rule_type", game.RuleType), new("game_type", game.GameType));

    private static void OnLevelReached(int level)
    {
        TWLogger.LogAnalyticsEvent("level_achieved", "level", level);
        if (level is 2 or 5 or 10) TWLogger.LogAnalyticsEvent($"level_completed_{level}", "level", level);
    }

    private static void OnPurchase(string pack, bool isBought)
    {
        // The event also comes for purchases that didn't go through.
        if (isBought) TWLogger.LogAnalyticsEvent("purchase", "package_id", pack);
    }

    public void OnUserGetResponse(UserGetResponse answer)
    {
        // An offline answer tells nothing of the account, and the properties below need a current
        // player.
        if (answer.OfflineUser || !MayLearn || UserController.GetCurrentUser() is not { } player) return;
        if (answer.user.Node["isNew"].Bool) TWLogger.LogAnalyticsEvent("Install", "pid", player.Pid);
        TWLogger.LogAnalyticsEvent("user_load",
            new("pid", player.Pid), new("country", player.Country), new("AppVersion", DuzuCache.ClientVersion), new("AppLanguage", $"{LanguageManager.Instance.CurrentLanguage}"),
            new("Coin_Wallet", player.Coins), new("Cash_Wallet", player.Cash), new("Level", player.Level), new("Account_Age", player.DaysSinceAccountCreated), new("ua_type", DuzuCache.UaType));
    }

    public void OnExtendedLogin(JSONNode record)
    {
        // Each extended login replaces the patterns and starts the allowance anew.
        eventsLeft_ = record["maxEventsPerSession"].Int;
        statPatterns_ = [.. record["statPatterns"].Select(pattern => pattern.Texts().ToArray())];
    }

    // Whatever thread counts.
    private void OnStatRecorded(string counter, string kingdom, string phylum, string classs, string family, string genus)
    {
        string[] statistic = [counter, kingdom, phylum, classs, family, genus];
        // The order matters: the allowance is touched last, so statistics that don't fit or may
        // not be written use none of it. With 2 allowed, the counter goes to 1, then 0, then -1,
        // and the third is dropped. Interlocked keeps the count right when several threads record
        // at once.
        if (!Array.Exists(statPatterns_, pattern => Fits(pattern, statistic)) || !MayLearn || Interlocked.Decrement(ref eventsLeft_) < 0) return;
        // Only empty parts at the end are cut; "popup", "daily", "", "open" becomes
        // "popup/daily//open", so the positions stay readable.
        TWLogger.LogAnalyticsEvent("client_stats", "stat", string.Join('/', statistic).TrimEnd('/'));
    }

    private static bool Fits(string[] pattern, string[] statistic)
    {
        // The pattern "button", "", "x" accepts any kingdom but demands "x" as phylum; parts
        // beyond the shorter of the two aren't compared.
        for (var i = 0; i < Math.Min(pattern.Length, statistic.Length); i++)
            if (pattern[i].Length > 0 && pattern[i] != statistic[i]) return false;
        // A pattern with no parts at all fits nothing, whereas one with a single empty part fits
        // everything.
        return pattern.Length > 0;
    }
}

public static partial class LoginSteps
{
    public static readonly bool Engagement = Settled.Add(answer => EngagementController.Instance.OnUserGetResponse(answer));
    public static readonly bool SessionRecord = Extended.Add(answer => EngagementController.Instance.OnExtendedLogin(answer.dataNode["sessionRecord"]));
}
