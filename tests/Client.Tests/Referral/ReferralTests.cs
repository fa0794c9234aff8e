/*
 * Follows the links and codes by which players bring each other into the game, and the gift links
 * that bring coins. Open hands the client a link as if the device had started it, and the tests
 * then watch texts and buttons on the stage while Owned reads the coins stored by the back end.
 * Whether a code counts depends on the ages of both accounts, so Somebody makes people older or
 * younger than the player. Lose and Delay disturb chosen requests, to show that a gift comes once
 * and isn't forgotten.
 */
namespace Duzu.Tests;

public sealed class ReferralTests : OnlineLobby
{
    private static string Text(string token, params (string Name, string Value)[] values) =>
        LanguageManager.Instance.GetText(token, values.ToDictionary(value => value.Name, value => value.Value));
    private static void Open(string query) => ApplicationController.Instance.setAppLaunchURI("tokkara://open?" + query);
    private long Owned => Service<PlayerStore>().Find(Player.Pid)!.Coins;
    private string CodeOf(string pid) => backend.Database.Change(() => Service<PlayerCodes>().Of(pid));

    /// <summary>Makes an account that is so many seconds older than others; less than 0 makes it younger.</summary>
    private (Backend.Players.Player Player, string Token) Somebody(int seconds)
    {
        var made = Service<PlayerStore>().Create("IN", 0);
        // The column counts milliseconds: 600 puts the creation 600000 earlier, and -60 puts it
        // 60000 later.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = created - $by WHERE pid = $pid", ("$by", seconds * 1000),
            ("$pid", made.Player.Pid)));
        return made;
    }

    [Fact]
    public void A_newcomer_who_opens_a_friends_link_sees_the_gift_and_can_become_their_friend()
    {
        var friend = Somebody(600).Player;
        var before = Owned;
        Open("r=" + CodeOf(friend.Pid));
        AwaitWelcome(friend);
        // The back end has added the 1000 by the time the welcome is read. The client's own
        // Player.Coins is checked after CollectButton has been tapped.
        Assert.Equal(before + 1000, Owned);
        Assert.False(PromoController.Instance.CanPlayerEnterPromoCode());
        stage.Advance(2);
        Tap("CollectButton");
        Await(() => Player.Coins == before + 1000 && play.Find("Add") != null);
        stage.Advance(1);
        Tap("Add");
        Await(() => FriendRequestService.Instance.GetFriendRequestUIState(friend.Pid) == FriendRequestUIState.FriendRequestSent);
    }

    /// <summary>The lobby isn't free yet, or the link's own popup hasn't come so far.</summary>
    [Theory, InlineData("prc=K7MPA2Q&r="), InlineData("r=")]
    public void A_friends_code_outlives_a_session_that_ends_before_it_is_asked_for(string link)
    {
        var (friend, before) = (Somebody(600).Player, Owned);
        // An open popup keeps the lobby from being free, and the held profile answer keeps what
        // the client knows of the friend incomplete. The code therefore waits, and no coins move.
        PopupController.Instance.ShowPopup(POPUPS.EXIT_CONFIRMATION);
        var person = Delay("/user/profile");
        Open(link + CodeOf(friend.Pid));
        stage.Advance(2);
        Assert.Equal(before, Owned);
        // The session ends with the code still unused. The welcome and the 1000 coins after the
        // reload show that the code was kept outside the session.
        LoginController.Instance.ReloadGame();
        person.Arrive();
        AwaitWelcome(friend);
        Assert.Equal(before + 1000, Owned);
    }

    [Fact]
    public void Whose_link_somebody_has_followed_brings_nobody_else_on_the_device()
    {
        // The player's id and token are taken down first, because Start overwrites what the device
        // has saved about the user.
        var (friend, first, token) = (Somebody(600).Player, Player.Pid, DuzuCache.AccessToken);
        // Each try to claim fails, so the code stays pending on the device while the ClaimButton
        // is up.
        Lose("/earn/chips", times: 99);
        Open("r=" + CodeOf(friend.Pid));
        Await(() => play.Find("ClaimButton") != null);
        (string Player, bool WasBrought) Start(string pid, string token)
        {
            // Changes the user on the same device: the saved model is cleared, the new identity is
            // written, and the game begins anew to read it. Waiting until all is answered gives a
            // pending code the time to be claimed, so WasBrought is read after that.
            DuzuCache.SaveUserModel("");
            DuzuCache.SaveUserInfo(pid, SNUID.GUEST, "", token);
            BeginAnew();
            stage.Advance(3);
            Await(AllIsAnswered);
            return (Player.Pid, !PromoController.Instance.CanPlayerEnterPromoCode());
        }
        // Ends the losses, so that from here on a claim can go through.
        Lose("", times: 0);
        Assert.False(Start("", "").WasBrought);
        // Back under the first identity, the pending code is claimed for the one who followed the
        // link.
        Assert.Equal((first, true), Start(first, token));
    }

    [Fact]
    public void All_that_players_share_leads_to_the_back_ends_page()
    {
        var (links, invitation) = (LinkConfigController.Instance.getLinkConfig(), "?r=AB12345&prc=K%207");
        void LeadsTo(string wanted, string link)
        {
            using var http = new HttpClient();
            // The page holds the link within quoted markup, hence the escaped ampersands. The
            // opening quote is part of the search and the closing one isn't, so the wanted text is
            // the link's beginning and more may follow.
            Assert.Contains($"\"tokkara://open{wanted.Replace("&", "&amp;")}", http.GetStringAsync(link).Result);
        }
        foreach (var link in new[] { links.inviteNow1Link, links.inviteNow2Link }) LeadsTo("?", link);
        foreach (var variant in new[] { 1, 2 })
        {
            ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_REFERRAL_REWARDS, variant);
            LeadsTo(invitation, PromoController.GenerateReferralLink("AB12345", "K 7"));
            // Variant 1 puts the player's own code in front, while variant 2 goes without it.
            LeadsTo(variant == 1 ? $"?r={Player.PromoCode}&ced=" : "?ced=", SecureLinkController.GenerateSecureUrl(SecureLinkController.OfTheGame, new()));
        }
    }

    [Fact]
    public void A_gift_link_that_is_pressed_again_on_a_slow_line_shows_its_gift_once()
    {
        // The gift runs until tomorrow, so that it is open while the test lasts.
        SetContent("rewardLinks", $$"""
            { "spring": { "until": "{{Calendar.Now.AddDays(1):O}}", "title": "PRESENT_WINTER", "text": "PRESENT_WINTER", "gift": { "coins": 70 } } }
            """);
        var answer = Delay("/user/grantReward");
        for (var press = 0; press < 2; press++)
        {
            Log.Watch(RewardGrantController.Instance.OnSocialLinkCode("spring"));
            // The second press comes while the first one's answer is still held, so both are
            // waiting when it arrives.
            Await(() => answer.IsGiven);
            stage.Advance(3);
        }
        answer.Arrive();
        Await(() => IsShown(POPUPS.GRANT_ITEM_POPUP));
        stage.Advance(2);
        // Closing the one popup gives a second one room to come up. Five seconds without any show
        // that the two presses led to a single gift.
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.GRANT_ITEM_POPUP));
    }

    [Fact]
    public void What_comes_with_a_late_answer_has_the_lobby_for_itself()
    {
        var (friend, isShown) = (Somebody(600).Player, false);
        var gift = Delay("/earn/chips");
        PromoController.ClaimLater(CodeOf(friend.Pid));
        Await(() => gift.IsGiven);
        // Asks for a turn while the claim's answer is still held. The turn must not be given
        // during that wait, nor while the welcome stands, but after CollectButton.
        LobbyTurn.ShowSoon(() => isShown = true);
        stage.Advance(5);
        Assert.False(isShown);
        gift.Arrive();
        AwaitWelcome(friend);
        stage.Advance(2);
        Assert.False(isShown);
        Tap("CollectButton");
        Await(() => isShown);
    }

    /// <summary>
    /// The name is quoted in the same way as for a label, since a name with special characters
    /// would otherwise not match the text on the stage.
    /// </summary>
    private void AwaitWelcome(Backend.Players.Player friend) =>
        Await(() => play.Texts.Contains(Text("REFERRAL_WELCOME_TEXT", ("FRIEND", Engine.Label.Quote(friend.Name)))));

    [Fact]
    public void After_a_link_that_brings_nothing_looking_somebody_up_leaves_the_gift_until_the_player_asks_for_it()
    {
        // The younger account's code is the one that brings nothing, and the older one's would
        // count.
        var (younger, friend, before) = (Somebody(-60).Player, Somebody(600).Player, Owned);
        Open("r=" + CodeOf(younger.Pid));
        Await(() => play.Find("Add") != null);
        play.Find<Engine.TextField>("codeInput").Text = CodeOf(friend.Pid);
        Await(() => play.Find("submitButton") != null);
        Tap("submitButton");
        Await(() => play.Find("ClaimButton") != null);
        // Looking the friend up has offered the gift without taking it. The 1000 come after
        // ClaimButton is tapped.
        Assert.Equal(before, Owned);
        stage.Advance(1);
        Tap("ClaimButton");
        Await(() => Owned == before + 1000);
    }

    [Fact]
    public void Who_is_cut_off_while_they_ask_for_the_gift_hears_so_and_gets_it_later()
    {
        var (friend, before) = (Somebody(600).Player, Owned);
        Lose("/earn/chips", times: 99);
        Open("r=" + CodeOf(friend.Pid));
        Await(() => play.Find("ClaimButton") != null);
        // The failure is told in words, and the button stays so that the same gift can be asked
        // for again once the line is back.
        Assert.Contains(Text("LIVESERVER_CONNECTION_ISSUE_TEXT"), play.Texts);
        Lose("", times: 0);
        stage.Advance(1);
        Tap("ClaimButton");
        AwaitWelcome(friend);
        Assert.Equal(before + 1000, Owned);
    }

    [Fact]
    public void Who_has_come_by_a_friends_code_hears_of_it_in_the_lobby()
    {
        PromoController.Congratulate(new() { refDataName = "Mira", refDataPid = "47700158" });
        Await(() => PopupController.Instance.IsActive(POPUPS.CONGRATULATION_POPUP));
        Assert.Contains(play.Texts, text => text.Contains("Mira", StringComparison.Ordinal));
        stage.Advance(1);
        Tap("OkayButton");
        Await(() => !PopupController.Instance.IsActive(POPUPS.CONGRATULATION_POPUP));
    }

    [Fact]
    public void Who_has_brought_somebody_that_plays_sees_it_in_the_lobby_at_once()
    {
        // A minute younger, so that the player's code counts for them.
        var newcomer = Somebody(-60);
        // The player has to be present at the router before the game is settled, or the news could
        // not reach the lobby at once.
        Await(() => Service<Backend.Presence.Routers>().IsPresent(Player.Pid));
        var before = Owned;
        using var http = new HttpClient();
        using var form = new FormUrlEncodedContent(new Dictionary<string, string>
        {
            ["pid"] = newcomer.Player.Pid, ["access_token"] = newcomer.Token, ["type"] = "3", ["code"] = CodeOf(Player.Pid),
        });
        http.Send(new(HttpMethod.Post, backend.Address + "/earn/chips") { Content = form }).EnsureSuccessStatusCode();
        // The bet is the newcomer's, so the 1000 that the player gains below are the reward alone.
        Service<Bets>().Take("game", [newcomer.Player.Pid], 100);
        Service<Bets>().Settle("game", [new(newcomer.Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0)]);
        Await(() => play.Texts.Contains(Text("BANK_REWARD_INFO_SINGLE", ("FRIEND", Engine.Label.Quote(newcomer.Player.Name)))));
        Assert.Equal(before + 1000, Owned);
    }

    [Fact]
    public void Who_has_brought_as_many_as_bring_something_is_promised_nothing_more()
    {
        var states = Service<Backend.Players.PlayerStates>();
        // Makes sure that something was promised before, as the empty list at the end would
        // otherwise prove nothing.
        Assert.NotEmpty(PromoController.Instance.Rewards);
        backend.Database.Change(() =>
        {
            var state = states.Read<Backend.Referral.ReferralState>(Player.Pid);
            // Twenty friends are enough to use up the rewards. The count is written on the back
            // end, so the game has to begin anew to learn of it.
            state.friends = 20;
            states.Save(state);
        });
        BeginAnew();
        Assert.Empty(PromoController.Instance.Rewards);
    }

    [Fact]
    public void A_link_of_the_makers_gives_its_gift_once()
    {
        var before = Owned;
        Open("rg=winter-lights");
        Await(() => play.Texts.Contains(Text("LETTER_LINK_TEXT")));
        stage.Advance(3);
        // The same link again tells that it has been claimed, and an unknown one that it is over.
        // Neither adds to the 200 of the first.
        Open("rg=winter-lights");
        Await(() => play.Texts.Contains(Text("LINK_ALREADY_CLAIMED")));
        Open("rg=nothing");
        Await(() => play.Texts.Contains(Text("GIFT_LINK_OVER")));
        Assert.Equal(before + 200, Owned);
    }

    [Theory]
    [InlineData(1, "AB12345", "", "https://tokkara.example/invite.html?r=AB12345")]
    [InlineData(1, "", "", "https://tokkara.example/invite.html")]
    [InlineData(2, "AB12345", "K 7", "https://tokkara.example/go/KXbA?af_xp=referral&pid=refer_n_invite&c=winter&is_retargeting=true"
        + "&af_dp=tokkara%3A%2F%2Fopen%3Fr%3DAB12345%26prc%3DK%25207&af_channel=refer_n_invite")]
    public void Links_lead_to_the_player_and_their_table(int variant, string code, string table, string link)
    {
        // The variant decides the form of the link. Variant 1 gives the plain page and leaves the
        // query out when the code is empty. Variant 2 packs the deep link into a parameter of its
        // own, so it is escaped twice: the space in "K 7" becomes %20 and then %2520.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_REFERRAL_REWARDS, variant);
        // The campaign given here is the one that variant 2 writes as c=winter.
        LinkConfigController.Instance.Take(Engine.JSONNode.Parse("""{ "campaign": "winter" }"""));
        Assert.Equal(link, PromoController.GenerateReferralLink(code, table));
    }
}
