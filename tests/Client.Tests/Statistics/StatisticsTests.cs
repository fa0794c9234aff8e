/*
 * Drives StatsController against a loopback server that records each post and answers yes or no as
 * the test wishes. Counters are gathered into batches by the saving timer and go out in groups by
 * the dispatch timer, while opens and purchases go at once. What is refused waits and is sent
 * again, also after a restart. The tests tick the timers by hand and read posts_ in order of
 * arrival. The controller is static, so it is forgotten before and after each test.
 */
using System.Collections.Concurrent;
using System.Web;
using TW;

namespace Duzu.Tests;

public sealed class StatisticsTests : ClientWorld
{
    /// <summary>
    /// Filled by the server and emptied by Next. A post is the text of field p, or "open " and
    /// field o when there is no p.
    /// </summary>
    private readonly BlockingCollection<string> posts_ = [];
    private readonly LoopbackServer server_;
    /// <summary>
    /// A gate before the answer. It is open from the start, and a test closes it to play a slow
    /// server; the post is recorded before the wait, so it can be seen while the answer is held
    /// back.
    /// </summary>
    private readonly ManualResetEventSlim answers_ = new(true);
    /// <summary>
    /// Volatile because the test sets it on one thread and the server's handler reads it on
    /// another.
    /// </summary>
    private volatile bool takes_ = true;

    public StatisticsTests()
    {
        StatsController.Forget();
        server_ = new(context =>
        {
            var form = HttpUtility.ParseQueryString(LoopbackServer.Read(context));
            // The test may change its mind as soon as it sees the post.
            var answer = takes_ ? """{"success":true}""" : """{"success":false}""";
            posts_.Add(form["p"] ?? "open " + form["o"]);
            answers_.Wait();
            LoopbackServer.Write(context, answer);
            return Task.CompletedTask;
        });
    }

    public override void Dispose()
    {
        // The controller goes first, while the server it was given still exists.
        StatsController.Forget();
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>Without a server nothing is sent yet.</summary>
    private static StatsController Begin(string pid = "7")
    {
        var controller = StatsController.GetSharedController(pid, "device", "game");
        controller.SetOs("gplay");
        return controller;
    }

    /// <summary>
    /// Giving the address is enough to send what already waits on the disk, so tests that need
    /// leftovers must put them there before this call.
    /// </summary>
    private StatsController Start(string pid = "7")
    {
        var controller = Begin(pid);
        controller.SetServerUrl(server_.Url);
        return controller;
    }

    /// <summary>
    /// Takes the oldest post and waits up to ten seconds for it, since posts arrive from another
    /// thread.
    /// </summary>
    private string Next()
    {
        Assert.True(posts_.TryTake(out var post, 10_000), "Nothing was sent");
        return post;
    }

    /// <summary>A timer's tick, on a thread of the pool as always.</summary>
    private static void Tick(Func<Task> timer) => Task.Run(timer).Wait();

    /// <summary>The kingdoms in an upload.</summary>
    private static string Kingdoms(string post) => string.Join(' ', post.Split('|')[1..].Select(row => row.Split(',')[2]));

    /// <summary>
    /// Saves after each counter, so that each becomes a batch of its own and the loop completes one
    /// group. With "m" the kingdoms are m0 to m4.
    /// </summary>
    private static void Fill(StatsController controller, string kingdom)
    {
        for (var i = 0; i < BatchQueue.BatchesInGroup; i++)
        {
            StatsController.CountV2("button", 1, kingdom + i);
            Tick(controller.OnTimerEventForSavingToDisk);
        }
    }

    [Fact]
    public void Counters_from_before_the_controller_follow_and_go_out_by_fives()
    {
        // Counted before a controller exists, with text that would break a row: the bar and the
        // comma separate rows and fields and are taken out, and 60 letters are cut to 50.
        StatsController.CountV2("visit", 3, "early|", new string('x', 60), "a,b");
        var controller = Start();
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        // A single early counter makes no full group, so the tick sends nothing.
        Assert.Empty(posts_);
        Fill(controller, "k");
        // The five batches lie in one file, headed by player and store, with the early counter in
        // front.
        var file = Assert.Single(Directory.GetFiles(AppFolder.Inside("statsDir")));
        Assert.StartsWith("7,gplay|visit,3,early,", File.ReadAllText(file));
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        var rows = Next().Split('|');
        Assert.Equal($"visit,3,early,{new string('x', 50)},ab,,,{Utils.SecondsNow()},,,,,{controller.GetSessoinId()}", rows[1]);
        // The closing heartbeat row has "counter" as its third field, which is why lists made by
        // Kingdoms end in that word.
        Assert.StartsWith("heartbeat,1,counter,7,7,Foreground,,", rows[^1]);
        // The file is gone once the server has said yes, so the next tick has nothing to send.
        Assert.Empty(Directory.GetFiles(AppFolder.Inside("statsDir")));
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        Assert.Empty(posts_);
    }

    [Fact]
    public void What_the_server_refuses_is_sent_again()
    {
        var controller = Start();
        Fill(controller, "k");
        takes_ = false;
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        var first = Next();
        Fill(controller, "m");
        takes_ = true;
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        // The refused group keeps its rows and goes out ahead of the newer one.
        Assert.Equal([Kingdoms(first), "m0 m1 m2 m3 m4 counter"], new[] { Next(), Next() }.Select(Kingdoms));
    }

    [Fact]
    public void Rows_go_out_under_the_player_who_made_them()
    {
        var controller = Start("");
        StatsController.CountV2("button", 1, "nobody");
        controller.setPid("7");
        // Rows counted while nobody was signed in go out under the first player who signs in. The
        // pattern always matches and only serves to name the post, so that both halves of the pair
        // can use it.
        Assert.Equal(("7,gplay", "nobody"), (Next() is var one ? one.Split('|')[0] : "", Kingdoms(one)[..6]));
        StatsController.CountV2("button", 1, "seven");
        // A change of player sends the waiting rows first, still under 7, without any timer.
        controller.setPid("8");
        Assert.StartsWith("7,gplay|button,1,seven", Next());
        controller.Count("purchase", 1, "eight", "", "", "", "", dispatchImmediate: true);
        Assert.StartsWith("8,gplay|purchase,1,eight", Next());
    }

    [Fact]
    public void Rows_that_the_server_refused_stay_with_their_player_when_another_signs_in()
    {
        takes_ = false;
        var controller = Start();
        StatsController.CountV2("button", 1, "seven");
        // Signing out sends the row of player 7, which is refused and has to wait under that
        // player's name.
        controller.setPid("");
        Next();
        StatsController.CountV2("button", 1, "nobody");
        takes_ = true;
        controller.setPid("8");
        // The server may have been asked twice before.
        var sent = new HashSet<string>();
        while (sent.Count < 2)
        {
            var post = Next();
            // Player and kingdoms together form the key, so a repeated post counts once and the
            // loop ends when both players' rows have come.
            sent.Add($"{post.Split('|')[0]} {Kingdoms(post)}");
        }
        Assert.Equal(["7,gplay seven counter", "8,gplay nobody counter"], sent.Order());
    }

    [Fact]
    public void What_is_worth_money_goes_at_once_and_waits_in_order_when_it_fails()
    {
        takes_ = false;
        var controller = Start();
        void Buy(string what) => controller.Count("purchase", 1, what, "", "", "", "", dispatchImmediate: true);
        Buy("one");
        Assert.StartsWith("one", Kingdoms(Next()));
        Buy("two");
        takes_ = true;
        // Ticks until both purchases arrive in a single upload, the older one first. Any looks at
        // the posts without taking them, so refused attempts may lie among them.
        LoopbackServer.Await(stage, () =>
        {
            Tick(controller.OnTimerEventForSavingToDisk);
            return posts_.Any(post => post.StartsWith("7,gplay|") && Kingdoms(post) == "one two counter");
        });

        takes_ = false;
        Buy("three");
        // The directory shows that the refused purchase has reached the disk; forgetting the
        // controller earlier could lose it.
        LoopbackServer.Await(stage, () =>
        {
            Tick(controller.OnTimerEventForSavingToDisk);
            return Directory.Exists(AppFolder.Inside("statsDir"));
        });
        StatsController.Forget();
        // Clears away the attempts made so far, so that the next post can only come from the new
        // start.
        while (posts_.TryTake(out _)) { }
        takes_ = true;
        Start();
        Assert.Equal("three counter", Kingdoms(Next()));
    }

    [Fact]
    public void The_next_start_sends_what_a_killed_session_left_and_drops_nothing_untried()
    {
        var controller = Begin();
        StatsController.CountV2("button", 1, "last");
        Tick(controller.OnTimerEventForSavingToDisk);
        StatsController.Forget();
        var folder = AppFolder.Inside("statsDir");
        // The session id begins with its starting time in seconds, up to the underscore. File
        // names begin with such a time too, which gives the files below their age.
        var now = long.Parse(controller.GetSessoinId().Split('_')[0]);
        // Written out of order, so that the order of sending must come from the names. The oldest
        // is one second past ten days (864,000 seconds).
        foreach (var age in new[] { 864_001, 5, 4, 3, 2, 1, 6 }) File.WriteAllText(Path.Combine(folder, $"{now - age}_1_counter_0"), $"7,gplay|button,1,age{age}");
        File.WriteAllText(Path.Combine(folder, "open"), "opens");
        takes_ = false;
        controller = Start();
        string[] expected = ["last counter", "age1 counter", "age2 counter", "age3 counter", "age4 counter", "age5 counter"];
        // At the start all eight files are tried, the newest first, even the one that is too old.
        // The opens follow the counters.
        Assert.Equal([.. expected, "age6 counter", "age864001 counter"], Enumerable.Range(0, 8).Select(_ => Kingdoms(Next())));
        Assert.Equal("open opens", Next());
        takes_ = true;
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        // After the refusal only the six newest are sent again; age6 and age864001 had their one
        // try and are gone.
        Assert.Equal(expected, expected.Select(_ => Kingdoms(Next())));
        Assert.Equal("open opens", Next());
        LoopbackServer.Await(stage, () => Directory.GetFiles(folder).Length == 0);
        Assert.Empty(posts_);
    }

    [Fact]
    public void Opens_that_wait_are_sent_once_though_a_slow_server_is_asked_again_meanwhile()
    {
        // An open left by an earlier session, written before the start so that giving the address
        // sends it.
        Directory.CreateDirectory(AppFolder.Inside("statsDir"));
        File.WriteAllText(AppFolder.Inside("statsDir", "open"), "opens");
        answers_.Reset();
        var controller = Start();
        Assert.Equal("open opens", Next());
        // Asks for a second dispatch while the first post still has no answer. It runs as a task
        // because it may not return before the gate opens.
        var again = Task.Run(controller.OnTimerEventToDipatchStatsToServer);
        // Waits 300 milliseconds to see that the same opens are not posted twice.
        Assert.False(posts_.TryTake(out _, 300));
        answers_.Set();
        again.Wait();
        // The file goes only after the server's yes, and that happens on another thread, so it is
        // waited for.
        LoopbackServer.Await(stage, () => Directory.GetFiles(AppFolder.Inside("statsDir")).Length == 0);
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        Assert.Empty(posts_);
    }

    [Fact]
    public void Opens_go_at_once_and_wait_when_they_fail()
    {
        takes_ = false;
        var controller = Start();
        StatsController.OpenV2("lob,by", 4);
        // The comma in "lob,by" is dropped, as it would otherwise shift the fields behind it.
        Assert.Equal($"open device,gplay|,gplay,,,,,,,lobby,4,{controller.GetSessoinId()}", Next());
        takes_ = true;
        // The saving timer is enough to bring a refused open back; no dispatch tick is needed.
        LoopbackServer.Await(stage, () =>
        {
            Tick(controller.OnTimerEventForSavingToDisk);
            return posts_.Count > 0;
        });
        Assert.Contains(",lobby,4,", Next());
    }

    [Fact]
    public void Who_says_no_is_counted_no_more_and_what_still_waits_is_dropped()
    {
        var controller = Begin();
        StatsController.OpenV2("waits", 1);
        controller.Count("purchase", 1, "waits", "", "", "", "", dispatchImmediate: true);
        Fill(controller, "waits");
        // Stands for a group from a session that began one second earlier, so leftovers of older
        // sessions are covered as well.
        File.WriteAllText(Path.Combine(AppFolder.Inside("statsDir"), $"{long.Parse(controller.GetSessoinId().Split('_')[0]) - 1}_1_counter_0"), "7,gplay|waits");

        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        // The address comes after the refusal of consent, so everything counted so far is still
        // unsent when the answer is no.
        controller.SetServerUrl(server_.Url);
        // ignoreOptions gets past the block options, as the theory below shows, but not past a
        // missing consent.
        StatsController.OpenV2("no", 1, ignoreOptions: true);
        controller.Count("purchase", 1, "no", "", "", "", "", dispatchImmediate: true, ignoreOptions: true);
        Fill(controller, "no");
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        Assert.Empty(Directory.GetFiles(AppFolder.Inside("statsDir")));

        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        Fill(controller, "yes");
        Tick(controller.OnTimerEventToDipatchStatsToServer);
        // Had anything from before survived, it would stand ahead of yes0 or arrive as a post of
        // its own.
        Assert.StartsWith("yes0 ", Kingdoms(Next()));
        Assert.Empty(posts_);
    }

    /// <summary>
    /// BLOCK_COUNT silences a counter unless it ignores the options, and BLOCK_OPEN leaves counters
    /// alone. The mute list is stronger: a debug counter of a muted kingdom stays silent even when
    /// it ignores the options. It applies to debug counters only, so "button" is heard.
    /// </summary>
    [Theory]
    [InlineData(StatsController.SEND_OPTION.BLOCK_COUNT, "debug", "other", false, 0)]
    [InlineData(StatsController.SEND_OPTION.BLOCK_COUNT, "debug", "other", true, 1)]
    [InlineData(StatsController.SEND_OPTION.BLOCK_OPEN, "debug", "other", false, 1)]
    [InlineData(StatsController.SEND_OPTION.ALLOW_ALL, "debug", "muted", true, 0)]
    [InlineData(StatsController.SEND_OPTION.ALLOW_ALL, "button", "muted", false, 1)]
    public void Counters_can_be_blocked_and_muted(StatsController.SEND_OPTION option, string counter, string kingdom, bool ignore, int heard)
    {
        StatsController.option = option;
        StatsController.disableDebugCountStat(["muted"]);
        // A null list must leave the earlier one in force; the row that mutes a debug counter
        // depends on it.
        StatsController.disableDebugCountStat(null);
        StatsController.CountV2(counter, 1, kingdom, ignoreOptions: ignore);
        Assert.Equal(heard, counted.Count);
    }
}
