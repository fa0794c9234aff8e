/*
 * Sends questions through Server.Call to a loopback server that can break off, hold back or
 * replace its answers, and checks what is asked again and under which request id. The handler
 * notes each request in asked_ before it decides on the answer; a test sets cuts_, page_, late_ or
 * purse_ beforehand and reads the notes through Asked. Several tests begin with Open(0), because
 * an answer with a purse shows the client that this server keeps count, and only then does it
 * repeat a question that may cost something.
 */
using System.Collections.Concurrent;
using System.Web;

namespace Duzu.Tests;

/// <summary>Questions of a player, on a line that breaks.</summary>
public sealed class ServerCallTests : ClientWorld
{
    public sealed class Chest
    {
        public int gems;
    }

    private readonly ConcurrentQueue<string> asked_ = [];
    private readonly LoopbackServer server_;
    /// <summary>
    /// How many of the next requests get a broken answer. With 3, the countdown gives 2, 1 and 0,
    /// which are cut, and then -1, which is answered. It goes on falling below zero, so tests set
    /// it and don't add to it.
    /// </summary>
    private volatile int cuts_;
    /// <summary>
    /// Status and text of a single answer in place of the usual one. It is a Tuple because a
    /// volatile field that is exchanged as a whole has to be a reference.
    /// </summary>
    private volatile Tuple<int, string>? page_;
    private ManualResetEventSlim? late_;
    private string purse_ = """{"n":5,"coins":900,"cash":3,"xp":0}""";

    public ServerCallTests()
    {
        server_ = new(context =>
        {
            // Body, headers and path are joined into one query string, so that Asked can look up
            // each of them by name.
            asked_.Enqueue($"{LoopbackServer.Read(context)}&request_id={context.Request.Headers[RequestId.Header]}&path={context.Request.Url!.AbsolutePath}"
                + $"&seen={context.Request.Headers[RequestId.SeenHeader]}");
            // Taken out before the wait, so only one request is held back and later ones pass.
            // That late_ is null again tells the test that the request has arrived.
            Interlocked.Exchange(ref late_, null)?.Wait();
            if (Interlocked.Decrement(ref cuts_) >= 0)
            {
                // Promises 100 bytes, sends one and breaks off, so the client can't take it for a
                // complete answer.
                context.Response.ContentLength64 = 100;
                context.Response.OutputStream.WriteByte((byte)'{');
                context.Response.Abort();
            }
            else if (Interlocked.Exchange(ref page_, null) is { } page) LoopbackServer.Write(context, page.Item2, page.Item1);
            else LoopbackServer.Write(context, $$"""{"returnCode":0,"payload":"{\"gems\":7}","h":"1","purse":{{purse_}}}""");
            return Task.CompletedTask;
        });
        SetServer(server_.Url);
        SignIn("me");
        stage.Step(0);
    }

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The 700 coins differ from the 900 in the server's purse, which shows whether an answer has
    /// been booked for this player.
    /// </summary>
    private static UserModel SignIn(string pid)
    {
        var user = new UserModel { accessToken = "secret " + pid };
        (user.userData_.pid, user.Coins) = (pid, 700);
        UserController.Instance.SetCurrentUser(user);
        SessionController.Instance.HasPlayer = true;
        return user;
    }

    private ResponsePayload<Chest> Open(int chest, string path = "/chests/open") => Ask(path, new { chest, fast = true });

    private ResponsePayload<Chest> Ask(string path, object request)
    {
        var answer = Server.Call<Chest>(path, request);
        // The answer needs the stage to go on, so the result is read only when it is there;
        // waiting for it on this thread would stop both.
        LoopbackServer.Await(stage, () =>
        {
            // The server needs time of its own.
            Thread.Sleep(1);
            stage.Step(1 / 60.0);
            return answer.IsCompleted;
        });
        return answer.Result;
    }

    /// <summary>
    /// One field of each request, in the order of arrival. An empty path fits them all.
    /// </summary>
    private string[] Asked(string field, string path = "") =>
        [.. asked_.Select(form => HttpUtility.ParseQueryString(form)).Where(form => form["path"]!.Contains(path, StringComparison.Ordinal)).Select(form => form[field]!)];

    [Fact]
    public void A_question_whose_answer_is_lost_is_put_again_and_stays_the_same()
    {
        // By its first answer the server shows that it keeps count.
        Open(0);
        asked_.Clear();
        cuts_ = 3;
        Assert.Equal(7, Open(1).Payload!.gems);
        // Three broken answers and a complete one make four requests, all under one id.
        Assert.Equal((4, 1), (asked_.Count, Asked("request_id").Distinct().Count()));
        Assert.Equal(("me", "secret me", "1", "true"), (Asked("pid")[0], Asked("access_token")[0], Asked("chest")[0], Asked("fast")[0]));
        // Now it has been answered: whoever wants another chest gets one.
        Open(1);
        Assert.Equal(2, Asked("request_id").Distinct().Count());

        // Nobody there for long: also the player who tries again by hand pays once.
        asked_.Clear();
        cuts_ = 6;
        Assert.Equal(NetworkController.RETURN_CODE_HOST_UNREACHABLE, Open(2).ErrorCode);
        Assert.True(Open(2).Success);
        var ids = Asked("request_id", "/chests/open");
        // Six cut requests and one answered, spread over both presses. The id stays the same
        // because the first press never got an answer.
        Assert.Equal((7, 1), (ids.Length, ids.Distinct().Count()));
        // It had been done by then: what the player has by now the receipt says.
        LoopbackServer.Await(stage, () => Asked("path").Contains("/receipt/get"));
    }

    [Theory]
    [InlineData(200, "<html>Please wait</html>", 2)]
    [InlineData(502, "", 2)]
    [InlineData(504, """{"message":"Endpoint request timed out"}""", 2)]
    [InlineData(404, "<html>Not found</html>", 1)]
    public void What_a_gateway_says_in_the_servers_place_is_no_answer(int status, string text, int times)
    {
        Open(0);
        asked_.Clear();
        // Holds for one answer only, so a question that is put again gets the usual one. The 404
        // is taken as final and isn't repeated.
        page_ = new(status, text);
        Assert.Equal(times == 2, Open(1).Success);
        Assert.Equal((times, 1), (asked_.Count, Asked("request_id").Distinct().Count()));
    }

    /// <summary>Each press sends the time at which it was made.</summary>
    [Theory]
    [InlineData(200, true)]
    [InlineData(400, false)]
    public void An_unanswered_question_stays_the_same_for_some_minutes_whatever_its_time_says(int later, bool isSame)
    {
        Open(0);
        cuts_ = 6;
        Assert.False(Ask("/viral/create", new CreateViral { ts = "first", toList = "you" }).Success);
        stage.Step(later);
        Assert.True(Ask("/viral/create", new CreateViral { ts = "second", toList = "you" }).Success);
        // After 200 seconds the old question goes out once more, with its old time and id; after
        // 400 it is forgotten and the new one takes its place.
        Assert.Equal((isSame ? "first" : "second", isSame ? 1 : 2),
            (Asked("ts", "/viral/create")[^1], Asked("request_id", "/viral/create").Distinct().Count()));
    }

    [Fact]
    public void A_late_answer_ends_only_its_own_question()
    {
        Open(0);
        using var arrives = late_ = new ManualResetEventSlim();
        var first = Server.Call<Chest>("/chests/open", new { chest = 1, fast = true });
        // Waits until the server holds the first question; otherwise the cuts set below could hit
        // that one.
        LoopbackServer.Await(stage, () => late_ == null);
        // Long enough to want one more.
        stage.Step(400);
        cuts_ = 6;
        Assert.False(Open(1).Success);
        arrives.Set();
        LoopbackServer.Await(stage, () => first.IsCompleted);
        Assert.True(Open(1).Success);
        // Open(0), the late question and the one after it. The last press shares the third id,
        // because the late answer has not ended that question; if it had, there would be four.
        Assert.Equal(3, Asked("request_id", "/chests/open").Distinct().Count());
    }

    /// <summary>Such a server would take the price each time that it hears the call.</summary>
    [Theory]
    [InlineData("/user/diceJackpotRollUpdate", "/user/diceJackpotRollUpdate /receipt/get")]
    [InlineData("/user/getLbData", "/user/getLbData /user/getLbData /user/getLbData")]
    [InlineData("/user/profile", "/user/profile /user/profile /user/profile")]
    public void A_server_that_doesnt_keep_count_is_only_asked_again_for_what_costs_nothing(string path, string expected)
    {
        // An answer without a purse: the client must not rely on the server to recognise a
        // repeated id.
        purse_ = "null";
        Open(0);
        asked_.Clear();
        var questions = expected.Split(' ').Length;
        // The last one is answered.
        cuts_ = questions - 1;
        var answer = Open(1, path);
        // The receipt is fetched only after the failed roll has been given back, so the stage has
        // to go on until it has been asked for.
        LoopbackServer.Await(stage, () =>
        {
            stage.Step(1 / 60.0);
            return asked_.Count == questions;
        });
        Assert.Equal(expected, string.Join(' ', Asked("path")));
        Assert.Equal(path != "/user/diceJackpotRollUpdate", answer.Success);
    }

    [Fact]
    public void Nothing_comes_for_the_next_player()
    {
        var hasGoneOn = false;
        async Task Claim()
        {
            await Server.Call<Chest>("/chests/open");
            hasGoneOn = true;
        }
        var claim = Claim();
        // Changes the player before the stage has moved, so the claim is still open. It is
        // cancelled, the code behind its await doesn't run, and its 900 coins don't replace the
        // 700 of the next player.
        var next = SignIn("you");
        LoopbackServer.Await(stage, () => claim.IsCompleted);
        Assert.Equal((true, false, 700), (claim.IsCanceled, hasGoneOn, next.Coins));
    }

    /// <summary>Answers overtake each other: only the ledger knows which is the newest.</summary>
    [Fact]
    public void The_newest_purse_counts()
    {
        Open(1);
        Assert.Equal((900, 3), (UserController.Instance.User!.Coins, UserController.Instance.User.Cash));
        // Number 4 is older than the 5 already booked, so its 100 coins are ignored; number 6
        // below is newer and counts, although it has fewer coins.
        purse_ = """{"n":4,"coins":100,"cash":1,"xp":0}""";
        Open(1);
        Assert.Equal(900, UserController.Instance.User.Coins);
        purse_ = """{"n":6,"coins":50,"cash":1,"xp":30}""";
        Open(1);
        Assert.Equal((50, 1, 30), (UserController.Instance.User.Coins, UserController.Instance.User.Cash, UserController.Instance.User.Xp));
    }

    /// <summary>The number of stars travels in a header, of which other servers take no notice.</summary>
    [Fact]
    public void Who_asks_for_another_one_since_the_answer_was_lost_wishes_something_else()
    {
        CollectAchievementReward Star(int rewarded) => new() { task_id = "win", stars = rewarded };
        Open(0);
        cuts_ = 6;
        Assert.False(Ask("/user/collect", Star(1)).Success);
        Assert.True(Ask("/user/collect", Star(2)).Success);
        Assert.True(Ask("/user/collect", Star(1)).Success);
        var (ids, seen) = (Asked("request_id", "/collect"), Asked("seen", "/collect"));
        // One star, two stars, one star again: the last goes back to the first id, since that
        // question is still unanswered.
        Assert.Equal((2, true), (ids.Distinct().Count(), ids[0] == ids[^1]));
        Assert.Equal(["""{"stars":1}""", """{"stars":2}"""], seen.Distinct());
        Assert.All(asked_, form => Assert.DoesNotContain("&stars=", form));
    }

    /// <summary>The numbers on the screen change, for instance, when a receipt has told of the purchase.</summary>
    [Fact]
    public void Another_price_or_number_on_the_same_screen_is_no_other_wish()
    {
        UpgradeAsset Next(int level, int price) => new() { assetId = "22", level = level, price = price };
        Open(0);
        cuts_ = 6;
        Assert.False(Ask("/user/assetUpgrade", Next(2, 1500)).Success);
        Assert.True(Ask("/user/assetUpgrade", Next(3, 6000)).Success);
        Assert.Single(Asked("request_id", "/assetUpgrade").Distinct());
        // The second press has other numbers, but what goes out is still the first question, with
        // level 2 and price 1500.
        Assert.Equal(["""{"level":2,"price":1500}"""], Asked("seen", "/assetUpgrade").Distinct());
        // The first was answered.
        Assert.True(Ask("/user/assetUpgrade", Next(3, 6000)).Success);
        Assert.Equal(2, Asked("request_id", "/assetUpgrade").Distinct().Count());
    }

    /// <summary>With an id the server would repeat an answer that it has kept.</summary>
    [Fact]
    public void Who_asks_how_things_stand_asks_anew_each_time()
    {
        Open(0);
        cuts_ = 2;
        Assert.True(Ask("/user/getDailyChallengeData", new { }).Success);
        // Two cuts and an answer make three requests. A header that wasn't sent is noted as an
        // empty text.
        Assert.Equal(["", "", ""], Asked("request_id", "/user/getDailyChallengeData"));
    }
}
