/*
 * Decodes the large message that describes a whole room: its ids, players, rules, timers,
 * heartbeat limits and voice settings. Deserialize runs one reader for each topic over the same
 * message, then reads the dice metadata, which needs the room's id from the first reader.
 * ReconnectAckPacket inherits all this and adds a success flag, so a change here also changes what
 * a reconnection reads. GiftPriceInfo is the entry type of the gift price list.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The room that the player has entered. Features add what they read from it in their own files.</summary>
[GameMessage("RA")]
public partial class RoomJoinAckPacket : InGamePacket, ICollectionEventInitPacket, IFTUEV2GamePacket
{
    public string RoomId = "";
    public string InstanceId = "";
    public string SessionKey = "";
    public string UserId = "";
    public int CurrentIndex = -1;
    public long BetAmount;
    public RoomInfo? RoomInfo;
    public StringToPlayerInfoDictionary? PlayerInfoMap;
    public int State = (int)RoomState.UNINITIALIZED;
    public long Timer;
    public int GameRuleType = (int)RuleType.CLASSIC;
    public int GameType = (int)Duzu.GameType.TYPE_1v1;
    public int PrivateGameType;
    public int TeamPartnerType;
    public Dictionary<string, Team> TeamMap = [];
    public List<int> SafeLocations = [];
    public string hostPid = "";
    public string PrivateKey = "";
    /// <summary>Coins by finishing rank, 1 being the winner's.</summary>
    public Dictionary<int, long> Rewards = [];
    public Dictionary<string, int> PowerupDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceReRollMeta = [];
    public bool IsReRollActive;
    public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    public List<GiftPriceInfo> GiftPriceList = [];
    public bool IsRematchAvailable;
    public long RematchTimer;
    /// <summary>
    /// Tells whether WinMeta came from the message. WinMeta starts out as an object, so a null
    /// check on it wouldn't show that.
    /// </summary>
    public bool HasPlayerWinInfo;
    public WinMeta WinMeta = new();
    public long TimerLeft;
    public bool DisableSimulation;
    public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    public bool showInterstitialAds;
    public Dictionary<string, bool>? selfMuteState;
    public Dictionary<string, bool>? localMuteState;
    public long reRollTimer;
    public int reRollVariant;
    public RerollConfig RerollConf = new();
    public int RerollValue;
    public bool isFtueV2Game;
    /// <summary>Silent heartbeat checks that start a reconnection, while another seat's message was the last, or the own one's.</summary>
    public int opponentMissedHeartBeat;
    public int selfMissedHeartBeat;
    /// <summary>Milliseconds between heartbeat checks.</summary>
    public float heartBeatInterval;
    public string gamePlayerToken = "";
    public int matchCount;
    /// <summary>
    /// Null when the message named no gems, which differs from a balance of 0.
    /// </summary>
    public int? PlayerCurrency;
    public string StoredPowerup = "";
    public FtueStepData? FtueStepsData { get; set; }
    /// <summary>There when the game is a tutorial.</summary>
    public JSONNode FtueGameMeta = JSONNode.None;
    public JSONNode? collectionEvent { get; set; }

    public override void Deserialize(JSONNode mp)
    {
        ReadRoom(mp);
        ReadHeartbeat(mp);
        ReadPlayers(mp);
        ReadRules(mp);
        ReadVoice(mp);
        // Has to follow ReadRoom, because the room's number is worked out from RoomId, which isn't
        // set before that. The two dictionaries are passed in to be filled.
        mp.ReadDiceMeta(RunningMatch.RoomNumber(RoomId), PowerupDiceMeta, NextDiceMeta);
        // Copies the message for the logs without the listed keys. A new parameter shows up there
        // unless its key is added to this list.
        AddDataToDebug(mp, SESSION_KEY, REWARDS_INFO, PLAYER_SCORES, ROOM_INFO, WIN_META, "GPL", SELF_MUTE_STATE, AVCONFIG, PLAYER_INFO);
        if (mp.Has("CE")) collectionEvent = mp["CE"];
        FtueGameMeta = mp[FTUE_KEYS.FTUE_GAME_META];
    }

    private void ReadRoom(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(SESSION_KEY, ref SessionKey);
        mp.Read(USER_ID, ref UserId);
        mp.Read(INDEX, ref CurrentIndex);
        mp.Read(BET_AMOUNT, ref BetAmount);
        mp.Read(TIMER, ref Timer);
        mp.Read(GAME_TIMER, ref TimerLeft);
        mp.Read(ROOM_STATE, ref State);
        mp.Read(CREATOR_PID, ref hostPid);
        mp.Read(PRIVATE_KEY, ref PrivateKey);
        mp.Read(DISABLE_SIMULATION, ref DisableSimulation);
        mp.Read(IS_REMATCH, ref IsRematchAvailable);
        mp.Read(REMATCH_TIMER, ref RematchTimer);
        mp.Read(GAME_PLAYER_TOKEN, ref gamePlayerToken);
        mp.Read(MATCH_COUNT, ref matchCount);
        mp.Read(POWERUP_ID, ref StoredPowerup);
        if (mp.Pick(GEMS, nameof(PlayerCurrency)) is { Exists: true } cash) PlayerCurrency = cash.Int;
        // Tries the short key first, then the long name; RoomInfo is null if neither gives a room.
        RoomInfo = Duzu.RoomInfo.From(mp[ROOM_INFO]) ?? Duzu.RoomInfo.From(mp[nameof(RoomInfo)]);
        // Ranks arrive as text keys: "1": 900 and "2": 100 give Rewards[1] = 900 and Rewards[2] =
        // 100. A rank that comes twice keeps the later amount.
        foreach (var (rank, coins) in mp[REWARDS_INFO].Entries) Rewards[rank.NumberOr0()] = coins.Long;
    }

    private void ReadHeartbeat(JSONNode mp)
    {
        // The two limits and the interval sit together in one nested node, not at the message's
        // top level.
        var heartbeat = mp[HB_DATA];
        opponentMissedHeartBeat = heartbeat[OPPONENT_MISSED_HB_THRESHOLD].Int;
        selfMissedHeartBeat = heartbeat[SELF_MISSED_HB_THRESHOLD].Int;
        heartBeatInterval = heartbeat[HB_INTERVAL].Float;
    }

    private void ReadPlayers(JSONNode mp)
    {
        // Each PlayerInfo decides on two-dice data by RunningMatch.IsParcheesi and not by this
        // packet's GameRuleType, which still has its default here because ReadRules runs later.
        if (mp.Pick(PLAYER_INFO, nameof(PlayerInfoMap)) is { Kind: not JSONKind.None } players)
            PlayerInfoMap = StringToPlayerInfoDictionary.From(players);
        PlayerScoreInfoMap = mp[PLAYER_SCORES].Scores();
        TeamMap = mp[TEAM_INFO].Teams();
        var win = mp[WIN_META].Exists ? mp[WIN_META] : mp[nameof(WinMeta)];
        // Without win data the method ends here, so anything that must be read for every room
        // belongs above this line.
        if (!win.Exists) return;
        HasPlayerWinInfo = true;
        WinMeta.Deserialize(win);
    }

    private void ReadRules(JSONNode mp)
    {
        // A type counts only when it is above 0, so a 0 or a negative number leaves the default:
        // CLASSIC for the rules, TYPE_1v1 for the game and 0 for the private game.
        if (mp[RULE_TYPE].Int > 0) GameRuleType = mp[RULE_TYPE].Int;
        if (mp[GAME_TYPE].Int > 0) GameType = mp[GAME_TYPE].Int;
        if (mp[PRIVATE_GAME_TYPE].Int > 0) PrivateGameType = mp[PRIVATE_GAME_TYPE].Int;
        mp.Read(TEAM_PARTNER_TYPE, ref TeamPartnerType);
        SafeLocations = [.. mp[SAFE_LOCATIONS].Ints()];
        GiftPriceList = [.. mp[GIFT_PRICE_LIST].Select(GiftPriceInfo.From)];
        RerollConf = RerollConfig.From(mp[REROLL_CONF]);
        mp.Read(REROLL_VAL, ref RerollValue);
        reRollVariant = mp[nameof(reRollVariant)].Int;
        reRollTimer = mp[nameof(reRollTimer)].Long;
        isFtueV2Game = mp[nameof(isFtueV2Game)].Bool;
    }

    private void ReadVoice(JSONNode mp)
    {
        // This map and the two mute maps stay null when their nodes are absent: null means not
        // sent, an empty map means sent without entries.
        if (mp.Pick(AVCONFIG, nameof(CurrentPlayerAvlTalkKeys)) is { Exists: true } keys) CurrentPlayerAvlTalkKeys = keys.TextMap();
        mp.Read(SHOW_INTERSTITIAL_ADS, ref showInterstitialAds);
        if (mp.Pick(SELF_MUTE_STATE, nameof(selfMuteState)) is { Exists: true } own) selfMuteState = own.FlagMap();
        if (mp.Pick(LOCAL_MUTE_STATE, nameof(localMuteState)) is { Exists: true } local) localMuteState = local.FlagMap();
    }
}

public sealed class GiftPriceInfo
{
    public string GiftId = "";
    public string CostType = "";
    public long Cost;

    public void Deserialize(JSONNode node)
    {
        node.Read("giftId", ref GiftId);
        node.Read("costType", ref CostType);
        node.Read("price", ref Cost);
    }

    /// <summary>
    /// Makes a new entry for each node and lets Deserialize fill it, in the shape that Select in
    /// ReadRules takes as a method group.
    /// </summary>
    internal static GiftPriceInfo From(JSONNode node)
    {
        var price = new GiftPriceInfo();
        price.Deserialize(node);
        return price;
    }
}
