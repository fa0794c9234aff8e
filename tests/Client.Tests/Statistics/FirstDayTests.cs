/*
 * Checks which first-day steps leave the client. The constructor starts a loopback server that
 * writes each request into steps_ as counter/family/genus/pid, and points the client to it. The
 * tests log steps, step the stage until the expected number has arrived and compare the whole
 * queue at the end, so a step sent by mistake shows up there.
 */
using System.Collections.Concurrent;
using System.Web;

namespace Duzu.Tests;

public sealed class FirstDayTests : ClientWorld
{
    /// <summary>
    /// Filled by the server's handler and read by the test, which may be on different threads.
    /// </summary>
    private readonly ConcurrentQueue<string> steps_ = [];
    private readonly LoopbackServer server_;

    public FirstDayTests()
    {
        server_ = new(context =>
        {
            var form = HttpUtility.ParseQueryString(LoopbackServer.Read(context));
            steps_.Enqueue($"{form["counter"]}/{form["family"]}/{form["genus"] ?? "none"}/{form["pid"]}");
            LoopbackServer.Write(context, """{"returnCode":0,"payload":"{}","h":"1"}""");
            return Task.CompletedTask;
        });
        SetServer(server_.Url);
    }

    public override void Dispose()
    {
        UserApiController.Forget();
        server_.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_named_step_goes_out_once_and_an_old_hand_sends_none()
    {
        // At the very first step there is no player yet.
        UserController.Instance.SetCurrentUser(null);
        // A step with a DZeroStatEvent goes out once: the repeat adds nothing to the queue. Steps
        // without one may repeat, as ftue_reconnected does below.
        DuzuDZeroStatsController.LogEvent("visit", "app_init", "", DZeroStatEvent.AppInit);
        DuzuDZeroStatsController.LogEvent("visit", "app_init", "", DZeroStatEvent.AppInit);
        LoopbackServer.Await(stage, () => steps_.Count == 1);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        DuzuDZeroStatsController.LogEvent("visit", "ftue_reconnected", "unasked");
        // Consent not yet given lets the step through, while declined held back the one before.
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.None;
        DuzuDZeroStatsController.LogEvent("visit", "ftue_reconnected", "room");
        LoopbackServer.Await(stage, () => steps_.Count == 2);
        var player = new UserModel();
        player.userData_.pid = "7";
        UserController.Instance.SetCurrentUser(player);
        DuzuDZeroStatsController.LogEvent("visit", "ftue_reconnected", "room");
        LoopbackServer.Await(stage, () => steps_.Count == 3);
        // With 2 games played the player is no newcomer, so neither step below is sent, yet the
        // named one is still marked as triggered.
        player.stats_.gamesPlayed = 2;
        Assert.True(player.GamesPLayed > 1);
        DuzuDZeroStatsController.LogEvent("visit", "late", "", DZeroStatEvent.Lobby);
        Assert.True(DuzuCache.IsDZeroStatEventTriggered("Lobby"));
        DuzuDZeroStatsController.LogEvent("visit", "late");
        Assert.Equal(["visit/app_init/none/", "visit/ftue_reconnected/room/", "visit/ftue_reconnected/room/7"], steps_);
    }

    [Fact]
    public void Analytics_hear_of_a_newcomer_until_the_first_game()
    {
        TW.DZeroStatsController.LogEvent("visit", "first_steps", "shop");
        // Having started a game ends the counting, except for a step sent with forceSend.
        DuzuCache.HasStartedAnyGame = true;
        TW.DZeroStatsController.LogEvent("visit", "first_steps", "late");
        TW.DZeroStatsController.LogEvent("visit", "first_steps", "forced", forceSend: true);
        Assert.Equal([$"visit/first_launch/unknown/{DuzuCache.Duid}/shop/", $"visit/first_launch/unknown/{DuzuCache.Duid}/forced/"],
            counted.Where(step => step.StartsWith("visit/first_launch")));
    }
}
