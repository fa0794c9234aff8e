/*
 * Plugs the referral programme into the game's shared machinery. The rows declare its orb rewards,
 * link routes, server document, lobby entries and a listener for news, and the overrides pass
 * answers from login, receipts and grants to the controllers. PromoController looks after friends'
 * codes and uncollected rewards, RewardGrantController after social links, and ReferralController
 * after the programme itself. The class holds no state: badges, texts and conditions are lambdas
 * that ask the controllers when they're called.
 */
namespace Duzu;

public sealed class ReferralFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        // Orbs, with which players pay in the referral store.
        new CountedReward("blueOrbs", "Art/orb-blue", "REFERRAL_BLUE_ORBS") { Order = 3, Rarity = "COMMON", Sign = "" },
        new CountedReward("goldOrbs", "Art/orb-gold", "REFERRAL_GOLD_ORBS") { Order = 4, Sign = "" },
        new LinkRoute(SecureLinkController.CUSTOM_ENCRYPTED_DATA, (data, link) =>
        {
            // Data that gives no payload ends the route here, before the code in "r" is handed
            // over for claiming.
            if (SecureLinkController.DecodeAndDecrypt(data) is not { } payload) return;
            SecureLinkController.ConsumeDeeplinkPayload(payload);
            PromoController.ClaimLater(link.GetValueOrDefault("r", ""));
        }) { Order = -1 },
        new LinkRoute("rg", (campaign, _) =>
        {
            TW.StatsController.CountV2("click", 1, "social_reward", campaign);
            Log.Watch(RewardGrantController.Instance.OnSocialLinkCode(campaign));
        }) { NeedsLobby = true, Order = 5 },
        new ServerDocument("LinkConfiguration", "linkConfigVersion", "tw:t:LinkConfigVersion")
            { Document = "linkConfig", Version = "linkConfig.version", IsNumbered = true, Take = links => LinkConfigController.Instance.Take(links) },
        new Vantor.VantorFeatureEntry<ReferralController> { featureId = FEATURE_URI.Referral, featureName = "referral", UITitle = "REFERRAL_TITLE" },
        new LobbyEntry
        {
            Name = "referral_programme", Place = LobbyPlace.Hub, FeatureSprite = "Art/orb-gold", TitleText = "REFERRAL_TITLE",
            IsThere = () => ReferralFeaturePromo.IsDue,
            Badge = () => ReferralController.Instance.GetRewardToCollectCount(),
            CanShowRedDot = () => News.Type == LobbyToolTipType.NEW_FRIENDS_JOINED,
            News = () => News is { Type: not LobbyToolTipType.NONE } news
                ? new($"referral_{news.Type}_{news.RedDotCount}", ReferralFeaturePromo.TokenOf(news.Type)) { Args = new() { ["NUM"] = $"{news.RedDotCount}" } }
                : null,
            OnCardClick = () => ReferralController.Instance.ShowPopup("lobby",
                News.Type is LobbyToolTipType.COLLECT_REWARDS or LobbyToolTipType.HELP_REFEREE ? PopupTabType.TASK : PopupTabType.INVITE),
        },
        new Hears<ReferralNews>(_ => PromoController.Instance.FetchUncollected()),
        new LobbyEntry
        {
            Name = "referral", Place = LobbyPlace.RewardHub, Priority = -1, FeatureSprite = "Art/invite", TitleText = "REFERRAL_TITLE",
            IsThere = () => PromoController.Instance.Rewards.Count > 0,
            Amount = () => PromoController.Instance.Rewards.FirstOrDefault(reward => reward.type == TokkaraPassReward.RewardType.coins)?.point ?? 0,
            OnCardClick = () => ActionShowPopup.Create(POPUPS.REFERAL_POPUP).RunAction(),
        },
    ];

    /// <summary>
    /// Worked out anew at each read, so badge, text and the tab that opens follow the present
    /// state. Three new friends give the news id "referral_NEW_FRIENDS_JOINED_3"; a fourth changes
    /// the id.
    /// </summary>
    private static LobbyToolTipData News => ReferralController.Instance.GetLobbyToolTipData();

    public override void OnGranted(DuzuRewards rewards)
    {
        var (blue, gold) = (rewards.Count("blueOrbs"), rewards.Count("goldOrbs"));
        // Grants without orbs stop here, or each of them would make the service connect again for
        // nothing. With one kind only, the other is updated by 0.
        if (blue == 0 && gold == 0) return;
        Vantor.VantorController.Instance.UpdateBlueOrbs(blue);
        Vantor.VantorController.Instance.UpdateGoldOrbs(gold);
        // The number that the server told before this answer may have had these orbs already: it's asked for anew.
        Vantor.VantorController.Instance.SendVantorServiceConnect();
    }

    public override void OnLogin(UserGetResponse answer)
    {
        // An offline answer reaches neither controller, so nothing is read from its parts.
        if (answer.OfflineUser) return;
        PromoController.Instance.OnUserGetResponse(answer.user.Part<ReferralLogin>());
        RewardGrantController.Instance.OnUserGetResponse(answer.user.Part<RewardLinksLogin>());
    }

    /// <summary>
    /// Gives PromoController its chance to claim once the lobby is there; the link row above only
    /// hands the code over for later.
    /// </summary>
    public override void OnLobby(LobbyComponent lobby) => PromoController.ClaimWhenFree();

    public override void OnReceipt(ReceiptGetResponse receipt) => PromoController.Congratulate(receipt.Part<ReferralLogin>().friendRefCodeData);

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        // Fetches only when the server flags waiting rewards. ReferralNews leads to the same fetch
        // during play.
        if (answer.Part<ReferralExtendedLogin>().pendingUncollectedRewards.referralRewards) PromoController.Instance.FetchUncollected();
    }
}
