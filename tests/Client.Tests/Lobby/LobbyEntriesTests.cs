/*
 * Puts made-up entries into the static LobbyEntries.All and checks what the lobby makes of them:
 * which get a tile of their own, in what order, what waits behind all_events, and where counts and
 * dots appear. Entries built by Entry ask badges_, over_ and new_ at each call, so a test changes
 * those, advances the stage and looks again. Tests about remembered places set the login flags and
 * call EnterLobby instead of Show. Dispose puts the real entries back, as the list outlives the
 * test.
 */
namespace Duzu.Tests;

public sealed class LobbyEntriesTests : LobbyWorld
{
    private readonly Dictionary<string, int> badges_ = [];
    /// <summary>
    /// Names in over_ have gone and names in new_ ask for a dot; both start empty, so an entry is
    /// there and unmarked until a test says otherwise.
    /// </summary>
    private readonly HashSet<string> over_ = [], new_ = [];
    /// <summary>
    /// Read while the instance is built, before a test can replace the list; xUnit builds an
    /// instance for each test case.
    /// </summary>
    private readonly IReadOnlyList<LobbyEntry> real_ = LobbyEntries.All;

    public override void Dispose()
    {
        LobbyEntries.All = real_;
        base.Dispose();
    }

    /// <summary>
    /// With seconds at 0 SecondsLeft is null, which is an entry without an end, not one that ends
    /// now. Otherwise it gives the same number however far the stage advances.
    /// </summary>
    private LobbyEntry Entry(string name, LobbyPlace place = LobbyPlace.Event, int priority = 0, long seconds = 0, int kept = 0) => new()
    {
        Name = name, Place = place, FeatureSprite = "Art/lantern", TitleText = "ALL_EVENTS_TOKEN", Priority = priority, KeptPlace = kept,
        IsThere = () => !over_.Contains(name), Badge = () => badges_.GetValueOrDefault(name), CanShowRedDot = () => new_.Contains(name),
        SecondsLeft = seconds > 0 ? () => seconds : null, OnCardClick = () => { },
    };

    /// <summary>
    /// Replaces the whole list, so an entry that is to stay has to be passed again.
    /// </summary>
    private void Show(params LobbyEntry[] entries)
    {
        LobbyEntries.All = entries;
        play.Advance(1);
    }

    /// <summary>
    /// Read from the live scene at each use, and empty when there is no Events object.
    /// </summary>
    private IEnumerable<string> Tiles => play.Find("Events")?.GetComponentsInChildren<LobbyCard>().Select(card => card.Entry.Name) ?? [];

    [Fact]
    public void Three_events_show_and_the_rest_waits_behind_one_more_tile()
    {
        // great leads by its priority of 5 though it has the most time left, then comes short with
        // 60 seconds. bank has neither priority nor end, but its kept place 3 secures it the third
        // tile, so long and other wait.
        Show(Entry("long", seconds: 900), Entry("short", seconds: 60), Entry("great", priority: 5, seconds: 990),
            Entry("other", seconds: 950), Entry("bank", kept: 3));
        Assert.Equal(["great", "short", "bank", "all_events"], Tiles);

        badges_["long"] = 2;
        badges_["great"] = 4;
        play.Advance(1);
        // Only long waits out of sight with a count, so the tile says 2; the 4 of great belongs to
        // its own tile and is not added to make 6.
        Assert.Equal("2", play.Find("all_events")!.GetComponentInChildren<ReddotNotif>()!.Label!.Text);
        // Nobody is online here.
        Tap("all_events");
        Assert.False(IsShown(POPUPS.EVENT_HUB_POPUP));
        play.Press(Key.Escape);
        EventHubController.ShowEventHub();
        play.Advance(1);
        var list = PopupPool.instance!.Object.GetComponentsInChildren<LobbyCard>().Select(card => card.Entry.Name);
        // The popup lists all five by priority and then by time left: 60, 900, 950, and bank
        // without an end last. The kept place has no say here.
        Assert.Equal(["great", "short", "long", "other", "bank"], list);
        play.Press(Key.Escape);
        play.Advance(1);

        over_.UnionWith(["short", "other"]);
        play.Advance(1);
        Assert.Equal(["great", "long", "bank"], Tiles);
        over_.UnionWith(["great", "long", "bank"]);
        play.Advance(1);
        Assert.Null(play.Find("Events"));
    }

    [Fact]
    public void Dots_have_the_room_that_numbers_leave()
    {
        // This quest reads badges_ by index, which throws for a missing name, so its count is set
        // before Show.
        badges_["quest"] = 3;
        new_.UnionWith(["one", "other"]);
        Show(new() { Name = "quest", Place = LobbyPlace.Event, Feature = DuzuFeature.QUEST_EVENT, Badge = () => badges_["quest"], OnCardClick = () => { } },
            Entry("one"), Entry("other"));
        // A count of 0 stands for a dot here, so "3 0" is one number and one dot.
        string Marks() => string.Join(' ', play.Find("Events")!.GetComponentsInChildren<ReddotNotif>().Select(mark => $"{mark.Count}"));
        play.Advance(1);
        // Until the server has told how much that is, there is none.
        Assert.Equal("3", Marks());
        LobbyNotificationController.Instance.Deserialize(JSONNode.Parse("""
            { "maxNotifAtOnce": 2, "maxNotifAtOnce_Green": 2, "priority_green": ["QUEST_EVENT"] }
            """));
        play.Advance(1);
        Assert.Equal("3 0", Marks());
        // What is collected makes room for the next.
        badges_["quest"] = 0;
        play.Advance(1);
        Assert.Equal("0 0", Marks());
    }

    /// <summary>The entries are called in the order that ships with the game.</summary>
    [Fact]
    public void Two_call_for_the_player_events_before_the_season_and_friends_last()
    {
        LobbyNotificationController.Instance.Deserialize(JSONNode.Parse(QuietDays.Shipped("extended"))["lobbyNotif"]);
        LobbyEntry Of(DuzuFeature feature, LobbyPlace place) => new()
        {
            Name = $"{feature}", Place = place, Feature = feature, Badge = () => badges_[$"{feature}"], OnCardClick = () => { },
        };
        LobbyEntry[] all = [Of(DuzuFeature.FRIENDS, LobbyPlace.Footer), Of(DuzuFeature.TOKKARA_PASS, LobbyPlace.Season), Of(DuzuFeature.GIFTS, LobbyPlace.Footer),
            Of(DuzuFeature.STORE, LobbyPlace.Footer), Of(DuzuFeature.QUEST_EVENT, LobbyPlace.Event)];
        // The counts must be there before Show, as these badges read by index. STORE is never set
        // back to 0, so it holds one of the two marks throughout while the other passes on.
        foreach (var entry in all) badges_[entry.Name] = 1;
        new_.Add("offer");
        Show([.. all, Entry("offer")]);
        // What is collected makes room for the next.
        foreach (var next in new[] { "QUEST_EVENT", "TOKKARA_PASS", "GIFTS", "FRIENDS", "offer" })
        {
            play.Advance(1);
            var marked = stage.Scenes.FindComponents<LobbyCard>().Where(card => card.Object.GetComponentInChildren<ReddotNotif>() is { Object.IsActive: true });
            Assert.Equal(new[] { next, "STORE" }.Order(), marked.Select(card => card.Entry.Name).Order());
            badges_[next] = 0;
        }
    }

    [Fact]
    public void All_events_has_its_dot_beside_those_that_there_is_room_for()
    {
        LobbyNotificationController.Instance.Deserialize(JSONNode.Parse("""{ "maxNotifAtOnce": 1 }"""));
        new_.UnionWith(["behind", "place"]);
        Show(Entry("event"), Entry("behind", LobbyPlace.Hub), Entry("place", LobbyPlace.Footer));
        play.Advance(1);
        var marked = stage.Scenes.FindComponents<LobbyCard>().Where(card => card.Object.GetComponentInChildren<ReddotNotif>() is { Object.IsActive: true });
        // One mark is allowed and place takes it; the dot that all_events shows on behalf of
        // behind comes on top of that.
        Assert.Equal(["all_events", "place"], marked.Select(card => card.Entry.Name).Order());
    }

    [Fact]
    public void An_entry_that_has_gone_is_asked_nothing_more()
    {
        var asked = 0;
        // Note counts its calls only once season is over, so asked stays 0 unless the lobby asks
        // an entry that has gone.
        Show(new LobbyEntry
        {
            Name = "season", Place = LobbyPlace.Season, IsThere = () => !over_.Contains("season"), Note = () => over_.Contains("season") ? $"{++asked}" : "runs",
            OnCardClick = () => { },
        });
        Assert.Contains("runs", play.Texts);
        over_.Add("season");
        // Its place may be shown anew before the lobby has noticed.
        var place = play.Find("season")!.Parent!;
        place.SetActive(false);
        place.SetActive(true);
        play.Advance(2);
        Assert.Equal((null, 0), (play.Find("season"), asked));
    }

    [Fact]
    public void Until_the_player_is_signed_in_the_lobby_stands_as_at_the_last_visit()
    {
        void SignIn(bool isIn) => (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (isIn, isIn);
        SignIn(true);
        SetExperiment(ExperimentNames.DUZU_LOBBY_POINTER_FTUE, 5);
        LobbyEntries.All = [Entry("quest"), Entry("album"), Entry("kites"), Entry("inbox", LobbyPlace.Top)];
        EnterLobby();
        play.Advance(7);
        string[] before = [.. Tiles];
        Assert.Equal(3, before.Length);

        // Only the server knows what runs. The game is another version now, without kites.
        LobbyEntries.All = [.. LobbyEntries.All.Where(entry => entry.Name != "kites")];
        over_.UnionWith(["quest", "inbox"]);
        SignIn(false);
        SetExperiment(ExperimentNames.DUZU_LOBBY_POINTER_FTUE, 0);
        EnterLobby();
        play.Advance(7);
        // quest is over and still stands, as the lobby shows what it remembers until the sign-in;
        // kites is missing because no entry of that name exists any more.
        Assert.Equal(before.Where(name => name != "kites"), Tiles);
        Assert.NotNull(play.Find("inbox"));
        Assert.NotNull(play.Find("OnlineTxtNew"));
        SignIn(true);
        play.Advance(7);
        Assert.Equal(["album"], Tiles);
        Assert.Null(play.Find("inbox"));
    }

    [Fact]
    public void Tiles_stay_where_they_are_from_visit_to_visit_and_a_new_one_takes_the_last_place()
    {
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        void Visit(string tiles, params LobbyEntry[] entries)
        {
            LobbyEntries.All = entries;
            EnterLobby();
            play.Advance(7);
            Assert.Equal(tiles, string.Join(' ', Tiles));
        }
        // Time decides at first: 60 before 90. At the next visit album has 30 and quest 990, yet
        // neither moves, and offers goes last despite its kept place 2.
        Visit("quest album", Entry("album", seconds: 90), Entry("quest", seconds: 60));
        // Quests have begun anew, offers are back, and something greater has begun.
        Visit("quest album offers", Entry("album", seconds: 30), Entry("quest", seconds: 990), Entry("offers", kept: 2));
        // Four entries for three places: album, with no priority and no kept place, gives way to
        // cup, and offers moves up to second.
        Visit("quest offers cup all_events", Entry("album", seconds: 30), Entry("quest", priority: 1, seconds: 990), Entry("offers", kept: 2),
            Entry("cup", priority: 5));
        // Its data comes late.
        over_.Add("offers");
        play.Advance(1);
        // While offers is away album fills the gap and all_events is not needed; its return
        // restores the former order, so a short absence costs no place.
        Assert.Equal("quest album cup", string.Join(' ', Tiles));
        over_.Clear();
        play.Advance(1);
        Assert.Equal("quest offers cup all_events", string.Join(' ', Tiles));
    }

    [Theory]
    [InlineData(1, 5, "quest album bank race_event puzzle")]
    [InlineData(1, 6, "quest album bank race_event puzzle cup")]
    [InlineData(1, 7, "quest album bank race_event puzzle all_events")]
    [InlineData(2, 5, "quest album bank all_events")]
    [InlineData(3, 5, "bank all_events")]
    public void By_the_servers_word_events_have_tiles_of_their_own_or_wait_behind_one(int variant, int count, string tiles)
    {
        // Variant 1 has room for six tiles, and a seventh entry turns the sixth into all_events.
        // Variant 2 shows three before all_events, and variant 3 only bank, the one with a kept
        // place.
        SetExperiment(ExperimentNames.DUZU_EVENT_HUB, variant);
        LobbyEntry[] all = [Entry("bank", kept: 3), Entry("quest"), Entry("album"), Entry("race_event"), Entry("puzzle"), Entry("cup"),
            LobbyEntries.Locked("league", "Art/lantern", "ALL_EVENTS_TOKEN", () => 5, () => true)];
        // Takes the first count entries, so league, the locked one, comes in only with 7. It then
        // waits behind all_events, and its level is read in the popup.
        Show(all[..count]);
        Assert.Equal(tiles, string.Join(' ', Tiles));
        EventHubController.ShowEventHub();
        play.Advance(1);
        // A lock says once which level opens it.
        Assert.Equal(count == 7 ? 1 : 0, play.Texts.Count(text => text == "Level 5"));
    }

    [Theory]
    [InlineData("daily_bonus referral", "DailyBonus")]
    [InlineData("cash_on_ads daily_bonus lucky_spinner dice_jackpot", "DailyBonus LuckySpinner Jackpot")]
    [InlineData("cash_on_ads daily_bonus lucky_spinner dice_jackpot clip_ladder", "DailyBonus LuckySpinner Jackpot")]
    [InlineData("cash_on_ads daily_bonus piggy_bank", "Piggy DailyBonus")]
    public void What_waits_among_the_gifts_passes_by_on_their_button_a_full_piggy_bank_first(string waiting, string shown)
    {
        new_.Add("piggy_bank");
        Show([LobbyEntries.Find("reward_hub"), .. waiting.Split(' ').Select(name => Entry(name, LobbyPlace.RewardHub))]);
        // An entry without a picture is left out: referral, cash_on_ads and clip_ladder give none.
        // Piggy comes first although piggy_bank waits last, as new_ has it marked.
        Assert.Equal(shown, string.Join(' ', RewardHubButton.GetCarouselItems().Select(picture => picture.Feature)));
        var passing = play.Find("reward_hub")!.GetComponentsInChildren<ImageRewardsHubCarouselItem>().ToArray();
        // A single picture has nothing to take turns with, so it makes no carousel items and the
        // test ends there; two or three make one item each.
        Assert.Equal(shown.Contains(' ') ? shown.Split(' ').Length : 0, passing.Length);
        if (passing.Length == 0) return;
        Assert.Equal(shown.StartsWith("Piggy", StringComparison.Ordinal) ? 5 : 0, passing[0].FocusDuration);
        var before = passing.Select(picture => picture.Frame.AnchoredPosition.X).ToArray();
        play.Advance(2.5);
        Assert.NotEqual(before, passing.Select(picture => picture.Frame.AnchoredPosition.X));
    }

    [Fact]
    public void Something_new_behind_all_events_shows_there_as_a_dot_until_there_is_something_to_count()
    {
        new_.Add("new");
        Show(Entry("counted", LobbyPlace.Hub), Entry("new", LobbyPlace.Hub));
        var badge = play.Find("all_events")!.GetComponentInChildren<ReddotNotif>()!;
        Assert.Equal((true, ""), (badge.Object.IsActive, badge.Label!.Text));
        badges_["counted"] = 2;
        play.Advance(1);
        Assert.Equal((true, "2"), (badge.Object.IsActive, badge.Label.Text));
        badges_.Clear();
        new_.Clear();
        play.Advance(1);
        Assert.False(badge.Object.IsActive);
    }

    [Fact]
    public void Collect_stands_only_where_there_is_something_to_collect()
    {
        // In the lobby another feature calls for the player first; here all is said.
        LobbyNotificationController.Instance.Deserialize(JSONNode.Parse("""{ "priority_green": ["QUEST_EVENT"] }"""));
        Show(new() { Name = "ready", Place = LobbyPlace.Hub, Feature = DuzuFeature.QUEST_EVENT, Badge = () => 3, OnCardClick = () => { } },
            Entry("new", LobbyPlace.Hub), Entry("running", LobbyPlace.Hub));
        new_.Add("new");
        play.Advance(1);
        Assert.Equal("3", play.Find("all_events")!.GetComponentInChildren<ReddotNotif>()!.Label!.Text);
        EventHubController.ShowEventHub();
        play.Advance(1);
        Assert.Equal("ready 3,new ,running -", string.Join(',', PopupPool.instance!.Object.GetComponentsInChildren<EventHubCard>().Select(card =>
        {
            // Runs while string.Join reads the cards, so each of the three is checked. In the
            // joined text a number is a count, a bare name has a dot, and a dash means no badge.
            Assert.Equal(card.Entry.Name == "ready", card.Object.FindDeep("claimState")!.ActiveSelf);
            var badge = card.Object.FindDeep("Badge")!;
            return $"{card.Entry.Name} {(badge.ActiveSelf ? badge.GetComponent<ReddotNotif>()!.Label!.Text : "-")}";
        })));
    }

    [Fact]
    public void Clips_are_no_presents()
    {
        Show(LobbyEntries.Find("reward_hub"), Entry("bonus", LobbyPlace.RewardHub),
            new() { Name = "clips", Place = LobbyPlace.RewardHub, Badge = () => 1, OnCardClick = () => { } });
        badges_["bonus"] = 2;
        play.Advance(1);
        // The 3 is a sum: 2 from bonus and 1 from clips.
        Assert.Equal("3", play.Find("reward_hub")!.GetComponentInChildren<ReddotNotif>()!.Label!.Text);
    }

    [Fact]
    public void An_offer_keeps_its_tile_whatever_else_is_offered_meanwhile()
    {
        // Single throws unless the sale button holds exactly one card, so this also checks that
        // the offers share one tile.
        string Offer() =>
            play.Find("Events")!.GetComponentInChildren<LobbySaleButton>()!.Object.GetComponentsInChildren<LobbyCard>().Single().Entry.Name;
        LobbyEntry[] offers = [LobbyEntries.Find("offers"), Entry("one", LobbyPlace.Offer, seconds: 500), Entry("other", LobbyPlace.Offer, seconds: 600)];
        Show(offers);
        var first = Offer();
        // The newcomers end in 50 and 40, long before one and other, and still do not take the
        // tile; another offer comes only when the shown one is over.
        Show([.. offers, Entry("event"), Entry("sooner", LobbyPlace.Offer, seconds: 50), Entry("sooner still", LobbyPlace.Offer, seconds: 40)]);
        Assert.Equal(first, Offer());
        over_.Add(first);
        play.Advance(1);
        Assert.NotEqual(first, Offer());
    }

    [Fact]
    public void Offers_that_end_together_stay_where_they_are_until_one_comes_or_goes()
    {
        // Whichever is asked first has a second more.
        var isOneFirst = true;
        LobbyEntry Offer(string name, Func<long> left) => new() { Name = name, Place = LobbyPlace.Offer, SecondsLeft = left, OnCardClick = () => { } };
        // Swapping isOneFirst turns 60 and 61 round without replacing the entries, as the
        // delegates read it at each call.
        LobbyEntry[] offers = [Offer("one", () => isOneFirst ? 60 : 61), Offer("other", () => isOneFirst ? 61 : 60)];
        Show(offers);
        EventHubController.ShowEventHub();
        play.Advance(1);
        string Cards() => string.Join(' ', play.Find("Offers")!.GetComponentsInChildren<LobbyCard>().Select(card => card.Entry.Name));
        Assert.Equal("one other", Cards());
        isOneFirst = false;
        play.Advance(1);
        Assert.Equal("one other", Cards());
        Show([.. offers, Entry("new", LobbyPlace.Offer, seconds: 90)]);
        // The set of offers has changed, so the order is worked out afresh by time: other 60, one
        // 61, new 90.
        Assert.Equal("other one new", Cards());
    }

    [Fact]
    public void A_feature_that_fails_takes_no_other_with_it()
    {
        Show(new() { Name = "broken", Place = LobbyPlace.Event, IsThere = () => throw new InvalidOperationException("broken"), OnCardClick = () => { } },
            Entry("sound"));
        Assert.Equal(["sound"], Tiles);
    }

    [Theory]
    [InlineData(720, 1280)]
    [InlineData(1280, 800)]
    [InlineData(1920, 1080)]
    [InlineData(1000, 1000)]
    public void Nothing_lies_over_anything_else_however_much_there_is(int width, int height)
    {
        stage.Fit(new(width, height));
        var places = Enum.GetValues<LobbyPlace>();
        foreach (var language in new[] { Languages.ENGLISH, Languages.ARABIC })
            foreach (var count in new[] { 0, 1, 2, 5, 40 })
            {
                LanguageManager.Instance.ChangeLanguage(language);
                // Entries are dealt out to the places in turn, so 1 fills only the first place and
                // 40 go round again.
                Show([.. Enumerable.Range(0, count).Select(i => Entry($"entry{i}", places[i % places.Length]))]);
                var parts = new[]
                {
                    "LobbyHudComponent", "Welcome", "OnlineButton", "PrivateButton", "ComputerButton", "LocalButton", "Season", "Events",
                    "Row", "Places",
                }.Select(name => play.Find(name)).OfType<SceneObject>().Select(part => (part.Name, Box: part.Frame.WorldBounds)).ToArray();
                foreach (var (name, box) in parts)
                {
                    Assert.True(box.Y >= -stage.ScreenSize.Y / 2 - 1 && box.Right <= stage.ScreenSize.X / 2 + stage.SideWidth + 1,
                        $"{name} of {count} stands outside");
                    // Two boxes lie over each other only if they overlap on both axes; up to one
                    // unit is allowed, so that parts may touch.
                    foreach (var (other, otherBox) in parts)
                        Assert.False(name != other && box.X < otherBox.Right - 1 && otherBox.X < box.Right - 1 && box.Y < otherBox.Top - 1
                            && otherBox.Y < box.Top - 1, $"{name} lies over {other} with {count} in {language}");
                }
            }
    }

    [Fact]
    public void A_place_of_the_bar_that_opens_only_after_the_login_can_be_pressed_again()
    {
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        // The signed-in visit is there to be remembered: at the second one gifts is over, but its
        // button still stands while the login is incomplete.
        LobbyEntries.All = [Entry("gifts", LobbyPlace.Footer)];
        EnterLobby();
        play.Advance(7);
        over_.Add("gifts");
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (false, false);
        EnterLobby();
        SessionController.Instance.OnlineLoginInProgress = true;
        // During the login the tap opens nothing, and it must not use the button up: the same tap
        // afterwards brings the offline message.
        Tap("gifts");
        Assert.False(PopupController.Instance.IsAnyPopupActive());
        SessionController.Instance.OnlineLoginInProgress = false;
        Tap("gifts");
        Assert.Contains("You're offline", play.Texts);
    }
}
