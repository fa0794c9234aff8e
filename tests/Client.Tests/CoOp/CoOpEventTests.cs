/*
 * Plays the co-op event between the client and a test backend, from invitations and turns of the
 * wheel to rewards and the change to the next event. Each test calls Begin, which stores the
 * event's content and connects. Changes made directly in the database stand for what teammates,
 * computer players or earlier games have done, and the client usually learns of them through
 * Connect. CoOp is the client's view and Purse the server's record, so a test can hold one against
 * the other. Moving the server's clock carries an event into its cooldown, its end or the next
 * round.
 */
namespace Duzu.Tests;

public sealed class CoOpEventTests : OnlineLobby
{
    private static CoOpController CoOp => CoOpController.Instance;
    /// <summary>
    /// Reads the store on each access, so it gives the server's amount and not what the client
    /// believes. Keep a copy in a local to compare with later.
    /// </summary>
    private Player Purse => Service<PlayerStore>().Find(Player.Pid)!;

    /// <summary>Starts an event with three milestones. Each turn of the wheel costs 10 and brings 100.</summary>
    private void Begin(double hoursAgo, int currency, int computerMinutes = 100000, int games = 0)
    {
        // Stored before the event, whose order refers to it by name. Both fields of the wheel
        // bring 100, so the result of a turn doesn't depend on chance.
        SetContent("treetop", """
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1,
              "milestones": [{ "target": 100, "reward": { "coins": 10 } }, { "target": 300, "reward": { "coins": 100 } }, { "target": 900, "reward": { "cash": 7 } }],
              "wheel": { "cost": 10, "multipliers": [1, 2, 5], "fields": [{ "colour": "#D63A63", "points": 100 }, { "colour": "#FFF3DC", "points": 100 }] } }
            """);
        // An event lasts 102 hours, of which the last 6 are cooldown, and returns every 14 days.
        // Begun 95 hours ago it can be played for one more hour. The default for computerMinutes
        // is so long that computer players do nothing during a test.
        SetContent("coOp", $$"""
            { "when": {{Calendar.When(hoursAgo: hoursAgo, hours: 102, everyDays: 14)}}, "announcedHours": 48, "cooldownHours": 6,
              "games": {{games}}, "seats": 4, "suggestions": 8, "baseBundle": "coop-base", "freeCurrency": {{currency}}, "currency": { "win": 12, "finish": 5 },
              "computers": { "count": 2, "everyMinutes": {{computerMinutes}}, "names": ["Clover", "Pepper"] }, "order": ["treetop"] }
            """);
        Connect();
        // When games are required a newcomer doesn't see the event yet, and this wait would fail.
        // Such tests wait for it themselves.
        if (games == 0) Await(() => CoOp.IsThere);
    }

    [Fact]
    public void Whoever_does_nothing_has_nothing_however_keen_the_computer_is()
    {
        // A computer player that acts every minute has had 30 hours to score, yet the progress
        // must stay at 0.
        Begin(hoursAgo: 30, currency: 10, computerMinutes: 1);
        Assert.Equal((0, false), (CoOp.EventProgress, CoOp.HasUncollectedReward()));
    }

    [Fact]
    public void A_newcomer_hears_of_it_when_a_friend_wants_them_in_the_team()
    {
        Begin(hoursAgo: 30, currency: 10, games: 4);
        var (friend, _) = Service<PlayerStore>().Create("IN", 0);
        backend.Database.Change(() =>
        {
            // Four games meet what Begin asks for, so the friend has the event while the player
            // doesn't.
            backend.Database.Execute("UPDATE players SET played = 4 WHERE pid = $pid", ("$pid", friend.Pid));
            Service<Backend.Friends.Friendships>().Befriend(friend.Pid, Player.Pid);
        });
        // Gives the event time to appear, to show that friendship alone doesn't bring it. The
        // invitation does.
        stage.Advance(2);
        Assert.False(CoOp.IsThere);
        Wish(friend.Pid, GlobalTeamUpdateType.SEND_INVITE, Player.Pid);
        Await(() => CoOp.IsThere && CoOp.GetUnSeenInvitesCount() == 1);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION));
        // Who is in a full team can't follow.
        var team = CoOp.GetTeam()!.teamParticipantInfo.Participants;
        // Runs until the team is full, not for a set number of seats: a key that is already taken
        // only replaces its entry, and the loop goes on to the next.
        for (var seat = 0; team.Count < CoOp.GetMaxTeamSize(); seat++) team[$"{seat}"] = new();
        Assert.Equal(0, CoOp.GetUnSeenInvitesCount());
    }

    [Fact]
    public void Who_is_invited_over_a_dead_line_can_be_invited_again()
    {
        Begin(hoursAgo: 30, currency: 10);
        var (friend, _) = Service<PlayerStore>().Create("IN", 0);
        backend.Database.Change(() => Service<Backend.Friends.Friendships>().Befriend(friend.Pid, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.IsFriend(friend.Pid));
        ActionShowPopup.Create(POPUPS.CO_OP_INVITE_TEAMMATES_POPUP).RunAction();
        Await(() => play.Find("Invite") != null);
        stage.Advance(1);
        // Nothing arrives, and nobody knows yet.
        Service<Routers>().Listen(FEATURE_URI.Vantor, (_, _, _) => { });
        Tap("Invite");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("LIVESERVER_CONNECTION_ISSUE_TEXT")));
        // The press alone must not mark the invitation as sent, or the friend would seem invited
        // though nothing arrived.
        Assert.False(DuzuCache.IsInviteSentForTeam(friend.Pid));
        stage.Advance(1);
        Tap("ContinueButton");
        // The restart does away with the handler that swallowed everything, so the second
        // invitation gets through.
        RestartBackend();
        Connect();
        Tap("Invite");
        Await(() => DuzuCache.IsInviteSentForTeam(friend.Pid));
    }

    /// <summary>
    /// Creates a player directly in the database, with the games played and the friendship in one
    /// change. The client isn't told: a test that needs the friend in its list has to refresh and
    /// wait.
    /// </summary>
    private string Friend(int played = 0, bool isFriend = true)
    {
        var (friend, _) = Service<PlayerStore>().Create("IN", 0);
        backend.Database.Change(() =>
        {
            backend.Database.Execute("UPDATE players SET played = $played WHERE pid = $pid", ("$pid", friend.Pid), ("$played", played));
            if (isFriend) Service<Backend.Friends.Friendships>().Befriend(friend.Pid, Player.Pid);
        });
        return friend.Pid;
    }

    /// <summary>
    /// Hands the backend a team update as if pid had sent it, so a friend needs no client of their
    /// own. The sender comes first, the player it concerns last.
    /// </summary>
    private void Wish(string pid, string type, string whom) => Service<Backend.CoOp.CoOps>().Hear(pid, GlobalTeamUri.Update, Engine.Records.ToNode(
        new GlobalTeamUpdatePacketParams { UpdateType = type, PlayerIds = [whom] }));

    [Fact]
    public void Whose_invitation_is_accepted_keeps_the_event_in_sight_while_their_teams_come_together()
    {
        Begin(hoursAgo: 30, currency: 10);
        var friend = Friend();
        Wish(Player.Pid, GlobalTeamUpdateType.SEND_INVITE, friend);
        Wish(friend, GlobalTeamUpdateType.ACCEPT_INVITE, Player.Pid);
        // The assertion stands inside the condition and so runs on each poll. An event that
        // vanished for a moment would pass a check made only at the end.
        Await(() =>
        {
            Assert.True(CoOp.IsThere);
            return GlobalTeamController.Instance.GetTeammates(CoOp.GetTeam()!.TeamId, false).Any(player => player.Pid == friend);
        });
    }

    [Fact]
    public void Who_joins_a_team_that_is_done_needs_a_game_for_their_part_and_joining_again_is_no_fault()
    {
        Begin(hoursAgo: 30, currency: 10);
        var friend = Friend();
        Wish(friend, GlobalTeamUpdateType.SEND_INVITE, Player.Pid);
        // Only the team gets the 900 points of the last milestone. What its members have done
        // themselves stays as it was.
        backend.Database.Change(() => backend.Database.Execute(
            "UPDATE coOpTeams SET points = 900 WHERE id = (SELECT team FROM coOpMembers WHERE pid = $pid)", ("$pid", friend)));
        // The second round sends the same acceptance again, which must also be answered with
        // success.
        for (var i = 0; i < 2; i++)
        {
            var answer = GlobalTeamController.Instance.SendTeamUpdate(CoOp.GetTeam()!.TeamId, [friend], GlobalTeamUpdateType.ACCEPT_INVITE);
            Await(() => answer.IsCompleted);
            Assert.Equal(TeamUpdateStatusCode.TeamUpdateSuccess, answer.Result);
        }
        Await(() => CoOp.EventProgress == 900);
        // The team's progress alone earns the newcomer nothing. After one game of their own, even
        // a lost one, the reward is there.
        Assert.False(CoOp.HasUncollectedReward());
        LoseGames(1);
        Connect();
        Await(CoOp.HasUncollectedReward);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_link_brings_newcomers_into_the_event_and_friends_into_one_team(bool isFriend)
    {
        Begin(hoursAgo: 30, currency: 10, games: 4);
        var friend = Friend(played: 4, isFriend);
        if (isFriend)
        {
            Log.Watch(FriendController.Instance.Refresh());
            Await(() => FriendController.People.IsFriend(friend));
        }
        // The link carries the friend's pid and the season as JSON text within a single parameter.
        void Follow(string season) => LinkRoutes.Follow(new Dictionary<string, string> { ["coop"] = $$"""{ "pid": "{{friend}}", "featureId": "{{season}}" }""" });
        // Season 9 isn't the one that is running, so the link must fail with a message and leave
        // the event unseen.
        Follow("treetop_9");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("TeamNotFoundError")));
        Assert.False(CoOp.IsThere);
        PopupController.Instance.HideAllActivePopups();
        Follow("treetop_1");
        // A stranger's link also opens the event, but sends a friend request instead of joining
        // the teams. That's why the request's text is required only when isFriend is false.
        Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP) && (isFriend || play.Texts.Contains(LanguageManager.Instance.GetText("FRIEND_REQUEST_SENT"))));
        Assert.Equal(isFriend, GlobalTeamController.Instance.GetTeammates(CoOp.GetTeam()!.TeamId, false).Any(player => player.Pid == friend));
    }

    [Fact]
    public void What_the_team_has_reached_is_offered_as_soon_as_the_event_is_over()
    {
        Begin(hoursAgo: 95, currency: 10);
        // Team and members both get 100, so the first milestone is reached and the player has a
        // part in it.
        backend.Database.Change(() =>
        {
            backend.Database.Execute("UPDATE coOpTeams SET points = 100");
            backend.Database.Execute("UPDATE coOpMembers SET points = 100");
        });
        Connect();
        Await(CoOp.HasUncollectedReward);
        stage.Advance(2);
        // While the event can still be played, the waiting reward must not be offered in the lobby
        // unasked.
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        // 95 and 8 hours make 103, just past the event's 102.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(8);
        Connect();
        Await(() => GlobalTeamController.Instance.Teams.Count == 0);
        AwaitTurn(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
    }

    [Fact]
    public void Nobody_turns_another_wheel_or_goes_another_way_than_they_see()
    {
        Begin(hoursAgo: 30, currency: 10);
        // The first wheel has to be known before the content changes, or the test wouldn't see a
        // change at all.
        Await(() => SpinWheelController.Instance.Config?.base_cost == 10);
        new CoOpEventPopupOpener("test").LoadAndOpenPopup();
        Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP));
        stage.Advance(7);
        Assert.Equal("0/3", play.Text("MilestoneProgressText"));
        SetContent("treetop", """
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1, "milestones": [{ "target": 100, "reward": { "coins": 10 } }],
              "wheel": { "cost": 20, "multipliers": [1], "fields": [{ "colour": "#D63A63", "points": 50 }] } }
            """);
        BeginAgain("coOp");
        // The popup stays open all the while, so both the wheel and the count of milestones must
        // follow the new content by themselves.
        Await(() => SpinWheelController.Instance.Config is { base_cost: 20, slots: [{ Value: 50 }] });
        Await(() => play.Text("MilestoneProgressText") == "0/1");
    }

    [Fact]
    public void The_wheel_leads_over_milestones_which_pay_once_although_answers_are_lost_and_the_server_ends()
    {
        Begin(hoursAgo: 30, currency: 60);
        var before = Purse;
        new CoOpEventPopupOpener("test").LoadAndOpenPopup();
        Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP));
        Await(() => SpinWheelController.Instance.Config != null);
        stage.Advance(7);
        play.KeepPicture("coop-begin");
        // The answer to the turn is lost, so the client has to recover it. Progress of 100 and a
        // currency of 50 show that the turn counted once.
        Lose("playerTap");
        Tap("SpinButton");
        Await(() => CoOp.EventProgress == 100);
        // What it costs is gone while it turns.
        Await(() => play.Text("CurrencyLabel") == "50");
        play.KeepPicture("coop-turning");
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        stage.Advance(1);
        play.KeepPicture("coop-reward");
        // The same for the reward: exactly 10 coins may be added, however often the client has to
        // ask.
        Lose(FeatureApiRoutes.CollectReward);
        Tap("CollectButton");
        Await(() => Purse.Coins == before.Coins + 10 && !CoOp.HasUncollectedReward());
        stage.Advance(3);
        play.KeepPicture("coop-after");
        // The restart shows that the payment was stored: afterwards the reward is neither paid nor
        // offered again.
        RestartBackend();
        Connect();
        Await(() => CoOp.IsThere);
        Assert.Equal((before.Coins + 10, false), (Purse.Coins, CoOp.HasUncollectedReward()));
    }

    [Fact]
    public void Whose_team_has_come_to_the_end_meanwhile_learns_it_from_the_wheel()
    {
        Begin(hoursAgo: 30, currency: 60);
        new CoOpEventPopupOpener("test").LoadAndOpenPopup();
        Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP) && SpinWheelController.Instance.Config != null);
        stage.Advance(7);
        // Nobody is told what computer players do.
        backend.Database.Change(() =>
        {
            // 100 points and 800 from helpers make 900, the last milestone, while the client still
            // believes in 0.
            backend.Database.Execute("UPDATE coOpTeams SET points = 100, helped = 800");
            backend.Database.Execute("UPDATE coOpMembers SET points = 100");
        });
        Tap("SpinButton");
        // The answer says so itself: others come much later.
        Await(() => NetworkController.Instance.OpenCalls == 0);
        stage.Advance(1);
        // The currency is still 60, so a turn for a team that is already done costs nothing.
        Assert.Equal((900, "60"), (CoOp.EventProgress, CoOp.GetCurrency()));
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void Who_leaves_while_the_wheel_turns_or_the_bar_fills_sees_it_the_next_time()
    {
        void Open()
        {
            new CoOpEventPopupOpener("test").LoadAndOpenPopup();
            Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP) && SpinWheelController.Instance.Config != null);
            stage.Advance(1);
        }
        void Leave()
        {
            PopupController.Instance.TryClosingActivePopup();
            Assert.False(IsShown(POPUPS.CO_OP_EVENT_POPUP));
        }
        // Waits long enough for a late animation to show itself. The last progress seen must stay
        // 0, or the next visit would have nothing left to show.
        void AssertNothingIsShown()
        {
            stage.Advance(15);
            Assert.Equal((false, 0), (IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP), DuzuCache.GetLastProgressSeen()));
        }

        Begin(hoursAgo: 30, currency: 60);
        Open();
        stage.Advance(6);
        // The answer is held until the popup is closed, so the turn ends with nobody watching.
        var turn = Delay("playerTap");
        Tap("SpinButton");
        Leave();
        turn.Arrive();
        Await(() => CoOp.EventProgress == 100);
        AssertNothingIsShown();
        // The second case: the popup is left after a second, before the bar has filled. Only the
        // third visit, which stays, may show the reward.
        Open();
        Leave();
        AssertNothingIsShown();
        Open();
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void What_the_next_milestone_brings_comes_after_a_lost_answer()
    {
        Begin(hoursAgo: 30, currency: 60);
        var before = Purse.Coins;
        // Puts the team at the given points and opens the offer for them. Popups are hidden first,
        // since one left over from the last call would satisfy the wait at once.
        void Reach(int points)
        {
            PopupController.Instance.HideAllActivePopups();
            backend.Database.Change(() =>
            {
                backend.Database.Execute("UPDATE coOpTeams SET points = $points", ("$points", points));
                backend.Database.Execute("UPDATE coOpMembers SET points = $points", ("$points", points));
            });
            Connect();
            Await(() => CoOp.EventProgress == points);
            Assert.True(CoOp.OfferRewards(() => { }));
            Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
            stage.Advance(1);
        }
        Reach(100);
        // The first reward's answer never reaches the client, so it can't know that the reward was
        // paid.
        GoUnheard(FeatureApiRoutes.CollectReward, () => Tap("CollectButton"));
        Reach(300);
        Tap("CollectButton");
        // 10 coins for the first milestone and 100 for the second. A total of 110 shows that
        // neither was lost or paid twice.
        Await(() => Purse.Coins == before + 110);
    }

    [Fact]
    public void Whoever_has_found_the_event_is_not_invited_to_it()
    {
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(20)));
        Begin(hoursAgo: 30, currency: 10);
        var invitation = new CoopIntoPopupLobbyAutoShow();
        // The invitation must be possible first, or its absence after the visit would prove
        // nothing.
        Await(invitation.CanShow);
        new CoOpEventPopupOpener("test").LoadAndOpenPopup();
        Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP));
        Assert.False(invitation.CanShow());
    }

    [Fact]
    public void Who_was_away_as_the_next_event_was_announced_finds_their_new_team()
    {
        Begin(hoursAgo: 30, currency: 10);
        // It tells of what changes while it runs, and nothing does.
        RestartBackend();
        Connect();
        // An answer still on its way could put the team back after the list is cleared.
        Await(AllIsAnswered);
        var teams = GlobalTeamController.Instance.Teams;
        var (mine, team) = teams.Single();
        teams.Clear();
        // Leaves the client with a team under an old key, as if it had missed the announcement.
        // Its own team can return only if Connect fetches the list again.
        teams["of the last event"] = team;
        Connect();
        Await(() => teams.ContainsKey(mine));
    }

    [Fact]
    public void Whoever_saw_the_last_event_end_can_invite_friends_to_the_next()
    {
        void Open()
        {
            new CoOpEventPopupOpener("test").LoadAndOpenPopup();
            Await(() => IsShown(POPUPS.CO_OP_EVENT_POPUP));
            stage.Advance(7);
        }

        Begin(hoursAgo: 95, currency: 10);
        // 98 hours after the start the event is in its cooldown, which begins at 96. It can still
        // be opened, but nobody can be invited.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(3);
        Connect();
        Await(() => CoOp.State > TournamentState.TOURNAMENT_STARTED);
        Open();
        Assert.False(play.Find("InviteButton")!.GetComponent<Engine.Button>()!.Interactable);
        PopupController.Instance.TryClosingActivePopup();
        // Counted from the first start this is 95 + 336 - 65 = 366 hours, which is 30 hours into
        // the next round.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(14) - TimeSpan.FromHours(65);
        Connect();
        Await(() => CoOp.State == TournamentState.TOURNAMENT_STARTED);
        Open();
        // The button was disabled on the last visit, so this also shows that its state is set anew
        // when the popup opens.
        Tap("InviteButton");
        Await(() => IsShown(POPUPS.CO_OP_INVITE_TEAMMATES_POPUP));
    }
}
