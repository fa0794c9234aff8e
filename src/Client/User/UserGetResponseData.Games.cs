/*
 * Carries the login data that games need, from bets and unlock levels to statistics and server
 * addresses, and reads the table of bets. ReadBets is static because receipts use it for their own
 * bets as well.
 */
namespace Duzu;

/// <summary>Rules, bets, statistics and servers of the games.</summary>
public sealed partial class UserGetResponseData
{
    /// <summary>Bets by rule and game type, such as "1_3".</summary>
    public StringBetConfigDictionary duzuBets = [];
    public int maxBetThreshold = 75000, maxNBetSelectPerDay;
    public Dictionary<string, long> minBetMandateRakeConfig = [];
    public Dictionary<RuleType, RuleUIConfig> ruleUI = [];
    public bool additionalTiersExpOn;

    public int reRollUnlockLevel = 5;
    public int ftueGamesThreshold;
    public JSONNode FirstGameData = JSONNode.None, FirstGameDataV2 = JSONNode.None;

    public long games_played, totalEarnings, pawnsCaptured;
    public int games_won;
    public Dictionary<RuleType, Dictionary<GameType, long>> games_played_per_mode = [];
    public Dictionary<GameType, long> gameWinsPerMode = [];

    public string liveServerAddress = "", sslLiveServerAddress = "", fallbackGS = "";
    public List<GameServerMappingInfo> gameServerMapping = [];
    public ReconnectionUSControlledParams? reconnectionParams;

    /// <summary>The bets of an answer by rule and game type.</summary>
    public static StringBetConfigDictionary ReadBets(JSONNode newBets)
    {
        var bets = new StringBetConfigDictionary();
        // The outer key is the rule and the inner one the game type: {"1": {"3": rows}} is stored
        // under "1_3". Both pass through Int, so keys that read as the same numbers share an entry
        // and the last one wins.
        foreach (var (rule, types) in newBets.Entries)
            foreach (var (type, rows) in types.Entries)
            {
                var configuration = new BetConfiguration();
                configuration.Deserialize(rows);
                bets[$"{((JSONNode)rule).Int}_{((JSONNode)type).Int}"] = configuration;
            }
        // May be empty; a receipt with no bets leaves the player's present ones in place.
        return bets;
    }
}
