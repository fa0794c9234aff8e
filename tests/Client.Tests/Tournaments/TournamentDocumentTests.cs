/*
 * Feeds recorded messages of the tournament platform to the client and checks what it makes of
 * them: the cups it lists, the updates it parses, the call to a live match and the inbox entry.
 * The recorded documents stand in order, so updates are picked by their index.
 */
namespace Duzu.Tests;

public sealed class TournamentDocumentTests() : DocumentedLobby("Tournaments")
{
    [Fact]
    public void What_a_platform_says_is_understood()
    {
        var cups = ZederuController.Instance;
        Await(() => cups.CanShowLobbyButton());
        Assert.Equal((false, true), (cups.IsPowerUpEnabled(), cups.IsReRollEnabled()));
        // The platform has answered before that the player may enter one of them.
        DuzuCacheReaderWriter.Instance.SaveStringToCache("tw:t:zederuEventEligibility_cup-515_70415523", "1");
        cups.OnUserGetResponse(Documents.Read("Tournaments/extended.json")["tournamentData"]["zederu"]);
        Assert.Equal(["Frost Cup", "New Year Cup"], cups.UpcomingScheduledEvents.Select(cup => cup.EventName));

        var said = Documents.Read("Tournaments/router.json")["from server"]
            .SelectMany(message => Records.Read<StatusUpdatePacket>(message["PY"]).TournamentUpdates).Select(ZederuUpdatePacket.Parse).ToArray();
        // Type 6 comes twice, at index 5 with metadata and at index 9 without; the checks below
        // rely on these places.
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 8, 4, 6], said.Select(update => (int)update.m_updateType));
        Assert.Equal((30_000, 1500, "ws://cup2.games.example:8102"),
            (said[5].RemainingTime, said[5].Metadata!.BetAmount, said[5].Metadata!.ServerMapping!.host));
        Assert.Equal((2, 9000, null), (said[7].Rank, said[7].Rewards["coins"].Long, said[9].Metadata));

        Await(() => play.Texts.Contains("Your tournament match is live!"));
        Assert.Empty(Differences);

        // The inbox goes on announcing them; its number is gone once they were read of.
        var inbox = new ZederuInboxHandler();
        Assert.Equal((1, 1), (inbox.GetNotifCount(), inbox.GetInboxData().Count));
        inbox.OnTabView();
        // The restart shows that having read the inbox is remembered beyond the session, while the
        // entry itself stays.
        Restart();
        Assert.Equal((0, 1), (inbox.GetNotifCount(), inbox.GetInboxData().Count));
    }
}
