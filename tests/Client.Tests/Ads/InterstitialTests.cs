/*
 * Checks when clips come between games and in the lobby, and what keeps them away: a purchase, a
 * gift of quiet time, an experiment or the wait before the first clip. Replace turns ads on for
 * the whole class. ClipsBeforeNextGame goes through what stands before the next game and counts
 * the clips, while other tests wait for popups in the lobby or move the clock.
 */
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>The server shows clips between games.</summary>
public sealed class InterstitialTests : OnlineLobby
{
    /// <summary>
    /// Takes the shipped login content and changes this one setting. The text has to match exactly,
    /// spaces included, as Replace otherwise returns it unchanged and no test would see ads.
    /// </summary>
    protected override void Replace(IServiceCollection services) =>
        SetContent("login", File.ReadAllText(Sources.Inside("src", "Backend", "Features", "Login", "Content", "login.json"))
            .Replace("\"showAds\": false", "\"showAds\": true"));

    /// <summary>Asks for the next game, and closes whatever comes before it.</summary>
    private int ClipsBeforeNextGame()
    {
        // Starts the features' steps without awaiting them, because they wait for popups that the
        // loop below has to close.
        var (before, clips) = (FeatureList.InTurn(feature => feature.BeforeNextGame()), 0);
        // At most 20 rounds of a second, so a step that hangs fails the check after the loop
        // instead of blocking the test.
        for (var i = 0; i < 20 && !before.IsCompleted; i++)
        {
            stage.Advance(1);
            // The list is fixed before anything is closed, so a popup that opens in place of
            // another waits for the next round.
            foreach (var popup in new[]
            {
                POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2, POPUPS.NO_ADS_IAP_POPUP, POPUPS.NO_ADS_ENHANCEMENT_POPUP, POPUPS.HOUSE_AD_POPUP,
            }.Where(IsShown)
                .ToArray())
            {
                if (popup == POPUPS.HOUSE_AD_POPUP) clips++;
                PopupController.Instance.HidePopup(popup);
            }
        }
        Assert.True(before.IsCompleted);
        return clips;
    }

    [Fact]
    public void A_clip_comes_between_games_until_the_player_has_paid_or_watched_one_for_it()
    {
        Await(() => AdsController.Instance.InterstitialAdConfig != null);
        Assert.True(Player.ShowAds);
        // The count of games stands where a clip is due.
        AdsController.Instance.InterstitialAdConfig!.NextGameOffset = 1;
        Assert.Equal(1, ClipsBeforeNextGame());
        Player.GamesPLayed = 3;
        // Or before the result: then neither here nor in the lobby, but after games with friends.
        var (lobby, last) = (new InterstitialAutoShow(), Match.Last);
        AdsController.Instance.HasPlayed = true;
        Assert.True(lobby.CanShow());
        // Variant 2 moves the clip ahead of the result, so neither the next game nor the lobby may
        // bring another.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_PRE_RESULT_INTERSTITIAL, 2);
        Assert.Equal((0, false), (ClipsBeforeNextGame(), lobby.CanShow()));
        // A private game has no clip ahead of its result, so the lobby shows it after all.
        last.IsPrivate = true;
        Assert.True(lobby.CanShow());
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_PRE_RESULT_INTERSTITIAL, 1);
        AdsController.Instance.InterstitialAdConfig.LobbyMaxLimit = 1;
        Assert.False(AdsController.Instance.CanShowInterstitialByPlacement(AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL));

        PaymentController.Instance.Purchase("no_ads_7", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => NoAdsController.Instance.IsOn && !Player.ShowAds);
        // The pack stops the interstitials, but rewarded clips must still be watched for their
        // rewards.
        Assert.False(NoAdsController.Instance.SkipsClips);
        Assert.Equal("NO_ADS_PROMO", StoreSections.All.Single(section => section.Name == "no_ads").Rules!());
        Assert.Equal(0, ClipsBeforeNextGame());
    }

    [Fact]
    public void Time_without_clips_that_comes_in_a_letter_runs_at_once_and_is_added_to_what_is_left()
    {
        const int day = 24 * 3600;
        // Two letters, with 1 day and 3 days, taken in one press. They must add up to 4 days,
        // 345,600 seconds; the later one doesn't replace the earlier. The range allows a minute
        // for the time that passes.
        foreach (var days in new[] { 1, 3 })
            Service<Backend.Inbox.Letters>().Send(Player.Pid, $"quiet {days}", new("cup", "INBOX_NEWS", "INBOX_EMPTY_TEXT")
            {
                Gift = Backend.Rewards.Reward.Parse($$"""{ "perk": { "perks": [7], "days": {{days}} } }"""),
            });
        FetchReceipt();
        Tap("inbox");
        Tap("TakeAll");
        Await(() => !Player.ShowAds && NoAdsController.Instance.getCurrentPackExpiry() is > 4 * day - 60 and <= 4 * day);
        // The server says the same.
        SignInAnew();
        Assert.InRange(NoAdsController.Instance.getCurrentPackExpiry(), 4 * day - 60, 4 * day);
    }

    [Fact]
    public void Whoever_pays_for_time_without_clips_is_not_sent_to_one_by_an_older_order()
    {
        ActionShowPopup.Create(POPUPS.NO_ADS_IAP_POPUP).RunAction();
        stage.Advance(1);
        Tap("IapButton");
        stage.Advance(1);
        // Another order reports its end while this purchase is still open. The popup must stay and
        // wait for its own.
        PaymentController.Instance.OnPackPurchaseComplete.Tell("older", false);
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.NO_ADS_IAP_POPUP));
        Tap("PayButton");
        Await(() => NoAdsController.Instance.IsOn && !IsShown(POPUPS.NO_ADS_IAP_POPUP));
    }

    [Fact]
    public void The_clip_after_a_game_comes_whatever_else_the_lobby_has()
    {
        Await(() => AdsController.Instance.InterstitialAdConfig != null);
        Player.GamesPLayed = 3;
        // Another feature claims the lobby's turn, and the clip must come all the same.
        LobbyTurn.ShowOnce(LobbyWeight.Prize, static () => { });
        AdsController.Instance.HasPlayed = true;
        VisitLobby();
        // Before it comes what would spare the player all of them.
        Await(() => IsShown(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2));
        PopupController.Instance.HidePopup(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2);
        Await(() => IsShown(POPUPS.HOUSE_AD_POPUP));
    }

    [Fact]
    public void The_first_clip_waits_as_long_as_the_server_wants()
    {
        // The clip has to be available beforehand, so that its absence later can be put down to
        // the reset.
        Await(() => AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.NEXT_GAME_INTERSTITAL));
        DuzuCache.CurrentInterstitialLazyLoadExceptionVariant = 3;
        // As a fresh process has it.
        MaxAdsController.Instance.Reset();
        stage.Advance(.1);
        // Read for its effect alone, so that the provider exists and its waiting time runs before
        // the clock is moved.
        _ = AdsManager.Provider;
        // Just short of half a minute there is no clip; two seconds later, at about 31, it must be
        // there.
        stage.Step(29);
        Assert.False(AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.NEXT_GAME_INTERSTITAL));
        stage.Step(2);
        Assert.True(AdsController.Instance.IsInterstitialVideoAvailable(AdsController.InterstitalPlacements.NEXT_GAME_INTERSTITAL));
    }
}
