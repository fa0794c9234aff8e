/*
 * Answers whether a rule is open to the player, counts their games and finds the game server for a
 * table. The rule checks read the settings that a login puts into userData_.RuleUI, though only
 * some rules take their level and time window from there. UpdateLiveServers refills
 * liveServerAddresses_ from a login or a receipt, and GetLiveServerAddress searches it afterwards.
 * Without an invitation or a fitting entry, the global address is the answer.
 */
namespace Duzu;

/// <summary>What the player may play, and what they have played.</summary>
public sealed partial class UserModel
{
    private const int NeverUnlocked = int.MaxValue;

    public StringBetConfigDictionary BetConfigs { get => userData_.betConfigs_; set => userData_.betConfigs_ = value; }
    public Dictionary<string, long> MinBetMandateRakeConfig => userData_.MinBetMandateRakeConfig;
    public int MaxBetThreshold => userData_.maxBetThreshold;
    public int MaxNBetSelectPerDay => userData_.maxNBetSelectPerDay;
    public FirstGameDataResponse? FirstGameData { get; set; }
    public List<FirstGameDataResponse> FirstGameDataV2 { get; set; } = [];
    public bool HasFirstGameDataV2 => FirstGameDataV2.Count > 0;
    public long GetGamesPlayedByRuleType(RuleType ruleType) => userData_.games_played_per_mode.GetValueOrDefault(ruleType)?.Values.Sum() ?? 0;

    /// <summary>Counts a game that begins, and returns the number of games before it.</summary>
    public long IncrementGamesPlayed(RuleType ruleType, GameType gameType)
    {
        // The chained assignment puts the same new map into counts and the store; otherwise a
        // rule's first game would be lost.
        if (!userData_.games_played_per_mode.TryGetValue(ruleType, out var counts)) userData_.games_played_per_mode[ruleType] = counts = [];
        counts[gameType] = counts.GetValueOrDefault(gameType) + 1;
        stats_.gamesPlayed++;
        if (ruleType == RuleType.PARCHEESI) stats_.gamesPlayedParcheesi++;
        // The old value is returned: with 4 games so far, this gives 4 and stores 5.
        return userData_.games_played++;
    }

    // The classic rule is always there; the server opens the others.
    public RuleUIConfig? GetRuleUiConf(RuleType rule) => userData_.RuleUI.GetValueOrDefault(rule);
    public bool IsRuleAvailable(RuleType rule) => rule == RuleType.CLASSIC || GetRuleUiConf(rule) != null;
    public RuleUIState RuleState(RuleType rule) => rule == RuleType.CLASSIC ? RuleUIState.LIVE : GetRuleUiConf(rule)?.state ?? RuleUIState.NONE;
    public bool IsRuleExperimentOn(RuleType rule) => RuleState(rule) == RuleUIState.LIVE;
    public int GetRuleUnlockLevelGeneric(RuleType rule) => GetRuleUiConf(rule)?.lvl ?? NeverUnlocked;
    /// <summary>
    /// Only the three named rules take their level from the server's settings; others stay locked
    /// even if the settings hold one.
    /// </summary>
    public int GetRuleUnlockLevel(RuleType rule) => rule switch
    {
        RuleType.CLASSIC => 0,
        RuleType.BOLT or RuleType.RUSH or RuleType.DASH_DEATH => GetRuleUnlockLevelGeneric(rule),
        _ => NeverUnlocked,
    };
    public bool IsLevelLocked(RuleType rule) => Level < GetRuleUnlockLevel(rule);

    /// <summary>
    /// The first moment is past and the last isn't, so a rule with this window has started and
    /// hasn't expired. Callers share the array and mustn't write to it.
    /// </summary>
    private static readonly DateTime[] alwaysOpen_ = [DateTime.MinValue, DateTime.MaxValue];

    /// <summary>When the rule opens and closes; null when nothing is said about it.</summary>
    public DateTime[]? GetGenericModeTimeWindow(RuleType rule) => GetRuleUiConf(rule)?.timeWindow;
    public DateTime[]? GetRuleTimeWindow(RuleType rule) => rule switch
    {
        RuleType.CLASSIC or RuleType.RUSH => alwaysOpen_,
        RuleType.BOLT or RuleType.DASH_DEATH => GetGenericModeTimeWindow(rule),
        _ => null,
    };
    /// <summary>
    /// A rule without a window counts as started, and below as not expired. IsPast cuts fractions
    /// off: 0.4 seconds after window[0] the difference becomes 0, which isn't below 0, so the start
    /// comes a full second late.
    /// </summary>
    public bool IsModeStarted(RuleType rule) => GetRuleTimeWindow(rule) is not { } window || IsPast(window[0]);
    public bool IsModeExpired(RuleType rule) => GetRuleTimeWindow(rule) is { } window && IsPast(window[1]);
    // By whole seconds, as the countdown beside the button shows them.
    private static bool IsPast(DateTime time) => (long)(time - Clock.UtcNow).TotalSeconds < 0;

    /// <summary>
    /// With redDotGame at 3 the dot shows after 0, 1 and 2 games and goes with the third; without
    /// settings there is none.
    /// </summary>
    public bool ShowRedDot(RuleType rule) => GetRuleUiConf(rule) is { } conf && GetGamesPlayedByRuleType(rule) < conf.redDotGame;

    /// <summary>Whether the rule's button shines: until it was tapped once.</summary>
    public bool ShowRuleShine(RuleType rule) => rule switch
    {
        RuleType.CLASSIC => false,
        RuleType.BOLT => !DuzuCache.IsBoltButtonShine,
        RuleType.RUSH => !DuzuCache.IsRushButtonShine,
        RuleType.DASH_DEATH => !DuzuCache.IsDashButtonShine,
        _ => true,
    };

    /// <summary>
    /// A flag set to true means that the button was tapped, which ends the shine in ShowRuleShine.
    /// </summary>
    public void OnRuleShineClick(RuleType rule)
    {
        if (rule == RuleType.BOLT) DuzuCache.IsBoltButtonShine = true;
        else if (rule == RuleType.RUSH) DuzuCache.IsRushButtonShine = true;
        else if (rule == RuleType.DASH_DEATH) DuzuCache.IsDashButtonShine = true;
    }

    // Game servers
    private readonly Dictionary<string, string> liveServerAddresses_ = [];

    /// <summary>
    /// The address of the server with the private table that the player was invited to. It goes before all others; empty without an invitation.
    /// </summary>
    public string InviteLiveServerAddress { get; set; } = "";
    public string InviteSslServerAddress { get; set; } = "";
    public string CurrentLiveServerAddress { get; set; } = "";
    public string GlobalAddress { get; set; } = "";
    public string GlobalSslAddress { get; set; } = "";
    public string FallbackGS { get; set; } = "";
    public ReconnectionUSControlledParams? ReconnectionParams { get; set; }

    /// <summary>
    /// Writing and searching must build keys alike: rule 1, mode 3 and bet 500 give "1_3_500", and
    /// -1 stands for any value, as in "1_3_-1".
    /// </summary>
    private static string ServerKey(int rule, int mode, long betAmount) => $"{rule}_{mode}_{betAmount}";

    public void UpdateLiveServers(IEnumerable<GameServerMappingInfo> list)
    {
        liveServerAddresses_.Clear();
        foreach (var server in list.OfType<GameServerMappingInfo>())
        {
            var key = ServerKey(server.rule, server.mode, server.betAmount);
            // An entry without a host isn't stored, so the search goes on to a less exact key. Of
            // two entries with the same key the later one wins.
            if (server.host.Length > 0) liveServerAddresses_[key] = server.host;
            if (server.sslHost.Length > 0) liveServerAddresses_["wss_" + key] = server.sslHost;
        }
    }

    /// <summary>The game server for a table: an invitation's, else the one mapped most exactly, else the common one.</summary>
    public string GetLiveServerAddress(RuleType rule, GameType mode, long betAmount, bool isWss)
    {
        if (!isWss && !string.IsNullOrWhiteSpace(InviteLiveServerAddress)) return InviteLiveServerAddress;
        if (!string.IsNullOrWhiteSpace(InviteSslServerAddress)) return InviteSslServerAddress;
        // Only a secure connection with nothing but a plain invitation gets here. It gets no
        // address rather than a mapped one, as the invited table is on the inviting server.
        if (!string.IsNullOrWhiteSpace(InviteLiveServerAddress)) return "";

        const int any = -1;
        var (r, m, bet) = ((int)rule, (int)mode, betAmount);
        // The first hit wins, and the rule weighs most: for 1, 3 and 500 the search tries 1_3_500,
        // 1_3_-1, 1_-1_500 and 1_-1_-1. Only then come keys for any rule, where the bet goes
        // before the mode: -1_-1_500 is tried before -1_3_-1.
        foreach (var (keyRule, keyMode, keyBet) in new[]
        {
            (r, m, bet), (r, m, any), (r, any, bet), (r, any, any), (any, m, bet), (any, any, bet), (any, m, any), (any, any, any),
        })
        {
            var key = (isWss ? "wss_" : "") + ServerKey(keyRule, keyMode, keyBet);
            if (!liveServerAddresses_.TryGetValue(key, out var address)) continue;
            TW.StatsController.CountV2("debug", 1, "server_addr", isWss.ToString(), key, address);
            return address;
        }
        TW.StatsController.CountV2("debug", 1, "server_addr", isWss.ToString(), "global", GlobalSslAddress, GlobalAddress);
        return isWss ? GlobalSslAddress : GlobalAddress;
    }
}
