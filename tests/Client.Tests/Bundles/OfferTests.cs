/*
 * Checks when offers show themselves and to whom, from the bare frequency rule up to a simulated
 * week with the content that is really sold. The week moves the server's clock day by day, pays
 * straight into the database, signs in again and notes every popup that comes with the login or on
 * a visit to the lobby. The notes are judged only at the end. ServerTime.Ahead is shared by all
 * tests, so it has to be set back after each one.
 */
using Duzu.Backend;
using Xunit.Abstractions;

namespace Duzu.Tests;

public sealed class OfferTests(ITestOutputHelper output) : OnlineLobby
{
    /// <summary>
    /// The clock is static and would otherwise stay moved for the next test.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        ServerTime.Ahead = default;
    }

    /// <summary>
    /// The second in which a reason began. It also tells reasons apart, so each call of Ask takes
    /// another one and doesn't inherit earlier showings.
    /// </summary>
    private long reason_ = Utils.SecondsNow();

    /// <summary>
    /// Gives one digit for each source in turn, 1 for allowed. The count of vain attempts runs
    /// through the whole call, so the order of the sources matters.
    /// </summary>
    private string Ask(PopupFrequency frequency, params OfferPopupSource[] sources)
    {
        // Each time another one: it begins anew.
        var inVain = 0;
        reason_--;
        return string.Concat(sources.Select(source => PopupSurfacingHelper.isPopupAllowed(reason_, frequency, source, ref inVain, "test") ? "1" : "0"));
    }

    [Fact]
    public void What_has_a_reason_shows_itself_as_often_as_the_server_says()
    {
        const OfferPopupSource login = OfferPopupSource.USER_LOGIN, game = OfferPopupSource.RECEIPT_FETCH;
        // With 2 the popup comes at every third attempt, here the third and the sixth. With 0 it
        // comes at each receipt but still not at the login, and maxCount ends it after two
        // showings.
        Assert.Equal("001001", Ask(new() { eachSession = 2 }, login, game, game, game, game, game));
        Assert.Equal("011", Ask(new() { eachSession = 0 }, login, game, game));
        Assert.Equal("110", Ask(new() { maxCount = 2 }, login, login, game));
        // Its days are over.
        var (inVain, began) = (0, Utils.SecondsNow() - 3 * 86_400);
        Assert.False(PopupSurfacingHelper.isPopupAllowed(began, new() { days = 2 }, game, ref inVain));
        Assert.True(PopupSurfacingHelper.isPopupAllowed(began, new() { days = 3 }, game, ref inVain));
    }

    /// <summary>A week of three visits to the lobby each day, with what is really sold.</summary>
    [Theory]
    [InlineData("newcomer"), InlineData("early payer"), InlineData("payer")]
    public void Each_player_meets_offers_for_reasons_of_their_own(string who)
    {
        foreach (var name in new[] { "bundles", "ladders", "promotions" })
            SetContent(name, new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream(name + ".json")!).ReadToEnd());
        // A fixed start gives each run the same days of the calendar, on which offers may depend.
        var begins = new DateTimeOffset(2027, 2, 1, 9, 0, 0, TimeSpan.Zero);
        ServerTime.Ahead = begins - Calendar.Now;
        // The account is as old as the week.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = $at", ("$at", begins.ToUnixTimeMilliseconds())));
        // Experience sets the two paying players apart from the newcomer before the first day.
        if (who != "newcomer") backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: 5000));
        ILobbyAutoShow[] offers =
        [
            new PromoPopUpLobbyAutoShow(), new ElpPopUpLobbyAutoShow(), new EppLobbyAutoShow(), new StarterPackLobbyAutoShow(),
            new OfferBundlePackAutoShow(), new BundleSalePopupAutoShow(), new CustomBundleLobbyAutoShow(), new LadderSalePopupAutoShow(),
            new LegendaryAutoShow(),
        ];
        var met = new List<(int Day, string Offer)>();
        for (var day = 0; day < 7; day++)
        {
            // Reckoned from the true time on each day and not added up, so the time that the test
            // itself takes doesn't pile up.
            ServerTime.Ahead = begins.AddDays(day) - Calendar.Now;
            stage.Advance(.1);
            // What is lacking is said once: the new day's own answer mustn't have it.
            Await(AllIsAnswered);
            // This device remembers what was shown on one day.
            foreach (var offer in new[] { "bundlePopup", "ls" }) DuzuCache.SetOfferPopupFreq(Engine.JSONNode.None, offer);
            DuzuCache.StarterPackPopupSchedule = 0;
            foreach (var sale in new[] { "dice", "board" })
                DuzuCache.SaleShown("legendary_" + sale).Value = Clock.UtcNow.AddDays(-1);
            // The payer buys a coin pack every day, the early payer only the starter pack on the
            // second day. The day is part of the order's id and keeps the ids different.
            if (who == "payer" || who == "early payer" && day == 1) Pay(who == "payer" ? "coins_pack_5" : "starter_pack", $"{who} {day}");
            // On the third day whoever doesn't pay has lost their coins.
            if (who == "newcomer" && day == 2)
                backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: Service<Purses>().BalancesOf(Player.Pid)!.coins - 100));
            SignInAgain();
            met.AddRange(Opened().Select(popup => (day, popup)));
            for (var visit = 0; visit < 3; visit++, DuzuCache.LobbyVisitCount++)
            {
                // Two are the most on one visit.
                foreach (var offer in offers.OrderByDescending(offer => offer.GetPriority()).Where(offer => offer.CanShow()).Take(2))
                {
                    // The popup is read right after the call, so it counts only if it was handed
                    // over during it. OnShowComplete is told of a failure too.
                    SceneObject? popup = null;
                    offer.GetPopUp(loaded => popup = loaded);
                    offer.OnShowComplete(popup != null);
                    if (popup != null) met.Add((day, NameOf(popup)));
                }
            }
        }
        foreach (var day in met.GroupBy(offer => offer.Day)) output.WriteLine($"{who} | {day.Key + 1} | {string.Join(", ", day.Select(offer => offer.Offer))}");
        var runOut = LanguageManager.Instance.GetText("OUT_OF_CURRENCY_TITLE");
        // Each has its own frequency: none comes twice on a day, but for what is said at once and with the next login.
        Assert.All(met.GroupBy(offer => offer),
            same => Assert.True(same.Count() == 1 || same.Key.Offer.Contains(runOut, StringComparison.Ordinal), $"{same.Key}"));
        // Taking all but 100 coins on day 2 must bring the newcomer the offer for an empty purse
        // on that day or the next; the paying players mustn't see it then.
        Assert.Equal(who == "newcomer", met.Exists(offer => offer.Day is 2 or 3 && offer.Offer.Contains(runOut, StringComparison.Ordinal)));
        var starter = LanguageManager.Instance.GetText("STARTER_PACK");
        if (who == "newcomer") Assert.True(met.Count(offer => offer.Offer.Contains(starter, StringComparison.Ordinal)) > 3);
        // Days count from 0 and the purchase is on day 1, so from day 2 on the starter pack
        // mustn't come back.
        if (who == "early payer") Assert.DoesNotContain(met, offer => offer.Day > 1 && offer.Offer.Contains(starter, StringComparison.Ordinal));
    }

    /// <summary>The server tells of it only as often as it may show itself.</summary>
    [Fact]
    public void What_who_has_run_out_is_offered_stays_in_the_lobby_until_its_time_is_over()
    {
        // Leaves 10 of the 5,000 coins, few enough for the rescue pack to be offered.
        backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 4990));
        FetchReceipt();
        for (var login = 0; login < 3; login++)
        {
            Assert.True(LobbyEntries.Find("rescue_pack").IsThere());
            BeginAnew();
        }
        ServerTime.Ahead += TimeSpan.FromDays(1);
        BeginAnew();
        Assert.False(LobbyEntries.Find("rescue_pack").IsThere());
    }

    /// <summary>
    /// For a price of 100 a small pack is enough and the newcomers' popup opens; for 320 it isn't,
    /// and the general popup for lacking funds takes its place. Exactly one of the two may be
    /// shown.
    /// </summary>
    [Theory, InlineData(100, true), InlineData(320, false)]
    public void Newcomers_who_lack_cash_are_offered_their_small_packs_where_one_is_enough(int price, bool isEnough)
    {
        RestartBackend(TimeSpan.FromDays(2));
        BeginAnew();
        Await(() => EarlyPayerIapController.Instance.isEligibleForNewEppPacks);
        ActionShowInsufficientFundsPopup.Create(ItemTypes.Cash, price, false, "test").RunAction();
        Assert.Equal((isEnough, !isEnough), (IsShown(POPUPS.NEWPLAYER_IAP_POPUP), IsShown(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP)));
    }

    /// <summary>
    /// Joins the last part of the popup's name with its title, so that two offers in the same kind
    /// of popup stay apart when they are counted. Hidden labels are searched as well.
    /// </summary>
    private static string NameOf(SceneObject popup) =>
        $"{popup.Name.Split('/')[^1]} \"{popup.GetComponentsInChildren<Engine.Label>(true).FirstOrDefault(label => label.Object.Name is "Plate" or "Title" or "headerText")?.Text}\"";

    /// <summary>What has shown itself with the login; free coins come before what is sold.</summary>
    private List<string> Opened()
    {
        var opened = new List<string>();
        for (var turn = 0; turn < 3; turn++)
        {
            // What is the second waits for the next visit.
            LobbyTurn.BeginVisit();
            play.Advance(2);
            opened.AddRange(new[] { POPUPS.BUNDLE_POPUP, POPUPS.OFFER_POPUP, POPUPS.OFFER_POPUP_ANIMATED }.Select(popup => PopupController.Instance.GetPopup(
                popup, true))
                .OfType<SceneObject>().Where(PopupController.Instance.IsPopupActive).Select(NameOf));
            // Clears the screen for the next turn; a popup left open would be noted again.
            PopupController.Instance.HideAllActivePopups();
        }
        return opened;
    }

    /// <summary>
    /// Goes past the till: it grants the content of the pack and then writes the order, by which
    /// the player counts as somebody who has paid.
    /// </summary>
    private void Pay(string pack, string order) => backend.Database.Change(() =>
    {
        Service<Backend.Rewards.Grants>().Give(Player.Pid, "test", Service<Features>().Sell(new(Player.Pid, pack, [], ServerTime.Now))!);
        backend.Database.Execute("INSERT INTO orders (id, pid, pack, granted, at) VALUES ($id, $pid, $pack, '{}', $now)", ("$id", order), ("$pid", Player.Pid),
            ("$pack", pack), ("$now", ServerTime.Now.ToUnixTimeMilliseconds()));
    });

    private void SignInAgain()
    {
        var isTold = false;
        UserController.Instance.StartUserGet(answer =>
        {
            UserController.Instance.ParseUserGetResponse(answer.Payload!);
            UserController.Instance.UpdateUserFetchInProgress(false);
            // Set last, so the wait below ends only when the answer has been taken in completely.
            isTold = true;
            return Task.CompletedTask;
        });
        Await(() => isTold);
        FetchExtended();
        Await(AllIsAnswered);
    }
}
