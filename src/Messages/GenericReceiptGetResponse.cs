namespace Duzu;

/// <summary>
/// The light receipt: what the player owns after a call. Answers that carry it derive from it. The back end fills it, and the client takes it before
/// the caller gets the answer: neither needs any code for that.
/// </summary>
public class GenericReceiptGetResponse : OnlyTaskProgress
{
    /// <summary>A text that the client hands back, as it came, when it joins a game.</summary>
    [Key("rcpt")] public string? Receipt;
    [Key("rcptChips"), Balance(Balance.Coins)] public long? Coins;
    [Key("gemsCount"), Balance(Balance.Cash)] public long? Cash;
    public OfferedBets? duzuBets;
    /// <summary>
    /// Confirms a reward to the running game in which it was collected, so that it counts there; null when the player isn't in that game any more.
    /// </summary>
    public string? gameDataHash;
}

/// <summary>
/// All that a player has and may do, asked for after games and purchases. Features add their parts, and derive their own answers from it when these
/// change much. What the server leaves out is null, and stays as it was.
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
