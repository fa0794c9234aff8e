/*
 * Plays the life of a friendship against a running backend: asking, answering, blocking, parting,
 * inviting to a table and keeping score. Players come from Player, which stores their access
 * tokens; the small request helpers go through Ask, which needs that token. The web tests then
 * compare the one-line summary See builds from a player's delta, so both sides of a change can be
 * checked. The table tests feed packets to a GameLine instead and poll for what arrives later.
 * Steps within a test build on each other, so their order matters.
 */
using System.Collections.Concurrent;

namespace Duzu.Backend.Tests;

public sealed class FriendsTests : RunningBackend
{
    /// <summary>
    /// Access tokens by pid, filled by Player. Ask looks them up with the indexer, so a pid that
    /// didn't come from Player throws before anything is sent.
    /// </summary>
    private readonly Dictionary<string, string> tokens_ = [];

    private async Task<string> Player()
    {
        var (pid, token) = await Guest();
        tokens_[pid] = token;
        return pid;
    }

    /// <summary>
    /// Puts the pid and its token before the given fields, so a call is made in the name of exactly
    /// the player passed first.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Ask(string pid, string path, params (string, string)[] form) =>
        Post("/user/" + path, [("pid", pid), ("access_token", tokens_[pid]), .. form]);
    private Task<(int Code, JSONNode Payload)> Request(string pid, string other) => Ask(pid, "friends/sendRequest", ("toPid", other));
    /// <summary>
    /// The action travels as the number of the enum member, not as its name.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Answer(string pid, string other, FriendRequestActions action) =>
        Ask(pid, "friends/action", ("requestedPid", other), ("action", $"{(int)action}"));
    private Task<(int Code, JSONNode Payload)> Block(string pid, string other) => Ask(pid, "social", ("action", "4"), ("friend_pid", other));
    private Task<(int Code, JSONNode Payload)> Unblock(string pid, string other) => Ask(pid, "friends/unblock", ("friendPid", other));
    /// <summary>
    /// Takes one pid or several joined by commas, which lets a test send a very long list in a
    /// single call.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Leave(string pid, string others) => Ask(pid, "remove_inapp_friends", ("friendspid", others));

    /// <summary>Returns what a client knows of friends: the lists and the mailbox together.</summary>
    private async Task<string> See(string pid)
    {
        // Lists and mailbox are read from the same answer, so the summary can't mix two moments.
        var delta = (await Ask(pid, "vantor/extendedDelta", ("vantor_mailboxOffSet", ""))).Payload;
        var (lists, mail) = (Records.Read<FriendLists>(delta), Records.Read<Mailbox>(delta["mailbox"]).msg);
        // Joins pids by commas and puts "!" after those from whom the mailbox holds a message of
        // the given type. Without such a message the pid stands alone, and an empty list leaves
        // two spaces in a row in the summary.
        string Names(IEnumerable<string> pids, int type) =>
            string.Join(',', pids.Select(other => other + (mail.Exists(message => message.type == type && message.meta.pid == other) ? "!" : "")));
        // Picks the pids of the entries that meet the condition. A missing map counts as empty,
        // but a key that can't be split throws and so fails the test.
        IEnumerable<string> Marked(Dictionary<string, string>? map, Func<FriendMapEntry, bool> isMeant) =>
            from entry in map ?? [] where isMeant(FriendMapEntry.Parse(entry.Value)) select FriendLists.TrySplitFriendKey(entry.Key)!.Value.Pid;
        // Friends are spread over two maps: all entries of the in-app one count, of the other just
        // those marked as ported. Blocked players are entries of that second map too, told apart
        // by their own mark.
        var friends = Marked(lists.in_app_friend_list_obj, _ => true).Concat(Marked(lists.sn_friend_list_obj, entry => entry.ported));
        // Requests are taken from the mailbox itself, so their pids carry the "!" in every
        // summary; for friends it tells whether the news of an acceptance is still waiting.
        var requests = mail.Where(message => message.type == MailboxEntryType.FriendRequest).Select(message => message.meta.pid);
        return $"friends {Names(friends, MailboxEntryType.FriendRequestAccepted)} requests {Names(requests, MailboxEntryType.FriendRequest)} "
            + $"sent {string.Join(',', lists.sentFriendRequests)} blocked {string.Join(',', Marked(lists.sn_friend_list_obj, entry => entry.blocked))}";
    }

    /// <summary>
    /// Follows a friendship from the request to the parting and looks at it from both sides after
    /// the steps that matter.
    /// </summary>
    [Fact]
    public async Task Two_are_friends_when_both_want_it()
    {
        var (ada, ben, cleo) = (await Player(), await Player(), await Player());
        await Request(ada, ben);
        // Asking twice must leave one request: the summaries below name each pid once.
        await Request(ada, ben);
        // Neither oneself nor a pid that no player has can be asked; both get code 1 and leave no
        // trace in the lists.
        Assert.Equal((1, 1), ((await Request(ada, ada)).Code, (await Request(ada, "1")).Code));
        Assert.Equal($"friends  requests  sent {ben} blocked ", await See(ada));
        Assert.Equal($"friends  requests {ada}! sent  blocked ", await See(ben));

        // Nobody answers for others, or what wasn't asked.
        Assert.Equal((1, 1), ((await Answer(cleo, ada, FriendRequestActions.Accept)).Code, (await Answer(ada, ben, FriendRequestActions.Accept)).Code));
        // Accepting a second time succeeds as well, so a client that repeats its answer gets no
        // error, and the friend is still listed once.
        for (var again = 0; again < 2; again++) Assert.True((await Answer(ben, ada, FriendRequestActions.Accept)).Payload["success"].Bool);
        Assert.Equal($"friends {ben}! requests  sent  blocked ", await See(ada));
        // Deals with the waiting message: the "!" behind ben goes, while the friendship stays.
        await Ask(ada, "mailbox/action", ("type", "55"), ("action", "1"));
        Assert.Equal($"friends {ben} requests  sent  blocked ", await See(ada));
        Assert.Equal($"friends {ada} requests  sent  blocked ", await See(ben));

        // Who asks somebody who has asked needs no answer.
        await Request(ada, cleo);
        // The crossing request serves as the acceptance. Ada asked first, so it is she who finds
        // the news of it in her mailbox, as the "!" after cleo below shows.
        await Request(cleo, ada);
        // One side is enough to part: ben loses ada too, while her friendship with cleo is
        // untouched.
        await Leave(ada, ben);
        Assert.Equal($"friends {cleo}! requests  sent  blocked ", await See(ada));
        Assert.Equal("friends  requests  sent  blocked ", await See(ben));
    }

    /// <summary>
    /// A refusal is kept from the one who asked: ada's list still shows the request as sent, while
    /// ben sees nothing of it or of her next one on the same day.
    /// </summary>
    [Fact]
    public async Task Who_was_refused_is_not_told_and_can_ask_again_tomorrow()
    {
        var (ada, ben) = (await Player(), await Player());
        await Request(ada, ben);
        await Answer(ben, ada, FriendRequestActions.Reject);
        await Request(ada, ben);
        Assert.Equal($"friends  requests  sent {ben} blocked ", await See(ada));
        Assert.Equal("friends  requests  sent  blocked ", await See(ben));
        // Moves the stored times back by 86,400,000 ms, which is 24 × 60 × 60 × 1000 or one day,
        // so that the test needn't wait for tomorrow.
        Change(() => host_.Database.Execute("UPDATE friendRequests SET at = at - 86400000"));
        await Request(ada, ben);
        Assert.Equal($"friends  requests {ada}! sent  blocked ", await See(ben));
    }

    /// <summary>
    /// A block hides the friendship and isn't symmetrical: who has blocked still finds the other,
    /// but not the other way round.
    /// </summary>
    [Fact]
    public async Task A_blocked_player_finds_and_asks_nobody_and_friends_find_each_other_again()
    {
        var (ada, ben) = (await Player(), await Player());
        var code = Service<PlayerCodes>();
        var (adas, bens) = host_.Database.Change(() => (code.Of(ada), code.Of(ben)));
        Task<(int Code, JSONNode Payload)> Find(string pid, string text) => Ask(pid, "profile", ("otherRefCode", text));
        // The code is found despite lower case and stray spaces: one like ABC1234 would be sent as
        // " abc 1234".
        Assert.Equal(ben, (await Find(ada, $" {bens[..3].ToLowerInvariant()} {bens[3..]}")).Payload["profileMeta"]["id"].Text);
        Assert.False((await Find(ada, "FOX")).Payload["profileMeta"].Exists);

        await Request(ada, ben);
        await Answer(ben, ada, FriendRequestActions.Accept);
        await Block(ben, ada);
        // Ada just misses a friend; her lists don't say that she was blocked. The block is listed
        // for ben, who made it.
        Assert.Equal("friends  requests  sent  blocked ", await See(ada));
        Assert.Equal($"friends  requests  sent  blocked {ada}", await See(ben));
        // Requests fail in both directions, but the search fails only for the blocked one, as the
        // next line shows.
        Assert.Equal((1, 1, false), ((await Request(ada, ben)).Code, (await Request(ben, ada)).Code, (await Find(ada, bens)).Payload["profileMeta"].Exists));
        Assert.Equal(ada, (await Find(ben, adas)).Payload["profileMeta"]["id"].Text);
        // Only who has blocked can take it back.
        await Unblock(ada, ben);
        Assert.Equal($"friends  requests  sent  blocked {ada}", await See(ben));
        // The friendship comes back without a new request, and so does the "!" for ada, who hasn't
        // dealt with ben's acceptance yet.
        await Unblock(ben, ada);
        Assert.Equal($"friends {ada} requests  sent  blocked ", await See(ben));
        Assert.Equal($"friends {ben}! requests  sent  blocked ", await See(ada));
    }

    [Fact]
    public async Task Newcomers_have_a_code_of_their_own_when_all_numbers_are_taken()
    {
        // RAISE(IGNORE) drops the new row without an error. The pattern fits codes of three
        // characters and four digits, so none of these can be stored and a code of another form
        // must be found.
        Change(() => host_.Database.Execute("""
            CREATE TRIGGER numbersAreTaken BEFORE INSERT ON playerCodes WHEN NEW.code GLOB '???[0-9][0-9][0-9][0-9]' BEGIN SELECT RAISE(IGNORE); END
            """));
        var (ada, ben) = (await Player(), await Player());
        // The code must be the stored one, not just one that was tried: ada's search below has to
        // lead back to ben.
        var code = host_.Database.Change(() => Service<PlayerCodes>().Of(ben));
        Assert.Equal(ben, (await Ask(ada, "profile", ("otherRefCode", code))).Payload["profileMeta"]["id"].Text);
    }

    /// <summary>Everybody else would wait while each of so many players is removed.</summary>
    [Fact]
    public async Task Nobody_parts_from_more_players_than_can_be_friends() =>
        Assert.Equal(2, (await Leave(await Player(), string.Join(',', Enumerable.Range(0, 100_000)))).Code);

    /// <summary>
    /// Fills up the friends of one side and then of the other, since a different failure is told
    /// for each.
    /// </summary>
    [Fact]
    public async Task Nobody_has_more_friends_than_there_is_room_for()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        // One friend and two requests a day are small enough to reach both limits with four
        // players.
        File.WriteAllText(Path.Combine(folder_, "content/friends.json"), """{"limit":1,"requestsPerDay":2}""");
        var (ada, ben, cleo, dora) = (await Player(), await Player(), await Player(), await Player());
        await Request(ada, ben);
        await Request(cleo, ben);
        await Request(cleo, ada);
        // Cleo has asked ben and ada already, so this is her third request of the day and over the
        // two allowed.
        Assert.Equal(1, (await Request(cleo, dora)).Code);
        await Answer(ben, ada, FriendRequestActions.Accept);
        // Ada has taken ben's single place, so it is his own list that is full.
        Assert.Equal(FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_SELF,
            (await Answer(ben, cleo, FriendRequestActions.Accept)).Payload["data"]["featureMeta"]["failureCode"].Int);
        // Ada has sent one request so far and could send another; what stops her is that she has a
        // friend already.
        Assert.Equal(1, (await Request(ada, dora)).Code);
        await Request(dora, cleo);
        // Frees ben's place before cleo's is taken by dora. The same answer from ben then fails
        // because of cleo, not because of him.
        await Leave(ada, ben);
        await Answer(cleo, dora, FriendRequestActions.Accept);
        // The request stays for a day with more room.
        Assert.Equal(FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_OTHER,
            (await Answer(ben, cleo, FriendRequestActions.Accept)).Payload["data"]["featureMeta"]["failureCode"].Int);
        // Two failed acceptances haven't used up cleo's request.
        Assert.Equal($"friends  requests {cleo}! sent  blocked ", await See(ben));
    }

    /// <summary>
    /// An invitation depends on the table, the friendship and the absence of a block; the test
    /// changes these one after another.
    /// </summary>
    [Fact]
    public async Task Friends_are_asked_to_a_table_as_long_as_it_waits()
    {
        var (ada, ben, cleo) = (await Player(), await Player(), await Player());
        Change(() => Service<Friendships>().Befriend(ada, ben));
        // Lists who invites, for what bet and with which way of talking, so one comparison shows
        // that the table's settings have reached the guest.
        string Invitations(string pid) =>
            string.Join(',', Service<Invitations>().Of(pid).Select(invitation => $"{invitation.friendPid} {invitation.betAmount} {(InGameCommunicationAddOn)invitation.communicationAddOn}"));
        var join = new RoomJoinPacket(ada, "", Service<Receipts>().Issue(ada), (int)RuleType.RUSH, (int)GameType.TYPE_PRIVATE, betAmount: 100,
            communicationAddOn: (int)InGameCommunicationAddOn.AUDIO_CHAT);
        // Names ben as the one to invite while the table is opened; cleo is invited by a packet of
        // her own later.
        join.InitPrivateOptions(100, (int)RuleType.RUSH, (int)GameType.TYPE_PRIVATE, ben);
        // What the table sends back to ada is thrown away, because the test asks the service for
        // the invitations.
        var line = new GameLine(host_.Games, _ => { });
        await line.Receive(join.ToText());
        Assert.Equal($"{ada} 100 AUDIO_CHAT", Invitations(ben));

        // Strangers aren't bothered, and who is blocked is no longer waited for.
        await line.Receive(new InviteSendPacket([cleo], "", "", 0).ToText());
        Assert.Equal("", Invitations(cleo));
        Change(() => Service<Friendships>().Befriend(ada, cleo));
        await line.Receive(new InviteSendPacket([cleo], "", "", 0).ToText());
        // The invitation may come after Receive has returned. The loop looks up to 1000 times, 20
        // ms apart, so it gives up after about 20 seconds.
        for (var tries = 0; tries < 1000 && Invitations(cleo) == ""; tries++) await Task.Delay(20);
        Assert.Equal($"{ada} 100 AUDIO_CHAT", Invitations(cleo));
        await Block(ada, ben);
        Assert.Equal("", Invitations(ben));
        // With the block gone, an empty list at the end can be put down to the closed table.
        await Unblock(ada, ben);
        await line.Receive(new ClosePacket(ada, "", host_.Games.FindTableOf(ada)!.Id, (int)GameExitType.USER_SELECTION, "").ToText());
        Assert.Equal("", Invitations(ben));
    }

    /// <summary>
    /// Friendship by packets at a shared table, and the hint after two games that were played
    /// against each other.
    /// </summary>
    [Fact]
    public async Task Who_plays_befriends_others_at_the_table()
    {
        var (ada, ben) = (await Player(), await Player());
        // The queues are concurrent because the backend may add packets while the test is reading.
        var heard = new Dictionary<string, ConcurrentQueue<string>> { [ada] = new(), [ben] = new() };
        var lines = new Dictionary<string, GameLine>();
        foreach (var pid in new[] { ada, ben })
        {
            lines[pid] = new(host_.Games, heard[pid].Enqueue);
            // Both ask for the same rule, type and bet, which brings them to one table.
            await lines[pid].Receive(new RoomJoinPacket(pid, "", Service<Receipts>().Issue(pid), (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, betAmount: 100).ToText());
        }
        // Sends a wish and returns the first friendship update the listener hears afterwards.
        // Older packets are cleared first and others are dropped on the way; after about 20
        // seconds without an update the result is empty.
        async Task<string> Say(string pid, string other, FriendRequestType wish, string listener)
        {
            heard[listener].Clear();
            await lines[pid].Receive(new FriendRequestPacket(other, "", wish).ToText());
            for (var tries = 0; tries < 1000; tries++, await Task.Delay(20))
                while (heard[listener].TryDequeue(out var text))
                    if (GameInMessagesFactory.Decode(text) is FriendRequestUpdatePacket told) return $"{told.Pid} {told.Pid2} {told.Packet} {told.Delta}";
            return "";
        }
        // The last number is the change in friends: 0 for a mere question, 1 for the acceptance
        // and -1 for the parting.
        Assert.Equal($"{ada} {ben} {FriendRequestUpdatePacket.Asked} 0", await Say(ada, ben, FriendRequestType.FRIEND_REQUEST_ADD, ben));
        Assert.Equal($"{ben} {ada} {FriendRequestUpdatePacket.Changed} 1", await Say(ben, ada, FriendRequestType.FRIEND_REQUEST_ACCEPT, ada));
        Assert.True(Service<Friendships>().AreFriends(ada, ben));
        Assert.Equal($"{ada} {ben} {FriendRequestUpdatePacket.Changed} -1", await Say(ada, ben, FriendRequestType.FRIEND_REQUEST_REMOVE, ben));
        Assert.False(Service<Friendships>().AreFriends(ada, ben));

        // Who has played somebody twice is told that they could be friends.
        string[] Nudges() => [.. heard[ben].Select(text => GameInMessagesFactory.Decode(text)).OfType<FriendRequestNudgePacket>().Select(nudge => nudge.Pid)];
        // Looks for hints before either game, so the second round checks that one game wasn't
        // enough. Bets are taken before they are settled, 10 from each, and the winner gets the
        // 20.
        foreach (var room in new[] { "first", "second" })
        {
            Assert.Empty(Nudges());
            Service<Bets>().Take(room, [ada, ben], 10);
            Service<Bets>().Settle(room,
                [new(ada, RuleType.CLASSIC, GameType.TYPE_1v1, 20, 0, true, 0) { Beaten = [ben] },
                    new(ben, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0)]);
        }
        for (var tries = 0; tries < 1000 && Nudges().Length == 0; tries++) await Task.Delay(20);
        Assert.Equal([ada], Nudges());
    }

    /// <summary>
    /// The result of a game counts for both friends, as a win for one and a loss for the other.
    /// </summary>
    [Fact]
    public async Task Friends_keep_the_score_and_go_with_the_account()
    {
        var (ada, ben) = (await Player(), await Player());
        Change(() => Service<Friendships>().Befriend(ada, ben));
        var bets = Service<Bets>();
        bets.Take("room", [ada, ben], 100);
        // The same game is settled twice, yet the score below is 1:0 and not 2:0, so a repeated
        // settlement mustn't count again.
        for (var again = 0; again < 2; again++)
            bets.Settle("room", [new(ada, RuleType.CLASSIC, GameType.TYPE_1v1, 180, 0, true, 0) { Beaten = [ben] },
                new(ben, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0)]);
        (int, int) Score(string pid) => Service<Friendships>().ListOf(pid).friends is [var friend] ? (friend.wins, friend.losses) : default;
        // Score gives (0, 0) unless there is exactly one friend, so a doubled or lost friendship
        // fails here as well.
        Assert.Equal(((1, 0), (0, 1)), (Score(ada), Score(ben)));
        // Deleting ben's account must clear him from ada's list too, not only his own data.
        Change(() => host_.Players.Delete(ben));
        Assert.Empty(Service<Friendships>().ListOf(ada).friends);
    }
}
