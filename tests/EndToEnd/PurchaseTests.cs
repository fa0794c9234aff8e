using System.Globalization;

namespace Duzu.EndToEnd;

/// <summary>Between paying and receiving anything may end at any moment: nothing is lost, and nothing comes twice.</summary>
public sealed class PurchaseTests : RealGame
{
    private OwnBackend backend_;

    public PurchaseTests() : base("purchase-", 4, startsBackend: false) => backend_ = StartBackend();

    public override void Dispose()
    {
        backend_.Dispose();
        base.Dispose();
    }

    private OwnBackend StartBackend() => new(BackendData, server_);

    /// <summary>The orders that the test store hasn't been told the end of.</summary>
    private string[] Waiting =>
        [.. JSONNode.Parse(File.ReadAllText(Path.Combine(data_, "player", "test-store.json")))["orders"].Select(order => order["orderId"].Text)];

    /// <summary>The orders whose coins have moved, as often as they did. Coins and cash of one order stand in lines of their own.</summary>
    private (string Order, bool Cash)[] Given()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return [.. database.Query("SELECT reason, cash > 0 FROM ledger WHERE reason LIKE 'order %'",
            row => (row.GetString(0)["order ".Length..], row.GetBoolean(1)))];
    }

    /// <summary>
    /// Collects what was bought. While the back end doesn't answer, the player reads that
    /// it's on its way; a busy machine takes its time to start one.
    /// </summary>
    private static void Collect(WindowDriver game) => game.Tap("CollectButton", seconds: 90);

    private static void OpenStore(WindowDriver game) => game.Until(seen =>
    {
        if (seen.Any(sight => sight.TakesTaps && sight.Is("BuyButton"))) return true;
        // Newcomers are shown where to begin, a moment after the lobby has come; a tap that was meant for that can open something else. A
        // pack can bring several things, each on a card of its own.
        var way = new[] { "FTUEOverlay", "store", "CloseButton", "CollectButton" }.Select(id => seen.LastOrDefault(sight => sight.TakesTaps && sight.Is(id)))
            .FirstOrDefault(sight => sight != null);
        if (way == null) return false;
        game.Tap(way.Place);
        Thread.Sleep(1000);
        return false;
    }, "the store");

    /// <summary>The number of purchases in which something is killed. DUZU_KILLS=50 takes a quarter of an hour.</summary>
    private static readonly int kills_ = int.Parse(Environment.GetEnvironmentVariable("DUZU_KILLS") ?? "3", CultureInfo.InvariantCulture);

    [WindowFact]
    public void A_pack_is_bought_by_mouse_and_comes_once_though_the_game_is_killed_right_after()
    {
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            OpenStore(game);
            game.Tap("BuyButton");
            Picture(game, "checkout");
            game.Tap("PayButton");
            game.Until(seen => seen.Any(sight => sight.Is("CollectButton")), "what was bought");
            Picture(game, "bought");
            game.Tap("CollectButton");
            Picture(game, "collected");
        }
        var random = new Random(3);
        var ordered = new HashSet<string>();
        for (var i = 0; i < kills_; i++)
        {
            var before = Waiting;
            // In a broad window bundles cover the coins, and those bring more than coins.
            using (var game = Start(720, 1280))
            {
                foreach (var _ in before) Collect(game);
                OpenStore(game);
                game.Tap("BuyButton");
                // It may be down when the player pays, or end in the middle.
                if (i % 3 == 1) backend_.Dispose();
                game.Tap("PayButton");
                Thread.Sleep(random.Next(100));
                if (i % 3 == 2) backend_.Dispose();
            }
            if (i % 3 > 0) backend_ = StartBackend();
            ordered.UnionWith(Waiting);
        }
        var last = Waiting;
        using (var game = Start(720, 1280))
        {
            foreach (var _ in last) Collect(game);
            OpenStore(game);
            Picture(game, "later");
            Assert.Empty(Waiting);
        }
        var given = Given();
        Assert.Equal(given.Distinct(), given);
        Assert.Subset(given.Select(line => line.Order).ToHashSet(), ordered);
    }
}
