/*
 * Checks how the lobby tells an entry's news in a bubble, the LiveSlider card, and how that shares
 * the player's attention with windows queued through LobbyTurn. A test replaces LobbyEntries.All,
 * sets the login flags and the user's limits, and only then enters the lobby. It then waits for
 * the Flier, which comes before the bubble, or for Bubble to become set or null. News carry a key,
 * and a key that was seen is not told again, so tests that need fresh news change the key. Dispose
 * puts the real entries back.
 */
namespace Duzu.Tests;

public sealed class LobbyNewsTests : LobbyWorld
{
    private readonly IReadOnlyList<LobbyEntry> real_ = LobbyEntries.All;

    public override void Dispose()
    {
        LobbyEntries.All = real_;
        base.Dispose();
    }

    /// <summary>
    /// Null unless the card is larger than half its size, so a bubble still growing or nearly gone
    /// counts as none. Tests wait on this instead of on the object, which may be there at a smaller
    /// scale.
    /// </summary>
    private string? Bubble =>
        play.Find("LiveSlider") is { } tray && tray.Frame.Scale.X > .5f
            ? tray.GetComponentInChildren<EventHubLiveSlider>()!.Object.FindDeep("TitleName")!.GetComponent<Label>()!.Text
            : null;

    [Theory, InlineData(1280, 800), InlineData(720, 1280)]
    public void What_an_entry_has_to_say_is_said_once_where_it_covers_nothing(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        var opened = new List<string>();
        LobbyEntry Entry(string name, string token) => new()
        {
            Name = name, Place = LobbyPlace.Event, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", News = () => new(name, token),
            WorksOffline = true, OnCardClick = () => opened.Add(name),
        };
        // The three others have priority 1 and take the three tiles, so one, the entry with news,
        // is left behind all_events.
        LobbyEntries.All = [Entry("one", "EVENTHUB_CHEST_READY"),
            .. Enumerable.Range(0, 3).Select(i => new LobbyEntry { Name = $"{i}", Place = LobbyPlace.Event, Priority = 1, OnCardClick = () => { } })];
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (2, 3);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        EnterLobby();
        play.Until(() => play.Find("Flier") != null, 10);
        play.Advance(.3);
        play.KeepPicture($"flight-{width}");
        play.Until(() => Bubble != null, 2);
        play.Advance(1);
        Assert.Equal("A free chest is waiting for you.", Bubble);
        // The entry itself has no room in the lobby: the way to it is ringed, and nothing is covered.
        play.KeepPicture($"news-{width}");
        var (news, hub) = (play.Find("LiveSlider")!, play.Find("all_events")!);
        Assert.True(hub.FindDeep("Ring")!.SiblingIndex < hub.FindDeep("Badge")!.SiblingIndex);
        Assert.False(news.Frame.WorldBounds.Overlaps(play.Find("OnlineButton")!.Frame.WorldBounds));
        play.Tap("LiveSlider");
        Assert.Equal(["one"], opened);
        // The first bubble must be gone before the lobby is entered again, or the last check could
        // not tell an old bubble from a repeated one.
        play.Until(() => Bubble == null, 10);
        EnterLobby();
        play.Advance(8);
        Assert.Null(Bubble);
    }

    [Theory, InlineData(1280, 800), InlineData(720, 1280)]
    public void The_time_that_is_left_stands_beside_long_news_or_below_them(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        LobbyEntries.All = [new()
        {
            // 170,000 seconds are 1 day, 23 hours, 13 minutes and 20 seconds, so there is a time
            // to show beside the long message.
            Name = "one", Place = LobbyPlace.Event, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", WorksOffline = true,
            News = () => new("one", "LIVE_SERVER_CONNECTING_MESSAGE") { SecondsLeft = () => 170_000 }, OnCardClick = () => { },
        }];
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (2, 3);
        EnterLobby();
        play.Until(() => Bubble != null, 15);
        play.Advance(1);
        var card = play.Find("LiveSlider")!;
        play.KeepPicture($"long-news-{width}");
        var (words, time) = (card.FindDeep("TitleName")!.Frame.WorldBounds, card.FindDeep("Left")!.Frame.WorldBounds);
        // In the upright window the words end left of where the time begins; in the broad one they
        // stand wholly above it.
        Assert.True(width < height ? words.Right < time.X : words.Y >= time.Top, $"The words are in {words}, the time in {time}");
    }

    /// <summary>Ten minutes after a window the next one may come; a game takes five.</summary>
    [Fact]
    public void Entries_have_their_say_while_windows_rest_and_keep_none_away()
    {
        var (visit, told) = (0, new List<string>());
        LobbyEntries.All = [new()
        {
            // The key is the number of the visit, read at each call, so every visit has news not
            // yet seen. With a fixed key there would be no second bubble.
            Name = "one", Place = LobbyPlace.Event, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", WorksOffline = true,
            News = () => new($"{visit}", "EVENTHUB_CHEST_READY"), OnCardClick = () => { },
        }];
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (1, 3);
        // Offered once, before the first visit, with a condition that always holds; it still gets
        // its turn twice, at the first and the last visit.
        new LobbyTurn(() => true, () => told.Add("window")) { Weight = LobbyWeight.News }.Offer();
        for (; visit < 4; visit++)
        {
            if (visit > 0)
            {
                SceneController.Instance.loadGameScene(true);
                play.Advance(1);
                stage.Step(300);
            }
            EnterLobby();
            play.Advance(7);
            if (Bubble != null) told.Add("bubble");
        }
        // Four visits and four words: each visit had either a window or a bubble, and the bubbles
        // did not push the second window back beyond the fourth visit.
        Assert.Equal("window bubble bubble window", string.Join(' ', told));
    }

    /// <summary>Enters a lobby that the player has visited before, and in which an entry has news.</summary>
    private void EnterWithNews()
    {
        LobbyEntries.All = [new()
        {
            Name = "one", Place = LobbyPlace.Event, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", WorksOffline = true,
            News = () => new("one", "EVENTHUB_CHEST_READY"), OnCardClick = () => { },
        }];
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (2, 3);
        EnterLobby();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_greeting_is_as_large_as_ever_when_the_window_becomes_broad_under_news_or_just_after_them(bool isTold)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        float GreetingIn(int width, int height)
        {
            stage.Fit(new(width, height));
            play.Advance(1);
            play.KeepPicture($"greeting-{isTold}-{width}");
            return play.Find("Greeting")!.Frame.Scale.X;
        }
        // Measured before there are news, as this is the size that the broad window must come back
        // to.
        var usual = GreetingIn(1920, 1010);
        Assert.Equal(1, GreetingIn(720, 1280));
        EnterWithNews();
        play.Until(() => Bubble != null, 10);
        // Waits only until the place is free. With the short advance that follows, the window is
        // resized just after the news have gone, when a leftover of the smaller size would show.
        if (!isTold) play.Until(() => !NewsPlace.IsTaken, 10);
        play.Advance(.1);
        Assert.Equal(usual, GreetingIn(1920, 1010));
        // Under news the greeting in the upright window shrinks from 1 to .8; the broad window is
        // not affected.
        if (isTold) Assert.Equal(.8f, GreetingIn(720, 1280));
    }

    /// <summary>The window is behind others or minimised, or the machine has woken by itself.</summary>
    [Theory]
    [InlineData("behind")]
    [InlineData("minimised")]
    [InlineData("asleep")]
    public void What_shows_itself_waits_until_the_player_has_the_lobby_before_them(string way)
    {
        EnterWithNews();
        if (way == "behind") stage.Focus(false);
        else if (way == "minimised") stage.Pause(true);
        else stage.WakeUp(100);
        var opened = 0;
        play.Advance(7);
        Assert.Null(Bubble);
        // A prize would open by itself in a lobby that the player has before them; here it has to
        // wait as the news do.
        LobbyTurn.ShowOnce(LobbyWeight.Prize, () => opened++);
        play.Advance(7);
        Assert.Equal(0, opened);
        if (way == "behind") stage.Focus(true);
        else if (way == "minimised") stage.Pause(false);
        else ComeBackAfter(0);
        // Neither was lost by waiting: the prize opens first, and the bubble follows.
        play.Until(() => opened == 1, 5);
        play.Until(() => Bubble != null, 10);
    }

    [Fact]
    public void A_window_waits_until_the_news_that_are_said_once_have_gone()
    {
        EnterWithNews();
        play.Until(() => play.Find("Flier") != null, 10);
        // Null means that the window has not opened yet; after that it holds whether a bubble was
        // up at that moment.
        bool? wasCovered = null;
        LobbyTurn.ShowOnce(LobbyWeight.Urgent, () => wasCovered = Bubble != null);
        play.Until(() => Bubble != null, 2);
        play.Advance(4);
        Assert.Null(wasCovered);
        play.Until(() => wasCovered != null, 10);
        Assert.False(wasCovered);
    }

    [Fact]
    public void News_go_away_again_though_their_card_went_before_they_came()
    {
        EnterWithNews();
        play.Until(() => play.Find("Flier") != null, 10);
        // The card goes while the Flier is under way, so the bubble has to come and end without
        // the tile it belongs to.
        play.Find("one")!.Destroy();
        play.Until(() => Bubble != null, 2);
        play.Until(() => Bubble == null, 10);
    }

    [Fact]
    public void Without_a_network_prizes_and_offers_keep_their_turn()
    {
        EnterWithNews();
        // Set after EnterWithNews, which sets it to 2. With 9 allowed, it is the missing network
        // and not the limit that holds windows back.
        user.MaxPopUpPerLobbyVisit = 9;
        var opened = new List<LobbyWeight>();
        Network.Pretended = Reachability.NotReachable;
        try
        {
            foreach (var weight in new[] { LobbyWeight.News, LobbyWeight.Prize, LobbyWeight.Urgent }) LobbyTurn.ShowOnce(weight, () => opened.Add(weight));
            play.Advance(30);
            Assert.Equal([LobbyWeight.Urgent], opened);
        }
        finally { Network.Pretended = null; }
        // The prize was asked for once, while there was no network. It opens now without being
        // asked for again, so its turn was kept and not dropped.
        play.Until(() => opened.Contains(LobbyWeight.Prize), 30);
    }

    [Fact]
    public void What_was_told_long_ago_and_is_still_so_is_not_told_again()
    {
        var day = 0;
        LobbyEntry Entry(Func<string> news) => new()
        {
            Name = "one", Place = LobbyPlace.Event, WorksOffline = true, OnCardClick = () => { }, News = () => new(news(), "EVENTHUB_CHEST_READY"),
        };
        var (open, daily) = (Entry(() => "open"), Entry(() => $"{day}"));
        LobbyEntries.All = [open, daily];
        open.Press();
        // A hundred different keys, 0 to 99, are seen after open. A memory that kept just the
        // latest 50 would have lost open, which came first but is still the news of its entry.
        for (; day < 100; day++) daily.Press();
        Assert.True(open.News!()!.IsSeen);
        Assert.InRange(DuzuCache.LobbyNewsSeen.Count, 10, 50);
    }

    [Fact]
    public void Once_the_lobby_shows_where_all_events_are()
    {
        // Four events are one more than the lobby has tiles for, so all_events is there to be
        // pointed at.
        LobbyEntries.All = [.. Enumerable.Range(0, 4).Select(i => new LobbyEntry
        {
            Name = $"{i}", Place = LobbyPlace.Event, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", OnCardClick = () => { },
        })];
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (2, 3);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        EventHubController.ChangeFTUEPendingStatus(true);
        EnterLobby();
        play.Until(() => play.Find("proceedButton") != null, 20);
        play.Tap("proceedButton");
        play.Until(() => play.Find("EventButton") != null, 5);
        // EventButton has to lie within 5 units of the real tile, so that what the player is shown
        // is where the tile stands.
        Assert.InRange((play.Find("EventButton")!.Frame.Position - play.Find("all_events")!.Frame.Position).Length(), 0, 5);
        play.Advance(.1f);
        play.Tap("EventButton");
        play.Until(() => PopupController.Instance.IsActive(POPUPS.EVENT_HUB_POPUP), 5);
        Assert.False(EventHubController.CanShowFTUE());
    }
}
