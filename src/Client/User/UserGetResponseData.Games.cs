namespace Duzu;

/// <summary>Rules, bets, statistics and servers of the games.</summary>
public sealed partial class UserGetResponseData
{
    /// <summary>Bets by rule and game type, such as "1_3".</summary>
    public StringBetConfigDictionary duzuBets = [];
    public int maxBetThreshold = 75000, maxNBetSelectPerDay;
    public Dictionary<string, long> minBetMandateRakeConfig = [];
    public Dictionary<RuleType, RuleUIConfig> ruleUI = [];
    public int rushModeUnlockLevel, boltModeUnlockLevel;
    public long[] boltModeTimeWindow = [];
    public RuleButtonState dashButtonState;
    public bool additionalTiersExpOn;

    public int reRollUnlockLevel = 5;
    public long rerollPopupCooldown = -1;
    public JSONNode rerollToggleConfig = JSONNode.Object();
    public bool showMultirollPowerup, eligible_for_powerup_adoption, isFirstWeekFreePowerUp;
    public int powerup_help_start, powerup_help_interval, ftueGamesThreshold;
    public JSONNode FirstGameData = JSONNode.None, FirstGameDataV2 = JSONNode.None;

    public long games_played, totalEarnings, pawnsCaptured;
    public int games_won;
    public Dictionary<RuleType, Dictionary<GameType, long>> games_played_per_mode = [];
    public Dictionary<GameType, long> gameWinsPerMode = [];

    public bool isRankingPointsLeague, league_enabled, canJoinLeagues, wasUserInactive, shouldShowLeaguesUnlockedPopup, league_in_cooldown;
    public int league_enable_level, firstLeague;
    public long league_cooldown_timer, league_season_timer;
    public UserGetLeagueObject leagues = new();
    [NonSerialized] public List<LeagueDef> ldefs = [];
    [NonSerialized] public LeagueHistoryStats historyStats_ = new();
    public List<string> availableLBTypes = [];

    public string liveServerAddress = "", sslLiveServerAddress = "", newLibCheckAddress = "", fallbackGS = "";
    public List<GameServerMappingInfo> gameServerMapping = [];
    /// <summary>A router to use instead of the built-in one.</summary>
    public string newDefaultRouter = "";
    public int newDefaultRouterPort;
    public ReconnectionUSControlledParams? reconnectionParams;

    /// <summary>The bets of an answer by rule and game type.</summary>
    public static StringBetConfigDictionary ReadBets(JSONNode newBets)
    {
        var bets = new StringBetConfigDictionary();
        foreach (var (rule, types) in newBets.Entries)
            foreach (var (type, rows) in types.Entries)
            {
                var configuration = new BetConfiguration();
                configuration.Deserialize(rows);
                bets[$"{((JSONNode)rule).Int}_{((JSONNode)type).Int}"] = configuration;
            }
        return bets;
    }
}
