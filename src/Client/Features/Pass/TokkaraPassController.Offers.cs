using System.Collections;
using TW;

namespace Duzu;

// What passes cost, and when they show themselves.
public sealed partial class TokkaraPassController
{
    private const int MAX_TOKKARA_PASS_FRIEND_REWARD_CLAIM_ALLOWED = 10;
    private const float AfterClaim = .5f;
    private static readonly TimeSpan LeastForThanks = TimeSpan.FromMinutes(2);

    private bool friendRewardPopupShown, diamondFriendRewardPopupShown;
    private Routine? valuePopup_;
    private readonly List<string> uncounted_ = [];
    /// <summary>The place where the player was who has bought a pass, for statistics.</summary>
    internal string PurchasedFrom { get; set; } = "";

    // The price in the player's currency, the price before the discount, and the discount. Without a discount, these two are empty.
    public (string Price, string Before, string OfferPercent) GetPriceForTokkaraPass() => PriceFor(SEASONREWARDS.GOLD);
    public (string Price, string Before, string OfferPercent) GetPriceForDiamondPass() => PriceFor(SEASONREWARDS.DIAMOND);

    private (string Price, string Before, string OfferPercent) PriceFor(SEASONREWARDS track)
    {
        if (TokkaraPassData is not { } season || season.PriceOf(track) is not { amount.Length: > 1 } offer) return ("", "", "");
        Utils.GetPriceInfoForPack(offer, out var price, out var before, out var offerPercent);
        if (offer != season.FullPriceOf(track)) Utils.GetPriceInfoForPack(season.FullPriceOf(track), out before, out _, out _);
        return (price, before, offerPercent);
    }

    /// <summary>The popup that sells the pass.</summary>
    /// <param name="isDiamond">Whether only the diamond pass is wanted; else there may be a choice.</param>
    internal int GetFeaturePurchasePopUp(bool isDiamond) =>
        IsDiamondFeatureActive() && !isDiamond ? POPUPS.DIAMOND_PASS_PURCHASE_POPUP : POPUPS.TOKKARA_PASS_PURCHASE_POPUP;

    /// <summary>Registers the season's passes as products that can be bought.</summary>
    private static void AddProducts(TokkaraPassData season)
    {
        var prices = season.diamondPassPriceInfo;
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. from pass in new[]
            {
                (season.tokkaraPassPriceInfo, "PASS_GOLD_NAME"), (prices.goldInfo, "PASS_GOLD_NAME"),
                (prices.diamondInfo, "PASS_DIAMOND_NAME"), (prices.diamondWithGoldPurchasedInfo, "PASS_DIAMOND_NAME"),
            }
                        from price in pass.Item1.discounts.Values.Append(pass.Item1)
                        where price.amount.Length > 0
                        select new ConfigItem
                        {
                            pkg_id = price.pkgId, price = [.. price.amount], image = "Art/season-pass",
                            description_text = LanguageManager.Instance.GetText(pass.Item2),
                        }],
        });
    }

    /// <summary>Counts which packages are on offer at this moment. Before anything is known of the season it waits.</summary>
    public void LogPackageId(string triggerSrc)
    {
        if (TokkaraPassData is not { } season)
        {
            uncounted_.Add(triggerSrc);
            return;
        }
        var prices = season.diamondPassPriceInfo;
        if (IsDiamondFeatureActive())
            TW.StatsController.CountV2("debug", 1, "dp_disc", triggerSrc, $"{prices.diamondInfo.pkgId}_{prices.diamondWithGoldPurchasedInfo.pkgId}",
                prices.goldInfo.pkgId, season.eventId);
        else TW.StatsController.CountV2("debug", 1, "gp_disc", "gp_packId", triggerSrc, season.tokkaraPassPriceInfo.pkgId, season.eventId);
    }

    /// <summary>Whether the player lacks the largest pass of the season.</summary>
    private bool HasOffer => TokkaraPassData != null && (IsDiamondFeatureActive() ? !IsDiamondPassBought() : !IsTokkaraPassBought());

    public bool CanShowNewSeasonPopUp() => HasOffer && IsOpen && IsAssetDownloaded && !Match.Last.Initialized
        && Variant is { } variant
        && ExperimentController.Variant(ExperimentNames.DUZU_GOLDPASS_NEW_SEASON) == 2
        && DuzuCache.GoldPassNewSeasonPopupCount < variant.newSeasonPopupLimit
        && Utils.SecondsNow() - DuzuCache.GoldPassNewSeasonPopupLastShown >= variant.newSeasonPopupFrequency;

    public bool CanShowValuePopUp() => HasOffer && IsOpen && Variant is { } variant
        && Utils.SecondsNow() - DuzuCache.GoldPassValuePopUpLastShown >= variant.valuePopupInterval
        && TokkaraPassData!.CurrentMilestone >= ExperimentController.Variant(ExperimentNames.DUZU_GOLDPASS_VALUE_POPUP) switch
        {
            3 => TOKKARA_PASS_MILESTONES.MILESTONE_10,
            2 => TOKKARA_PASS_MILESTONES.MILESTONE_30,
            _ => int.MaxValue,
        };

    /// <summary>Tells whoever has collected something what a pass would add, once they have closed the season.</summary>
    private IEnumerator QueueValuePopupAfterClaim()
    {
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_POPUP));
        yield return Wait.Seconds(AfterClaim);
        // Who has chosen to play isn't kept from it.
        if (!CanShowValuePopUp() || !SceneController.Instance.IsInLobby() || PopupController.Instance.IsAnyPopupActive()
            || PopupController.Instance.CreateAndGetPopup(GoldPassValuePopup.Name) is not { } popup)
            yield break;
        DuzuCache.GoldPassValuePopUpLastShown = Utils.SecondsNow();
        popup.GetComponent<GoldPassValuePopup>()!.Init();
        PopupController.Instance.ShowPopup(popup);
    }

    // A friend who has bought a pass, as their shining name says, and whose reward the player has neither taken nor declined. Only one is shown in a session.
    public InvitableFriend? GetFriendWhoBought() => friendRewardPopupShown ? null : FindFriendWhoBought();
    /// <summary>The friend who has bought a pass, while there is a diamond pass.</summary>
    public InvitableFriend? GetFriendWhoBoughtDiamond() => diamondFriendRewardPopupShown ? null : FindFriendWhoBought();

    private InvitableFriend? FindFriendWhoBought()
    {
        if (TokkaraPassData is not { isPaidUser: false } season || !IsOpen || season.endTime - LeastForThanks <= Clock.UtcNow
            || season.friendRewardCollected.Count >= MAX_TOKKARA_PASS_FRIEND_REWARD_CLAIM_ALLOWED)
            return null;
        var (profiles, friends) = (ProfileServiceController.Instance.Cache(null), FriendController.People.GetAllFriends());
        var (known, began) = (profiles.Get([.. friends.Select(friend => friend.Pid)]), new DateTimeOffset(season.startTime).ToUnixTimeSeconds());
        // A profile fetched before this season may still have the shining name of the last season's pass.
        foreach (var (pid, _) in known.Where(friend => friend.Value.FetchedAtUnix is var asked and > 0 && asked < began)) profiles.Expire(pid);
        return friends.FirstOrDefault(friend => known.GetValueOrDefault(friend.Pid) is { Profile.NameLook.Length: > 0 } record && record.FetchedAtUnix >= began
            && !season.friendRewardCollected.Contains(friend.Pid));
    }

    internal void OnFriendShown()
    {
        if (IsDiamondFeatureActive()) diamondFriendRewardPopupShown = true;
        else friendRewardPopupShown = true;
    }

    /// <summary>Takes or declines what a friend's pass brings the player.</summary>
    /// <param name="friendPid">The friend who has bought a pass.</param>
    /// <param name="button">The button that claims it; null declines.</param>
    /// <returns>False when the server says no.</returns>
    public async Task<bool> ClaimFriendReward(string friendPid, Button? button)
    {
        var (path, request) = ("/user/tokkarapass/claimFriendReward", new ClaimFriendReward { fpid = friendPid, should_claim = button == null ? 0 : 1 });
        var answer = button == null
            ? (await Server.Call<TokkaraPassFriendRewardResponse>(path, request, validateChecksum: false)).Payload
            : await Claim.Take<TokkaraPassFriendRewardResponse>(button, path, request, closes: false, more: new() { IsUnsigned = true });
        if (answer != null) TokkaraPassData?.friendRewardCollected.Add(friendPid);
        return answer != null;
    }
}
