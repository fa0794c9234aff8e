/*
 * Serves friendships to the client by HTTP routes, login answers and messages at game tables.
 * Routes and table actions meet in the same private Ask, Answer and Leave methods, which check the
 * rules, change the rows through Friendships and then tell the players concerned over their
 * routers. Friendships itself checks neither the friend limit nor the daily number of requests, so
 * a new way to befriend has to go through these methods. Finished games feed the win counts and
 * the nudge to become friends, while invitations to private tables are passed on to Invitations.
 */
namespace Duzu.Backend.Friends;

/// <summary>Lets players ask, befriend, leave, block and invite each other.</summary>
public sealed class FriendsFeature(Friendships friends, PlayerCodes codes, PlayerStore players, Invitations invitations, Routers routers, Features features,
    GameServer games, Database database) : Feature
{
    public override void Map(Routes routes)
    {
        // A request that came between the sign-in and the first word over the router hasn't been told yet.
        routers.Arrived += pid =>
        {
            // LastLogin is in seconds and requests are stamped in milliseconds, hence the factor:
            // a login at 5 covers requests from 5000 on, including that very millisecond.
            if (players.Find(pid) is { } player && friends.WasAskedSince(pid, player.LastLogin * 1000)) routers.Tell(pid, new FriendNews());
        };
        // The offset holds the mail ids that the client was given last; those no longer in the
        // mailbox come back as deletions.
        routes.Read("/user/vantor/extendedDelta", call => new ExtendedDelta
        {
            mailbox = friends.MailOf(call.Pid, call["vantor_mailboxOffSet"]), Node = Records.ToNode(friends.ListOf(call.Pid).Write()),
        });
        routes.Read("/user/get_inapp_friendsData", call =>
        {
            // Pids that aren't among the caller's friends are dropped without an error.
            var wanted = call.Read<FindFriends>().pidlist.Split(',').ToHashSet();
            return new FriendListResponse
            {
                inAppFriend =
                {
                    data = [.. from friend in friends.ListOf(call.Pid).friends where wanted.Contains(friend.pid)
                               select new FriendInfo
                               {
                                   pid = friend.pid, first_name = friend.name, coins = friend.coins, snAvatarId = friend.avatar,
                                   lastActive = friend.lastActive,
                               }],
                },
            };
        });
        routes.Change("/user/mailbox/action", MarkSeen);
        routes.Choose("/user/friends/sendRequest", call => Ask(call.Pid, call.Read<SendFriendRequest>().toPid));
        routes.Choose("/user/friends/action", Answer);
        routes.Choose("/user/remove_inapp_friends", Leave);
        routes.Choose("/user/social", call =>
        {
            var wish = call.Read<BlockPlayer>();
            if (wish.action != BlockPlayer.Block) throw new ApiException(ReturnCode.BadParams, "No such action");
            // Blocking also closes requests between the two in both directions, and unblocking
            // doesn't reopen them.
            return With(call, wish.friend_pid, friends.Block);
        });
        routes.Choose("/user/friends/unblock", call =>
        {
            // Taking back a block that isn't there deletes no row and still succeeds; only the
            // caller's own pid or an unknown one throws.
            With(call, call.Read<UnblockPlayer>().friendPid, friends.Unblock);
            return new UnblockResponse { unblocked = true };
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        user["promo_code"] = codes.Of(call.Pid);
        user.AddPart(friends.ListOf(call.Pid).Write());
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        // An object that is already there is kept, so that its other entries survive.
        if (!answer["vantor"].IsObject) answer["vantor"] = JSONNode.Object();
        answer["vantor"]["mailbox"] = Records.ToNode(friends.MailOf(call.Pid, call["vantor_mailboxOffSet"]));
    }

    public override bool HearsOfAllGames => true;

    public override void OnGameFinished(GameResult result)
    {
        foreach (var loser in result.Beaten)
        {
            // Only the winner's row is counted, and for strangers there is none. The loser's
            // losses are read from that same row: after A beats B, A's list shows one win and B's
            // one loss.
            friends.CountWin(result.Pid, loser);
            // Meet counts the game even between friends, so it must run for each pair. It is true
            // only when the count is exactly 2; a pair that was blocked at that moment isn't
            // nudged at the third game.
            if (!friends.Meet(result.Pid, loser)) continue;
            foreach (var (pid, other) in new[] { (result.Pid, loser), (loser, result.Pid) })
                games.TellAtTable(pid, new FriendRequestNudgePacket { Pid = other, ConditionStr = $"games_{Friendships.MeetingsToNudge}" });
        }
    }

    public override TableFeature? JoinTable(TableKind kind) => new AtTable(this, kind, invitations);

    /// <summary>Lets players at a table befriend each other, and invite friends to a private table.</summary>
    private sealed class AtTable(FriendsFeature friends, TableKind kind, Invitations invitations) : TableFeature
    {
        public override void Hear(string pid, PlayerAction action, JSONNode said)
        {
            // At a table without a code, InviteSend falls through to Hear, which does nothing with
            // it. Invite itself drops guests who aren't friends of the host.
            if (kind.HasCode && action == PlayerAction.InviteSend) invitations.Invite(pid, said["UI"].Text.Split(','));
            else friends.Hear(pid, said["PD"].Text, action);
        }

        /// <summary>
        /// Without a host, End closes the invitations of everybody at this table; Leave below
        /// closes only those that the leaving player sent.
        /// </summary>
        public override void Begin(BaseSimulationRoom room) => invitations.End(Code);
        public override void Leave(string pid) => invitations.End(Code, pid);
    }

    /// <summary>Asks for, accepts, refuses or ends a friendship at a table, and tells there whom it concerns.</summary>
    private void Hear(string pid, string other, PlayerAction wish)
    {
        try
        {
            // The packets go out after the change has returned, so a refusal thrown inside it
            // leaves the table untold.
            var (kind, delta) = database.Change(() =>
            {
                switch (wish)
                {
                    case PlayerAction.FriendAdd:
                        Ask(pid, other);
                        // Asking somebody who has already asked makes the two friends at once, so
                        // the outcome is read back instead of assumed.
                        return friends.AreFriends(pid, other) ? (FriendRequestUpdatePacket.Changed, 1) : (FriendRequestUpdatePacket.Asked, 0);
                    case PlayerAction.FriendAccept: return Answer(pid, other, true).success ? (FriendRequestUpdatePacket.Changed, 1) : default;
                    case PlayerAction.FriendDeny:
                        friends.Refuse(pid, other);
                        return default;
                    case PlayerAction.FriendRemove:
                        Leave(pid, other);
                        return (FriendRequestUpdatePacket.Changed, -1);
                    default: return default;
                }
            });
            // Kind 0 comes from the default results: a denial, an acceptance that failed on a
            // friend limit, or an action that isn't about friends.
            if (kind == 0) return;
            foreach (var one in kind == FriendRequestUpdatePacket.Asked ? [other] : new[] { pid, other })
                games.TellAtTable(one, new FriendRequestUpdatePacket { Pid = pid, Pid2 = other, Packet = kind, Delta = delta });
        }
        catch (ApiException) { } // The table has no message for a refusal.
    }

    private MailboxActionResponse MarkSeen(ApiCall call)
    {
        var seen = call.Read<MailboxAction>();
        if (seen.type != $"{MailboxEntryType.FriendRequestAccepted}") return new() { success = true };
        // Collected before MarkSeen clears isNew; afterwards the list would be empty and the
        // client would keep the mail.
        string[] told = [.. from friend in friends.ListOf(call.Pid).friends where friend.isNew
            select Friendships.IdOf(MailboxEntryType.FriendRequestAccepted, friend.pid)];
        friends.MarkSeen(call.Pid);
        return new() { success = true, inboxDelta = { delete = [.. told] } };
    }

    /// <summary>Changes how the player stands to somebody else, who sees it at once.</summary>
    private JSONNode With(ApiCall call, string other, Action<string, string> change)
    {
        if (other == call.Pid || players.Find(other) == null) throw new ApiException(ReturnCode.BadParams, "PLAYER_NOT_FOUND");
        change(call.Pid, other);
        routers.TellNews(call.Pid, other);
        return JSONNode.Object();
    }

    private JSONNode Leave(ApiCall call)
    {
        var others = call.Read<LeaveFriends>().friendspid.Split(',');
        // Nobody has more friends; each is a change while everybody else waits.
        if (others.Length > friends.Limit) throw new ApiException(ReturnCode.BadParams, "Too many at once");
        Leave(call.Pid, others);
        return JSONNode.Object();
    }

    private void Leave(string pid, params IReadOnlyCollection<string> others)
    {
        // Parting from somebody who is no friend deletes nothing, but still marks an acquaintance
        // as parted.
        foreach (var other in others) friends.Part(pid, other);
        routers.TellNews(pid, others);
    }

    private void Befriend(string pid, string other)
    {
        // The order matters: the second player is the one who asked first, and gets the new
        // friendship marked as news.
        friends.Befriend(pid, other);
        routers.TellNews(pid, other);
    }

    private OnlyTaskProgress Ask(string pid, string other)
    {
        // Oneself, an unknown player and a block in either direction give the same answer, so the
        // asker doesn't learn of a block.
        if (pid == other || players.Find(other) == null || friends.AreApart(pid, other)) throw new ApiException(ReturnCode.Error, "PLAYER_NOT_FOUND");
        if (friends.AreFriends(pid, other)) return new();
        // Blocked friends aren't counted but return when unblocked, so the count can exceed the
        // limit.
        if (friends.CountFriends(pid) >= friends.Limit) throw new ApiException(ReturnCode.Error, "YOU_REACHED_FRIEND_LIMIT");
        // Both want it.
        if (friends.HasAsked(other, pid) && friends.CountFriends(other) < friends.Limit) Befriend(pid, other);
        else if (friends.CountAskedToday(pid) >= friends.RequestsPerDay) throw new ApiException(ReturnCode.Error, "FRIEND_REQUESTS_ENOUGH_TODAY");
        else if (friends.Ask(pid, other))
        {
            // Reached only when a request was written or renewed; asking again within a day, while
            // the first is open or refused, neither notifies nor counts as a deed.
            routers.Tell(other, new FriendNews());
            features.Tell(feature => feature.OnDeed(pid, QuestDeed.Friend));
        }
        return new();
    }

    private FriendRequestActionResult Answer(ApiCall call)
    {
        var answer = call.Read<AnswerFriendRequest>();
        if (answer.action != $"{(int)FriendRequestActions.Accept}" && answer.action != $"{(int)FriendRequestActions.Reject}")
            throw new ApiException(ReturnCode.BadParams, "No such answer");
        return Answer(call.Pid, answer.requestedPid, answer.action == $"{(int)FriendRequestActions.Accept}");
    }

    private FriendRequestActionResult Answer(string pid, string other, bool accepts)
    {
        var result = new FriendRequestActionResult
        {
            success = true, data = { pid = other, inboxDelta = { delete = [Friendships.IdOf(MailboxEntryType.FriendRequest, other)] } },
        };
        if (!accepts)
        {
            // The sender isn't told, and the request stays in their sent list until a day after it
            // was made.
            friends.Refuse(pid, other);
            return result;
        }
        // Answered from another window, it's as good as answered here.
        if (players.Find(other) is not { } sender || !friends.HasAsked(other, pid) && !friends.AreFriends(pid, other))
            throw new ApiException(ReturnCode.Error, "FRIEND_REQUEST_GONE");
        result.data.featureMeta = new() { senderMeta = { pid = other, name = sender.Name, snavt = sender.Avatar, coin = sender.Coins } };
        // Already friends: success without a second Befriend, and so without news to anybody.
        if (friends.AreFriends(pid, other)) return result;
        // The player's own limit is looked at first, so it is the one reported when both are full.
        var refusal = friends.CountFriends(pid) >= friends.Limit ? FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_SELF
            : friends.CountFriends(other) >= friends.Limit ? FriendRequestActionResult.FRIEND_LIMIT_REACHED_FOR_OTHER
            : 0;
        if (refusal == 0) Befriend(pid, other);
        else
        {
            (result.success, result.error, result.data.featureMeta.failureCode) = (false, refusal, refusal);
            // The request stays open after a failure, so its mail must stay with the client for a
            // later try.
            result.data.inboxDelta.delete.Clear();
        }
        return result;
    }
}
