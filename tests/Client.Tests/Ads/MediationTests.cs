/*
 * Drives the client's rewarded-ad controllers against fakes that stand in for the ad networks, and
 * checks retries, ladders, bids, signals and revenue. A test first decides what the fakes will
 * answer, then starts a controller through StartAnew or Start, moves the stage's clock and reads
 * what the fakes recorded. The fakes answer within the call, so the outcome of a load is known
 * before Load returns. Showing an ad tells just that it is displayed; it stays open until the test
 * itself tells Hidden.
 */
namespace Duzu.Tests;

/// <summary>Advertisers whose ads fail, earn and end as the test says.</summary>
public sealed class MediationTests : LobbyWorld
{
    private sealed class Advertisers : IMediationService
    {
        public readonly List<string> Loads = [], Shown = [], Bids = [];
        public readonly HashSet<string> Ready = [];
        public readonly Dictionary<string, double> Revenue = [];
        public bool HasAds;

        public event Action<AdEvent, AdInfo, AdError?>? Told;
        public bool IsReady(string adUnitId) => Ready.Contains(adUnitId);

        /// <summary>
        /// The error goes along with successes too, so a listener has to go by the event and not by
        /// whether an error is there. A unit without an entry in Revenue earns 0.
        /// </summary>
        public void Tell(AdEvent what, string format, string unit, string network = "inmobi_bidding") =>
            Told?.Invoke(what, new(unit, format)
            {
                NetworkName = network, Placement = "cash_on_ads", Revenue = Revenue.GetValueOrDefault(unit),
                WaterfallInfo = [new("first", false, true), new(network, true, true)],
            }, new("NO_FILL", "None"));

        /// <summary>
        /// The unit becomes ready before Loaded is told, so a listener that asks IsReady at once
        /// gets true. With HasAds off the same call ends in LoadFailed, which is what sets off the
        /// controllers' retries.
        /// </summary>
        public void Load(string adFormat, string adUnitId, Dictionary<string, object> parameters)
        {
            Bids.AddRange(parameters.Select(parameter => $"{parameter.Key}={parameter.Value}"));
            Loads.Add(adUnitId);
            if (HasAds) Ready.Add(adUnitId);
            Tell(HasAds ? AdEvent.Loaded : AdEvent.LoadFailed, adFormat, adUnitId);
        }

        public void Show(string adFormat, string adUnitId, string placement, string customData)
        {
            // An ad is used up by being shown: the unit has to be loaded again before IsReady is
            // true once more.
            Ready.Remove(adUnitId);
            Shown.Add(adUnitId);
            Tell(AdEvent.Displayed, adFormat, adUnitId);
        }
    }

    /// <summary>
    /// xUnit builds the class anew for each test, so these records begin empty, while the
    /// controller behind the static Instance has to be reset by hand.
    /// </summary>
    private readonly Advertisers ads_ = new();

    public MediationTests() => TW.TWSDK.Init();

    private T Start<T>(T provider) where T : MaxAdsController
    {
        provider.StartWith(ads_);
        return provider;
    }

    /// <summary>
    /// Settings that the controller needs at its start have to be set before this is called, since
    /// the first load happens inside it: with HasAds on, an ad is ready when it returns.
    /// </summary>
    private MaxAdsController StartAnew()
    {
        MaxAdsController.Instance.Reset();
        stage.Advance(.1);
        return Start(MaxAdsController.Instance);
    }

    private void StepBySecond(int seconds)
    {
        for (var i = 0; i < seconds; i++) stage.Step(1);
    }

    private int Counted(string start) => counted.Count(line => line.StartsWith(start, StringComparison.Ordinal));

    [Fact]
    public void After_each_failure_the_next_try_comes_later()
    {
        StartAnew();
        // The wait doubles from 2 seconds and stays at 64 from the sixth failure on. One load has
        // been made by StartAnew, so before the first wait ends there is 1, after it 2, and after
        // all seven waits 8.
        foreach (var (wait, tries) in new[] { 2, 4, 8, 16, 32, 64, 64 }.Select((wait, i) => (wait, i + 1)))
        {
            // Half a second before the wait is over nothing may have happened yet; the .6 that
            // follows goes just past its end.
            stage.Step(wait - .5);
            Assert.Equal(tries, ads_.Loads.Count);
            stage.Step(.6);
            Assert.Equal(tries + 1, ads_.Loads.Count);
        }
        Assert.Equal(3, Counted("ads/load_manual/"));
        var heard = new List<bool>();
        AdsController.Instance.RegisterOnAdsAvailableCallback("cash_on_ads", heard.Add);
        ads_.HasAds = true;
        // The wait is at its cap of 64 seconds by now, so 65 reach the next try, which finds an ad
        // and calls the callback a single time.
        stage.Step(65);
        Assert.Equal([true], heard);
        Assert.True(AdsController.Instance.IsVideoAvailable("cash_on_ads"));
    }

    [Fact]
    public void An_ads_end_is_told_once_a_late_reward_has_come()
    {
        ads_.HasAds = true;
        var provider = StartAnew();
        var told = new List<string>();
        AdsController.Instance.ShowRewardedVideo("cash_on_ads", () => told.Add("reward"), () => told.Add("closed"));
        Assert.True(provider.IsRewardedVideoBeingPlayed());
        ads_.Tell(AdEvent.Hidden, "REWARDED", "house_rewarded");
        // After Hidden the end is held back for a while in case the reward is still to come: 1.5
        // seconds later nothing is told, 2.1 seconds later it is. No reward was told here, so
        // "closed" stands alone.
        stage.Step(1.5);
        Assert.Empty(told);
        stage.Step(.6);
        Assert.Equal(["closed"], told);
        Assert.False(provider.IsRewardedVideoBeingPlayed());
        // One that can't be shown ends at once.
        ads_.Ready.Clear();
        AdsController.Instance.ShowRewardedVideo("cash_on_ads", closed: () => told.Add("failed"));
        Assert.Equal(["closed", "failed"], told);
    }

    [Fact]
    public void A_ladder_is_climbed_down_until_there_is_an_ad_and_begins_with_the_last_that_had_one()
    {
        (DuzuCache.BidFloorExperimentVariant, ads_.HasAds) = (2, false);
        MaxAdsController.Instance.Reset();
        stage.Advance(.1);
        var provider = new SceneObject("Ladder").AddComponent<MaxAdsBidFloorController>();
        provider.OnExtendedLogin(new()
        {
            bidFloorExpVariant = 2, bidFloorConfigVersion = 25, bidFloorConfig = new() { rewarded = ["a", "b", "c"], asUnitsKey = 26 },
        });
        // The ladder's units have to be taken over before the start, or the first loads would not
        // go to a, b and c.
        Engine.Tests.LoopbackServer.Await(stage, () => DuzuCache.BidFloorConfigVersion == 25);
        Start(provider);
        Assert.Equal(["a", "b", "c"], ads_.Loads);
        // A whole ladder without an ad counts as one failure: after the first wait of 2 seconds it
        // is tried again from the top.
        stage.Step(2.1);
        Assert.Equal(["a", "b", "c", "a", "b", "c"], ads_.Loads);
        ads_.Loads.Clear();
        // Plays a load of b that found an ad, without leaving an entry in Loads. HasAds is then
        // turned on so that the next load succeeds at its first step.
        ads_.Ready.Add("b");
        ads_.Tell(AdEvent.Loaded, "REWARDED", "b");
        ads_.HasAds = true;
        provider.onUserLogin();
        Assert.True(provider.IsRewardedVideoAvailable(""));
        provider.ShowRewardedVideo("cash_on_ads", new Dictionary<string, string>());
        ads_.Tell(AdEvent.Hidden, "REWARDED", "b");
        Assert.Equal(["b"], ads_.Shown);
        // One load since the list was cleared, and it goes to b: the next round starts at the step
        // that last had an ad, not at a.
        Assert.Equal(["b"], ads_.Loads);
    }

    private sealed class Auction : IHeaderBiddingSdk
    {
        public readonly List<string> Slots = [];

        public void Load(string slotId, int width, int height, Action<object> onSuccess, Action<object> onFailed)
        {
            Slots.Add(slotId);
            // Answers at once and with success, so the ad load that waits for the bid goes on
            // within the same call.
            onSuccess("bid for " + slotId);
        }
    }

    [Fact]
    public void Advertisers_bid_once_for_each_kind_and_whatever_they_say_an_ad_is_loaded()
    {
        var auction = new Auction();
        (DuzuCache.IsApsEnabled, ads_.HasAds) = (true, true);
        MaxAdsController.Instance.Reset();
        stage.Advance(.1);
        (MaxAdsController.Instance.Bidding, MaxAdsController.Instance.APS_Rewarded_Slot) = (auction, "r");
        Start(MaxAdsController.Instance);
        AdsController.Instance.ShowRewardedVideo("cash_on_ads");
        ads_.Tell(AdEvent.Hidden, "REWARDED", "house_rewarded");
        Assert.Equal(["r"], auction.Slots);
        Assert.Equal(["amazon_ad_response=bid for r"], ads_.Bids);
        // One load at the start and one after Hidden, but one bid between them: the second load
        // goes out without asking the bidder again.
        Assert.Equal(2, ads_.Loads.Count);
        Assert.Equal((1, 1), (Counted("ad_metrics/aps_success/rewarded/APS/r_bid for r"), Counted("ad_metrics/initialized/aps_enabled/APS")));
    }

    private sealed class Network : IPublisherSignalsSdk
    {
        public readonly List<JSONNode> Put = [];
        public int Asked;
        public bool IsReady;

        public bool IsInitialized
        {
            get
            {
                // Reading the property is what gets counted, so a test can see how often the
                // controller looks whether the network is ready.
                Asked++;
                return IsReady;
            }
        }

        public bool PutPublisherSignals(JSONNode signals)
        {
            Put.Add(signals);
            return true;
        }
    }

    [Fact]
    public void A_network_learns_how_its_ads_do_once_it_can_hear_it()
    {
        (DuzuCache.IsUserEligibleForInmobiAds, ads_.HasAds) = (true, true);
        var network = new Network();
        InMobiPublisherSignalsController.Instance.Sdk = network;
        ads_.Revenue["house_rewarded"] = .002;
        StartAnew();
        AdsController.Instance.ShowRewardedVideo("cash_on_ads");
        // Leaves out the questions asked while starting and showing, so that the 8 below belong to
        // the 60 seconds alone.
        network.Asked = 0;
        StepBySecond(60);
        Assert.Equal(8, network.Asked);
        // The same one within two seconds is one.
        network.IsReady = true;
        ads_.Tell(AdEvent.Displayed, "REWARDED", "house_rewarded");
        ads_.Tell(AdEvent.Displayed, "REWARDED", "house_rewarded");
        ads_.Tell(AdEvent.Clicked, "REWARDED", "house_rewarded");
        StepBySecond(30);
        var told = Assert.Single(network.Put);
        // The ad shown at first counts 1 and the two displays told in a row count 1 together,
        // which makes 2. One click on 2 displays gives 50 percent, and the revenue stays at the
        // .002 of a single display instead of adding up to .004.
        Assert.Equal((2, 50.0, "minnow", .002, "REWARDED"),
            (told["i_dep_rew"].Int, told["ctr_rew"].Double, told["iaa_type"].Text, told["abp_5_rew"].Double, told["dir_type"].Text));
    }

    [Fact]
    public void What_an_ad_earned_is_kept_for_the_server()
    {
        ads_.HasAds = true;
        ads_.Revenue["house_rewarded"] = .0000025;
        StartAnew();
        stage.Advance(.1);
        // Revenue is kept in whole millionths: .0000025 is 2.5 of them and becomes 3, where
        // cutting off would give 2. It is there after loading, before the ad has been shown or
        // paid.
        Assert.Equal(3, DuzuCache.AdWatchRevenueCache.Get()["rewarded"].Long);
        ads_.Tell(AdEvent.RevenuePaid, "REWARDED", "house_rewarded");
        stage.Advance(.1);
        Assert.Equal(1, DuzuCache.RewardedAdsWatched);
    }
}
