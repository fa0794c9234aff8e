namespace Duzu;

/// <summary>
/// The server's snapshot of a player's balances and progress, fetched after games and purchases and carried by many
/// features' own answers, which derive from it. What an answer leaves out stays null, so that nothing is set to 0 by silence.
/// </summary>
public partial class ReceiptGetResponse
{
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

    public long daily_bonus_value, next_daily_bonus, dlb_off;
    public bool daily_bonus_granted;
    public long jackpot_default_betamount, piggy_wallet, piggy_reset_timer, piggy_time_full;
    public int piggy_timer_level;
    [NonSerialized] public bool? isLuckySpinnerAvailable;
    [NonSerialized] public string QuestConfigVersion = "";

    public PromoData? popupData;
    public DailyBonusMeta bMeta = new();
    public RefFriendData friendRefCodeData = new();
    public TaskProgress taskProgress = new();
    [NonSerialized] public StarterQuestStatus? StarterQuest;
    [NonSerialized] public EligibleOfferMeta? EligibleOfferMetaData;

    [NonSerialized] public Achievement? AchievementData;
    [NonSerialized] public DailyChallengeData? dailyChallengeData;
    [NonSerialized] public Dictionary<string, DuzuEvent> EventsData = [];
    [NonSerialized] public MiniEventsData? miniEventsData;
    [NonSerialized] public TokkaraPassData? tokkaraPassData;
    [NonSerialized] public LuckySpinnerUserData? LuckySpinnerUserData;
    [NonSerialized] public PowerPlayLoginData? PowerPlayLoginData;

    // As they came, for the features that own them.
    public JSONNode questInventory = JSONNode.None, fragmentAssetProgress = JSONNode.None;
    public PurchaseMeta[] purchaseNotifyData = [];
    [NonSerialized] public JSONNode QuestConfig = JSONNode.None, voiceChatBalance = JSONNode.None;

    private static readonly KeyReaders<ReceiptGetResponse> keys_ = new()
    {
        { "rcpt", (r, n) => r.Receipt = n.Text },
        { "starterQuest", (r, n) => r.StarterQuest = StarterQuestStatus.Deserialize(n) },
        { "questConfig", (r, n) => (r.QuestConfigVersion, r.QuestConfig) = UserGetResponseData.VersionedObject(n, "tolviVersion") },
        { "rcptChips", (r, n) => r.Coins = Number(n) },
        { "gemsCount", (r, n) => r.Cash = Number(n) },
        { "dailyChallengeData", (r, n) => r.dailyChallengeData = n.IsObject ? DailyChallengeData.DeserializeNewEntries(n) : null },
        { "eventData", (r, n) => r.EventsData = DuzuEvent.Map(n) },
        { "eligibleOfferMeta", (r, n) => r.EligibleOfferMetaData = EligibleOfferMeta.Deserialize(n) },
        { "gameServerMapping", (r, n) => r.gameServerMapping = GameServerMappingInfo.List(n) },
        { "duzuBets", (r, n) => r.duzuBets = UserGetResponseData.ReadBets(n["newBets"]) },
        { "inbox_virals", (r, n) => r.inbox_virals = [.. n.Texts()] },
        { "popupDataV2", (r, n) => r.popupDataV2 = [.. n.Texts()] },
        { "jailingData", (r, n) => r.jailingData = Records.Read<JailingData>(n) },
        { "sn_avatar_id", (r, n) => r.avatarId = n.Int },
        { "xp", (r, n) => r.xp = Number(n) },
        { "voiceChatBalanceInfo", (r, n) => r.voiceChatBalance = n },
        { "luckySpinnerUserData", (r, n) => r.LuckySpinnerUserData = new(n) },
        { "isLuckySpinnerAvailable", (r, n) => r.isLuckySpinnerAvailable = n.Bool },
        { "miniEventsData", (r, n) => r.miniEventsData = MiniEventsData.From(n) },
        { "tokkaraPassData", (r, n) => (r.tokkaraPassData = new()).Deserialize(n) },
        { "profileMeta", (r, n) => r.profileMeta = new(n) },
        { "powerPlayData", (r, n) => r.PowerPlayLoginData = PowerPlayLoginData.Read(n, nameof(ReceiptGetResponse)) },
    };

    /// <summary>A balance counts only as a JSON number.</summary>
    internal static long? Number(JSONNode node) => node.Kind == JSONKind.Number ? node.Long : null;

    public virtual void Deserialize(JSONNode node)
    {
        AchievementData = AchievementAPIResponse.Read(node);
        keys_.Read(this, node);
    }
}
