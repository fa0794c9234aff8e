/*
 * Walks through the event hub and its free chest: the tour that points the chest out, opening it,
 * what events say of themselves, moving about by keys, and what survives a new sign-in. Play
 * writes the number of games into the database, and the client learns of it only through
 * SignInAgain or a new fetch of the user's data. Tests that need events of their own replace the
 * static LobbyEntries.All and put it back in a finally block, since later tests share it.
 */
namespace Duzu.Tests;

public sealed class EventHubTests : OnlineLobby
{
    /// <summary>
    /// Has no condition, so the count is set for every player in the database.
    /// </summary>
    private void Play(int games) => backend.Database.Change(() => backend.Database.Execute("UPDATE players SET played = $games", ("$games", games)));

    /// <summary>
    /// Reloads the client against the same backend, so what the server has stored stays and the
    /// client has to learn it anew. The popups that open by themselves can come one after another,
    /// hence they are closed again and again until the lobby is free.
    /// </summary>
    private void SignInAgain()
    {
        LoginController.Instance.ReloadGame();
        play.Advance(.5);
        Await(AllIsAnswered);
        // What the lobby shows by itself would cover the chest.
        Await(() =>
        {
            if (PopupController.Instance.AutoPopupsInitialized) PopupController.Instance.HideAllActivePopups();
            return LobbyAction.IsLobbyFree();
        });
        play.Advance(1);
    }

    [Fact]
    public void The_free_chest_is_pointed_out_and_opens_once()
    {
        Play(3);
        SignInAgain();
        // What the lobby says of its chest leads to where that stands.
        LobbyEntries.Find("event_hub_chest").Press();
        play.Advance(1);
        Assert.Contains("Free chest", play.Texts);
        // A banner above it hides nothing.
        Toast.Show("COLLECTED_ALREADY");
        play.Advance(.2);
        Assert.Contains("Free chest", play.Texts);

        // The first time its chest is pointed at; who leaves meanwhile finds it lit again.
        const string Tour = "A new one comes every six hours. Tap it!";
        Assert.Contains(Tour, play.Texts);
        play.Press(Key.Escape);
        play.Advance(1);
        Assert.False(PopupController.Instance.IsActive(POPUPS.EVENT_HUB_POPUP));
        LobbyEntries.Find("event_hub_chest").Press();
        play.Advance(1);
        Assert.Contains(Tour, play.Texts);
        var before = Service<Purses>().BalancesOf(Player.Pid)!.n;
        Tap("event_hub_chest");
        Await(() => LobbyEntries.All.Single(entry => entry.Name == "event_hub_chest").Badge!() == 0);
        var after = Service<Purses>().BalancesOf(Player.Pid)!.n;
        play.Advance(3);
        SignInAgain();
        // Right after opening, the wait is a little under six hours, so between 18000 and 21600
        // seconds. It is read after a new sign-in and so comes from the server, which must not
        // have paid anything more either.
        Assert.InRange(LobbyEntries.All.Single(entry => entry.Name == "event_hub_chest").SecondsLeft!(), 5 * 3600, 6 * 3600);
        Assert.Equal(after, Service<Purses>().BalancesOf(Player.Pid)!.n);
        Assert.True(after >= before);
    }

    [Fact]
    public void What_is_said_of_the_chest_stands_beside_it_when_the_window_gets_another_shape()
    {
        // Many running events, a high level and 30 games fill the hub, so that there is something
        // to scroll and the chest could really be moved away.
        BeginEvents(hoursAgo: 1, "winStreak", "race", "puzzles", "collectionEvent", "coOp");
        Levels.Reach(backend, 20);
        Play(30);
        RestartBackend();
        SignInAgain();
        LobbyEntries.Find("event_hub_chest").Press();
        play.Advance(2);
        foreach (var (width, height) in new[] { (1920, 1010), (720, 1280) })
        {
            stage.Fit(new(width, height));
            play.Advance(1);
            var (chest, words) = (play.Find("event_hub_chest")!.Frame, play.Find("Tour")!.GetComponentInChildren<FtueSequenceItem>()!.Frame);
            // The words must start no higher than the chest's Y and no further from it than half
            // the chest's height; a gap below 0 fails as well.
            Assert.InRange(chest.WorldBounds.Y - words.WorldBounds.Top, 0, chest.WorldBounds.Height / 2);
            // Keys stay there, too, and nothing scrolls it out of the light.
            var place = 0f;
            for (var i = 0; i < 6; i++)
            {
                play.Press(Key.Tab);
                play.Advance(.5);
                Assert.True((stage.Pointers.Focus as Control)?.Object.IsWithin(chest.Object));
                // The first Tab may still move the chest while it takes the focus, so the place is
                // noted after it. From then on it may shift by 1 at most, even by the wheel.
                if (i == 0) place = chest.Position.Y;
                Assert.Equal(place, chest.Position.Y, 1f);
            }
            // Nor does the wheel.
            stage.Inputs.Wheel(chest.WorldBounds.Center, new(0, -5));
            play.Advance(.5);
            Assert.Equal(place, chest.Position.Y, 1f);
            // A finger that only scrolls has not opened it.
            play.Drag("event_hub_chest", new(0, 200));
            play.Advance(1);
            // The drag starts on the chest itself; if it counted as a tap, the tour would be over.
            Assert.True(play.Find<EventHubPopup>("EventHubPopup").IsTouring);
        }
        Tap("event_hub_chest");
        Await(() => !play.Find<EventHubPopup>("EventHubPopup").IsTouring);
    }

    [Fact]
    public void What_an_event_has_to_say_waits_until_the_chest_has_been_pointed_out()
    {
        Play(3);
        SignInAgain();
        var all = LobbyEntries.All;
        try
        {
            // An event that always has something to say: NUMS = 3 makes it "3 stages are open for
            // you."
            LobbyEntries.All = [.. all, new EventHubUI
            {
                Name = "quest", Place = LobbyPlace.Hub, OnCardClick = () => { },
                GetTaskMetaOnCard = () => new("opened", "EVENTHUB_DAYS_AVAILABLE") { Args = new() { ["NUMS"] = "3" } },
            }];
            LobbyEntries.Find("event_hub_chest").Press();
            play.Advance(4);
            Assert.Contains("A new one comes every six hours. Tap it!", play.Texts);
            Assert.DoesNotContain("3 stages are open for you.", play.Texts);
            // Even a chest that the server refuses to open ends the tour, so the event must get
            // its turn after the error has been dismissed. The player reads the general text, not
            // the server's reason.
            Refuse("/user/eventHubChest", "row 7 is locked");
            Tap("event_hub_chest");
            Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
            stage.Advance(1);
            Tap("ContinueButton");
            Await(() => play.Texts.Contains("3 stages are open for you."));
        }
        finally { LobbyEntries.All = all; }
    }

    [Fact]
    public void What_another_device_has_taken_is_offered_no_more()
    {
        Play(3);
        SignInAgain();
        var chest = LobbyEntries.All.Single(entry => entry.Name == "event_hub_chest");
        LobbyEntries.Find("event_hub_chest").Press();
        play.Advance(1);
        DoElsewhere("/user/eventHubChest");
        // This client hasn't heard of it yet and still offers the chest. Only the server's answer
        // to the tap sets the badge to 0.
        Assert.Equal(1, chest.Badge!());
        Tap("event_hub_chest");
        Await(() => chest.Badge!() == 0);
        Assert.Contains("You've already collected this present.", play.Texts);
    }

    [Fact]
    public void Nobody_is_reminded_of_events_that_are_no_more()
    {
        // Planned before the sign-in, as if left over from an earlier visit; signing in has to
        // take it off the list.
        _TWSDK.TWSDKController.Instance.SetLocalNotification(new("long_weekend_start_notification", "Long weekend", "") { DeltaTime = 86_400_000 });
        SignInAgain();
        var all = TW.TWSDK.LNInstance;
        Assert.DoesNotContain("Long weekend", all.GetScheduledLocalNotifID().Select(id => all.GetLNInfoById(id)!.title));
    }

    [Fact]
    public void What_hangs_in_the_lobby_gives_something_now_and_then_until_the_day_has_nothing_left()
    {
        // Both finds are certain, so the outcome is fixed: the first tap gives 7 coins, the second
        // 5, and the day has no third. Reward ids count from 1.
        SetContent("interactable", """
            {
              "version": "2", "rewards": [{ "coins": 7 }, { "coins": 5 }],
              "data": { "1": { "probability": 100, "rewards": [{ "rewardId": "1", "probability": 1 }] }, "2": { "probability": 100, "rewards": [{ "rewardId": "2", "probability": 1 }] } }
            }
            """);
        Play(1);
        SignInAgain();
        var coins = Player.Coins;
        for (var i = 0; i < 4; i++)
        {
            play.Tap(stage.Scenes.FindComponents<ThemeInteractibleElement>(false).First().Object);
            // The third and fourth taps meet this at once, as the coins are at 12 already. The
            // three seconds after it are what would let a surplus payment show before the last
            // check.
            Await(() => Player.Coins == coins + (i == 0 ? 7 : 12));
            play.Advance(3);
        }
        Assert.Equal(coins + 12, Player.Coins);
    }

    [Fact]
    public void What_came_while_an_event_waited_in_the_hub_is_seen_there_once()
    {
        var all = LobbyEntries.All;
        var keys = new EventHubUI
        {
            Name = "mini_event", Place = LobbyPlace.Hub, OnCardClick = () => { }, TrailSprite = "Art/mini-games",
            GetTaskMetaOnCard = () => new("opened", "EVENTHUB_DAYS_AVAILABLE") { Args = new() { ["NUMS"] = "3" } },
        };
        try
        {
            LobbyEntries.All = [keys];
            // Opens the hub, notes whether the event has spoken within two seconds, checks that
            // the words are gone three seconds later and leaves the hub closed for the next call.
            bool Opens()
            {
                Await(LobbyAction.IsLobbyFree);
                EventHubController.ShowEventHub();
                stage.Advance(2);
                var isSaid = play.Texts.Contains("3 stages are open for you.");
                stage.Advance(3);
                Assert.DoesNotContain("3 stages are open for you.", play.Texts);
                PopupController.Instance.HideAllActivePopups();
                stage.Advance(1);
                return isSaid;
            }
            Assert.True(Opens());
            // Showing the trail uses it up. That is what keeps the second visit silent, as the
            // event's message itself hasn't changed.
            Assert.Empty(keys.TrailSprite);
            Assert.False(Opens());
        }
        finally { LobbyEntries.All = all; }
    }

    [Fact]
    public void By_keys_the_player_comes_back_to_the_event_that_they_have_looked_at()
    {
        DuzuCache.HasSeenEventHub = true;
        Await(LobbyAction.IsLobbyFree);
        EventHubController.ShowEventHub();
        stage.Advance(1);
        // Gives up after 40 presses and returns whatever has the focus then, so a name that can't
        // be reached shows up as a wrong name and not as an endless loop.
        string TabTo(string name)
        {
            for (var i = 0; i < 40 && Focused != name; i++)
            {
                play.Press(Key.Tab);
                stage.Advance(.3);
            }
            return Focused;
        }
        Assert.Equal("lucky_chest", TabTo("lucky_chest"));
        play.Press(Key.Enter);
        stage.Advance(1);
        var chest = PopupController.Instance.Foremost!.GetComponent<PopupComponent>()!;
        TabTo(chest.CloseButton!.Object.Name);
        play.Press(Key.Enter);
        stage.Advance(1);
        // Closing leaves nothing focused, but the place is remembered: the next Tab goes to the
        // event looked at before, not to the first in the hub.
        Assert.Equal("", Focused);
        play.Press(Key.Tab);
        Assert.Equal("lucky_chest", Focused);
    }

    private string Focused => (stage.Pointers.Focus as Control)?.Object.Name ?? "";

    [Fact]
    public void The_way_to_all_events_is_told_until_the_player_has_seen_it()
    {
        // Fetches the user's data anew and waits for it. A fetch that is still running must end
        // before the flag is cleared, or its end would be taken for that of the new one.
        void Ask()
        {
            Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
            UserController.Instance.ExtendedUserDataFetchComplete = false;
            UserController.Instance.StartExtendedUserDataGet();
            Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        }
        Ask();
        Assert.False(EventHubController.CanShowFTUE());
        Play(3);
        Ask();
        Assert.True(EventHubController.CanShowFTUE());
        // As if the game had ended before the answer came.
        DuzuCache.ResetEventHubCache();
        Ask();
        Assert.True(EventHubController.CanShowFTUE());
        // Completing the show, unlike merely being offered it, is what the server remembers; the
        // local flag cleared below is therefore overruled by the next fetch.
        new EventHubFTUELobbyAutoShow().OnShowComplete(true);
        Ask();
        Assert.False(EventHubController.CanShowFTUE());
        // On another device it's seen, too.
        DuzuCache.HasSeenEventHubFtue = false;
        Ask();
        Assert.False(EventHubController.CanShowFTUE());
    }

    [Fact]
    public void Newcomers_have_no_chest()
    {
        var chest = LobbyEntries.All.Single(entry => entry.Name == "event_hub_chest");
        Assert.False(chest.IsThere());
        // A server that says no more than that there is one has one that can be opened.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_EVENTHUB_CHEST, 2);
        EventHubChestController.Instance.Reset();
        // Signing in with no data after a reset leaves only the experiment to go by: the chest is
        // there with a badge of 1.
        EventHubChestController.Instance.OnUserLogin(JSONNode.None);
        Assert.Equal((true, 1), (chest.IsThere(), chest.Badge!()));
    }
}
