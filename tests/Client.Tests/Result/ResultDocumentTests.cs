/*
 * Plays a documented server message into the lobby and checks that the client shows the rematch
 * invitation as described. Declining it must close the popup and leave no differences from the
 * documents.
 */
namespace Duzu.Tests;

/// <summary>What servers say in the lobby of results and of talk.</summary>
public sealed class ResultDocumentTests() : DocumentedLobby("Result", "Chat")
{
    [Fact]
    public void Who_has_gone_to_the_lobby_hears_there_that_the_other_would_like_to_play_again()
    {
        Await(() => QuickSuggestionController.Instance.Initialized);
        Assert.Equal(90, ChatController.Instance.MaxChatLengthLimit);
        // The payload comes from the document itself, so the test follows its example.
        RouterMessages.Tell("ST", "SU", Documents.Read("Result/router.json")["from server"][0]["PY"]);
        stage.Advance(1);
        Assert.Contains(play.Texts, text => text.Contains("Arun") && text.Contains("500"));
        Tap("declineButton");
        Assert.False(PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER));
        Assert.Empty(Differences);
    }
}
