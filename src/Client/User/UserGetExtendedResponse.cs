namespace Duzu;

/// <summary>
/// The second answer of a login: what the features around the game want to know, each part as it came.
/// It is read on a worker thread.
/// </summary>
public sealed class UserGetExtendedResponse : IBackgroundDeserializable
{
    [NonSerialized] public JSONNode dataNode = JSONNode.None;
    [NonSerialized] public JSONNode RecoverCoinConfig = JSONNode.None, EventsMultiplierConfig = JSONNode.None, TournamentLoginData = JSONNode.None;
    [NonSerialized] public BoosterConfigRespone BoosterConfigResponse = new();
    [NonSerialized] public CountryLeaderboard? countryLeaderboard;
    [NonSerialized] public FriendLeaderboard? friendLeaderboard;
    [NonSerialized] public TokkaraPassData? tokkaraPassData;
    [NonSerialized] public TokkaraPassConfigData? TokkaraPassConfigData;
    [NonSerialized] public PowerPlayLoginData? PowerPlayLoginData;
    [NonSerialized] public GemsDropLoginData? GemsDropLoginData;
    [NonSerialized] public LuckyCharmLoginData? LuckyCharmLoginData;
    [NonSerialized] public TkPiggyContriMulResponse? TkContriPiggyMul;
    [NonSerialized] public EligibleOfferMeta? EligibleOfferMetaData;
    [NonSerialized] public AdsMilestoneConfig? adsMilestoneConfig;
    [NonSerialized] public AdsMilestoneRewardInfoDto? adsMilestoneInfo;
    [NonSerialized] public PDBData? PDBConfig;
    [NonSerialized] public Dictionary<string, LbResult> ResultData = [];
    [NonSerialized] public ThemeData? ThemeConfig;
    [NonSerialized] public ChestRewardIntegrationResponse chestRewardIntegration = new();
    [NonSerialized] public string RecoverConfigVersion = "";
    [NonSerialized] public int BidFloorExperimentVariant;
    [NonSerialized] public bool isGuestEligibleForAutoLogin, referralUnCollectedReward, PdbNewGrantFlow;
    [NonSerialized] public Dictionary<string, int> assetPreDownloadVersions = [];
    [NonSerialized] public double OocPackMultiplier = -1;

    private static readonly KeyReaders<UserGetExtendedResponse> keys_ = new()
    {
        { "boosters", (r, n) => r.BoosterConfigResponse.BoosterData = BoostersData.ReadUserData(n) },
        { "tkContriPiggyMul", (r, n) => r.TkContriPiggyMul = Maps.Typed<TkPiggyContriMulResponse>(n) },
        { "lbResult", (r, n) => r.ResultData = Maps.Of(n, Records.Read<LbResult>) },
        { "eligibleOfferMeta", (r, n) => r.EligibleOfferMetaData = EligibleOfferMeta.Deserialize(n) },
        { "recoverCoinConfigVersion", (r, n) => r.RecoverConfigVersion = n.Text },
        { "recoverCoinConfig", (r, n) => r.RecoverCoinConfig = r.RecoverConfigVersion.Length > 0 ? n : JSONNode.None },
        { "themeData", (r, n) => r.ThemeConfig = Records.Read<ThemeData>(n) },
        { "adsMilestoneConfig", (r, n) => (r.adsMilestoneConfig = new()).Deserialize(n) },
        { "adsMilestoneInfo", (r, n) => (r.adsMilestoneInfo = new()).Deserialize(n) },
        { "bidFloorExpVariant", (r, n) => r.BidFloorExperimentVariant = n.Int },
        { "isGuestEligibleForAutoLogin", (r, n) => r.isGuestEligibleForAutoLogin = n.Bool },
        { "pendingUncollectedRewards", (r, n) =>
            {
                r.referralUnCollectedReward = n["referralRewards"].Bool;
            } },
        { "pdbGrantEligible", (r, n) => r.PdbNewGrantFlow = n.Bool },
        { "versions", (r, n) => r.assetPreDownloadVersions = Maps.Ints(n) },
        { "oocPackMultiplier", (r, n) => r.OocPackMultiplier = n.Double },
        { "eventsMultiplierConfig", (r, n) => r.EventsMultiplierConfig = n },
        { "tournamentData", (r, n) => r.TournamentLoginData = n },
        { "chestRewardIntegration", (r, n) => r.chestRewardIntegration = new() { Features = Maps.Typed<Dictionary<string, ChestFeatureIntegration?>>(n)! } },
    };

    /// <summary>What looks at the player, grants something or keeps a configuration.</summary>
    private static readonly KeyReaders<UserGetExtendedResponse> mainThreadKeys_ = new()
    {
        { "tokkaraPassData", (r, n) =>
            {
                (r.tokkaraPassData = new()).Deserialize(n);
                if (n["config"].Exists) r.TokkaraPassConfigData = new(n["config"]);
            } },
        { "friendLBData", (r, n) => r.friendLeaderboard = new(n, UserController.GetCurrentUser()) },
        { "countryLBData", (r, n) => r.countryLeaderboard = new(n, UserController.GetCurrentUser()) },
        { "pdbMeta", (r, n) => r.PDBConfig = PDBData.From(n) },
        { "powerPlayData", (r, n) => r.PowerPlayLoginData = PowerPlayLoginData.Read(n, nameof(UserGetExtendedResponse)) },
        { "gemsDropData", (r, n) => (r.GemsDropLoginData = new()).Deserialize(n) },
        { "luckyCharm", (r, n) => (r.LuckyCharmLoginData = new()).Deserialize(n) },
    };

    public void DeserializeOnBackgroundThread(JSONNode node)
    {
        dataNode = node;
        keys_.Read(this, node);
    }

    public void ApplyMainThreadSideEffects()
    {
        if (assetPreDownloadVersions.Count > 0) DuzuCache.UpdateAssetPreDownloadVersions(assetPreDownloadVersions);
        mainThreadKeys_.Read(this, dataNode);
    }

    public void Deserialize(JSONNode node)
    {
        DeserializeOnBackgroundThread(node);
        ApplyMainThreadSideEffects();
    }
}
