namespace Duzu;

/// <summary>Small packs of coins and cash, for players who haven't paid yet and for players who have run out of something.</summary>
public sealed class EarlyPayerIapController : AbstractController<EarlyPayerIapController>
{
    private readonly PopupShowSession iapPopupSession = new();
    private readonly Dictionary<string, List<TokkaraPassReward>> iapRewards = [];
    private EarlyPayerPacks.Document config_ = new();
    private List<IapConfigEarlyPayerPropensity> iapConfigs = [];
    private bool isEligibleForNewEppPacks_, isNudgeWanted_;
    private float coinMultiplier_ = 1, cashMultiplier_ = 1;

    /// <summary>The first set whose conditions the player meets.</summary>
    public IapConfigEarlyPayerPropensity? GetIapConfig() => iapConfigs.Find(set => Utils.IsUserPassingClientConditions(set.clientConditions ?? JSONNode.None));
    /// <summary>How the invented number of purchases grows, which a hint at the table names; null on servers that tell the true number.</summary>
    public ClientNudgeConfigGameScene? nudgeConfig => config_.nudgeData;
    /// <summary>The pack that is offered at tables, where the server wants that.</summary>
    public string nudgePkgId { get; private set; } = "";
    internal EppIapPack? NudgePack =>
        isNudgeWanted_ && canShowIAP && nudgePkgId.Length > 0
            ? GetIapConfig()?.packs.Find(pack => pack.pkgId == nudgePkgId && iapRewards.ContainsKey(pack.pkgId)) : null;
    /// <summary>Whether players who close the packs without buying are led to the ladder of clips.</summary>
    public bool LeadsToClips { get; set; }
    /// <summary>The contents by pack.</summary>
    public IReadOnlyDictionary<string, List<TokkaraPassReward>> FetchIAPrewards() => iapRewards;
    /// <summary>Whether a pack brings at least this amount.</summary>
    internal bool Holds(EppIapPack pack, long amount) => iapRewards.GetValueOrDefault(pack.pkgId)?.Exists(reward => reward.point >= amount) == true;
    public bool isEligibleForNewEppPacks => Offered(EppIapPack.Epp).Count > 0;
    /// <summary>Whether the offer may show itself now: the server limits how often it does in a login, and in all.</summary>
    public bool canShowIAP =>
        ExperimentController.Variant(ExperimentNames.DUZU_NEW_IAP_POPUP) > 1 && PopupPacks.Count > 0 && GetIapConfig() is { } set
            && iapPopupSession.CanPopupBeShown(set.life_time_frequency, set.session_frequency, DuzuCache.EarlyPayerIapKey);

    /// <summary>The packs for newcomers or, where there are none, all of the set.</summary>
    internal List<EppIapPack> PopupPacks => Sellable(isEligibleForNewEppPacks_ ? EppIapPack.Epp : "");

    /// <param name="purchaseType">The kind of pack, such as <see cref="EppIapPack.Cash"/>.</param>
    public List<EppIapPack> Offered(string purchaseType) => isEligibleForNewEppPacks_ ? Sellable(purchaseType) : [];

    /// <summary>The packs that can be sold: those whose contents are known, and whose pictures are here.</summary>
    private List<EppIapPack> Sellable(string purchaseType) => GetIapConfig()?.GetPacks(purchaseType)
        .FindAll(pack => iapRewards.TryGetValue(pack.pkgId, out var rewards) && rewards.TrueForAll(RewardAssets.EnsureAssetAvailable)) ?? [];

    /// <summary>Offers a player who can't pay a table's bet the small packs, or else the usual help.</summary>
    public void ShowInsufficientCoins(long betAmount, string context)
    {
        if (canShowIAP && !isEligibleForNewEppPacks_)
            ActionController.Instance.RunActionOnCondition(ActionShowNewIAPPopup.Create("", ignoreFrequency: true, lacksCoins: true),
                SceneController.Instance.IsLobbyLoaded);
        else ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, betAmount, true, context).RunAction();
    }

    protected override void Initialize() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && pack == nudgePkgId) nudgePkgId = "";
    }

    public void OnPurchase(EarlyPayerPacks? told)
    {
        OnLogin(told);
        // The packs were for players who haven't paid yet, unless the server says something else.
        if (isEligibleForNewEppPacks_ && told?.isEligibleForNewPacks != true) (isEligibleForNewEppPacks_, iapConfigs) = (false, []);
    }

    /// <summary>Stores which pack is offered at tables, unless the player has the packs for newcomers.</summary>
    public void OnReceipt(ReceiptGetResponse receipt)
    {
        if (!isEligibleForNewEppPacks_) nudgePkgId = receipt.Node["earlyPlayerIapNudgeConfig"]["pkgId"].Text;
    }

    public void OnLogin(EarlyPayerPacks? told)
    {
        if (told == null) return;
        config_ = told.config ?? config_;
        (isEligibleForNewEppPacks_, coinMultiplier_, cashMultiplier_) =
            (told.isEligibleForNewPacks ?? isEligibleForNewEppPacks_, told.coinMultiplier ?? coinMultiplier_, told.cashMultiplier ?? cashMultiplier_);
        iapConfigs = config_.iapConfigList ?? [];
        if (told.clientNudgeConfig is { IsObject: true } nudge) (isNudgeWanted_, nudgePkgId) = (true, nudge["pkgId"].Text);
        if (isEligibleForNewEppPacks_ && GetIapConfig()?.GetPacks(EppIapPack.Epp) is { Count: > 0 } packs) nudgePkgId = packs.Take(3).Last().pkgId;
        iapRewards.Clear();
        foreach (var pack in config_.iap_reward_config?.Packs ?? [])
            iapRewards.TryAdd(pack.packageId_, [.. pack.Rewards.SelectMany(TokkaraPassReward.DeserializeBulk).Select(Multiplied)]);
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. iapConfigs.SelectMany(set => set.packs).Select(pack => BundleController.ProductOf(pack.pkgId, pack.title, pack.prices))],
        });
    }

    private TokkaraPassReward Multiplied(TokkaraPassReward reward)
    {
        if (reward.type == TokkaraPassReward.RewardType.coins) reward.point = (int)(reward.point * coinMultiplier_);
        if (reward.type == TokkaraPassReward.RewardType.cash) reward.point = (int)(reward.point * cashMultiplier_);
        return reward;
    }

    /// <summary>Where the player sees the offer, for statistics.</summary>
    public static string GetSourceInfo() => PopupController.Instance.IsActive(POPUPS.ONLINE_GAME_POPUPV4)
        || PopupController.Instance.IsActive(POPUPS.ONLINE_GAME_NEW_POPUP)
        ? "start_button"
        : Match.Last is { Initialized: true } last ? last.FinalRank == 1 ? "game_won" : "game_lost" : "lobby";

    public TrackingData GetPopupTrackingData(string statsInfo)
    {
        var (count, player) = (DuzuCache.EarlyPayerIapKey, UserController.GetCurrentUser());
        return new()
        {
            class_ = GetSourceInfo(), family = statsInfo.Length > 0 ? $"{statsInfo}_{count}" : $"{count}",
            genus = $"{count}_{player?.Coins}_{player?.Level}",
        };
    }

    public void CountShown() => DuzuCache.EarlyPayerIapKey = iapPopupSession.UpdateToCache(DuzuCache.EarlyPayerIapKey);
}

/// <summary>
/// What newcomers are offered. The server sends the document only when it has another version; <see cref="Read{T}"/> adds the kept one to other answers.
/// </summary>
public static class NewPlayerOffers
{
    private sealed class Parser : IConfigParser<JSONNode>
    {
        public JSONNode ParseConfig(JSONNode node) => node;
    }

    private static JsonConfigHandler<JSONNode> Handler => JsonConfigHandler<JSONNode>.CreateSingleton(new("new_player_early_reward_grant"), new Parser());
    public static string Version => Handler.LastLoadedVersion();

    public static T Read<T>(SharedAnswer answer) where T : new()
    {
        if (answer.Node["newPlayerEarlyRewardGrantConfig"] is { IsObject: true } offers)
        {
            if (!offers["config"].IsObject)
            {
                if (Handler.Config == null) Handler.PreLoad();
                if (Handler.Config is { } kept) offers["config"] = kept;
            }
            else if (!ReferenceEquals(offers["config"], Handler.Config)) Handler.ReplaceAndSaveNewConfig(offers["config"]);
        }
        return answer.Part<T>();
    }
}

public sealed class EarlyPayerFeature : Feature
{
    public override IEnumerable<object> Rows => [earlyPacksEntry_];

    public override void AddExtendedParams(Dictionary<string, string> form) => form["early_payer_propensity_check_version"] = NewPlayerOffers.Version;
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        EarlyPayerIapController.Instance.OnLogin(NewPlayerOffers.Read<EarlyPayerLogin>(answer).newPlayerEarlyRewardGrantConfig);
    public override void OnReceipt(ReceiptGetResponse receipt) => EarlyPayerIapController.Instance.OnReceipt(receipt);
    public override void OnPurchase(PurchaseResult result) =>
        EarlyPayerIapController.Instance.OnPurchase(NewPlayerOffers.Read<EarlyPayerLogin>(result).newPlayerEarlyRewardGrantConfig);

    private static readonly LobbyEntry earlyPacksEntry_ = new()
    {
        Name = "early_packs", Place = LobbyPlace.Offer, FeatureSprite = "Art/bag-coins", TitleText = "SPECIAL_OFFER_TOKEN", Colour = "berry",
        IsThere = () => EarlyPayerIapController.Instance.isEligibleForNewEppPacks,
        OnCardClick = ActionShowNewIAPPopup.Create("", ignoreFrequency: true).RunAction,
    };
}

public static partial class DuzuCache
{
    /// <summary>How often the packs have shown themselves.</summary>
    public static int EarlyPayerIapKey { get => earlyPayerIapKey_.Value; set => earlyPayerIapKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerIapKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_IAP_KEY));

    public static EPPTooltipPurchases? EPPTooltipPurchaseCache { get => eppTooltipPurchaseCache_.Value; set => eppTooltipPurchaseCache_.Value = value; }
    private static readonly CacheValue<EPPTooltipPurchases?> eppTooltipPurchaseCache_ = Record<EPPTooltipPurchases>(PerPlayer("tw:t:epp_tool_tip_amt:"));
}
