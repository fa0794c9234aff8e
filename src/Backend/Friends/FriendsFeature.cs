/*
 * Lets players manage friendships through the client's routes, and ties these to login, finished
 * games and private tables. The handlers take the acting player from call.Pid and the other one
 * from the request, have Friendships make the change, and only then send news through Routers, so
 * whoever asks again on hearing it finds the new state. Refusals are thrown as ApiException before
 * anything changes, except in Answer, which reports a full friend list inside its result. The
 * delta route and login share Tell, so both give the friend lists in the same shape.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Engine;

namespace Duzu.Backend.Friends;

/// <summary>Players ask, befriend, leave, block and invite each other.</summary>
public sealed class FriendsFeature(Friendships friends, PlayerCodes codes, PlayerStore players, Invitations invitations, Routers routers, Features features) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Read("/user/vantor/extendedDelta", call => new ExtendedDelta { mailbox = friends.MailOf(call.Pid, call["vantor_mailboxOffSet"]), Node = Tell(call.Pid) });
        routes.Change("/user/mailbox/action", MarkSeen);
        routes.Change("/user/friends/sendRequest", Ask);
        routes.Change("/user/friends/action", Answer);
        routes.Change("/user/remove_inapp_friends", Leave);
        routes.Change("/user/social", call =>
        {
            var wish = call.Read<BlockPlayer>();
            if (wish.action != BlockPlayer.Block) throw new ApiException(ReturnCode.BadParams, "No such action");
            return With(call, wish.friend_pid, friends.Block);
        });
        routes.Change("/user/friends/unblock", call =>
        {
            With(call, call.Read<UnblockPlayer>().friendPid, friends.Unblock);
            return new UnblockResponse { unblocked = true };
        });
    }

    private JSONNode Tell(string pid) => Records.ToNode(FriendLists.Of(friends.ListOf(pid)));

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        user["promo_code"] = codes.Of(call.Pid);
        // The lists go straight into the user node, beside its other fields, so an entry with the
        // same key is replaced.
        foreach (var (key, value) in Tell(call.Pid).Entries) user[key] = value;
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        // An object that is already there is kept with its other keys, and only the mailbox is set
        // in it.
        if (!answer["vantor"].IsObject) answer["vantor"] = JSONNode.Object();
        answer["vantor"]["mailbox"] = Records.ToNode(friends.MailOf(call.Pid, call["vantor_mailboxOffSet"]));
    }

    public override bool HearsOfGifts => true;

    public override void OnGameFinished(GameResult result)
    {
        foreach (var loser in result.Beaten)
        {
            // Counted for each beaten player, even when Meet then returns false and neither side
            // gets a nudge.
            friends.CountWin(result.Pid, loser);
            if (!friends.Meet(result.Pid, loser)) continue;
            routers.Tell(result.Pid, new FriendNudge { pid = loser });
            routers.Tell(loser, new FriendNudge { pid = result.Pid });
        }
    }

    /// <summary>Who waits at a private table can ask friends to come.</summary>
    public override TableFeature? JoinTable(TableKind kind) => kind.HasCode ? new Door(invitations) : null;

    private sealed class Door(Invitations invitations) : TableFeature
    {
        public override void Hear(string pid, JSONNode action)
        {
            // UI holds the pids with commas between them, so "a,b" invites a and b. Other actions
            // at the table are passed over, and Invite drops whoever isn't a friend.
            if (action["PT"].Int == InviteActionParams.Code) invitations.Invite(pid, action["UI"].Text.Split(','));
        }
    }

    private MailboxActionResponse MarkSeen(ApiCall call)
    {
        var seen = call.Read<MailboxAction>();
        if (seen.type != $"{InboxItem.FriendRequestAccepted}") return new() { success = true };
        // Collected before friends.MarkSeen, because the choice rests on isNew. The client gets
        // these ids back to delete them from its inbox.
        string[] told = [.. from friend in friends.ListOf(call.Pid).friends where friend.isNew select Friendships.IdOf(InboxItem.FriendRequestAccepted, friend.pid)];
        friends.MarkSeen(call.Pid);
        return new() { success = true, inboxDelta = { delete = [.. told] } };
    }

    /// <summary>Changes how the player stands to somebody else, who sees it at once.</summary>
    private JSONNode With(ApiCall call, string other, Action<string, string> change)
    {
        // Checked before the change runs, so neither oneself nor an unknown pid ever reaches Block
        // or Unblock.
        if (other == call.Pid || players.Find(other) == null) throw new ApiException(ReturnCode.BadParams, "PLAYER_NOT_FOUND");
        change(call.Pid, other);
        routers.TellNews(call.Pid, other);
        return JSONNode.Object();
    }

    private JSONNode Leave(ApiCall call)
    {
        // Split gives at least one entry, even for an empty text, and repeated pids count towards
        // the limit below.
        var (pid, others) = (call.Pid, call.Read<LeaveFriends>().friendspid.Split(','));
        // Nobody has more friends; each is a change while everybody else waits.
        if (others.Length > friends.Limit) throw new ApiException(ReturnCode.BadParams, "Too many at once");
        foreach (var other in others) friends.Part(pid, other);
        // One call for everybody, after the last parting.
        routers.TellNews(pid, others);
        return JSONNode.Object();
    }

    private void Befriend(string pid, string other)
    {
        friends.Befriend(pid, other);
        routers.TellNews(pid, other);
    }

    private OnlyTaskProgress Ask(ApiCall call)
    {
        var (pid, other) = (call.Pid, call.Read<SendFriendRequest>().toPid);
        // Players who are apart get the same answer as for an unknown pid, so the asker can't tell
        // the two cases from the message.
        if (pid == other || players.Find(other) == null || friends.AreApart(pid, other)) throw new ApiException(ReturnCode.Error, "PLAYER_NOT_FOUND");
        // Comes before the limit, so asking a friend again succeeds even with a full list.
        if (friends.AreFriends(pid, other)) return new();
        if (friends.CountFriends(pid) >= friends.Limit) throw new ApiException(ReturnCode.Error, "YOU_REACHED_FRIEND_LIMIT");
        // Both want it.
        if (friends.HasAsked(other, pid) && friends.CountFriends(other) < friends.Limit) Befriend(pid, other);
        else if (friends.CountAskedToday(pid) >= friends.RequestsPerDay) throw new ApiException(ReturnCode.Error, "FRIEND_REQUESTS_ENOUGH_TODAY");
        else if (friends.Ask(pid, other))
        {
            // Reached only when friends.Ask returns true; otherwise the answer is the same, but
            // there is neither news nor a deed to count. A request that meets one from the other
            // side becomes a friendship above, without the daily limit being looked at.
            routers.Tell(other, new FriendNews());
            features.Tell(feature => feature.OnDeed(pid, QuestDeed.Friend));
        }
        return new();
    }

    private FriendRequestActionResult Answer(ApiCall call)
    {
        var (pid, answer) = (call.Pid, call.Read<AnswerFriendRequest>());
        var other = answer.requestedPid;
        // Starts out as a success that deletes the request from the inbox, so the early returns
        // below need nothing more. Only a full list takes that back.
        var result = new FriendRequestActionResult { success = true, data = { pid = other, inboxDelta = { delete = [Friendships.IdOf(InboxItem.FriendRequest, other)] } } };
        if (answer.action == $"{(int)FriendRequestActions.Reject}")
        {
            friends.Refuse(pid, other);
            return result;
        }
        if (answer.action != $"{(int)FriendRequestActions.Accept}") throw new ApiException(ReturnCode.BadParams, "No such answer");
        // Answered from another window, it's as good as answered here.
        if (players.Find(other) is not { } sender || !friends.HasAsked(other, pid) && !friends.AreFriends(pid, other)) throw new ApiException(ReturnCode.Error, "FRIEND_REQUEST_GONE");
        result.data.featureMeta = new() { senderMeta = { pid = other, name = sender.Name, snavt = sender.Avatar, coin = sender.Coins } };
        // A second accept ends here, before the limits, and so doesn't fail because the first one
        // filled the list.
        if (friends.AreFriends(pid, other)) return result;
        // The player's own list is looked at first: when both are full, the answer is LimitOfSelf.
        // Zero stands for no refusal, so neither constant may be zero.
        var refusal = friends.CountFriends(pid) >= friends.Limit ? FriendRequestActionResult.LimitOfSelf : friends.CountFriends(other) >= friends.Limit ? FriendRequestActionResult.LimitOfOther : 0;
        if (refusal == 0) Befriend(pid, other);
        else
        {
            (result.success, result.error, result.data.featureMeta.failureCode) = (false, refusal, refusal);
            // Nothing was accepted, so the client mustn't drop the request from its inbox.
            result.data.inboxDelta.delete.Clear();
        }
        return result;
    }
}
