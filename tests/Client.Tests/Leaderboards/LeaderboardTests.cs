/*
 * Plays through seasons of the country and friends leaderboards with client and back end both
 * running. Begin sets up a season and syncs; Sync with joins puts the player on both boards; Win
 * and PlayGames bring points. Tests then await what the client shows or ask the back end's
 * SeasonBoards directly. ServerTime.Ahead moves the server's time; where the client has to live
 * through that time too, it is paired with stage.Step or done by WaitUntil.
 */
using System.Globalization;
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class LeaderboardTests : OnlineLobby
{
    private static LeaderboardController Boards => LeaderboardController.Instance;

    /// <summary>Games that are won count on both boards; computer players have hardly any time.</summary>
    private void Begin(int players = 5)
    {
        // Beginning an hour ago leaves 159 of the 160 hours in which the season counts. A test
        // that goes 162 hours ahead stands at hour 163, in the pause before the next season; one
        // that goes 7 days ahead stands at hour 169, in the next season, where the country board
        // counts chests instead of games.
        var begins = Calendar.Now.AddHours(-1).ToString("O", CultureInfo.InvariantCulture);
        // First place on the country board earns 700 coins and 9 cash, places 2 and 3 earn 1 cash
        // and no coins. The friends' board has no prizes, so collecting its result must not change
        // what the player owns.
        SetContent("leaderboards", $$"""
            { "country": { "begins": "{{begins}}", "days": 7, "hours": 160, "level": 1, "counts": ["MATCHESWON", "CHESTOPENS"],
              "prizes": [{ "upTo": 1, "cash": 9, "coins": 700 }, { "upTo": 3, "cash": 1, "coins": 0 }] },
              "friends": { "begins": "{{begins}}", "days": 7, "hours": 160, "level": 1, "counts": ["MATCHESWON"], "prizes": [] },
              "players": {{players}}, "gamesADay": 0.001, "computerNames": ["Clover", "Pepper", "Mochi", "Maple", "Crumb"] }
            """);
        Sync();
    }

    /// <summary>
    /// Joining goes through the unlocking of leagues and is done when both boards are running. A
    /// plain sync leaves the player off the boards, so it waits for the answers and not for a
    /// state.
    /// </summary>
    private void Sync(bool joins = false)
    {
        if (joins) Boards.SetLeagueUnlockForFirstTime();
        else Log.Watch(Boards.SyncLeaderboard());
        Await(AllIsAnswered);
        if (joins) Await(() => (Boards.GetCountryLbState(), Boards.GetFriendLbState()) == (LbState.RUNNING, LbState.RUNNING));
    }

    /// <summary>The player's coins and cash in the back end's store.</summary>
    private (long Coins, long Cash) Owned => Service<PlayerStore>().Find(Player.Pid) is { } player ? (player.Coins, player.Cash) : default;

    private static GameResult Won(string pid) => new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0);

    /// <summary>
    /// Takes a stake and settles it as won, in the back end alone. No table is played, so this
    /// works for friends and rivals who have no client, and one call is worth one point on a board
    /// that counts games.
    /// </summary>
    private void Win(string pid)
    {
        Service<Bets>().Take(pid, [pid], 100);
        Service<Bets>().Settle(pid, [Won(pid)]);
    }

    /// <summary>
    /// The friend has to join the season too: friendship alone gives them no place on the board.
    /// They start there with no points.
    /// </summary>
    private Player Befriend()
    {
        var friend = Service<PlayerStore>().Create("DE", 0).Player;
        Service<Database>().Change(() => Service<Friendships>().Befriend(Player.Pid, friend.Pid));
        Service<Database>().Change(() => Service<Duzu.Backend.Leaderboards.SeasonBoards>().Join(friend));
        return friend;
    }

    /// <summary>
    /// Counts the answers to syncLbData, so that a test can tell whether the client has asked
    /// again. Deliver may run on another thread than the test, hence the interlocked step; the
    /// answer itself goes on unchanged.
    /// </summary>
    private int questions_;

    protected override string? Deliver(string path, string answer)
    {
        if (path.EndsWith("/user/syncLbData", StringComparison.Ordinal)) Interlocked.Increment(ref questions_);
        return answer;
    }

    [Fact]
    public void Whoever_has_not_played_yet_asks_again_when_the_season_ends()
    {
        Begin();
        // The question that Begin asked is already answered and counted here, so any increase
        // comes from the client itself.
        var before = questions_;
        stage.Advance(100);
        Await(AllIsAnswered);
        Assert.Equal(before, questions_);
        var left = TimeSpan.FromHours(159);
        // The server's time and the client's have to move by the same span, or the two would
        // disagree about the end of the season.
        ServerTime.Ahead += left;
        stage.Step(left.TotalSeconds);
        Await(() => questions_ > before);
    }

    /// <summary>
    /// The game won before joining must leave no trace: after JoinTable has brought the player onto
    /// the boards, the points are 0 and not 1.
    /// </summary>
    [Fact]
    public void An_online_game_brings_the_player_onto_both_boards_and_only_then_anything_counts()
    {
        Begin();
        PlayGames(1, Won(Player.Pid));
        UserController.Instance.User!.SetCountry("IN");
        LobbyEntries.Find("leaderboard").Press();
        stage.Advance(1);
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "Play one game to join", "India" });
        // Leagues open later.
        Assert.DoesNotContain("League", play.Texts);
        PopupController.Instance.TryClosingActivePopup();
        JoinTable();
        Await(() => (Boards.GetCountryLbState(), Boards.GetFriendLbState()) == (LbState.RUNNING, LbState.RUNNING));
        Assert.Equal(0, Boards.GetMyPlayerInfo(LeaderboardType.COUNTRY)!.Points);
    }

    /// <summary>
    /// Thirty presses of Tab may go round the popup more than once, so the places reached are kept
    /// in a set. With a joined player all three places on the podium are taken; without one none
    /// may get the focus.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Keys_come_to_places_on_the_podium_where_somebody_stands(bool hasJoined)
    {
        Begin();
        if (hasJoined) Sync(joins: true);
        PopupController.Instance.ShowPopup(Boards.GetLeaguesPopup(LeaderboardType.COUNTRY));
        stage.Advance(1);
        HashSet<SceneObject> reached = [];
        for (var i = 0; i < 30; i++)
        {
            play.Press(Key.Tab);
            if (stage.Pointers.Focus is Control { Object: { Name: "Winners" } place }) reached.Add(place);
        }
        play.KeepPicture($"podium-{hasJoined}");
        Assert.Equal(hasJoined ? 3 : 0, reached.Count);
    }

    [Fact]
    public void An_open_board_goes_on_with_the_next_season()
    {
        Begin();
        Sync(joins: true);
        PopupController.Instance.ShowPopup(Boards.GetLeaguesPopup(LeaderboardType.COUNTRY));
        stage.Advance(1);
        Assert.Contains("Games won", play.Texts);
        // Seven days lead into the second entry of "counts", CHESTOPENS, and the popup stays open
        // meanwhile. Having joined the old season does not carry over, so the invitation to play
        // is back.
        var left = TimeSpan.FromDays(7);
        ServerTime.Ahead += left;
        stage.Step(left.TotalSeconds);
        Await(() => play.Texts.Contains("Chests opened"));
        Assert.Contains("Play one game to join", play.Texts);
    }

    [Theory, InlineData(LeaderboardType.COUNTRY), InlineData(LeaderboardType.FRIEND)]
    public void The_own_line_has_the_players_new_picture(string board)
    {
        Begin();
        Sync(joins: true);
        PopupController.Instance.ShowPopup(Boards.GetLeaguesPopup(board));
        stage.Advance(1);
        string[] Faces() => [.. play.All<Portrait>("Picture").Concat(play.All<Portrait>("ProfilePic"))
            .Select(face => face.Object.GetComponentInChildren<Engine.Picture>()!.Art)];
        // The new number lies between 8 and 14 and differs from the old one, for example 3 gives
        // 11, 8 gives 9 and 14 gives 8. With an equal number no face would change and the test
        // would prove nothing.
        var (before, picture) = (Faces(), Player.SnAvatarId % 7 + 8);
        UserController.Instance.ChangePlayerProfile(Player.Name, picture, Player.Country);
        stage.Advance(1);
        // Faces are compared place by place with those from before. Exactly one may differ, and it
        // must have the player's new picture, so a change in somebody else's line fails too.
        Assert.Equal([Portrait.ArtOf(Player.Pid, picture)], Faces().Zip(before).Where(face => face.First != face.Second).Select(face => face.First));
    }

    [Fact]
    public void Friends_pass_each_other_before_the_players_eyes()
    {
        Begin();
        var friend = Befriend();
        Sync(joins: true);
        Win(friend.Pid);
        // The client has to see the friend in front first; otherwise there would be no place to
        // take from them. Two wins then beat the friend's one.
        Await(() => Boards.FriendLeaderboard!.GetList().FirstOrDefault() is { Points: 1 } first && first.Pid == friend.Pid);
        PlayGames(2, Won(Player.Pid));
        AwaitTurn(POPUPS.LEADERBOARD_RANK_CHANGE);
        stage.Advance(1);
        Assert.Contains("You passed a friend!", play.Texts);
        Assert.Contains(friend.Name, play.Texts);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Of_several_friends_who_were_passed_while_something_else_was_open_the_lobby_tells_once_and_not_when_one_is_back_in_front(bool isBack)
    {
        Begin();
        var friends = new[] { Befriend(), Befriend() };
        Sync(joins: true);
        // Waits for the player's own rank, whoever has won, so that the client has seen one change
        // of order before the next begins.
        void WinUntil(int place, string pid, int games)
        {
            for (var i = 0; i < games; i++) Win(pid);
            Await(() => Boards.FriendLeaderboard!.GetMyInfo()!.Rank == place);
        }
        Win(friends[0].Pid);
        // With 0 points the player stands behind friends with 1 and 3. Two wins pass the first
        // friend, two more pass the second with 4 to 3. If one is to be back, nine more wins give
        // the first friend 10 points and the player falls to place 2.
        WinUntil(3, friends[1].Pid, 3);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        WinUntil(2, Player.Pid, 2);
        WinUntil(1, Player.Pid, 2);
        if (isBack) WinUntil(2, friends[0].Pid, 9);
        PopupController.Instance.HideAllActivePopups();
        if (!isBack)
        {
            AwaitTurn(POPUPS.LEADERBOARD_RANK_CHANGE);
            PopupController.Instance.HidePopup(POPUPS.LEADERBOARD_RANK_CHANGE);
        }
        // Several visits show that nothing was left in a queue. When a friend is back in front, no
        // popup is awaited before this, so even the first visit must stay quiet.
        for (var visit = 0; visit < 5; visit++)
        {
            VisitLobby();
            stage.Advance(5);
            Assert.False(IsShown(POPUPS.LEADERBOARD_RANK_CHANGE));
        }
    }

    [Fact]
    public void Friends_who_are_level_end_in_the_order_in_which_they_stood()
    {
        Begin();
        var friend = Befriend();
        Sync(joins: true);
        // Both win one game, in the order of their ids, and so end level. The ranks that the
        // client showed during the season must then be the ones that the back end gives in the
        // result.
        string[] pids = [.. new[] { Player.Pid, friend.Pid }.Order(StringComparer.Ordinal)];
        foreach (var pid in pids) Win(pid);
        Await(() => Boards.FriendLeaderboard!.GetList().All(row => row.Points == 1));
        var board = Boards.FriendLeaderboard!.GetList().ToDictionary(row => row.Pid, row => (long)row.Rank);
        ServerTime.Ahead = TimeSpan.FromDays(7);
        foreach (var pid in pids)
            Assert.Equal(board[pid], Service<Database>().Change(() => Service<Duzu.Backend.Leaderboards.SeasonBoards>()
                .BoardsOf<LeaderboardNews>(Service<PlayerStore>().Find(pid)!)).lbResult!.Values.Single(one => one.lbType == LeaderboardType.FRIEND).pastRank);
    }

    [Fact]
    public void The_lobby_tells_of_each_change_of_place()
    {
        Begin();
        var rival = Service<PlayerStore>().Create(Player.Country, 0).Player;
        Service<Database>().Change(() => Service<Duzu.Backend.Leaderboards.SeasonBoards>().Join(rival));
        Sync(joins: true);
        var news = LobbyEntries.Find("leaderboard").News!;
        // Lets somebody win, waits for unseen news with the expected token and then marks it as
        // seen. The news must be gone after that, or the next call could take old news for new.
        void Tell(string winner, int games, string told)
        {
            for (var i = 0; i < games; i++) Win(winner);
            Boards.FetchLeaderboardData();
            Await(() => news() is { } move && move.Token == told && !move.IsSeen);
            news()!.OnShowAction!();
            Assert.Null(news());
        }
        // The player's lead of 1 to 0 has to reach the client before places can change. From there
        // the points go 2 to 1 for the rival, 3 to 2 for the player and 4 to 3 for the rival.
        PlayGames(1, Won(Player.Pid));
        Boards.FetchLeaderboardData();
        Await(() => Boards.GetMyPlayerInfo(LeaderboardType.COUNTRY) is { Points: 1, Rank: 1 });
        Tell(rival.Pid, 2, "LB_FELL");
        Tell(Player.Pid, 2, "LB_CLIMBED");
        Tell(rival.Pid, 2, "LB_FELL");
    }

    /// <summary>
    /// The restarts show that neither the final places nor the collected prize live in the server's
    /// memory alone.
    /// </summary>
    [Fact]
    public void A_season_ends_for_everybody_and_its_prize_comes_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin();
        var friend = Befriend();
        Sync(joins: true);
        PlayGames(2, Won(Player.Pid));
        Win(friend.Pid);
        WaitUntil(TimeSpan.FromHours(162));
        // Nothing counts any more, and the places stand.
        PlayGames(1, Won(Player.Pid));
        Assert.Equal((LbState.COOLDOWN_ASSIGNED, 2), (Boards.GetCountryLbState(), Boards.GetMyPlayerInfo(LeaderboardType.COUNTRY)!.Points));

        RestartBackend();
        WaitUntil(TimeSpan.FromDays(7));
        Assert.Equal((LbState.UNASSIGNED, LeaderboardEventType.CHESTOPENS), (Boards.GetCountryLbState(), Boards.CountryLeaderboardConfig!.Type));
        AwaitTurn(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP);
        stage.Advance(2);
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "Place 1", "You beat 4 players.", "700" });
        var (coins, cash) = Owned;
        // The claim is carried out but its answer does not arrive. The receipt fetched after the
        // restart must then show the prize exactly once: 700 coins and 9 cash.
        Lose("/user/claimCountryRewards");
        play.Find("CollectButton")!.GetComponent<Button>()!.Click();
        Await(() => !IsShown(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP));
        RestartBackend();
        FetchReceipt();
        Assert.Equal((coins + 700, cash + 9), Owned);

        AwaitTurn(POPUPS.LEAGUES_FRIENDS_RESULT_POPUP);
        stage.Advance(1);
        Assert.Contains("You beat 1 friend.", play.Texts);
        // Something else may have come on top of it.
        PopupController.Instance.GetPopup(POPUPS.LEAGUES_FRIENDS_RESULT_POPUP, onlyIfActive: true)!.FindDeep("CollectButton")!.GetComponent<Button>()!.Click();
        Await(() => !IsShown(POPUPS.LEAGUES_FRIENDS_RESULT_POPUP) && Boards.ResultData.Count == 0);
        // The friends' result has been collected by now, and as that board has no prizes, the sums
        // are still those from the country board.
        Assert.Equal((coins + 700, cash + 9), Owned);
    }

    /// <summary>Players see only a part of such a board.</summary>
    [Fact]
    public void Where_a_country_has_many_players_each_has_their_place_and_later_their_result()
    {
        Begin(players: 3);
        var boards = Service<Duzu.Backend.Leaderboards.SeasonBoards>();
        // Six people are more than the three players asked for, and the board must hold these six
        // alone. Person i wins min(i, 4) + 1 games, which makes 1, 2, 3, 4, 5 and 5.
        var people = Enumerable.Range(1, 6).Select(_ => Service<PlayerStore>().Create("PT", 0).Player).ToArray();
        foreach (var (i, player) in people.Index())
        {
            Service<Database>().Change(() => boards.Join(player));
            // The last two are level: who was there first is ahead.
            for (var won = Math.Min(i, 4); won >= 0; won--) Win(player.Pid);
            // Sets their times apart, since time decides between the two who are level.
            Thread.Sleep(2);
        }
        // Whoever goes leaves their place to the others.
        var gone = Service<PlayerStore>().Create("PT", 0).Player.Pid;
        Service<Database>().Change(() => boards.Join(Service<PlayerStore>().Find(gone)!));
        // Nine wins would put this player first, so if their row stayed on the board, all other
        // places would be wrong.
        for (var won = 0; won < 9; won++) Win(gone);
        Service<PlayerStore>().Delete(gone);
        Player[] order = [people[4], people[5], people[3], people[2], people[1], people[0]];
        foreach (var (place, player) in order.Index())
        {
            var board = Service<Database>().Change(() => boards.BoardsOf<LeaderboardGetResponse>(player)).countryLBData!;
            Assert.Equal(place, board.position);
            Assert.Equal(order.Select(one => one.Pid), board.topX!.Select(row => row.pid));
            // Up to three neighbours above and three below, without the player. Counted from 0,
            // place 4 has places 1 to 3 above it and just place 5 below.
            Assert.Equal(order[Math.Max(0, place - 3)..place].Concat(order[(place + 1)..Math.Min(6, place + 4)]).Select(one => one.Pid),
                board.highX!.Concat(board.lowX!).Select(row => row.pid));
        }
        ServerTime.Ahead = TimeSpan.FromDays(7);
        // The last asks first, so a result must not depend on the order in which players come for
        // it. The place counts from 0 and pastRank from 1: the winner has rank 1, five beaten and
        // 700 coins.
        foreach (var (place, player) in order.Index().Reverse())
        {
            var result = Service<Database>().Change(() => boards.BoardsOf<LeaderboardNews>(player)).lbResult!.Values.Single(one =>
                one.lbType == LeaderboardType.COUNTRY);
            Assert.Equal((place + 1, 5 - place, place == 0 ? 700 : 0), (result.pastRank, result.playersBeaten, result.Coins));
        }
    }

    /// <summary>
    /// The span counts from where ServerTime.Ahead is zero, not from the last call: 162 hours and
    /// then 7 days make the second wait 6 hours long. The sync at the end brings the boards up to
    /// the new time.
    /// </summary>
    private void WaitUntil(TimeSpan since)
    {
        ComeBackAfter((since - ServerTime.Ahead).TotalSeconds);
        ServerTime.Ahead = since;
        // After a long sleep the game begins anew.
        Await(AllIsAnswered);
        Sync();
    }
}
