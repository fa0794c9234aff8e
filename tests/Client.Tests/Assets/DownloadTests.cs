/*
 * Drives the queue of DownloadManager against a ContentServer and checks order, retries, giving up
 * and where files may go. Requests report into told_, by name on success and with a message on
 * failure, while server_.Asked notes each attempt that reached the server. The tests compare the
 * two, because one outcome can stand for several attempts or for none. Downloads move on as the
 * stage is stepped, so after Enqueue a test has to wait with Await.
 */
namespace Duzu.Tests;

public sealed class DownloadTests : ClientWorld
{
    private readonly ContentServer server_ = new();
    private readonly List<string> told_ = [];

    public override void Dispose()
    {
        server_.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Requests of the same name share address and destination, which makes them the same file to
    /// the manager. With the default of one retry, a 404 is told after a single attempt.
    /// </summary>
    private DownloadRequest Request(string name, DownloadPriority priority = DownloadPriority.NONE, uint retries = 1) => new()
    {
        Url = server_.Url + name, Priority = priority, Retries = retries, FileDestination = DownloadManager.GeneratePath(name),
        OnSuccess = _ => told_.Add(name), OnFailure = r => told_.Add($"{name} failed: {r.ErrorMessage}"),
    };

    [Fact]
    public void The_urgent_come_first_and_one_file_is_fetched_once()
    {
        foreach (var name in "abcd") server_.Files[$"{name}"] = [1, 2];
        var manager = DownloadManager.Instance;
        manager.Enqueue(Request("a", DownloadPriority.SUPPORT));
        manager.Enqueue(Request("b", DownloadPriority.NONE));
        manager.Enqueue(Request("c", DownloadPriority.CONFIG));
        manager.Enqueue(Request("d", DownloadPriority.FIRSTGAME));
        // The second request for b joins the first, so five requests make four downloads and four
        // entries in told_.
        manager.Enqueue(Request("b", DownloadPriority.OWNED));
        server_.Await(stage, () => told_.Count == 4);
        Assert.Equal(["d", "c", "b", "a"], told_);
        Assert.Equal(["/d", "/c", "/b", "/a"], server_.Asked);
        Assert.Equal([1, 2], File.ReadAllBytes(DownloadManager.GeneratePath("a")));
        Assert.Equal(0, manager.InProgressDownloadsCount);
    }

    [Fact]
    public void A_failure_is_tried_again_and_then_told()
    {
        // The limit counts attempts at one file. At three it leaves room for the three retries of
        // this request, which make three attempts and one reported failure.
        DownloadManager.Instance.UpdateDownloadLimit(3);
        DownloadManager.Instance.Enqueue(Request("gone", retries: 3));
        server_.Await(stage, () => told_.Count > 0);
        Assert.StartsWith("gone failed: HTTP/1.1 404", told_.Single());
        Assert.Equal(3, server_.Asked.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_server_that_is_away_for_a_moment_costs_no_try_and_one_that_stays_away_is_given_up(bool hasGateway)
    {
        server_.hasGateway = hasGateway;
        // The clock waits for the server, or its time would be up before it can answer.
        void Await(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") => LoopbackServer.Await(stage, () =>
        {
            // Steps time just when no download is in progress, so the pauses between attempts pass
            // but an attempt under way doesn't age.
            if (DownloadManager.Instance.InProgressDownloadsCount == 0) stage.Step(.02);
            return happened();
        }, what);
        server_.isAway = true;
        server_.Files["a"] = [1];
        DownloadManager.Instance.Enqueue(Request("a"));
        // The request has one try, yet four attempts bring no outcome: a server that can't be
        // reached doesn't use the try up.
        Await(() => server_.Asked.Count >= 4);
        Assert.Empty(told_);
        server_.isAway = false;
        Await(() => told_.Count > 0);

        server_.isAway = true;
        var request = Request("b");
        // With its config info set, the failure shows up as one simpleAsset row in counted.
        request.SetConfigInfo(ConfigType.DICECONFIG, "1");
        DownloadManager.Instance.Enqueue(request);
        Await(() => told_.Count > 1);
        Assert.Single(counted, row => row.Contains("simpleAsset") && row.Contains("failure"));
        // Whoever wants it later has it.
        server_.isAway = false;
        server_.Files["b"] = [1];
        // Giving up isn't remembered against the file: a fresh request for b succeeds once the
        // server is back.
        DownloadManager.Instance.Enqueue(Request("b"));
        Await(() => told_.Count > 2);
        Assert.Equal(("a", true, "b"), (told_[0], told_[1].StartsWith("b failed"), told_[2]));
    }

    [Fact]
    public void What_is_tried_too_often_fails_instead_of_vanishing()
    {
        for (var i = 1; i <= 3; i++)
        {
            DownloadManager.Instance.Enqueue(Request("gone"));
            server_.Await(stage, () => told_.Count == i);
        }
        // Each request makes one attempt, and the third is over the limit of two: it fails without
        // asking the server, but its OnFailure still runs. That gives three failures for two
        // attempts.
        Assert.Equal(2, server_.Asked.Count);
    }

    [Fact]
    public void A_callback_that_throws_costs_no_place_in_the_queue()
    {
        server_.Files["a"] = server_.Files["b"] = [1];
        var bad = Request("a");
        bad.OnSuccess = _ => throw new InvalidOperationException("callback");
        DownloadManager.Instance.Enqueue(bad);
        DownloadManager.Instance.Enqueue(Request("b"));
        server_.Await(stage, () => told_.Count > 0);
        // A count of 0 shows that the throwing callback still freed its place, and b shows that
        // the queue went on.
        Assert.Equal((0, "b"), (DownloadManager.Instance.InProgressDownloadsCount, told_.Single()));
    }

    [Fact]
    public void A_game_holds_back_what_can_wait()
    {
        server_.Files["a"] = server_.Files["b"] = [1];
        stage.Scenes.Builder = _ => [];
        stage.Advance(.1);
        SceneController.Instance.loadGameScene();
        DownloadManager.Instance.Enqueue(Request("a", DownloadPriority.PREVIEW));
        DownloadManager.Instance.Enqueue(Request("b", DownloadPriority.OWNED));
        server_.Await(stage, () => told_.Count > 0);
        // Gives a another second in which to arrive, since b alone in told_ could otherwise just
        // mean that b went first.
        stage.Advance(1);
        Assert.Equal(["b"], told_);
        // Leaving the game scene lets the held download go without a new request.
        SceneController.Instance.loadLobbyScene();
        server_.Await(stage, () => told_.Count > 1);
    }

    [Fact]
    public void Nothing_is_written_outside_the_data_folder()
    {
        Assert.Throws<UnauthorizedAccessException>(() => DownloadManager.GeneratePath("../x"));
        server_.Files["a"] = [1];
        var request = Request("a");
        // Sets the destination past GeneratePath, so the manager itself must refuse it. The
        // refusal comes through OnFailure and not as an exception to the caller.
        request.FileDestination = Path.Combine(Path.GetTempPath(), "duzu-outside");
        DownloadManager.Instance.Enqueue(request);
        server_.Await(stage, () => told_.Count > 0);
        Assert.Contains("failed", told_.Single());
        Assert.False(File.Exists(request.FileDestination));
    }
}
