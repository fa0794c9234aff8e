/*
 * Opens profile cards in a running client and compares what they show, or what the profile caches
 * return, with what the back end's stores hold. The constructor gives the tests a second player
 * with one settled game, so a card that reads "1 of 1" has had its answer from the server. Tests
 * that depend on timing hold back or lose answers, some through Delay and Lose, others through the
 * flags that Deliver reads on another thread. What is changed straight in the database stays
 * unknown to the client until it asks again.
 */
using Duzu.Backend.Inventory;
using Duzu.Backend.Pass;
using Track = Duzu.Backend.Pass.Track;

namespace Duzu.Tests;

public sealed class PlayerCardTests : OnlineLobby
{
    private readonly Player other_;

    /// <summary>
    /// xUnit builds the class anew for each test, so the other player starts every one of them with
    /// exactly this game: a win at a table of four that paid 300, with 7 pawns captured. The
    /// numbers on the cards below come from here.
    /// </summary>
    public PlayerCardTests()
    {
        other_ = Service<PlayerStore>().Create("DE", 1).Player;
        Service<Bets>().Take("room", [other_.Pid], 100);
        Service<Bets>().Settle("room", [new(other_.Pid, RuleType.CLASSIC, GameType.TYPE_4p, 300, 40, true, 7)]);
    }

    [Fact]
    public void Anybodys_card_tells_how_they_play()
    {
        backend.Database.Change(() => Service<Passes>().Own(other_.Pid, Track.Gold));
        ActionShowPlayerProfile.Create(other_.Pid, other_.Name, other_.Avatar).RunAction();
        // Name and avatar are handed to the card by the caller, so they prove nothing. The count
        // of games can only come from the server, which makes it the sign that the answer is in.
        Await(() => play.Texts.Contains("1 of 1"));
        play.Advance(1);
        Assert.Equal((other_.Name, "Germany", "7", "1", "300"),
            (play.Text("Name"), play.Text("CountryName"), play.Text("PawnCapture"), play.Text("FourPlayerWon"), play.Text("TotalEarning")));
        // The gold pass makes a golden name, for everybody to see.
        Assert.True(play.Find("Plate")!.GetComponent<Engine.Looks>()!.Has("gold"));
        Assert.Null(play.Find("Edit"));
        Tap("CloseButton");

        // One's own is there at once, and can be changed.
        Tap("ProfileTap");
        Assert.Single(counted, row => row.StartsWith("button/profile_view/", StringComparison.Ordinal));
        Assert.Equal((Player.Name, "0 of 0"), (play.Text("Name"), play.Text("GameWon")));
        Assert.NotNull(play.Find("Edit"));
        Tap("CloseButton");

        // A bot is known by its id alone: the card marks it as a computer and leaves out the
        // record, since there is no account whose games could be counted.
        ActionShowPlayerProfile.Create("LOCAL_BOT_1", "Bot Clover", 3).RunAction();
        play.Advance(1);
        Assert.NotNull(play.Find("Computer"));
        Assert.Null(play.Find("Record"));
    }

    [Fact]
    public void Without_a_line_a_card_says_so_and_with_one_it_can_be_asked_for_again()
    {
        // The pretended state is static and would outlast this test, so it is taken back in a
        // finally block. That also happens before Retry is tapped, which needs the line again.
        Network.Pretended = Reachability.NotReachable;
        try
        {
            ActionShowPlayerProfile.Create(other_.Pid, other_.Name, other_.Avatar).RunAction();
            play.Advance(1);
            // Both halves matter: the way to try again has to be there, and the spinner has to be
            // gone, or the card would seem to be still loading.
            Assert.Equal((true, false), (play.Find("Retry") != null, play.Find("SpinnerContainerForPartialData") != null));
        }
        finally { Network.Pretended = null; }
        Tap("Retry");
        Await(() => play.Texts.Contains("1 of 1"));
    }

    [Fact]
    public void What_a_player_has_made_better_is_seen_as_it_is_now()
    {
        var items = Service<Items>();
        // Both things are given and put on in one database change before the card is opened, so
        // its answer already holds them at level 3.
        backend.Database.Change(() =>
        {
            foreach (var thing in new[] { Catalogue.Shipped.Find("dice", "22")!, Catalogue.Shipped.Find("frame", "11")! })
            {
                items.Add(other_.Pid, thing, level: 3);
                items.Equip(other_.Pid, thing);
            }
        });
        ActionShowPlayerProfile.Create(other_.Pid, other_.Name, other_.Avatar).RunAction();
        Await(() => play.Texts.Contains("1 of 1"));
        play.Advance(1);
        // Assert.Single hands back the only element, so this checks that there is one such picture
        // and also which one it is.
        Assert.Equal("Art/die-royal-winged-corner", Assert.Single(play.All<Picture>("LegendaryDiceImage")).Art);
        // The lobby has a Border of its own, which is in this list too. That's why the frame is
        // looked for among them instead of being compared with the whole list.
        Assert.Contains("Art/frame-night-aurora", play.All<Picture>("Border").Select(frame => frame.Art));
    }

    /// <summary>
    /// Gives the signed-in player a thing and puts it on, in the database only. The client goes on
    /// with what it knew, so callers follow this with BeginAnew or FetchReceipt.
    /// </summary>
    private void Own(string kind, string id, int level) => backend.Database.Change(() =>
    {
        var thing = Catalogue.Shipped.Find(kind, id)!;
        Service<Items>().Add(Player.Pid, thing, level);
        Service<Items>().Equip(Player.Pid, thing);
    });

    [Fact]
    public void Without_the_server_players_have_won_as_much_and_play_with_things_that_are_as_good()
    {
        const string die = "Art/die-royal-winged-corner", frame = "Art/frame-night-aurora";
        Own("dice", "22", 3);
        Own("frame", "11", 3);
        WinGames(3);
        BeginAnew();
        // The client has to know of the three wins before the line is cut: what it shows offline
        // can only be what it has learned by now.
        Await(() => InLobby && Player.GamesWon == 3);
        Tap("ProfileTap");
        // Online the card splits the wins by table. This is the counterpart of the null further
        // down, which would mean little if the element were never there.
        Assert.NotNull(play.Find("TwoPlayerWon"));
        Network.Pretended = Reachability.NotReachable;
        try
        {
            LoginController.Instance.ReloadGame();
            // Time moves on once before the first look, so the lobby isn't judged in the very
            // moment in which the reload was asked for.
            do stage.Advance(.5); while (!SceneController.Instance.IsLobbyLoaded());
            stage.Advance(1);
            Assert.Equal([frame], play.All<Picture>("Border").Select(border => border.Art));
            Tap("ProfileTap");
            // Nobody knows at which tables.
            Assert.Equal(("3 of 3", null), (play.Text("GameWon"), play.Find("TwoPlayerWon")));
            Assert.Equal(die, Assert.Single(play.All<Picture>("LegendaryDiceImage")).Art);
            // One frame is the lobby's, as seen above with the card closed, and the other is the
            // card's own.
            Assert.Equal([frame, frame], play.All<Picture>("Border").Select(border => border.Art));
            play.KeepPicture("own-card-offline");
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
            Tap("ComputerButton");
            Tap("StartButton");
            Await(GameController.Instance.IsActive);
            // The levels reach the game as well: a match against the computer, begun without the
            // server, gives the player's die and frame the 3 they had online.
            var levels = GameController.Instance.GetMyPlayer()!.QuestAssetUsedLevel;
            Assert.Equal((3, 3), (levels["dice"], levels["frame"]));
        }
        finally { Network.Pretended = null; }
    }

    [Fact]
    public void Ones_own_card_shows_what_is_put_on_above_it()
    {
        Own("frame", "11", 1);
        FetchReceipt();
        // Set up before the tap, because opening the card is what sends the request.
        var answer = Delay("/user/profile");
        Tap("ProfileTap");
        var card = PopupController.Instance.GetPopup(POPUPS.PLAYER_PROFILE_POPUP, true)!;
        // Searches inside the card only; the lobby's Border has the same name and would be found
        // otherwise.
        string Frame() => card.GetComponentsInChildren<Picture>().First(picture => picture.Object.Name == "Border").Art;
        var before = Frame();
        // Once given, the answer is fixed and names the frame worn until now. If the other frame
        // were put on earlier, the answer might already know of it and the test would show
        // nothing.
        Await(() => answer.IsGiven);
        Log.Watch(InventoryController.Instance.OnEquipClicked(AnyButton, InventoryController.Instance.FindCard("frame_default")!));
        Await(() => Frame() != before);
        var now = Frame();
        // What the card has asked for before knows nothing of it.
        answer.Arrive();
        Await(AllIsAnswered);
        stage.Advance(1);
        // The late answer still speaks of frame 11, yet the card keeps the frame that was put on
        // while the answer was held.
        Assert.Equal(now, Frame());
    }

    [Fact]
    public void Who_asks_somebody_on_their_card_sees_that_the_answer_is_on_its_way()
    {
        ActionShowPlayerProfile.Create(other_.Pid, other_.Name, other_.Avatar).RunAction();
        Await(() => play.Find("friend") != null);
        // The card grows when the server has completed it.
        Await(AllIsAnswered);
        stage.Advance(1);
        var answer = Delay("/friends/sendRequest");
        Tap("friend");
        // The back end has answered, but the client hasn't heard it yet. In this gap the button
        // has to look busy.
        Await(() => answer.IsGiven);
        stage.Advance(1);
        Assert.True(Utils.IsBusy(play.Find("friend")!));
        answer.Arrive();
        Await(() => !Utils.IsBusy(play.Find("friend")!) && play.Texts.Contains("Request sent"));
        stage.Advance(1);
        // After the answer the button is no longer busy but stays disabled, so the same player
        // can't be asked twice from here.
        Assert.False(play.Find<Engine.Button>("friend").Interactable);
    }

    [Fact]
    public void Nobody_is_asked_to_play_with_a_deleted_account()
    {
        Service<PlayerStore>().Delete(other_.Pid);
        ActionShowPlayerProfile.Create(other_.Pid, other_.Name, other_.Avatar).RunAction();
        Await(() => play.Texts.Contains("This account doesn't exist any more."));
        play.Advance(1);
        // This answer is final, unlike a lost line: trying again would change nothing, so Retry is
        // missing along with the buttons for playing together.
        Assert.Equal((null, null), (play.Find("Buttons"), play.Find("Retry")));
    }

    [Fact]
    public void A_picture_for_a_clip_is_worn_for_a_week()
    {
        // Looks the card up on every call, so each check sees the popup's present state. Worn
        // below asks the back end's store, while Player.SnAvatarId is what the client believes.
        AvatarSelectCard Panda() =>
            PopupController.Instance.GetPopup(POPUPS.EDIT_POPUP, true)!.GetComponentsInChildren<AvatarSelectCard>().First(card => card.Id == "17");
        int Worn() => Service<PlayerStore>().Find(Player.Pid)!.Avatar;
        var own = Player.SnAvatarId;
        ActionShowPopup.Create(POPUPS.EDIT_POPUP).RunAction();
        play.Advance(1);
        play.Tap(Panda().Object);
        PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
        // The clip is closed early and then more time passes than the six seconds that suffice
        // below. So it stays locked because the clip was left, not because too little time went
        // by.
        play.Advance(8);
        Assert.True(Panda().IsLocked);

        // Who asks without it is refused.
        UserController.Instance.ChangePlayerProfile(Player.Name, 17, Player.Country);
        Await(() => Player.SnAvatarId == own);

        play.Tap(Panda().Object);
        play.Advance(6);
        // It's theirs to save once the back end knows of the clip.
        var lent = Delay("/payment/ClientOfferWallReward");
        Tap("CollectButton");
        Await(() => lent.IsGiven);
        stage.Advance(1);
        // As long as the answer is held there is no way on; a save from here could reach a back
        // end that has not heard of the clip.
        Assert.Null(play.Find("ContinueButton"));
        lent.Arrive();
        Await(() => play.Find("ContinueButton") != null);
        play.Advance(1);
        Tap("ContinueButton");
        Tap("SaveButton");
        Await(() => Worn() == 17);

        // Eight days is one more than the picture is lent for. After the reload the old picture is
        // back on both sides, and HasProfileNews is set.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(8);
        LoginController.Instance.ReloadGame();
        Await(() => InLobby && Player.SnAvatarId == own);
        Assert.Equal((own, true), (Worn(), Player.HasProfileNews));
    }

    [Fact]
    public void A_new_name_outlives_a_lost_answer()
    {
        var before = Player.Name;
        // Only the answer goes missing. The request itself is carried out, as the name found in
        // the store shows, so the client must not fall back to the old one.
        Lose("/user/changePlayerProfile");
        UserController.Instance.ChangePlayerProfile("Juniper", Player.SnAvatarId, Player.Country);
        Await(AllIsAnswered);
        Assert.Equal(("Juniper", "Juniper"), (Player.Name, Service<PlayerStore>().Find(Player.Pid)!.Name));

        // Two at once: the first is heard after the second was chosen.
        Lose("/user/changePlayerProfile");
        // Both requests go out without a wait between them. The last choice has to win on both
        // sides, even though the answer to the first is lost.
        foreach (var name in new[] { before, "Marigold" }) UserController.Instance.ChangePlayerProfile(name, Player.SnAvatarId, Player.Country);
        Await(AllIsAnswered);
        Assert.Equal(("Marigold", "Marigold"), (Player.Name, Service<PlayerStore>().Find(Player.Pid)!.Name));
    }

    [Fact]
    public void A_new_picture_leaves_the_name_that_was_chosen_on_another_device()
    {
        backend.Database.Change(() => Service<PlayerStore>().SetProfile(Player.Pid, "Juniper", Player.SnAvatarId, Player.Country));
        // Player.Name is still the old name here, since the client was not told of the change.
        // Sending it along must not undo Juniper; the client learns that name from the answer
        // instead.
        UserController.Instance.ChangePlayerProfile(Player.Name, 3, Player.Country);
        Await(AllIsAnswered);
        var player = Service<PlayerStore>().Find(Player.Pid)!;
        Assert.Equal(("Juniper", "Juniper", 3), (Player.Name, player.Name, player.Avatar));
    }

    [Fact]
    public void The_server_says_when_everybody_is_asked_for_again()
    {
        // Gives null while the profile isn't known. Asking is also what gets it fetched, so Await
        // can simply repeat the call until the name is there.
        string? Name() => ProfileServiceController.Instance.Get(other_.Pid).GetValueOrDefault(other_.Pid)?.name;
        Await(() => Name() == other_.Name);
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET name = 'Zoe' WHERE pid = $pid", ("$pid", other_.Pid)));
        stage.Advance(1);
        // The database says Zoe already, but a profile once fetched is kept. It takes the new
        // profileVersion below and a reload to have it asked for again.
        Assert.Equal(other_.Name, Name());
        SetContent("extended", """{ "profileResolve": { "version": "2", "data": { "default": { "profileVersion": 2 } } } }""");
        LoginController.Instance.ReloadGame();
        // The old lobby has to be left first, or the next wait could begin while it is still
        // showing.
        Await(() => !InLobby);
        Await(() => InLobby && Name() == "Zoe");
    }

    [Fact]
    public void A_name_from_elsewhere_stays_and_the_rest_comes_from_the_server()
    {
        var cache = ProfileServiceController.Instance.Cache("unknown");
        cache.UpsertResolvedBatch(new Dictionary<string, string> { [other_.Pid] = "Arun Das" }, isFbSource: true);
        // Coins alone make no profile: 12345 gets some here but is missing from the results, which
        // is why Assert.Single holds at the end.
        cache.UpsertCoins(new Dictionary<string, long> { [other_.Pid] = 7, ["12345"] = 8 });
        Assert.Equal(("Arun Das", 7), (cache.Get([other_.Pid])[other_.Pid].Profile.name, cache.Get([other_.Pid])[other_.Pid].Profile.coins));
        // The 7 was told before the profile was asked for, so the server's number is the newer one
        // and replaces it. Ids that belong to nobody must not spoil the request for the others.
        Await(() => cache.Get([other_.Pid, "12345", "NULL", " "])[other_.Pid].Profile.coins == Service<PlayerStore>().Find(other_.Pid)!.Coins);
        cache.UpsertResolvedBatch(new Dictionary<string, string> { [other_.Pid] = "Arun" }, isFbSource: false);
        Assert.Equal("Arun Das", Assert.Single(cache.Get([other_.Pid, "12345"])).Value.Profile.name);
    }

    [Fact]
    public void Who_plays_next_on_the_device_knows_nobody_by_the_name_that_another_knows_them_by()
    {
        string? Name() => ProfileServiceController.Instance.Get(other_.Pid).GetValueOrDefault(other_.Pid)?.name;
        ProfileServiceController.Instance.Cache(null).UpsertResolvedBatch(new Dictionary<string, string> { [other_.Pid] = "Arun Das" }, isFbSource: true);
        Assert.Equal("Arun Das", Name());
        var (next, token) = Service<PlayerStore>().Create("DE", 1);
        LoginAccountController.ApplyProviderLogin(next.Pid, token, LoginAccountProviders.Google);
        Await(() => InLobby && Player.Pid == next.Pid);
        // Holds with null too, as the new player's client may not have fetched anybody yet. The
        // wait after it makes sure that the server's name does come.
        Assert.NotEqual("Arun Das", Name());
        Await(() => Name() == other_.Name);
    }

    [Fact]
    public void A_card_that_failed_can_be_tried_again_and_is_asked_for_once()
    {
        isLost_ = true;
        ActionShowPlayerProfile.Create(other_.Pid, "Lea", 21).RunAction();
        Await(() => play.Find("Failed") != null);
        // Has to be cleared before the button is tapped, or the second try would be lost like the
        // first.
        isLost_ = false;
        play.Tap(play.Find("Failed")!.GetComponentInChildren<Engine.Button>()!.Object);
        Await(() => play.Texts.Contains("1 of 1"));
        Assert.Equal("Lea", play.Text("Name"));
        Tap("CloseButton");
        var asked = asked_;
        ActionShowPlayerProfile.Create(other_.Pid, "Lea", 21).RunAction();
        Await(() => play.Texts.Contains("1 of 1"));
        Assert.Equal(asked, asked_);
        // Whoever has met them at a table since has newer numbers.
        PopupController.Instance.GetPopup(POPUPS.PLAYER_PROFILE_POPUP, true)!.GetComponent<PlayerProfile>()!
            .Show(new() { pid = other_.Pid, name = "Lea", played = 2 });
        // The kept card knows of 1 game and the caller tells of 2, so what is kept must be out of
        // date and one more request goes out.
        Await(() => asked_ == asked + 1);
    }

    [Fact]
    public void A_server_can_let_a_share_of_the_names_shine()
    {
        string Look(int pid) => NameInGoldController.Instance.HasNameInGold($"{pid}", "", FakeNameInGoldType.Leaderboard);
        Await(() => TokkaraPassController.Instance.IsTokkaraPassRunning());
        // Sets a season with today in its middle, so the result doesn't depend on the day on which
        // the test runs. Halfway from 10 to 60 is 10 + 50 / 2 = 35.
        NameInGoldController.Instance.Season = ("5", Engine.Clock.UtcNow.AddDays(-10), Engine.Clock.UtcNow.AddDays(10));
        Assert.Equal("", Look(1225));
        var range = ConfigurationController.Instance.FakeNameInGoldConfiguration.lbData.range;
        (range.min, range.max) = (10, 60);
        // Halfway through it's 35 of 100.
        Assert.Equal(("", true), (Look(1234), Look(1225).Length > 0));
        Assert.Equal("", NameInGoldController.Instance.HasNameInGold("1226", "", FakeNameInGoldType.InGame));
        Assert.Equal(NameLooks.Diamond, FriendStatus.Parse("0-;0;;0;45210;0;|DP").NameLook);
    }

    [Fact]
    public void Coins_that_were_told_while_a_profile_was_on_its_way_are_the_newer_ones()
    {
        var cache = ProfileServiceController.Instance.Cache("unknown");
        (isHeld_, asked_) = (true, 0);
        Assert.Empty(cache.Get([other_.Pid]));
        // Counted in Deliver, which gets the finished answer: the server's number of coins is
        // settled by now, and the 7 told next is newer.
        Await(() => asked_ > 0);
        cache.UpsertCoins(new Dictionary<string, long> { [other_.Pid] = 7 });
        isHeld_ = false;
        Await(() => cache.Get([other_.Pid]).Count > 0);
        Assert.Equal(7, cache.Get([other_.Pid])[other_.Pid].Profile.coins);
    }

    /// <summary>
    /// Volatile because the test sets and reads these while Deliver runs on another thread.
    /// </summary>
    private volatile bool isLost_, isHeld_;
    private volatile int asked_;

    /// <summary>
    /// Gets each answer on its way to the client; returning null loses it. A request for profiles
    /// is counted before the waiting begins, so a test can tell that its answer is being held.
    /// While isHeld_ is set every path waits, not only that one.
    /// </summary>
    protected override string? Deliver(string path, string answer)
    {
        if (isHeld_ && path == "/user/profiles") asked_++;
        while (isHeld_) Thread.Sleep(1);
        if (path == "/user/profile") asked_++;
        return isLost_ && path == "/user/profile" ? null : answer;
    }

    [Fact]
    public void A_picture_that_is_not_to_be_had_is_asked_for_three_times()
    {
        var told = new List<string>();
        void Ask(string name) => ProfilePicDownloadController.Instance.QueueDownload(name, told.Add);
        for (var i = 1; i <= 3; i++)
        {
            Ask("nobody");
            // Waits for each try to fail before the next begins, so that these are three separate
            // tries and not one shared by three callers.
            Await(() => told.Count == i);
        }
        DownloadManager.Instance.ForgetFailures();
        Ask("nobody");
        Ask("../../nobody");
        // There is no waiting before this check, so the last two were told at once. After three
        // tries even forgetting the failures starts no new download for that name.
        Assert.Equal(["", "", "", "", ""], told);
    }
}
