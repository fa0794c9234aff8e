/*
 * Holds the short strings that messages are written and read with, grouped into nested classes for
 * the envelope, separators, router services, router URIs and parameter keys. Packet classes import
 * FID with "using static" and put its names into Key attributes, which accept only compile-time
 * constants, so those members must stay const. Outgoing parameter classes such as
 * ReconnectPacketParams spell the codes as field names instead, so a changed code must be changed
 * there by hand as well. Several names in FID share one string, and such a pair can't carry two
 * values side by side in one object.
 */
namespace Duzu;

/// <summary>The words of the game protocol. Some codes mean two things: the message they stand in decides.</summary>
public static class PacketConstants
{
    public static class HEADER
    {
        /// <summary>
        /// MI and MP are also the members that packets such as ReconnectPacket set: the Id goes
        /// into the first, the parameter object into the second.
        /// </summary>
        public const string MESSAGE_ID = "MI";
        public const string MESSAGE_PARAMS = "MP";
        public const string ROUTER_HEADER = "HD";
        public const string URI = "UR";
        public const string PAYLOAD = "PY";
        public const string SEQUENCE_ID = "SQ";
    }

    public static class DELIMITERS
    {
        public const string STATUS_DEL = ";";
        public const string USER_STATUS_LEG_DELIM = "-";
        /// <summary>
        /// This is a char, while the two above are strings: adding it to another char with + gives
        /// a number, not text.
        /// </summary>
        public const char INVITE_DELIM = '|';
    }

    public static class ROUTER_SERVICE
    {
        public const string ROUTER = "RU";
        /// <summary>The service that tells who is online, and brings invitations.</summary>
        public const string STATUS = "ST";
        public const string LEADERBOARD = "LB";
        public const string LEAGUES = "LS";
        public const string GLOBAL_LEADERBOARD = "MLB";
    }

    public static class ROUTER_URI
    {
        public const string JOIN = "JO";
        public const string JOIN_ACK = "JOA";
        public const string REJECT_CONNECTION = "RJ";
        public const string SERVICE_CONNECT = "SC";
        public const string SERVICE_CONNECT_ACK = "SCA";
        public const string RECONNECT_ACK = "RCA";
        public const string SUBMIT_STATUS = "SS";
        public const string STATUS_UPDATE = "SU";
        public const string URI_FEATURE_GET = "FG";
        /// <summary>
        /// JOIN and SERVICE_CONNECT get their acknowledgement by an appended A, as JO gives JOA and
        /// SC gives SCA. Here FG gives FA, so an acknowledgement's code can't be derived from the
        /// request's by that rule.
        /// </summary>
        public const string URI_FEATURE_GET_ACK = "FA";

        /// <summary>
        /// A class here, while ROUTER_SERVICE.LEAGUES is the string "LS": the qualifier decides
        /// whether the name gives the service or the group of its URIs. GLOBAL_LEADERBOARD is
        /// doubled in the same way.
        /// </summary>
        public static class LEAGUES
        {
            public const string UPDATE = "LU", INFO = "LI", CHANGE = "LC", RETRY = "LR", LEAGUE_COOLDOWN = "LCD", LEAGUE_DETAILS = "LD";
        }

        public static class GLOBAL_LEADERBOARD
        {
            public const string FETCH = "LBI", UPDATE = "LBU";
        }
    }

    /// <summary>The keys of a message's parameters.</summary>
    public static class FID
    {
        public const string FLOWID = "FID";
        public const string ROOM_ID = "RI";
        public const string INSTANCE_ID = "II";
        public const string SESSION_KEY = "SK";
        /// <summary>
        /// The value depends on the message: a PlayerAction number in an InGameAction, 26 or 27 in
        /// a FriendRequestUpdatePacket, but a power-up id as text in ReconnectPacketParams.
        /// </summary>
        public const string PACKET_TYPE = "PT";
        public const string USER_ID = "UI";
        public const string INDEX = "IN";
        /// <summary>
        /// Not a seat number everywhere: RoomPlayerGiftPacket reads the receiver's user id from
        /// this key, as a string.
        /// </summary>
        public const string NEXT_INDEX = "NI";
        public const string SNID = "SI";
        /// <summary>
        /// FriendRequestUpdatePacket spells "SD" and "SDII" as literals in its Key attributes, so a
        /// change here or to SNUID2 doesn't reach its fields.
        /// </summary>
        public const string SNUID = "SD";
        public const string FIRST_NAME = "FN";
        /// <summary>
        /// Shares "LE" with LEAGUES.LEAGUE below; ProfileGetPacket reads it as the player's level.
        /// </summary>
        public const string LEVEL = "LE";
        public const string GAMES_COMPLETED = "GC";
        public const string COUNTRY = "CTR";
        public const string BET_AMOUNT = "BAMT";
        public const string ROOM_INFO = "RF";
        /// <summary>
        /// Shares "PI" with PLAYER_ID, under which SocialInPacket reads a receiver's id and
        /// BlockUserActionPacketParams sends a pid.
        /// </summary>
        public const string PLAYER_INFO = "PI";
        public const string PLAYER_SCORES = "PSC";
        public const string RULE_TYPE = "MID";
        public const string GAME_TYPE = "GID";
        public const string PRIVATE_GAME_TYPE = "PTT";
        public const string TEAM_PARTNER_TYPE = "TPT";
        public const string TEAM_INFO = "TIN";
        public const string SAFE_LOCATIONS = "SLL";
        public const string DICE_ROLL = "DR";
        /// <summary>
        /// Shares "DRC" with DICE_ROLL_CHECKPOINT, which PlayerInfo reads as a whole object, so
        /// code that meets this key must know which object it is in before it picks a type.
        /// </summary>
        public const string DICE_COUNTER = "DRC";
        public const string PAWN_COUNTER = "PC";
        public const string PAWN_MOVEMENT = "PM";
        public const string PROGRESS_META = "PRM";
        public const string WIN_META = "PWM";
        public const string CAPTURE_META = "CM";
        public const string SELF_CAPTURE_META = "SCM";
        public const string PLAYER_WON = "PW";
        public const string USER_PAWN_PROGRESS = "UPP";
        /// <summary>
        /// Shares "CI" with CREATOR_PID. RoomPlayerGiftPacket reads it as a number and also lists
        /// it as the second key of CashInGame, after CASH_IN_GAME.
        /// </summary>
        public const string CASH_IN_HAND = "CI";
        public const string PROFILE_META = "PFM";
        public const string NAME_IN_GOLD = "NIG";
        public const string NAME_IN_DIAMOND = "NID";
        public const string PIC_URL_ID = "PUID";
        public const string RECEIPT_RETRY = "RRT";
        public const string INVALID_BET = "IB";
        /// <summary>
        /// Read into Gems by RoomPlayerGiftPacket, but into the field named Cash by OfferedDice, so
        /// a search for the uses of gems must go by this key and not by field names.
        /// </summary>
        public const string GEMS = "GM";
        public const string PAWN_HIGHLIGHT = "PH";
        public const string MOVE_POS = "MPO";
        /// <summary>
        /// In InGameInvitePacket this is a moment in milliseconds since 1970 and needs a long; it
        /// isn't a remaining time there.
        /// </summary>
        public const string TIMER = "TI";
        public const string ROOM_STATE = "RS";
        public const string USER_RANK = "USR";
        public const string REWARDS = "RW";
        public const string REWARDS_META = "RWM";
        public const string IS_IN_DICE_ROLL = "INDR";
        public const string RESULT = "RL";
        public const string PLAYER_ID = "PI";
        public const string SOCIAL_MESSAGES = "SMS";
        /// <summary>
        /// Runs parallel to SOCIAL_MESSAGES, one flag for each line. When it isn't an array,
        /// SocialInPacket makes one up after reading the lines: three lines give three times false.
        /// </summary>
        public const string ARE_FAST_MESSAGES = "AFM";
        public const string SHOW_QUICK_SUGGEST = "SQS";
        public const string GAME_TIMER = "GTR";
        public const string WASTE_TURN = "WT";
        public const string AUTOPLAY = "AP";
        public const string PRIVATE_KEY = "PKY";
        public const string TIMESTAMP = "TIME";
        public const string ASSET_NUM = "TSP";
        public const string CREATOR_PID = "CI";
        /// <summary>
        /// Shares "PUC" with PIGGY_USER_CONTRIBUTION; OfferedDice reads it as a count of power-ups.
        /// </summary>
        public const string POWERUP_COUNT = "PUC";
        public const string POWERUP_PRICE = "PUP";
        public const string POWERUP_ID = "PUI";
        public const string NEXT_POWERUP_PRICE = "NPP";
        public const string PLAYER_NEW_CURRENCY = "PNC";
        /// <summary>
        /// An object from a die's value to power-up ids. OfferedDice.ByPower turns it round, so "6"
        /// with the ids a and b becomes a = 6 and b = 6. An id may stand under one value only,
        /// because ToDictionary throws on a repeated key.
        /// </summary>
        public const string NEXT_DICE_META = "NDM";
        public const string POWERUP_HIGHLIGHT_ID = "PHI";
        public const string POWERUP_HIGHLIGHT_ID_NUDGE = "PHIN";
        public const string POWERUP_CONTEXTUAL_FTUE = "PUCF";
        public const string POWERUP_PAWN_NUDGE = "PUPN";
        public const string IS_DESTROYED = "IDR";
        public const string IS_REMATCH = "IR";
        public const string CAN_START = "CST";
        public const string REWARDS_INFO = "RWI";
        public const string QUEST_TASK_ID = "QTI";
        public const string TASK_PROGRESS = "QTP";
        public const string ACHIEVEMENT_TASK_ID = "ATI";
        public const string QUEST_ASSET_USED = "QAU";
        public const string QUEST_ASSET_USED_LEVEL = "QAL";
        public const string PID = "PD";
        /// <summary>
        /// The same string as USER_ID2, so both names reach the same entry; a change to one must be
        /// made to the other.
        /// </summary>
        public const string PID2 = "PDII";
        public const string AVATAR = "AR";
        public const string STANDUP_REASON = "STR";
        public const string REMATCH_STATUS = "RMS";
        public const string REMATCH_TIMER = "RMT";
        public const string USER_XP = "XP";
        public const string GAMES_WON = "HW";
        public const string GAMES_PLAYED = "HP";
        public const string GAMES_PLAYED_PARCHEESI = "HPP";
        public const string TOTAL_EARNING = "TE";
        public const string ONE_V_ONE_WIN = "OOW";
        public const string TWO_V_TWO_WIN = "TTW";
        public const string FOUR_P_WIN = "FPW";
        public const string PAWNS_CAPTURED = "PCC";
        /// <summary>
        /// Shares "AD" with ADD. InGameInvitePacket reads it as the address of the invitation, next
        /// to SSL_ADDRESS.
        /// </summary>
        public const string ADDRESS = "AD";
        public const string SSL_ADDRESS = "SA";
        public const string SHOW_UPDATE = "SHU";
        public const string VOICE_CHAT_GAME = "VC";
        public const string COMMUNICATION_ADD_ON = "CAO";
        public const string AMOUNT = "AM";
        public const string SNUID2 = "SDII";
        public const string USER_ID2 = "PDII";
        public const string DELTA = "DT";
        public const string GIFT_PRICE_LIST = "GPL";
        public const string REWARD_ID = "RD";
        public const string CASH_IN_GAME = "CG";
        public const string ACHIEVEMENTS_DATA = "ACD";
        public const string ACHIEVEMENTS_VARIANT = "ACV";
        public const string PIGGY_USER_CONTRIBUTION = "PUC";
        public const string PIGGY_GAME_CONTRIBUTION = "PGC";
        public const string CHEST_SLOT_INDEX = "CSI";
        public const string CHEST_TOTAL_COUNT = "CTC";
        public const string CHEST_TYPE = "CT";
        public const string CHEST_OBJECT = "COB";
        public const string SN_AVATAR_ID = "SAI";
        public const string DISABLE_SIMULATION = "DSI";
        public const string AVCONFIG = "AVC";
        public const string SHOW_INTERSTITIAL_ADS = "SIA";
        public const string SELF_MUTE_STATE = "GMS";
        public const string LOCAL_MUTE_STATE = "LMS";
        /// <summary>
        /// Used in both directions: SendMuteStatePacketParam sends it as its field MS, and
        /// SelfMuteUpdateAckPacket reads it.
        /// </summary>
        public const string MUTE_STATE = "MS";
        public const string PLAYER_SELF_GAME_COMPLETED = "PSGC";
        public const string HOME_LANE_UNLOCK_STATUS = "HLUS";
        public const string QUEST_PROGRESS = "QP";
        public const string GENERIC_TASK_PROGRESS = "GTP";
        public const string REPLACE_BOT_TIMER = "RBT";
        public const string REPLACED_WITH_BOT = "RWB";
        public const string KICK_DISCONECT = "KD";
        public const string INSTANT_FETCH_RECIEPT = "IFR";
        public const string COMMON_POPUP_IN_GAMESCENE = "CPGS";
        public const string PIGGY_MANDATED_CONTRIBUTION = "PMC";
        public const string SHOULD_SHOW_HIGHLIGHT = "SSH";
        public const string REROLL_VALUE = "RRV";
        public const string REROLL_NEXT_PRICE = "RNP";
        public const string FROM_PROCESS_CHAAL = "FPC";
        public const string RE_ROLL_NUDGE = "RRN1";
        public const string RE_ROLL_USED = "RRU";
        public const string REROLL_CONF = "RRC";
        public const string REROLL_VAL = "NR";
        public const string DICE_ROLL_TYPE = "DRT";
        /// <summary>
        /// The value is an object of its own: DICE_ROLLS, SIX_ROLL_COUNT and QUEUED_TURN_COUNT are
        /// keys inside it, read by the class DiceRollCheckPoint, and not keys of the player around
        /// it.
        /// </summary>
        public const string DICE_ROLL_CHECKPOINT = "DRC";
        public const string DICE_ROLLS = "DRS";
        public const string SIX_ROLL_COUNT = "SRT";
        public const string QUEUED_TURN_COUNT = "QT";
        public const string EXPILICIT_TIMEOUT = "ET";
        public const string PLAYER_GAME_PREF = "PGP";
        public const string ASSET_OVERRIDES = "AO";
        /// <summary>
        /// PlayerGamePrefServerPacket has this code as its field name RRE and starts it at true, so
        /// a preference object that is newly made has re-rolls on. PlayerInfo holds that object
        /// under PLAYER_GAME_PREF.
        /// </summary>
        public const string REROLL_ENABLE = "RRE";
        public const string BOARD_ITEM = "BI";
        public const string BOARD_ITEM_UPDATE = "BIU";
        public const string NON_GAME_PROGRESSION = "NP";
        public const string ADD = "AD";
        public const string REMOVE = "RM";
        public const string RECOVER_COIN_META = "RCM";
        public const string OPPONENT_MISSED_HB_THRESHOLD = "OHBT";
        public const string SELF_MISSED_HB_THRESHOLD = "SHBT";
        public const string HB_INTERVAL = "HBI";
        public const string HB_DATA = "HBD";
        public const string BOARD_ITEM_LEFT = "BIL";
        public const string POWERUP_TILE_CELL = "PUTC";
        public const string SAFE_TILE_INTRO = "STI";
        public const string COLLECTION_USER_COLLECTED = "CUC";
        public const string COLLECTION_POINTS_ACTUAL = "CPA";
        public const string COLLECTION_USER_COLLECTED_CELL = "CUCC";
        public const string GAME_ROOM_EXIT_DATA = "GRED";
        /// <summary>
        /// ClosePacketParams sends it as the int field ETG. An ETG that nobody sets is 0, which
        /// equals GameExitType.GAME_INTERNAL, so a missing reason can't be told from that one.
        /// </summary>
        public const string GAME_EXIT_TYPE = "ETG";
        public const string ADD_FRIEND_NUDGE_CONDITION = "FRNT";
        public const string VANTOR_ACTION = "VTRAR";
        public const string EVENT_MULTIPLIER = "EM";
        public const string FEATURE_MULTIPLIER_DATA = "FD";
        public const string MULTIPLIER_VALUE = "MLT";
        public const string GAME_PLAYER_TOKEN = "GPT";
        public const string MATCH_COUNT = "MC";
        public const string CNT = "CNT";
        /// <summary>
        /// Holds an object, not a number: the count is under CNT inside it. Without the object,
        /// Like stays null in GameResultSocialUpdatePacket, and so does Likes.
        /// </summary>
        public const string LIKE = "LK";
        public const string CO_OP_EVENT_PROGRESS = "CEP";
        public const string SCOREBOARD_META = "SBM";
        public const string EVENT_MULTIPLIER_PACKET = "EPM";
        public const string PLAYER_PROFILE_INFO = "PPI";
        public const string KICK_REASON_TYPE = "KRT";
        public const string FREE_POWERUP_GRANTED = "FPG";
        public const string ASSET_SELECT_RESPONSE = "ASR";
        public const string UX_CAM_PROPERTIES = "UXP";
        public const string GAME_FEATURE_DATA = "GFD";
        /// <summary>
        /// Sent back by ReconnectPacketParams as a string in its field GFPD.
        /// </summary>
        public const string GAME_FEATURE_PAYLOAD_DATA = "GFPD";
        public const string IN_GAME_FEATURE_KEY = "IGFK";

        public static class LEAGUES
        {
            public const string LEAGUE = "LE";
        }

        public static class FTUE_KEYS
        {
            public const string FTUE_STEPS = "FTS";
            public const string FTUE_GAME_META = "FGM";
            public const string FTUE_V2_PROGRESS = "FTUEP";
            public const string FTUE_V2_REWARD = "FTUE_R";
            public const string FTUE_V2_STEPS_COMPLETED = "FTUEC";
        }
    }
}
