/*
 * Builds a small web application from the back end's own services, a feature that fails and two
 * routes, to test what routes promise: one answer for each request id, all or nothing when a call
 * fails, and a price that the client has seen. Open builds and starts it, and a test calls it
 * again on the same folder to play a restart. Ask sends a raw call, and Buy wraps it for the shop
 * and picks the numbers out of the envelope. Player and token are made once and outlive a restart.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Duzu.Backend.Tests;

/// <summary>Tests what every feature relies on, with a shop that isn't in the game.</summary>
public sealed class RoutesTests : IAsyncLifetime
{
    /// <summary>
    /// Serves both as the stored record and as the answer of /buy, so the field's name is also the
    /// key that Buy reads.
    /// </summary>
    public sealed class Shelf : PlayerState
    {
        public int sold;
    }

    public sealed class Order
    {
        [Seen] public int? price;
    }

    /// <summary>
    /// Pays first and fails afterwards, so 1000 coins too many would show that its work wasn't
    /// undone.
    /// </summary>
    private sealed class Broken(Purses purses) : Feature
    {
        public override void OnGameFinished(GameResult result)
        {
            purses.Add(result.Pid, "broken", coins: 1000);
            throw new InvalidOperationException("a feature that fails");
        }
    }

    /// <summary>
    /// A new player has 50 cash, enough for one purchase and 20 short of nothing more than a second
    /// price of 30 would allow: the next one is refused.
    /// </summary>
    private const int Price = 30;

    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly HttpClient http_ = new();
    private WebApplication app_ = null!;
    private string pid_ = "", token_ = "";

    private T Service<T>() where T : notnull => app_.Services.GetRequiredService<T>();

    private async Task Open()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        BackendHost.AddServices(builder.Services, new(folder_));
        // Has to be registered before Build, since the services are fixed from then on.
        builder.Services.AddSingleton<Feature, Broken>();
        app_ = builder.Build();
        app_.Urls.Add("http://127.0.0.1:0");
        // The tables must be there before a route or a player touches them, so this comes ahead of
        // the start.
        Migrations.Run(Service<Database>());
        var routes = ActivatorUtilities.CreateInstance<Routes>(app_.Services, app_);
        // The purse ends as it was, but the call spends without asking what price was seen, and
        // that alone must make it fail.
        routes.Change("/careless", call =>
        {
            Service<Purses>().Spend(call.Pid, "shop", cash: Price);
            Service<Purses>().Add(call.Pid, "shop", cash: Price);
            return new EmptyResponse();
        });
        routes.Change("/buy", call =>
        {
            call.MustHaveSeen(call.Read<Order>().price, Price);
            var shelf = Service<PlayerStates>().Read<Shelf>(call.Pid);
            shelf.sold++;
            // The goods come first: a purse that holds too little must take them back.
            Service<PlayerStates>().Save(shelf);
            // The first purchase brings 1 coin, the second 2 and so on, so an answer shows which
            // purchase it belongs to.
            Service<Grants>().Give(call, "shop", Reward.Of(coins: shelf.sold));
            Service<Purses>().Spend(call.Pid, "shop", cash: Price);
            return shelf;
        });
        await app_.StartAsync();
    }

    public async Task InitializeAsync()
    {
        await Open();
        var (player, token) = Service<PlayerStore>().Create("IN", 0);
        (pid_, token_) = (player.Pid, token);
    }

    public async Task DisposeAsync()
    {
        await app_.DisposeAsync();
        http_.Dispose();
        Folders.Remove(folder_);
    }

    private async Task<JSONNode> Ask(string path, string request = "", string? token = null, string seen = "")
    {
        // The address is read at each call, because port 0 lets the system choose and a restart
        // may choose another.
        var answer = await http_.SendAsync(RequestId.Post(app_.Urls.First() + path, request, [new("pid", pid_), new("access_token", token ?? token_)], seen));
        return JSONNode.Parse(await answer.Content.ReadAsStringAsync());
    }

    /// <summary>
    /// Says that the right price was seen. The result is a tuple, so two answers can be compared as
    /// a whole, with the number of the purse's last movement among the values.
    /// </summary>
    private async Task<(int Code, int Sold, long Coins, long Cash, long Movement)> Buy(string request = "", string? token = null)
    {
        var envelope = await Ask("/buy", request, token, $$"""{"price":{{Price}}}""");
        var payload = JSONNode.Parse(envelope["payload"].Text);
        return (envelope["returnCode"].Int, payload["sold"].Int, payload["granted"]["coins"].Long, envelope["purse"]["cash"].Long, envelope["purse"]["n"].Long);
    }

    /// <summary>
    /// All that is given counts as apart from the balance in the answer: 100 and the chest's 10
    /// make 110.
    /// </summary>
    [Grants("given.all", IsApart = true)]
    private sealed class ApartAnswer : GenericReceiptGetResponse;

    /// <summary>
    /// Here the chest's 10 alone is apart, and the grant stands in a list.
    /// </summary>
    [Grants("given[]", AreChestsApart = true)]
    private sealed class ChestsApartAnswer : GenericReceiptGetResponse;

    /// <summary>
    /// The chest's contents stand at the path and the rest under "granted"; nothing is apart.
    /// </summary>
    [Grants("rewards", IsChest = true)]
    private sealed class ChestAnswer : GenericReceiptGetResponse;

    /// <summary>Whatever the form, both sides agree on what was given, and on what the player owns with it.</summary>
    [Theory]
    [InlineData(typeof(ApartAnswer), 110, """{"given":{"all":{"coins":100,"chests":[{"type":"GOLD","rewards":{"rewards":{"coins":10}}}]}}}""")]
    [InlineData(typeof(ChestsApartAnswer), 10, """{"given":[{"coins":100,"chests":[{"type":"GOLD","rewards":{"rewards":{"coins":10}}}]}]}""")]
    [InlineData(typeof(ChestAnswer), 0, """{"rewards":{"coins":10},"granted":{"coins":100,"chests":[{"type":"GOLD"}]}}""")]
    public void What_a_call_gives_stands_where_its_answer_says(Type answer, long apart, string expected)
    {
        var (form, node, granted) =
            (AnswerForm.Of(answer), JSONNode.Object(), JSONNode.Parse("""{"coins":100,"chests":[{"type":"GOLD","rewards":{"rewards":{"coins":10}}}]}"""));
        form.Put(node, granted);
        Assert.Equal((expected, granted.ToString(), apart), (node.ToString(), Assert.Single(form.Granted(node)).ToString(), form.Apart(granted, Balance.Coins)));
        // The answer reports a balance without what is apart, and Find must add it again: 390 +
        // 110 = 500 for the first form.
        node["rcptChips"] = 500 - apart;
        Assert.Equal(500, form.Find(node, Balance.Coins));
    }

    /// <summary>Help for the broke is used up by an answer that brings some.</summary>
    [Theory]
    [InlineData("{}", false)]
    [InlineData("""{"coins":250}""", true)]
    public void An_answer_that_is_itself_the_grant_says_something_only_when_it_brings_something(string answer, bool isSaid) =>
        Assert.Equal(isSaid, AnswerForm.Of(typeof(BustRecoveryGrantResponse)).IsSaid(JSONNode.Parse(answer)));

    private int Sold => Service<PlayerStates>().Read<Shelf>(pid_).sold;

    [Fact]
    public async Task Who_asks_again_hears_the_same_and_pays_once()
    {
        var first = await Buy("a");
        Assert.Equal((0, 1, 1L, 20L), (first.Code, first.Sold, first.Coins, first.Cash));
        // Equal in the movement number too, so the purse wasn't touched again.
        Assert.Equal(first, await Buy("a"));
        // The process goes before the answer has arrived.
        await app_.DisposeAsync();
        await Open();
        Assert.Equal(first, await Buy("a"));
        Assert.Equal((1, 5001L), (Sold, Service<PlayerStore>().Find(pid_)!.Coins));

        Service<Database>().Change(() => Service<Purses>().Add(pid_, "test", cash: 1000));
        // Sixteen calls with one id at the same time: a single distinct answer and 1020 - 30 = 990
        // cash show that one of them was served.
        var answers = await Task.WhenAll(Enumerable.Range(0, 16).Select(_ => Buy("b")));
        Assert.Equal((0, 2, 1020L - Price), (Assert.Single(answers.Distinct()).Code, Sold, answers[0].Cash));
    }

    [Fact]
    public async Task A_purse_that_holds_too_little_gives_nothing_away()
    {
        var bought = await Buy();
        // The movement number is that of the first purchase: a refusal leaves no trace in the
        // purse.
        Assert.Equal(((int)ReturnCode.NotEnough, 0, 0L, 20L, bought.Movement), await Buy("a"));
        Assert.Equal(1, Sold);
        // A refusal isn't kept: with a fuller purse the same request is served.
        Service<Database>().Change(() => Service<Purses>().Add(pid_, "test", cash: Price));
        var later = await Buy("a");
        Assert.Equal((0, 2, 20L, true), (later.Code, later.Sold, later.Cash, later.Movement > bought.Movement));
    }

    [Fact]
    public async Task Only_the_newest_answers_are_kept()
    {
        Service<Database>().Change(() => Service<Purses>().Add(pid_, "test", cash: 300 * Price));
        for (var request = 1; request <= 203; request++) await Buy($"{request}");
        Assert.Equal(203, (await Buy("203")).Sold);
        // 200 answers remain, 4 to 203. Adding 0 makes numbers of the ids, since as text "99"
        // would come after "203".
        Assert.Equal((4, 203), Service<Database>().Query("SELECT min(request + 0), max(request + 0) FROM answers", row => (row.GetInt32(0), row.GetInt32(1)))[0]);
    }

    [Fact]
    public async Task Answers_go_with_the_account_and_to_nobody_else()
    {
        await Buy("a");
        // The request id was answered before, but with a wrong token nothing of that answer or the
        // purse comes back.
        Assert.Equal(((int)ReturnCode.Error, 0, 0L, 0L, 0L), await Buy("a", token: "another"));
        Service<PlayerStore>().Delete(pid_);
        foreach (var table in new[] { "answers", "playerStates", "ledger" })
            Assert.Empty(Service<Database>().Query($"SELECT * FROM {table}", _ => true));
    }

    [Fact]
    public void A_feature_that_fails_costs_nobody_the_prize_and_gives_nothing()
    {
        Service<Bets>().Take("r", [pid_], 100);
        Service<Bets>().Settle("r", [new(pid_, RuleType.CLASSIC, GameType.TYPE_1v1, 190, 0, true, 0)]);
        var player = Service<PlayerStore>().Find(pid_)!;
        // 5000 - 100 + 190 = 5090: stake and prize count, and the 1000 of the broken feature are
        // gone.
        Assert.Equal((5090L, 1), (player.Coins, player.Games.won[(int)GameType.TYPE_1v1]));
    }

    [Fact]
    public void A_record_that_is_out_of_date_is_never_saved_over_a_newer_one()
    {
        var (states, database) = (Service<PlayerStates>(), Service<Database>());
        // The first round starts without a stored record, the second with one; a stale copy must
        // be refused in both.
        foreach (var _ in new[] { "the first time", "later" })
        {
            var (one, other) = (states.Read<Shelf>(pid_), states.Read<Shelf>(pid_));
            database.Change(() => states.Save(one));
            Assert.Throws<InvalidOperationException>(() => database.Change(() => states.Save(other)));
        }
    }

    [Fact]
    public async Task Who_saw_another_price_pays_nothing_and_nobody_forgets_to_ask_what_they_saw()
    {
        Assert.Equal(SeenAttribute.Changed, (await Ask("/buy", seen: """{"price":29}"""))["errorMsg"].Text);
        Assert.Contains("/careless", (await Ask("/careless"))["errorMsg"].Text);
        // Our own client has forgotten to say it; others needn't.
        Assert.Contains("/buy", (await Ask("/buy", "a"))["errorMsg"].Text);
        // Three failed calls have left the shelf empty and all 50 cash in place.
        Assert.Equal((0, 50L), (Sold, Service<PlayerStore>().Find(pid_)!.Cash));
        Assert.Equal(0, (await Ask("/buy", seen: """{"price":30}"""))["returnCode"].Int);
        Assert.Equal(1, Sold);
    }
}
