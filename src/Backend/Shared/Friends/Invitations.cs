namespace Duzu.Backend.Friends;

/// <summary>Invitations of friends to private tables. Each holds as long as there is a place for the friend, who may come online only later.</summary>
[Service]
public sealed class Invitations
{
    /// <summary>The end time that clients are told for an invitation that is over, in milliseconds since 1970: long past by any clock.</summary>
    private const long Over = 1;

    private readonly record struct Invitation(string Host, string Guest, string Code);

    private readonly GameServer games_;
    private readonly Friendships friends_;
    private readonly Routers routers_;
    private readonly Lock lock_;
    private readonly Dictionary<Invitation, long> open_ = [];
    /// <summary>What guests are told of invitations that are over, by guest and host: whoever had no line then hears it over the next one.</summary>
    private readonly Dictionary<string, Dictionary<string, InviteStatus>> over_ = [];

    public Invitations(GameServer games, Friendships friends, Routers routers, Database database)
    {
        (games_, friends_, routers_, lock_) = (games, friends, routers, database.NewLock());
        games.Challenged += Invite;
        games.Filled += code => End(code);
        routers.Arrived += pid =>
        {
            var news = Of(pid);
            lock (lock_)
                if (over_.Remove(pid, out var over)) news.AddRange([.. over.Values.Where(ended => !news.Exists(open => open.friendPid == ended.friendPid))]);
            if (news.Count > 0) routers.Tell(pid, new StatusUpdatePacket { InviteStatuses = news });
        };
    }

    /// <summary>Asks players to the table where the host sits.</summary>
    public void Invite(string host, IReadOnlyCollection<string> guests)
    {
        if (games_.FindTableOf(host) is not { Code: { Length: > 0 } code }) return;
        foreach (var guest in friends_.FriendsOf(host).Intersect(guests))
        {
            lock (lock_)
            {
                foreach (var over in open_.Keys.Where(invitation => !games_.HasPrivateTable(invitation.Code)).ToArray()) open_.Remove(over);
                open_[new(host, guest, code)] = ServerTime.Now.ToUnixTimeMilliseconds();
            }
            if (Of(guest).Find(invitation => invitation.friendPid == host) is { } mine)
                routers_.Tell(guest, new StatusUpdatePacket { InviteStatuses = [mine] });
        }
    }

    /// <summary>Ends invitations, because nobody else can come or a host has gone: whoever was asked sees that it's too late.</summary>
    /// <param name="code">The table's code.</param>
    /// <param name="host">The host who waits no longer; empty for all.</param>
    public void End(string code, string host = "")
    {
        KeyValuePair<Invitation, long>[] over;
        lock (lock_)
        {
            over = [.. open_.Where(invitation => invitation.Key.Code == code && (host.Length == 0 || invitation.Key.Host == host))];
            foreach (var (invitation, _) in over) open_.Remove(invitation);
        }
        foreach (var (invitation, asked) in over)
        {
            // The host may have invited the friend to another table before this one has heard that the host left.
            if (Of(invitation.Guest).Exists(other => other.friendPid == invitation.Host)) continue;
            var news = new InviteStatus { friendPid = invitation.Host, timeInMs = asked, ExpireTimeMS = Over };
            lock (lock_)
            {
                if (!over_.TryGetValue(invitation.Guest, out var hosts)) over_[invitation.Guest] = hosts = [];
                hosts[invitation.Host] = news;
            }
            routers_.Tell(invitation.Guest, new StatusUpdatePacket { InviteStatuses = [news] });
        }
    }

    public List<InviteStatus> Of(string pid)
    {
        KeyValuePair<Invitation, long>[] mine;
        lock (lock_) mine = [.. open_.Where(invitation => invitation.Key.Guest == pid)];
        return
        [
            .. from invitation in mine
               let table = games_.FindPrivateTable(invitation.Key.Code, pid)
               where table != null && table != games_.FindTableOf(pid) && table == games_.FindTableOf(invitation.Key.Host)
               let host = friends_.FindFriend(pid, invitation.Key.Host)
               where host != null
               select new InviteStatus
               {
                   friendPid = host.pid, senderName = host.name, senderAvatar = host.avatar, timeInMs = invitation.Value, roomId = table.Id,
                   gameType = (int)table.Kind.Type,
                   betAmount = table.Kind.Bet, rule_type = (int)table.Kind.Rule, isPrivateTable = true, showUpdate_ = false,
                   canLowerPrivateBet = table.Kind.IsPrivate,
                   communicationAddOn = (int)(table.HasVoices ? InGameCommunicationAddOn.AUDIO_CHAT : InGameCommunicationAddOn.NONE),
               },
        ];
    }
}
