/*
 * Checks how the ad controllers understand the server's documented answers, which the base class
 * serves under the name "Ads". The tests read rewards and remaining clips for each place, and then
 * feed in further answers by hand to see clips, interstitials and banners switched off.
 */
namespace Duzu.Tests;

/// <summary>A player who sees ads, as servers tell of them.</summary>
public sealed class AdsDocumentTests() : DocumentedLobby("Ads")
{
    private static AdsController Ads => AdsController.Instance;

    [Fact]
    public void Each_place_has_its_clips_and_what_they_bring()
    {
        Assert.Equal(new AdsInfo("cash_on_ads", "cash", 2), Ads.GetRewardForPlacementId("cash_on_ads"));
        Assert.Equal(("coins", 425, 3),
            (Ads.GetRewardForPlacementId("lobby_free_coins_rw").RewardType,
                Ads.GetRewardForPlacementId(AdsController.RewardedPlacements.LOBBY_FREE_ADS).RewardAmount, Ads.GetAdsMaxCount("lobby_free_coins_rw")));
        // The count can be 0 or even -1, so a caller has to test for more than zero before it
        // offers a clip.
        Assert.Equal([5, 2, 0, 5, -1], new[] { "cash_on_ads", "lucky_spinner", "duzu_recover_coins", "duzu_daily_bonus_v1", "event_early_unlock" }.Select(Ads.GetAdsCountLeft));
        Assert.Equal(4, Ads.CashOnAdsCloseDelay);
    }

    [Fact]
    public void What_a_clip_has_brought_is_asked_for_where_its_report_is_answered_without_a_word()
    {
        // A receipt fetch still under way from the login could otherwise pass for the one that the
        // clip causes; the list is cleared for the same reason.
        Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        asked.Clear();
        Ads.ShowRewardedVideo(AdsController.RewardedPlacements.CASH_ON_ADS);
        stage.Advance(7);
        play.Tap("CollectButton");
        Await(() => asked.Contains("/receipt/get"));
    }

    [Fact]
    public void What_the_server_blocks_is_offered_nowhere()
    {
        Await(() => Ads.InterstitialAdConfig != null);
        const string place = AdsController.InterstitalPlacements.NEXT_GAME_INTERSTITAL;
        // These documents let the first one wait for half a minute.
        stage.Step(31);
        // A function rather than a value, so that the three offers are read afresh before and
        // after the answer.
        bool[] Offers() => [Ads.IsVideoAvailable("cash_on_ads"), Ads.IsInterstitialVideoAvailable(place), BannerAdsController.Instance.IsEnabledInGame()];
        Assert.Equal([true, true, true], Offers());
        // Five clips are still allowed here, so the block has to outweigh the count.
        Ads.OnUserGetResponse(new() { maxAdsShowLimit = new() { ["cash_on_ads"] = 5 }, blockRewarded = true, blockInterstitial = true, blockBanner = true });
        Assert.Equal([false, false, false], Offers());
    }

    [Fact]
    public void Whose_clips_bring_much_sees_offers_and_no_banners()
    {
        Await(() => Ads.InterstitialAdConfig != null);
        var payer = EcpmPotentialPayer.Instance;
        Assert.Equal((false, true), (payer.BlockInterstitialAd(), BannerAdsController.Instance.GetBannerAdsHeight() > 0));
        // One documented answer holds both parts, the configuration and the media source. Both are
        // handed over before the offers are checked again.
        var told = Records.Read<EcpmPotentialPayerLoginDataResponse>(Documents.Calls("Ads", "/user/ecpmPotentialPayerLoginData").Answers[0]);
        payer.OnLogin(told.ecpmPotentialPayerConfig);
        payer.UpdateMediaSourceInfo(told.mediaSourceInfo);
        Assert.Equal((true, 0), (payer.BlockInterstitialAd(), BannerAdsController.Instance.GetBannerAdsHeight()));
    }
}
