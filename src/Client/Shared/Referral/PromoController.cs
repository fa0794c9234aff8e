using System.Collections;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Codes and links by which players bring their friends, and what both get for it.</summary>
public sealed class PromoController : AbstractController<PromoController>
{
    /// <summary>The server's refusal of a code that it knows, but that isn't for this player.</summary>
    internal const string NoGift = "INVALID_REFERRAL_CODE_TEXT";
    private const string DeepLink = "tokkara://open";

    private ReferralLogin terms_ = new();
    private LobbyTurn? uncollected_;
    private bool hasUncollected_;

    /// <summary>Told when the player may have lost the right to use somebody's code.</summary>
    public News ReferralEligibilityChanged { get; } = new();

    /// <summary>What the player and a friend each get when the friend comes by the player's code.</summary>
    public IReadOnlyList<TokkaraPassReward> Rewards { get; private set; } = [];

    public static string GetUserPromoCode() => UserController.GetCurrentUser()?.PromoCode is { Length: > 0 } code ? code : "N/A";

    public bool CanPlayerEnterPromoCode() => !terms_.hideReferralCode && CanUsePromo(PromotionType.WhatsApp);

    public bool CanUsePromo(PromotionType type) =>
        terms_.promo_data.Of(type) < (ConfigurationController.Instance.BaseConfiguration.PromotionConfig
            .LimitsArr.Find(limit => limit.Type == type)?.Value ?? 0);

    public void OnUserGetResponse(ReferralLogin terms)
    {
        terms_ = terms;
        Rewards = [.. Read(terms.referralMeta.referralRewardMap)];
        if (Rewards.Count == 0 && terms.refGrant > 0) Rewards = [new(RewardType.coins, (int)terms.refGrant)];
        // Said once; it holds until the popup has been seen.
        if (terms.referralMeta.placement > 0) DuzuCache.ReferralPopupPlacement = terms.referralMeta.placement;
        Congratulate(terms.friendRefCodeData);
        ReferralEligibilityChanged.Tell();
    }

    private static IEnumerable<TokkaraPassReward> Read(JSONNode map)
    {
        foreach (var money in new[] { RewardType.coins, RewardType.cash })
            if (map[$"{money}"].Int is > 0 and var amount) yield return new(money, amount);
        if (map.Has("chests")) yield return new(RewardType.chest, map["chests"]["reward"].Entries.Select(tier => tier.Key).FirstOrDefault("GOLD"), 1);
        foreach (var thing in new[] { RewardType.dice, RewardType.frame })
            if (map["assets"]["reward"][$"{thing}"]["id"][0] is { Exists: true } id) yield return new(thing, id.Text, 1);
    }

    /// <summary>Shows the gift that the player has got for coming by a friend's code.</summary>
    internal static void Congratulate(RefFriendData? friend)
    {
        if (friend is { refDataName.Length: > 0 }) LobbyTurn.ShowOnce(LobbyWeight.Prize, () => CongratulateInLobby(friend));
    }

    private static void CongratulateInLobby(RefFriendData friend)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.CONGRATULATION_POPUP) is not { } popup) return;
        popup.GetComponent<CongratulationPopup>()!.SetFriendNameAndReward(friend, Instance.terms_.refGrant);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Says that somebody waits at a table that only a newer version of the game knows.</summary>
    internal static void ShowUpdatePromoPopup()
    {
        if (!SceneController.Instance.IsInLobby()) return;
        var news = new PromoData
        {
            id = "Update", popup_name = "Update", title = "RULE_UPDATE_TOKEN", message = "UPDATE_MESSAGE_TOKEN",
            button_text = "RULE_UPDATE_TOKEN", image = "Art/present",
            url = ConfigurationController.Instance.BaseConfiguration.GoogleAppStoreLink,
        };
        FeatureList.Tell(feature => feature.OnRefused(news));
    }

    // Links

    /// <param name="promoCode">The player's own.</param>
    /// <param name="prc">The code of a private table to which the link leads, too; empty for none.</param>
    public static string GenerateReferralLink(string promoCode, string prc = "") => GenerateReferralLink(promoCode, prc, hasDeepLink: true);
    /// <summary>A link to which <see cref="SecureLinkController"/> adds its encrypted part.</summary>
    public static string GenerateReferralLinkForCoop(string promoCode) => GenerateReferralLink(promoCode, "", hasDeepLink: false);

    private static string GenerateReferralLink(string promoCode, string prc, bool hasDeepLink)
    {
        var query = string.Join('&',
            new[] { ("r", promoCode), ("prc", prc) }.Where(part => part.Item2.Length > 0).Select(part => $"{part.Item1}={Uri.EscapeDataString(part.Item2)}"));
        if (query.Length > 0) query = "?" + query;
        var config = LinkConfigController.Instance.getLinkConfig();
        return ExperimentController.Variant(ExperimentNames.DUZU_REFERRAL_REWARDS) < 2 ? config.baseTokkaraLink + query
            : $"{config.baseReferralLink}?af_xp={config.af_xp}&pid={config.pid}&c={config.campaign}&is_retargeting={config.isRetargeting}"
                + $"{(hasDeepLink ? $"&af_dp={Uri.EscapeDataString(DeepLink + query)}" : "")}&af_channel={config.afChannel}";
    }

    /// <summary>Copies the code: there is no share sheet on a desktop, and the words wait in the clipboard.</summary>
    public static void ShareReferralCode(string place)
    {
        TW.StatsController.CountV2("button", 1, "refer_n_invite", place, "native");
        SoundManager.Instance.PlayClickSound();
        var code = GetUserPromoCode();
        Application.Clipboard = LanguageManager.Instance.GetText("FRIEND_SHARE_MESSAGE", ("CODE", code), ("LINK", GenerateReferralLink(code)));
        Toast.Show("INVITATION_COPIED");
    }

    // Gifts

    /// <summary>Uses somebody's code. With a success both have their gifts: the player sees theirs at once.</summary>
    public async Task<ResponsePayload<EarnChipsResponse>> ClaimPromotionReward(PromotionType type, string code)
    {
        TW.StatsController.CountV2("button", 1, "friends", "referral_bonus_claim", "manage_friends", code);
        var answer = await Receive<EarnChipsResponse>("/earn/chips", new ClaimPromotion { type = $"{(int)type}", code = code },
            gift => new("REFERRAL_WELCOME_TITLE", "REFERRAL_WELCOME_TEXT", new() { ["FRIEND"] = Label.Quote(gift.friend_name) }),
            new("popup", 1, "referral", "referral_invitee", "show", "", ""), validateChecksum: false);
        if (answer.ErrorCode != NetworkController.RETURN_CODE_HOST_UNREACHABLE) DuzuCache.ReferralCode = "";
        if (!answer.Success)
        {
            TW.StatsController.CountV2("debug", 1, "referral_code", "claim_failed");
            return answer;
        }
        if (type == PromotionType.WhatsApp) terms_.promo_data.whatsapp++;
        ReferralEligibilityChanged.Tell();
        // Whoever was brought has tasks from now on.
        Vantor.VantorController.Instance.SendVantorServiceConnect();
        return answer;
    }

    /// <summary>Keeps the friend's code from a link that leads to something else. The gifts for it come in the lobby.</summary>
    public static void ClaimLater(string code)
    {
        if (code.Length == 0) return;
        TW.StatsController.CountV2("debug", 1, "referral_code", "code_" + code);
        DuzuCache.ReferralCode = code;
        ClaimWhenFree();
    }

    /// <summary>
    /// Sends the kept code to the server in each lobby until there is an answer: the session may have begun anew, or the line was down.
    /// </summary>
    internal static void ClaimWhenFree() => LobbyTurn.ShowSoon(static () =>
    {
        if (Instance.CanPlayerEnterPromoCode()) Log.Watch(Instance.ClaimPromotionReward(PromotionType.WhatsApp, DuzuCache.ReferralCode));
        else DuzuCache.ReferralCode = "";
    }, static () => DuzuCache.ReferralCode.Length > 0);

    /// <summary>Shows in the lobby what the player gets for friends who have come by their code.</summary>
    internal void FetchUncollected()
    {
        hasUncollected_ = true;
        (uncollected_ ??= new(() => hasUncollected_, () => Log.Watch(Collect()))).Offer();
    }

    private async Task Collect()
    {
        hasUncollected_ = false;
        var answer = await Receive<ReferralResponse>($"/user/{UserController.GetCurrentUser()?.Pid}/referrals/unCollectedRewards", null, gifts =>
        {
            var words = new Dictionary<string, string> { ["FRIEND"] = Label.Quote(gifts.rewardsUser) };
            if (!int.TryParse(gifts.rewardFriends, out var friends) || friends < 2) return new("REFERRAL_THANKS_TITLE", "BANK_REWARD_INFO_SINGLE", words);
            words["NUM"] = $"{friends - 1}";
            return new("REFERRAL_THANKS_TITLE", "BANK_REWARD_INFO", words);
        }, new("popup", 1, "referrals", "inviter_reward", "show", "", ""));
        // The next visit asks once more.
        if (answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE) FetchUncollected();
    }

    /// <summary>Asks for a gift that no button promises, and shows it with a few words.</summary>
    /// <param name="stats">What is counted when the gift is shown; null for nothing.</param>
    /// <param name="collected">Called when the player has seen the whole gift.</param>
    /// <param name="validateChecksum">Whether an answer without a checksum counts as a failure.</param>
    internal static async Task<ResponsePayload<T>> Receive<T>(string path, object? request, Func<T, AggregatedRewardFlowParams> words,
        TrackingData? stats = null, Action? collected = null, bool validateChecksum = true) where T : class, new()
    {
        var arrival = UserController.Instance.Purse.Expect();
        var isShown = false;
        try
        {
            var answer = await LobbyTurn.KeepFree(Server.Call<T>(path, request, validateChecksum));
            arrival.Complete();
            if (answer is { Success: true, Payload: { } payload, Granted: { } granted })
            {
                granted.ShownBy = gift => Show(gift, GrantedRewardsPopup.With(POPUPS.GRANT_ITEM_POPUP, () => words(payload)), stats, collected);
                DuzuRewardController.Instance.TriggerRewardFlow(granted, arrival);
                isShown = true;
            }
            return answer;
        }
        finally { if (!isShown) arrival.Dispose(); }
    }

    private static IEnumerator Show(DuzuRewards gift, Func<DuzuRewards, IEnumerator> show, TrackingData? stats, Action? collected)
    {
        if (stats != null) TW.StatsController.CountV2(stats.counter!, stats.count, stats.kingdom!, stats.phylum!, stats.class_!);
        yield return show(gift);
        collected?.Invoke();
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which links go by the service that counts where players come from, above 1.</summary>
    public const string DUZU_REFERRAL_REWARDS = "duzu_referral_rewards";
}
