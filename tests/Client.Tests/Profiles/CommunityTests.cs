/*
 * Checks in one long pass how community pages get into the settings, which of them are shown, how
 * many count as new, and when the player is asked for a like. The pages are handed to the
 * CommunityController as JSON, and the popup is closed and opened again to see what it makes of
 * them. The steps build on one another: a visit lowers the count of new pages for the rest of the
 * test.
 */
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
        // Waits for the client's own fetch to end first, so that the check for no pages and the
        // pages handed over below don't meet it halfway.
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        Open();
        Assert.DoesNotContain(LanguageManager.Instance.GetText("COMMUNITY_TITLE"), play.Texts);
        Tap("CloseButton");
        stage.Advance(1);

        // Whatever isn't a web page is never opened.
        CommunityController.Instance.Take(JSONNode.Parse("""
            { "communities": [{ "name": "chat", "title": "Duzu Chat", "browser_url": "https://duzu.example/chat" }, { "name": "bad", "title": "Bad", "app_url": "file:///etc/passwd" },
                { "name": "films", "title": "Films", "app_url": "filmapp://duzu", "browser_url": "https://duzu.example/films" },
                  { "name": "lounge", "title": "Lounge", "is_special": true, "browser_url": "https://duzu.example/lounge" }],
              "payerThresholdForEliteInUSD": 4.25 }
            """));
        Open();
        // Four pages are named but two count: the one with a file address is dropped, and the
        // special one isn't among those shown.
        Assert.Equal(2, CommunityController.Instance.NewOnes);
        Tap("CommunityButton");
        stage.Advance(1);
        Assert.Contains("Films", play.Texts);
        Assert.DoesNotContain("Bad", play.Texts);
        Assert.DoesNotContain("Lounge", play.Texts);
        CommunityController.OnClickVisitPage(CommunityController.Instance.CommunityConfigs.First());
        // The visit takes one page off, so 1 of 2 is still new.
        Assert.Equal(1, CommunityController.Instance.NewOnes);

        // It opens with the settings, unless somebody is led to the others.
        Tap("CloseButton");
        stage.Advance(1);
        Open();
        Assert.DoesNotContain("Films", play.Texts);
        Tap("CloseButton");
        stage.Advance(1);
        // The same pages are reached directly by this popup, without a tap on the tab.
        ActionShowPopup.Create(POPUPS.COMMUNITY_POPUP).RunAction();
        stage.Advance(1);
        // Found by the name of its handler. Single also fails when there are several such buttons
        // or none.
        stage.Scenes.FindComponents<Button>().Single(button => button.Tap == "OnClickTakeMeButton").Click();
        stage.Advance(1);
        Assert.Contains("Films", play.Texts);

        // Who signs in at the social network is asked for a good word until they have been there.
        Assert.False(CommunityController.Instance.CanLike);
        Player.userData_.snid = 1;
        Assert.True(CommunityController.Instance.CanLike);
        // The click itself settles it: no answer from the network is awaited before the request
        // disappears.
        CommunityController.Instance.OnFBLikeClicked();
        Assert.False(CommunityController.Instance.CanLike);
    }
}
