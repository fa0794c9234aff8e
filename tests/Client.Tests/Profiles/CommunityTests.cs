using Engine;

namespace Duzu.Tests;

public sealed class CommunityTests : OnlineLobby
{
    [Fact]
    public void Pages_are_there_when_the_server_names_them_and_new_until_they_are_visited()
    {
        void Open()
        {
            ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
            stage.Advance(1);
        }
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        Open();
        Assert.Null(play.Find("CommunityButton"));
        Tap("CloseButton");
        stage.Advance(1);

        // Whatever isn't a web page is never opened.
        CommunityController.Instance.Take(JSONNode.Parse("""
            { "communities": [{ "name": "chat", "title": "Duzu Chat", "browser_url": "https://duzu.example/chat" }, { "name": "bad", "title": "Bad", "browser_url": "file:///etc/passwd" }],
              "games": [{ "name": "other", "title": "Another game", "browser_url": "https://duzu.example/other" }] }
            """));
        Open();
        Assert.Equal(2, CommunityController.Instance.NewOnes);
        Tap("CommunityButton");
        stage.Advance(1);
        Assert.Contains("Another game", play.Texts);
        Assert.DoesNotContain("Bad", play.Texts);
        CommunityController.Instance.Visit(CommunityController.Instance.Communities.Single());
        Assert.Equal(1, CommunityController.Instance.NewOnes);
    }
}
