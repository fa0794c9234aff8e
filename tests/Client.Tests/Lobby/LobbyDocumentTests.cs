/*
 * Logs the event hub in with the data of a stored document and checks what the hub then shows and
 * how it orders cards.
 */
namespace Duzu.Tests;

public sealed class LobbyDocumentTests : LobbyWorld
{
    [Fact]
    public void Events_stand_as_the_server_wants_them()
    {
        var told = Documents.Read("Lobby/extended.json");
        var hub = EventHubController.Instance;
        hub.OnUserLogin(Records.Read<EventHubClientData>(told["eventHubData"]));
        LobbyEntry Entry(string name) => new() { Name = name, Place = LobbyPlace.Hub, OnCardClick = () => { } };
        Assert.True(EventHubController.CanShowFTUE());
        // The cards go in exactly reversed, so a hub that left them alone would fail.
        Assert.Equal(["mini_event", "quest", "album_locked", "event_hub_chest", "puzzle"],
            hub.ReorderCardsByPriority([Entry("puzzle"), Entry("event_hub_chest"), Entry("album_locked"), Entry("quest"), Entry("mini_event")])
                .Select(entry => entry.Name));
    }
}
