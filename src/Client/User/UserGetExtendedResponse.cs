namespace Duzu;

/// <summary>
/// The second answer of a login: what the features around the game want to know, each part as it came.
/// It is read on a worker thread.
/// </summary>
public sealed class UserGetExtendedResponse : IBackgroundDeserializable
{
    [NonSerialized] public JSONNode dataNode = JSONNode.None;
    [NonSerialized] public JSONNode RecoverCoinConfig = JSONNode.None, InteractableThemeConfigData = JSONNode.None,
        BidFloorConfigNode = JSONNode.None,
        BrightSDKConfig = JSONNode.None, popularAssetsNode = JSONNode.None,
        CollectionEvent = JSONNode.None,
        quickSuggestionData = JSONNode.None, CashTreasureTrailConfig = JSONNode.None, EventsMultiplierConfig = JSONNode.None,
        vantorResponse = JSONNode.None, BustRecoveryDTO = JSONNode.None, newPlayerEarlyRewardGrantConfig = JSONNode.None,
        ecpmPotentialPayerConfig = JSONNode.None, mediaSourceInfo = JSONNode.None, TournamentLoginData = JSONNode.None,
        inGameDiceJackpot = JSONNode.None, featureBundleData = JSONNode.None, metaOfferData = JSONNode.None;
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
    [NonSerialized] public InterstitialConfig? InterstitialAdConfig;
    [NonSerialized] public StoreRewardMeta? storeRewardMeta;
    [NonSerialized] public WalletTriggerOfferData? walletTriggerOfferData;
    [NonSerialized] public FirstTimeOfferData? firstTimeOfferData;
    [NonSerialized] public RateUsConfig? rateUsConfig;
    [NonSerialized] public GameIapNudgeConfig? gameIapNudgeConfig;
    [NonSerialized] public EventHubClientData? eventHubClientData;
    [NonSerialized] public LobbySaleButtonData? LobbySaleButtonData;
    [NonSerialized] public PDBData? PDBConfig;
    [NonSerialized] public Dictionary<string, LbResult> ResultData = [];
    [NonSerialized] public ThemeData? ThemeConfig;
    [NonSerialized] public EventHubChestLoginData? EventHubChestLoginData;
    [NonSerialized] public ChestRewardIntegrationResponse chestRewardIntegration = new();
    [NonSerialized] public string RecoverConfigVersion = "";
    [NonSerialized] public int BidFloorExperimentVariant, BidFloorConfigVersionFromServer, BidFloorAutoRetryExperimentVariant, freePowerupCooldown;
    [NonSerialized] public bool isGuestEligibleForAutoLogin, referralUnCollectedReward, PdbNewGrantFlow, IsUserEligibleForInmobiAds;
    [NonSerialized] public Dictionary<string, bool> pendingUncollectedRewards = [];
    [NonSerialized] public Dictionary<string, int> assetPreDownloadVersions = [];
    [NonSerialized] public double OocPackMultiplier = -1;
    [NonSerialized] public long CashSpentForPurr;

    private static readonly KeyReaders<UserGetExtendedResponse> keys_ = new()
    {
        { "boosters", (r, n) => r.BoosterConfigResponse.BoosterData = BoostersData.ReadUserData(n) },
        { "tkContriPiggyMul", (r, n) => r.TkContriPiggyMul = Maps.Typed<TkPiggyContriMulResponse>(n) },
        { "lbResult", (r, n) => r.ResultData = Maps.Of(n, Records.Read<LbResult>) },
        { "eligibleOfferMeta", (r, n) => r.EligibleOfferMetaData = EligibleOfferMeta.Deserialize(n) },
        { "recoverCoinConfigVersion", (r, n) => r.RecoverConfigVersion = n.Text },
        { "recoverCoinConfig", (r, n) => r.RecoverCoinConfig = r.RecoverConfigVersion.Length > 0 ? n : JSONNode.None },
        { "themeData", (r, n) => r.ThemeConfig = Records.Read<ThemeData>(n) },
        { "interactable", (r, n) => r.InteractableThemeConfigData = n },
        { "adsMilestoneConfig", (r, n) => (r.adsMilestoneConfig = new()).Deserialize(n) },
        { "adsMilestoneInfo", (r, n) => (r.adsMilestoneInfo = new()).Deserialize(n) },
        { "intrstlConfig", (r, n) => r.InterstitialAdConfig = Records.Read<InterstitialConfig>(n) },
        { "bidFloorExpVariant", (r, n) => r.BidFloorExperimentVariant = n.Int },
        { "bidFloorConfigVersion", (r, n) => r.BidFloorConfigVersionFromServer = n.Int },
        { "bidFloorConfig", (r, n) => r.BidFloorConfigNode = n },
        { "bidFloorAutoRetryExpVariant", (r, n) => r.BidFloorAutoRetryExperimentVariant = n.Int },
        { "storeRewardMeta", (r, n) => r.storeRewardMeta = Maps.Typed<StoreRewardMeta>(n) },
        { "brightSDK", (r, n) => r.BrightSDKConfig = n },
        { "isGuestEligibleForAutoLogin", (r, n) => r.isGuestEligibleForAutoLogin = n.Bool },
        { "pendingUncollectedRewards", (r, n) =>
            {
                r.pendingUncollectedRewards = Maps.Of(n, pending => pending.Bool);
                r.referralUnCollectedReward = n["referralRewards"].Bool;
            } },
        { "pdbGrantEligible", (r, n) => r.PdbNewGrantFlow = n.Bool },
        { "isUserEligibleForInmobiAds", (r, n) => r.IsUserEligibleForInmobiAds = n.Bool },
        { "versions", (r, n) => r.assetPreDownloadVersions = Maps.Ints(n) },
        { "popularAssets", (r, n) => r.popularAssetsNode = n },
        { "walletTriggerOffer", (r, n) => r.walletTriggerOfferData = Records.Read<WalletTriggerOfferData>(n) },
        { "fto", (r, n) => r.firstTimeOfferData = Records.Read<FirstTimeOfferData>(n) },
        { "rateUsConfig", (r, n) => r.rateUsConfig = Maps.Typed<RateUsConfig>(n) },
        { "gameIapNudgeConfig", (r, n) => r.gameIapNudgeConfig = Maps.Typed<GameIapNudgeConfig>(n) },
        { "oocPackMultiplier", (r, n) => r.OocPackMultiplier = n.Double },
        { "cash_spent_for_purr", (r, n) => r.CashSpentForPurr = n.Long },
        { "CE", (r, n) => r.CollectionEvent = n },
        { "quickSuggest", (r, n) => r.quickSuggestionData = n },
        { "cashTreasureTrailConfig", (r, n) => r.CashTreasureTrailConfig = n },
        { "eventsMultiplierConfig", (r, n) => r.EventsMultiplierConfig = n },
        { "eventHubData", (r, n) => r.eventHubClientData = Maps.Typed<EventHubClientData>(n) },
        { "eventhubChest", (r, n) => r.EventHubChestLoginData = EventHubChestLoginData.Deserialize(n) },
        { "lobbySaleButtonUrl", (r, n) => r.LobbySaleButtonData = new(n.Text) },
        { "vantor", (r, n) => r.vantorResponse = n },
        { "bustRecoveryDTO", (r, n) => r.BustRecoveryDTO = n },
        { "newPlayerEarlyRewardGrantConfig", (r, n) => r.newPlayerEarlyRewardGrantConfig = n },
        { "ecpmPotentialPayerConfig", (r, n) => r.ecpmPotentialPayerConfig = n },
        // The key is spelt like this.
        { "blcokInterstitalAdInfoConfig", (r, n) => r.mediaSourceInfo = n },
        { "tournamentData", (r, n) => r.TournamentLoginData = n },
        { "chestRewardIntegration", (r, n) => r.chestRewardIntegration = new() { Features = Maps.Typed<Dictionary<string, ChestFeatureIntegration?>>(n)! } },
        { "free_powerup_cooldown", (r, n) => r.freePowerupCooldown = n.Int },
        { "inGameDiceJackPot", (r, n) => r.inGameDiceJackpot = n },
        { "featureBundles", (r, n) => r.featureBundleData = n },
        { "metaOfferData", (r, n) => r.metaOfferData = n },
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
        DuzuCache.BidFloorExperimentVariant = BidFloorExperimentVariant;
        DuzuCache.BidFloorAutoRetryExperimentVariant = BidFloorAutoRetryExperimentVariant;
    }

    public void Deserialize(JSONNode node)
    {
        DeserializeOnBackgroundThread(node);
        ApplyMainThreadSideEffects();
    }
}
