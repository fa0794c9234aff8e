/*
 * Plays the puzzle event through the client's popups against a backend, then compares what the
 * client shows with what the server has stored. A test starts with Begin, which publishes a small
 * puzzle with a number of free tokens and connects. TakeAway then uncovers pieces, CollectUntil
 * presses reward popups away, and Revealed, Purse and the token count tell the outcome. Tests that
 * restart the backend connect again before they compare, so that the sums come from what was kept.
 */
namespace Duzu.Tests;

public sealed class PuzzleTests : OnlineLobby
{
    private static PuzzleController Event => PuzzleController.Instance;

    /// <summary>
    /// Read from the server's store, not from the client, so a payment that only the client
    /// believes in doesn't count. A player who isn't found gives (0, 0).
    /// </summary>
    private (long Coins, long Cash) Purse => Service<PlayerStore>().Find(Player.Pid) is { } player ? (player.Coins, player.Cash) : default;

    /// <summary>Two pictures of two pieces each, which cost five tokens together.</summary>
    private void Begin(int tokens, string reward = """{ "cash": 7 }""")
    {
        // Lake is one row of two pieces at 1 token each, moon two rows of one piece at 1 and 2
        // tokens, so 2 + 3 = 5 tokens uncover everything. The pictures pay 10 + 100 coins, and the
        // whole puzzle pays the reward passed in.
        SetContent("wayfarers", $$"""
            { "bundle": "puzzle-wayfarers", "version": 1, "pages": [{ "id": "lake", "costs": [[1, 1]], "reward": { "coins": 10 } },
              { "id": "moon", "costs": [[1], [2]], "reward": { "coins": 100 } }], "reward": {{reward}} }
            """);
        SetContent("puzzles", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 7)}}, "games": 0, "freeTokens": {{tokens}}, "tokens": { "win": 2, "home": 1 }, "reminders": [], "order": ["wayfarers"] }
            """);
        Connect();
        Assert.Equal(2, Event.GetTotalChildFeature());
    }

    /// <summary>Uncovers a piece. After the last one of a picture, the picture's reward waits for the player.</summary>
    private void TakeAway(string page, int piece)
    {
        // The request need not be over when this returns: the popup with the picture's reward ends
        // the wait as well. Pieces are named by page and number, such as lake-2.
        var asked = Event.PieceRevealAction(page, $"{page}-{piece}");
        Await(() => asked.IsCompleted || IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    private static IEnumerable<string> Revealed =>
        from page in Event.ChildFeatures.Values from piece in page.CreatePieceStates(Event.GetCurrentPlayerData().GetPage(page.Id))
        where piece.Value.isRevealed select piece.Key;

    /// <summary>Collects whatever there is to collect, until something is reached.</summary>
    private void CollectUntil(Func<bool> isReached, [CallerArgumentExpression(nameof(isReached))] string what = "") => Await(() =>
    {
        // Pressed again in each round of the wait, since another reward may follow the first;
        // while there is no popup or button, the round only checks the condition.
        PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.FindDeep("CollectButton")?.GetComponent<Button>()!.Click();
        return isReached();
    }, what);

    [Fact]
    public void A_newcomer_is_shown_how_it_goes_and_each_picture_pays_once_although_answers_are_lost()
    {
        Begin(tokens: 5);
        var before = Purse;
        PopupSurfacingHelper.OnPromoUIActionTrigger("/puzzle");
        Await(() => IsShown(POPUPS.PUZZLE_INFO_POPUP));
        Assert.Equal("0", play.Text("TokenCount"));
        PopupController.Instance.HidePopup(POPUPS.PUZZLE_INFO_POPUP);
        Await(() => play.Find("tokenCollectButton") != null);
        play.Advance(.1);
        Tap("tokenCollectButton");
        Await(() => play.Texts.Contains("Tap a piece to take it away"));
        Assert.Equal("5", play.Text("TokenCount"));
        Lose("/user/vantor/");
        // Until a piece is gone the loop taps lake-2; after that it taps the corner to get through
        // the steps of the closing lesson, and it ends when the popup takes input again. A tap
        // that comes too early is simply made again.
        Await(() =>
        {
            if (!Revealed.Any()) play.Tap(play.Find("lake-2")!.Frame.Position);
            else if (play.Find("closureSequence")?.GetComponentInChildren<FtueSequenceItem>() != null) play.Tap(default(System.Numerics.Vector2));
            return PuzzleViewManager.GetActivePuzzlePopup()!.IsInteractable;
        });
        Assert.Equal(("lake-2", 4, Vantor.FtueStatus.Completed), (Revealed.Single(), Event.GetUserToken(), Event.PuzzleCacheHelper.GetFtueStatus()));

        float PlaceOfRewards() => play.Find("RewardText")!.Frame.WorldBounds.X;
        var place = PlaceOfRewards();
        TakeAway("lake", 1);
        Lose("/user/vantor/");
        CollectUntil(() => !Event.HasPendingPageRewards());
        Await(() => PuzzleViewManager.GetActivePuzzlePopup()!.IsInteractable);
        stage.Advance(1);
        Assert.Equal(place, PlaceOfRewards());
        TakeAway("moon", 1);
        TakeAway("moon", 2);
        CollectUntil(() => Event.HasPendingFinalReward() && !Event.HasPendingPageRewards());
        Await(() =>
        {
            play.Find("collectButton")?.GetComponent<Button>()!.Click();
            return !Event.HasPendingRewards();
        });
        // After the restart only stored values count: 10 + 100 coins, 7 cash and 5 - 5 tokens.
        RestartBackend();
        Connect();
        Assert.Equal((before.Coins + 110, before.Cash + 7, 0), (Purse.Coins, Purse.Cash, Event.GetUserToken()));
    }

    [Fact]
    public void A_newcomer_can_learn_it_by_keys()
    {
        Begin(tokens: 5);
        Event.Open();
        Await(() => IsShown(POPUPS.PUZZLE_INFO_POPUP));
        play.Press(Key.Escape);
        Await(() => play.Find("tokenCollectButton") != null);
        play.Advance(.5);
        play.Press(Key.Tab);
        play.Press(Key.Enter);
        Await(() => play.Texts.Contains("Tap a piece to take it away"));
        play.Advance(.5);
        play.Press(Key.Enter);
        Await(() => Revealed.Any());
        Assert.Equal("lake-2", Revealed.Single());
    }

    [Fact]
    public void Who_goes_back_at_once_is_taught_another_time_and_who_comes_back_to_a_whole_picture_is_paid_once()
    {
        Begin(tokens: 5);
        void Open()
        {
            Event.Open();
            Await(() => IsShown(POPUPS.PUZZLE_POPUP));
        }
        Open();
        PopupController.Instance.TryClosingActivePopup();
        var since = Clock.RealTime;
        Await(() => Clock.RealTime > since + .5);
        Assert.False(IsShown(POPUPS.PUZZLE_INFO_POPUP));

        Event.PuzzleCacheHelper.SaveFtueStatus(Vantor.FtueStatus.Completed);
        Open();
        TakeAway("lake", 1);
        // TakeAway would go on until the request ends or the reward popup shows. Here the puzzle
        // has to close as soon as the reward is pending, so that the reward is met on the way back
        // in.
        Engine.Log.Watch(Event.PieceRevealAction("lake", "lake-2"));
        Await(Event.HasPendingPageRewards);
        PopupController.Instance.TryClosingActivePopup();
        Open();
        stage.Advance(6);
        Assert.Single(play.All<Button>("CollectButton"));
    }

    /// <summary>The bubble with the great prize lies above all else, and its things lead back to the puzzle.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_great_prize_is_shown_unless_a_lesson_begins(bool isTaught)
    {
        Begin(tokens: 5);
        if (isTaught) Event.PuzzleCacheHelper.SaveFtueStatus(Vantor.FtueStatus.Completed);
        Event.Open();
        Await(() => IsShown(POPUPS.PUZZLE_POPUP));
        stage.Advance(.1);
        Assert.Equal((isTaught, isTaught), (PuzzleViewManager.GetActivePuzzlePopup()!.IsInteractable, play.Find("rewardLayer") != null));
    }

    [Fact]
    public void The_invitation_counts_the_money_of_all_pictures()
    {
        Begin(tokens: 1, """{ "coins": 1000 }""");
        // 1000 for the whole puzzle, 10 for lake and 100 for moon, in a single entry.
        Assert.Equal(1110, Event.ViewManager.BuildPromoParams().finalRewardsData.Single().point);
    }

    [Fact]
    public void Of_many_pictures_the_one_in_play_comes_into_view()
    {
        Begin(tokens: 0);
        Event.Open();
        Await(() => IsShown(POPUPS.PUZZLE_POPUP));
        stage.Advance(2);
        Tap("AllPuzzleButton");
        // An answer would fill it again.
        Await(AllIsAnswered);
        Delay("/");
        var (all, tapped) = (PuzzleViewManager.GetActivePuzzlePopup()!.Object.GetComponentInChildren<AllPuzzleContainer>()!, 0);
        // Pictures 1 to 17 are completed, 18 is in play, 19 and 20 are locked. The tap on index
        // 17, which is card 18, reaches its callback only if BringToFocus has brought the card
        // into view.
        all.Init([.. Enumerable.Range(1, 20)
            .Select(i => new PuzzleModel($"{i}", "", i < 18 ? PuzzleState.Completed : i == 18 ? PuzzleState.InProgress : PuzzleState.Locked))],
            (_, number) => tapped = number);
        all.BringToFocus();
        stage.Advance(1);
        play.Tap(all.Object.GetComponentsInChildren<PuzzleCard>().ElementAt(17).Object);
        stage.Advance(.1);
        Assert.Equal(18, tapped);
    }

    [Fact]
    public void Only_what_is_next_and_affordable_goes()
    {
        Begin(tokens: 1);
        // Moon is refused while lake is unfinished, lake-1 takes the only token, its repetition
        // changes nothing, and lake-2 can't be paid.
        TakeAway("moon", 1);
        TakeAway("lake", 1);
        TakeAway("lake", 1);
        TakeAway("lake", 2);
        Assert.Equal((0, "lake-1"), (Event.GetUserToken(), Revealed.Single()));
    }

    [Theory]
    [InlineData(GameType.TYPE_1v1, true, 4, 6)]
    [InlineData(GameType.TYPE_4p, false, 2, 2)]
    [InlineData(GameType.TYPE_PRIVATE, true, 4, 6)]
    public void Games_bring_tokens_also_among_friends(GameType type, bool won, int homes, int tokens)
    {
        Begin(tokens: 0);
        // A win brings 2 tokens and each home 1: 2 + 4 = 6 for a win with four, 0 + 2 = 2 for a
        // loss with two.
        PlayGames(1, new(Player.Pid, RuleType.CLASSIC, type, 0, 0, won, 0) { Homes = homes });
        Connect();
        Assert.Equal(tokens, Event.GetUserToken());
    }

    [Fact]
    public void What_was_not_collected_waits_beyond_the_end()
    {
        Begin(tokens: 2);
        TakeAway("lake", 1);
        TakeAway("lake", 2);
        var before = Purse;
        // The round began 30 hours ago, and 96 more make 126: past its 96 hours, but before the
        // next one at 168.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(4);
        Connect();
        Assert.Equal((false, "wayfarers_1"), (PuzzleController.Instance.IsFeatureActive, PuzzleController.Instance.Uncollected.Single()));
        CollectUntil(() => !PuzzleController.Instance.Uncollected.Any());
        RestartBackend();
        Connect();
        Assert.Equal((before.Coins + 10, 0), (Purse.Coins, PuzzleController.Instance.Uncollected.Count()));
    }
}
