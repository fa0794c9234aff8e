using Duzu.Backend;
using Duzu.Backend.Players;
using Engine;
using Xunit.Abstractions;

namespace Duzu.Tests;

public sealed class OfferTests(ITestOutputHelper output) : OnlineLobby
{
    private const string Day = "tw:t:offer_popup_freq_bundlePopup";

    public override void Dispose()
    {
        base.Dispose();
        ServerTime.Ahead = default;
    }

    private long reason_ = Utils.SecondsNow();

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
        Assert.Equal("001001", Ask(new() { eachSession = 2 }, login, game, game, game, game, game));
        Assert.Equal("011", Ask(new() { eachSession = 0 }, login, game, game));
        Assert.Equal("110", Ask(new() { maxCount = 2 }, login, login, game));
        // Its days are over.
        var (inVain, began) = (0, Utils.SecondsNow() - 3 * 86_400);
        Assert.False(PopupSurfacingHelper.isPopupAllowed(began, new() { days = 2 }, game, ref inVain));
        Assert.True(PopupSurfacingHelper.isPopupAllowed(began, new() { days = 3 }, game, ref inVain));
    }

    /// <summary>A week of four visits to the lobby each day, with what is really sold.</summary>
    [Theory]
    [InlineData("newcomer"), InlineData("early payer"), InlineData("payer")]
    public void Each_player_meets_offers_for_reasons_of_their_own(string who)
    {
        foreach (var name in new[] { "bundles", "ladders", "promotions" }) SetContent(name, new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream(name + ".json")!).ReadToEnd());
        var begins = new DateTimeOffset(2027, 2, 1, 9, 0, 0, TimeSpan.Zero);
        ServerTime.Ahead = begins - DateTimeOffset.UtcNow;
        // The account is as old as the week.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = $at", ("$at", begins.ToUnixTimeMilliseconds())));
        Player.GamesPLayed = 5;
        var met = new List<(int Day, string Offer, string Id)>();
        for (var day = 0; day < 7; day++)
        {
            ServerTime.Ahead = begins.AddDays(day) - DateTimeOffset.UtcNow;
            DuzuCacheReaderWriter.Instance.SaveStringToCache(Day, "");
            DuzuCache.LoginSessionCountOffer++;
            if (who == "payer" || who == "early payer" && day == 1) Pay(who == "payer" ? "coins_pack_5" : "starter_pack", $"{who} {day}");
            // On the third day whoever doesn't pay has lost their coins.
            if (who == "newcomer" && day == 2) backend.Database.Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: Service<Purses>().Tell(Player.Pid)!.coins - 100));
            if (who == "payer" && day == 0) backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: 5000));
            Learn();
            for (var visit = 0; visit < 4; visit++)
            {
                if (Offers.Choose(visit == 0 ? OfferPopupSource.USER_LOGIN : OfferPopupSource.RECEIPT_FETCH) is not { } offer) continue;
                met.Add((day, offer.Name, offer.Now()));
                _ = Offers.Open(offer);
            }
        }
        foreach (var day in met.GroupBy(offer => offer.Day)) output.WriteLine($"{who} | {day.Key + 1} | {string.Join(", ", day.Select(offer => $"{offer.Offer} ({offer.Id})"))}");
        Assert.All(met.GroupBy(offer => (offer.Day, offer.Id)), same => Assert.True(same.Count() <= 2, $"{same.Key}"));
        Assert.Equal(who == "newcomer", met.Exists(offer => offer is { Offer: "rescue", Day: 2 }));
        Assert.Equal(who != "early payer", met.Exists(offer => offer is { Offer: "starter", Day: > 1 }));
    }

    private void Pay(string pack, string order) => backend.Database.Change(() =>
    {
        Service<Backend.Rewards.Grants>().Give(Player.Pid, "test", Service<Features>().Sell(new(Player.Pid, pack, [], ServerTime.Now))!);
        backend.Database.Execute("INSERT INTO orders (id, pid, pack, granted, at) VALUES ($id, $pid, $pack, '{}', $now)", ("$id", order), ("$pid", Player.Pid), ("$pack", pack), ("$now", ServerTime.Now.ToUnixTimeMilliseconds()));
    });

    private void Learn()
    {
        FetchReceipt();
        FetchExtended();
        var news = BundleController.Instance.Refresh();
        Await(() => news.IsCompleted);
    }
}
