/*
 * Feeds documented server answers to the game and checks what its shop makes of them: contents,
 * prices, times and the moments at which offers appear. The first test compares the documents with
 * the records they are read into; the others ask the controllers that the lobby has filled. Those
 * have to wait until the configuration has arrived before they look at a pack. Several then set an
 * experiment or hand a controller a further answer, so the order of the steps within a test
 * matters.
 */
namespace Duzu.Tests;

public sealed class BundleDocumentTests() : DocumentedLobby("Bundles", "Offers", "Inventory")
{
    private static BundleController Bundles => BundleController.Instance;

    /// <summary>
    /// Shows an item's id where it has one and its quantity otherwise: "dice 15" is the die with id
    /// 15, whereas "coins 14300" is an amount.
    /// </summary>
    private static string[] Contents(string pack) =>
        [.. Bundles.Find(pack)!.Items.Select(item => $"{item.Type} {(item.GetId() is { Length: > 0 } id ? id : $"{item.Quantity}")}")];

    [Fact]
    public void Nothing_that_servers_say_of_bundles_is_lost()
    {
        // "499.0" is written as "499", and what is empty isn't.
        Assert.All(Documents.Lost<BundleMeta>(Documents.Read("Bundles/login.json")["user"]["bundleConfig"]),
            lost => Assert.Matches("actual_price|final_price|params$", lost));
        // Assert.All passes on an empty list, so failing for each entry means that nothing at all
        // may be lost.
        Assert.All(Documents.Lost<OffersExtended>(OnlyOffers(Documents.Read("Offers/extended.json"))), lost => Assert.Fail(lost));
        Assert.All(Documents.Lost<OffersExtended>(Documents.Read("Offers/receipt.json")), lost => Assert.Fail(lost));

        // The extended answer is cut down to the keys compared here, or its other parts would be
        // reported as lost.
        static JSONNode OnlyOffers(JSONNode answer)
        {
            var offers = JSONNode.Object();
            foreach (var key in new[] { "eligibleOfferMeta", "walletTriggerOffer", "fto", "metaOfferData", "slConfig" }) offers[key] = answer[key];
            return offers;
        }
    }

    [Fact]
    public void Bundles_are_sold_as_servers_tell_it()
    {
        Await(() => Bundles.IsBundleConfigLoaded && Bundles.BundleMetaPacks.Count > 0);
        // What the server has left open isn't sold, nor what was bought often enough.
        Assert.Null(Bundles.BundleMetaPacks.FirstOrDefault(meta => meta.PackageId == "bundle_mystery_349"));
        Assert.DoesNotContain("bundle_sledge_199", Bundles.At("store").Select(pack => pack.PackageId));
        // Coins of several origins add up.
        Assert.Equal(["coins 14300", "dice 15", "frame 19", "cash 30"], Contents("bundle_lantern_499"));
        // The pattern always matches and serves only to name the item. Although the die has been
        // resolved to id 15, it must still carry the reference by which it was selected.
        Assert.Equal("rewardRef ref_season_dice", Bundles.Find("bundle_lantern_499")!.Items[1] is var dice ? $"{dice.SelectionType} {dice.SelectionId}" : "");
        var trunk = Bundles.Find("bundle_harbour_999")!;
        // The pack is between two periods of sale: it can't be bought and has no time left, but
        // its next period begins in about ten hours (36,000 seconds).
        Assert.Equal((false, 0), (Bundles.CanBuy(trunk), Bundles.SecondsLeft(trunk)));
        Assert.InRange(Bundles.SecondsUntilNext(trunk), 35_900, 36_001);
        // The sign is a true minus (U+2212); a hyphen would fail the comparison.
        Assert.Equal("−50%", BundleController.SavingOf(Bundles.Find("bundle_lantern_499")!));
        // 78 hours, less up to a minute that the test itself may take.
        Assert.InRange(Bundles.SecondsLeft(Bundles.Find("bundle_lantern_499")!), 78 * 3600 - 60, 78 * 3600);

        // Players never read the names of texts that nobody has told.
        Assert.Equal(("SPECIAL_OFFER_TOKEN", ""), (BundleController.TitleOf(Bundles.Find("bundle_snow_299")!), BundleController.NoteOf(Bundles.Find("bundle_snow_299")!)));

        // Of those to choose from, what the player has is left out.
        var choice = Bundles.Find("custom_set_699")!;
        Assert.Equal(["dice 16", "frame 7", "emojiPack emoji_pack_5", "dice 31"],
            CustomBundleController.OptionsOf(choice).Select(item => $"{item.Type} {item.GetId()}"));
        // Die 14 is missing from the four options above. Once it is marked as bought from this
        // very set, it has to be listed.
        CustomBundleController.MarkItemsPurchased("custom_set_699", new() { SelectedItems = [new() { Type = "dice", ItemId = "14" }] });
        Assert.Contains("14", CustomBundleController.OptionsOf(choice).Select(item => item.GetId()));
        Assert.Equal("", string.Join("; ", Differences));
    }

    [Fact]
    public void Who_has_run_out_is_offered_a_bundle_that_has_no_end()
    {
        Await(() => Bundles.IsBundleConfigLoaded && Bundles.BundleMetaPacks.Count > 0);
        ExperimentController.Instance.AddExperiment(ExperimentNames.TRIGGERED_OFFERS, 2);
        // The response names a bundle but no end time, and the popup must come nevertheless.
        WalletTriggerController.Instance.onWalletTriggerResponse(new() { offerType = "ot", bundleId = "bundle_lantern_499", discountType = "coins" },
            OfferPopupSource.RECEIPT_FETCH);
        // The condition also acts: each time it is asked, it closes whatever else is open, so that
        // the bundle's popup gets its turn.
        Await(() =>
        {
            var isShown = PopupController.Instance.IsActive(POPUPS.BUNDLE_POPUP);
            // Other offers come, too.
            if (!isShown) PopupController.Instance.HideAllActivePopups();
            return isShown;
        });
    }

    [Fact]
    public void Offers_between_two_games_say_why_they_came()
    {
        Await(() => Bundles.IsBundleConfigLoaded && Bundles.BundleMetaPacks.Count > 0);
        foreach (var offer in new OfferAutoShow[] { new BundleSalePopupAutoShow(), new LadderSalePopupAutoShow() })
        {
            Assert.True(offer.CanShowIapPopup());
            // The reason given to ShowIapPopup has to turn up unchanged in the tracking data of
            // the popup.
            Assert.Equal("why", offer.ShowIapPopup("why")!.GetComponent<PopupComponent>()!.PopUpTrackingData?.class_);
        }
    }

    [Fact]
    public void Newcomers_are_offered_what_servers_name()
    {
        Await(() => StarterPackController.Instance.Pack != null);
        Assert.Equal(["coins 15000", "cash 40", "dice 12", "noAdsPack 1"], Contents("starter_pack_149"));
        // 176,400 seconds are 49 hours; the lower bound allows for 100 seconds gone by.
        Assert.InRange(Bundles.SecondsLeft(StarterPackController.Instance.Pack!), 176_300, 176_400);
        // Without a clock it stays, however long ago its time was.
        foreach (var (variant, isThere) in new[] { (1, false), (3, true) })
        {
            // The experiment is set before the answer is handed over. With -60 seconds left the
            // pack is past its time, so variant 1 drops it and variant 3, which has no clock,
            // keeps it.
            ExperimentController.Instance.AddExperiment(ExperimentNames.STARTER_PACK_CLOCK, variant);
            StarterPackController.Instance.OnUserGet(new() { starterPack = StarterPackController.Instance.StarterPack, startPackTimeLeft = -60 });
            Assert.Equal(isThere, StarterPackController.Instance.Pack != null);
        }

        var (packs, told) = (EarlyPayerIapController.Instance,
            Records.Read<EarlyPayerLogin>(Documents.Read("FreeCoins/extended.json")).newPlayerEarlyRewardGrantConfig!);
        packs.OnLogin(told);
        // Nobody says what is in the only one for a small purse.
        Assert.False(packs.canShowIAP || packs.isEligibleForNewEppPacks);
        // Without the first pack and with the conditions of the next one cleared, there is a pack
        // that suits any purse. The changed answer has to go through OnLogin again to count.
        told.config!.iapConfigList!.RemoveAt(0);
        told.config.iapConfigList[0].clientConditions = null;
        packs.OnLogin(told);
        Assert.False(packs.canShowIAP);
        // Packs alone aren't enough: canShowIAP turns true only with this variant, and does so
        // without another login.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_NEW_IAP_POPUP, 2);
        Assert.True(packs.canShowIAP);
        Assert.Equal([1350, 13, 21], packs.FetchIAPrewards()["epp_pack_79"].Select(reward => reward.point));
        // Whoever pays for something else may still be meant.
        packs.OnPurchase(new() { isEligibleForNewPacks = true });
        Assert.True(packs.isEligibleForNewEppPacks);
        // Who isn't meant by the newcomers' packs is offered all of the set; what isn't said again stays.
        packs.OnLogin(new() { isEligibleForNewPacks = false });
        Assert.Equal((true, false), (packs.canShowIAP, packs.isEligibleForNewEppPacks));
        Assert.Contains("epp_coins_59", packs.PopupPacks.Select(pack => pack.pkgId));
        Assert.Equal(1350, packs.FetchIAPrewards()["epp_pack_79"][0].point);
    }

    [Fact]
    public void Events_offer_something_at_the_moments_that_servers_name()
    {
        var config = Records.Read<MetaOffersDocument>(Documents.Read("Offers/extended.json")["metaOfferData"]["metaOfferData"]);
        Await(() => MetaOffersController.Instance.IsFeatureActive("weeklyEvents"));
        Assert.False(MetaOffersController.Instance.IsFeatureActive("miniEvents"));
        // Relies on the reader keeping the order in which the document lists its keys.
        Assert.Equal("near_goal", config.features["collectionEvent"].Keys.First());
        // There is a die in the other one that this game doesn't know yet.
        Assert.Equal("ce_offer_99", MetaOffersController.Instance.GetPrimaryActiveFeaturePack("collectionEvent")?.PackageId);
        // It begins tomorrow.
        Assert.Null(MetaOffersController.Instance.GetPrimaryActiveFeaturePack("tokkaraPass"));

        // Judges one condition for an event with milestones at 100, 250 and 500 points. The
        // default of 100 hours is far from the end, so tests of the remaining time pass their own
        // hours.
        static bool Holds(MetaOffersDocument.Condition condition, int points, double hours = 100) =>
            MetaOfferTriggerEvaluator.IsSatisfied(condition, new MetaOfferProgressState(points, Clock.UtcNow.AddHours(hours), [100, 250, 500]));
        // The third milestone is at 500, so 100, 50 and 0 points are missing. Only 50 is within 60
        // and still short of the goal; a goal already reached doesn't count.
        Assert.Equal([false, true, false], new[] { 400, 450, 500 }.Select(points => Holds(
            new() { type = "progress_remaining", targetMilestone = 3, maxProgressRemaining = 60 }, points)));
        // With 250 points the second milestone counts as reached, exactly at its limit, and the
        // third is the current one.
        Assert.True(Holds(new() { type = "current_milestone", targetMilestone = 3 }, 250));
        Assert.True(Holds(new() { type = "milestone_reached", targetMilestone = 2 }, 250));
        // 21,600 seconds are six hours, so seven hours before the end is too early and five is
        // not.
        Assert.Equal([false, true], new[] { 7.0, 5 }.Select(hours => Holds(new() { type = "time_remaining", maxEventTimeRemainingSec = 21_600 }, 0, hours)));
        // A part of the way without a goal leads nowhere.
        Assert.False(Holds(new() { type = "time_remaining", maxEventTimeRemainingSec = 21_600, minProgressPercent = 10 }, 240, 5));
        // With the second milestone as goal, 240 of 250 points are 96 percent, well above the 70
        // asked for, and five hours are within the six.
        Assert.True(Holds(new() { type = "time_remaining", maxEventTimeRemainingSec = 21_600, minProgressPercent = 70, targetMilestone = 2 }, 240, 5));
    }
}
