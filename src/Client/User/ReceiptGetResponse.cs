namespace Duzu;

/// <summary>
/// The server's snapshot of a player's balances and progress, fetched after games and purchases and carried by many
/// features' own answers, which derive from it. What an answer leaves out stays null, so that nothing is set to 0 by silence.
/// </summary>
public partial class ReceiptGetResponse
{
    /// <summary>The answer as it came, from which features read their own keys.</summary>
    [NonSerialized] public JSONNode Node = JSONNode.None;

    /// <summary>Opaque: handed back as it came when a game is joined.</summary>
    [NonSerialized] public string? Receipt;
    [NonSerialized] public long? Coins, Cash, xp;
    [NonSerialized] public int? avatarId;
    [NonSerialized] public ProfileMeta? profileMeta;
    [NonSerialized] public List<GameServerMappingInfo>? gameServerMapping;
    public string liveServerAddress = "";
    [NonSerialized] public StringBetConfigDictionary duzuBets = [];
    [NonSerialized] public List<string>? inbox_virals, popupDataV2;
    [NonSerialized] public JailingData? jailingData;
    public long jackpot_default_betamount, piggy_wallet;

    public PromoData? popupData;


    // As they came, for the features that own them.
    public JSONNode questInventory = JSONNode.None, fragmentAssetProgress = JSONNode.None;

    private static readonly KeyReaders<ReceiptGetResponse> keys_ = new()
    {
        { "rcpt", (r, n) => r.Receipt = n.Text },
        { "rcptChips", (r, n) => r.Coins = Number(n) },
        { "gemsCount", (r, n) => r.Cash = Number(n) },
        { "gameServerMapping", (r, n) => r.gameServerMapping = GameServerMappingInfo.List(n) },
        { "duzuBets", (r, n) => r.duzuBets = UserGetResponseData.ReadBets(n["newBets"]) },
        { "inbox_virals", (r, n) => r.inbox_virals = [.. n.Texts()] },
        { "popupDataV2", (r, n) => r.popupDataV2 = [.. n.Texts()] },
        { "jailingData", (r, n) => r.jailingData = Records.Read<JailingData>(n) },
        { "sn_avatar_id", (r, n) => r.avatarId = n.Int },
        { "xp", (r, n) => r.xp = Number(n) },
        { "profileMeta", (r, n) => r.profileMeta = new(n) },
    };

    /// <summary>A balance counts only as a JSON number.</summary>
    internal static long? Number(JSONNode node) => node.Kind == JSONKind.Number ? node.Long : null;

    public virtual void Deserialize(JSONNode node)
    {
        Node = node;
        keys_.Read(this, node);
    }
}
