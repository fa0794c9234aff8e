/*
 * Runs the friends' part of the game against documented answers and router messages. The tests
 * wait until the documented friends are known, then accept, ask, unblock, invite or part, and
 * compare what FriendController.People and the screen tell. Some replace an answer through said or
 * alter the login through retellLogin; the last two only read documents into records, without
 * playing. Differences gathers where the game's talk departs from the documents, so it is checked
 * after the deeds.
 */
namespace Duzu.Tests;

/// <summary>Friends, their cards and requests, as the documents have them.</summary>
public sealed class DocumentedFriendsTests() : DocumentedLobby("Friends", "Profiles", "Inbox")
{
    /// <summary>
    /// Sorts the names and drops empty ones, so a comparison such as "Aino Arun Lea" depends
    /// neither on the order of the list nor on friends whose card hasn't come yet.
    /// </summary>
    private static string Friends(Func<Friends, IEnumerable<InvitableFriend>> list) =>
        string.Join(' ', list(FriendController.People).Select(person => person.Name).Where(name => name.Length > 0).Order());

    private static FriendRequestService Requests => FriendRequestService.Instance;

    [Fact]
    public void Everybody_is_known_and_asked_for_as_documented()
    {
        Await(() => Friends(people => people.GetAllFriends()) == "Aino Arun Lea");
        Assert.Equal((60, 7, 3),
            (FriendController.Instance.FriendsLimit, FriendController.Instance.getUsersScore("60317752"),
                FriendController.Instance.getOpponentScore("60317752")));
        Assert.Equal((10, 6), (FriendController.Instance.getUsersScore("35512880"), FriendController.Instance.getOpponentScore("35512880")));
        Assert.Equal(18700, FriendController.People.getFriendByPid("60317752")!.Coins);
        // They are asked for a moment later, and this server tells of everybody each time.
        stage.Advance(1);
        Await(AllIsAnswered);
        // Both rows belong to one player and differ only in the ending of their id. The coins must
        // become the 18400 of w51, not the 5 of w50.
        FriendController.ParseLeaderboardData(Records.Read<ScoreBoardLogin>(JSONNode.Parse(
            """{"leaderboard": {"data": [{"id": "60317752_w50", "chips": 5}, {"id": "60317752_w51", "chips": 18400}]}}""")).leaderboard);
        Await(() => FriendController.People.getFriendByPid("60317752")!.Coins == 18400);

        Log.Watch(FriendController.Instance.Refresh());
        Await(() => Friends(_ => Requests.GetFriendRequests()) == "Tomas");
        Log.Watch(Requests.Accpet("35512880", FriendRequestSource.FriendSection, "Tomas"));
        // The name stands between the Unicode marks U+2068 and U+2069, which keep its writing
        // direction from disturbing the sentence around it.
        Await(() => play.Texts.Contains("You and \u2068Tomas\u2069 are friends now."));
        // This server won't say so again before the next login.
        Assert.True(FriendController.People.IsFriend("35512880"));
        Requests.MarkFriendRequestsSeen();
        Log.Watch(Requests.SendFriendRequest(FriendRequestSource.FriendSection, "", "51740266", "Mira"));
        Await(() => Requests.GetFriendRequestUIState("51740266") == FriendRequestUIState.FriendRequestSent);
        Log.Watch(FriendController.Instance.UnblockFriend("52377120"));
        ActionShowPlayerProfile.Create("60317752", "Lea", 21).RunAction();
        Await(() => play.Texts.Contains("43%"));
        var player = UserController.Instance.User!;
        // Only the name is new; avatar and country are handed back as they were.
        UserController.Instance.ChangePlayerProfile("Meera K", player.SnAvatarId, player.Country);
        Await(() => player is { Name: "Meera K", Country: "Nepal" });
        Assert.Empty(Differences);
    }

    [Theory]
    [InlineData(2, "REMOVE_REQ")]
    [InlineData(7, "SOMETHING_WENT_WRONG")]
    public void Who_has_no_room_for_another_friend_or_is_refused_for_something_else_is_none(int failure, string told)
    {
        // The answer claims success with error 0 and has its refusal only in failureCode, so the
        // game must look there before it counts anybody as a friend. Code 2 has a message of its
        // own, 7 gets the general one.
        said["/user/friends/action"] =
            $$"""{"success": true, "error": 0, "data": {"pid": "35512880", "featureMeta": {"failureCode": {{failure}} } } }""";
        Await(() => Friends(people => people.GetAllFriends()) == "Aino Arun Lea");
        Log.Watch(Requests.Accpet("35512880", FriendRequestSource.FriendSection, "Tomas"));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText(told)));
        Assert.False(FriendController.People.IsFriend("35512880"));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(-1, true)]
    public void An_invitation_holds_by_the_servers_clock_also_back_to_a_private_table(int minutes, bool isRematch)
    {
        // This device's is an hour ahead.
        retellLogin = login => login["user"]["currentServerTime"] = Utils.MillisecondsNow() - 3_600_000;
        LoginController.Instance.ReloadGame();
        // Leaving the lobby is awaited first; otherwise the next wait could be met by the old
        // lobby, before the altered login was read.
        Await(() => !SceneController.Instance.IsInLobby());
        Await(() => SceneController.Instance.IsLobbyLoaded() && FriendController.People.IsFriend("60317752"));
        StatusController.Instance.OnStatusUpdate(new()
        {
            InviteStatuses = [new()
            {
                friendPid = "60317752", senderName = "Lea", roomId = "r", isPrivateTable = true, isRematch = isRematch,
                ExpireTimeMS = minutes > 0 ? UserController.Instance.ServerNow + minutes * 60_000 : minutes,
            }],
        });
        Await(() => play.Texts.Any(text => text.Contains("Lea")) && IsInvited());
        static bool IsInvited() => FriendController.People.InvitationOf("60317752") != null;
    }

    [Fact]
    public void Who_becomes_a_friend_at_the_table_or_parts_is_so_at_once()
    {
        const string arun = "70415601";
        Await(() => FriendController.People.IsFriend("60317752"));
        Hear(1);
        Await(() => FriendController.People.IsFriend(arun) && Friends(people => people.GetAllFriends()).Contains("Arun"));
        // The parting is checked without waiting: hearing the packet must be enough. RemoveFriends
        // below goes by way of the server and so needs a wait.
        Hear(-1);
        Assert.False(FriendController.People.IsFriend(arun));
        Log.Watch(FriendController.Instance.RemoveFriends("60317752"));
        Await(() => !FriendController.People.IsFriend("60317752"));

        static void Hear(int delta)
        {
            // The packet is handed straight to the rows that listen to a table, as if the table's
            // server had sent it. Delta 1 makes the friendship and -1 ends it.
            foreach (var row in FeatureList.Rows<ITableRow>())
                row.Hear(new FriendRequestUpdatePacket { RoomId = "r", Pid = arun, Pid2 = "70415523", Packet = FriendRequestUpdatePacket.Changed, Delta = delta });
        }
    }

    [Fact]
    public void Whom_a_linked_account_knows_is_a_friend_as_long_as_the_player_is_signed_in_there()
    {
        const string other = "52140087";
        Await(() => FriendController.People.IsFriend("60317752"));
        Assert.False(FriendController.People.IsFriend(other));
        FacebookManager.Instance.StartSession(new() { id = "sn-1", friendsToken = "token" });
        // Starting or ending the session is followed by this announcement, and the list of friends
        // is checked right after it, with no time passing.
        LoginAccountController.Instance.LinkedFacebookReconnectStateChanged.Tell();
        Assert.True(FriendController.People.IsFriend(other));
        FacebookManager.Instance.Logout();
        LoginAccountController.Instance.LinkedFacebookReconnectStateChanged.Tell();
        Assert.False(FriendController.People.IsFriend(other));
        // They have a page of their own also where the server doesn't bring them into the game.
        FriendsSyncController.Instance.Take(new());
        ActionShowPopup.Create(POPUPS.FRIENDS_POPUP).RunAction();
        Await(() => play.Texts.Contains("Facebook"));
    }

    [Fact]
    public void The_filter_of_friends_speaks_the_language_of_the_day()
    {
        Await(() => Friends(people => people.GetAllFriends()) == "Aino Arun Lea");
        FriendsSyncController.Instance.Take(new() { provider = LoginAccountProviders.Facebook, state = FbSyncState.Hidden });
        // Opens the popup anew for each reading and closes it again, so that its options are
        // written in the language of the moment. The first option is the one for everybody.
        string All()
        {
            ActionShowPopup.Create(POPUPS.MANAGE_FRIENDS_POPUP).RunAction();
            stage.Advance(1);
            var options = play.Find<DropDown>("filterDropdown").Options;
            Tap("CloseButton");
            return options[0];
        }
        Assert.Equal("All friends", All());
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        Assert.Equal("Alle Freunde", All());
    }

    [Theory]
    [InlineData("Friends", "/user/friends/action", typeof(FriendRequestActionResult))]
    [InlineData("Inbox", "/user/vantor/extendedDelta", typeof(ExtendedDelta))]
    [InlineData("Inbox", "/user/mailbox/action", typeof(MailboxActionResponse))]
    [InlineData("Profiles", "/user/profiles", typeof(ProfilesResponse))]
    [InlineData("Profiles", "/user/profile", typeof(PlayerProfileFetchResponse))]
    public void Nothing_of_an_answer_is_lost(string feature, string path, Type record)
    {
        // The record is known only as a Type, so the generic Lost is closed over it by reflection;
        // it is static, hence the null target. An empty result means that the record holds all
        // that the answer says.
        var lost = typeof(Documents).GetMethod(nameof(Documents.Lost))!.MakeGenericMethod(record);
        foreach (var answer in Documents.Calls(feature, path).Answers) Assert.Empty((IEnumerable<string>)lost.Invoke(null, [answer])!);
    }

    [Fact]
    public void What_the_router_says_of_friends_is_understood()
    {
        // Only packets marked SU carry a status update, and their content lies under PY. The
        // checks below go by position: the first tells where a friend plays, the second brings
        // invitations and grants, the third a rematch.
        var told = Documents.Read("Presence/router.json")["from server"].Where(packet => packet["UR"].Text == "SU")
            .Select(packet => Records.Read<StatusUpdatePacket>(packet["PY"])).ToArray();
        Assert.Equal((PlayerStatus.STATUS_GAME, "r-58204", 500L),
            (told[0].FriendStatusCache["60317752"].status, told[0].FriendStatusCache["60317752"].roomId, told[0].FriendStatusCache["60317752"].bootAmount));
        Assert.Equal(["Lea 500 False", "Aino 75000 True"],
            told[1].InviteStatuses.Select(invite => $"{invite.senderName} {invite.betAmount} {invite.isPrivateTable}"));
        Assert.Equal([new CoinsUpdateInfo("1", 250, "tx-90461", "47700158"), new CashUpdateInfo("12", 5, "tx-90462", "50988431")], told[1].GrantUpdate);
        // Not every kind is for this version of the game.
        Assert.Empty(told[2].GrantUpdate);
        Assert.True(told[2].InviteStatuses.Single().isRematch);
    }
}
