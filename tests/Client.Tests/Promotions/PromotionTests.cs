/*
 * Sets the server's content as JSON, lets the client fetch it, and checks which offers appear, how
 * often, and where links lead. For plain promotions Tell publishes a list and Open shows whatever
 * Promotions.Next names, so a test walks through the list by opening and closing. Bundles and
 * small packs are set first and learned through SignInAnew, since the client must know of them
 * before a popup or a lobby entry can exist. Another day is imitated by changing the client's
 * stored records, not by moving the clock.
 */
namespace Duzu.Tests;

public sealed class PromotionTests : OnlineLobby
{
    /// <summary>
    /// Takes the promotions as JSON objects separated by commas and puts them into the list.
    /// Setting the content alone changes nothing in the client; the receipt brings it there.
    /// </summary>
    private void Tell(string promotions)
    {
        SetContent("promotions", $$"""{ "promotions": [{{promotions}}] }""");
        FetchReceipt();
    }

    /// <summary>
    /// Shows the next promotion, if there is one, and returns its id for comparing. Showing it
    /// counts, so a second call may give another id, whereas reading Promotions.Next leaves the
    /// counts alone.
    /// </summary>
    private string Open()
    {
        var id = Promotions.Next;
        if (id.Length > 0) PopupController.Instance.ShowPopup(Promotions.Open(id)!);
        play.Advance(1);
        return id;
    }

    [Fact]
    public void Each_is_shown_to_whom_it_is_for_and_as_often_as_it_says()
    {
        // The first three are passed over: one is for level 2 and up, one for those with less than
        // 100 coins, and one ran for a single hour without repeating. That leaves shop, then last,
        // in the order of the list.
        Tell("""
            { "shows": { "id": "later", "title": "PROMO_INVITE" }, "fromLevel": 2 }, { "shows": { "id": "poor", "title": "PROMO_INVITE" }, "poorerThan": 100 },
              { "shows": { "id": "over", "title": "PROMO_INVITE" }, "when": { "begins": "2020-01-01T00:00:00Z", "hours": 1, "everyDays": 0 } },
            { "shows": { "id": "shop", "title": "PROMO_WEAR", "url": "/store/cash", "showCount": 1 } }, { "shows": { "id": "last", "title": "NOBODY_KNOWS_THIS", "message": "NOBODY_KNOWS_THIS_TEXT" } }
            """);
        Assert.Equal("shop", Open());
        Tap("ActionButton");
        Assert.True(IsShown(POPUPS.STORE_POPUP_NEW));
        Tap("CloseButton");
        play.Advance(1);
        Assert.Equal("last", Open());
        Assert.Contains("News", play.Texts);
        // Neither text key exists. The title falls back to a general one, and the message is left
        // out instead of showing its key.
        Assert.DoesNotContain(play.Texts, text => text.Contains("NOBODY_KNOWS"));
        Tap("NoButton");
        Assert.Equal("", Open());
        // On another day it's there again, unless it has been seen often enough.
        DuzuCache.SetOfferPopupFreq(Engine.JSONNode.None, "bundlePopup");
        // Clearing the day's record lets last return, while shop has used up its showCount of 1
        // and stays away.
        Assert.Equal("last", Promotions.Next);
    }

    [Fact]
    public void A_power_up_is_told_of_on_three_days_at_most_and_never_to_who_has_used_it()
    {
        void AnotherDay() => DuzuCache.SetOfferPopupFreq(Engine.JSONNode.None, "bundlePopup");
        Tell("""{ "shows": { "id": "two_dice", "title": "PROMO_TWO_DICE", "showCount": 3, "powerup": "6" } },"""
            + """ { "shows": { "id": "reroll", "title": "PROMO_REROLL", "showCount": 3, "powerup": "reroll" } }""");
        // The third part of the loop forgets the day's record, so each round is a new day. On the
        // first day reroll follows two_dice; after that it counts as used, and two_dice goes on
        // alone until its three days are over.
        for (var day = 0; day < 3; day++, AnotherDay())
        {
            Assert.Equal("two_dice", Open());
            Tap("NoButton");
            Assert.Equal(day == 0 ? "reroll" : "", Promotions.Next);
            // It has been rolled again: no more of that.
            PowerupsSeen.Know("");
        }
        Assert.Equal("", Promotions.Next);
        // With the count back at 0 the promotion returns, so it was the count that had stopped it.
        // The use of the power-up just after stops it again although the count has room.
        DuzuCache.SetPromoCountLifeTime("two_dice", 0);
        Assert.Equal("two_dice", Promotions.Next);
        // One of the two dice has been chosen.
        PowerupsSeen.Know("7");
        Assert.Equal("", Promotions.Next);
    }

    [Fact]
    public void Some_come_again_on_the_same_day_with_another_visit_to_the_lobby()
    {
        Tell("""{ "shows": { "id": "words", "title": "PROMO_INVITE", "button_text": "TEXT_OF_ANOTHER_VERSION", "action": 4, "showCountPerDay": 2 } }""");
        Assert.Equal("words", Open());
        // The promotion names a button text that this client doesn't have, so the general word for
        // going on stands there instead.
        Assert.Contains(LanguageManager.Instance.GetText("CONTINUE_TOKEN"), play.Texts);
        Tap("ActionButton");
        Assert.True(IsShown(POPUPS.LANGUAGE_SELECT_MENU));
        // One of the two shows for today is left, but not within the same visit. The next visit
        // brings the second, and the one after that brings nothing, as both are used up.
        Assert.Equal("", Promotions.Next);
        DuzuCache.LobbyVisitCount++;
        Assert.Equal("words", Open());
        DuzuCache.LobbyVisitCount++;
        Assert.Equal("", Promotions.Next);
        // Counts of another day don't matter.
        DuzuCacheReaderWriter.Instance.SaveStringToCache("tw:t:promoshow_cbt" + DuzuCache.Pid, """{ "1700000000000": { "words": 2 } }""");
        Assert.Equal("words", Promotions.Next);
    }

    [Fact]
    public void A_promotion_with_a_picture_of_the_server_waits_for_it()
    {
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        // Set before the promotions are told, because their pictures are fetched from this
        // address.
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        Tell("""{ "shows": { "id": "lost", "title": "PROMO_INVITE", "image_url": "nowhere" } },"""
            + """ { "shows": { "id": "found", "title": "PROMO_INVITE", "message": "PROMO_INVITE_TEXT", "image_url": "promo-together" } }""");
        // A promotion whose picture isn't there yet is not offered at all. The one whose picture
        // can't be had must not hold up the one behind it.
        Await(() => Promotions.Next.Length > 0);
        Assert.Equal("found", Open());
        Assert.NotNull(play.Find("PromoImage")!.GetComponent<Engine.Picture>()!.Image);
    }

    /// <summary>On the first day, on the same day again, and on the two that follow.</summary>
    [Theory, InlineData(-1, 0, false, "yes no yes yes"), InlineData(2, 2, false, "yes no yes no"), InlineData(2, 3, true, "yes yes yes no")]
    public void A_sale_is_told_of_as_often_as_the_server_says(int most, int times, bool alsoOnOneDay, string expected)
    {
        var sale = new CurrentSaleMeta { SaleId = "owl", PromoMaxShowCount = most, PromoDayFreq = times, ByPassDayCheck = alsoOnOneDay };
        var shown = new List<string>();
        // Each number is the days since the last show. With 2, 2 and false: shown, refused on the
        // same day, shown the next day, and then refused because two were enough. With -1 no such
        // end comes, and with true the same day is no hindrance.
        foreach (var daysLater in new[] { 0, 0, 1, 1 })
        {
            // Moves the last show back instead of the clock forward. It is counted from now, as a
            // successful show in the round before has stored the present moment.
            if (daysLater > 0) DuzuCache.SaleShown("owl").Value = Clock.UtcNow.AddDays(-daysLater);
            var can = SalePopupCache.CanShow(sale);
            shown.Add(can ? "yes" : "no");
            if (can) SalePopupCache.SavePopupShown(sale.SaleId);
        }
        Assert.Equal(expected, string.Join(' ', shown));
    }

    [Fact]
    public void Who_has_become_rich_meanwhile_isnt_told_what_is_for_the_poor()
    {
        // The upper end is not part of the range: somebody with 500 coins passes a max of 501, and
        // with 501 no longer does.
        Tell($$"""{ "shows": { "id": "small", "title": "PROMO_INVITE", "clientConditions": { "WalletRange": { "max": {{Player.Coins + 1}} } } } }""");
        Assert.Equal("small", Promotions.Next);
        // Only the client's own numbers change and nothing is fetched, so the condition has to be
        // checked each time Next is asked for.
        UserController.Instance.UpdatePlayerEconomy(Player.Coins + 1, Player.Cash);
        Assert.Equal("", Promotions.Next);
    }

    [Fact]
    public void A_precious_thing_is_sold_as_long_as_it_is_there()
    {
        // It began long ago and lasts 900000 hours, about a hundred years, so it is on sale
        // whenever the test runs.
        SetContent("bundles", """{ "bundles": [{ "id": "star", "title": "T", "place": "legendary", "price": 12, "inAll": 1,"""
            + """ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 900000, "everyDays": 0 }, "items": [[{ "assets": { "reward": { "dice": { "id": ["21"] } } } }]] }] }""");
        SignInAnew();
        var show = new LegendaryAutoShow();
        Assert.True(show.CanShow());
        show.GetPopUp(popup => PopupController.Instance.ShowPopup(popup!));
        // Tells the auto show that its popup was seen; this is what uses up the day's turn.
        show.OnShowComplete(true);
        // Once a day, as the server says nothing else.
        Assert.False(show.CanShow());
        play.Advance(1);
        Assert.Contains("$12", play.Texts);
        Tap("NoButton");
        // Who wants it later finds it in the store, which knows all that it has by then.
        Await(() => StoreController.Instance.storeRewardMeta.Coin.Qty > 0);
        FetchReceipt();
        ActionShowStore.Create("exclusive", source: "test").RunAction();
        stage.Advance(1);
        // The price is the only thing to know the card by. Its last button is the one that leads
        // to paying.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<ItemCard>()
            .First(card => card.Object.GetComponentsInChildren<Engine.Label>().Any(label => label.Text == "$12")).Object.GetComponentsInChildren<Engine.Button>()
            .Last().Object);
        stage.Advance(.5);
        Tap("PayButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "21"));
        // Once the thing is owned there is nothing left to offer, so the lobby's entry goes as
        // well.
        Await(() => !LobbyEntries.Find("legendary").IsThere());
    }

    [Theory, InlineData(720, 1280), InlineData(1280, 720)]
    public void A_precious_thing_is_seen_whole(int width, int height)
    {
        // The screen gets its shape before the popup is made, so that the popup is laid out for it
        // from the start.
        stage.Fit(new(width, height));
        SetContent("bundles", """{ "bundles": [{ "id": "star", "title": "T", "place": "legendary", "price": 12, "inAll": 1,"""
            + """ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 900000, "everyDays": 0 }, "items": [[{ "assets": { "reward": { "board": { "id": ["10"] } } } }]] }] }""");
        SignInAnew();
        // Create needs the offer to have arrived; its result is used without a check for null.
        Await(() => LegendaryPromoPopup.OnSale != null);
        PopupController.Instance.ShowPopup(LegendaryPromoPopup.Create()!);
        stage.Advance(1);
        var (picture, clock) = (play.Find("AssetPlaceholder")!, play.Find("timeLeftTextComp")!);
        // It floats up and down.
        for (var i = 0; i < 20; i++, stage.Advance(.1))
        {
            var place = picture.Frame.WorldBounds;
            Assert.True(picture.Parent!.Frame.WorldBounds is var room && room.Y <= place.Y && place.Top <= room.Top, $"{place} is cut off");
            Assert.False(clock.Frame.WorldBounds.Overlaps(place), $"The clock covers {place}");
        }
    }

    [Fact]
    public void The_lobby_leads_to_the_offer_that_the_server_names()
    {
        void Name(string url)
        {
            // The first entry is for those with less than one coin, which this player isn't, so
            // the button has to take the second.
            SetContent("promotions", $$"""{ "promotions": [], "saleButton": [{ "url": "/store/cash", "poorerThan": 1 }, { "url": "{{url}}" }] }""");
            // Who is told of a place has it from the login on.
            ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_LOBBY_SALE_BUTTON, 2);
            UserController.Instance.StartExtendedUserDataGet();
            Await(() => LobbySaleButtonController.Instance.CurrentButtonUrl == url);
            play.Advance(1);
        }

        SetContent("bundles", """{ "bundles": [{ "id": "star", "title": "T", "place": "legendary", "price": 12, "inAll": 1,"""
            + """ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 900000, "everyDays": 0 }, "items": [[{ "assets": { "reward": { "dice": { "id": ["21"] } } } }]] }] }""");
        SignInAnew();
        Name("/store/exclusive");
        Await(() => play.Texts.Contains("NEW"));
        // As long as numbers leave room.
        Assert.Null(play.Find("RedDot"));
        // Empties the notification counts. Numbers take the place of the dot, so it only appears
        // once they are gone.
        LobbyNotificationController.Instance.Deserialize(JSONNode.None);
        play.Advance(1);
        Assert.True(play.Find("RedDot")!.IsActive);
        Tap("sale_button");
        Assert.Contains("$12", play.Texts);
        Tap("CloseButton");
        // Opening the store has used up the news. The dot may be gone or just hidden; either will
        // do.
        Assert.False(play.Find("RedDot")?.IsActive == true);
        // Where there are no bundles, no link leads: the others take turns.
        StarterPackController.Instance.OnUserGet(new());
        SignInAnew();
        Name("/store/bundles");
        Assert.Null(play.Find("sale_button"));
    }

    [Fact]
    public void Who_runs_low_is_offered_small_packs_after_a_game_and_reminded_once()
    {
        // Makes small packs that are offered to those with few coins, with the limit given. The
        // coin pack exists and the cash pack doesn't, which is how the test sees that unknown
        // packs are left out.
        static string Small(int coins) =>
            $$"""{ "smallPacks": { "packsConfig": { "1": { "packs": { "coinPacks": ["coins_pack_1"], "cashPacks": ["gone"] }, "popuptimeInterval": 100000,"""
                + $$""" "popupThreshold": { "coins": {{coins}}, "cash": 0 }, "purchaseLimit": 1 } } }, "bundles": [] }""";
        var show = new ElpPopUpLobbyAutoShow();
        SetContent("bundles", Small(6000));
        SignInAnew();
        // Nobody has played yet.
        Assert.False(show.CanShow());
        var due = DuzuCache.ELPNotifTime;
        // The reminder is planned in seconds from now, even though the popup itself can't show
        // yet. It must not lie beyond the interval of 100000.
        Assert.InRange(due, Utils.SecondsNow() + 19_000, Utils.SecondsNow() + 100_000);
        Assert.Contains("elp_notification", DuzuCache.LnInfo);
        // Stands for a game having been played, the one condition that was still missing.
        Match.Last.Initialized = true;
        Assert.True(show.CanShow());
        // Asking again must not push the reminder further away.
        Assert.Equal(due, DuzuCache.ELPNotifTime);
        SceneObject? popup = null;
        show.GetPopUp(loaded => popup = loaded);
        PopupController.Instance.ShowPopup(popup!);
        play.Advance(1);
        // There is no such cash.
        Assert.Contains("$1", play.Texts);
        Assert.False(play.Find("cashContainer")?.IsActive == true);
        show.OnShowComplete(true);
        Assert.False(show.CanShow());
        SetContent("bundles", Small(100));
        SignInAnew();
        Assert.False(show.CanShow());
        // CanShow was false already after the first show, so it proves little here. The erased
        // time and the missing entry show that a player above the new limit of 100 is no longer
        // reminded.
        Assert.Equal(-1, DuzuCache.ELPNotifTime);
        Assert.DoesNotContain("elp_notification", DuzuCache.LnInfo);
    }

    [Fact]
    public void Where_a_server_counts_down_what_is_left_there_are_never_fewer_than_seven()
    {
        var sale = new SaleMeta { MaxSaleCount = 75, SaleDur = 3_600_000, CountDownDur = 1_900_000, TimeDelta = 7_200_000 };
        // The count falls with the time left: all of the 3600 seconds give 75, half give 37.5 and
        // so 37, and the last second would give 0 but is held at 7.
        Assert.Equal([75, 37, 7], new[] { 3600, 1800, 1 }.Select(left => FakeSaleCounterView.CountAt(sale, sale.EndTime - left)));
    }

    [Fact]
    public void A_link_leads_to_one_kind_of_things()
    {
        // The last part of the path picks the tab, so opening the inventory alone is not enough:
        // the emoji tab has to be the one switched on.
        LinkRoutes.Follow(new Dictionary<string, string> { ["promo"] = "/inventory/emoji" });
        Await(() => IsShown(POPUPS.INVENTORY_POPUP_V2));
        Assert.True(play.Find("EMOJIPACK")!.GetComponent<Toggle>()!.IsOn);
    }
}
