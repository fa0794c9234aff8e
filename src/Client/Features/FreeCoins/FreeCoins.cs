/*
 * Grants free coins from two sources: help for players who can't pay the lowest bet, and a gift
 * for newcomers. FreeCoinsFeature passes what the server tells at login, with receipts and after
 * purchases to the two controllers; the lobby entry, the popup and the auto-show read their state
 * from there. Where both sources apply, help comes first. The newcomers' controller also watches
 * popups: closing the packs without buying leads to the ladder of clips, and closing that leads to
 * the free coins.
 */
namespace Duzu;

/// <summary>Gives coins to players who can't pay the lowest bet. The server says who they are, but may not know yet what they have got since.</summary>
public sealed class BustRecoveryController : AbstractController<BustRecoveryController>
{
    private BustRecoveryDTO m_dto = new();

    /// <summary>
    /// The server's word holds unless the player's purse already covers the first classic 1v1 bet,
    /// which is taken as the lowest. With a lowest bet of 100, 99 coins leave the player eligible
    /// and 100 don't. If the user, the bet configuration or its amounts are missing, the pattern
    /// doesn't match and the server's word stands alone.
    /// </summary>
    public bool EligibleForFreeCoinGrant => m_dto.eligibleForFreeCoinGrant
        && !(UserController.GetCurrentUser()?.BetConfigs.GetValueOrDefault($"{(int)RuleType.CLASSIC}_{(int)GameType.TYPE_1v1}")?.BetAmount is [var lowest, ..]
            && UserController.Instance.Purse.Owned.Coins >= lowest);

    public void SetBustRecoveryDTO(BustRecoveryDTO? data) => m_dto = data ?? m_dto;

    /// <summary>
    /// Eligibility is dropped both after a successful claim and when Gone is called. After any
    /// other failure it stays, so the player can try again.
    /// </summary>
    public async Task ClaimFreeCoins(Button button, Frame from)
    {
        if (await Claim.Take<BustRecoveryGrantResponse>(button, "/user/bustRecovery/claimFreeCoins", from: from,
                more: new() { Gone = () => m_dto = new() }) != null)
            m_dto = new();
    }
}

/// <summary>
/// Offers something to newcomers who haven't paid yet. Whoever closes the packs without buying is led to the ladder of clips, and from there to some
/// coins for the table that they were about to choose.
/// </summary>
public sealed class NewPlayerEarlyRewardGrantController : AbstractController<NewPlayerEarlyRewardGrantController>
{
    private const string LadderEntry = "clip_ladder";
    private const float UntilFreeCoins = .5f;
    private static readonly int packs_ = POPUPS.Hash("NewPlayerIapPopup"), ladder_ = POPUPS.Hash("AdsMilestonePopup");

    private readonly PopupShowSession adsPopupSession = new(), freeCoinsPopupSession = new();
    /// <summary>
    /// The first is the server's word on the gift; the second tells whether a pack was bought since
    /// the packs were last opened.
    /// </summary>
    private bool stillEligibleToClaim, hasBought_;

    public NewPlayerRewardGrantConfig Config { get; private set; } = new();

    public static bool isFeatureOn => ExperimentController.Variant(ExperimentNames.DUZU_NEW_IAP_POPUP) > 1;
    /// <summary>The first offer that fits the player.</summary>
    private static newPlayerEarlyRewardGrantData? Fitting(List<newPlayerEarlyRewardGrantData> offers) =>
        offers.Find(offer => Utils.IsUserPassingClientConditions(offer.clientConditions ?? JSONNode.None));
    private newPlayerEarlyRewardGrantData? GetAdsConfig() => Fitting(Config.adsConfigList);
    /// <summary>
    /// Null means that there is no gift now, either because the server has withdrawn it or because
    /// no offer fits the player.
    /// </summary>
    public newPlayerEarlyRewardGrantData? GetFreeCoinsConfig() => stillEligibleToClaim ? Fitting(Config.freeCoinsConfigList) : null;

    private static LobbyEntry? Ladder => LobbyEntries.All.FirstOrDefault(entry => entry.Name == LadderEntry && LobbyEntries.Ask(entry.IsThere));
    private bool canShowAdsLadder => isFeatureOn && SceneController.Instance.IsInLobby() && Ladder != null && GetAdsConfig() is { } limits
        && adsPopupSession.CanPopupBeShown(limits.life_time_frequency, limits.session_frequency, DuzuCache.EarlyPayerAdsKey);
    private bool canShowFreeCoins => isFeatureOn && SceneController.Instance.IsInLobby() && OnlineGameStartPopupResolver.IsActive()
        && GetFreeCoinsConfig() is { } limits
        && freeCoinsPopupSession.CanPopupBeShown(limits.life_time_frequency, limits.session_frequency, DuzuCache.EarlyPayerFreeCoinsGrantKey);

    protected override void Initialize()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, OnPopup);
    }

    /// <summary>
    /// The server may send just one of the two values; a null leaves what was known before.
    /// </summary>
    public void OnLogin(NewPlayerEarlyRewardGrant told)
    {
        Config = told.config ?? Config;
        stillEligibleToClaim = told.isFreeCoinGrantAvailable ?? stillEligibleToClaim;
    }

    public void SetIsEligibleToClaim(bool isEligibleToClaim) => stillEligibleToClaim = isEligibleToClaim;

    /// <summary>
    /// Or-ing keeps an earlier purchase: true followed by a failed attempt stays true until the
    /// packs open again.
    /// </summary>
    private void OnPurchase(string pack, bool isBought) => hasBought_ |= isBought;

    /// <summary>
    /// Opening the packs resets hasBought_, so the second branch sees them closing. Nothing follows
    /// if a pack was bought or IsHelpWanted says no. A closing ladder counts while LeadsToClips is
    /// set, which CheckCanShowAdsMileStonePopup does before it opens the ladder; a ladder closed
    /// without that flag doesn't bring up the free coins.
    /// </summary>
    private void OnPopup(string name, bool isShown, int hash)
    {
        if (hash == packs_ && isShown) hasBought_ = false;
        else if (hash == packs_ && !hasBought_ && IsHelpWanted) CheckCanShowAdsMileStonePopup();
        else if (hash == ladder_ && !isShown && Packs.LeadsToClips)
        {
            TW.StatsController.CountV2("button", 1, "epp_ads_ladder", "close");
            CheckCanShowFreeCoinsPopup();
        }
    }

    private static EarlyPayerIapController Packs => EarlyPayerIapController.Instance;
    /// <summary>
    /// Whether to offer clips or free coins once the packs are closed: not when the player lacks cash, nor when the packs had opened by themselves.
    /// </summary>
    private static bool IsHelpWanted =>
        PopupController.Instance.GetPopup(packs_, onlyIfActive: false)?.GetComponent<NewPlayerIapPopup>() is not ({ IsForCash: true } or { ShowsItself: true });

    /// <summary>
    /// Tries the ladder first and falls through to the free coins when it can't be shown, be it for
    /// the experiment, the scene, a missing entry or used-up frequency limits.
    /// </summary>
    private void CheckCanShowAdsMileStonePopup()
    {
        if (!canShowAdsLadder)
        {
            CheckCanShowFreeCoinsPopup();
            return;
        }
        DuzuCache.EarlyPayerAdsKey = adsPopupSession.UpdateToCache(DuzuCache.EarlyPayerAdsKey);
        // Must be set before the ladder opens, since OnPopup looks at it when the ladder closes.
        Packs.LeadsToClips = true;
        TW.StatsController.CountV2("button", 1, "lobby_ad");
        Ladder!.Press();
    }

    private void CheckCanShowFreeCoinsPopup()
    {
        Packs.LeadsToClips = false;
        Schedule(() =>
        {
            // Asked after the delay and not before it, because the player may have left the lobby
            // or lost the offer in that half second.
            if (!canShowFreeCoins) return;
            DuzuCache.EarlyPayerFreeCoinsGrantKey = freeCoinsPopupSession.UpdateToCache(DuzuCache.EarlyPayerFreeCoinsGrantKey);
            if (PopupController.Instance.CreateAndGetPopup(POPUPS.FREE_COIN_GRANT_POPUP) is not { } popup) return;
            var player = UserController.GetCurrentUser()!;
            PopupController.Instance.ShowPopup(popup,
                statOverride: new() { class_ = EarlyPayerIapController.GetSourceInfo(), genus = $"{player.Coins}_{player.Level}" });
        }, UntilFreeCoins);
    }

    /// <summary>
    /// The answer to a successful claim decides whether another gift may follow; Gone ends
    /// eligibility at once, and other failures leave it unchanged.
    /// </summary>
    public async Task ClaimFreeCoins(Button button, Frame from)
    {
        if (await Claim.Take<NewPlayerFreeCoinGrantResponse>(button, "/user/newPlayerFreeCoin/claimFreeCoins", from: from,
                more: new() { Gone = () => stillEligibleToClaim = false }) is { } answer)
            stillEligibleToClaim = answer.stillEligible;
    }
}

public sealed class FreeCoinsFeature : Feature
{
    internal static bool IsThere =>
        BustRecoveryController.Instance.EligibleForFreeCoinGrant || NewPlayerEarlyRewardGrantController.Instance.GetFreeCoinsConfig() != null;

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var told = NewPlayerOffers.Read<FreeCoinsLogin>(answer);
        BustRecoveryController.Instance.SetBustRecoveryDTO(told.bustRecoveryDTO);
        if (told.newPlayerEarlyRewardGrantConfig is { } config) NewPlayerEarlyRewardGrantController.Instance.OnLogin(config);
    }

    /// <summary>
    /// A receipt carries just a yes or no for the newcomers' gift, so the offers received at login
    /// stay in place.
    /// </summary>
    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        var told = receipt.Part<FreeCoinsLogin>();
        BustRecoveryController.Instance.SetBustRecoveryDTO(told.bustRecoveryDTO);
        if (told.earlyPlayerFreeCoinGrant is { } isThere) NewPlayerEarlyRewardGrantController.Instance.SetIsEligibleToClaim(isThere);
    }

    public override void OnPurchase(PurchaseResult result)
    {
        if (NewPlayerOffers.Read<FreeCoinsLogin>(result).newPlayerEarlyRewardGrantConfig is { } config)
            NewPlayerEarlyRewardGrantController.Instance.OnLogin(config);
    }

    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "free_coins", Place = LobbyPlace.RewardHub, Priority = 2, FeatureSprite = "Art/coins-small", TitleText = "FREE_COINS_TITLE",
            IsThere = () => IsThere, Badge = () => 1,
            OnCardClick = () => ActionShowPopup.Create(POPUPS.FREE_COIN_GRANT_POPUP).RunAction(),
        },
    ];
}

/// <summary>A gift of coins, so that the next game can begin: help for players who can't pay a bet, or else the gift for newcomers.</summary>
public sealed class FreeCoinGrantPopup : PopupBase, IPopupEnable
{
    /// <summary>
    /// Filled for the newcomers' gift when its amount is above 0. It stays empty when help applies,
    /// when no offer fits, and when the amount is missing or 0.
    /// </summary>
    [Bound] private Label coinsAmount = null!;
    [Bound] private Frame m_collectButton = null!;

    private static BustRecoveryController Help => BustRecoveryController.Instance;
    private static NewPlayerEarlyRewardGrantController Newcomers => NewPlayerEarlyRewardGrantController.Instance;

    // Only the server knows how much players in need get.
    public void OnPopupEnable() =>
        coinsAmount.Text = !Help.EligibleForFreeCoinGrant && Newcomers.GetFreeCoinsConfig()?.free_coin_amount is > 0 and var coins
            ? Utils.GetLocaleNumber(coins)
            : "";

    /// <summary>
    /// Counted before the claim, so the statistics hold the coins from before the gift, and failed
    /// attempts too. Help is chosen over the newcomers' gift by the same test that OnPopupEnable
    /// uses for the label.
    /// </summary>
    private void OnCollectButtonClicked(Button button)
    {
        TW.StatsController.CountV2("button", 1, "free_coin_granted", "collect",
            $"{UserController.GetCurrentUser()!.Coins}_{UserController.GetCurrentUser()!.Level}");
        Log.Watch(Help.EligibleForFreeCoinGrant ? Help.ClaimFreeCoins(button, m_collectButton) : Newcomers.ClaimFreeCoins(button, m_collectButton));
    }
}

/// <summary>Shows free coins by itself: whoever is in need doesn't have to look for help.</summary>
public sealed class FreeCoinsAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FREE_COIN_GRANT_POPUP;
    public int GetPriority() => 390;
    public LobbyWeight Weight => LobbyWeight.Prize;
    /// <summary>
    /// The newcomers' gift isn't asked for here: it shows itself after the packs or the ladder
    /// close, within its own frequency limits.
    /// </summary>
    public bool CanShow() => BustRecoveryController.Instance.EligibleForFreeCoinGrant;
}

public static partial class POPUPS
{
    public static readonly int FREE_COIN_GRANT_POPUP = Add("Popups/Lobby/NewPlayerFreeCoinGrant");
}

public static partial class DuzuCache
{
    /// <summary>How often the ladder of clips has shown itself to a newcomer.</summary>
    public static int EarlyPayerAdsKey { get => earlyPayerAdsKey_.Value; set => earlyPayerAdsKey_.Value = value; }
    /// <summary>
    /// Holds the value that UpdateToCache returns and CanPopupBeShown checks against the limits,
    /// separately for each player.
    /// </summary>
    private static readonly CacheValue<int> earlyPayerAdsKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_ADS_KEY));
    /// <summary>How often the free coins have shown themselves to a newcomer.</summary>
    public static int EarlyPayerFreeCoinsGrantKey { get => earlyPayerFreeCoinsGrantKey_.Value; set => earlyPayerFreeCoinsGrantKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerFreeCoinsGrantKey_ = Number(PerPlayer(CacheKeys.EARLY_PAYER_PROPENSITY_FREE_REWARD_KEY));
}
