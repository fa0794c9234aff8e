namespace Duzu;

/// <summary>
/// The light receipt, which many answers about the player carry: they derive from it. The back end fills it, and the client's player
/// has it before the caller: neither does anything for it.
/// </summary>
public class GenericReceiptGetResponse : OnlyTaskProgress
{
    /// <summary>Opaque: handed back as it came when a game is joined.</summary>
    [Key("rcpt")] public string? Receipt;
    [Key("rcptChips"), Balance(Balance.Coins)] public long? Coins;
    [Key("gemsCount"), Balance(Balance.Cash)] public long? Cash;
    public OfferedBets? duzuBets;
    /// <summary>
    /// What the table of a running game is told of rewards that were collected, so that they count there. None when the player isn't in it any more.
    /// </summary>
    public string? gameDataHash;
}

/// <summary>
/// All that a player has and may do, asked for after games and purchases. Features have their parts in it; answers of theirs that
/// change much derive from it. What it leaves out stays null, so that nothing is set to 0 by silence.
/// </summary>
public class ReceiptGetResponse : GenericReceiptGetResponse
{
    [Balance(Balance.Xp)] public long? xp;
    [Key("sn_avatar_id")] public int? avatarId;
    public ProfileMeta? profileMeta;
    public string? liveServerAddress;
    public List<GameServerMappingInfo>? gameServerMapping;
    public JailingData? jailingData;
    public List<string>? inbox_virals, popupDataV2;
    public PromoData? popupData;
    public long? piggy_wallet;
}

/// <summary>
/// The bets of each rule and kind of table: rows of the bet, the multiple that it wins, and what else <see cref="T:Duzu.BetConfiguration"/>
/// reads.
/// </summary>
public sealed class OfferedBets
{
    public Dictionary<int, Dictionary<int, double[][]>> newBets = [];
}

/// <summary>The game server for a rule, kind of table and bet; -1 stands for any.</summary>
public sealed class GameServerMappingInfo
{
    public int rule, mode;
    public long betAmount;
    public string host = "", sslHost = "";
}
