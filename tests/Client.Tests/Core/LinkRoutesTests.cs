/*
 * Opens launch links in the running client and checks which popup, if any, the lobby shows for
 * them. Open wraps a query in the game's own scheme and hands it to ApplicationController; the
 * tests then advance the stage, so that the link is followed before they look at PopupController.
 * Besides plain queries there are links sealed by SecureLinkController, links that come after
 * hours in the background, and one that comes during a game.
 */
namespace Duzu.Tests;

public sealed class LinkRoutesTests : OnlineLobby
{
    private static void Open(string query) => ApplicationController.Instance.setAppLaunchURI("tokkara://open?" + query);

    /// <summary>
    /// Rows with two keys settle which of them counts. With promo and event together promo wins, so
    /// the store opens and not the inventory. An empty ft still keeps promo from being followed,
    /// and a ced that leads nowhere does the same to event.
    /// </summary>
    [Theory]
    [InlineData("ft=coins", "Popups/Lobby/BuyPopup_New")]
    [InlineData("promo=/store/bundles&event=inventory", "Popups/Lobby/BuyPopup_New")]
    [InlineData("promo=/Feature/Inventory", "Popups/Lobby/InventoryPopupV2")]
    [InlineData("event=friends", "FriendsPopupV2")]
    [InlineData("promo=/league", "Popups/Lobby/Leagues/LeaguesLockedPopup")]
    [InlineData("r=ABC2345", "Popups/Lobby/FbFriendsMigration/SendFriendRequestPopup")]
    [InlineData("r=ABC2345&p=123456", null)]
    [InlineData("vc_url=vr_goto_rec_room-v-", "Popups/Lobby/VoiceRoomPopup")]
    [InlineData("ced=bm90aGluZw==&event=friends", null)]
    [InlineData("ft=&promo=/inventory", null)]
    [InlineData("promo=/feature/streak", "Popups/Common/Toast")]
    [InlineData("promo=/nowhere", null)]
    [InlineData("promo=", null)]
    [InlineData("x=1", null)]
    public void A_link_opens_its_place_in_the_lobby(string query, string? popup)
    {
        Open(query);
        stage.Advance(2);
        // The count rules out a second popup beneath or above the expected one, which IsShown
        // alone would let pass.
        Assert.Equal(popup == null ? 0 : 1, PopupController.Instance.StackCount);
        // Popups are hashed by the last part of their path: Popups/Lobby/BuyPopup_New becomes
        // BuyPopup_New, and FriendsPopupV2, having no slash, stays whole.
        if (popup != null) Assert.True(IsShown(POPUPS.Hash(popup.Split('/')[^1])));
    }

    [Fact]
    public void A_link_can_name_a_bundle_of_the_store()
    {
        Open("promo=/store/bundles/bundle_lantern");
        stage.Advance(3);
        Assert.Equal("bundle_lantern", PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentInChildren<BundleShelf>()!.Current);
    }

    [Theory]
    [InlineData("/VoiceRoom/roomId-v-", true)]
    [InlineData("/voice_room", false)]
    public void A_promotion_can_lead_into_somebodys_room(string place, bool namesHost)
    {
        // Attributes take constants only, so a row just says whether a host is named and the pid
        // is appended here. Without one the room opens all the same, with an empty Host.
        var host = namesHost ? Player.Pid : "";
        Open("promo=" + place + host);
        stage.Advance(2);
        Assert.True(IsShown(POPUPS.VOICE_ROOM_POPUP));
        Assert.Equal(host, VoiceRoomController.Instance.Host);
    }

    [Fact]
    public void A_sealed_link_leads_where_the_plain_one_does_and_shows_nothing()
    {
        var link = SecureLinkController.GenerateSecureUrl(SecureLinkController.OfTheGame,
            new Dictionary<string, string> { ["promo"] = "/inbox", ["name"] = "Zoë" });
        Assert.DoesNotContain("inbox", link);
        // Text that GenerateSecureUrl didn't make gives null and no exception.
        Assert.Null(SecureLinkController.DecodeAndDecrypt("QUJD"));
        ApplicationController.Instance.setAppLaunchURI(link);
        stage.Advance(2);
        Assert.True(IsShown(POPUPS.Hash("InboxPopup")));
    }

    private sealed class Sealed
    {
        public string pid = "Zoë", featureId = "wheel_3";
    }

    [Fact]
    public void What_is_sealed_for_a_feature_says_so_and_stays_as_it_was()
    {
        // The number comes back as pf, while data is JSON text of its own and has to be parsed
        // again. The keys are the field names of Sealed, and the ë shows that letters beyond ASCII
        // survive.
        var link = Utils.ParseQueryParamsFromUrl(SecureLinkController.GenerateSecureUrl(38, new Sealed()));
        var payload = SecureLinkController.DecodeAndDecrypt(link["ced"])!;
        Assert.Equal((38, "Zoë", "wheel_3"), (payload.pf, JSONNode.Parse(payload.data)["pid"].Text, JSONNode.Parse(payload.data)["featureId"].Text));
    }

    /// <summary>The window comes forward by the link, and as it does the session begins anew.</summary>
    [Theory]
    [InlineData("promo=/inbox", "INBOX_TITLE", false)]
    [InlineData("promo=/inbox", "INBOX_TITLE", true)]
    [InlineData("prc=K7MPA2Q", "PRIVATE_POP_TEXT4", false)]
    [InlineData("prc=K7MPA2Q", "PRIVATE_POP_TEXT4", true)]
    public void After_hours_in_the_background_it_is_followed_in_the_new_session(string query, string seen, bool isMinimised)
    {
        void Leave(bool leaves)
        {
            stage.Focus(!leaves);
            if (isMinimised) stage.Pause(leaves);
        }
        var sessions = ApplicationController.Instance.ReloadCount;
        Leave(true);
        // One second past the limit, in a single step. The link arrives while the window is still
        // away, so it has to outlive the reload that the return sets off.
        stage.Step(ApplicationController.AppReloadDuration + 1);
        Open(query);
        stage.Advance(.1);
        Leave(false);
        Assert.Equal(sessions + 1, ApplicationController.Instance.ReloadCount);
        Await(() => InLobby && play.Texts.Contains(LanguageManager.Instance.GetText(seen)));
    }

    [Fact]
    public void In_a_game_it_waits_for_the_lobby_and_there_for_what_is_on()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        stage.Advance(1);
        Open("promo=/inbox");
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.TOAST));
        GameController.Instance.Disconnect(goToLobby: true);
        // Holds the link back although the lobby has loaded: the inbox may open only once this is
        // true again.
        UserController.Instance.ExtendedUserDataFetchComplete = false;
        Await(() => SceneController.Instance.IsLobbyLoaded());
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.Hash("InboxPopup")));
        UserController.Instance.ExtendedUserDataFetchComplete = true;
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.Hash("InboxPopup")));
    }
}
