/*
 * Checks that queued events reach their server once and unaltered. The first class drives
 * TWPushToServer by hand through appending, saving and flushing, against a handler that can be
 * switched off. It then opens new queues, which pick up what the one before them left on the disk.
 * The second class sends real engagement events through UserEngagementPTSRequestHandler to the
 * test back end and reads the stored rows.
 */
using Duzu.Backend.Statistics;
using TW;

namespace Duzu.Tests;

public sealed class PushToServerTests : ClientWorld
{
    private sealed record Row(string Text) : IPushToServerEvents
    {
        public string serialize() => Text;
    }

    private sealed class Server : IPushToServerRequestHandler
    {
        /// <summary>
        /// Holds accepted bodies only: a refused one leaves no trace, so a body that shows up twice
        /// was really accepted twice.
        /// </summary>
        public readonly List<string> Taken = [];
        public bool IsAway;
        /// <summary>
        /// The body is the joined text itself, which the cast in SendAndReceiveResponse relies on.
        /// </summary>
        public object CreateRequestBody(string data, string pid, string accessToken) => data;
        public Task<bool> SendAndReceiveResponse(object requestBody)
        {
            if (!IsAway) Taken.Add((string)requestBody);
            return Task.FromResult(!IsAway);
        }
    }

    private readonly Server server_ = new();

    /// <summary>
    /// Asks for intervals of 1, which the queue raises in the settings object to 3 and 30. The
    /// object is handed out so that the test can see this.
    /// </summary>
    private TWPushToServer Start(out PTSConfig settings) => new(settings = new()
    {
        featureName = "test", pTSReqHandler = server_, dispatchTimeToDisk = 1, dispatchTimeToServer = 1,
    });

    /// <summary>Sends the queue on a thread of the pool, as the game does.</summary>
    private static void Flush(TWPushToServer queue) => Task.Run(queue.TryFlushToServer).Wait();

    [Fact]
    public void Events_go_by_fives_once_and_those_of_a_killed_session_as_soon_as_the_server_is_there()
    {
        using (var queue = Start(out var settings))
        {
            Assert.Equal((3, 30), (settings.dispatchTimeToDisk, settings.dispatchTimeToServer));
            server_.IsAway = true;
            // Each event is saved on its own, so six batches wait at the end. Five of them make up
            // the first upload, and "5" stays behind however often the queue is flushed.
            for (var i = 0; i < 6; i++)
            {
                queue.AppendToQueue(new Row($"{i}"));
                Flush(queue);
                queue.OnTimerEventForSavingToDisk();
            }
            Flush(queue);
            server_.IsAway = false;
            Flush(queue);
            Flush(queue);
            Assert.Equal(["|0|1|2|3|4"], server_.Taken);
            queue.AppendToQueue(new Row("last"));
            queue.OnTimerEventForSavingToDisk();
        }
        stage.Step(60);
        server_.IsAway = true;
        // A new queue sends "5" and "last" without waiting for five. The refused first attempt
        // must not lose them.
        using (var next = Start(out _))
        {
            Flush(next);
            server_.IsAway = false;
            Flush(next);
        }
        Assert.Equal(["|0|1|2|3|4", "|5|last"], server_.Taken);
        stage.Step(60);
        // A third session finds nothing left on the disk, so the count stays at two.
        using (var next = Start(out _)) Flush(next);
        Assert.Equal(2, server_.Taken.Count);
    }
}

public sealed class EngagementEventsTests : OnlineLobby
{
    [Fact]
    public void The_back_end_keeps_each_event_whole()
    {
        GlobalVariables.STATS_SERVER_URL = $"{backend.Address}".TrimEnd('/') + "/stats/s";
        var handler = new UserEngagementPTSRequestHandler();
        // Before consent the returned task is already complete, and the row never turns up among
        // those in the store.
        Assert.True(handler.SendAndReceiveResponse(handler.CreateRequestBody("|of who has said no~", "", "")).IsCompleted);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        var events = new[] { new UserEngagementPTSEvents("visit", """{"place":"a|b"}"""), new UserEngagementPTSEvents("leave", "") };
        var sent = handler.SendAndReceiveResponse(handler.CreateRequestBody(string.Concat(events.Select(one => "|" + one.serialize())), "", ""));
        Await(() => sent.IsCompleted);
        Assert.True(sent.Result);
        var store = Service<IEnumerable<Backend.Feature>>().OfType<StatisticsFeature>().Single().Store;
        Assert.Equal(["""visit~{"place":"a\u007Cb"}""", "leave~"], store.All().Where(row => row.Kind == "engagement").Select(row => row.Row));
    }
}
